/*
 * Plays through the life of a game table by sending requests to a real instance of the service:
 * players open a table, join it, get ready, wait for the countdown, play, and report a result or
 * leave. Each test first calls `start`, which puts a fresh service into the shared variable
 * `server`, and the helpers below read that variable. Most tests then follow the same order, in
 * which a match begins only once the players are ready and the free seats are filled. They check
 * the answers as well as the accounts and tables in the service's memory, which some tests also
 * change directly to skip long waits.
 */
import { GAME_KEYS } from '../src/core/catalog';
import type { ServiceSettings } from './settings';
import { openTestService, type TestPlayer, type TestResponse, type TestService } from './testing';

/**
 * Assigned by `start` and read by the other helpers when they are called, so a test has to await
 * `start` before it uses any of them.
 */
let server: TestService;
/**
 * The settings of the test are spread last and so override these defaults. The countdown of 20 ms
 * keeps most matches from holding up the tests. Tests that have to act during a countdown ask for
 * a longer one, up to 60,000 ms.
 */
const start = async (settings: Partial<ServiceSettings> = {}) => {
  // Matches of 101 run on the phones, because many of these tests report results as phones do.
  server = await openTestService({ countdownMs: 20, onlineEngine: 0, ...settings });
};
afterEach(() => server.close());

const wait = (ms: number) => new Promise((done) => setTimeout(done, ms));
/**
 * The stake of 1000 is behind most sums in these tests. With four seats the pot is 4000, so a
 * player with 5000 chips has 4000 after the start and 8000 after a win.
 */
const wishes = { stake: 1000, mode: 'TEK', rounds: 1, name: 'Işıl’ın masası', isPrivate: false };
/**
 * Returns only the id. If the answer contains no table, reading `id` throws here, so a test can't
 * go on with a table that was never opened.
 */
const open = async (owner: TestPlayer, more: object = {}) =>
  (await owner.post('/tables', { ...wishes, ...more })).table.id as string;
/**
 * The password is left out of the body entirely if none is given, because spreading `undefined`
 * adds nothing. The test about guessing passwords depends on the difference between no password
 * and a wrong one.
 */
const join = (player: TestPlayer, id: string, password?: string) =>
  player.post(`/tables/${id}/join`, { games: GAME_KEYS, ...(password && { password }) });

/** Waits as long as it takes on a slow machine. If the match never begins, the test times out. */
async function untilPlaying(id: string) {
  // The table is looked up again in every pass, because the service may delete it in the meantime.
  // The pause is necessary too: the service runs in this process, so a loop without it would keep
  // the countdown from ever ending.
  for (;;) {
    const table = server.service.state.tables.get(id);
    if (!table) throw new Error('The table is gone');
    if (table.play) return;
    await wait(5);
  }
}

test("if two players want the last seat, one gets it and the other learns why they didn't", async () => {
  await start();
  const [owner, one, other] = await Promise.all([server.guest(), server.guest(), server.guest()]);
  const id = await open(owner, { gameType: 'pisti' });
  // Both requests are under way at the same time, and either may win. That's why the statuses are
  // sorted before they are compared, and the loser is found by its status instead of its position.
  const answers = await Promise.all([join(one, id), join(other, id)]);
  expect(answers.map(({ status }) => status).sort()).toEqual([200, 409]);
  expect(answers.find(({ status }) => status === 409)).toMatchObject({ error: 'table_full' });
});

// Strangers are residents, and all others are friends. "called" is a resident whom the owner has invited, and "guest" a
// real player who was invited by a resident.
test.each([
  ['at a table with two strangers', { mode: 'ESLI' }, 0, 'friend stranger stranger friend', [1, 3, 2]],
  ['after the owner has changed seats', { mode: 'ESLI' }, 1, 'friend stranger friend friend', [0, 3, 2]],
  ['in Batak with pairs', { gameType: 'batak', options: { pairs: 1 } }, 0, 'friend friend stranger', [2, 1]],
  ['unless only strangers join', { mode: 'ESLI' }, 0, 'friend stranger stranger stranger', [1, 3, 2]],
  ['at a table that can still be set to pairs', {}, 0, 'friend friend stranger', [2, 1]],
  ["at a stranger's table", { mode: 'ESLI' }, 0, 'stranger friend stranger friend', [1, 2, 3]],
  ['after two strangers have sat down', { mode: 'ESLI' }, 0, 'stranger stranger friend friend', [2, 1, 3]],
  ['even if one is a resident who was invited', { mode: 'ESLI' }, 0, 'friend called stranger', [2, 1]],
  ['even if one was invited by a resident', { mode: 'ESLI' }, 0, 'stranger guest stranger', [2, 1]],
  ['at a table for two', { gameType: 'pisti' }, 0, 'friend friend', [1]],
])('friends sit across from each other: %s', async (_case, played, ownSeat, people, seats) => {
  await start();
  // The first word stands for the owner, and the others join in the order given. The expected
  // seats leave out the owner. In the first case, the owner has seat 0, the two strangers get 1
  // and 3, and so seat 2, across from the owner, is still free for the friend who comes last.
  const [first, ...others] = people.split(' ');
  const owner = await server.member('ada');
  owner.account.resident = first === 'stranger';
  const id = await open(owner, played);
  await owner.post(`/tables/${id}/seat`, { seat: ownSeat });
  for (const [at, kind] of others.entries()) {
    // The number makes the names differ. Two calls of `member` with the same name would give two
    // phones of one player, as other tests here use them.
    const one = await server.member(`misafir${at}`);
    one.account.resident = kind === 'stranger' || kind === 'called';
    if (kind === 'called' || kind === 'guest') {
      // The guest follows the owner before the invitation is sent. The status of the invitation is
      // checked because a refused one would turn this case into one of an ordinary join.
      await one.post(`/users/${owner.id}/follow`);
      expect(await owner.post(`/tables/${id}/invite`, { userId: one.id })).toMatchObject({ status: 200 });
    }
    await join(one, id);
  }
  // `seats` is in the order in which the players joined, not in the order of the seat numbers. The
  // owner comes first and is skipped.
  const joinedSeats = server.service.state.tables.get(id)!.seats.slice(1);
  expect(joinedSeats.map(({ seat }) => seat)).toEqual(seats);
});

