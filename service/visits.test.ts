/*
 * Checks visits from the request that records one to the list and notices that the visited player
 * gets. The tests go through the HTTP routes as phones do, but change accounts directly in the
 * service's state where a test needs a name or VIP time. A new service for each test keeps visits
 * from leaking between them.
 */
import { openTestService, type TestService } from './testing';

let server: TestService;
beforeEach(async () => {
  server = await openTestService();
});
afterEach(() => server.close());

test('only VIP members learn who viewed their profile, in the list and in the notice', async () => {
  const [elif, mert, can] = [await server.member('elif'), await server.member('mert'), await server.member('can')];
  Object.assign(mert.account, { name: 'Mert Kaya', city: 'Bursa' });
  // The visits run one after another, so Mert's second one finds his first and raises `views` to
  // 2.
  for (const visitor of [can, mert, mert]) await visitor.post(`/users/${elif.id}/view`);
  // Blocking comes after the visit, so Can's entry is already stored and has to be filtered out
  // when the list is read: `total` is 1, not 2.
  await can.post(`/users/${elif.id}/block`);

  const hidden = await elif.get('/me/viewers');
  expect(hidden).toMatchObject({ isVip: false, total: 1, today: 1, viewers: [{ views: 2, ago: 0 }] });
  const { notifications } = await elif.get('/notifications');
  expect(notifications[0]).toMatchObject({ body: 'Biri profiline baktı', refId: '', screen: 'ProfileViewers' });
  expect(JSON.stringify([hidden, notifications])).not.toMatch(new RegExp(`Mert|Bursa|${mert.id}`));

  // No new visit is made: the same stored entries gain their names once the reader is VIP.
  elif.account.vipUntil = Date.now() + 60_000;
  expect((await elif.get('/me/viewers')).viewers).toMatchObject([{ id: mert.id, name: 'Mert Kaya', city: 'Bursa' }]);
});

test('a player who views a profile every evening causes one notice each evening', async () => {
  const [elif, mert] = [await server.member('elif'), await server.member('mert')];
  const clock = jest.spyOn(Date, 'now');
  // The last two visits come 23 h 20 min and 23 h 50 min after the one before, so a rule of 24
  // hours between notices would miss them. The first two share a date in Turkey, which leaves
  // three notices for four visits.
  for (const time of ['10T18:00Z', '10T18:30Z', '11T17:50Z', '12T17:40Z']) {
    clock.mockReturnValue(Date.parse(`2026-03-${time}`));
    await mert.post(`/users/${elif.id}/view`);
  }
  clock.mockRestore();
  expect((await elif.get('/notifications')).notifications).toHaveLength(3);
});

test('the seven digits that others see are enough to tell players apart', async () => {
  const ids = [...(await Promise.all(Array.from({ length: 20 }, () => server.guest()))).map(({ id }) => id)];
  const crowd = await openTestService({ residents: 120 });
  ids.push(...crowd.service.state.accounts.keys());
  await crowd.close();
  expect(ids.filter((id) => !/^[1-9]\d{9}$/.test(id))).toEqual([]);
  // 20 guests and 120 residents make 140 ids, so a smaller set would mean that two share their
  // first seven digits.
  expect(new Set(ids.map((id) => id.slice(0, 7))).size).toBe(140);
});
