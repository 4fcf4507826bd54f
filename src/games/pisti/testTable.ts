import { seededRng } from '../random';
import { cardFromId, type PistiCard } from './rules/cards';
import { ENGINE } from './rules/engine';
import type { PistiState } from './rules/match';

export const parseCards = (ids: string) =>
  ids
    .split(' ')
    .filter(Boolean)
    .map((id) => cardFromId(id) as PistiCard);

export const newTestMatch = (seed: number, target = 101) =>
  ENGINE.newMatch(
    {
      seats: ['me', 'other'].map((id) => ({ id, name: id, avatarUrl: null, isBot: true, level: 1, isVip: false })),
      options: { target },
      starter: 0,
      tableId: 't',
      tableName: 'Masa',
      stake: 100,
    },
    seededRng(seed),
  );

/**
 * Returns a match with these cards on the floor and in the hands. It's seat 0's turn unless `changes` says otherwise.
 * The deck isn't adjusted, so it may contain the same cards.
 */
export function matchWithHands(pile: string, hands: [string, string], changes: Partial<PistiState> = {}): PistiState {
  const fresh = newTestMatch(1);
  const players = fresh.players.map((player, seat) => ({ ...player, hand: parseCards(hands[seat]) }));
  return { ...fresh, pile: parseCards(pile), hidden: [], players, ...changes };
}
