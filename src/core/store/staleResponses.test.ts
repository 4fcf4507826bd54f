/*
 * Checks which balance wins when a response arrives after the balance or the record has changed on
 * the phone.
 */
import { fakeSignIn } from '../service/fakePlayer';
import { installFakeService } from '../service/fakeService';
import { useAppStore } from '../store';
import { balanceResponseReceiver, refreshOwnUser } from './staleResponses';

jest.mock('../../platform/secretStore');

const state = () => useAppStore.getState();

beforeEach(() => fakeSignIn({ id: 'u1', chips: 5000 }));

test('loads the record again if the balance has changed since the request', async () => {
  const sent = installFakeService({
    'GET /v1/me': [{ json: { user: { id: 'u1', chips: 4000 } } }, { json: { user: { id: 'u1', chips: 4750 } } }],
  });
  const refreshed = refreshOwnUser(useAppStore);
  // Runs while the first request is in flight: 5000 - 250 = 4750. The first record's 4000 is
  // therefore not applied, and a second request confirms 4750.
  state().addChips(-250);
  expect(await refreshed).toBe(true);
  expect(state().user.chips).toBe(4750);
  expect(sent).toHaveLength(2);
});

test("a response to an older request doesn't overwrite the balance of a newer record", async () => {
  const sent = installFakeService({ 'GET /v1/me': { json: { user: { id: 'u1', chips: 4000 } } } });
  const applyOld = balanceResponseReceiver(useAppStore);
  const applySame = balanceResponseReceiver(useAppStore);
  await refreshOwnUser(useAppStore);
  // The refresh has raised `balanceVersion`, so the differing 4500 causes a reload, the second
  // request. The later 4000 equals the current balance and needs none.
  applyOld(4500);
  await new Promise((resolve) => setTimeout(resolve, 0));
  expect(state().user.chips).toBe(4000);
  applySame(4000);
  expect(sent).toHaveLength(2);
});
