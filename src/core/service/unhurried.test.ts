/*
 * Checks the order in which `unhurried` lets requests out. The functions it gets note their name
 * in `sent` and stay pending until a test settles them through `answers`. Both slots belong to the
 * module and outlive a test, so each test settles what it has sent.
 */
import { AppState } from 'react-native';
import { storeGuards } from '../store/storeGuards';
import { unhurried } from './unhurried';

/**
 * The listener registered first, while the imports were loading.
 */
const [, comeBack] = jest.mocked(AppState.addEventListener).mock.calls[0];
const moment = () => new Promise((resolve) => setTimeout(resolve, 0));

/** The names of what has gone out, and how to answer it. */
const sent: string[] = [];
const answers = new Map<string, { resolve: (answer: string) => void; reject: (error: Error) => void }>();
const send = (name: string) => () => {
  sent.push(name);
  return new Promise<string>((resolve, reject) => answers.set(name, { resolve, reject }));
};
/**
 * Each call makes a new function, so no two of these requests count as the same question and share
 * an answer.
 */
const ask = (name: string) => unhurried(send(name));

beforeEach(() => {
  sent.length = 0;
});

test('what nobody waits for goes out two by two, also after a failure', async () => {
  const asked = ['a', 'b', 'c', 'd'].map(ask);
  expect(sent).toEqual(['a', 'b']);
  answers.get('b')!.reject(new Error('offline'));
  await expect(asked[1]).rejects.toThrow('offline');
  await moment();
  expect(sent).toEqual(['a', 'b', 'c']);
  for (const name of ['a', 'c', 'd']) {
    answers.get(name)!.resolve(name);
    await moment();
  }
  await expect(Promise.all([asked[0], asked[2], asked[3]])).resolves.toEqual(['a', 'c', 'd']);
});

test('news go before all that waits', async () => {
  const asked = [...['a', 'b', 'c'].map(ask), unhurried(send('news'), { isFirst: true })];
  for (const name of ['a', 'b', 'news', 'c']) {
    answers.get(name)!.resolve('');
    await moment();
  }
  await Promise.all(asked);
  expect(sent).toEqual(['a', 'b', 'news', 'c']);
});

test('for a player who has left nothing more is asked, and the next one is not kept waiting', async () => {
  const asked = ['a', 'b', 'c'].map(ask);
  // Now a, b and c belong to an earlier sign-in: c fails unsent, and a and b no longer fill the
  // two slots, so d goes out at once.
  storeGuards.signIns += 1;
  const next = ask('d');
  await expect(asked[2]).rejects.toThrow();
  expect(sent).toEqual(['a', 'b', 'd']);
  for (const name of sent) answers.get(name)!.resolve('');
  await next;
});

test('back in the app nothing waits for what has slept with the phone', async () => {
  const asked = ['a', 'b', 'c'].map(ask);
  comeBack('active');
  expect(sent).toEqual(['a', 'b', 'c']);
  for (const name of sent) answers.get(name)!.resolve('');
  await Promise.all(asked);
});
