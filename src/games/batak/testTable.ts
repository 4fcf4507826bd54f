import type { MatchSetup } from '../engine';
import { seededRng } from '../random';
import { type BatakCard, cardOf, type TrickEntry } from './rules/cards';
import { ENGINE } from './rules/engine';
import type { BatakState } from './rules/match';

/** Returns the cards with these ids, for example "SA H10". */
export const parseCards = (ids: string) =>
  ids
    .split(' ')
    .filter(Boolean)
    .map((id) => cardOf(id) as BatakCard);

/** Returns the cards as a trick that seat `leader` led. */
export const parseTrick = (ids: string, leader = 0): TrickEntry[] =>
  parseCards(ids).map((card, index) => ({ seat: (leader + index) % 4, card }));

export const testMatchSetup = (options: MatchSetup['options'] = {}, starter?: number): MatchSetup => ({
  seats: ['Ayşe', 'Burak', 'Cem', 'Derya'].map((name, seat) => ({
    id: `p${seat}`,
    name,
    avatarUrl: null,
    isBot: true,
    level: 1,
    isVip: false,
    skill: 'hard',
  })),
  options,
  starter,
  tableId: 't',
  tableName: 'Masa',
  stake: 100,
});

export const newTestMatch = (options: MatchSetup['options'] = {}, starter = 0, seed = 1) =>
  ENGINE.newMatch(testMatchSetup(options, starter), seededRng(seed));

/**
 * Returns a deal in which the cards are being played: seat 0 has a contract of 5, and hearts are trump. There are no
 * earlier tricks. `changes` can override all of this.
 */
export function matchWithHands(hands: readonly string[], trick = '', changes: Partial<BatakState> = {}): BatakState {
  const match = newTestMatch();
  const entries = parseTrick(trick);
  return {
    ...match,
    stage: 'play',
    bid: 5,
    bidder: 0,
    trump: 'H',
    trick: entries,
    turn: entries.length % 4,
    players: match.players.map((player, seat) => ({ ...player, hand: parseCards(hands[seat] ?? '') })),
    ...changes,
  };
}
