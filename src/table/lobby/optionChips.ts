/*
 * Turns a table's settings into the short capital labels shown as chips. Hands, mode and stake
 * come from the table record, the rest from the game's options. The two Okey games get their
 * format from `tableModeParts`, so the chips agree with the lobby's other descriptions. The order
 * of the returned array is part of the result, as each case lists its chips in a fixed order.
 */
import { type GameKey, okeyStartOf, type TableOptions } from '../../core/catalog';
import type { Table } from '../../core/store/records';
import { upperTr } from '../../core/turkish';
import { fullChips } from './fullChips';
import { tableModeParts } from './tableMode';

export interface OptionChip {
  label: string;
  icon?: 'flag' | 'clock' | 'gavel' | 'coin';
}

type MatchSettings = Partial<Pick<Table, 'rounds' | 'mode' | 'stake'>>;

/**
 * Without an icon the key is left out altogether instead of being set to undefined.
 */
const chip = (label: string, icon?: OptionChip['icon']): OptionChip => ({ label, ...(icon && { icon }) });

/** Returns short labels for a table's settings. */
export function optionChips(
  game: GameKey,
  options: TableOptions,
  players: number,
  { rounds, mode, stake = 0 }: MatchSettings,
): OptionChip[] {
  const entry = chip(`GİRİŞ ${fullChips(stake)}`, 'coin');
  const people = chip(`${players} KİŞİ`);
  // Built for every game, so `options.turn` may be missing here. It matters only in the cases that
  // return this chip.
  const turn = chip(`${options.turn} SN`, 'clock');
  // There is no default case: under strict type checks, a new game key without a case is a compile
  // error.
  switch (game) {
    case 'okey101': {
      // Three rounds become "3 el" and then "3 EL". Missing or zero rounds become "1 EL".
      const hands = upperTr(tableModeParts({ gameType: game, rounds }).format);
      return [chip(hands, 'flag'), chip(mode === 'ESLI' ? 'EŞLİ' : 'TEKLİ'), entry];
    }
    case 'okey':
      // Missing rounds mean the points format with a start of 20, not a single hand.
      return tableModeParts({ gameType: game, rounds }).tek
        ? [chip('TEKLİ'), chip('TEK EL'), entry]
        : [chip('PUANLI'), chip(`${okeyStartOf(rounds ?? 20)} PUAN`, 'flag'), entry];
    case 'pisti':
      return [chip(`${options.target} PUAN`, 'flag'), turn];
    case 'tavla':
      return [chip(`${options.target} PUANLIK MAÇ`, 'flag'), turn];
    case 'batak':
      return [
        chip(options.pairs === 1 ? 'EŞLİ' : 'TEKLİ'),
        options.kozMaca === 1 ? chip('KOZ HEP MAÇA') : chip('İHALELİ', 'gavel'),
        chip(`${options.deals} EL`),
      ];
    case 'renk':
      return [
        chip(options.canak === 0 ? 'ÇANAKSIZ' : 'ÇANAKLI'),
        chip(options.stack2 === 0 ? '+2 BİRİKMEZ' : 'ÜST ÜSTE +2'),
        turn,
      ];
    case 'gece':
      return [
        people,
        chip(options.extended === 1 ? 'GENİŞLETİLMİŞ ROLLER' : 'KLASİK ROLLER'),
        chip(`GÜNDÜZ ${options.day} SN`),
      ];
    case 'ciz':
      return [
        people,
        chip(`${options.rounds} TUR`),
        chip(`${options.draw} SN`),
        chip(options.words === 0 ? 'KOLAY KELİMELER' : 'KARIŞIK KELİMELER'),
      ];
    // `places` is an index into the three labels. A value outside 0 to 2 falls back to the first.
    case 'casus':
      return [
        people,
        chip(`${options.spies} CASUS`),
        chip(`${options.time} DK`),
        chip(['İSTANBUL YERLERİ', 'DÜNYA YERLERİ', 'KARIŞIK YERLER'][options.places] ?? 'İSTANBUL YERLERİ'),
      ];
  }
}
