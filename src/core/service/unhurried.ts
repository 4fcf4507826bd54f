import { onAppActive } from '../../platform/appState';
import { sameSignIn } from '../store/storeGuards';

/** A phone has five requests to one host under way, and all others wait in it, also a tap. */
const AT_ONCE = 2;

/** Tells of each request that has gone out whether its player is still here: nobody waits for what somebody else has asked. */
const underWay = new Set<() => boolean>();

interface Question {
  ask: () => Promise<unknown>;
  isHere: () => boolean;
  isFirst: boolean;
  answer: Promise<unknown>;
  begin: () => void;
}

const waiting: Question[] = [];

/** Those that go first take turns: who comes back to a screen again and again must not hold up news. */
const lastSent = new WeakMap<Question['ask'], number>();
const byTurn = (one: Question, other: Question) => (lastSent.get(one.ask) ?? 0) - (lastSent.get(other.ask) ?? 0);

function goOn(): void {
  const isFull = () => [...underWay].filter((isHere) => isHere()).length >= AT_ONCE;
  while (waiting.length > 0 && !isFull()) {
    const [next = waiting[0]] = waiting.filter(({ isFirst }) => isFirst).sort(byTurn);
    waiting.splice(waiting.indexOf(next), 1);
    lastSent.set(next.ask, performance.now());
    next.begin();
  }
}

// What has slept with the phone may hang for long, and what is new must not wait for it.
onAppActive(() => {
  underWay.clear();
  goOn();
});

/**
 * Asks for something that no player waits for. On a slow line it takes its turn, and taps go past it. Its time runs from when
 * it is sent, and it fails if its player has signed out by then. Until it is sent, all who ask by the same function share its
 * answer. Whoever opens a screen asks for what it shows at once. With `isFirst` it goes before all others: news, since a
 * friend who calls to a table waits for an answer, and what can't be used before its answer is here.
 */
export function unhurried<Answer>(ask: () => Promise<Answer>, { isFirst = false } = {}): Promise<Answer> {
  const same = waiting.find((question) => question.ask === ask && question.isHere());
  if (same) {
    same.isFirst ||= isFirst;
    return same.answer as Promise<Answer>;
  }
  const isHere = sameSignIn();
  let begin = () => {};
  const answer = new Promise<Answer>((resolve, reject) => {
    begin = () => {
      underWay.add(isHere);
      const asked = isHere() ? ask() : Promise.reject(new Error('signed out'));
      void asked.then(resolve, reject).finally(() => {
        underWay.delete(isHere);
        goOn();
      });
    };
  });
  waiting.push({ ask, isHere, isFirst, answer, begin });
  goOn();
  return answer;
}
