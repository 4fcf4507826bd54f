const player = new URLSearchParams(window.location.search).get('player');

/** `?player=2` in the address gives a window stores of its own, so that one browser can be two players. */
export const storedKey = (key: string): string => (player ? `player-${player}:${key}` : key);

const windows = new BroadcastChannel(storedKey('windows'));

/** Reaches the other windows that share this one's stores, where `onWindowWord` hears it. */
export const tellWindows = (word: string): void => windows.postMessage(word);
export const onWindowWord = (listener: (word: string) => void): void =>
  windows.addEventListener('message', ({ data }) => listener(String(data)));

// Pages that are neither on https nor on this machine share no stores, and have no locks.
const locks: LockManager | undefined = navigator.locks;

/**
 * Shows the other windows a sign until it is taken down or this window is gone. They see it however busy this one is: for an
 * answer they would have to wait.
 */
export function showSign(sign: string): () => void {
  let takeDown = () => {};
  const isDown = new Promise<void>((resolve) => {
    takeDown = resolve;
  });
  void locks?.request(storedKey(sign), { mode: 'shared' }, () => isDown);
  return takeDown;
}

/** The one sign that only this window shows, for as long as it is there. */
export const windowSign = `window ${Date.now()}-${Math.random()}`;
showSign(windowSign);

export async function isShownElsewhere(sign: string): Promise<boolean> {
  const { held = [] } = (await locks?.query()) ?? {};
  const self = held.find(({ name }) => name === storedKey(windowSign))?.clientId;
  return held.some(({ name, clientId }) => name === storedKey(sign) && clientId !== self);
}

/** Does the work when no other window is at it. */
export const inOneWindow = <Result>(work: () => Promise<Result>): Promise<Result> =>
  locks ? locks.request(storedKey('work'), work) : work();