test('a player can sit at only one table, even if requests overlap', async () => {
  await start();
  const [owner, player] = await Promise.all([server.guest(), server.guest()]);
  const id = await open(owner);
  // The second join asks for the seat that the player already has, so it succeeds like the first.
  // Opening another table is refused, and the error names the table where the player sits, so that
  // a phone can find the way back to it.
  const answers = await Promise.all([join(player, id), player.post('/tables', wishes), join(player, id)]);
  expect(answers.map(({ status }) => status)).toEqual([200, 409, 200]);
  expect(answers[1]).toMatchObject({ error: `already_seated:${id}`, code: 'already_seated' });
});

test('messages from before the latest match are marked, even after it has ended', async () => {
  await start();
  const [owner, friend] = await Promise.all([server.guest(), server.guest()]);
  const id = await open(owner, { rounds: 1 });
  await join(friend, id);
  const say = (text: string) => friend.post(`/tables/${id}/chat`, { text });
  // An answer may leave out `beforeMatch` if it's false, so a missing value is read as false.
  const beforeMatchFlags = async () =>
    (await owner.get(`/tables/${id}/chat`)).messages.map(({ beforeMatch = false }: TestResponse) => beforeMatch);
  // Runs twice in this test. The second run needs the results of the first match from both
  // players, because the table accepts a new match only after the last one is over.
  const play = async () => {
    for (const player of [owner, friend]) await player.post(`/tables/${id}/ready`, { ready: true });
    await owner.post(`/tables/${id}/bots`);
    await untilPlaying(id);
  };

  await say('Selam');
  expect(await beforeMatchFlags()).toEqual([false]);
  await play();
  await say('Bende çift var');
  expect(await beforeMatchFlags()).toEqual([true, false]);
  // The end of the match doesn't mark anything. "Bende çift var" was written during this match,
  // which is still the latest one, so its flag stays false until the second call of `play` begins
  // another match.
  for (const player of [owner, friend]) await player.post('/games/result', { tableId: id, stake: 0, result: 'lose' });
  await say('Bir daha?');
  expect(await beforeMatchFlags()).toEqual([true, false, false]);
  await play();
  expect(await beforeMatchFlags()).toEqual([true, true, true]);
});

test('each stake is charged once, however often the phones report the start', async () => {
  await start();
  const [owner, friend] = await Promise.all([server.guest(5000), server.guest(5000)]);
  const id = await open(owner);
  await join(friend, id);
  // Bots can't fill the table while a player isn't ready, not even at the owner's request.
  expect(await owner.post(`/tables/${id}/bots`)).toMatchObject({ status: 409, code: 'not_ready' });
  await Promise.all([owner, friend].map((player) => player.post(`/tables/${id}/ready`, { ready: true })));
  const { table } = await owner.post(`/tables/${id}/bots`);
  expect(table.players).toHaveLength(4);
  // The two real players come first in the list, so the bots are the third and fourth.
  const bots = table.players.slice(2).map(({ user }: { user: { id: string; avatarUrl: string } }) => user);
  expect(bots.every(({ id }: { id: string }) => id.startsWith('bot:'))).toBe(true);
  expect((await fetch(bots[0].avatarUrl)).status).toBe(200);
  expect(bots[0].avatarUrl).not.toBe(bots[1].avatarUrl);
  // Both times come without a time zone, and the added "Z" makes them parse as UTC. Comparing
  // `startsAt` with the service's own clock shows that the start is still ahead, whatever the
  // clock of the phone says.
  expect(Date.parse(`${table.startsAt}Z`) - Date.parse(`${table.serverNow}Z`)).toBeGreaterThan(0);

  // Sends six requests at once, three from each player. The match may also begin through its own
  // countdown. Either way, each player pays once: 5000 - 1000 = 4000.
  await Promise.all([1, 2, 3].flatMap(() => [owner, friend].map((player) => player.post(`/tables/${id}/start`))));
  await untilPlaying(id);
  expect(await owner.post(`/tables/${id}/start`)).toMatchObject({ chips: 4000 });
  expect(friend.account.chips).toBe(4000);
});

