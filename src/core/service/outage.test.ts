/*
 * Runs the service in the same process as the app's store, closes it in the middle of a guest's
 * session and starts it again. The test follows one player through the outage: state loaded before
 * it must survive, and a table created afterwards must reach the list through polling.
 */
import type { UncheckedRecord } from '../lookup';

// The service is Node code and not covered by the app's types.
const { startService } = require('../../../service/app');
const { mkdtempSync, rmSync } = require('node:fs');
const { tmpdir } = require('node:os');

jest.mock('../../platform/secretStore');

/**
 * Both launches use the state file in this folder, so it is removed only after the last service
 * has closed.
 */
const folder: string = mkdtempSync(`${tmpdir()}/outage-`);
let service: { app: { close(): Promise<void> }; address: string };
/**
 * Port 0 lets the system pick a free port.
 */
const launchService = async (port = 0) => {
  service = await startService({ port, dataFile: `${folder}/state.json`, onlineEngine: 2 });
};

beforeAll(() => launchService());
afterAll(async () => {
  await service.app.close();
  rmSync(folder, { recursive: true });
});

test('during an outage the player stays signed in, and afterwards the lists update automatically', async () => {
  // The address is known only once the service listens, so the app's modules are required after
  // this line instead of imported at the top.
  process.env.EXPO_PUBLIC_API_BASE = service.address;
  const { api } = require('./api') as typeof import('./api');
  const { bootstrapFromApi } = require('../start/bootstrap') as typeof import('../start/bootstrap');
  const { saveSession } = require('./session') as typeof import('./session');
  const { useAppStore } = require('../store') as typeof import('../store');
  const { LIVE_UPDATES_POLL_MS, startLiveUpdates } =
    require('../../social/liveUpdates') as typeof import('../../social/liveUpdates');
  const state = () => useAppStore.getState();

  const { tokens, user } = await api.guestLogin();
  await saveSession({ tokens, user } as { tokens: typeof tokens; user: UncheckedRecord });
  state().applyRemoteUser(user);
  await expect(bootstrapFromApi(useAppStore)).resolves.toEqual({ ok: true, maintenance: false });
  const { chips, id } = state().user;
  expect(chips).toBeGreaterThan(0);
  const stop = startLiveUpdates();

  await service.app.close();
  await expect(state().createTable({ stake: 0, mode: 'TEK', rounds: 1 })).resolves.toEqual({
    ok: false,
    reason: 'error',
  });
  await expect(bootstrapFromApi(useAppStore)).resolves.toMatchObject({ ok: true });
  expect(state()).toMatchObject({
    isAuthenticated: true,
    user: { id, chips },
    appSettings: { game_state_okey101: 'on' },
  });

  // The app keeps using the first address, so the new service must take over the same port.
  await launchService(Number(new URL(service.address).port));
  const created = await state().createTable({ stake: 0, mode: 'TEK', rounds: 1, name: 'Yeniden' });
  expect(created.ok).toBe(true);
  // Empties the list, so that only a live update can bring the table back.
  useAppStore.setState({ tables: [], lobbyTable: null });
  const isListed = () => state().tables.some(({ name }) => name === 'Yeniden');
  // Running out of time just ends the loop; the expectation below then fails.
  for (const deadline = Date.now() + 3 * LIVE_UPDATES_POLL_MS; !isListed() && Date.now() < deadline; ) {
    await new Promise((resolve) => setTimeout(resolve, 50));
  }
  expect(isListed()).toBe(true);
  stop();
}, 20_000);
