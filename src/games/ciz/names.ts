import { useCallback } from 'react';
import { ownPropertyOf } from '../../core/lookup';
import { useGameSession } from '../../core/service/gameSession';
import { lowerTr } from '../../core/turkish';
import { briefName, firstName, nameWidthInEms } from '../../table/match/seatNames';
import { MIN_FONT_SIZE } from '../../table/match/tableText';
import type { CizView, CizViewPlayer } from './rules/view';

/** Names with more characters are shortened if possible. */
const MAX_NAME_LENGTH = 12;
export const shortName = (name: string) => briefName(name, MAX_NAME_LENGTH);

/**
 * Returns a first name for a strip of many players. A name wider than `maxWidth` is split into two lines if possible,
 * such as "Misafir" and "1234", or "Abdur-" and "rahman".
 */
export function wrapFirstName(name: string, maxWidth: number): string {
  const shownName = firstName(name);
  if (MIN_FONT_SIZE * nameWidthInEms(shownName) <= maxWidth) return shownName;
  if (shownName.includes(' ')) return shownName.replace(' ', '\n');
  const middle = shownName.length / 2;
  // Split between two syllables, as near to the middle as possible. In Turkish, a consonant right before a vowel starts
  // a syllable.
  const [splitIndex] = [...lowerTr(shownName).matchAll(/[^aeıioöuü](?=[aeıioöuü])/gu)]
    .map(({ index }) => index)
    .filter((index) => index > 1)
    .sort((a, b) => Math.abs(a - middle) - Math.abs(b - middle));
  return splitIndex === undefined ? shownName : `${shownName.slice(0, splitIndex)}-\n${shownName.slice(splitIndex)}`;
}

/**
 * Returns a function that returns the name of a seat's player, or “Sen” for the viewer. The name in the session's
 * `roster` takes precedence over the one in the match.
 */
export function useSeatNameLookup({ players, me }: Pick<CizView, 'players' | 'me'>): (seat: number) => string {
  const roster = useGameSession((session) => session.roster);
  return useCallback(
    (seat) => {
      const player = players[seat];
      if (!player) return 'Oyuncu';
      return seat === me ? 'Sen' : ownPropertyOf(roster, player.id)?.name || player.name;
    },
    [players, me, roster],
  );
}

/** Returns one player's name and picture. A missing player gets a generic name and no picture. */
export function usePlayerNameAndPicture(player: Pick<CizViewPlayer, 'id' | 'name' | 'avatarUrl'> | undefined) {
  const rosterEntry = useGameSession((session) => ownPropertyOf(session.roster, player?.id ?? ''));
  return {
    name: rosterEntry?.name || player?.name || 'Oyuncu',
    uri: rosterEntry?.avatarUrl || player?.avatarUrl,
    gender: rosterEntry?.gender,
  };
}
