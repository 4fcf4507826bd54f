/*
 * Checks guest sign-in, sign-in with a provider, token renewal, account linking and refusals by
 * sending real HTTP requests to a running service. Each test first calls `start`, which opens a
 * new service with the settings it needs and stores it in the shared `server`, where the hook
 * finds it to close it. Tests then compare the responses, and where responses can't show enough,
 * they read or change the service's state and settings directly.
 */
import { once } from 'node:events';
import { type IncomingMessage, request } from 'node:http';
import type { ServiceSettings } from './settings';
import { openTestService, type TestService } from './testing';

let server: TestService;
afterEach(() => server.close());
const start = async (settings: Partial<ServiceSettings> = {}) => {
  server = await openTestService(settings);
};

test("a guest who signs in again with the phone's key gets the same account", async () => {
  await start();
  const first = await server.send('POST', '/auth/guest');
  expect(first).toMatchObject({ created: true, user: { isGuest: true, chips: 100_000, profileIncomplete: true } });

  const again = await server.send('POST', '/auth/guest', { guestKey: first.guestKey });
  expect(again).toMatchObject({ created: false, user: { id: first.user.id } });

  // Spreading the two maps gives pairs of key and value, so the search also covers the session
  // keys, which are hashes of access tokens.
  const stored = JSON.stringify([...server.service.state.accounts, ...server.service.state.sessions]);
  for (const secret of [first.guestKey, ...Object.values(first.tokens)]) expect(stored).not.toContain(secret);
});

test('expired tokens can be renewed, even if the response to the first renewal was lost', async () => {
  await start({ accessTokenSeconds: 0 });
  const guest = await server.guest();
  // With a lifetime of 0 seconds, `accessUntil` is the moment of issue. The service compares with
  // `<`, so the token still works within that same millisecond. The short wait gets past it.
  await new Promise((done) => setTimeout(done, 5));
  expect((await guest.get('/me')).status).toBe(401);

  server.service.settings.accessTokenSeconds = 60;
  const renew = () => server.send('POST', '/auth/refresh', { refresh_token: guest.refreshToken });
  expect((await renew()).status).toBe(200);
  // The first renewal deleted the old session, but its replacement remembers the old refresh
  // token's hash as `formerRefreshHash`, so the same token works once more. The request to `/me`
  // below uses the new tokens and ends that.
  const { tokens } = await renew();
  expect((await server.send('GET', '/me', undefined, tokens.access_token)).status).toBe(200);
  expect(await renew()).toMatchObject({ status: 401, error: 'invalid_refresh_token' });
});

test.each([0, 1])(
  'a player stays signed in after a renewal that was sent twice, whichever response arrives: %i',
  async (arrived) => {
    await start();
    const guest = await server.guest();
    const renew = (refresh_token: string) => server.send('POST', '/auth/refresh', { refresh_token });
    // Both renewals send the same token, so two sessions now share one `formerRefreshHash`.
    // Whichever is used first deletes the other.
    const answers = [await renew(guest.refreshToken), await renew(guest.refreshToken)];
    const { tokens } = answers[arrived];
    expect((await server.send('GET', '/me', undefined, tokens.access_token)).status).toBe(200);
    // Once the phone uses its new tokens, those in the other response, which never arrived, are revoked.
    expect((await renew(answers[1 - arrived].tokens.refresh_token)).status).toBe(401);
    expect((await renew(tokens.refresh_token)).status).toBe(200);
  },
);

test("a guest who links an account keeps the chips and gets a new name, and the phone's key stops working", async () => {
  await start();
  const guest = await server.guest();
  const proof = { idToken: 'local-google:isik.demir@example.com' };
  const linked = await guest.post('/auth/google', proof);
  // The name comes from the email address: `isik.demir` is split at the dot, and Turkish
  // capitalization turns `i` into `İ`.
  const member = { id: guest.id, name: 'İsik Demir', isGuest: false, linkedGoogle: true, chips: 100_000 };
  expect(linked).toMatchObject({ linked: true, user: member });

  const byKey = await server.send('POST', '/auth/guest', { guestKey: guest.guestKey });
  expect(byKey.user.id).not.toBe(guest.id);
  // The owner of a proof is looked up before the current account, so the new guest isn't linked
  // but gets the first player's account.
  const elsewhere = await server.send('POST', '/auth/google', proof, byKey.tokens.access_token);
  expect(elsewhere).toMatchObject({ linked: false, created: false, user: { id: guest.id } });
});

// A Mac has only one IPv4 loopback address.
const onTwoAddresses = process.platform === 'darwin' ? test.skip : test;

onTwoAddresses("a phone that creates too many guests doesn't lock out phones with other addresses", async () => {
  await start({ accountsPerHour: 2 });
  const openGuest = async (localAddress: string) => {
    const { port } = new URL(server.address);
    const sent = request({
      host: '127.0.0.1',
      port,
      localAddress,
      method: 'POST',
      path: '/v1/auth/guest',
    }).end();
    const [answer] = (await once(sent, 'response')) as [IncomingMessage];
    answer.resume();
    return answer.statusCode;
  };
  const answers: unknown[] = [];
  for (const end of [1, 1, 1, 2]) answers.push(await openGuest(`127.0.0.${end}`));
  expect(answers).toEqual([200, 200, 429, 200]);
});

// A limit of 0 refuses even the first account. The check for `outsideSignIn` comes before the
// proof is read, so an empty body gets 503, not 401.
test.each([
  ['an invented token', {}, '/auth/google', { idToken: 'eyJhbGciOi' }, 401, 'invalid_token'],
  ['a token from another provider', {}, '/auth/google', { idToken: 'local-facebook:a@b.c' }, 401, 'invalid_token'],
  ["a sign-in method that isn't configured", { outsideSignIn: false }, '/auth/facebook', {}, 503, 'not_configured'],
  ['too many new guests', { accountsPerHour: 0 }, '/auth/guest', {}, 429, 'too_many_accounts'],
  [
    'too many new members',
    { accountsPerHour: 0 },
    '/auth/google',
    { idToken: 'local-google:a@b.c' },
    429,
    'too_many_accounts',
  ],
])('refuses %s', async (_situation, settings, path, body, status, error) => {
  await start(settings);
  expect(await server.send('POST', path, body)).toMatchObject({ status, error });
});
