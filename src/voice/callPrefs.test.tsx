/*
 * Tests the call setting when saves fail, overlap, lose their response or outlast the player's
 * session. An empty component runs the hook and exposes its result, while a fake service answers
 * loading and saving. Time moves only through `settle`, so the delays in each test decide which
 * response comes first. The last test needs no component, because it checks what is sent at the
 * app's start.
 */
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { AppAlert } from '../core/alert';
import { fakeSignIn } from '../core/service/fakePlayer';
import { type FakeAnswer, installFakeService } from '../core/service/fakeService';
import { unencryptedStore } from '../platform/unencryptedStore';
import { sendPendingCallPrefs, useCallPrefs } from './callPrefs';

const PREFS = 'GET /v1/me/call-prefs';
const SAVE = 'POST /v1/me/call-prefs';

let prefs: ReturnType<typeof useCallPrefs>;
let page: ReactTestRenderer;
function Switches() {
  // Replaced on every render, so tests must read `prefs` again after each step.
  prefs = useCallPrefs(true);
  return null;
}
const settle = (ms = 0) => act(async () => void (await jest.advanceTimersByTimeAsync(ms)));

beforeEach(() => {
  jest.restoreAllMocks();
  jest.useFakeTimers();
  fakeSignIn({ id: 'ben' });
});
// Unmounting stops the hook's polling, which would otherwise run on into the next test.
afterEach(() => act(() => page?.unmount()));

const open = async () => {
  act(() => {
    page = create(<Switches />);
  });
  await settle();
};

test("shows the service's setting again after choices couldn't be saved", async () => {
  installFakeService({ [PREFS]: { json: { accept: 'all' } }, [SAVE]: { status: 500, afterMs: 500 } });
  await open();
  act(() => void prefs.setAccept('off'));
  act(() => void prefs.setAccept('following'));
  // Saves wait for each other, so the two failures take about 1000 ms. The first leaves the newer
  // choice on display; the second brings back `all`.
  await settle(2000);
  expect(prefs.accept).toBe('all');
});

test('shows a choice from another phone, but never undoes one that is being saved', async () => {
  installFakeService({ [PREFS]: { json: { accept: 'off' }, afterMs: 100 }, [SAVE]: { json: {}, afterMs: 500 } });
  await open();
  await settle(100);
  expect(prefs).toMatchObject({ available: true, accept: 'off' });
  installFakeService({ [PREFS]: { json: { accept: 'following' } }, [SAVE]: { json: {}, afterMs: 500 } });
  await settle(30_000);
  expect(prefs.accept).toBe('following');
  // This is 300 ms short of a polling interval, so the next poll falls within the 500 ms that the
  // save takes. Its answer, `following`, must not replace the new choice.
  await settle(29_700);
  act(() => void prefs.setAccept('all'));
  await settle(1000);
  expect(prefs.accept).toBe('all');
});

test("doesn't save a queued choice for the phone's next player", async () => {
  const sent = installFakeService({ [PREFS]: { json: { accept: 'all' } }, [SAVE]: { json: {}, afterMs: 500 } });
  await open();
  act(() => void prefs.setAccept('off'));
  act(() => void prefs.setAccept('following'));
  await settle(100);
  // The first save is under way and the second still waits for it. When its turn comes, the player
  // has changed, so it is dropped.
  fakeSignIn({ id: 'sen' });
  await settle(2000);
  expect(sent.filter(({ call }) => call === SAVE).map(({ body }) => body)).toEqual([{ accept: 'off' }]);
});

test('keeps a choice that the service has saved, even if the response was lost', async () => {
  const alert = jest.spyOn(AppAlert, 'alert').mockImplementation();
  // The second answer is for the reload after the failed save. It matches the choice, so the
  // setting stays and no alert appears.
  installFakeService({ [PREFS]: [{ json: { accept: 'all' } }, { json: { accept: 'off' } }], [SAVE]: 'cut off' });
  await open();
  act(() => void prefs.setAccept('off'));
  await settle(100);
  expect([prefs.accept, alert.mock.calls]).toEqual(['off', []]);
});

test("doesn't tell the phone's next player that the previous player's choice couldn't be saved", async () => {
  const alert = jest.spyOn(AppAlert, 'alert').mockImplementation();
  installFakeService({ [PREFS]: { json: { accept: 'all' } }, [SAVE]: { status: 500, afterMs: 500 } });
  await open();
  act(() => void prefs.setAccept('off'));
  await settle(100);
  // The save fails only at 500 ms, when another player is already signed in.
  fakeSignIn({ id: 'sen' });
  await settle(2000);
  expect(alert).not.toHaveBeenCalled();
});

test('saves a choice at the next start if the phone ended the app too early, but never for another player', async () => {
  // Uses the same key as the list of unconfirmed choices, as if the app had ended before the
  // service's response.
  await unencryptedStore.set('@pavra/call_accept_v1', JSON.stringify([{ userId: 'ben', accept: 'off' }]));
  const startApp = async (player: string, answer: FakeAnswer) => {
    fakeSignIn({ id: player });
    const sent = installFakeService({ [SAVE]: answer });
    // Rejects when offline, but the test only needs to know what was sent.
    await sendPendingCallPrefs().catch(() => undefined);
    return sent.map(({ body }) => body);
  };
  expect(await startApp('sen', {})).toEqual([]);
  // The offline attempt keeps the stored choice, so the second start sends it again. That success
  // removes it, and the third start has nothing to send.
  for (const answer of ['offline', {}] as const) expect(await startApp('ben', answer)).toEqual([{ accept: 'off' }]);
  expect(await startApp('ben', {})).toEqual([]);
});
