import { useCallback } from 'react';
import { ownValue } from '../../core/lookup';
import { useGameSession } from '../../core/service/gameSession';
import { lowerTr } from '../../core/turkish';
import { briefName, firstName, nameWidth } from '../../table/match/seatNames';
import { MIN_FONT_SIZE } from '../../table/match/tableText';
import type { CizView, CizViewPlayer } from './rules/view';

/** Longer names are shortened: what players do or write matters more. */
const LONGEST_NAME = 12;
export const shortName = (name: string) => briefName(name, LONGEST_NAME);

/**
 * Returns a first name for a strip of many players. One that is too wide for `room` takes two lines: "Misafir" and
 * "1234", "Abdur-" and "rahman".
 */
export function narrowName(name: string, room: number): string {
  const called = firstName(name);
  if (MIN_FONT_SIZE * nameWidth(called) <= room) return called;
  if (called.includes(' ')) return called.replace(' ', '\n');
  const middle = called.length / 2;
  // A syllable starts with the last consonant before its vowel.
  const [at] = [...lowerTr(called).matchAll(/[^aeıioöuü](?=[aeıioöuü])/gu)]
    .map(({ index }) => index)
    .filter((index) => index > 1)
    .sort((a, b) => Math.abs(a - middle) - Math.abs(b - middle));
  return at === undefined ? called : `${called.slice(0, at)}-\n${called.slice(at)}`;
}

/**
 * Returns a function that names a seat. The app's current name for a player takes precedence over the one from the
 * start of the match.
 */
export function useSeatNames({ players, me }: Pick<CizView, 'players' | 'me'>): (seat: number) => string {
  const roster = useGameSession((session) => session.roster);
  return useCallback(
    (seat) => {
      const player = players[seat];
      if (!player) return 'Oyuncu';
      return seat === me ? 'Sen' : ownValue(roster, player.id)?.name || player.name;
    },
    [players, me, roster],
  );
}

/** Returns one player's name and picture. A missing player gets a generic name and no picture. */
export function useFace(player: Pick<CizViewPlayer, 'id' | 'name' | 'avatarUrl'> | undefined) {
  const known = useGameSession((session) => ownValue(session.roster, player?.id ?? ''));
  return {
    name: known?.name || player?.name || 'Oyuncu',
    uri: known?.avatarUrl || player?.avatarUrl,
    gender: known?.gender,
  };
}
