/*
 * Runs guest and Google sign-in against a fake service and checks the requests sent, the player
 * and token in force afterwards, and what remains in storage. Each test starts signed out. It then
 * either signs in through `loginAsGuest` or begins with a saved session from `playing`, and the
 * ids in the answers decide whether Google links the current account or switches to another.
 * Several tests change the state while a response is still on its way.
 */
import AsyncStorage from '@react-native-async-storage/async-storage';
import { fakeSignIn } from '../core/service/fakePlayer';
import { type FakeAnswer, installFakeService } from '../core/service/fakeService';
import { getAccessToken, setTokens } from '../core/service/http';
import { SocialCancelled, SocialNotConfigured } from '../core/service/outsideSignIn';
import { ApiFailure } from '../core/service/refusal';
import { saveSession } from '../core/service/session';
import { installResume } from '../core/start/resume';
import { useAppStore } from '../core/store';
import type { AppStore } from '../core/store/storeTypes';
import { readTableResumeRecord } from '../core/store/tables/resumeRecord';
import { secretStore } from '../platform/secretStore';
import { unencryptedStore } from '../platform/unencryptedStore';
import { GUEST_KEY_STORAGE } from './guestKey';
import { loginAsGuest, loginErrorText, loginWithSocial } from './signIn';

// The mock has to keep what is set, because the tests write a guest key and read it back.
jest.mock('../platform/secretStore');
// Only the Google token is replaced. The error classes stay the real ones, so the `instanceof`
// checks here and in the code under test refer to the same classes.
jest.mock('../core/service/outsideSignIn', () => ({
  ...jest.requireActual('../core/service/outsideSignIn'),
  googleIdToken: async () => 'google-kimlik',
}));

const GUEST = 'POST /v1/auth/guest';
const GOOGLE = 'POST /v1/auth/google';
/**
 * The tokens contain the id, so a test can tell whose token is in force. `more` is spread last and
 * can replace a part: `{ tokens: {} }` gives an answer without tokens.
 */
const answer = (id: string, more: object = {}): FakeAnswer => ({
  json: { tokens: { access_token: `a-${id}`, refresh_token: `r-${id}` }, user: { id, name: id, chips: 5 }, ...more },
});

/**
 * Saves a session as well as filling the store, so that requests carry the player's token, such as
 * `a-misafir`.
 */
async function playing(player: { id: string; isGuest?: boolean }) {
  fakeSignIn(player);
  await saveSession({ tokens: { access_token: `a-${player.id}`, refresh_token: 'r' }, user: player });
}

// The store still holds the player `ben` but counts as signed out. The token and the guest key are
// reset separately, so that neither leaks into the next test.
beforeEach(async () => {
  fakeSignIn({ id: 'ben' });
  useAppStore.setState({ isAuthenticated: false });
  setTokens(null);
  await secretStore.remove(GUEST_KEY_STORAGE);
  await AsyncStorage.clear();
});

// The first request has no key. Its answer brings one, and the second request must send it back to
// reach the same account.
test('a phone returns to its guest account', async () => {
  const sent = installFakeService({ [GUEST]: answer('misafir', { guestKey: 'gizli' }) });
  await loginAsGuest();
  await loginAsGuest();
  expect(sent.filter(({ call }) => call === GUEST).map(({ body }) => body)).toEqual([
    { phone: expect.any(String) },
    { phone: expect.any(String), guestKey: 'gizli' },
  ]);
  expect(useAppStore.getState()).toMatchObject({ isAuthenticated: true, user: { id: 'misafir' } });
});

test('a guest key saved by an older version moves to the encrypted store', async () => {
  await unencryptedStore.set(GUEST_KEY_STORAGE, 'eski');
  const sent = installFakeService({ [GUEST]: answer('misafir', { guestKey: 'eski' }) });
  await loginAsGuest();
  expect(sent[0].body).toMatchObject({ guestKey: 'eski' });
  await expect(secretStore.get(GUEST_KEY_STORAGE)).resolves.toBe('eski');
  await expect(unencryptedStore.get(GUEST_KEY_STORAGE)).resolves.toBeNull();
});

test("a guest key saved by an older version stays in the plain store while the encrypted one can't save it", async () => {
  await unencryptedStore.set(GUEST_KEY_STORAGE, 'eski');
  installFakeService({ [GUEST]: answer('misafir', { guestKey: 'eski' }) });
  // Taken before the spy replaces it, so that the mock calls the real function and not itself.
  const { set } = secretStore;
  // The store has the key in memory, but reports that it wasn't saved.
  const full = jest.spyOn(secretStore, 'set').mockImplementation(async (...entry) => !(await set(...entry)));
  await loginAsGuest();
  // The second sign-in must not delete the plain copy either, although the encrypted store can now
  // return the key from memory.
  await loginAsGuest();
  full.mockRestore();
  await expect(unencryptedStore.get(GUEST_KEY_STORAGE)).resolves.toBe('eski');
  await unencryptedStore.remove(GUEST_KEY_STORAGE);
});

