/*
 * Checks which draws `useOkeyDrawHandlers` lets through and which banner it shows for a refused
 * one. Each test puts a view into the real store, renders `Piles` to run the hook, and then calls
 * the handlers that the render left in `draws`.
 */
import { createRef } from 'react';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import type { PileDrawHandlers } from '../tilekit/pileDraws';
import type { TableFlightAndNoticeActions } from '../tilekit/tableFeedback';
import { okeyDraw } from './play/okeyGame';
import { useOkeyStore } from './play/okeyStore';
import { createMatchWithHand } from './rules/testTable';
import { okeyViewFor } from './rules/view';
import { useOkeyDrawHandlers } from './tableMoves';

jest.useFakeTimers();
// Jest hoists this above the imports, so the hook gets the mock too. The mock leaves the store
// unchanged, so one test can draw several times.
jest.mock('./play/okeyGame', () => ({ okeyDraw: jest.fn(() => ({ ok: true })) }));

const RACK = { remasure() {}, box: () => ({ x: 0, y: 0, w: 300, h: 120 }), hitSlot: () => 4 };
const deny = jest.fn();
const stage = {
  deny,
  isDrawing: () => false,
  places: { rack: { current: RACK }, stock: createRef(), discards: [] },
} as unknown as TableFlightAndNoticeActions;

let draws!: PileDrawHandlers;
function Piles({ canDraw }: { canDraw: boolean }) {
  draws = useOkeyDrawHandlers(stage, { drawW: 28, drawH: 39 } as never, canDraw);
  return null;
}

test("just after the turn has begun, a tap on the left neighbour's pile takes no tile, but a drag does", async () => {
  // With three tiles, `drawn` is false and the hand isn't full. The `k9` gives the left pile a
  // tile to take.
  useOkeyStore.setState({ view: okeyViewFor(createMatchWithHand('r1 r2 r3', {}, 'k9'), 0) });
  let page!: ReactTestRenderer;
  await act(async () => {
    page = create(<Piles canDraw={false} />);
  });
  await act(async () => jest.advanceTimersByTimeAsync(5000));
  await act(async () => page.update(<Piles canDraw />));
  // The early-tap check is keyed on `canDraw`, so its time starts at the update above. A tap after
  // 300 ms is still early, but one after 600 ms counts.
  await act(async () => jest.advanceTimersByTimeAsync(300));

  draws.incoming.onTap();
  expect(okeyDraw).not.toHaveBeenCalled();
  draws.stock.onTap();
  expect(okeyDraw).toHaveBeenLastCalledWith('stock', undefined);
  draws.incoming.onDrop(150, 60);
  expect(okeyDraw).toHaveBeenLastCalledWith('discard', 4);

  await act(async () => jest.advanceTimersByTimeAsync(300));
  draws.incoming.onTap();
  expect(okeyDraw).toHaveBeenLastCalledWith('discard', undefined);
  await act(async () => page.unmount());
});

test.each([
  ['has taken the only discard', 1, 'ZATEN ÇEKTİN'],
  ['starts the hand with an extra tile', 0, 'TAŞ AT'],
])('refuses a draw with the right banner if the player %s', async (_who, turnSeq, banner) => {
  // The 15 tiles set `drawn`, so only `turnSeq` decides between the two banners.
  const match = createMatchWithHand('r1 r2 r3 r4 r5 r6 r7 k1 k2 k3 k4 k5 k6 k7 b1', { turnSeq });
  useOkeyStore.setState({ view: okeyViewFor(match, 0) });
  await act(async () => void create(<Piles canDraw={false} />));
  draws.stock.onTap();
  expect(deny).toHaveBeenLastCalledWith(banner);
});
