import { startService } from './app';
import type { Settings } from './settings';

// biome-ignore lint/suspicious/noExplicitAny: a test names the fields that it looks at.
export type Answer = { status: number } & Record<string, any>;

/** A service of a test's own on a free port, and people who use it as a phone does. */
export async function openTestService(settings: Partial<Settings> = {}) {
  const { app, address } = await startService({ port: 0, ...settings });

  async function send(method: string, path: string, body?: object, token?: string): Promise<Answer> {
    const answer = await fetch(`${address}/v1${path}`, {
      method,
      headers: { 'content-type': 'application/json', ...(token && { authorization: `Bearer ${token}` }) },
      ...(body && { body: JSON.stringify(body) }),
    });
    return { status: answer.status, ...(await answer.json()) };
  }

  const guest = async (chips?: number) => {
    const { user, tokens, guestKey } = await send('POST', '/auth/guest');
    const account = app.service.state.accounts.get(user.id)!;
    if (chips !== undefined) account.chips = chips;
    return {
      id: user.id as string,
      token: tokens.access_token as string,
      refreshToken: tokens.refresh_token as string,
      guestKey: guestKey as string,
      account,
      get: (path: string) => send('GET', path, undefined, tokens.access_token),
      post: (path: string, body?: object) => send('POST', path, body, tokens.access_token),
      patch: (path: string, body: object) => send('PATCH', path, body, tokens.access_token),
    };
  };

  return { app, address, send, guest, service: app.service, close: () => app.close() };
}

export type TestService = Awaited<ReturnType<typeof openTestService>>;
export type TestPlayer = Awaited<ReturnType<TestService['guest']>>;
