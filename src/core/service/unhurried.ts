import { onAppActive } from '../../platform/appState';
import { sameSignIn } from '../store/storeGuards';

/** A phone has five requests to one host under way, and all others wait in it, also a tap. */
const AT_ONCE = 2;

/** Tells of each request that has gone out whether its player is still here: nobody waits for what somebody else has asked. */
const underWay = new Set<() => boolean>();
const waiting: (() => void)[] = [];

function goOn(): void {
  const isFull = () => [...underWay].filter((isHere) => isHere()).length >= AT_ONCE;
  while (waiting.length > 0 && !isFull()) waiting.shift()!();
}

// What has slept with the phone may hang for long, and what is new must not wait for it.
onAppActive(() => {
  underWay.clear();
  goOn();
});

/**
 * Asks for something that no player waits for. On a slow line it takes its turn, and taps go past it. Its time runs from when
 * it is sent, and it fails if its player has signed out by then. Whoever opens a screen asks for what it shows at once. With
 * `isFirst` it goes before all that waits: news, since a friend who calls to a table waits for an answer, and what can't be
 * used before its answer is here.
 */
export const unhurried = <Answer>(ask: () => Promise<Answer>, { isFirst = false } = {}): Promise<Answer> =>
  new Promise((resolve, reject) => {
    const isSameSignIn = sameSignIn();
    const begin = () => {
      underWay.add(isSameSignIn);
      const asked = isSameSignIn() ? ask() : Promise.reject(new Error('signed out'));
      void asked.then(resolve, reject).finally(() => {
        underWay.delete(isSameSignIn);
        goOn();
      });
    };
    if (isFirst) waiting.unshift(begin);
    else waiting.push(begin);
    goOn();
  });
