/*
 * Plays random evenings of chat between the app's store and a test service, over a connection that
 * loses and delays traffic. Each evening runs 40 random acts, then repairs the connection and lets
 * both sides settle. After that, the messages, their order and the chips charged must agree. The
 * acts and the connection draw from one seeded generator, so an evening's number repeats the
 * random draws, although real timers still influence which of them gets which draw.
 */
import { seededRng } from '../../../games/random';
import { AppAlert } from '../../alert';
import { api } from '../../service/api';
import { setTokens } from '../../service/http';
import { useAppStore } from '../../store';
import { internalStoreState } from '../internalStoreState';
import { mapUser } from '../records';
import { deleteChat, refreshChats } from './chatList';

// The service is Node code and isn't part of the app's types.
const { openTestService } = require('../../../../service/testing');

/** Set EVENINGS=200 and EVENING=1000 to run two hundred other evenings, starting with number 1000. */
const COUNT = Number(process.env.EVENINGS ?? 10);
const FIRST = Number(process.env.EVENING ?? 1);
const STEPS = 40;
const CHIPS = 1_000_000;
const COFFEE = { id: 'coffee', cost: 400 };

jest.mock('../../../platform/secretStore');
const alerts = jest.spyOn(AppAlert, 'alert').mockImplementation(() => {});
const state = () => useAppStore.getState();
const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));
const realFetch = globalThis.fetch;

let server: Awaited<ReturnType<typeof openTestService>>;
beforeAll(async () => {
  server = await openTestService();
});
afterAll(async () => {
  globalThis.fetch = realFetch;
  internalStoreState.signIns += 1;
  await server.close();
});

/** Installs a connection that loses, delays and reorders requests and responses. */
function installConnection(random: () => number) {
  const connection = { isBad: true };
  globalThis.fetch = (async (address: string, options: RequestInit) => {
    // The friend has a good connection.
    if (address.startsWith(server.address)) return realFetch(address, options);
    // One draw decides the fate of a request. At 0.1, it never reaches the service. At 0.2, the
    // service handles it, but the response is lost. From 0.25 on, it succeeds. A good connection
    // uses 1, so it loses nothing, but the delays remain.
    const luck = connection.isBad ? random() : 1;
    if (luck < 0.12) throw new TypeError('Network request failed');
    await pause(random() * 6);
    // Keeps only the path and query of the app's address, to send them to the test service
    // instead.
    const path = address.replace(/^https?:\/\/[^/]+/, '');
    const answer = await realFetch(server.address + path, options);
    await pause(random() * 6);
    // The app sees the same error as for a lost request, although the service has already acted.
    // Sending the message again must therefore neither store nor charge it twice.
    if (luck < 0.25) throw new TypeError('Network request failed');
    return answer;
  }) as typeof fetch;
  return connection;
}

const evenings = Array.from({ length: COUNT }, (_, index) => FIRST + index);

