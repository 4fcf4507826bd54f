/*
 * Runs simulated residents inside a test service and checks what real players notice of them: who
 * joins which table, when a seat stays free, when a match begins and what residents say. Each test
 * opens a service with its own number of residents, pace, seed and countdown, acts as a player
 * through requests, and reads or alters the live objects in `server.service.state` where a request
 * can't do so. Waiting takes two forms: `until` polls for something that must happen, and a fixed
 * pause gives residents time to do what they must not do. Pace speeds up the residents, so 900 ms
 * at pace 1000 is a quarter of an hour to them, but the ages of tables follow the ordinary clock,
 * so tests shift `createdAt` or `Date.now`.
 */
import { mkdtempSync, rmSync, statSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { GAME_KEYS, GAMES, type GameKey } from '../../../src/core/catalog';
import { lowerTr } from '../../../src/core/turkish';
import { avatarUrlOf } from '../../faces';
import { isOnline } from '../../players';
import { type Account, freshState, type HostedMatch, type Thread } from '../../state';
import { StateFile } from '../../stateFile';
import { openTestService, type TestResponse, type TestService } from '../../testing';
import { ASK_TO_START_LINES } from './lines';

/**
 * Each test assigns this itself, and the hook below closes whatever service it holds last. A test
 * that opens a second service must close the first one on its own.
 */
let server: TestService;
/** The service logs errors in the residents' code and goes on, so each test checks that nothing was logged. */
const consoleError = jest.spyOn(console, 'error');
afterEach(async () => {
  await server.close();
  // Comes after the close, so errors logged while stopping count too. `splice(0)` empties the list
  // before the comparison, so a failing test doesn't pass its errors on to the next one.
  expect(consoleError.mock.calls.splice(0)).toEqual([]);
});

/**
 * Calls `check` up to 600 times with 30 ms between calls, so it gives up after 18 seconds at the
 * earliest. Any falsy result, including 0, means "not yet"; the first truthy one is returned,
 * which lets callers wait for a value and use it. An error thrown by `check` ends the wait at
 * once.
 */
async function until<Value>(check: () => Promise<Value | undefined | false>): Promise<Value> {
  for (let i = 0; i < 600; i++) {
    const result = await check();
    if (result) return result;
    await new Promise((done) => setTimeout(done, 30));
  }
  throw new Error('It never happened');
}

test("residents soon join a guest's new table, and the match begins", async () => {
  server = await openTestService({ residents: 30, pace: 60, seed: 3, countdownMs: 50 });
  const guest = await server.member('ada');
  const { table } = await guest.post('/tables', { stake: 1000, mode: 'TEK', rounds: 1, name: 'Benim masam' });
  await guest.post(`/tables/${table.id}/ready`, { ready: true });
  const players = await until(async () => {
    const current = (await guest.get(`/tables/${table.id}`)).table;
    // Gives `false` until the match runs and then the player list, so the wait itself delivers the
    // players.
    return current.status === 'playing' && current.players;
  });
  expect(players).toHaveLength(4);
  // One stake of 1000 is taken from 100,000 chips, and only once.
  expect(guest.account.chips).toBe(99_000);
});

// The number is how many players sit down in all, the guest included, after which residents stop
// coming.
test.each([
  ['ciz', 4],
  ['casus', 6],
  ['gece', 6],
])(
  'a guest at a large table of %s gets enough company, and can start without filling the other seats',
  async (gameType, count) => {
    server = await openTestService({ residents: 42, pace: 100, seed: 3, countdownMs: 50 });
    const guest = await server.member('ada');
    // Both are the service's own maps, so the pictures changed here are the ones residents have
    // when the table opens. The change must come before that, or some might join with their old
    // picture.
    const { accounts, tables } = server.service.state;
    // Makes many residents look alike. Only one of them may join the new table.
    for (const [at, one] of [...accounts.values()].entries()) if (at % 3 > 0) one.avatarUrl = '/media/f1.webp';
    const { table } = await guest.post('/tables', { stake: 1000, gameType, name: 'Benim masam' });
    await guest.post(`/tables/${table.id}/ready`, { ready: true });
    const fetchTable = async () => (await guest.get(`/tables/${table.id}`)).table;
    await until(async () => (await fetchTable()).players.length === count);
    // Wait long enough for another resident to join. Nobody should.
    await new Promise((done) => setTimeout(done, 300));
    // Residents get ready in their own time after sitting down. The start is requested only once
    // all of them have.
    await until(async () => (await fetchTable()).players.every(({ ready }: TestResponse) => ready));
    // The index test gave the same picture to accounts 1, 2, 4, 5 and so on. As many different
    // faces as players means that at most one of those accounts got a seat.
    const faces = tables.get(table.id)!.seats.map(({ playerId }) => avatarUrlOf(accounts.get(playerId)!));
    expect(new Set(faces).size).toBe(count);
    // The length is checked in the answer to show that this request adds nobody: with `ciz`, four
    // players stay four.
    expect(await guest.post(`/tables/${table.id}/bots`)).toMatchObject({
      status: 200,
      table: { players: { length: count } },
    });
    await until(async () => (await fetchTable()).status === 'playing');
  },
);

test.each(GAME_KEYS)(
  'a new table of %s keeps its last seat for friends, and for longer once one is invited',
  async (gameType) => {
    // The countdown of a minute outlasts the test, so no match begins at this table while seats
    // are being counted.
    server = await openTestService({ residents: 42, pace: 200, seed: 3, countdownMs: 60_000 });
    const [ada, can] = [await server.member('ada'), await server.member('can')];
    // Following is stored with the follower, so this makes `can` somebody whom `ada` may invite.
    can.account.following.push(ada.id);
    // Even a follower who is offline can be invited.
    can.account.seenAt = 0;
    // Some games seat only two whatever is asked for here, which is why the checks below use
    // `seatTotal` and not this number.
    const options = { players: gameType === 'gece' ? 6 : 4 };
    const { id } = (await ada.post('/tables', { stake: 1000, gameType, options, name: 'Benim masam' })).table;
    const table = server.service.state.tables.get(id)!;
    // At this age, the table would no longer keep its last seat if the owner had no follower.
    table.createdAt -= 40_000;
    // Waits with `>=`, so a table that is already too full fails at the exact check below and not
    // by running out of time. The pause of 200 ms is 40 seconds to the residents at this pace.
    const lastIsFree = async () => {
      await until(async () => table.seats.length >= table.seatTotal - 1);
      // Wait long enough for another resident to join. Nobody should.
      await new Promise((done) => setTimeout(done, 200));
      expect(table.seats).toHaveLength(table.seatTotal - 1);
    };
    await lastIsFree();
    expect(await ada.post(`/tables/${id}/invite`, { userId: can.id })).toMatchObject({ status: 200 });
    // The table is over 40 seconds old, and a ready owner normally shortens the wait to half a
    // minute. The seat must now stay free because the invitation is recent.
    await ada.post(`/tables/${id}/ready`, { ready: true });
    await lastIsFree();
    expect(await can.post(`/tables/${id}/join`, { games: [gameType] })).toMatchObject({ status: 200 });
  },
);

// The last two numbers are table ages in seconds: at the first, seats are still kept, and at the
// second, no longer.
test.each([
  ['a minute', false, 55, 60],
  ['half a minute once its owner is ready', true, 25, 30],
])(
  'a new table keeps a seat for each player who is online without one, but only for %s',
  async (_time, ready, before, after) => {
    server = await openTestService({ residents: 42, pace: 200, seed: 3, countdownMs: 60_000 });
    const ada = await server.member('ada');
    for (const name of ['can', 'naz']) await server.member(name);
    // `efe` is online too but already has a table, so only `can` and `naz` count as players
    // without one.
    await (await server.member('efe')).post('/tables', { stake: 1000, gameType: 'tavla' });
    const { id } = (await ada.post('/tables', { stake: 1000, gameType: 'okey', name: 'Benim masam' })).table;
    const table = server.service.state.tables.get(id)!;
    // Remembers the real opening time, so both ages below are set from it and don't add up.
    const opened = table.createdAt;
    if (ready) await ada.post(`/tables/${id}/ready`, { ready });
    table.createdAt = opened - before * 1000;
    // Wait long enough for residents to fill the table. They should leave two seats free.
    await new Promise((done) => setTimeout(done, 300));
    // Of four seats, two are kept for `can` and `naz`. That leaves the owner and one resident.
    expect(table.seats).toHaveLength(2);
    table.createdAt = opened - after * 1000;
    await until(async () => table.seats.length === 4);
  },
);

test('an owner who waits for more players is urged to start, but less and less often', async () => {
  server = await openTestService({ residents: 42, pace: 1000, seed: 3 });
  const ada = await server.member('ada');
  const { id } = (await ada.post('/tables', { stake: 1000, gameType: 'ciz', name: 'Benim masam' })).table;
  await ada.post(`/tables/${id}/ready`, { ready: true });
  // Both the lines and the chat go through `lowerTr`, so a resident who writes a line in different
  // case is still counted.
  const reminders = ASK_TO_START_LINES.map(lowerTr);
  const table = server.service.state.tables.get(id)!;
  const urges = () => table.chat.filter(({ text }) => reminders.includes(lowerTr(text))).length;
  // Two reminders must arrive first. Otherwise the upper limit below would also hold if nobody
  // ever spoke.
  await until(async () => urges() > 1);
  // Wait for a quarter of an hour of simulated time.
  await new Promise((done) => setTimeout(done, 900));
  // At a steady rhythm of one a minute, a quarter of an hour would bring about 15 reminders, so
  // fewer than ten requires growing gaps.
  expect(urges()).toBeLessThan(10);
});

test('opening the invite list keeps the free seat at a table for two until the owner is ready', async () => {
  server = await openTestService({ residents: 42, pace: 200, seed: 3, countdownMs: 60_000 });
  const ada = await server.member('ada');
  const { id } = (await ada.post('/tables', { stake: 1000, gameType: 'tavla', name: 'Benim masam' })).table;
  const table = server.service.state.tables.get(id)!;
  // Fetching the list is enough to keep the seat, even though `ada` has no followers. Without this
  // request, such a table for two fills after 20 seconds, as a later test shows.
  await ada.get(`/tables/${id}/invitable`);
  table.createdAt -= 60_000;
  // Wait long enough for a resident to join. Nobody should.
  await new Promise((done) => setTimeout(done, 300));
  expect(table.seats).toHaveLength(1);
  // Being ready ends the wait although the list was opened only moments ago.
  await ada.post(`/tables/${id}/ready`, { ready: true });
  await until(async () => table.seats.length === 2);
});

// These times are in milliseconds and count from the latest look or invitation, not from the
// opening of the table.
test.each([
  ['a minute', false, 55_000, 62_000],
  ['half a minute once its owner is ready', true, 25_000, 32_000],
])(
  'after an invitation or a look at the invite list, followers of anybody at the table have %s to come, but an owner without followers soon gets company',
  async (_time, ready, before, after) => {
    server = await openTestService({ residents: 42, pace: 200, seed: 3, countdownMs: 60_000 });
    // `Promise.all` keeps the order of the names, so each variable gets its own player even if the
    // requests finish in another order.
    const [stranger, ada, can, naz, efe] = await Promise.all(
      ['ali', 'ada', 'can', 'naz', 'efe'].map((name) => server.member(name)),
    );
    // One follows the owner and the other follows a guest at the table, so each of them accounts
    // for one of its two free seats.
    naz.account.following.push(ada.id);
    efe.account.following.push(can.id);
    const [alone, among] = await Promise.all(
      [stranger, ada].map(async (owner) => {
        const { id } = (await owner.post('/tables', { stake: 1000, gameType: 'okey' })).table;
        const table = server.service.state.tables.get(id)!;
        await owner.get(`/tables/${id}/invitable`);
        return table;
      }),
    );
    await can.post(`/tables/${among.id}/join`, { games: ['okey'] });
    if (ready) await ada.post(`/tables/${among.id}/ready`, { ready });
    // Makes both tables too old to keep seats for players who are merely online. What stays free
    // from here on is due to the invite list and the invitations.
    for (const table of [alone, among]) table.createdAt -= 60_000;
    // Shows that residents have had time to come. The table without followers fills up to three of
    // its four seats, and the other must not.
    await until(async () => alone.seats.length === 3);

    // Bound before the spy replaces `Date.now`. Calling `Date.now` inside the replacement would
    // call the replacement again without end.
    const realNow = Date.now.bind(Date);
    let ahead = 0;
    // Reads `ahead` at each call, so raising it moves the clock for the service at once.
    const clock = jest.spyOn(Date, 'now').mockImplementation(() => realNow() + ahead);
    // Moves the clock to just before the period ends and checks that nobody came. With 55 seconds
    // each, three calls add up to 165 seconds, so the seats stay free only if each action between
    // the calls starts a new period.
    const staysFree = async () => {
      ahead += before;
      // Wait long enough for residents to fill the table. They should leave two seats free.
      await new Promise((done) => setTimeout(done, 300));
      expect(among.seats).toHaveLength(2);
    };
    await staysFree();
    // A look by a guest renews the period just as one by the owner does.
    await can.get(`/tables/${among.id}/invitable`);
    await staysFree();
    await ada.post(`/tables/${among.id}/invite`, { userId: naz.id });
    await staysFree();
    expect(await naz.post(`/tables/${among.id}/join`, { games: ['okey'] })).toMatchObject({ status: 200 });
    // The last `staysFree` already moved the clock by `before` since the invitation, so this
    // brings the total to `after`: 55 and 7 seconds make 62. The seat kept for `efe` is then given
    // up.
    ahead += after - before;
    await until(async () => among.seats.length === 4);
    // Later tests in the same process need the real clock.
    clock.mockRestore();
  },
);

test("a resident who owns the table doesn't start the match while a seat is kept for an invited friend", async () => {
  server = await openTestService({ residents: 42, pace: 200, seed: 3, countdownMs: 60_000 });
  const [ada, can] = [await server.member('ada'), await server.member('can')];
  can.account.following.push(ada.id);
  const { id } = (await ada.post('/tables', { stake: 1000, gameType: 'okey' })).table;
  await ada.post(`/tables/${id}/invite`, { userId: can.id });
  const table = server.service.state.tables.get(id)!;
  await until(async () => table.seats.length === 3);
  // Hands the table to a resident directly in the state. Three of four seats are taken by now, the
  // last being kept for `can`.
  table.ownerId = table.seats[1].playerId;
  // A ready guest is what normally makes a resident who owns the table start the match, so this
  // puts the kept seat to the test.
  await ada.post(`/tables/${id}/ready`, { ready: true });
  // Wait long enough for the owner to start the match. They shouldn't.
  await new Promise((done) => setTimeout(done, 300));
  expect(await can.post(`/tables/${id}/join`, { games: ['okey'] })).toMatchObject({ status: 200 });
});

test('an owner who has no friends to wait for soon gets company, even at a table for two', async () => {
  server = await openTestService({ residents: 42, pace: 200, seed: 3, countdownMs: 60_000 });
  const ada = await server.member('ada');
  const { id } = (await ada.post('/tables', { stake: 1000, gameType: 'tavla', name: 'Benim masam' })).table;
  const table = server.service.state.tables.get(id)!;
  // At 20 seconds a seat would still be kept for another player who is online. `ada` is the only
  // one here, so it is given away.
  table.createdAt -= 20_000;
  await until(async () => table.seats.length === 2);
});

test('a new table keeps a seat for a player in another lobby until a match begins there', async () => {
  server = await openTestService({ residents: 42, pace: 200, seed: 3, countdownMs: 50 });
  const [ada, can] = [await server.member('ada'), await server.member('can')];
  // Private and with a password, so that the match there waits for the two requests `can` makes
  // below.
  const wishes = { stake: 1000, gameType: 'pisti', isPrivate: true, password: 'gizli' };
  const other = (await can.post('/tables', wishes)).table.id;
  const { id } = (await ada.post('/tables', { stake: 1000, gameType: 'tavla' })).table;
  const table = server.service.state.tables.get(id)!;
  // The same age at which the table in the test above fills up. The only difference is that `can`
  // is in a lobby elsewhere.
  table.createdAt -= 20_000;
  // Wait long enough for a resident to join. Nobody should.
  await new Promise((done) => setTimeout(done, 300));
  expect(table.seats).toHaveLength(1);
  await can.post(`/tables/${other}/ready`, { ready: true });
  // Starts the match at the other table. After its countdown of 50 ms, `can` is no longer expected
  // here and a resident may take the seat.
  await can.post(`/tables/${other}/bots`);
  await until(async () => table.seats.length === 2);
});

test('a resident whose guest is ready starts the match without waiting for a full table', async () => {
  server = await openTestService({ residents: 120, pace: 100, seed: 5, countdownMs: 50 });
  const guest = await server.member('ada');
  // Each attempt fetches the list anew, since tables fill and start all the time. If there is no
  // suitable table or joining fails, the result is falsy and the next attempt may pick another
  // one.
  const { id } = await until(async () => {
    const { tables } = await guest.get('/tables');
    const open = tables.find((one: TestResponse) => one.gameType === 'ciz' && one.maxPlayers > 4 && !one.isPrivate);
    // The residents there may have started a match by now.
    const answer = open && (await guest.post(`/tables/${open.id}/join`, { games: ['ciz'] }));
    return answer?.status === 200 && open;
  });
  await guest.post(`/tables/${id}/ready`, { ready: true });
  await until(async () => (await guest.get(`/tables/${id}`)).table.status === 'playing');
});

test('residents keep tables filling, playing, ending and opening again, and none goes into debt', async () => {
  server = await openTestService({ residents: 42, pace: 400, seed: 5, countdownMs: 5 });
  const guest = await server.member('ada');
  const tableIds = new Set<string>();
  const residents = [...server.service.state.accounts.values()].filter((one) => one.resident);
  // Holds the tables that had a match at the latest look, so the next look can tell which matches
  // ended.
  const playing = new Set<string>();
  let ended = 0;
  await until(async () => {
    const { tables } = await guest.get('/tables');
    for (const { id, gameType, players, hasPassword } of tables as TestResponse[]) {
      tableIds.add(id);
      // Residents can't speak, so their voice games are private. Drawing needs no voice.
      if (GAMES[gameType as GameKey].voice && gameType !== 'ciz') expect(hasPassword).toBe(true);
      expect(new Set(players.map(({ seat }: TestResponse) => seat)).size).toBe(players.length);
    }
    // `delete` returns true only if the table was in the set, so a match that ended counts once,
    // however often the table is seen idle afterwards. Matches that begin and end between two
    // looks are missed, so `ended` can be too low but not too high.
    for (const { id, play } of server.service.state.tables.values()) {
      if (play) playing.add(id);
      else if (playing.delete(id)) ended++;
    }
    return tableIds.size > 25 && ended > 5;
  });
  // The accounts are the live objects collected at the start, so this compares their chips after
  // all those matches.
  expect(Math.min(...residents.map((one) => one.chips))).toBeGreaterThanOrEqual(0);
});

test("after a restart, residents at a guest's table are still online, and an error doesn't stop them", async () => {
  const folder = mkdtempSync(join(tmpdir(), 'evening-'));
  // Both services in this test use the same data file, which is how the second one finds the table
  // again.
  const settings = { residents: 42, pace: 60, seed: 3, countdownMs: 50, dataFile: join(folder, 'state.json') };
  server = await openTestService(settings);
  const guest = await server.member('ada');
  const { table } = await guest.post('/tables', { stake: 1000, gameType: 'gece', name: 'Benim masam' });
  const players = async () => (await guest.get(`/tables/${table.id}`)).table.players;
  await until(async () => (await players()).length === 6);
  // Stopping saves the state, so this must finish before the second service reads the file.
  await server.close();

  server = await openTestService({ ...settings, seed: 4 });
  const again = await server.member('ada');
  const seated: TestResponse[] = (await again.get(`/tables/${table.id}`)).table.players;
  // `ada` and five residents. Who is online is decided anew at each start, so those at a guest's
  // table have to be included.
  expect(seated.map(({ user }) => user.online)).toEqual([true, true, true, true, true, true]);

  // Keeps just the next error out of the test output. It is still recorded, so the wait below can
  // see it.
  consoleError.mockImplementationOnce(() => undefined);
  // A match with hardly any of its fields makes the residents' code fail at this table. The cast
  // is needed because the object is incomplete on purpose.
  server.service.state.tables.get(table.id)!.match = { settled: true, playerIds: [] as string[] } as HostedMatch;
  await until(async () => consoleError.mock.calls.length > 0);
  // Forgets the expected error, which the hook after each test would otherwise report. Errors
  // logged from here on still fail the test.
  consoleError.mockClear();
  await again.post(`/tables/${table.id}/ready`, { ready: true });
  // Residents can only get ready if their code still runs after the error.
  await until(async () =>
    (await again.get(`/tables/${table.id}`)).table.players.every(({ ready }: TestResponse) => ready),
  );
  rmSync(folder, { recursive: true });
});

test('changes among residents are rarely written to disk, but saved when the service stops', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'evening-'));
  const dataFile = join(folder, 'state.json');
  server = await openTestService({ residents: 42, pace: 20, seed: 3, countdownMs: 5, dataFile });
  const wait = (ms: number) => new Promise((done) => setTimeout(done, ms));
  // Makes a string because the seats change in place. A kept reference would always equal itself.
  const seats = () => JSON.stringify([...server.service.state.tables.values()].map((table) => table.seats));
  // Makes sure that the file exists before the loop asks for its time, since `statSync` throws if
  // it doesn't.
  await server.service.store.save();
  const before = seats();
  // Collects the different times at which the file was written. The save above is the first of
  // them, so fewer than four allows at most two more in two seconds.
  const writes = new Set<number>();
  const end = Date.now() + 2000;
  while (Date.now() < end) {
    writes.add(statSync(dataFile).mtimeMs);
    await wait(20);
  }
  // Few writes prove something only if there was something to write.
  expect(seats()).not.toBe(before);
  // Residents also play Last Click now and then, which is saved at once because people play it too.
  expect(writes.size).toBeLessThan(4);
  await server.close();
  // Reads the file into a separate state, so the comparison below is between disk and memory.
  const storedState = new StateFile(dataFile, freshState).state;
  // Ignores `seenAt`: it changes without being saved, because each start decides anew which residents are online.
  for (const [id, one] of storedState.accounts) one.seenAt = server.service.state.accounts.get(id)!.seenAt;
  expect(storedState).toEqual(server.service.state);
  rmSync(folder, { recursive: true });
});

