/*
 * Checks the short Turkish texts that the lobby derives from a table's settings: the mode line,
 * the option chips, the split of chat lines and the pill for a running game. Most tests are tables
 * of input and exact expected text. One runs through the option catalogue instead, so a newly
 * added option is covered without a new case.
 */
import { GAME_KEYS, GAMES, type GameKey, normalizeOptions } from '../../core/catalog';
import { fakeSignIn } from '../../core/service/fakePlayer';
import type { CurrentGame } from '../../core/store/currentGame';
import { activeGameText } from './ActiveGamePill';
import { splitSenderAndMessage } from './LobbyChat';
import { optionChips } from './optionChips';
import { tableModeShort } from './tableMode';

// Missing fields have defaults: no game type gives 101, no rounds give one hand there but 20
// points in classic Okey. The mode shows only as "Eşli" and only for 101, so the Okey case with
// `ESLI` doesn't mention it.
test.each([
  [{ gameType: 'okey101', rounds: 3, mode: 'ESLI' }, '101 · 3 el · Eşli'],
  [{ gameType: 'okey101', rounds: 3 }, '101 · 3 el'],
  [{}, '101 · 1 el'],
  [{ gameType: 'okey', rounds: 1 }, 'Okey · Tekli'],
  [{ gameType: 'okey' }, 'Okey · Puanlı 20'],
  [{ gameType: 'okey', rounds: 10, mode: 'ESLI' }, 'Okey · Puanlı 10'],
  [{ gameType: 'pisti', options: { target: 51, turn: 15 } }, 'Pişti · 51 puan · 15 sn'],
] as const)('describes %j as "%s"', (table, line) => expect(tableModeShort(table)).toBe(line));

/**
 * Goes through `normalizeOptions`, so a case names only the options it is about.
 */
const chips = (game: GameKey, table = {}, options: Record<string, number> = {}) =>
  optionChips(game, normalizeOptions(game, options), 8, table).map(({ label }) => label);

// Zero rounds still read "1 EL", because the number of hands is at least 1. The cases with `slice`
// or `at` leave out the chips they aren't about.
test.each([
  [chips('okey101', { rounds: 0, stake: 25_000 }), ['1 EL', 'TEKLİ', 'GİRİŞ 25.000']],
  [chips('okey101', { rounds: 3, mode: 'ESLI', stake: 2_500_000 }), ['3 EL', 'EŞLİ', 'GİRİŞ 2.5M']],
  [chips('okey', { rounds: 1 }), ['TEKLİ', 'TEK EL', 'GİRİŞ 0']],
  [chips('okey'), ['PUANLI', '20 PUAN', 'GİRİŞ 0']],
  [chips('batak', {}, { pairs: 1, kozMaca: 1 }).slice(0, 2), ['EŞLİ', 'KOZ HEP MAÇA']],
  [chips('renk', {}, { canak: 0, stack2: 0 }).slice(0, 2), ['ÇANAKSIZ', '+2 BİRİKMEZ']],
  [chips('gece', {}, { extended: 1 }).slice(0, 2), ['8 KİŞİ', 'GENİŞLETİLMİŞ ROLLER']],
  [chips('casus', {}, { places: 2 }).at(-1), 'KARIŞIK YERLER'],
])('shows the chips %j', (shown, expected) => expect(shown).toEqual(expected));

// All options but the number of players, which `chips` always sets to 8.
const options = GAME_KEYS.flatMap((game) =>
  GAMES[game].options.filter(({ seats }) => !seats).map((option) => ({ game, ...option })),
);
// Joins the chips of each choice into one line and counts the distinct lines. If an option with
// three choices gave the same chips for two of them, the set would hold 2 lines instead of 3, and
// players couldn't tell those tables apart.
test.each(options)('the lobby of $game has a different text for each choice of $label', ({ game, key, choices }) => {
  const lines = choices.map(({ value }) => chips(game, {}, { [key]: value }).join());
  expect(new Set(lines).size).toBe(choices.length);
});

// Only the first colon splits, so "saat: 9" stays whole. The settings line also contains a colon
// but has no sender, and a message that starts with a colon counts as said although its sender is
// empty.
test.each([
  [{ id: 'msg-1', text: 'Ayşe: saat: 9' }, ['Ayşe:', ' saat: 9', true]],
  [{ id: 'settings-1', text: 'Masa ayarları değişti: Pişti' }, ['', 'Masa ayarları değişti: Pişti', false]],
  [{ id: 'm9', serverId: 'm9', text: ': boş' }, ['', ': boş', true]],
])('splits %j into sender and text', (item, [sender, message, said]) =>
  expect(splitSenderAndMessage(item)).toEqual({ sender, message, said }),
);

// With 20 in `maxRounds`, classic Okey shows "El 4" without a total, unlike the "2/5" of the first
// case. "Masa" replaces a missing table name.
test.each<[Partial<CurrentGame>, string]>([
  [{ round: 2, maxRounds: 5 }, 'Masa · El 2/5'],
  [{ gameType: 'okey', maxRounds: 1, tableName: 'Akşam' }, 'Akşam · Okey · Tek el'],
  [{ gameType: 'okey', maxRounds: 20, round: 4 }, 'Masa · Okey · El 4'],
  [{ gameType: 'casus', tableName: 'Akşam' }, 'Akşam · Casus Kim?'],
])('the pill describes %j', (game, line) => {
  fakeSignIn({ id: 'u1' });
  expect(activeGameText(game as CurrentGame)).toBe(line);
});
