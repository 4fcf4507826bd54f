/*
 * Checks over HTTP what a block changes: who appears in lists, chats and calls, whose messages
 * arrive in a match, and who keeps a seat at a table. One further test checks that a chip balance
 * stays private. Each test opens its own service and creates its players there, and some steps
 * read or change the service's state directly. For matches, the helpers run in a fixed order: open
 * a table, count down, wait until play begins.
 */
import { addMatchToProgress } from './progress';
import { openTestService, type TestPlayer, type TestResponse, type TestService } from './testing';

let server: TestService;
afterEach(() => server.close());

/**
 * `/events/today` must stay last, because the check before the block cuts off the final entry and
 * expects all the others to name the other player.
 */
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

test("after a block, neither player appears in the other's lists, and their old chat shows only a name", async () => {
  server = await openTestService();
  const players = [await server.member('elif', 90_000), await server.member('mert', 90_000)];
  const [elif, mert] = players;
  const { id: chat } = (await elif.post('/chats', { userId: mert.id })).thread;
  await elif.post(`/chats/${chat}/messages`, { text: 'Selam', type: 'text' });
  const { call } = await elif.post('/calls', { userId: mert.id, kind: 'voice' });
  // Runs twice with the roles swapped, so that each player has followed and viewed the other,
  // opened a table and won a match. Otherwise a list could be empty after the block merely because
  // it had nothing to show.
  for (const [one, other] of [players, [mert, elif]]) {
    await one.post(`/users/${other.id}/follow`);
    await one.post(`/users/${other.id}/view`);
    await one.post('/tables', { stake: 0, gameType: 'pisti', name: 'Masa' });
    // Only VIP members see who viewed their profile.
    one.account.vipUntil = Date.now() + 60_000;
    addMatchToProgress(server.service, one.account, 'win');
  }
  await mert.post('/last-click/claim');
  server.service.state.lastClick.round--;
  await elif.get('/last-click/status');
  await elif.post('/last-click/claim');

  // Searches the whole answer as text, so a name counts wherever it's nested. `Promise.all` keeps
  // the order of `LISTS`, which is why the index of a path also finds its answer.
  const listsThatName = async (one: TestPlayer, other: TestPlayer) => {
    const answers = await Promise.all(LISTS.map((path) => one.get(path)));
    return LISTS.filter((_, index) => JSON.stringify(answers[index]).includes(other.account.name));
  };
  // The last list names nobody yet, because the question of the day hasn't matched any players.
  expect(await listsThatName(elif, mert)).toEqual(LISTS.slice(0, -1));
  await elif.post(`/users/${mert.id}/block`);
  // Gives the blocker a city after the block. The exact comparison with `nameOnly` below would
  // fail if it reached the other player.
  await elif.patch('/me', { city: 'Rize' });
  expect([await listsThatName(elif, mert), await listsThatName(mert, elif)]).toEqual([[], []]);
  expect((await mert.get('/league?period=week')).me.pos).toBe(1);

  const { id, name } = elif.account;
  const nameOnly = { id, name, gender: 'M', age: 0, online: false };
  expect((await mert.get('/chats')).threads[0].user).toEqual(nameOnly);
  expect((await mert.get(`/calls/${call.id}`)).call.peer).toEqual(nameOnly);
});

test('nobody sees how many chips others have', async () => {
  server = await openTestService();
  const [elif, mert] = [await server.member('elif', 77_123), await server.member('mert')];
  await elif.post('/chats', { userId: mert.id });
  await elif.post(`/users/${mert.id}/follow`);
  for (const path of ['/discover', `/users/${elif.id}`, '/me/follows?kind=followers']) {
    const answer = JSON.stringify(await mert.get(path));
    // Checks for the id too, because a missing balance proves nothing if the answer doesn't
    // mention the player at all. The odd amount is unlikely to turn up in the text by chance.
    expect([path, answer.includes(elif.id), answer.includes('77123')]).toEqual([path, true, false]);
  }
  expect((await elif.get('/me')).user.chips).toBe(77_123);
});

const WISHES = { stake: 1000, gameType: 'okey101', name: 'Masa' };