test('residents answer messages and come when invited', async () => {
  server = await openTestService({ residents: 20, pace: 60, seed: 4 });
  const guest = await server.member('ada');
  const friends = [...server.service.state.accounts.values()].filter((one) => one.resident);
  for (const friend of friends) friend.following.push(guest.id);
  // Writes to several residents, but one unread answer from any of them is enough below.
  for (const friend of friends.slice(0, 8)) {
    const { thread } = await guest.post('/chats', { userId: friend.id });
    await guest.post(`/chats/${thread.id}/messages`, { text: 'Selam', type: 'text' });
  }
  await until(async () => (await guest.get('/chats')).threads.some(({ unread }: TestResponse) => unread > 0));

  const wishes = { stake: 1000, mode: 'TEK', rounds: 1, name: 'Özel', isPrivate: true, password: 'gizli' };
  const { table } = await guest.post('/tables', wishes);
  const { users } = await guest.get(`/tables/${table.id}/invitable`);
  for (const { id } of users) await guest.post(`/tables/${table.id}/invite`, { userId: id });
  const players = await until(async () => {
    const seated = (await guest.get(`/tables/${table.id}`)).table.players;
    return seated.length > 1 && seated;
  });
  // The guest is first in the list, so the second player is the first to come. At a private table,
  // it has to be one of those invited.
  expect(users.map(({ id }: TestResponse) => id)).toContain(players[1].user.id);
});

