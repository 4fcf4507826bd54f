/*
 * Runs the first-purchase offer against a fake service, from the request through the shared store
 * and the record on the phone to the components that show it. `Date.now` is pinned while real
 * timers keep running, so end times can be compared exactly and a tick alone doesn't change the
 * time left. The offer store keeps its state from one test to the next; a test that depends on the
 * starting state resets it.
 */
import { NavigationContext } from '@react-navigation/native';
import { AppState } from 'react-native';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { fakeSignIn } from '../core/service/fakePlayer';
import { type FakeAnswer, installFakeService } from '../core/service/fakeService';
import { useAppStore } from '../core/store';
import { unencryptedStore } from '../platform/unencryptedStore';
import {
  type FirstOfferStatus,
  markFirstOfferUsed,
  refreshFirstOffer,
  useFirstOffer,
  useFirstOfferStore,
} from './firstOffer';
import { type PurchaseItem, useChipPurchase } from './purchaseFlow';

const OFFER = 'GET /v1/shop/offer';
const KEY = 'shop:first-offer:v1:ben';
const HOUR = 3_600_000;
const NOW = 1_800_000_000_000;

/**
 * Gives the end in hours after `NOW`, not the time left, so the number stays the same when a test
 * moves the clock. Without an end it stays null.
 */
const offer = () => {
  const { userId, status, endsAt } = useFirstOfferStore.getState();
  return [userId, status, endsAt && (endsAt - NOW) / HOUR];
};

beforeEach(async () => {
  jest.spyOn(Date, 'now').mockReturnValue(NOW);
  fakeSignIn({ id: 'ben' });
  // A record left by an earlier test would be taken for this player's offer whenever the service
  // gives no answer.
  await unencryptedStore.remove(KEY);
});
let screen: ReactTestRenderer | undefined;
afterEach(() => {
  act(() => screen?.unmount());
  jest.restoreAllMocks();
});

// A negative remaining time is raised to 0, which puts the end at `NOW`. An end that isn't in the
// future means no offer, yet the record doesn't count as a purchase.
test.each([
  ['is active', { eligible: true, remainingSec: 7200 }, 'active', 2, false],
  ['has no time left', { eligible: true, remainingSec: -5 }, 'none', null, false],
  ['was used', { eligible: false, remainingSec: 0, reason: 'purchased' }, 'none', null, true],
])("applies and saves the service's response that the offer %s", async (_situation, json, status, hours, purchased) => {
  const sent = installFakeService({ [OFFER]: { json } });
  // The second call starts while the first is still loading and must join it, so one request is
  // expected.
  await Promise.all([refreshFirstOffer(), refreshFirstOffer()]);
  expect([offer(), sent.length]).toEqual([['ben', status, hours], 1]);
  expect(JSON.parse((await unencryptedStore.get(KEY))!)).toEqual({ expiresAt: NOW + (hours ?? 0) * HOUR, purchased });
});

test.each<[string, FakeAnswer]>([
  ["the service can't be reached", 'offline'],
  ['a captive portal responds', { text: '' }],
])('starts a single offer on the phone if %s', async (_situation, answer) => {
  installFakeService({ [OFFER]: answer });
  await refreshFirstOffer();
  expect(offer()).toEqual(['ben', 'active', 6]);
  // Two hours later the stored record must still set the end. A fresh offer would end 8 hours
  // after `NOW` instead of 6.
  jest.spyOn(Date, 'now').mockReturnValue(NOW + 2 * HOUR);
  await refreshFirstOffer();
  expect(offer()).toEqual(['ben', 'active', 6]);
  await markFirstOfferUsed();
  // The service still gives no usable answer, so this refresh relies on the record that the
  // purchase has just saved.
  await refreshFirstOffer();
  expect(offer()).toEqual(['ben', 'none', null]);
});

test('starts no offer on the phone for VIP members or guests', async () => {
  const sent = installFakeService({});
  useAppStore.setState(({ user }) => ({ user: { ...user, isVip: true } }));
  await refreshFirstOffer();
  expect(offer()).toEqual(['ben', 'none', null]);
  fakeSignIn({ id: 'misafir', isGuest: true });
  await refreshFirstOffer();
  // The one request is the VIP member's, whose status matters only once the service has given no
  // answer. A guest's refresh ends before any request.
  expect([offer(), sent.length]).toEqual([['misafir', 'none', null], 1]);
});

test('ignores a response that arrives after a purchase or a change of player', async () => {
  const open = { json: { eligible: true, remainingSec: 3600 }, afterMs: 20 };
  installFakeService({ [OFFER]: [open, open, { json: { eligible: false } }] });
  const refreshing = refreshFirstOffer();
  // The purchase clears the running request, so the open offer that arrives 20 ms later is
  // dropped. If it were applied, it would bring the offer back and overwrite the saved purchase.
  await markFirstOfferUsed();
  await refreshing;
  expect(offer()).toEqual(['ben', 'none', null]);

  const refreshingAgain = refreshFirstOffer();
  // `setOffer` writes under whoever is signed in at that moment, so the late answer for "ben"
  // would otherwise give "sen" an active offer. The new player must also get a request of their
  // own instead of sharing the running one.
  fakeSignIn({ id: 'sen' });
  await Promise.all([refreshingAgain, refreshFirstOffer()]);
  expect(offer()).toEqual(['sen', 'none', null]);
});

