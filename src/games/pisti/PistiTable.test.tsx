import type { Gesture } from 'react-native-gesture-handler';
import { getByGestureTestId } from 'react-native-gesture-handler/jest-utils';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { initialGameSession, useGameSession } from '../../core/service/gameSession';
import { PistiTableView } from './PistiTable';
import { pistiViewFor } from './rules/view';
import { tableState } from './testTable';

const mockSent: string[] = [];
jest.mock('../../core/service/gameSession', () => ({
  ...jest.requireActual('../../core/service/gameSession'),
  sendGameAction: ({ cardId }: { cardId: string }) => new Promise(() => mockSent.push(cardId)),
}));
jest.mock('../../table/match/useStageSize', () => ({ useStageSize: () => ({ w: 390, h: 726, onLayout: () => {} }) }));

// The cards lean outwards. The hand begins 550 points below the table's upper edge.
test.each([
  ['the outer edge of the first card', 40, 75, 'S7'],
  ['the upper left corner of the second', 115, 57, 'H9'],
  ['the upper right corner of the third', 275, 57, 'CQ'],
  ['the outer edge of the last', 350, 75, 'DK'],
])('a tap on %s plays the card that is seen there', async (_where, x, y, cardId) => {
  const view = pistiViewFor(tableState('D4', ['S7 H9 CQ DK', 'H2 H3 H4 H5']), 0);
  useGameSession.setState({ ...initialGameSession(), view });
  let table!: ReactTestRenderer;
  await act(async () => {
    table = create(<PistiTableView view={view} roster={[] as never} />);
  });
  const { handlers } = getByGestureTestId('pisti-hand') as ReturnType<typeof Gesture.Manual>;
  const event = (numberOfTouches: number) => ({ changedTouches: [{ id: 0, x, y }], numberOfTouches }) as never;
  mockSent.length = 0;
  await act(async () => {
    handlers.onTouchesDown?.(event(1), {} as never);
    handlers.onTouchesUp?.(event(0), { end: () => {} } as never);
  });
  await act(async () => table.unmount());
  expect(mockSent).toEqual([cardId]);
});
