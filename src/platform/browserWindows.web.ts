import { singleWindow, type WindowChannel } from './singleWindow';

const player = new URLSearchParams(window.location.search).get('player');

/** `?player=2` in the address gives a window stores of its own, so one browser can be two players. */
export const storedKey = (key: string): string => (player ? `player-${player}:${key}` : key);

/** A sign that only this window shows, for as long as it is open. */
export const windowId = `window ${Date.now()}-${Math.random()}`;

type Signs = Pick<WindowChannel, 'setWindowFlag' | 'isFlagSetElsewhere' | 'inOneWindow'>;

/** Other windows can query a lock even while this window is too busy to respond to a message. */
const signsByLocks = (locks: LockManager): Signs => ({
  setWindowFlag(sign) {
    let takeDown = () => {};
    const isDown = new Promise<void>((resolve) => {
      takeDown = resolve;
    });
    void locks.request(storedKey(sign), { mode: 'shared' }, () => isDown);
    return takeDown;
  },
  async isFlagSetElsewhere(sign) {
    const { held = [] } = await locks.query();
    const self = held.find(({ name }) => name === storedKey(windowId))?.clientId;
    return held.some(({ name, clientId }) => name === storedKey(sign) && clientId !== self);
  },
  inOneWindow: (work) => locks.request(storedKey('work'), work),
});

/** Time for another window's message to arrive, and for its response to one. */
const WORD_MS = 100;
const ANSWER_MS = 500;
/** Browsers may run a hidden window's timers only once a minute. */
const LAPSE_MS = 90_000;

/**
 * The Web Locks API exists only on https and localhost. Elsewhere, each window announces its signs to the others,
 * because a window that has just started a match is too busy to respond to a query. The signs of a window that the
 * browser has killed expire.
 */
function signsByTelling(): Signs {
  const channel = new BroadcastChannel(storedKey('signs'));
  const shown = new Set<{ sign: string }>();
  const elsewhere = new Map<string, { signs: string[]; until: number }>();
  const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

  const tell = (asks = false) =>
    channel.postMessage({ from: windowId, signs: Array.from(shown, ({ sign }) => sign), asks });
  channel.addEventListener('message', ({ data: { from, signs, asks } }) => {
    elsewhere.set(from, { signs, until: Date.now() + LAPSE_MS });
    if (asks) tell();
  });
  tell(true);
  const isAnswered = pause(ANSWER_MS);
  window.addEventListener('pagehide', () => channel.postMessage({ from: windowId, signs: [] }));
  window.addEventListener('pageshow', () => tell());
  setInterval(tell, 10_000);

  const setWindowFlag = (sign: string) => {
    const mine = { sign };
    shown.add(mine);
    tell();
    return () => {
      shown.delete(mine);
      tell();
    };
  };
  const isFlagSetElsewhere = async (sign: string) => {
    await isAnswered;
    return [...elsewhere.values()].some(({ signs, until }) => until > Date.now() && signs.includes(sign));
  };
  return {
    setWindowFlag,
    isFlagSetElsewhere,
    async inOneWindow(work) {
      for (;;) {
        const takeDown = setWindowFlag('work');
        await pause(WORD_MS);
        if (!(await isFlagSetElsewhere('work'))) return work().finally(takeDown);
        takeDown();
        // Two windows that started at once both back off, for a random time each.
        await pause(Math.random() * ANSWER_MS);
      }
    },
  };
}

function connectWindows(): WindowChannel {
  const channel = new BroadcastChannel(storedKey('windows'));
  return {
    tellWindows: (word) => channel.postMessage(word),
    onWindowMessage: (listener) => channel.addEventListener('message', ({ data }) => listener(String(data))),
    ...(navigator.locks ? signsByLocks(navigator.locks) : signsByTelling()),
  };
}

/** Browsers that deny a page any storage throw here. They also deny it locks, and some of them channels. */
function mayStore() {
  try {
    return Boolean(window.localStorage);
  } catch {
    return false;
  }
}

export const { tellWindows, onWindowMessage, setWindowFlag, isFlagSetElsewhere, inOneWindow } = mayStore()
  ? connectWindows()
  : singleWindow;
setWindowFlag(windowId);
