import { randomUUID } from 'node:crypto';
import WebSocket from 'ws';
import { startService } from './app';
import type { ServiceSettings } from './settings';

// biome-ignore lint/suspicious/noExplicitAny: each test names the fields that it checks.
export type TestResponse = { status: number } & Record<string, any>;

/** Makes the service's intervals wait for `jest.advanceTimersByTime`. Timeouts and `Date` work as usual. */
export const installFakeIntervals = () =>
  jest.useFakeTimers({
    doNotFake: ['Date', 'setTimeout', 'clearTimeout', 'setImmediate', 'clearImmediate', 'nextTick', 'queueMicrotask'],
  });

/** Starts a service for one test on a free port, and returns functions that use it as phones do. */
export async function openTestService(settings: Partial<ServiceSettings> = {}) {
  const { app, address } = await startService({ port: 0, ...settings });

  async function send(method: string, path: string, body?: object, token?: string): Promise<TestResponse> {
    const answer = await fetch(`${address}/v1${path}`, {
      method,
      headers: { 'content-type': 'application/json', ...(token && { authorization: `Bearer ${token}` }) },
      ...(body && { body: JSON.stringify(body) }),
    });
    return { status: answer.status, ...(await answer.json()) };
  }

  async function signIn(path: string, body: object, chips?: number) {
    const phone = randomUUID();
    const { user, tokens, guestKey } = await send('POST', path, { phone, ...body });
    const account = app.service.state.accounts.get(user.id)!;
    if (chips !== undefined) account.chips = chips;
    return {
      id: user.id as string,
      phone,
      token: tokens.access_token as string,
      refreshToken: tokens.refresh_token as string,
      guestKey: guestKey as string,
      account,
      get: (path: string) => send('GET', path, undefined, tokens.access_token),
      post: (path: string, body?: object) => send('POST', path, body, tokens.access_token),
      patch: (path: string, body: object) => send('PATCH', path, body, tokens.access_token),
    };
  }
  const guest = (chips?: number) => signIn('/auth/guest', {}, chips);

  /** Signs in a player with their own account who has passed the age gate and completed their profile. */
  async function member(name: string, chips?: number) {
    const player = await signIn('/auth/google', { idToken: `local-google:${name}@ornek.test` }, chips);
    const answers = { birthDate: '1990-05-10', adult: true, terms: true, deviceId: 'inst_0123456789abcdef' };
    await player.post('/me/compliance', answers);
    await player.patch('/me', { gender: 'M', city: 'Ankara' });
    return player;
  }

  async function openSocket(path: string) {
    const socket = new WebSocket(`${address.replace('http', 'ws')}${path}`);
    const heard: TestResponse[] = [];
    let wake = () => {};
    socket.on('message', (data) => {
      heard.push(JSON.parse(data.toString()));
      wake();
    });
    const say = (message: object) => socket.send(JSON.stringify(message));
    await new Promise((opened) => socket.once('open', opened));

    /** Returns the first matching message and drops those before it. Waits if it hasn't arrived yet. */
    async function hear(type: string, matches: (message: TestResponse) => boolean = () => true, timeoutMs = 10_000) {
      const deadline = Date.now() + timeoutMs;
      for (;;) {
        const index = heard.findIndex((message) => message.type === type && matches(message));
        if (index >= 0) return heard.splice(0, index + 1)[index];
        if (Date.now() > deadline) throw new Error(`No ${type}, but ${JSON.stringify(heard).slice(0, 500)}`);
        await new Promise<void>((done) => {
          wake = done;
          setTimeout(done, 100);
        });
      }
    }
    return { say, hear, heard, drop: () => socket.terminate(), close: () => socket.close() };
  }

  /** Connects a phone to the match at a table. */
  async function connect(player: { token: string }, tableId: string, joinFields: object = {}) {
    const phone = await openSocket('/ws/og');
    phone.say({ type: 'og_hello', token: player.token });
    phone.say({ type: 'og_join', tableId, games: ['pisti'], ...joinFields });
    return phone;
  }

  /** Connects a phone to a voice channel. */
  async function talk(ticket: string) {
    const phone = await openSocket('/ws/voice');
    phone.say({ type: 'enter', token: ticket });
    return phone;
  }

  return { app, address, send, connect, talk, guest, member, service: app.service, close: () => app.close() };
}

export type TestService = Awaited<ReturnType<typeof openTestService>>;
export type TestPlayer = Awaited<ReturnType<TestService['guest']>>;
