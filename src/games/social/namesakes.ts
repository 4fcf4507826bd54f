import { useMemo } from 'react';
import { ownPropertyOf } from '../../core/lookup';
import { useGameSession } from '../../core/service/gameSession';
import { lowerTr, upperTr } from '../../core/turkish';
import { firstName } from '../../table/match/seatNames';

/**
 * Gives players an initial if they share a first name and the initial tells them apart. Otherwise nobody would know who
 * is meant by "Bence Mustafa", so two players with that name are called "Mustafa Ö." and "Mustafa A.".
 */
export function withDistinctNames<Player extends { name: string }>(players: readonly Player[]): Player[] {
  const firstNames = players.map(({ name }) => firstName(name));
  const namesWithInitial = players.map(({ name }, i) => {
    const [, ...others] = name.split(' ');
    const [initial] = others.at(-1) ?? '';
    return initial ? `${firstNames[i]} ${upperTr(initial)}.` : firstNames[i];
  });
  const isUnique = (names: string[], i: number) =>
    names.filter((name) => lowerTr(name) === lowerTr(names[i])).length === 1;
  return players.map((player, i) =>
    isUnique(firstNames, i) || !isUnique(namesWithInitial, i) ? player : { ...player, name: namesWithInitial[i] },
  );
}

/**
 * Returns the players with names that tell them apart, as far as initials can. The names that the app knows take
 * precedence over those in the match, which may be older.
 */
export function usePlayersWithDistinctNames<Player extends { id: string; name: string }>(
  players: readonly Player[],
): Player[] {
  const roster = useGameSession((session) => session.roster);
  return useMemo(
    () =>
      withDistinctNames(
        players.map((player) => ({ ...player, name: ownPropertyOf(roster, player.id)?.name || player.name })),
      ),
    [players, roster],
  );
}
