/*
 * Checks when toasts appear and disappear, by publishing a throw through the session store and
 * moving a fake clock. `throwDouble` mounts the table and then delivers the roll, `wait` advances
 * the time, and `notices` holds the result of the latest render.
 */
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { initialGameSession, useGameSession } from '../../core/service/gameSession';
import { makeTextToastData, useTavlaEventNotices } from './notices';
import { rolledView } from './testTable';

let notices!: ReturnType<typeof useTavlaEventNotices>;
function Table({ still }: { still: boolean }) {
  const events = useGameSession((session) => session.events);
  notices = useTavlaEventNotices(
    useGameSession((session) => session.view) as ReturnType<typeof rolledView>,
    'Ali',
    events,
    still,
  );
  return null;
}

const DOUBLE = 'Çift geldi! 4 kez 3 oynarsın';

let screen: ReactTestRenderer;
afterEach(() => act(async () => screen.unmount()));

async function throwDouble(still: boolean) {
  jest.useFakeTimers();
  // The table is mounted before the throw, so the roll reaches the hook as a new event and not as
  // part of its first render.
  const view = rolledView('24:1 6:2', '3:2', [3, 3]);
  useGameSession.setState({ ...initialGameSession(), view });
  await act(async () => {
    screen = create(<Table still={still} />);
  });
  const list = [{ kind: 'roll', seat: 0, dice: [3, 3] }];
  // View and event arrive in one update, and the copy gives the view a new identity.
  await act(async () => useGameSession.setState({ view: { ...view }, events: { seq: 1, list, light: false } }));
}
const wait = (ms: number) => act(async () => jest.advanceTimersByTime(ms));

test('a toast about a throw waits until the dice have landed, and then stays for its full time', async () => {
  await throwDouble(false);
  expect([notices.falls, notices.toast]).toEqual([true, null]);
  await wait(1050);
  expect([notices.falls, notices.toast?.text]).toEqual([false, DOUBLE]);
  // The 3100 ms count from the landing. A toast timed from the throw would already be 4150 ms old
  // here.
  await wait(3100);
  expect(notices.toast?.text).toBe(DOUBLE);
  await wait(200);
  expect(notices.toast).toBeNull();
});

test('with reduced motion, the toast appears at once', async () => {
  await throwDouble(true);
  expect(notices.toast?.text).toBe(DOUBLE);
});

test('other toasts do not wait for the dice', async () => {
  await throwDouble(false);
  await act(async () => notices.say(makeTextToastData('Bu taş şu an oynayamaz')));
  // No time has passed since the throw, so the dice are still falling.
  expect(notices.toast?.text).toBe('Bu taş şu an oynayamaz');
});
