/*
 * Checks through a test service when notices appear, when they count as read, and when the daily
 * task's reward is paid. The tests mostly go through the routes, as an app would, but the last one
 * also calls `notifyPlayer` directly to create notices at will.
 */
import { CONTENT_DEFAULTS } from '../src/core/contentDefaults';
import { notifyPlayer } from './notices';
import { openTestService, type TestPlayer } from './testing';

test("a new chat and every gift cause a notice, further messages don't", async () => {
  const server = await openTestService();
  const [one, two] = [await server.member('elif', 90_000), await server.member('mert')];
  const { id } = (await one.post('/chats', { userId: two.id })).thread;
  const say = (text: string, more = {}) => one.post(`/chats/${id}/messages`, { type: 'text', text, ...more });
  const noticesOf = async (player: TestPlayer) =>
    (await player.get('/notifications')).notifications.map(
      ({ kind, body, refId, read }: Record<string, unknown>) => `${kind} ${refId === id} ${body}${read ? ' ✓' : ''}`,
    );
  const [tea] = CONTENT_DEFAULTS.gifts.items;

  await say('Selam');
  await say('Orada mısın?');
  await say(`${tea.label} hediyesi gönderildi`, { type: 'gift', giftId: tea.id });
  // "Orada mısın?" causes no notice, because the first message had already put the chat in mert's
  // list. The newest notice comes first.
  expect(await noticesOf(two)).toEqual([`gift true 🎁 ${tea.label} hediyesi`, 'message true Selam']);
  await two.post('/notifications/read', { all: true });
  await two.post(`/chats/${id}/hide`);
  // Hiding the chat takes it off mert's list, so the next message counts as new again although the
  // thread has older ones.
  await say('Yine ben');
  expect((await noticesOf(two)).slice(0, 2)).toEqual(['message true Yine ben', `gift true 🎁 ${tea.label} hediyesi ✓`]);
  await two.get(`/chats/${id}/messages`);
  expect((await noticesOf(two))[0]).toBe('message true Yine ben ✓');
  expect(await noticesOf(one)).toEqual([]);
  await server.close();
});

test('a player who has written to three people gets one notice about the daily tasks, and one reward for reading it', async () => {
  const server = await openTestService();
  const elif = await server.member('elif', 90_000);
  const listNotices = async () => (await elif.get('/notifications')).notifications;
  for (const name of ['mert', 'can', 'ada', 'ece']) {
    // The count is read before each chat starts, so the notice earned by writing to the third
    // person, ada, shows up in the round of ece.
    expect(await listNotices()).toHaveLength(name === 'ece' ? 1 : 0);
    // The support desk's answer adds a notice of another kind.
    if (name === 'ece') await elif.post('/support/tickets', { title: 'Ödül', body: 'Nerede?' });
    const { thread } = await elif.post('/chats', { userId: (await server.member(name)).id });
    for (const text of ['Selam', 'Naber?']) await elif.post(`/chats/${thread.id}/messages`, { type: 'text', text });
  }
  const [notice, ...others] = (await listNotices()).filter(({ kind }: { kind: string }) => kind === 'task');
  expect([notice.screen, others]).toEqual(['DailyTasks', []]);
  const { chips } = elif.account;
  // Reading it a second time pays nothing, because `markRead` skips notices that are already read.
  for (let times = 0; times < 2; times++) await elif.post('/notifications/read', { ids: [notice.id] });
  expect(elif.account.chips).toBe(chips + 1500);
  await server.close();
});

test('repeated calls push out no other notices, and a reward is paid once, however its notice disappears', async () => {
  const server = await openTestService();
  const [elif, mert] = [await server.member('elif', 1000), await server.member('mert', 90_000)];
  const list = async () =>
    (await elif.get('/notifications')).notifications.map(({ kind }: Record<string, unknown>) => kind);
  // Skips the once-a-day check in `notifyOfTask`, so the test can create two task notices on the
  // same day.
  const finishTask = () =>
    notifyPlayer(server.service, elif.account, { kind: 'task', title: '', body: '', screen: 'DailyTasks' });

  finishTask();
  // After three unanswered calls, further ones don't ring for a while.
  for (let times = 0; times < 3; times++) {
    const { call } = await mert.post('/calls', { userId: elif.id, kind: 'voice' });
    await mert.post(`/calls/${call.id}/end`);
  }
  expect(await list()).toEqual(['call', 'task']);
  expect(elif.account.chips).toBe(1000);
  // The list holds 50 notices, so 60 more push out the unread task notice. That marks it as read
  // and pays 1,500 chips: 1,000 become 2,500.
  for (let more = 0; more < 60; more++)
    notifyPlayer(server.service, elif.account, { kind: 'gift', title: '', body: '' });
  expect(elif.account.chips).toBe(2500);

  finishTask();
  // Clearing also pays for unread task notices before deleting them: 2,500 + 1,500 = 4,000.
  await elif.post('/notifications/clear');
  expect([await list(), elif.account.chips]).toEqual([[], 4000]);
  await server.close();
});
