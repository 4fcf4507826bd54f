import { countMatch } from './progress';
import { openTestService, type TestPlayer, type TestService } from './testing';

let hall: TestService;
afterEach(() => hall.close());

const LISTS = [
  '/discover',
  '/notifications',
  '/league?period=week',
  '/last-click/status',
  '/me/follows?kind=followers',
  '/me/follows?kind=following',
  '/me/viewers',
  '/tables',
  '/events/today',
];

test('after a block no list names either of the two to the other, and the old chat tells a name alone', async () => {
  hall = await openTestService();
  const players = [await hall.member('elif', 90_000), await hall.member('mert', 90_000)];
  const [elif, mert] = players;
  const { id: chat } = (await elif.post('/chats', { userId: mert.id })).thread;
  await elif.post(`/chats/${chat}/messages`, { text: 'Selam', type: 'text' });
  const { call } = await elif.post('/calls', { userId: mert.id, kind: 'voice' });
  for (const [one, other] of [players, [mert, elif]]) {
    await one.post(`/users/${other.id}/follow`);
    await one.post(`/users/${other.id}/view`);
    await one.post('/tables', { stake: 0, gameType: 'pisti', name: 'Masa' });
    // Members are told who it was.
    one.account.vipUntil = Date.now() + 60_000;
    countMatch(hall.service, one.account, 'win');
  }
  await mert.post('/last-click/claim');
  hall.service.state.lastClick.round--;
  await elif.get('/last-click/status');
  await elif.post('/last-click/claim');

  const named = async (one: TestPlayer, other: TestPlayer) => {
    const answers = await Promise.all(LISTS.map((path) => one.get(path)));
    return LISTS.filter((_, index) => JSON.stringify(answers[index]).includes(other.account.name));
  };
  // The question of the day has no answers yet.
  expect(await named(elif, mert)).toEqual(LISTS.slice(0, -1));
  await elif.post(`/users/${mert.id}/block`);
  await elif.patch('/me', { city: 'Rize' });
  expect([await named(elif, mert), await named(mert, elif)]).toEqual([[], []]);
  expect((await mert.get('/league?period=week')).me.pos).toBe(1);

  const { id, name } = elif.account;
  const nameOnly = { id, name, gender: 'M', age: 0, online: false };
  expect((await mert.get('/chats')).threads[0].user).toEqual(nameOnly);
  expect((await mert.get(`/calls/${call.id}`)).call.peer).toEqual(nameOnly);
});

test('nobody learns what others own', async () => {
  hall = await openTestService();
  const [elif, mert] = [await hall.member('elif', 77_123), await hall.member('mert')];
  await elif.post('/chats', { userId: mert.id });
  await elif.post(`/users/${mert.id}/follow`);
  for (const path of ['/discover', `/users/${elif.id}`, '/me/follows?kind=followers']) {
    const answer = JSON.stringify(await mert.get(path));
    expect([path, answer.includes(elif.id), answer.includes('77123')]).toEqual([path, true, false]);
  }
  expect((await elif.get('/me')).user.chips).toBe(77_123);
});