/** Opens a table for the first player and seats the others there. */
async function openTableWith([owner, ...guests]: TestPlayer[]): Promise<string> {
  const { id } = (await owner.post('/tables', WISHES)).table;
  for (const guest of guests) await guest.post(`/tables/${id}/join`, { games: ['okey101'] });
  return id;
}

/** Returns the names of those players who still sit at the table. */
async function seatedNames(id: string, players: TestPlayer[]): Promise<string[]> {
  // Each player asks with their own account. An answer without a table counts as not seated, and
  // the result follows the order of `players`, not of the seats.
  const answers = await Promise.all(players.map((player) => player.get(`/tables/${id}`)));
  return players
    .filter((player, index) => answers[index].table?.players.some(({ user }: TestResponse) => user.id === player.id))
    .map(({ account }) => account.name);
}

async function countDown(id: string, players: TestPlayer[]) {
  for (const player of players) await player.post(`/tables/${id}/ready`, { ready: true });
  await players[0].post(`/tables/${id}/bots`);
}

async function untilPlaying(id: string) {
  // Has no limit of its own: if the match doesn't begin, the test times out. The countdown must
  // therefore be short, such as the 20 ms used here.
  while (!server.service.state.tables.get(id)!.play) await new Promise((done) => setTimeout(done, 5));
}

test("in a match, players no longer see the messages of somebody they have blocked, and that player doesn't notice", async () => {
  server = await openTestService({ countdownMs: 20 });
  const players = [await server.member('elif'), await server.member('mert')];
  const id = await openTableWith(players);
  await countDown(id, players);
  await untilPlaying(id);
  await players[0].post(`/users/${players[1].id}/block`);
  for (const player of players) await player.post(`/tables/${id}/chat`, { text: player.account.name });
  const read = async (player: TestPlayer) =>
    (await player.get(`/tables/${id}/chat`)).messages.map(({ text }: TestResponse) => text);
  expect([await read(players[0]), await read(players[1])]).toEqual([['Elif'], ['Elif', 'Mert']]);

  await players[0].patch('/me', { city: 'Rize' });
  // Relies on the seat order: the owner comes first, then the guest. Mert's own age above zero
  // shows that the 0 for Elif comes from the block.
  const [elif, mert] = (await players[1].get(`/tables/${id}`)).table.players.map(({ user }: TestResponse) => user);
  expect(elif).toMatchObject({ name: 'Elif', rank: 'BRONZ', city: '', age: 0 });
  expect(mert.age).toBeGreaterThan(0);
});

// The numbers are indexes into `players`, where 0 owns the table. In each row it's player 1 who
// must go, once as the blocked player and twice as the blocker, so all nine tests can expect Elif
// and Can to remain.
describe.each([
  ["the other player leaves the blocker's table", 0, 1],
  ["the blocker leaves the other player's table", 1, 0],
  ["the blocker leaves a friend's table", 1, 2],
])('after a block, %s', (_whose, blocking, blocked) => {
  test.each(['waits', 'counts down', 'plays'])('nobody pays if the table %s', async (when) => {
    // A countdown of 60 seconds can't run out during the test, so the table is still counting down
    // when the block comes.
    server = await openTestService({ countdownMs: when === 'plays' ? 20 : 60_000, onlineEngine: 0 });
    const players = [
      await server.member('elif', 5000),
      await server.member('mert', 5000),
      await server.member('can', 5000),
    ];
    const id = await openTableWith(players);
    if (when !== 'waits') await countDown(id, players);
    if (when === 'plays') await untilPlaying(id);
    await players[blocking].post(`/users/${players[blocked].id}/block`);
    // A block doesn't interrupt a running match: all three keep their seats until the result is
    // in, and only then does player 1 lose theirs. With a stake of 1000, a charge that wasn't
    // returned would show as 4000 instead of 5000.
    if (when === 'plays') {
      expect(await seatedNames(id, players)).toHaveLength(3);
      for (const player of players) await player.post('/games/result', { tableId: id, result: 'draw' });
    }
    expect(await seatedNames(id, players)).toEqual(['Elif', 'Can']);
    expect(server.service.state.tables.get(id)).toMatchObject({ startsAt: 0, play: null, ownerId: players[0].id });
    expect(players.map(({ account }) => account.chips)).toEqual([5000, 5000, 5000]);
  });
});
