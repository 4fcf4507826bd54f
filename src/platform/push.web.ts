import type { PushClient, PushMessage } from './push';

export type { PushClient, PushMessage };

/** A page is only reached while it is open, and then the app asks for its news itself. */
export const pushClient = (): PushClient => ({
  token: async () => null,
  dropToken: async () => undefined,
  onToken: () => undefined,
  onMessage: () => undefined,
  onOpened: () => undefined,
  startNotice: async () => null,
});

export const ignoreBackgroundPush = (): void => undefined;