test('a result from a phone counts once and pays no more than the pot', async () => {
  await start();
  const [owner, friend] = await Promise.all([server.guest(5000), server.guest(5000)]);
  const id = await open(owner);
  await join(friend, id);
  for (const player of [owner, friend]) await player.post(`/tables/${id}/ready`, { ready: true });
  await owner.post(`/tables/${id}/bots`);
  await untilPlaying(id);

  // The stake in this report is far too high on purpose. The payout has to come from the pot that
  // the service has collected, which is 4 × 1000.
  const won = { tableId: id, stake: 999_999, result: 'win' };
  // The owner reports the same win twice, and the friend claims to have won as well. The first
  // report pays 4000 + 4000 = 8000, and the second leaves the chips at 8000. Nothing of the pot is
  // left for the friend, who stays at 4000.
  const answers = await Promise.all([owner, owner, friend].map((player) => player.post('/games/result', won)));
  expect(answers[0]).toMatchObject({ ok: true, chips: 8000, table: { pot: 4000, payout: 4000 } });
  expect(answers[1].chips).toBe(8000);
  expect(answers[2]).toMatchObject({ chips: 4000, table: { payout: 0 } });
  expect(owner.account.gamesPlayed).toBe(1);

  const { table } = await owner.get(`/tables/${id}`);
  // The array must have exactly two entries to match, so this also proves that the bots have left.
  // Both players have to get ready again for another match.
  expect(table).toMatchObject({ status: 'waiting', players: [{ ready: false }, { ready: false }] });
});

test('a player who has finished the match waits only until the others have finished or left', async () => {
  await start();
  const [owner, friend] = await Promise.all([server.guest(5000), server.guest(5000)]);
  const id = await open(owner);
  await join(friend, id);
  for (const player of [owner, friend]) await player.post(`/tables/${id}/ready`, { ready: true });
  await owner.post(`/tables/${id}/bots`);
  await untilPlaying(id);
  await owner.post('/games/result', { tableId: id, result: 'win' });
  // The owner's result is in, but the friend is still playing, so the table isn't free yet. It
  // goes back to waiting when the friend leaves, and then the owner is the only player in the
  // list.
  expect((await owner.get(`/tables/${id}`)).table.status).toBe('playing');
  await friend.post(`/tables/${id}/leave`, { abandon: true });
  expect((await owner.get(`/tables/${id}`)).table).toMatchObject({ status: 'waiting', players: [{ ready: false }] });
});

test('a seat in the lobby is kept longer while nobody else waits there', async () => {
  await start({ awayMs: 200 });
  const [alone, owner, friend] = await Promise.all([server.guest(), server.guest(), server.guest()]);
  const quiet = await open(alone);
  const shared = await open(owner);
  await join(friend, shared);
  // A player who was last seen at `Infinity` never seems absent. This keeps the friend at the
  // table without any requests, while the other owner exceeds the limit and loses the seat.
  friend.account.seenAt = Infinity;
  const getOwners = () => [quiet, shared].map((id) => server.service.state.tables.get(id)?.ownerId);
  while (getOwners()[1] === owner.id) await wait(20);
  // At this moment the shared table has passed to the friend, but the player who waits alone still
  // has their own, although both owners have been silent for about the same time.
  expect(getOwners()).toEqual([alone.id, friend.id]);
  while (getOwners()[0]) await wait(20);
  // The seat has lasted more than ten times the limit of 200 ms. The loop above ends when the
  // table is gone, because the missing owner is then read as `undefined`.
  expect(Date.now() - alone.account.seenAt).toBeGreaterThan(2000);
});

test('friends who all switch to another app keep their table, and the first to return waits for the others', async () => {
  // The first value of `awayMs` also sets the time between two checks of the seats, which has to be short. The second
  // value is the limit that the test needs.
  await start({ awayMs: 100 });
  server.service.settings.awayMs = 1000;
  const [owner, friend] = await Promise.all([server.guest(), server.guest()]);
  const id = await open(owner);
  await join(friend, id);
  const players = () => server.service.state.tables.get(id)?.seats.length;
  // Longer than the limit of 1000 ms, so both players count as absent by now. They keep their
  // seats because nobody at the table is waiting for them.
  await wait(1500);
  expect(players()).toBe(2);
  const returnedAt = Date.now();
  owner.account.seenAt = Infinity;
  while (players() === 2) await wait(10);
  // The friend had already been away for too long when the owner returned, but isn't removed at
  // once. The time before the return must not be held against them in full, or friends who come
  // back a moment apart would lose each other.
  expect(Date.now() - returnedAt).toBeGreaterThan(500);
  expect(server.service.state.tables.get(id)?.ownerId).toBe(owner.id);
});

test('nobody can join a player who is still looking at the results of a match against bots', async () => {
  await start();
  const [owner, stranger] = await Promise.all([server.guest(5000), server.guest(5000)]);
  const id = await open(owner, { bots: true });
  await untilPlaying(id);
  await owner.post('/games/result', { tableId: id, result: 'win' });
  expect((await stranger.get('/tables')).tables).toEqual([]);
  expect((await stranger.get(`/tables/${id}`)).table.status).toBe('playing');
  expect(await join(stranger, id)).toMatchObject({ status: 409, error: 'table_unavailable' });

  // This request does more than read the status. After the result, the table still counted as
  // playing for the stranger, and it opens to others when the owner's phone asks for it again. The
  // checks above therefore have to come first.
  expect((await owner.get(`/tables/${id}`)).table.status).toBe('waiting');
  expect((await stranger.get('/tables')).tables).toMatchObject([{ id }]);
  expect(await join(stranger, id)).toMatchObject({ status: 200 });
});

