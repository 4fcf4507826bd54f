/*
 * Plays wins, losses, holds and sign-ins against the app store under a fake clock, and checks
 * which balance stays frozen and which coins fly. A chip change reaches the watcher synchronously,
 * so `frozen` can be checked at once. Flights appear only after an asynchronous search for a
 * balance, so the tests let timers run first. Nothing draws coins here: the tests report landings
 * themselves, or a flight ends by its own timer.
 */
import { createElement } from 'react';
import type { View } from 'react-native';
import { act, create } from 'react-test-renderer';
import { fakeSignIn } from '../core/service/fakePlayer';
import { useAppStore } from '../core/store';
import { seededRng } from '../games/random';
import {
  animateWinnings,
  coinCount,
  coinFx,
  flightArrived,
  flightDone,
  registerTarget,
  setTargetFocused,
  unregisterTarget,
  useCoinFx,
  useDisplayChips,
  watchChipChanges,
} from './coinFx';

jest.mock('../platform/secretStore');

const store = useAppStore;
const state = () => useCoinFx.getState();
const win = (chips: number) => store.setState(({ user }) => ({ user: { ...user, chips: user.chips + chips } }));
const pass = (ms: number) => jest.advanceTimersByTimeAsync(ms);
/**
 * Repeats a constant that `coinFx.ts` doesn't export. If this were shorter, wins in the tests
 * would fall into the quiet time and send nothing.
 */
const QUIET_MS = 6000;

type Frame = [x: number, y: number, width: number, height: number];
/** Registers a balance at this position. If `frame` is null, measuring the balance never returns a result. */
const balanceAt = (frame: Frame | null, bump = () => {}) =>
  registerTarget({
    ref: {
      current: {
        measureInWindow: (callback: (...frame: Frame) => void) => frame && callback(...frame),
      } as unknown as View,
    },
    focused: true,
    bump,
  });

let atTable = false;
let stop = () => {};
let pill = 0;
// The clock must be faked before anything reads it, and the watcher must run before the sign-in,
// which starts a new quiet time. `suppress(0)` ends a suppression that an earlier test may have
// left in the module's state.
beforeEach(async () => {
  jest.useFakeTimers();
  atTable = false;
  stop = watchChipChanges(() => atTable);
  fakeSignIn({ id: 'u1', chips: 1000 });
  pill = balanceAt([200, 20, 80, 40]);
  await pass(QUIET_MS);
  coinFx.suppress(0);
});
afterEach(() => {
  // Log out while the watcher still runs: it then ends the hold and clears flights that would
  // otherwise leak into the next test.
  store.getState().logout();
  stop();
  unregisterTarget(pill);
  jest.useRealTimers();
});

test('holds the balance until the first coin lands, and then shows everything won by then', async () => {
  coinFx.prime({ x: 5, y: 6 });
  win(500);
  await pass(0);
  win(70);
  expect(state()).toMatchObject({
    frozen: 1000,
    flights: [{ from: { x: 5, y: 6 }, to: { x: 240, y: 40 }, amount: 500, coins: 9 }],
    labels: [{ at: { x: 5, y: 6 }, amount: 500 }],
  });
  const [flight] = state().flights;
  // No other flight is under way, so the first coin releases the balance, which is now 1000 + 500
  // + 70 = 1570.
  flightArrived(flight, true);
  expect(state().frozen).toBeNull();
  // The other coins of this flight are still in the air when the player wins again.
  win(30);
  await pass(0);
  // These later coins leave the frozen 1570 alone: `first` is false, and one flight remains after
  // this one is removed.
  flightArrived(flight, false);
  flightDone(flight.id);
  expect(state()).toMatchObject({ frozen: 1570, flights: [{ amount: 30 }] });
});

test.each<[string, () => unknown]>([
  ['at a table', () => (atTable = true)],
  ['while coins are suppressed', () => coinFx.suppress(2000)],
  ['right after a sign-in', () => store.setState(({ user }) => ({ user: { ...user, id: 'u2' } }))],
])("doesn't immediately send coins for chips won %s", async (_when, prepare) => {
  prepare();
  win(500);
  await pass(0);
  expect(state()).toMatchObject({ frozen: null, flights: [] });
});

test('flies winnings from a table once the player is back, unless they have paid the next stake', async () => {
  const comeBack = async () => {
    animateWinnings();
    await pass(0);
    return state().flights.map(({ amount }) => amount);
  };
  atTable = true;
  win(500);
  win(-50);
  expect(await comeBack()).toEqual([]);
  win(500);
  // The second win keeps the `beforeWin` of 1450 set by the first, so one flight carries 500 + 20.
  win(20);
  expect(await comeBack()).toEqual([520]);
  expect(state().frozen).toBe(1450);
  // The list contains flights still in the air. Coming back again adds none, because `beforeWin`
  // is null by now.
  expect(await comeBack()).toEqual([520]);
});

/** The balance in each render. */
const renderedBalances: number[] = [];

function Pill() {
  renderedBalances.push(useDisplayChips(useAppStore(({ user }) => user.chips)));
  return null;
}

