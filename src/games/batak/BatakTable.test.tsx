import { type Gesture, GestureDetector } from 'react-native-gesture-handler';
import { getByGestureTestId } from 'react-native-gesture-handler/jest-utils';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { initialGameSession, useGameSession } from '../../core/service/gameSession';
import { BatakTableView } from './BatakTable';
import { batakViewFor } from './rules/view';
import { newTable } from './testTable';

const mockSent: object[] = [];
jest.mock('../../core/service/gameSession', () => ({
  ...jest.requireActual('../../core/service/gameSession'),
  sendGameAction: (action: object) => new Promise(() => mockSent.push(action)),
}));
jest.mock('../../table/match/useStageSize', () => ({ useStageSize: () => ({ w: 390, h: 708, onLayout: () => {} }) }));

jest.useFakeTimers();

test('a thumb that rests on the cards leaves the bids to the other one', async () => {
  const view = batakViewFor(newTable(), 0);
  useGameSession.setState({ ...initialGameSession(), view });
  let table!: ReactTestRenderer;
  await act(async () => {
    table = create(<BatakTableView view={view} roster={{}} />);
  });
  // What has just come up under a finger hears no tap yet.
  jest.advanceTimersByTime(1000);
  const hand = getByGestureTestId('batak-hand') as ReturnType<typeof Gesture.Manual>;
  const bid = table.root
    .findAllByType(GestureDetector)
    .find((button) => button.findAll(({ props }) => props.accessibilityLabel === 'İhale 5').length > 0)!;
  const touch = (id: number, numberOfTouches: number) => ({ changedTouches: [{ id, x: 9, y: 9 }], numberOfTouches });
  await act(async () => {
    hand.handlers.onTouchesDown?.(touch(0, 1) as never, {} as never);
    bid.props.gesture.handlers.onTouchesDown(touch(1, 1));
    bid.props.gesture.handlers.onTouchesUp(touch(1, 0), { end: () => {} });
    jest.advanceTimersByTime(0);
  });
  await act(async () => table.unmount());
  expect(mockSent).toEqual([{ type: 'bid', value: 5 }]);
});