test("a result that is sent again doesn't count for the next match", async () => {
  await start();
  const owner = await server.guest(5000);
  const id = await open(owner, { bots: true });
  await untilPlaying(id);
  // `matchId` is chosen by the phone and stays the same if the phone sends the result again, which
  // is how the service can recognise a repeated report.
  const won = { tableId: id, result: 'win', matchId: 'first' };
  await owner.post('/games/result', won);
  await owner.post(`/tables/${id}/ready`, { ready: true });
  await owner.post(`/tables/${id}/bots`);
  await untilPlaying(id);
  // The first match leaves 5000 - 1000 + 4000 = 8000 chips, and the stake of the second makes it
  // 7000. The repeated report gets the earlier payout as its answer but adds nothing. The new id
  // then pays the second match: 7000 + 4000 = 11,000.
  expect(await owner.post('/games/result', won)).toMatchObject({ chips: 7000, table: { payout: 4000 } });
  expect(await owner.post('/games/result', { ...won, matchId: 'second' })).toMatchObject({ chips: 11_000 });
});

test('leaving a match costs league points and earns no experience', async () => {
  await start();
  const player = await server.guest(50_000);
  player.account.leaguePoints = 100;
  const id = await open(player, { bots: true });
  await untilPlaying(id);
  await player.post(`/tables/${id}/leave`, { abandon: true, begun: true });
  // Leaving takes 12 of the 100 league points. The match still counts as played, but unlike a
  // finished one it adds no experience.
  expect(player.account).toMatchObject({ xp: 0, leaguePoints: 88, gamesPlayed: 1 });
});

test("a late result of a match that ended on another phone doesn't count for the next one", async () => {
  await start();
  const owner = await server.guest(5000);
  const id = await open(owner, { bots: true });
  await untilPlaying(id);
  const { playId } = (await owner.get(`/tables/${id}`)).table;
  await owner.post('/games/result', { tableId: id, result: 'lose', matchId: 'on the other phone', playId });
  await owner.post(`/tables/${id}/ready`, { ready: true });
  await owner.post(`/tables/${id}/bots`);
  await untilPlaying(id);
  // The `matchId` is new, so it can't reveal that the report is late. The `playId`, which the
  // service gave to the first match, does. Two lost stakes leave 3000 chips; if the win were
  // accepted, it would be 7000.
  const late = { tableId: id, result: 'win', matchId: 'on this phone', playId };
  expect(await owner.post('/games/result', late)).toMatchObject({ status: 409, error: 'no_match' });
  expect(owner.account.chips).toBe(3000);
});

test("a late request to leave the last match doesn't end the next one", async () => {
  await start();
  const owner = await server.guest(5000);
  const id = await open(owner, { bots: true });
  await untilPlaying(id);
  const { playId } = (await owner.get(`/tables/${id}`)).table;
  await owner.post('/games/result', { tableId: id, result: 'lose' });
  await owner.post(`/tables/${id}/ready`);
  await owner.post(`/tables/${id}/bots`);
  await untilPlaying(id);
  // Carries the `playId` of the match that is over. If it ended the running match, the win
  // reported next would not be paid. With it, the chips are 5000 - 1000 - 1000 + 4000 = 7000.
  await owner.post(`/tables/${id}/leave`, { playId });
  expect(await owner.post('/games/result', { tableId: id, result: 'win' })).toMatchObject({ chips: 7000 });
});

test('a draw on a phone returns the stake', async () => {
  await start();
  const owner = await server.guest(5000);
  const id = await open(owner, { bots: true });
  await untilPlaying(id);
  expect(await owner.post('/games/result', { tableId: id, result: 'draw' })).toMatchObject({
    chips: 5000,
    table: { stake: 1000, pot: 4000, payout: 1000 },
  });
});

test.each([
  ['until the next evening', 30, 8000],
  ['for no more than two days', 49, 4000],
])('the seat and the pot of a match on a phone are kept %s', async (_situation, hours, chips) => {
  // The first value of `awayMs` also sets the time between two checks of the seats, which has to be short. With such a
  // short limit, the player could seem absent before the match on a slow machine.
  await start({ awayMs: 20 });
  server.service.settings.awayMs = 120_000;
  const owner = await server.guest(5000);
  const id = await open(owner, { bots: true });
  await untilPlaying(id);
  // Moves the last sign of life into the past instead of waiting for hours. This has to happen
  // after the match has begun, because a seat in the lobby is kept for a much shorter time.
  owner.account.seenAt -= hours * 3_600_000;
  // Gives the service time to check the seats. Without this pause, the result could arrive before
  // the absence is noticed, and the case with 49 hours would be paid. There, only the stake is
  // gone, and the match still counts as played.
  await wait(60);
  await owner.post('/games/result', { tableId: id, result: 'win' });
  expect(owner.account).toMatchObject({ chips, gamesPlayed: 1 });
});

