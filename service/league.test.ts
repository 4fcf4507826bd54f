/*
 * Checks the league list over HTTP and the points behind it, on a clock that the tests move by
 * hand. The first test records matches straight in the service's progress and reads them back
 * through the route, just before and just after the week changes. The other two open a separate
 * service full of residents and check that their simulated results stay plausible, first for one
 * week and then over 400 simulated days.
 */
import { seededRng } from '../src/games/random';
import { isVip, leagueAt } from './players';
import { addMatchToProgress } from './progress';
import { catchUpResidentMatches } from './residents/simulation/residents';
import { openTestService, type TestResponse, type TestService } from './testing';

let server: TestService;
beforeEach(async () => {
  // Only the clock needs faking. The listed timers stay real, so that the server's asynchronous
  // work still runs.
  jest.useFakeTimers({ doNotFake: ['setTimeout', 'setImmediate', 'nextTick', 'queueMicrotask', 'setInterval'] });
  // A Sunday, an hour before midnight in Turkey.
  jest.setSystemTime(new Date('2026-03-08T20:00:00Z'));
  server = await openTestService();
});
afterEach(async () => {
  await server.close();
  jest.useRealTimers();
});

test('the weekly list starts again on Monday, the overall list never does', async () => {
  const [elif, mert, guest] = [await server.member('elif'), await server.member('mert'), await server.guest()];
  expect(await elif.get('/league?period=week')).toMatchObject({ items: [], me: null, resetsIn: 3600 });
  addMatchToProgress(server.service, elif.account, 'win');
  addMatchToProgress(server.service, mert.account, 'lose');
  // Set directly, not through a match, so the total differs from the week: mert has 0 points this
  // week but 900 overall.
  Object.assign(mert.account, { leaguePoints: 900 });
  addMatchToProgress(server.service, guest.account, 'win');

  const week = await elif.get('/league?period=week');
  expect(week.items).toMatchObject([
    { pos: 1, id: elif.id, points: 30, lp: 30, games: 1, wins: 1, isMe: true, rank: 'BRONZ' },
    { pos: 2, id: mert.id, points: 0, lp: 900, games: 1, wins: 0, isMe: false, rank: 'ALTIN' },
  ]);
  expect((await elif.get('/league?period=all')).items[0]).toMatchObject({ id: mert.id, points: 900 });
  // The guest has the same points, wins and games as elif, so the tie leaves them second, ahead of
  // mert with 0 points.
  expect((await guest.get('/league?period=week')).me).toMatchObject({ pos: 2, isMe: true });

  jest.setSystemTime(new Date('2026-03-08T21:00:00Z'));
  expect(await elif.get('/league?period=week')).toMatchObject({ items: [], resetsIn: 7 * 24 * 3600 });
  expect((await elif.get('/league?period=all')).me).toMatchObject({ pos: 2, points: 30 });
  // `toString` exists on every plain object, so looking the period up as a key would find
  // something. It has to be refused like any other unknown period.
  expect(await elif.get('/league?period=toString')).toMatchObject({ status: 422 });
});

test('no resident has more points this week than in total', async () => {
  const town = await openTestService({ residents: 60, seed: 2 });
  const { items } = await (await town.guest()).get('/league?period=week');
  await town.close();
  expect(items.length).toBe(20);
  expect(items.filter(({ points, lp }: TestResponse) => points > lp)).toEqual([]);
});

test('residents keep their leagues and VIP memberships for over a year, however often they play and even if their points had risen', async () => {
  const town = await openTestService({ residents: 60, seed: 2 });
  await town.close();
  const people = [...town.service.state.accounts.values()];
  const standings = () => people.map((one) => [leagueAt(one.leaguePoints), isVip(one)].join());
  const before = standings();
  // With only a few different standings, the comparison below would prove little.
  expect(new Set(before).size).toBeGreaterThan(7);
  for (const one of people) one.leaguePoints += 5000;
  for (let day = 0; day < 400; day++) {
    jest.setSystemTime(Date.now() + 24 * 3_600_000);
    for (let match = 0; match < 20; match++) addMatchToProgress(town.service, people[0], 'win');
    // A different seed for each day varies the matches but keeps the test repeatable.
    catchUpResidentMatches(town.service, people, seededRng(day + 1));
    expect(standings()).toEqual(before);
  }
  // On average, the other residents played fewer than ten matches a day.
  expect(Math.max(...people.slice(1).map(({ gamesPlayed }) => gamesPlayed))).toBeLessThan(4000);
});
