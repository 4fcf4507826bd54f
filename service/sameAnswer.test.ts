/*
 * Plays the question of the day through a test service's endpoints, from answering to being
 * matched with players who chose the same option. Each test opens its own service and keeps it in
 * `server`, which is closed after the test. The steps of the first test build on each other,
 * because each expected error depends on what has been answered, matched or made VIP before it.
 */
import { openTestService, type TestPlayer, type TestService } from './testing';

let server: TestService;
afterEach(() => server.close());

const makeVip = (player: TestPlayer) => Object.assign(player.account, { vipUntil: Date.now() + 60_000 });
/**
 * Reads the question's id first, so this works only while the question is open: before that,
 * `question` is null.
 */
const answer = async (player: TestPlayer, option: unknown) => {
  const { sameAnswer } = await player.get('/events/today');
  return player.post('/events/answer', { questionId: sameAnswer.question.id, option });
};

test('VIP members can meet three players a day who gave the same answer', async () => {
  server = await openTestService();
  const [elif, mert] = [await server.member('elif'), await server.member('mert')];
  expect((await elif.get('/events/today')).sameAnswer).toMatchObject({ active: true, myAnswer: null, participants: 0 });
  expect(await elif.post('/events/match')).toMatchObject({ error: 'answer_first' });
  expect(await answer(elif, 9)).toMatchObject({ status: 422 });
  expect((await answer(elif, 1)).sameAnswer).toMatchObject({ myAnswer: 1, participants: 1, same: { count: 0 } });
  expect(await answer(elif, 0)).toMatchObject({ error: 'already_answered' });
  expect(await elif.post('/events/match')).toMatchObject({ error: 'vip_required' });
  makeVip(elif);
  expect(await elif.post('/events/match')).toMatchObject({ error: 'nobody_left' });

  const others = [mert, ...(await Promise.all(['can', 'ada', 'naz'].map((name) => server.member(name))))];
  for (const other of others) await answer(other, other === mert ? 0 : 1);
  // The guest counts in the totals but can't be met: option 1 has Elif, three members and the
  // guest, which makes 5, while `same` stays at 3.
  await answer(await server.guest(), 1);
  const { sameAnswer } = await elif.get('/events/today');
  expect(sameAnswer).toMatchObject({ totals: [1, 5, 0, 0].slice(0, sameAnswer.totals.length), same: { count: 3 } });
  const matchedIds = [];
  for (let time = 0; time < 3; time++) matchedIds.push((await elif.post('/events/match')).match.id);
  // Comparing sets ignores the order of the matches, but a repeated player would still fail.
  expect(new Set(matchedIds)).toEqual(new Set(others.slice(1).map(({ id }) => id)));
  expect(await elif.post('/events/match')).toMatchObject({ error: 'no_picks_left' });
  expect((await others[1].get('/notifications')).notifications).toMatchObject([
    { kind: 'same_answer', refId: elif.id },
  ]);
});

test('residents answer too, and the question is secret until its hour', async () => {
  server = await openTestService({ residents: 40 });
  const elif = await server.member('elif');
  const { sameAnswer } = await elif.get('/events/today');
  expect(sameAnswer.participants).toBeGreaterThan(10);
  // `afterEach` closes only the service that `server` holds at the end.
  await server.close();
  // Hour 25 never comes today, whenever the test runs, and falls at 01:00 on the next day.
  server = await openTestService({ questionHour: 25 });
  const early = (await (await server.member('elif')).get('/events/today')).sameAnswer;
  expect(early).toMatchObject({ active: false, question: null });
  expect(early.nextStart).toMatch(/^\d{4}-\d\d-\d\d 01:00:00$/);
});