test('a table opened with bots is full immediately and starts automatically', async () => {
  // The longer countdown leaves time to look at the table while it's full but not yet playing.
  await start({ countdownMs: 100 });
  const [owner, stranger] = await Promise.all([server.guest(5000), server.guest()]);
  const { table } = await owner.post('/tables', { ...wishes, bots: true });
  expect(table).toMatchObject({ status: 'full', startsAt: expect.any(String), playId: expect.any(Number) });
  expect(table.players.map(({ ready }: { ready: boolean }) => ready)).toEqual([true, true, true, true]);
  expect(await join(stranger, table.id)).toMatchObject({ status: 409 });
  await untilPlaying(table.id);
  expect(owner.account.chips).toBe(4000);
  // A phone that loses its connection during the countdown uses the same id for the match as the others.
  expect((await owner.get(`/tables/${table.id}`)).table.playId).toBe(table.playId);
});

test('no bot has the first name of somebody at the table, or of the player it replaces', async () => {
  await start();
  // Picks the third of sixteen names, which is Elif if nobody at the table has that name.
  server.service.rng = () => 2.5 / 16;
  const [owner, friend] = [await server.member('ada'), await server.member('elif.kaya')];
  const id = await open(owner);
  await join(friend, id);
  for (const player of [owner, friend]) await player.post(`/tables/${id}/ready`, { ready: true });
  await owner.post(`/tables/${id}/bots`);
  await untilPlaying(id);
  await friend.post(`/tables/${id}/leave`);
  const { seats } = server.service.state.tables.get(id)!;
  // A seat without a bot gives an empty array, which `flatMap` drops, so the owner doesn't appear.
  // Two of the names belong to the bots that filled the table, and one to the bot that took over
  // the friend's seat. None of them is Elif, even after the friend has gone.
  expect(seats.flatMap(({ bot }) => bot?.name ?? [])).toEqual(['Fatma', 'Merve', 'Esra']);
});

test("a countdown is cancelled without a charge if a player leaves or can't pay the stake any more", async () => {
  // The match runs on phones. They can report the end of the countdown at any time, so the test needn't wait for it.
  await start({ countdownMs: 1500 });
  const [owner, friend] = await Promise.all([server.guest(5000), server.guest(1000)]);
  const id = await open(owner);
  await join(friend, id);
  for (const player of [owner, friend]) await player.post(`/tables/${id}/ready`, { ready: true });
  await owner.post(`/tables/${id}/bots`);
  // The friend could pay when the countdown began, but no longer can when the start is reported.
  // The service has to check the chips again at that point, before it charges anybody.
  friend.account.chips = 10;
  await owner.post(`/tables/${id}/start`);
  const { table } = await owner.get(`/tables/${id}`);
  // Only the player who can't pay has to get ready again. The list has two entries, so the bots
  // are gone as well.
  expect(table.players.map(({ ready }: { ready: boolean }) => ready)).toEqual([true, false]);
  expect([table.startsAt, owner.account.chips]).toEqual([undefined, 5000]);

  friend.account.chips = 1000;
  await friend.post(`/tables/${id}/ready`, { ready: true });
  await owner.post(`/tables/${id}/bots`);
  await friend.post(`/tables/${id}/leave`, { abandon: false });
  await owner.post(`/tables/${id}/start`);
  expect((await owner.get(`/tables/${id}`)).table.players).toHaveLength(1);
  expect([owner.account.chips, friend.account.chips]).toEqual([5000, 1000]);
});

test.each([
  ['a running match costs the stake and a penalty', true, 5000 - 1000 - 2000],
  ['a finished match costs nothing more', false, 5000 - 1000],
])('leaving %s', async (_situation, running, chips) => {
  await start();
  const owner = await server.guest(5000);
  const id = await open(owner);
  await owner.post(`/tables/${id}/ready`, { ready: true });
  await owner.post(`/tables/${id}/bots`);
  await untilPlaying(id);
  if (!running) await owner.post('/games/result', { tableId: id, result: 'lose' });
  expect(await owner.post(`/tables/${id}/leave`, { abandon: true })).toMatchObject({ chips });
  // No real player is left, so the table is deleted and doesn't go on with bots.
  expect(await owner.get(`/tables/${id}`)).toMatchObject({ status: 404, error: 'not_found' });
});

test.each([
  ['costs nothing if the service runs the match', 'pisti', false, 5000],
  ['costs nothing if the phone runs the match', 'okey101', false, 5000],
  ['costs the stake if the match has begun on the phone', 'okey101', true, 4000],
])('leaving the lobby just as the match begins %s', async (_which, gameType, begun, chips) => {
  await start();
  const owner = await server.guest(5000);
  owner.account.leaguePoints = 100;
  const id = await open(owner, { gameType, bots: true });
  await untilPlaying(id);
  const { playId } = (await owner.get(`/tables/${id}`)).table;
  // With 0, the phone says that it was still showing the lobby when the player left, so a match
  // that has just begun costs nothing. With the id of the match, the phone has begun it, and the
  // stake of 1000 is lost.
  expect(await owner.post(`/tables/${id}/leave`, { playId: begun ? playId : 0 })).toMatchObject({ chips });
  // Leaving a match that was paid for counts as a loss.
  expect(owner.account.leaguePoints).toBe(chips === 5000 ? 100 : 88);
});

