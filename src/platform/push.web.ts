import type { PushClient, PushMessage } from './push';

export type { PushClient, PushMessage };

/** Without a service worker, a page can be reached only while it is open, and then the app polls for news anyway. */
export const getPushClient = (): PushClient => ({
  token: async () => null,
  dropToken: async () => undefined,
  onToken: () => undefined,
  onMessage: () => undefined,
  onOpened: () => undefined,
  startNotice: async () => null,
});

export const ignoreBackgroundPush = (): void => undefined;
