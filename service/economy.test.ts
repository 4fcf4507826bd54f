/*
 * Tests the daily reward, the wheel, the last-click contest and the suggested stakes through a
 * service that is opened anew for each test. Most players start with 0 chips, so their balance
 * afterwards shows exactly what was paid. The tests reach moments such as midnight or the end of a
 * round by mocking `Date.now` or by changing the stored state, not by waiting.
 */
import { parseContent } from '../src/core/contentDefaults';
import { dateInTurkey } from './calendar';
import { LastClickContest } from './economy';
import { openTestService, type TestService } from './testing';

let server: TestService;
beforeEach(async () => {
  server = await openTestService();
});
afterEach(() => server.close());

const DAY = 24 * 3_600_000;
/**
 * Starts all ten requests before waiting for any answer, as when an impatient player taps
 * repeatedly.
 */
const tenTimes = <Answer>(send: () => Promise<Answer>) => Promise.all(Array.from({ length: 10 }, send));

// The columns are the stored date and streak, then the expected streak and reward. A streak of 4
// continued from yesterday becomes 5 and pays 60,000. After 10, the ladder starts again at 1.
test.each([
  ['on the first day', '', 0, 1, 10_000],
  ['the day after a reward', dateInTurkey(Date.now() - DAY), 4, 5, 60_000],
  ['after a missed day', dateInTurkey(Date.now() - 3 * DAY), 4, 1, 10_000],
  ['after the last step of the ladder', dateInTurkey(Date.now() - DAY), 10, 1, 10_000],
])('pays the right daily reward once: %s', async (_situation, dailyOn, dailyStreak, streak, reward) => {
  const player = await server.guest(0);
  Object.assign(player.account, { dailyOn, dailyStreak });
  const answers = await tenTimes(() => player.post('/daily/claim'));
  // All ten answers must be equal. A second payment would show up as more chips in the later ones.
  expect(answers).toMatchObject(Array(10).fill({ streak, chips: reward }));
  expect(await player.get('/daily/status')).toMatchObject({ streak, claimedToday: true });
});

// Midnight in Turkey is 21:00 UTC. At 21:01, going back a day and the five minutes of grace gives
// 23:56 on December 30, the date of the last claim, so 5 becomes 6. At 21:30, it gives 00:25 on
// December 31, so the streak starts again at 1.
test.each([
  ['kept at 23:59', '2026-12-31T20:59:00Z', 6],
  ['kept a minute after midnight, because the phone may be slow', '2026-12-31T21:01:00Z', 6],
  ['lost half an hour after midnight', '2026-12-31T21:30:00Z', 1],
])('a streak at the last moment is %s', async (_when, now, streak) => {
  jest.spyOn(Date, 'now').mockReturnValue(Date.parse(now));
  const player = await server.guest(0);
  Object.assign(player.account, { dailyOn: '2026-12-30', dailyStreak: 5 });
  const answers = [await player.post('/daily/claim'), await player.post('/daily/claim')];
  // Restore the clock before the assertion, or a failure would leave it frozen for later tests.
  jest.restoreAllMocks();
  expect(answers).toMatchObject([{ streak }, { streak }]);
});

// Half a second before midnight is rounded up to 1, and midnight itself counts as a full day, not
// as 0.
test.each([
  ['2026-12-31T20:59:59.500Z', 1],
  ['2026-12-31T21:00:00Z', 86_400],
])('at %s, the next day begins in %d seconds', async (now, resetsIn) => {
  jest.spyOn(Date, 'now').mockReturnValue(Date.parse(now));
  const answer = await (await server.guest()).get('/daily/status');
  jest.restoreAllMocks();
  expect(answer).toMatchObject({ resetsIn });
});

test("the suggested stake for a first table is at most a tenth of a newcomer's chips in every game", async () => {
  const { chips } = (await server.guest()).account;
  const { content } = await server.send('GET', '/config');
  // Collects the games that break the rule, so that a failure names them. A stake of 5,000, for
  // example, needs a newcomer to have at least 50,000 chips.
  const expensive = Object.entries(parseContent(content).stakes).filter(([, { default: stake }]) => {
    // Without a default stake, the phone would suggest half of a newcomer's chips for 101 and Okey.
    return stake === 0 || stake > chips / 10;
  });
  expect(expensive).toEqual([]);
});

test('the wheel can be spun once a day', async () => {
  const player = await server.guest(0);
  const answers = await tenTimes(() => player.post('/wheel/spin'));
  // Exactly one request may succeed, but it doesn't matter which.
  expect(answers.map(({ status }) => status).sort()).toEqual([200, ...Array(9).fill(409)]);
  const { prizeChips } = answers.find(({ status }) => status === 200)!;
  expect(player.account.chips).toBe(prizeChips);
  expect(await player.get('/wheel/status')).toMatchObject({ spunToday: true, prizeChips });
});

test('the last player to tap before the round ends wins it, once', async () => {
  const [one, two] = [await server.guest(0), await server.guest(0)];
  await one.post('/last-click/claim');
  expect(await two.post('/last-click/claim')).toMatchObject({ holder: { id: two.id }, cooldownLeft: 20 });
  expect(await two.post('/last-click/claim')).toMatchObject({ status: 429, error: 'cooldown' });
  // Makes the stored round look like the one just before the current round, so the next request
  // ends it.
  server.service.state.lastClick.round--;
  // The first request pays the prize. The second one checks that it isn't paid again.
  for (let i = 0; i < 2; i++) expect(await one.get('/last-click/status')).toMatchObject({ lastWinner: { id: two.id } });
  expect([one.account.chips, two.account.chips]).toEqual([0, 1000]);
});

test('a round whose end nobody saw is paid out, but its winner is no longer shown', async () => {
  const player = await server.guest(0);
  await player.post('/last-click/claim');
  server.service.state.lastClick.round -= 2;
  expect(await player.get('/last-click/status')).toMatchObject({ holder: null, lastWinner: null });
  expect(player.account.chips).toBe(1000);
  // Calls `status` directly, because the route doesn't let a caller choose the time.
  const later = new LastClickContest(server.service).status(player.account, Date.parse('2026-12-31T21:05:00Z'));
  expect(later).toMatchObject({ secsLeft: 900, endsAt: '2026-12-31T21:20:00.000Z' });
});