test.each([
  ['pisti', 'og_view'],
  ['okey101', 'og_error'],
])(
  'a late request to leave the lobby has no effect on a player who sat down again and plays: %s',
  async (gameType, firstMessage) => {
    await start();
    const owner = await server.guest(5000);
    const id = await open(owner, { gameType, bots: true });
    await untilPlaying(id);
    await owner.post(`/tables/${id}/start`);
    // Hearing the first message makes sure that the service knows of this connection before the
    // request to leave arrives. The player has also reported the start, so the 0 in that request
    // must be out of date, and the seat and the paid stake stay as they are.
    await (await server.connect(owner, id)).hear(firstMessage);
    expect(await owner.post(`/tables/${id}/leave`, { playId: 0 })).toMatchObject({ chips: 4000 });
    expect(server.service.state.tables.get(id)?.ownerId).toBe(owner.id);
  },
);

test.each([
  ['pisti', 5000],
  ['okey101', 4000],
])(
  'leaving during the countdown costs the stake only if the phone may have dealt early: %s',
  async (gameType, chips) => {
    await start({ countdownMs: 60_000 });
    const owner = await server.guest(5000);
    const { id, playId } = (await owner.post('/tables', { ...wishes, gameType, bots: true })).table;
    // The countdown lasts a minute, so the match hasn't begun for the service. A phone that runs
    // the match itself may already have shown the tiles, and leaving for free would let a player
    // throw away a bad hand.
    expect(await owner.post(`/tables/${id}/leave`, { playId })).toMatchObject({ chips });
  },
);

test('a result from an offline phone counts only for the match that began on that phone', async () => {
  await start();
  // Both phones belong to the same player and share one account. They sign in one after the other,
  // so that the account begins with the 5000 chips given to the first.
  const [one, other] = [await server.member('elif', 5000), await server.member('elif')];
  const id = await open(one);
  const play = async (phone: TestPlayer) => {
    await phone.post(`/tables/${id}/ready`);
    await phone.post(`/tables/${id}/bots`);
    await untilPlaying(id);
  };
  const won = { tableId: id, result: 'win', matchId: 'in a tunnel' };
  await play(one);
  expect(await other.post('/games/result', won)).toMatchObject({ status: 409, error: 'no_match' });
  expect(await one.post('/games/result', won)).toMatchObject({ chips: 8000 });
  await play(other);
  // The second match was started on the other phone, so this phone can't report a result for it,
  // even with a new `matchId`. The chips stay at 8000 - 1000 = 7000.
  expect(await one.post('/games/result', { ...won, matchId: 'kept' })).toMatchObject({ status: 409 });
  expect(one.account.chips).toBe(7000);
});

test("a match that an offline phone dealt doesn't count as the next one if another phone had cancelled it", async () => {
  await start({ countdownMs: 60_000 });
  const [one, other] = [await server.member('elif', 5000), await server.member('elif')];
  const id = await open(one);
  const begin = async (phone: TestPlayer) => {
    await phone.post(`/tables/${id}/ready`);
    return (await phone.post(`/tables/${id}/bots`)).table.playId;
  };
  const playId = await begin(one);
  // Ends the countdown that the first phone began. The next call of `begin` starts another one, so
  // the `playId` kept above belongs to a match that never took place.
  await other.post(`/tables/${id}/ready`, { ready: false });
  await begin(other);
  // While the first phone was offline, it dealt good tiles for a match. Now it's online again, and reports that match
  // as won.
  await one.post(`/tables/${id}/start`);
  expect(await one.post('/games/result', { tableId: id, result: 'win', playId })).toMatchObject({ error: 'no_match' });
  // The refused report hasn't used up the match of the other phone, which still begins and costs
  // one stake: 5000 - 1000 = 4000.
  expect(await other.post(`/tables/${id}/start`)).toMatchObject({ chips: 4000 });
});

test.each([
  ['started it', 'elif'],
  ['got ready for it', 'can'],
])("a player's phones learn that the match is on another one, except for the phone that %s", async (_what, owner) => {
  await start();
  // In the first case, `starter` is a third phone of the same player, so `one` joins a table where
  // its player already sits. In the second case, it belongs to the owner, a different player.
  const [one, other, starter] = await Promise.all([server.member('elif'), server.member('elif'), server.member(owner)]);
  const id = await open(starter);
  await join(one, id);
  await starter.post(`/tables/${id}/ready`);
  await other.post(`/tables/${id}/ready`);
  // In the first case, the phone `other` starts the match itself. In the second, its player isn't
  // the owner and can only get ready there. Both times the match belongs to `other`, so `one` is
  // told that it's elsewhere.
  await (owner === 'elif' ? other : starter).post(`/tables/${id}/bots`);
  await untilPlaying(id);
  const answers = await Promise.all([one, other].map((phone) => phone.get(`/tables/${id}`)));
  expect(answers.map(({ table }) => table.begunElsewhere)).toEqual([true, undefined]);
});

test.each([
  ['a guest who links an account', '/auth/google', true],
  ['a guest who signs in again', '/auth/guest', false],
  ['a member who lost their session and signs in again', '/auth/google', false],
])('%s after getting ready still uses the same phone', async (_who, signIn, links) => {
  await start();
  const isGuest = links || signIn === '/auth/guest';
  const player = await (isGuest ? server.guest() : server.member('elif'));
  const id = await open(player);
  await player.post(`/tables/${id}/ready`);
  const { phone, guestKey, token } = player;
  const proof = { phone, guestKey, idToken: 'local-google:elif@ornek.test' };
  // Only linking sends the old token, which tells the service whose account to link. In the other
  // cases the phone signs in without a session, and `phone` is what connects the new session with
  // the device that got ready.
  const { tokens } = await server.send('POST', signIn, proof, links ? token : undefined);
  // Sets a countdown directly, so that the question of which phone has the match comes up without
  // starting one.
  server.service.state.tables.get(id)!.startsAt = Date.now() + 60_000;
  const { table } = await server.send('GET', `/tables/${id}`, undefined, tokens.access_token);
  expect(table.begunElsewhere).toBeUndefined();
});

