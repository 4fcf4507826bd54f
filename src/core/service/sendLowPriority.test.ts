/*
 * Decides by hand when each request is answered, to check the order in which the queue sends them.
 * A request adds its name to `sent` once it really starts, and its entry in `answers` then settles
 * it, which frees a place for the next one.
 */
import { AppState } from 'react-native';
import { internalStoreState } from '../store/internalStoreState';
import { sendLowPriority } from './sendLowPriority';

const [, returnToApp] = jest.mocked(AppState.addEventListener).mock.calls[0];
/**
 * A timer fires only after the pending promise callbacks, including the `finally` that sends the
 * next request.
 */
const settle = () => new Promise((resolve) => setTimeout(resolve, 0));

/** Names of the requests that were sent. `answers` has the functions that settle them. */
const sent: string[] = [];
const answers = new Map<string, { resolve: (answer: string) => void; reject: (error: Error) => void }>();
/**
 * Each call makes a new function, and requests are shared only if `ask` is the same function.
 * Tests that want sharing keep the sender in a variable.
 */
const senderOf = (name: string) => () => {
  sent.push(name);
  return new Promise<string>((resolve, reject) => answers.set(name, { resolve, reject }));
};
const enqueue = (name: string) => sendLowPriority(senderOf(name));

beforeEach(() => {
  sent.length = 0;
});

test('sends two requests at a time, and continues after a failure', async () => {
  const requests = ['a', 'b', 'c', 'd'].map(enqueue);
  expect(sent).toEqual(['a', 'b']);
  answers.get('b')!.reject(new Error('offline'));
  await expect(requests[1]).rejects.toThrow('offline');
  await settle();
  expect(sent).toEqual(['a', 'b', 'c']);
  // The answer to 'a' lets 'd' start, so 'd' has an entry in `answers` when its turn comes.
  for (const name of ['a', 'c', 'd']) {
    answers.get(name)!.resolve(name);
    await settle();
  }
  await expect(Promise.all([requests[0], requests[2], requests[3]])).resolves.toEqual(['a', 'c', 'd']);
});

test('urgent requests take turns, and callers share a request until it is sent', async () => {
  const [wheel, news] = ['wheel', 'news'].map(senderOf);
  const others = [...['a', 'b', 'c'].map(enqueue), sendLowPriority(news)];
  const first = [wheel, news, wheel].map((one) => sendLowPriority(one, { isFirst: true }));
  const answer = async (name: string, text: string) => {
    answers.get(name)!.resolve(text);
    await settle();
  };
  await answer('a', '');
  await answer('b', '');
  // The request for news is already in flight. The service may have answered it before this call, so it is sent again.
  const newer = sendLowPriority(news, { isFirst: true });
  const day = sendLowPriority(senderOf('day'), { isFirst: true });
  // 'day' has never been sent and counts as 0, so it overtakes 'news', which was queued earlier
  // but has been sent once.
  await answer('news', 'old');
  for (const name of ['wheel', 'day', 'news', 'c']) await answer(name, 'new');
  expect(sent).toEqual(['a', 'b', 'news', 'wheel', 'day', 'news', 'c']);
  const results = await Promise.all([others[3], ...first, newer, day]);
  expect(results).toEqual(['old', 'new', 'old', 'new', 'new', 'new']);
});

test("drops waiting requests of a player who has left, and doesn't delay those of the next player", async () => {
  const sendC = senderOf('c');
  const requests = [...['a', 'b'].map(enqueue), sendLowPriority(sendC)];
  // This ends the sign-in that the first three requests belong to. 'a' and 'b' stop counting
  // towards the limit of two, and the waiting 'c' isn't shared despite the same `ask`.
  internalStoreState.signIns += 1;
  const next = sendLowPriority(sendC);
  await expect(requests[2]).rejects.toThrow();
  expect(sent).toEqual(['a', 'b', 'c']);
  for (const name of sent) answers.get(name)!.resolve('');
  await next;
});

test('after returning to the app, nothing waits for requests that were in flight while the phone slept', async () => {
  const requests = ['a', 'b', 'c'].map(enqueue);
  returnToApp('active');
  expect(sent).toEqual(['a', 'b', 'c']);
  for (const name of sent) answers.get(name)!.resolve('');
  await Promise.all(requests);
});
