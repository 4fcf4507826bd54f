/*
 * Renders the table against the session store and checks what screen readers, keyboards and
 * switches get from it. Table reads its view from the store, so a test moves the game on with
 * setState. Time is faked, so nothing that waits for a timer happens until a test advances the
 * clock.
 */
import { AccessibilityInfo } from 'react-native';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { initialGameSession, useGameSession } from '../../core/service/gameSession';
import { MultiTouchButton } from '../../ui/MultiTouchButton';
import type { TavlaView } from './rules/view';
import { TavlaTable } from './TavlaTable';
import { rolledView } from './testTable';

// The test renderer does no layout, so onLayout would never report a size. This gives the table a
// fixed portrait stage.
jest.mock('../../table/match/useStageSize', () => ({ useStageSize: () => ({ w: 390, h: 708, onLayout: () => {} }) }));

jest.useFakeTimers();
beforeEach(() => jest.clearAllMocks());

const Table = () => (
  <TavlaTable view={useGameSession((session) => session.view) as TavlaView} roster={{}} landscape={false} />
);

test("announces first that the opponent cannot play, and then once that it is the player's turn", async () => {
  const shown = (changes: Partial<TavlaView>) => ({
    ...rolledView('24:1 6:2', '3:2', [3, 1]),
    rolled: false,
    ...changes,
  });
  useGameSession.setState({ ...initialGameSession(), view: shown({ turn: 1 }) });
  let table!: ReactTestRenderer;
  await act(async () => {
    table = create(<Table />);
  });
  // The events still tell of the opponent's lost throw, while the view that arrives with them is
  // already one turn further.
  const list = [
    { kind: 'roll', seat: 1, dice: [6, 5] },
    { kind: 'noMove', seat: 1 },
  ];
  const events = { seq: 1, list, light: false };
  await act(async () => useGameSession.setState({ view: shown({}), events }));
  // A separate act for each second lets React render and start new timers before the next second
  // passes.
  for (let second = 0; second < 6; second += 1) await act(async () => jest.advanceTimersByTime(1000));
  const announced = jest.mocked(AccessibilityInfo.announceForAccessibility).mock.calls.flat();
  expect(announced).toEqual(['other oynayamadı', 'Zara dokun']);
  await act(async () => table.unmount());
});

test('keyboard and switch focus stops only at places that can be used now', async () => {
  useGameSession.setState({ ...initialGameSession(), view: rolledView('24:1 6:2', '3:2', [3, 1]) });
  let table!: ReactTestRenderer;
  await act(async () => {
    table = create(<Table />);
  });
  const places = () =>
    table.root.findAll(({ type, props }) => type === MultiTouchButton && /^tavla-/.test(props.testID));
  const stops = () => places().flatMap(({ props }) => (props.tabIndex === 0 ? [props.accessibilityLabel] : []));
  expect(stops()).toEqual(['Hane 6, 2 taşın, oynatılabilir', 'Hane 24, 1 taşın, oynatılabilir']);
  await act(async () => jest.advanceTimersByTime(500));
  await act(async () => places()[5].props.onPress());
  // With 3 and 1 left to play, a checker on 6 reaches 3 or 5 with one die and 2 with both.
  const targets = [2, 3, 5].map((point) => `Hane ${point}, boş, buraya oyna`);
  expect(stops()).toEqual([...targets, 'Hane 6, 2 taşın, oynatılabilir', 'Hane 24, 1 taşın, oynatılabilir']);
  await act(async () => table.unmount());
});
