/*
 * Checks that a spin gives the right result and balance whether its response arrives, gets lost or
 * has strings for numbers, and that the wheel stops at a slice with the prize. `requestSpin` runs
 * against a fake service with a scripted answer for each route, and the tests then read the
 * balance from the store. That store and the remembered days outlive a single test.
 */
import { CONTENT_DEFAULTS } from '../core/contentDefaults';
import { fakeSignIn } from '../core/service/fakePlayer';
import { type FakeAnswer, installFakeService } from '../core/service/fakeService';
import { useAppStore } from '../core/store';
import { coinFx, useCoinFx } from '../ui/coinFx';
import { ensurePrizeSlice, requestSpin, takeRecoveredWheelPrize } from './wheelSpin';

jest.mock('../platform/secretStore');

const SPIN = 'POST /v1/wheel/spin';
const STATUS = 'GET /v1/wheel/status';
const won: FakeAnswer = { json: { chips: 15_000, prizeIndex: 1, prizeChips: 5000 } };
/**
 * `parseNumber` makes the prize a number, but `prizeIndex` stays the string '1' until
 * `ensurePrizeSlice` converts it.
 */
const wonAsStrings: FakeAnswer = { json: { chips: '15000', prizeIndex: '1', prizeChips: '5000' } };
/**
 * A `spunToday` of 1 is enough, because `takeRecoveredWheelPrize` tests only whether it is truthy.
 */
const bookedAsStrings: FakeAnswer = { json: { spunToday: 1, prizeChips: '5000' } };
const used: FakeAnswer = { status: 409, json: { error: 'already_spun' } };
const booked: FakeAnswer = { json: { spunToday: true, prizeChips: 5000, prizeLabel: '5K' } };
const free: FakeAnswer = { json: { spunToday: false } };
const me = (chips: number): FakeAnswer => ({ json: { user: { id: `u${players}`, chips } } });

let players = 0;
beforeEach(() => {
  // Each test gets its own player, because lost responses are remembered by player and day.
  players += 1;
  fakeSignIn({ id: `u${players}`, chips: 10_000 });
});
// Each prize freezes the balance on display until coins have landed. End that here, because it would last until long
// after the test.
afterEach(() => {
  useCoinFx.setState({ frozen: null });
  coinFx.release();
});
const chips = () => useAppStore.getState().user.chips;
/**
 * `requestSpin` doesn't wait for `refreshOwnUser`, so the fetched balance can reach the store
 * after the result is returned.
 */
const settle = () => new Promise((resolve) => setTimeout(resolve, 20));

test.each<[string, FakeAnswer, FakeAnswer, unknown, number]>([
  ['the response arrives', won, 'offline', { prizeIndex: 1, prizeChips: 5000 }, 15_000],
  ['the response has its numbers as strings', wonAsStrings, 'offline', { prizeIndex: '1', prizeChips: 5000 }, 15_000],
  ['the response is lost, and the booked prize is a string', 'offline', bookedAsStrings, { prizeChips: 5000 }, 15_000],
  ["today's spin was used elsewhere", used, booked, 'used', 15_000],
  ['the response is lost, and the prize is booked', 'offline', booked, { prizeChips: 5000 }, 15_000],
  ['the response breaks off, and the prize is booked', 'cut off', booked, { prizeChips: 5000 }, 15_000],
  ['the spin never reached the service', 'offline', free, 'failed', 10_000],
  ['there is no connection at all', 'offline', 'offline', 'failed', 10_000],
])('settles the outcome and the balance when %s', async (_situation, spin, status, end, balance) => {
  // The service reports 15,000 in each row, so a final balance of 10,000 shows that a failed spin
  // fetched nothing.
  installFakeService({ [SPIN]: spin, [STATUS]: status, 'GET /v1/me': me(15_000) });
  expect(await requestSpin()).toEqual(end);
  await settle();
  expect(chips()).toBe(balance);
});

test('the next try shows a prize that was booked while the connection was lost, but only once', async () => {
  // The first try marks the day as one with a lost response. The second is refused with 409, but
  // because of the mark it still asks for the status, which contains the prize.
  installFakeService({ [SPIN]: ['offline', used], [STATUS]: ['offline', booked], 'GET /v1/me': me(15_000) });
  expect(await requestSpin()).toBe('failed');
  expect(await requestSpin()).toEqual({ prizeChips: 5000 });
  // The second try has removed the mark, so the same status no longer yields a prize.
  expect(takeRecoveredWheelPrize({ spunToday: true, prizeChips: 5000 })).toBeNull();
  expect(await requestSpin()).toBe('used');
});

test.each<[string, number, unknown, [index: number, label: string]]>([
  ['at the slice that the service names', 5000, 1, [1, '5K']],
  ['at the slice that the service names in a string', 5000, '1', [1, '5K']],
  ['at the slice with the prize if the named slice pays another', 5000, 3, [1, '5K']],
  ['at the last slice, which becomes the prize, if no slice has it', 7500, undefined, [5, '7.5K']],
])('the wheel stops %s', (_where, prizeChips, prizeIndex, [index, label]) => {
  // For 5000 with index 3, the named slice pays another amount, so the search finds slice 1. For
  // 7500 the search finds nothing, and slice 5 is replaced.
  const stop = ensurePrizeSlice(CONTENT_DEFAULTS.wheel.slices, { prizeChips, prizeIndex });
  expect([stop.index, stop.prizes[stop.index]]).toEqual([index, { chips: prizeChips, label }]);
});