test('online residents return greetings and answer questions, and offline ones come online to answer', async () => {
  server = await openTestService({ residents: 30, pace: 200, seed: 6 });
  const ada = await server.member('ada');
  const residents = [...server.service.state.accounts.values()].filter((one) => one.resident);
  // Relies on the seed giving at least one resident who is online and one who isn't.
  const [here, away] = [residents.find(isOnline)!, residents.find((one) => !isOnline(one))!];
  // Returns the thread from the state, not the copy in the response, so answers show up in it as
  // they arrive.
  const ask = async (one: Account, text: string) => {
    const { thread } = await ada.post('/chats', { userId: one.id });
    await ada.post(`/chats/${thread.id}/messages`, { text, type: 'text' });
    return server.service.state.threads.get(thread.id)!;
  };
  // Asked first and checked last, because this resident has to come online before answering.
  const later = await ask(away, 'Selam');
  // The count must match exactly, so a second answer to the same message can make the wait fail.
  // In one thread, a greeting and its answer are messages 1 and 2, a question and its answer 3 and
  // 4.
  const answerOf = (thread: Thread, count: number) =>
    until(async () => thread.messages.length === count && lowerTr(thread.messages[count - 1].text));
  expect(await answerOf(await ask(here, 'Merhaba'), 2)).toMatch(/selam|selaam|merhaba/);
  expect(await answerOf(await ask(here, 'Nerelisin?'), 4)).toContain(lowerTr(here.city));

  await until(async () => later.messages.length > 1 && isOnline(away));
});

