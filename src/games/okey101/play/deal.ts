import type { Rng } from '../../random';
import { dealGame, toRackSlots } from '../rules/tiles';
import type { Okey101SeatState } from './record';

/** The fields of a seat that carry over from hand to hand. */
type SeatedPlayer = Pick<Okey101SeatState, 'user' | 'score' | 'isBot' | 'botSkill'>;

/** Deals a hand. Returns the part of a game record that every deal replaces. */
export function dealHand(seats: SeatedPlayer[], starter: number, rng: Rng) {
  const { racks, stock, indicator, okey } = dealGame(4, rng);
  return {
    players: seats.map(
      (seated, seat): Okey101SeatState => ({
        ...seated,
        // The first rack has the extra tile, which belongs to the starter.
        rack: toRackSlots(racks[(seat - starter + 4) % 4]),
        opened: false,
        openedPoints: 0,
        openedWithPairs: false,
      }),
    ),
    stock,
    stockCount: stock.length,
    indicator,
    okeyTile: okey,
    discard: [],
    lastDiscardBySeat: [null, null, null, null],
    tableMelds: [],
    pendingMelds: [],
    phase: 'playing' as const,
    turnIndex: starter,
    starterIndex: starter,
    turnSeq: 0,
    // The starter throws a tile without drawing first.
    drawnThisTurn: true,
    discardDrawTileId: null,
    isLate: false,
    winnerId: null,
    finishKind: null,
    roundDeltas: undefined,
    matchOver: false,
    startedAt: Date.now(),
  };
}