test('starts from the old balance in the very first render after a table', () => {
  atTable = true;
  win(500);
  let tabs: ReturnType<typeof create>;
  act(() => {
    tabs = create(createElement(Pill));
  });
  // `animateWinnings` sets `frozen` before it clears `beforeWin`, so there is no moment at which
  // the pill would show the real 1500.
  act(animateWinnings);
  expect(new Set(renderedBalances)).toEqual(new Set([1000]));
  act(() => tabs.unmount());
});

test('sends no coins for chips that were spent, or for an amount that nobody can win', async () => {
  win(-10);
  win(200_000_000_000);
  expect(state().frozen).toBeNull();
});

test('flies winnings once a hold is released, which happens automatically after 15 seconds', async () => {
  coinFx.hold();
  await pass(10_000);
  coinFx.hold();
  win(500);
  await pass(14_999);
  expect(state()).toMatchObject({ frozen: 1000, flights: [] });
  await pass(1);
  expect(state()).toMatchObject({ frozen: 1000, flights: [{ amount: 500 }] });

  // The landing doesn't end this new hold, since `thaw` does nothing while the hold timer is set.
  // After the loss, 600 chips are fewer than the frozen 1000, so the release sends no coins.
  coinFx.hold();
  flightArrived(state().flights[0], true);
  expect(state().frozen).toBe(1000);
  win(-900);
  coinFx.release();
  expect(state().frozen).toBeNull();
});

test('flies coins to the balance on the screen that was focused last, or to none if no such screen is focused', async () => {
  const bump = jest.fn();
  const above = balanceAt([0, 0, 20, 20], bump);
  coinFx.fly(10);
  await pass(0);
  setTargetFocused(above, false);
  coinFx.fly(10);
  await pass(0);
  expect(state().flights.map(({ to }) => to)).toEqual([
    { x: 10, y: 10 },
    { x: 240, y: 40 },
  ]);
  flightArrived(state().flights[0], true);
  expect(bump).toHaveBeenCalledTimes(1);

  setTargetFocused(pill, false);
  coinFx.fly(10);
  // The search lasts 1400 ms with pauses of 110 ms, so it is still running after 1300 ms and over
  // after 1600.
  await pass(1300);
  expect(state().flights).toHaveLength(2);
  await pass(300);
  expect(state().flights[2]).toMatchObject({ to: null, targetId: null });
  unregisterTarget(above);
});

test('drops coins that are still looking for a balance to fly to when the player signs out', async () => {
  setTargetFocused(pill, false);
  win(500);
  expect(state().frozen).toBe(1000);
  // The logout replaces `session`, so the launch that is still searching sees a different one
  // afterwards and stops.
  store.getState().logout();
  expect(state().frozen).toBeNull();
  await pass(3000);
  expect(state().flights).toEqual([]);
});

test('shows the real balance within 20 seconds, whatever has happened before', async () => {
  const rng = seededRng(21);
  const chance = (fraction: number) => rng() < fraction;
  const randomPoint = () => (chance(0.5) ? { x: 100 * rng(), y: 100 * rng() } : undefined);
  let others: number[] = [];
  const events = [
    () => win(Math.ceil(rng() * 5000)),
    () => win(-Math.ceil(rng() * 900)),
    () => coinFx.hold(),
    () => coinFx.release(randomPoint()),
    () => coinFx.prime({ x: 1, y: 1 }),
    () => coinFx.suppress(2000 * rng()),
    () => {
      atTable = chance(0.5);
    },
    animateWinnings,
    () => coinFx.fly(100, randomPoint()),
    () => setTargetFocused(pill, chance(0.5)),
    () => others.push(balanceAt(chance(0.5) ? null : [0, 0, 0, 0])),
    () => others.push(balanceAt([9, 9, 9, 9])),
    () => unregisterTarget(others.pop() ?? 0),
    () => (chance(0.2) ? store.getState().logout() : undefined),
    () => fakeSignIn({ id: chance(0.5) ? 'u1' : 'u2', chips: 1000 }),
    // Coins land and flights end in any order.
    () => {
      for (const flight of state().flights) flightArrived(flight, chance(0.5));
    },
    () => {
      for (const { id } of state().flights) if (chance(0.5)) flightDone(id);
    },
  ];
  for (let evening = 0; evening < 400; evening += 1) {
    for (let i = 0; i < 12; i += 1) {
      events[Math.floor(rng() * events.length)]();
      await pass(chance(0.3) ? 9000 * rng() : 400 * rng());
    }
    // Winnings from a table wait without a time limit, so they have to be sent first. The longest
    // chain then fits into 20 seconds: a hold of 15,000 ms, a search of 1400 plus one pause of
    // 110, and a flight of 3000 make 19,510 ms.
    animateWinnings();
    await pass(20_000);
    expect(state()).toEqual({ frozen: null, beforeWin: null, flights: [], labels: [] });
    for (const other of others) unregisterTarget(other);
    others = [];
  }
});

// 11,548 gives 5 + 1.6 × 4.06251, just above 11.5, so it rounds up to 12, while 11,547 would give
// 11. Amounts below 10 count as 10, and 1e10 would give 21 without the cap of 16.
test.each([
  [1, 7],
  [37, 8],
  [11_548, 12],
  [3_651_742, 16],
  [1e10, 16],
])('%d chips fly as %d coins', (chips, coins) => expect(coinCount(chips)).toBe(coins));
