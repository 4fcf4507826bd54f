/*
 * Runs the fallback over a fake store whose writes take at least a millisecond and fail while it
 * is full. The tests compare what the wrapper answers with `written`, and depend on the order in
 * which new writes and retries are queued.
 */
import { withMemoryFallback } from './withMemoryFallback';

/** A phone whose storage can be full. `written` is what the next start of the app finds. */
function phone() {
  const written: Record<string, string> = {};
  const state = { isFull: false };
  const write = async (change: () => void) => {
    // Read before the wait, so a write that has already begun keeps its outcome when a test
    // changes `isFull`.
    const { isFull } = state;
    await new Promise((resolve) => setTimeout(resolve, 1));
    if (isFull) throw new Error('SQLITE_FULL');
    change();
  };
  const store = withMemoryFallback({
    get: async (key) => written[key] ?? null,
    set: (key, text) => write(() => Object.assign(written, { [key]: text })),
    remove: (key) => write(() => delete written[key]),
  });
  return { store, written, state };
}

test('keeps values that a full phone refuses, and writes them as soon as there is space', async () => {
  const { store, written, state } = phone();
  await store.set('music', 'on');
  await store.set('address', 'old');
  state.isFull = true;
  await expect(store.set('music', 'off')).resolves.toBe(false);
  await store.remove('address');
  expect([await store.get('music'), await store.get('address')]).toEqual(['off', null]);
  expect(written).toEqual({ music: 'on', address: 'old' });

  state.isFull = false;
  await expect(store.set('sound', 'off')).resolves.toBe(true);
  // The write of `sound` only queued the retries of `music` and `address`. This write lines up
  // behind them, so once it is done, they are too.
  await store.set('vibration', 'off');
  expect(written).toEqual({ music: 'off', sound: 'off', vibration: 'off' });
});

test("doesn't make a write wait for later writes or for values that the phone has refused before", async () => {
  const { store, written, state } = phone();
  state.isFull = true;
  await store.set('music', 'off');
  state.isFull = false;
  const signedIn = store.set('session', 'Ayşe');
  // Queued second, with the retry of `music` third, so neither is written when `signedIn`
  // resolves.
  void store.set('draft', 'Selam');
  await signedIn;
  expect(written).toEqual({ session: 'Ayşe' });
});

test("doesn't restore a session after the sign-out if the phone hadn't written it yet", async () => {
  const { store, written, state } = phone();
  state.isFull = true;
  await store.set('session', 'Ayşe');
  state.isFull = false;
  void store.set('sound', 'off');
  // Replaces the pending 'Ayşe' with null before `sound` is written and triggers the retry, which
  // then finds no name to write.
  const signedOut = store.remove('session');
  expect(await store.get('session')).toBeNull();
  await signedOut;
  expect(written).toEqual({ sound: 'off' });
});
