/*
 * Checks the time text, and the countdown under fake timers with the phone's clock right, an hour
 * fast or an hour slow. The countdown tests share `openTable`, whose render callback keeps the
 * last value and counts the draws, so they need no rendered output. Its `wait` moves the clock and
 * the timers together.
 */
import { act, create } from 'react-test-renderer';
import { useGameSession } from '../../core/service/gameSession';
import type { SeatView } from '../../games/engine';
import { Countdown, formatLeft } from './countdown';

// Seconds are rounded up, so 400 ms still reads 1, and 59,001 ms counts as 60 seconds and switches
// to minutes.
test.each([
  [undefined, false, ''],
  [0, false, '0'],
  [400, false, '1'],
  [59_000, false, '59'],
  [59_001, false, '1:00'],
  [61_000, false, '1:01'],
  [5000, true, '0:05'],
  [3_600_000, false, '60:00'],
])('%s ms (always with minutes: %s) are shown as "%s"', (ms, alwaysMinutes, text) =>
  expect(formatLeft(ms, alwaysMinutes)).toBe(text),
);

const HOUR = 3_600_000;
const SERVICE_NOW = 1_900_000_000_000;

// Replace any view that an earlier test has left. It could have the same `serverNow`, and then the time when it arrived
// would count.
beforeEach(() => useGameSession.setState({ view: { serverNow: 1 } as SeatView }));

/** Prepares a countdown on a phone whose clock is wrong by `error` milliseconds. */
async function openTable(error: number) {
  jest.useFakeTimers({ now: SERVICE_NOW + error });
  let shown: number | null = null;
  let draws = 0;
  const draw = ({ deadline, serverNow }: Partial<SeatView>, everyMs?: number) => (
    <Countdown deadline={deadline} serverNow={serverNow} everyMs={everyMs}>
      {(left) => {
        shown = left;
        draws += 1;
        return null;
      }}
    </Countdown>
  );
  const arrive = (view: Partial<SeatView>) => useGameSession.setState({ view: view as SeatView });
  const wait = (ms: number) => act(async () => jest.advanceTimersByTimeAsync(ms));
  return { draw, arrive, wait, left: () => shown, draws: () => draws };
}

test.each([0, HOUR, -HOUR])('follows the service’s clock if the phone’s is wrong by %s ms', async (error) => {
  const { draw, wait, left, draws } = await openTable(error);
  let page!: ReturnType<typeof create>;
  await act(async () => {
    page = create(draw({ deadline: SERVICE_NOW + 10_000, serverNow: SERVICE_NOW }));
  });
  expect(left()).toBe(10_000);
  await wait(4000);
  expect(left()).toBe(6000);
  // This view doesn't contain the service's time, so the clock offset stays the same.
  await act(async () => page.update(draw({ deadline: SERVICE_NOW + 20_000 })));
  expect(left()).toBe(16_000);
  await wait(60_000);
  expect(left()).toBe(0);
  await act(async () => page.update(draw({})));
  expect(left()).toBeNull();
  // Without a deadline no timer is started, so a second of waiting must add no draw.
  const before = draws();
  await wait(1000);
  expect(draws()).toBe(before);
});

test('renders once per whole second, as soon as the previous one is over', async () => {
  const { draw, wait, left, draws } = await openTable(0);
  await act(async () => void create(draw({ deadline: SERVICE_NOW + 5300, serverNow: SERVICE_NOW }, 1000)));
  // The first redraw is due after 5300 % 1000 = 300 ms. At 299 ms the first draw still stands,
  // with 5.3 seconds rounded up to 6.
  await wait(299);
  expect([draws(), formatLeft(left())]).toEqual([1, '6']);
  await wait(1);
  expect([draws(), formatLeft(left())]).toEqual([2, '5']);
  // Five of these eight waits redraw, at 4, 3, 2, 1 and 0 seconds, which makes 7 with the two
  // earlier draws. At 0 no new timer starts.
  for (let second = 0; second < 8; second += 1) await wait(1000);
  expect([draws(), formatLeft(left())]).toEqual([7, '0']);
});

test('shows the time that is really left when a minimized table is reopened', async () => {
  const { draw, arrive, wait, left } = await openTable(HOUR);
  const view = { deadline: SERVICE_NOW + 15_000, serverNow: SERVICE_NOW };
  arrive(view);
  // The view is in the store nine seconds before the countdown mounts. An offset taken at mount
  // would treat the old `serverNow` as current and show 15,000.
  await wait(9000);
  await act(async () => void create(draw(view)));
  expect(left()).toBe(6000);
});
