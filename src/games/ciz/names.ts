import { useCallback } from 'react';
import { own } from '../../core/lookup';
import { useGameSession } from '../../core/service/gameSession';
import { lowerTr } from '../../core/turkish';
import { briefName, callName, nameWidth } from '../../table/match/seatNames';
import { SMALLEST } from '../../table/match/tableText';
import type { CizView, CizViewPlayer } from './rules/view';

/** What somebody does or writes matters more than all of the name. */
const LONGEST_NAME = 12;
export const shortName = (name: string) => briefName(name, LONGEST_NAME);

/**
 * A first name for a strip of many players. One that is too long for the room there takes two lines: "Misafir" and "1234",
 * "Abdur-" and "rahman".
 */
export function narrowName(name: string, room: number): string {
  const called = callName(name);
  if (SMALLEST * nameWidth(called) <= room) return called;
  if (called.includes(' ')) return called.replace(' ', '\n');
  const middle = called.length / 2;
  // A syllable begins with the last consonant before its vowel.
  const [at] = [...lowerTr(called).matchAll(/[^aeıioöuü](?=[aeıioöuü])/gu)]
    .map(({ index }) => index)
    .filter((index) => index > 1)
    .sort((a, b) => Math.abs(a - middle) - Math.abs(b - middle));
  return at === undefined ? called : `${called.slice(0, at)}-\n${called.slice(at)}`;
}

/** What the app knows of a player counts for more than what the match was told at its start. */
export function useSeatNames({ players, me }: Pick<CizView, 'players' | 'me'>): (seat: number) => string {
  const roster = useGameSession((session) => session.roster);
  return useCallback(
    (seat) => {
      const player = players[seat];
      if (!player) return 'Oyuncu';
      return seat === me ? 'Sen' : own(roster, player.id)?.name || player.name;
    },
    [players, me, roster],
  );
}

/** One player's name and picture; a player who is missing has neither. */
export function useFace(player: Pick<CizViewPlayer, 'id' | 'name' | 'avatarUrl'> | undefined) {
  const known = useGameSession((session) => own(session.roster, player?.id ?? ''));
  return {
    name: known?.name || player?.name || 'Oyuncu',
    uri: known?.avatarUrl || player?.avatarUrl,
    gender: known?.gender,
  };
}