// While the key can't be read, the phone gets a new guest account with the key `yeni`. That key
// must not overwrite `gizli`, which the next sign-in has to send.
test('a guest key that is temporarily unreadable still leads to its account later', async () => {
  await secretStore.set(GUEST_KEY_STORAGE, 'gizli');
  const sent = installFakeService({ [GUEST]: answer('yeni', { guestKey: 'yeni' }) });
  const unreadable = jest.spyOn(secretStore, 'get').mockRejectedValue(new Error('Could not decrypt the value'));
  await loginAsGuest();
  unreadable.mockRestore();
  await loginAsGuest();
  // `{}` matches any object, so only the number of requests and the second body are checked.
  expect(sent.map(({ body }) => body)).toMatchObject([{}, { guestKey: 'gizli' }]);
});

test.each([
  ['a temporarily unreadable guest key', true],
  ['a temporarily unreadable guest key saved by an older version', false],
])('%s is deleted only with its own account', async (_whose, isOwned) => {
  // Signs in as a guest whose service answers with this id and key. Google then answers with the
  // same id, so it links that account instead of switching.
  const enter = async (id: string, guestKey: string) => {
    installFakeService({
      [GUEST]: answer(id, { guestKey }),
      'GET /v1/me': { json: { user: { id } } },
      [GOOGLE]: answer(id, { linked: true }),
    });
    useAppStore.getState().logout();
    await loginAsGuest();
    // The answer doesn't say that the player is a guest, so the test adds it before the Google
    // sign-in.
    useAppStore.setState(({ user }) => ({ user: { ...user, isGuest: true } }));
  };
  await secretStore.set(GUEST_KEY_STORAGE, 'gizli');
  // Signing in with the key first ties it to `misafir`. Without this step, the key lies in the
  // store with no known owner.
  if (isOwned) await enter('misafir', 'gizli');
  const unreadable = jest.spyOn(secretStore, 'get').mockRejectedValue(new Error('Could not decrypt the value'));
  await enter('yeni', 'yeni');
  // The store is readable again before Google links `yeni`. The key must therefore survive because
  // it belongs to another account, not because reading it fails.
  unreadable.mockRestore();
  await loginWithSocial('google');
  await expect(secretStore.get(GUEST_KEY_STORAGE)).resolves.toBe('gizli');

  await enter('misafir', 'gizli');
  await loginWithSocial('google');
  await expect(secretStore.get(GUEST_KEY_STORAGE)).resolves.toBeNull();
});

// The answer has the same id as the guest, so nothing that belongs to the player is cleared. Only
// the guest key goes.
test('a guest who links Google keeps the account and its lists', async () => {
  await playing({ id: 'misafir', isGuest: true });
  await secretStore.set(GUEST_KEY_STORAGE, 'gizli');
  useAppStore.setState({ blockedUserIds: ['u9'] });
  const sent = installFakeService({
    'GET /v1/me': { json: { user: { id: 'misafir' } } },
    [GOOGLE]: answer('misafir', { linked: true }),
  });
  await expect(loginWithSocial('google')).resolves.toEqual({ linked: true, switched: false, created: false });
  // The request carries the guest's own token along with the Google one.
  expect(sent.find(({ call }) => call === GOOGLE)).toMatchObject({
    body: { idToken: 'google-kimlik' },
    headers: { Authorization: 'Bearer a-misafir' },
  });
  expect(useAppStore.getState().blockedUserIds).toEqual(['u9']);
  await expect(secretStore.get(GUEST_KEY_STORAGE)).resolves.toBeNull();
});

// Google answers with another id here. The key stays, so the guest account can still be reached
// from this phone.
test('switching accounts clears the lists and the table of the old one, but keeps its guest key', async () => {
  await playing({ id: 'misafir', isGuest: true });
  await secretStore.set(GUEST_KEY_STORAGE, 'gizli');
  useAppStore.setState({ blockedUserIds: ['u9'], reportedUserIds: ['u9'], lobbyTable: { id: 't1' } as never });
  installFakeService({ 'GET /v1/me': { json: { user: { id: 'misafir' } } }, [GOOGLE]: answer('ayse') });
  await expect(loginWithSocial('google')).resolves.toMatchObject({ switched: true });
  const { user, ...left } = useAppStore.getState();
  expect([user.id, left]).toMatchObject(['ayse', { blockedUserIds: [], reportedUserIds: [], lobbyTable: null }]);
  await expect(secretStore.get(GUEST_KEY_STORAGE)).resolves.toBe('gizli');
});