test("only the phones on which the player didn't leave the table learn that they left it on another one", async () => {
  await start();
  const [owner, one, other] = await Promise.all([server.guest(), server.member('elif'), server.member('elif')]);
  const id = await open(owner);
  const getLeftElsewhere = async () => {
    const answers = await Promise.all([one, other].map((phone) => phone.get(`/tables/${id}`)));
    return answers.map(({ table }) => table.leftElsewhere);
  };
  await join(one, id);
  await one.post(`/tables/${id}/leave`);
  expect(await getLeftElsewhere()).toEqual([undefined, true]);
  await join(other, id);
  // Sitting down again makes the news out of date for both phones, including the one that was told
  // before.
  expect(await getLeftElsewhere()).toEqual([undefined, undefined]);
});

test('strangers can join a private table only with its password, which no response contains', async () => {
  await start();
  const [owner, player] = await Promise.all([server.guest(), server.guest()]);
  const id = await open(owner, { isPrivate: true, password: 'şifre1' });
  // Differs from the password in its first letter only. The service must not treat "s" and "ş" as
  // the same.
  expect(await join(player, id, 'sifre1')).toMatchObject({ status: 403, error: 'wrong_password' });
  expect(await join(player, id, 'şifre1')).toMatchObject({ status: 200 });
  const responses = JSON.stringify([await player.get(`/tables/${id}`), await player.get('/tables')]);
  expect(responses).not.toContain('şifre1');
  expect(responses).not.toContain(server.service.state.tables.get(id)!.passwordHash);
});

test('nobody can find a password by trying all possible ones', async () => {
  await start();
  const [owner, friend, stranger] = await Promise.all([server.guest(), server.guest(), server.guest()]);
  const id = await open(owner, { isPrivate: true, password: '0011' });
  // The guesses run from 0000 to 0019 and so include the right password, 0011, as the twelfth. The
  // stranger must be blocked before that, or they would get a seat within the loop.
  for (let number = 0; number < 20; number += 1) {
    await join(stranger, id, String(number).padStart(4, '0'));
    // Requests without a password don't count as guesses. A phone that tries to get its seat back may not know the
    // password.
    expect(await join(friend, id)).toMatchObject({ error: 'wrong_password' });
  }
  // Even the right password no longer helps the stranger. The block applies to that player and not
  // to the table, so the friend can still join.
  expect(await join(stranger, id, '0011')).toMatchObject({ status: 409, error: 'table_unavailable' });
  expect(await join(friend, id, '0011')).toMatchObject({ status: 200 });
});

test('only players with permission can change a table', async () => {
  await start();
  const [owner, friend, stranger] = await Promise.all([server.guest(50_000), server.guest(5000), server.guest()]);
  const id = await open(owner);
  await join(friend, id);
  // Needed for the last check of this test, which shows that new settings make the friend unready
  // again.
  await friend.post(`/tables/${id}/ready`, { ready: true });

  const cases: [TestPlayer, string, object, string][] = [
    [friend, 'settings', wishes, 'not_host'],
    [friend, 'bots', {}, 'not_host'],
    [stranger, 'ready', { ready: true }, 'not_seated'],
    [stranger, 'chat', { text: 'Selam' }, 'not_seated'],
    [stranger, 'invite', { userId: friend.id }, 'not_seated'],
    [friend, 'seat', { seat: 0 }, 'seat_taken'],
    [owner, 'settings', { ...wishes, stake: 90_000 }, 'insufficient_chips'],
    [owner, 'settings', { ...wishes, stake: -1 }, 'stake_invalid'],
  ];
  for (const [player, action, body, error] of cases) {
    expect(await player.post(`/tables/${id}/${action}`, body)).toMatchObject({ error });
  }
  // The owner can pay 10,000, but the friend has only 5000. The code differs from the one for a
  // stake that the owner can't pay, so that the phone can say whose chips are missing.
  expect(await owner.post(`/tables/${id}/settings`, { ...wishes, stake: 10_000 })).toMatchObject({
    code: 'players_chips',
  });

  expect(await owner.post(`/tables/${id}/settings`, { ...wishes, gameType: 'pisti' })).toMatchObject({
    code: 'game_type_locked',
  });

  const saved = await owner.post(`/tables/${id}/settings`, { ...wishes, rounds: 3 });
  expect(saved).toMatchObject({ changed: true, table: { maxRounds: 3 } });
  expect(saved.table.players[1].ready).toBe(false);
});