test('grief is still answered if a short message follows it, before the answer or after', async () => {
  server = await openTestService({ residents: 30, pace: 200, seed: 6 });
  const ada = await server.member('ada');
  const here = [...server.service.state.accounts.values()].find((one) => one.resident && isOnline(one))!;
  const { thread } = await ada.post('/chats', { userId: here.id });
  const last = () => server.service.state.threads.get(thread.id)!.messages.at(-1)!;
  // Sends the lines in order and waits until the last message is from the resident. After sending,
  // the last one is from `ada`, so an earlier answer can't be mistaken for the new one.
  const answerTo = async (...lines: string[]) => {
    for (const text of lines) await ada.post(`/chats/${thread.id}/messages`, { text, type: 'text' });
    return until(async () => last().from === here.id && lowerTr(last().text));
  };
  const condolence = /üzüldüm|sağ olsun/;
  expect(await answerTo('Babam vefat etti', 'evet')).toMatch(condolence);
  // A short thanks after the condolence stays on the subject, but the new greeting below changes
  // it.
  expect(await answerTo('sağ ol')).toMatch(condolence);
  expect(await answerTo('selam')).toMatch(/sela|merhaba/);
  // However often somebody writes, there is an answer.
  for (let attempt = 0; attempt < 6; attempt++)
    expect(await answerTo('kendimi çok yalnız hissediyorum')).toMatch(condolence);
});

