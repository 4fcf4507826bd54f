import { useCallback } from 'react';
import { own } from '../../core/lookup';
import { useGameSession } from '../../core/service/gameSession';
import { briefName } from '../../table/match/seatNames';
import type { CizView, CizViewPlayer } from './rules/view';

/** What somebody does or writes matters more than all of the name. */
const LONGEST_NAME = 12;
export const shortName = (name: string) => briefName(name, LONGEST_NAME);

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
export function useFaceOf(player: Pick<CizViewPlayer, 'id' | 'name' | 'avatarUrl'> | undefined) {
  const known = useGameSession((session) => own(session.roster, player?.id ?? ''));
  return {
    name: known?.name || player?.name || 'Oyuncu',
    uri: known?.avatarUrl || player?.avatarUrl,
    gender: known?.gender,
  };
}
