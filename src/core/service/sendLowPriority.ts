import { onAppActive } from '../../platform/appState';
import { sameSignInGuard } from '../store/internalStoreState';

/**
 * Maximum number of low-priority requests in flight. A phone sends only five requests to a host at a time. This limit
 * leaves room for requests caused by taps, which would otherwise have to wait.
 */
const MAX_IN_FLIGHT = 2;

/**
 * Each of these functions belongs to a request in flight, and returns whether nobody has signed in or out since the
 * request was made. If somebody has, the request doesn't count towards the limit.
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
 * The time at which each request was last sent. Among the requests with `isFirst`, the one that hasn't been sent for
 * the longest time goes first. Otherwise, a screen that the player keeps reopening could delay new messages and
 * notices.
 */
const lastSent = new WeakMap<WaitingRequest['ask'], number>();
const byLastSent = (one: WaitingRequest, other: WaitingRequest) =>
  (lastSent.get(one.ask) ?? 0) - (lastSent.get(other.ask) ?? 0);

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
 * Sends a request that is less urgent than those caused by taps. If two low-priority requests are already in flight, it
 * is queued, so that requests caused by taps can overtake it. Its timeout starts when it is sent, and it rejects if the
 * player has signed out by then. While it is queued, further calls with the same `ask` share its response.
 *
 * `isFirst` puts the request ahead of those without it. Use it if a part of the screen doesn't work before the response
 * arrives. Use it for new messages and notices too, because a friend may be waiting for the player at a table.
 */
export function sendLowPriority<Answer>(ask: () => Promise<Answer>, { isFirst = false } = {}): Promise<Answer> {
  const same = waiting.find((request) => request.ask === ask && request.isSameSignIn());
  if (same) {
    same.isFirst ||= isFirst;
    return same.answer as Promise<Answer>;
  }
  const isSameSignIn = sameSignInGuard();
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
