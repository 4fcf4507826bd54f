import { act, create } from 'react-test-renderer';
import type { TableFlightAndNoticeActions } from '../tilekit/tableFeedback';
import type { OkeyLayout } from './layout';
import { useOkeyStore } from './play/okeyStore';
import { createMatchWithHand } from './rules/testTable';
import { okeyViewFor } from './rules/view';
import { useOkeyDrawHandlers } from './tableMoves';

const deny = jest.fn();
const stage = { deny } as unknown as TableFlightAndNoticeActions;
let draws!: ReturnType<typeof useOkeyDrawHandlers>;
function Piles() {
  draws = useOkeyDrawHandlers(stage, {} as OkeyLayout['sizes']);
  return null;
}

test.each([
  ['has taken the only discard', 1, 'ZATEN ÇEKTİN'],
  ['starts the hand with an extra tile', 0, 'TAŞ AT'],
])('refuses a draw with the right banner if the player %s', async (_who, turnSeq, banner) => {
  const match = createMatchWithHand('r1 r2 r3 r4 r5 r6 r7 k1 k2 k3 k4 k5 k6 k7 b1', { turnSeq });
  useOkeyStore.setState({ view: okeyViewFor(match, 0) });
  await act(async () => void create(<Piles />));
  draws.stock.onTap();
  expect(deny).toHaveBeenLastCalledWith(banner);
});