test('a stranger who agrees to play can be invited to a table', async () => {
  server = await openTestService({ residents: 30, pace: 200, seed: 6 });
  const ada = await server.member('ada');
  // Not everybody agrees to play, so all who are online are asked and one willing resident is
  // enough.
  const strangers = [...server.service.state.accounts.values()].filter((one) => one.resident && isOnline(one));
  const threads = strangers.map(async ({ id }) => {
    const { thread } = await ada.post('/chats', { userId: id });
    await ada.post(`/chats/${thread.id}/messages`, { text: 'Bir el atalım mı?', type: 'text' });
    return server.service.state.threads.get(thread.id)!;
  });
  const asked = await Promise.all(threads);
  const willing = await until(async () => {
    const answers = asked.map(({ messages }) => messages.at(-1)!);
    // The question itself doesn't match the pattern, so `from` is the resident who answered.
    return answers.find(({ text }) => /davet at|çağır/i.test(text))?.from;
  });
  const { table } = await ada.post('/tables', { stake: 1000, gameType: 'okey', name: 'Gel' });
  expect(await ada.post(`/tables/${table.id}/invite`, { userId: willing })).toMatchObject({ status: 200 });
});

test('a resident who is called by name at a table answers, and then the next question too', async () => {
  server = await openTestService({ residents: 20, pace: 60, seed: 7 });
  const ada = await server.guest();
  const { table } = await ada.post('/tables', { stake: 1000, gameType: 'okey', name: 'Sohbet' });
  // Makes the table old enough that it no longer keeps seats for friends.
  server.service.state.tables.get(table.id)!.createdAt -= 60_000;
  // Skips the owner and the first to join, and takes the third player once all four seats are
  // filled.
  const [, , third] = await until(async () => {
    const { players } = (await ada.get(`/tables/${table.id}`)).table;
    return players.length > 3 && players;
  });
  // Leaves the last resident time to greet the others.
  await new Promise((done) => setTimeout(done, 200));
  const { id, name, city } = server.service.state.accounts.get(third.user.id)!;
  const hear = async (question: string, answer: string) => {
    await ada.post(`/tables/${table.id}/chat`, { text: question });
    await until(async () => {
      const lines: TestResponse[] = (await ada.get(`/tables/${table.id}/chat`)).messages;
      // Looks only at lines from the latest question on. Otherwise something this resident said
      // earlier could pass for the answer.
      const after = lines.slice(lines.findLastIndex(({ mine }) => mine));
      return after.some(({ userId, text }) => userId === id && lowerTr(text).includes(answer));
    });
  };
  await hear(`${lowerTr(name.split(' ')[0])} nasılsın?`, 'iyi');
  // Leaves out the name, so the resident has to understand that the talk is still with them.
  await hear('Nerelisin?', lowerTr(city));
});

test('a newcomer gets profile views, a follower and an invitation, even if there are few residents', async () => {
  server = await openTestService({ residents: 16, pace: 1000, seed: 8, countdownMs: 5 });
  const newcomer = await server.guest();
  await newcomer.patch('/me', { gender: 'F', city: 'Konya' });
  await until(async () => {
    const { notifications } = await newcomer.get('/notifications');
    // The list keeps earlier notifications, so the three kinds may arrive at different times and
    // in any order.
    const kinds = new Set(notifications.map(({ kind }: TestResponse) => kind));
    return kinds.has('profile_view') && kinds.has('follow') && kinds.has('table_invite');
  });
});