test.each(evenings)('after evening %i, the phone and the service have the same messages', async (seed) => {
  const random = seededRng(seed);
  const [me, friend] = [await server.member(`ben${seed}`, CHIPS), await server.member(`dost${seed}`, CHIPS)];
  const connection = installConnection(random);
  setTokens({ access_token: me.token });
  // The evenings share one store. With a new sign-in number, a block that is still being sent from
  // the last evening has another key in `blocking.ts` and can't be mistaken for one of this
  // player's.
  internalStoreState.signIns += 1;
  useAppStore.setState({ threads: [], blockedUserIds: [], users: [mapUser({ id: friend.id, name: 'Dost' })] });
  state().applyRemoteUser(mapUser({ id: me.id, chips: CHIPS }));
  alerts.mockClear();

  const chat = () => state().threads.find(({ user }) => user.id === friend.id);
  const isBlocked = () => state().blockedUserIds.length > 0;
  const story: string[] = [];
  let written = 0;
  const write = () => {
    // Some texts repeat.
    written += 1;
    state().sendMessage(friend.id, random() < 0.4 ? 'tamam' : `söz ${written}`);
  };
  const give = () => {
    state().addChips(-COFFEE.cost);
    state().sendMessage(friend.id, 'Kahve hediyesi gönderildi', 'gift', COFFEE);
  };
  const answer = async () => {
    const { thread } = await friend.post('/chats', { userId: me.id });
    if (thread) await friend.post(`/chats/${thread.id}/messages`, { text: `cevap ${written}`, type: 'text' });
  };
  // Imitates a restart by emptying the chats in memory, so unsent messages have to be recovered
  // from somewhere other than `threads`.
  const restartApp = async () => {
    internalStoreState.signIns += 1;
    useAppStore.setState({ threads: [] });
    await refreshChats(useAppStore);
    await state().sendWaiting();
  };
  // The shares add up to 32, so `write` has a chance of 8 in 32. `unblock` outweighs `block`,
  // because nothing is written during a block.
  const acts: [name: string, share: number, act: () => unknown][] = [
    ['write', 8, () => isBlocked() || write()],
    ['give', 2, () => isBlocked() || give()],
    ['answer', 4, answer],
    ['read', 6, () => chat() && state().loadThreadMessages(chat()!.id)],
    ['list', 6, () => refreshChats(useAppStore)],
    ['open again', 1, restartApp],
    ['delete', 1, () => chat() && deleteChat(useAppStore, chat()!).catch(() => undefined)],
    ['block', 1, () => state().blockUser(friend.id)],
    ['unblock', 3, () => isBlocked() && state().unblockUser(friend.id)],
  ];
  const all = acts.flatMap(([name, share, act]) => Array.from({ length: share }, () => ({ name, act })));
  for (let step = 0; step < STEPS; step += 1) {
    const { name, act } = all[Math.floor(random() * all.length)];
    story.push(name);
    // Most acts aren't awaited, so that their requests overlap with those of later acts.
    const done = act();
    // Wait for the end of the restart. A message written during it could overtake older ones that are still unsent.
    if (act === restartApp) await done;
    await pause(random() * 12);
  }

  connection.isBad = false;
  // Unblock the friend on the phone and at the service: this test is only about messages, not about lost blocks.
  state().unblockUser(friend.id);
  await api.unblock(friend.id);
  const thread = () => server.service.state.threads.get(chat()?.id);
  const served = () => thread()?.messages ?? [];
  /** All messages that weren't deleted with the chat. */
  const remaining = () => served().filter(({ at }: { at: number }) => at > (thread().hiddenAt[me.id] ?? 0));
  const isCalm = () => chat()?.messages.every(({ waits }) => !waits) && chat()!.messages.length === remaining().length;
  // Calm must hold in the fourth round or later, because a delayed response could still change the
  // chat after an earlier one. If calm never comes, the loop just ends and the comparisons below
  // decide.
  for (let attempt = 0; attempt < 60; attempt += 1) {
    await state().loadThreadMessages(state().ensureThread(friend.id));
    await refreshChats(useAppStore);
    await state().sendWaiting();
    if (isCalm() && attempt > 2) break;
    await pause(50);
  }
  await state().loadThreadMessages(chat()!.id);

  // Is part of both sides of each comparison, so it can't affect the result but is there to see
  // when one fails.
  const context = { seed, story: story.join(' '), alerts: alerts.mock.calls.map(([title]) => title) };
  const texts = remaining().map(({ text }: { text: string }) => text);
  expect({ ...context, texts: chat()?.messages.map(({ text }) => text) }).toEqual({ ...context, texts });
  // `slice(4)` cuts off "söz " and leaves the number. Gaps are fine, because "tamam" uses up
  // numbers too. A repeated message fails, as [1, 3, 3] is compared with [1, 3], and so does a
  // wrong order, as [3, 1] is compared with [1, 3].
  const own = texts.filter((text: string) => text.startsWith('söz')).map((text: string) => Number(text.slice(4)));
  expect({ ...context, own }).toEqual({ ...context, own: [...new Set<number>(own)].sort((a, b) => a - b) });
  // Counts deleted messages as well, because deleting a chat refunds nothing. Two texts and a gift
  // cost 2 × 1000 + 400 = 2400, which leaves 997,600 chips.
  const fees = served().reduce(
    (sum: number, { from, type }: { from: string; type: string }) =>
      sum + (from !== me.id ? 0 : type === 'gift' ? COFFEE.cost : 1000),
    0,
  );
  expect({ ...context, chips: me.account.chips }).toEqual({ ...context, chips: CHIPS - fees });
});
