/*
 * Checks how a turn's deadline is derived and how the mounted clock counts down, times out and
 * colours its bar. Fake timers drive the time, and deadlines are set relative to `NOW`, read
 * before each test. The component tests mount the clock through `openClock`, then pass time or
 * change props with the functions it returns.
 */
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { turnKeyOf } from './rules/turn';
import { secondsLeft, TurnClock, type TurnClockProps, timerColor, turnDeadline } from './turnClock';

const turn = { tableId: 't', round: 1, turnSeq: 4, turnIndex: 0 };
const frame = { x: 0, y: 0, w: 100, h: 20 };

let NOW: number;
beforeEach(() => {
  jest.useFakeTimers();
  NOW = performance.now();
});

test('without a deadline from the host, a turn lasts a minute from the first call', () => {
  expect(turnKeyOf(turn)).toBe('t|1|4|0');
  expect(turnDeadline(turn, NOW)).toBe(NOW + 60_000);
  // The first call stored `NOW` as the start for this key, so a call 9 seconds later gives the
  // same end.
  expect(turnDeadline(turn, NOW + 9000)).toBe(NOW + 60_000);
  // A new `turnSeq` changes the key, so the minute starts at this call: 9 + 60 = 69 seconds.
  expect(turnDeadline({ ...turn, turnSeq: 5 }, NOW + 9000)).toBe(NOW + 69_000);
  expect(turnDeadline({ ...turn, online: true, turnDeadline: NOW + 60_400 }, NOW)).toBe(NOW + 60_400);
  expect(secondsLeft(NOW + 60_400, NOW)).toBe(61);
  // The service hasn't sent the end of the turn.
  expect(turnDeadline({ ...turn, round: 2, online: true, turnDeadline: null }, NOW)).toBe(NOW + 60_000);
});

async function openClock(first: Partial<TurnClockProps>) {
  const onTimeout = jest.fn();
  const draw = (props: Partial<TurnClockProps>) => (
    <TurnClock
      active
      turnKey="a"
      deadline={NOW + 3000}
      onTimeout={onTimeout}
      statusFrame={frame}
      secondsFrame={frame}
      barFrame={frame}
      {...props}
    />
  );
  let page!: ReactTestRenderer;
  await act(async () => {
    page = create(draw(first));
  });
  return {
    onTimeout,
    wait: (ms: number) => act(async () => jest.advanceTimersByTimeAsync(ms)),
    // Overrides the defaults in `draw`, not the previous props. The clock stays mounted, so it
    // still remembers which turn has timed out.
    turnTo: (props: Partial<TurnClockProps>) => act(async () => page.update(draw(props))),
    text: () => page.root.findAll((node) => (node.type as unknown) === 'Text').map((node) => node.children.join('')),
  };
}

test('time runs out once per turn', async () => {
  const clock = await openClock({});
  expect(clock.text()).toEqual(['3']);
  await clock.wait(2900);
  expect(clock.onTimeout).not.toHaveBeenCalled();
  await clock.wait(5000);
  expect(clock.text()).toEqual(['0']);
  expect(clock.onTimeout).toHaveBeenCalledTimes(1);
  // With another deadline, the same turn doesn't time out again.
  await clock.turnTo({ deadline: NOW + 10_000 });
  await clock.wait(9000);
  expect(clock.onTimeout).toHaveBeenCalledTimes(1);
});

test.each([3_600_000, -3_600_000])("moving the date by %s ms doesn't change the time left", async (ms) => {
  const clock = await openClock({});
  // Moves the date but not `performance.now()`. After 1100 ms, 1900 are left, which rounds up to
  // 2.
  jest.setSystemTime(Date.now() + ms);
  await clock.wait(1100);
  expect(clock.text()).toEqual(['2']);
  expect(clock.onTimeout).not.toHaveBeenCalled();
});

test("the last turn's 0 doesn't end the next turn", async () => {
  const clock = await openClock({});
  await clock.wait(3100);
  // `NOW` is 3.1 seconds old here, so the new deadline needs the current time.
  await clock.turnTo({ turnKey: 'b', deadline: performance.now() + 60_000 });
  expect(clock.onTimeout).toHaveBeenCalledTimes(1);
  expect(clock.text()).toEqual(['60']);
  await clock.wait(60_100);
  expect(clock.onTimeout).toHaveBeenCalledTimes(2);
});

test('a stopped clock shows no time and never times out', async () => {
  // The deadline has already passed, so only `active` holds the timeout back.
  const clock = await openClock({ active: false, deadline: NOW - 1, label: 'Bekleniyor' });
  await clock.wait(2000);
  expect(clock.text()).toEqual(['Bekleniyor', '—']);
  expect(clock.onTimeout).not.toHaveBeenCalled();
});

// At 0.2 the second blend starts at pure amber, and at 0.45 it reaches gold, as (0.45 - 0.2) /
// 0.25 = 1. Larger shares are clamped to gold.
test.each([
  [0, 'rgb(232, 93, 76)'],
  [0.2, 'rgb(245, 165, 36)'],
  [0.45, 'rgb(245, 197, 66)'],
  [1, 'rgb(245, 197, 66)'],
])('with %s of the time left the bar is %s', (share, color) => expect(timerColor(share)).toBe(color));
