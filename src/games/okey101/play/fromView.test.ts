/*
 * Checks how viewToGameState turns one seat's view of a match into the record that the phone
 * shows. One hosted match supplies the views: seen overrides fields in the view of seat 2, and
 * show converts the result, together with an earlier record where a test needs one. That record
 * carries what a view lacks, such as rack slots and user objects.
 */
import { type Okey101View, viewFor } from '../rules/view';
import { viewToGameState } from './fromView';
import type { GameRecord } from './record';
import {
  createTestUser,
  formatTileIds,
  newHostedTestMatch,
  newTestMeld,
  parseNamedRack,
  parseNamedTiles,
} from './testTable';

const match = newHostedTestMatch(3);
const roster = new Map([['ada', { ...createTestUser('ada'), city: 'İzmir' }]]);
const options = { pendingMelds: [], startedAt: 5, roster };
const seen = (changes: Partial<Okey101View> = {}): Okey101View => ({ ...viewFor(match, 2), ...changes });
const show = (view: Okey101View, previous: GameRecord | null = null, more = {}) =>
  viewToGameState(view, previous, createTestUser('ben'), { ...options, ...more });

test('rotates the table to put the player at seat 0', () => {
  const [r5] = parseNamedTiles('r5');
  const game = show(
    seen({
      phase: 'finished',
      melds: [{ ...newTestMeld('m1', 'r5 r6 r7'), ownerIndex: 0 }],
      lastDiscardBySeat: [r5, null, null, null],
      winnerSeat: 2,
      roundDeltas: [1, 2, 3, 4],
    }),
  );
  expect(game.players.map((player) => player.user.id)).toEqual(['ben', 'can', 'ada', 'bot-1']);
  expect(game.players[2].user.city).toBe('İzmir');
  // The view belongs to seat 2, so local seat 0 reads index 2: deltas 1, 2, 3, 4 become 3, 4, 1,
  // 2, and a discard or meld of seat 0 moves to 2.
  expect(game).toMatchObject({ turnIndex: 1, starterIndex: 1, winnerId: 'me', roundDeltas: [3, 4, 1, 2] });
  expect(game.lastDiscardBySeat).toEqual([null, null, r5, null]);
  expect(game.tableMelds[0].ownerIndex).toBe(2);
  expect(show(seen({ winnerSeat: undefined })).winnerId).toBeNull();
});

test.each([
  ['the slot where it was dropped', 5, 'r5 - - - - k9 - - - b7'],
  ['the first free slot when that one is taken', 0, 'r5 k9 - - - - - - - b7'],
  ['the first free slot when no slot was chosen', undefined, 'r5 k9 - - - - - - - b7'],
])('puts a new tile into %s and leaves the others where they were', (_where, drawSlot, expected) => {
  // In the next view y2 has left the hand, which frees slot 5 for k9. That hand lists b7 first,
  // but its order must not move tiles.
  const before = show(seen({ myHand: parseNamedTiles('r5 y2 b7') }));
  before.players[0].rack = parseNamedRack('r5 - - - - y2 - - - b7');
  const after = show(seen({ myHand: parseNamedTiles('b7 r5 k9') }), before, { drawSlot });
  expect(formatTileIds(after.players[0].rack.slice(0, 10))).toBe(expected);
});

test('hides the tiles of other seats, except the one that everyone saw them take', () => {
  const [r5] = parseNamedTiles('r5');
  const before = show(seen({ discard: [r5] }));
  // View seat 0 is local seat 2. The owed r5 is also looked up in the previous discard pile, and
  // it replaces the last hidden tile, so the count stays 21.
  const game = show(seen({ turn: 0, owedTileId: 'r5' }), before);
  const rack = game.players[2].rack.filter((tile) => tile !== null);
  expect(rack).toHaveLength(21);
  expect(rack.at(-1)).toEqual(r5);
  expect(rack.slice(0, -1).every((tile) => tile.value === 0)).toBe(true);
});

test("keeps the turn's deadline on the phone's clock steady between two views of a turn", () => {
  jest.useFakeTimers();
  const deadline = (end: number, previous: GameRecord | null = null) =>
    show(seen({ deadline: end, serverNow: 7_000_000 }), previous);
  const first = deadline(7_030_000);
  expect(first.turnDeadline).toBe(30_000);
  // Within one turn, a deadline that moves by 1,499 ms is ignored, and one that moves by 1,500 ms
  // is taken over.
  expect(deadline(7_031_499, first).turnDeadline).toBe(30_000);
  expect(deadline(7_031_500, first).turnDeadline).toBe(31_500);
  expect(show(seen(), first).turnDeadline).toBeNull();
  jest.useRealTimers();
});

test('replaces the user record of a player who disconnects, but keeps those of the others', () => {
  const away = seen();
  const gone = { ...away, players: away.players.map((player) => ({ ...player, connected: player.id !== 'ada' })) };
  const first = show(seen());
  const second = show(gone, first);
  // The comparison is by identity: an unaffected player keeps the same user object.
  expect(second.players[1].user).toBe(first.players[1].user);
  expect(second.players[2].user).toMatchObject({ id: 'ada', city: 'İzmir', online: false });
});
