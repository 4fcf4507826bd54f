import { onAppActive } from '../../platform/appState';
import { signInGuard } from '../store/storeGuards';

/** A phone sends five requests to a host at a time. All others wait, even those caused by a tap. */
const MAX_IN_FLIGHT = 2;

/**
 * One function for each request in flight, which tells whether its player is still signed in. Requests of other players
 * don't count towards the limit.
 */
const inFlight = new Set<() => boolean>();

interface WaitingRequest {
  ask: () => Promise<unknown>;
  isSameSignIn: () => boolean;
  isFirst: boolean;
  answer: Promise<unknown>;
  begin: () => void;
}

const waiting: WaitingRequest[] = [];

/**
 * When each request was last sent. Urgent ones take turns, so a player who keeps reopening a screen doesn't hold up
 * news.
 */
const lastSent = new WeakMap<WaitingRequest['ask'], number>();
const byLastSent = (one: WaitingRequest, other: WaitingRequest) => (lastSent.get(one.ask) ?? 0) - (lastSent.get(other.ask) ?? 0);

function sendNext(): void {
  const isFull = () => [...inFlight].filter((isSameSignIn) => isSameSignIn()).length >= MAX_IN_FLIGHT;
  while (waiting.length > 0 && !isFull()) {
    const [next = waiting[0]] = waiting.filter(({ isFirst }) => isFirst).sort(byLastSent);
    waiting.splice(waiting.indexOf(next), 1);
    lastSent.set(next.ask, performance.now());
    next.begin();
  }
}

// Requests that were in flight while the phone slept may hang for long. Don't make new ones wait for them.
onAppActive(() => {
  inFlight.clear();
  sendNext();
});

/**
 * Sends a request that no player is waiting for. On a slow connection it is queued, and requests caused by taps
 * overtake it. Its timeout starts when it is sent. It rejects if its player has signed out by then. Until it is sent,
 * all callers with the same function share its response. Don't use this for what a screen shows when it opens.
 * `isFirst` puts it ahead of all others. That is for news, because a friend who invites the player to a table is
 * waiting, and for things that can't be used before the response is here.
 */
export function lowPriority<Answer>(ask: () => Promise<Answer>, { isFirst = false } = {}): Promise<Answer> {
  const same = waiting.find((request) => request.ask === ask && request.isSameSignIn());
  if (same) {
    same.isFirst ||= isFirst;
    return same.answer as Promise<Answer>;
  }
  const isSameSignIn = signInGuard();
  let begin = () => {};
  const answer = new Promise<Answer>((resolve, reject) => {
    begin = () => {
      inFlight.add(isSameSignIn);
      const response = isSameSignIn() ? ask() : Promise.reject(new Error('signed out'));
      void response.then(resolve, reject).finally(() => {
        inFlight.delete(isSameSignIn);
        sendNext();
      });
    };
  });
  waiting.push({ ask, isSameSignIn, isFirst, answer, begin });
  sendNext();
  return answer;
}