test('if a player has run out of chips, the stake can only stay as it is or drop to the minimum', async () => {
  await start();
  const [owner, friend] = await Promise.all([server.guest(50_000), server.guest(50_000)]);
  const played = { ...wishes, gameType: 'pisti', stake: 5000 };
  const id = await open(owner, played);
  await join(friend, id);
  // Sends the stake of 5000 unless told otherwise, so a change of the name alone keeps the stake
  // as it is. An answer without a code counts as accepted.
  const change = async (more: object) =>
    (await owner.post(`/tables/${id}/settings`, { ...played, ...more })).code ?? 'changed';

  friend.account.chips = 0;
  expect([await change({ name: 'Dostlar' }), await change({ stake: 10_000 })]).toEqual(['changed', 'players_chips']);
  owner.account.chips = 0;
  // A stake of 1000 is lower than 5000 but is still refused, because it's neither the current
  // stake nor the minimum of 500.
  expect([await change({ name: 'Biz bize' }), await change({ stake: 1000 })]).toEqual(['changed', 'chips']);
  expect(await change({ stake: 500 })).toBe('changed');
  // Being allowed to keep or lower the stake doesn't mean that the player can play for it. With 0
  // chips, even 500 is too much.
  expect(await owner.post(`/tables/${id}/ready`, { ready: true })).toMatchObject({ code: 'chips' });
});

test('a player is ready only for the stake they have seen, not for one that the owner has set since', async () => {
  await start();
  const [owner, friend] = await Promise.all([server.guest(50_000), server.guest(50_000)]);
  const id = await open(owner, { gameType: 'pisti' });
  await join(friend, id);
  await owner.post(`/tables/${id}/ready`, { ready: true, stake: 1000 });
  await owner.post(`/tables/${id}/settings`, { ...wishes, gameType: 'pisti', stake: 30_000 });
  // The request names the stake that the friend's phone was showing. Without this check, the
  // friend would enter a match for 30,000 while agreeing to 1000.
  const late = await friend.post(`/tables/${id}/ready`, { ready: true, stake: 1000 });
  expect(late).toMatchObject({ status: 409, error: 'stake_changed' });
  const { table } = await owner.get(`/tables/${id}`);
  expect([table.startsAt, table.players[1].ready]).toEqual([undefined, false]);
  // The owner doesn't get ready a second time, because the change of the stake was their own. At
  // this table for two, the match then starts without a request for bots.
  await friend.post(`/tables/${id}/ready`, { ready: true, stake: 30_000 });
  await untilPlaying(id);
});

test("a table isn't listed while its owner keeps ready players waiting for too long", async () => {
  // The clock is moved by several minutes below. With a shorter limit, the players would seem
  // absent, and the table could disappear for that reason instead.
  await start({ awayMs: 3_600_000 });
  const [owner, friend, stranger] = await Promise.all([server.guest(), server.guest(), server.guest()]);
  const id = await open(owner, { gameType: 'casus' });
  const isListed = async () => (await stranger.get('/tables')).tables.length === 1;
  await join(friend, id);
  await friend.post(`/tables/${id}/ready`, { ready: true });
  const now = Date.now();
  const clock = jest.spyOn(Date, 'now').mockReturnValue(now + 9 * 60_000);
  // A phone may send the request again. This doesn't restart the waiting time.
  await friend.post(`/tables/${id}/ready`, { ready: true });
  const seen = [await isListed()];
  // Eleven minutes after the friend got ready, but only two after the repeated request. If that
  // request restarted the waiting time, the table would still be listed.
  clock.mockReturnValue(now + 11 * 60_000);
  seen.push(await isListed());
  await owner.post(`/tables/${id}/ready`, { ready: true });
  seen.push(await isListed());
  // The clock is restored before the check, because a failed check ends the test and would leave
  // the wrong time to the tests that follow.
  clock.mockRestore();
  expect(seen).toEqual([true, false, true]);
});

test("a table isn't listed once all its real players have been offline for too long", async () => {
  await start();
  const [owner, resident, stranger] = await Promise.all([server.guest(), server.guest(), server.guest()]);
  await open(owner, { name: 'Işıl' });
  await open(resident, { name: 'Çay molası' });
  // A resident doesn't count as a real player, so this table stays listed however long its owner
  // is silent.
  resident.account.resident = true;
  const listed = async () => (await stranger.get('/tables')).tables.map(({ name }: TestResponse) => name).sort();
  const now = Date.now();
  const clock = jest.spyOn(Date, 'now').mockReturnValue(now + 110_000);
  const seen = [await listed()];
  clock.mockReturnValue(now + 130_000);
  seen.push(await listed());
  // Any sign of life will do, even a request that has nothing to do with the table. It brings the
  // table back into the list.
  await owner.get('/me');
  seen.push(await listed());
  clock.mockRestore();
  expect(seen).toEqual([['Işıl', 'Çay molası'], ['Çay molası'], ['Işıl', 'Çay molası']]);
});

test('a gift appears at the table only if it was paid for', async () => {
  await start();
  const owner = await server.guest();
  const id = await open(owner);
  // The second text has the form of the message for a paid gift, and the third takes that form
  // once the space in front is trimmed. Neither may appear. The first only begins with the same
  // symbol and is an ordinary message.
  for (const text of ['🎁 için sağ ol', '🎁 Yat → Ali', ' 🎁 Yat → Ali'])
    await owner.post(`/tables/${id}/chat`, { text });
  const { messages } = await owner.get(`/tables/${id}/chat`);
  expect(messages).toMatchObject([{ text: '🎁 için sağ ol', mine: true, userId: owner.id }]);
});