let shown: FirstOfferStatus;
function Offer() {
  shown = useFirstOffer({ tick: true });
  return null;
}

let renderCount = 0;
function Card() {
  renderCount += 1;
  useFirstOffer();
  return null;
}

// A member's card renders once while the status is unknown and once for the first response. A
// guest's status is known from the start, so one render is enough.
test.each([
  ['of an active offer', false, [7200, 7198], 2],
  ['without an offer', false, [0], 2],
  ['for a guest', true, [], 1],
])("doesn't re-render after an unchanged refresh %s", async (_what, isGuest, seconds, expected) => {
  installFakeService({
    [OFFER]: seconds.map((remainingSec) => ({ json: { eligible: remainingSec > 0, remainingSec } })),
  });
  fakeSignIn({ id: 'ben', isGuest });
  // Back to "unknown", or a state left by an earlier test could match the response and hide a
  // render.
  useFirstOfferStore.setState(useFirstOfferStore.getInitialState());
  renderCount = 0;
  await act(async () => {
    screen = create(<Card />);
  });
  // The second response puts the end at 1,300 + 7,198,000 ms after `NOW`, 700 ms before the first
  // one. That is under the tolerance of 2,000 ms, so the stored end is kept and nothing renders.
  jest.spyOn(Date, 'now').mockReturnValue(NOW + 1300);
  await act(refreshFirstOffer);
  expect(renderCount).toBe(expected);
});

const onDone = jest.fn();
let flow: ReturnType<typeof useChipPurchase>;
function Shop() {
  flow = useChipPurchase({ offerActive: useFirstOffer().active, onDone });
  return null;
}

test('refuses an offer that the player has already used on another phone', async () => {
  const open = { json: { eligible: true, remainingSec: 7200 } };
  // The first answer opens the offer when the shop mounts; the second reports the purchase made
  // elsewhere.
  installFakeService({ [OFFER]: [open, { json: { eligible: false, reason: 'purchased' } }] });
  const purchasePackage = jest.fn();
  useAppStore.setState({ purchasePackage });
  await act(async () => {
    screen = create(<Shop />);
  });
  const item: PurchaseItem = { id: 'daily1', membership: false, title: 'İlk alım', price: '₺24,99', art: 'vip' };
  await act(async () => flow.pick(item));
  await act(() => flow.buy(flow.confirm!));
  expect(onDone.mock.calls).toEqual([['expired', item]]);
  expect(purchasePackage).not.toHaveBeenCalled();
  // After the refusal nothing may stay open or locked, or the player couldn't pick another
  // product.
  expect([flow.confirm, flow.buying, flow.isLocked()]).toEqual([null, null, false]);
});

test.each([
  ['ahead', 24 * 365],
  ['back', -24 * 365],
])("keeps the offer when the phone's clock is set %s by a year", async (_way, hours) => {
  installFakeService({ [OFFER]: { json: { eligible: true, remainingSec: 7200 } } });
  await refreshFirstOffer();
  // The spy has to be in place before the component mounts, since it collects the listeners that
  // the test calls later.
  const listen = jest.spyOn(AppState, 'addEventListener');
  await act(async () => {
    screen = create(<Offer />);
  });
  expect(shown).toMatchObject({ active: true, remaining: 2 * HOUR });
  jest.spyOn(Date, 'now').mockReturnValue(NOW + hours * HOUR);
  await act(async () => {
    // Returning to the app reloads the offer, and its end is worked out again from the changed
    // clock: a year ahead, it moves to 8,760 + 2 hours after `NOW`. With the old end, the offer
    // would be over, or have a year too much left if the clock went back.
    for (const [, listener] of listen.mock.calls) listener('active');
  });
  // Waits for more than one tick of a second, which must not end the offer either.
  await act(() => new Promise((resolve) => setTimeout(resolve, 1100)));
  expect(shown).toMatchObject({ active: true, remaining: 2 * HOUR });
});

test('stops the countdown behind another screen and corrects it when the player comes back', async () => {
  installFakeService({ [OFFER]: { json: { eligible: true, remainingSec: 7200 } } });
  await refreshFirstOffer();
  let isFocused = true;
  const listeners = new Set<() => void>();
  // Ignores the event's name, so each listener hears of both focus and blur.
  const addListener = (_event: string, listener: () => void) => {
    listeners.add(listener);
    return () => listeners.delete(listener);
  };
  const stack = { isFocused: () => isFocused, addListener };
  await act(async () => {
    screen = create(
      <NavigationContext value={stack as never}>
        <Offer />
      </NavigationContext>,
    );
  });
  const focus = (focused: boolean) =>
    act(async () => {
      // The flag changes before the listeners run, so one that asks `isFocused` gets the new
      // value.
      isFocused = focused;
      for (const listener of listeners) listener();
    });
  await focus(false);
  jest.spyOn(Date, 'now').mockReturnValue(NOW + HOUR);
  await act(() => new Promise((resolve) => setTimeout(resolve, 1100)));
  // A countdown still running would have ticked by now and shown one hour.
  expect(shown.remaining).toBe(2 * HOUR);
  installFakeService({ [OFFER]: { json: { eligible: true, remainingSec: 3600 } } });
  await focus(true);
  expect(shown.remaining).toBe(HOUR);
});