test('a match saved on the phone waits for the guest who signs in to another account', async () => {
  await playing({ id: 'misafir', isGuest: true });
  installResume();
  // Lets work that `installResume` has already queued finish before the game appears in the store.
  await new Promise((resolve) => setTimeout(resolve, 0));
  const game = { gameType: 'okey', phase: 'playing', tableId: 't5' } as AppStore['game'];
  useAppStore.setState({ game, endPlaySession: () => undefined });
  installFakeService({ 'GET /v1/me': { json: { user: { id: 'misafir' } } }, [GOOGLE]: answer('ayse') });
  await loginWithSocial('google');
  await expect(readTableResumeRecord()).resolves.toMatchObject({ userId: 'misafir', tableId: 't5' });
});

describe('a late response to a Google sign-in', () => {
  // Answers after 20 ms, which leaves time to sign out or sign in before the response arrives.
  const late = (id: string): FakeAnswer => ({ ...(answer(id) as object), afterMs: 20 });

  test("doesn't sign in a player who has signed out since", async () => {
    await playing({ id: 'misafir', isGuest: true });
    installFakeService({ 'GET /v1/me': { json: { user: { id: 'misafir' } } }, [GOOGLE]: late('ayse') });
    // The expectation is attached before the sign-out, so the rejection already has a handler when
    // it comes.
    const signingIn = expect(loginWithSocial('google')).rejects.toBeInstanceOf(SocialCancelled);
    await new Promise((resolve) => setTimeout(resolve, 10));
    useAppStore.getState().logout();
    await signingIn;
    expect([useAppStore.getState().isAuthenticated, getAccessToken()]).toEqual([false, null]);
  });

  // The callback refuses a switch. The first answer has another id and is cancelled, while the
  // second has the guest's own id, needs no switch and goes through.
  test("doesn't switch the account of a guest who has returned to the tables", async () => {
    await playing({ id: 'misafir', isGuest: true });
    installFakeService({
      'GET /v1/me': { json: { user: { id: 'misafir' } } },
      [GOOGLE]: [answer('ayse'), answer('misafir')],
    });
    await expect(loginWithSocial('google', () => false)).rejects.toBeInstanceOf(SocialCancelled);
    expect(useAppStore.getState().user.id).toBe('misafir');
    await expect(loginWithSocial('google', () => false)).resolves.toMatchObject({ switched: false });
  });

  test("doesn't replace a player who has signed in since", async () => {
    installFakeService({ [GOOGLE]: late('ayse'), [GUEST]: answer('misafir') });
    const signingIn = expect(loginWithSocial('google')).rejects.toBeInstanceOf(SocialCancelled);
    await loginAsGuest();
    await signingIn;
    expect([useAppStore.getState().user.id, getAccessToken()]).toEqual(['misafir', 'a-misafir']);
  });
});

// The missing tokens must be noticed before anything is replaced, or the new player would be left
// with the old token.
test('a response without tokens keeps the old player and their token', async () => {
  await playing({ id: 'misafir', isGuest: true });
  installFakeService({ 'GET /v1/me': { json: { user: { id: 'misafir' } } }, [GOOGLE]: answer('ayse', { tokens: {} }) });
  await expect(loginWithSocial('google')).rejects.toThrow();
  expect(getAccessToken()).toBe('a-misafir');
  expect(useAppStore.getState().user.id).toBe('misafir');
});

// A cancelled sign-in gives null, so there is no text to show. For status 503 the error code
// decides: `google_not_configured` has its own text, and an empty body gets the general one.
test.each([
  [new SocialCancelled('google'), null],
  [new SocialNotConfigured('google'), 'Google girişi henüz hazır değil.'],
  [new TypeError('Network request failed'), 'İnternet bağlantısı yok.'],
  [new Error('NETWORK_ERROR'), 'İnternet bağlantısı yok.'],
  [new Error('timeout'), 'Giriş yapılamadı. Tekrar dene.'],
  [new ApiFailure(403, { error: 'banned' }), 'Hesabın engellenmiş.'],
  [new ApiFailure(429, { error: 'too_many' }), 'Kısa sürede çok fazla misafir hesabı açıldı. Biraz sonra dene.'],
  [new ApiFailure(503, { error: 'google_not_configured' }), 'Google girişi sunucuda henüz açılmadı.'],
  [new ApiFailure(503, {}), 'Giriş yapılamadı. Tekrar dene.'],
  [new ApiFailure(401, { error: 'invalid' }), 'Google doğrulaması başarısız. Tekrar dene.'],
])('explains %j as %j', (error, text) => {
  expect(loginErrorText(error, 'google')).toBe(text);
});
