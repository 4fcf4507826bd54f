import { channelWithoutOtherWindows, type WindowChannel } from './channelWithoutOtherWindows';

const player = new URLSearchParams(window.location.search).get('player');

/**
 * Returns the key under which this window stores a value. Windows with `?player=2` in their address have keys of their
 * own, so two players can use the same browser.
 */
export const storageKeyFor = (key: string): string => (player ? `player-${player}:${key}` : key);

/** The window's id. It is also a flag that only this window sets, for as long as it is open. */
export const windowId = `window ${Date.now()}-${Math.random()}`;

type WindowFlags = Pick<WindowChannel, 'showFlagToOtherWindows' | 'isFlagSetInOtherWindow' | 'withCrossWindowLock'>;

/**
 * Sets each flag by holding a lock. Other windows can query locks even while this window is too busy to respond to a
 * message.
 */
const flagsByLocks = (locks: LockManager): WindowFlags => ({
  showFlagToOtherWindows(flag) {
    let clearFlag = () => {};
    const isCleared = new Promise<void>((resolve) => {
      clearFlag = resolve;
    });
    void locks.request(storageKeyFor(flag), { mode: 'shared' }, () => isCleared);
    return clearFlag;
  },
  async isFlagSetInOtherWindow(flag) {
    const { held = [] } = await locks.query();
    const ownClientId = held.find(({ name }) => name === storageKeyFor(windowId))?.clientId;
    return held.some(({ name, clientId }) => name === storageKeyFor(flag) && clientId !== ownClientId);
  },
  withCrossWindowLock: (work) => locks.request(storageKeyFor('work'), work),
});

/** Milliseconds to wait for a message to reach the other windows. */
const MESSAGE_MS = 100;
/**
 * Milliseconds to wait for the other windows to respond to a message, and the longest random wait in
 * `withCrossWindowLock`.
 */
const ANSWER_MS = 500;
/**
 * Milliseconds until the flags of a silent window expire. Browsers may run a hidden window's timers only once a minute,
 * so it may be silent for that long.
 */
const EXPIRY_MS = 90_000;

/**
 * Replaces the Web Locks API, which exists only on https and localhost. Each window announces its flags to the others
 * in advance, because a window that has just started a match is too busy to respond to a query. In these messages, the
 * flags are called `signs`. The flags of a window that the browser has killed expire.
 */
function flagsByMessages(): WindowFlags {
  const channel = new BroadcastChannel(storageKeyFor('signs'));
  const ownFlags = new Set<{ sign: string }>();
  const otherWindows = new Map<string, { signs: string[]; until: number }>();
  const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

  const announceFlags = (asks = false) =>
    channel.postMessage({ from: windowId, signs: Array.from(ownFlags, ({ sign }) => sign), asks });
  channel.addEventListener('message', ({ data: { from, signs, asks } }) => {
    otherWindows.set(from, { signs, until: Date.now() + EXPIRY_MS });
    if (asks) announceFlags();
  });
  announceFlags(true);
  const responsesArrived = pause(ANSWER_MS);
  window.addEventListener('pagehide', () => channel.postMessage({ from: windowId, signs: [] }));
  window.addEventListener('pageshow', () => announceFlags());
  setInterval(announceFlags, 10_000);

  const showFlagToOtherWindows = (flag: string) => {
    const ownFlag = { sign: flag };
    ownFlags.add(ownFlag);
    announceFlags();
    return () => {
      ownFlags.delete(ownFlag);
      announceFlags();
    };
  };
  const isFlagSetInOtherWindow = async (flag: string) => {
    await responsesArrived;
    return [...otherWindows.values()].some(({ signs, until }) => until > Date.now() && signs.includes(flag));
  };
  return {
    showFlagToOtherWindows,
    isFlagSetInOtherWindow,
    async withCrossWindowLock(work) {
      for (;;) {
        const clearFlag = showFlagToOtherWindows('work');
        await pause(MESSAGE_MS);
        if (!(await isFlagSetInOtherWindow('work'))) return work().finally(clearFlag);
        clearFlag();
        // If two windows start at once, both may give up. Each then waits for a random time before its next attempt.
        await pause(Math.random() * ANSWER_MS);
      }
    },
  };
}

function connectWindows(): WindowChannel {
  const channel = new BroadcastChannel(storageKeyFor('windows'));
  return {
    tellWindows: (message) => channel.postMessage(message),
    onWindowMessage: (listener) => channel.addEventListener('message', ({ data }) => listener(String(data))),
    ...(navigator.locks ? flagsByLocks(navigator.locks) : flagsByMessages()),
  };
}

/**
 * Whether the browser lets the page store anything. If it doesn't, reading `localStorage` throws, and the page can't
 * use locks. In some browsers, it can't use a `BroadcastChannel` either.
 */
function canStore() {
  try {
    return Boolean(window.localStorage);
  } catch {
    return false;
  }
}

export const { tellWindows, onWindowMessage, showFlagToOtherWindows, isFlagSetInOtherWindow, withCrossWindowLock } =
  canStore() ? connectWindows() : channelWithoutOtherWindows;
showFlagToOtherWindows(windowId);
