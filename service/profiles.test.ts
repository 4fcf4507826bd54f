/*
 * Tests the service over HTTP, as phones use it: chats, pictures, notices, the age gate, blocks,
 * calls and invitations. Each test gets a new server, and those that need residents open another
 * one, which they close themselves. Test players send requests with their own tokens, while their
 * `account` gives direct access to the state in the service, so that a test can prepare a case or
 * check the chips. Tests that change the clock have to restore it, or the following ones would run
 * at the wrong time.
 */
import { CONTENT_DEFAULTS } from '../src/core/contentDefaults';
import { userRecord } from './players';
import { openTestService, type TestPlayer, type TestResponse, type TestService } from './testing';

let server: TestService;
beforeEach(async () => {
  server = await openTestService();
});
// Returns the result of `close`, so that Jest can wait for it before the next test.
afterEach(() => server.close());

/**
 * Returns the existing chat if the two players already have one, no matter who opened it.
 */
const openChat = async (from: TestPlayer, to: TestPlayer) =>
  (await from.post('/chats', { userId: to.id })).thread.id as string;
/**
 * The service checks the content of uploads, so the tests need a real picture.
 */
const PIXEL = Buffer.from('R0lGODlhAQABAIAAAAAAAP///yH5BAEAAAAALAAAAAABAAEAAAIBRAA7', 'base64');

async function sendPicture(player: TestPlayer, path: string, field: string, content: Buffer): Promise<TestResponse> {
  const body = new FormData();
  body.append(field, new Blob([new Uint8Array(content)]), 'resim.gif');
  // There's no content type here, because `fetch` has to add it together with the boundary of the
  // form.
  const headers = { authorization: `Bearer ${player.token}` };
  const answer = await fetch(`${server.address}/v1${path}`, { method: 'POST', headers, body });
  // Puts the status next to the fields of the answer, so one `toMatchObject` can check both.
  return { status: answer.status, ...(await answer.json()) };
}

test.each([
  ['an offline player', 100, false],
  ['an offline player whom the reader follows, among more than 300 others,', 310, true],
])("%s is in the list of players, and a guest isn't", async (_who, residents, follows) => {
  const town = await openTestService({ residents });
  const [ada, can] = [await town.member('ada'), await town.member('can')];
  if (follows) await ada.post(`/users/${can.id}/follow`);
  const guest = await town.guest();
  // `isOnline` allows only 90 seconds since `seenAt`, so 0 makes the player offline.
  can.account.seenAt = 0;
  const ids = (await ada.get('/discover')).users.map(({ id }: TestResponse) => id);
  expect(ids).toContain(can.id);
  expect(ids).not.toContain(guest.id);
  // `afterEach` closes only `server`.
  await town.close();
});

test('two simultaneous requests never spend the same chips twice', async () => {
  const tea = CONTENT_DEFAULTS.gifts.items[0];
  // Enough for exactly three gifts, with 10 chips left over.
  const one = await server.member('elif', tea.cost * 3 + 10);
  const two = await server.member('mert');
  const id = await openChat(one, two);
  const gift = { type: 'gift', giftId: tea.id, text: 'Çay hediyesi gönderildi' };
  // Starts all twelve requests before any answer arrives, so they can overlap between the check of
  // the chips and the payment.
  const answers = await Promise.all(Array.from({ length: 12 }, () => one.post(`/chats/${id}/messages`, gift)));
  expect(answers.filter(({ status }) => status === 200)).toHaveLength(3);
  expect(answers.filter(({ status }) => status === 422).map(({ error }) => error)[0]).toContain('chips');
  expect(one.account.chips).toBe(10);
  // The receiver's chat has to agree with the payments: no gift is lost, and none arrives unpaid.
  expect((await two.get(`/chats/${id}/messages`)).messages).toHaveLength(3);
});

test('a gift message has to name the gift that is paid for', async () => {
  const [one, two] = [await server.member('elif'), await server.member('mert')];
  const id = await openChat(one, two);
  const gift = { type: 'gift', giftId: 'rose', text: 'Gül Buketi hediyesi gönderildi' };
  expect(await one.post(`/chats/${id}/messages`, gift)).toMatchObject({ status: 422, error: 'gift_unknown' });
  // This is what `member` gives a player if the test states no amount, so nothing was charged.
  expect(one.account.chips).toBe(100_000);
});

test('a message that a phone sends again is stored once and paid for once', async () => {
  const [one, two] = [await server.member('elif', 5000), await server.member('mert')];
  const id = await openChat(one, two);
  // Both requests carry the same `clientId`, by which the service can recognise the second one as
  // a repetition.
  const hello = { text: 'Selam', type: 'text', clientId: 'msg-1' };
  const [first, again] = [
    await one.post(`/chats/${id}/messages`, hello),
    await one.post(`/chats/${id}/messages`, hello),
  ];
  // The whole answer has to be the same, including the message and the chips.
  expect(again).toEqual(first);
  for (let time = 0; time < 2; time += 1) {
    // A text costs 1000 chips and a picture 3000, so 5000 − 1000 − 3000 leaves 1000. The second
    // upload has to report the same amount. Its `clientId` is in the address, because the body is
    // a form.
    expect(await sendPicture(one, `/chats/${id}/image?clientId=msg-img-2`, 'photo', PIXEL)).toMatchObject({
      chips: 1000,
    });
  }
  expect((await two.get(`/chats/${id}/messages`)).messages).toMatchObject([{ text: 'Selam' }, { type: 'image' }]);
});

test('a message is unread until the other player opens the chat, and then the sender sees that it was read', async () => {
  const [one, two] = [await server.member('elif', 5000), await server.member('mert')];
  const id = await openChat(one, two);
  // The other player gets the same chat and not a second one.
  expect(await openChat(two, one)).toBe(id);
  // A chat without messages isn't listed, even for the player who opened it.
  expect((await one.get('/chats')).threads).toEqual([]);

  expect(await one.post(`/chats/${id}/messages`, { text: 'İyi akşamlar', type: 'text' })).toMatchObject({
    chips: 4000,
  });
  expect((await two.get('/chats')).threads).toMatchObject([
    { id, unread: 1, mine: false, lastMessage: 'İyi akşamlar' },
  ]);
  // Loading the list of chats, as the other player just did, doesn't count as reading.
  expect((await one.get('/chats')).threads).toMatchObject([{ mine: true, seen: false }]);
  // Loading the messages is what marks them as read.
  await two.get(`/chats/${id}/messages`);
  expect((await two.get('/chats')).threads[0].unread).toBe(0);
  expect((await one.get('/chats')).threads[0].seen).toBe(true);
  // A player's own messages have the sender "me" in place of the id.
  expect((await one.get(`/chats/${id}/messages`)).messages).toMatchObject([{ senderId: 'me', read: true }]);
});

test('a deleted chat returns with the next message, and the other player keeps the whole chat', async () => {
  const [one, two] = [await server.member('elif', 5000), await server.member('mert')];
  const id = await openChat(one, two);
  const sendMessage = (text: string) => one.post(`/chats/${id}/messages`, { text, type: 'text' });
  // Gives undefined if the answer has no messages, which is the case when the version is still
  // current. This keeps "nothing new" apart from an empty chat.
  const read = async (player: TestPlayer, version = '') =>
    (await player.get(`/chats/${id}/messages?version=${version}`)).messages?.map(({ text }: TestResponse) => text);
  await sendMessage('Selam');
  // The player's phone knows the chat up to here. The version is also used further down as that of
  // a window with old contents.
  const { version } = await two.get(`/chats/${id}/messages`);
  await sendMessage('Orada mısın?');
  // This deletes only the first message, because the player's phone hasn't received the second one yet.
  await two.post(`/chats/${id}/hide`);
  expect((await two.get('/chats')).threads).toMatchObject([{ id, unread: 1, lastMessage: 'Orada mısın?' }]);
  // Since the first deletion, the phone has loaded only the list. That showed the second message,
  // so this time the message is deleted, too.
  await two.post(`/chats/${id}/hide`);
  expect((await two.get('/chats')).threads).toEqual([]);
  // Opening the chat again finds the same one, but doesn't bring back the deleted messages.
  expect((await two.post('/chats', { userId: one.id })).thread).toMatchObject({ id, unread: 0, lastMessage: '' });
  // Another window of the player still has the chat open and loads it. Stop the clock, so that the next message arrives
  // in the same millisecond.
  const clock = jest.spyOn(Date, 'now').mockReturnValue(Date.now() + 10);
  // The old version is outdated by the deletion, so the answer has to contain a list, which is now
  // empty.
  expect(await read(two, version)).toEqual([]);
  // The clock stands still, so this message has the same time as the loading before it. It must
  // neither count as read nor as deleted.
  await sendMessage('Yine ben');
  expect((await two.get('/chats')).threads).toMatchObject([{ id, unread: 1, lastMessage: 'Yine ben' }]);
  expect(await read(two)).toEqual(['Yine ben']);
  // The deletions affected only the player who made them.
  expect(await read(one)).toEqual(['Selam', 'Orada mısın?', 'Yine ben']);
  clock.mockRestore();
});

test('a phone that has the whole chat gets only the version of the chat until a message arrives or is read', async () => {
  const [one, two] = [await server.member('elif', 5000), await server.member('mert', 5000)];
  const id = await openChat(one, two);
  const read = (version = '') => one.get(`/chats/${id}/messages?version=${version}`);
  const sendMessage = (player: TestPlayer) => player.post(`/chats/${id}/messages`, { text: 'Selam', type: 'text' });
  let { version } = await read();
  // Three things have to change the version: a message of the reader, the other player reading it,
  // and a message from the other player.
  for (const change of [() => sendMessage(one), () => two.get(`/chats/${id}/messages`), () => sendMessage(two)]) {
    // `toEqual` allows no further fields, so this fails if the answer still contains messages.
    expect(await read(version)).toEqual({ status: 200, version });
    await change();
    const answer = await read(version);
    // This also fails if `messages` is missing, because `toHaveLength` needs a value with a
    // length.
    expect(answer.messages).not.toHaveLength(0);
    version = answer.version;
  }
});

test("a player who can't write learns why, and pays nothing", async () => {
  const [one, two, guest] = [await server.member('elif'), await server.member('mert'), await server.guest()];
  const id = await openChat(one, two);
  const hello = { text: 'Merhaba', type: 'text' };
  await two.post(`/users/${one.id}/block`);
  expect(await one.post(`/chats/${id}/messages`, hello)).toMatchObject({ status: 403, error: 'blocked' });
  // Somebody who doesn't belong to the chat learns nothing about it, not even that it exists.
  expect(await guest.get(`/chats/${id}/messages`)).toMatchObject({ status: 404 });

  // A guest may open both chats. Only writing to another player is forbidden.
  const [guestChat, supportChat] = [
    await openChat(guest, one),
    (await guest.post('/chats', { userId: 'staff:support' })).thread.id,
  ];
  expect(await guest.post(`/chats/${guestChat}/messages`, hello)).toMatchObject({
    status: 403,
    error: 'guest_forbidden',
  });
  expect(supportChat).toBe('a:staff');
  // Messages to the support are free, even for a guest: the chips stay at 100,000.
  expect(await guest.post(`/chats/${supportChat}/messages`, hello)).toMatchObject({ status: 200, chips: 100_000 });
  // The guest has sent one message, so the other one comes from the service.
  expect((await guest.get(`/chats/${supportChat}/messages`)).messages).toHaveLength(2);

  one.account.termsVersion = '';
  // The block has to go first, so that the missing consent is the only reason left to refuse the
  // message.
  await two.post(`/users/${one.id}/unblock`);
  expect(await one.post(`/chats/${id}/messages`, hello)).toMatchObject({ status: 403, error: 'consent_required' });
  // Neither of the two refused messages was charged.
  expect(one.account.chips).toBe(100_000);
});

test('uploads are accepted only if their content is a picture, and the other phone can load them', async () => {
  // 3000 chips are the price of one picture. The last upload can succeed only if the two refused
  // ones cost nothing.
  const [one, two] = [await server.member('elif', 3000), await server.member('mert')];
  const id = await openChat(one, two);
  const fake = await sendPicture(one, `/chats/${id}/image`, 'photo', Buffer.from('<html>'));
  expect(fake).toMatchObject({ status: 422, error: 'invalid_image' });
  // The file is small, but its header states a width of 20,000 pixels.
  const hugePicture = Buffer.from(PIXEL);
  // In a GIF, the width of the canvas is at byte 6. The change is made to a copy, because other
  // tests share `PIXEL`.
  hugePicture.writeUInt16LE(20_000, 6);
  const refused = await sendPicture(one, `/chats/${id}/image`, 'photo', hugePicture);
  expect(refused).toMatchObject({ status: 413, error: 'file_too_large' });
  expect(one.account.chips).toBe(3000);

  const sent = await sendPicture(one, `/chats/${id}/image`, 'photo', PIXEL);
  expect(sent.chips).toBe(0);
  // The text of a picture message is its address, which loads here without a token.
  const seen = await fetch((await two.get(`/chats/${id}/messages`)).messages[0].text);
  expect([seen.status, seen.headers.get('content-type')]).toEqual([200, 'image/gif']);

  // The answer has `avatarUrl` only if the picture is shown at once, so pictures don't wait for
  // approval in this test service.
  const { avatarUrl } = await sendPicture(one, '/me/avatar', 'avatar', PIXEL);
  expect((await two.get(`/users/${one.id}`)).user.avatarUrl).toBe(avatarUrl);
  // A profile photo can't be set to a foreign address. The refused request must also leave the
  // uploaded one in place.
  expect(await one.patch('/me', { avatarUrl: 'https://elsewhere.test/me.png' })).toMatchObject({ status: 422 });
  expect((await one.get('/me')).user.avatarUrl).toBe(avatarUrl);
});

test('a new follower and a visitor each cause one notice', async () => {
  const [one, two] = [await server.member('elif'), await server.member('mert')];
  expect(await one.post(`/users/${two.id}/follow`)).toMatchObject({ followed: true, following: 1, followers: 1 });
  // Repeated visits and follows on the same day cause no further notices.
  for (let i = 0; i < 3; i++) {
    await one.post(`/users/${two.id}/view`);
    await one.post(`/users/${two.id}/unfollow`);
    await one.post(`/users/${two.id}/follow`);
  }
  const { notifications } = await two.get('/notifications');
  // The newest notice comes first: the follow happened before the loop, and the first visit within
  // it.
  expect(notifications.map(({ kind }: TestResponse) => kind)).toEqual(['profile_view', 'follow']);
  await two.post('/notifications/read', { all: true });
  // The second entry is the follow, and its `refId` leads to the follower.
  expect((await two.get('/notifications')).notifications[1]).toMatchObject({ read: true, refId: one.id });
  expect((await two.get('/me/follows?kind=followers')).users).toMatchObject([{ id: one.id }]);
});

test('a birth date under 18 locks the phone for every new account, and the account on every phone', async () => {
  const deviceId = 'inst_aaaaaaaaaaaaaaaa';
  const child = await server.guest();
  // January 1 fifteen years ago is under 18 on any day of the year.
  const born = `${new Date().getFullYear() - 15}-01-01`;
  const refused = await child.post('/me/compliance', { birthDate: born, adult: true, terms: true, deviceId });
  expect(refused).toMatchObject({ status: 403, code: 'underage' });
  // Takes everything after the first colon, as 'b:c' from 'a:b:c'. A plain split at colons would
  // cut the time apart.
  const until = refused.error.split(/:(.*)/)[1];
  expect(Date.parse(until)).toBeGreaterThan(Date.now());

  // This is a new account, but it reports the same phone, so the lock of that phone applies to it.
  const next = await server.guest();
  const check = await next.get(`/me/compliance?deviceId=${deviceId}`);
  expect(check).toMatchObject({ ageRequired: true, consentRequired: true, deviceLockedUntil: until });
  const adultAnswers = { birthDate: '1990-01-01', adult: true, terms: true, deviceId };
  // An adult birth date doesn't open a locked phone.
  expect(await next.post('/me/compliance', adultAnswers)).toMatchObject({ code: 'underage' });

  const elsewhere = { ...adultAnswers, deviceId: 'inst_bbbbbbbbbbbbbbbb' };
  // Signs in with the child's guest key and another device id, as if the child had moved to a
  // second phone.
  const declareElsewhere = async (birthDate: string) => {
    const { tokens } = await server.send('POST', '/auth/guest', { guestKey: child.guestKey });
    return server.send('POST', '/me/compliance', { ...elsewhere, birthDate }, tokens.access_token);
  };
  // The error isn't "underage", because the app would then lock this phone, too.
  for (const birthDate of [born, adultAnswers.birthDate]) {
    expect(await declareElsewhere(birthDate)).toEqual({ status: 409, error: 'birth_date_locked' });
  }
  const cleared = { status: 200, ageRequired: false, consentRequired: false };
  // The second account was refused only because of the phone. Its attempt there left no lock on
  // the account itself.
  expect(await next.post('/me/compliance', elsewhere)).toMatchObject(cleared);

  // Sets the clock to the exact end of the lock, which no longer belongs to it.
  jest.spyOn(Date, 'now').mockReturnValue(Date.parse(until));
  const later = await declareElsewhere(adultAnswers.birthDate);
  // Restores the clock before the check, because a failed check would end the test here.
  jest.restoreAllMocks();
  expect(later).toMatchObject(cleared);
});

test('a player who turns 18 is let in at midnight in Turkey', async () => {
  // Only the date should be fake. The server and the requests need the real timers, or the answer
  // might never arrive.
  jest.useFakeTimers({ doNotFake: ['setTimeout', 'setImmediate', 'nextTick', 'queueMicrotask', 'setInterval'] });
  // Turkey is three hours ahead of UTC, so it's already 00:30 on March 8 there, while UTC still
  // has March 7.
  jest.setSystemTime(new Date('2026-03-07T21:30:00Z'));
  const player = await server.guest();
  const answers = { birthDate: '2008-03-08', adult: true, terms: true, deviceId: 'inst_cccccccccccccccc' };
  const answer = await player.post('/me/compliance', answers);
  jest.useRealTimers();
  expect(answer).toMatchObject({ ageRequired: false, user: { age: 18 } });
});

// Midnight in Turkey is 21:00 UTC, so the first two rows are one minute before the birthday and
// its first moment. Somebody born on February 29 gets older on March 1 in a year without that day.
test.each([
  ['on the day before the birthday', '2027-03-07T20:59:00Z', '2008-03-08', 18],
  ['on the birthday', '2027-03-07T21:00:00Z', '2008-03-08', 19],
  ['on February 28 after a birth on February 29', '2027-02-28T12:00:00Z', '2008-02-29', 18],
  ['on March 1 after a birth on February 29', '2027-03-01T12:00:00Z', '2008-02-29', 19],
])("a player's age is correct %s", async (_when, now, birthDate, age) => {
  const player = await server.member('elif');
  // The stored age is 18 in all rows. A result of 19 therefore has to come from the birth date.
  Object.assign(player.account, { birthDate, age: 18 });
  jest.spyOn(Date, 'now').mockReturnValue(Date.parse(now));
  const record = userRecord(server.service, player.account);
  jest.restoreAllMocks();
  expect(record.age).toBe(age);
});

test("after a block, the two players don't meet anywhere, and only the one who blocked can undo it", async () => {
  const [elif, mert] = [await server.member('elif'), await server.member('mert')];
  await mert.post(`/users/${elif.id}/follow`);
  await elif.post(`/users/${mert.id}/follow`);
  const wishes = { stake: 1000, gameType: 'pisti', name: 'Masa' };
  // The table, the chat and the follows exist before the block, so the test shows that it also
  // affects what is already there.
  const { table } = await elif.post('/tables', wishes);
  await elif.post(`/chats/${await openChat(elif, mert)}/messages`, { text: 'Selam', type: 'text' });
  await elif.post(`/users/${mert.id}/block`);

  expect((await mert.get('/discover')).users).toEqual([]);
  // The old chat remains, but the blocked player can't see in it that the other one is online.
  expect((await mert.get('/chats')).threads).toMatchObject([{ lastMessage: 'Selam', user: { online: false } }]);
  expect(await mert.get(`/users/${elif.id}`)).toMatchObject({ status: 404 });
  expect(await mert.post(`/users/${elif.id}/follow`)).toMatchObject({ status: 403, error: 'blocked' });
  expect((await mert.get('/tables')).tables).toEqual([]);
  // For the blocked player, the table seems not to exist, and joining it below fails without
  // naming the block as the reason.
  expect(await mert.get(`/tables/${table.id}`)).toMatchObject({ status: 404 });
  const join = { games: ['pisti'] };
  expect(await mert.post(`/tables/${table.id}/join`, join)).toMatchObject({ status: 409, error: 'table_unavailable' });
  for (const one of [elif, mert]) {
    // The block has ended the follows in both directions.
    expect((await one.get('/me')).user).toMatchObject({ followers: 0, following: 0 });
  }
  expect((await elif.get('/tables')).tables).toHaveLength(1);
  // Whoever blocked somebody still finds a short record of them, without their age or whether
  // they're online. The check with `toEqual` makes sure that it contains nothing else.
  const seen = { id: mert.id, name: 'Mert', gender: 'M', avatarUrl: '', rank: 'BRONZ', age: 0, online: false };
  expect((await elif.get(`/users/${mert.id}`)).user).toEqual(seen);
  // Now both have blocked each other. Each may see the other's short record, and the first block
  // stays as it was.
  await mert.post(`/users/${elif.id}/block`);
  expect((await mert.get(`/users/${elif.id}`)).user.name).toBe('Elif');
  expect((await elif.get(`/users/${mert.id}`)).user).toEqual(seen);
  // This takes back only the player's own block. The other one lasts until the next request.
  await mert.post(`/users/${elif.id}/unblock`);

  await elif.post(`/users/${mert.id}/unblock`);
  expect((await mert.get(`/users/${elif.id}`)).status).toBe(200);
  // The same request that was refused during the block now succeeds.
  expect(await mert.post(`/tables/${table.id}/join`, join)).toMatchObject({ status: 200 });
});

const WISHES = { stake: 0, gameType: 'okey101', name: 'Masa' };
const JOIN = { games: ['okey101'] };

test.each([
  ['the caller', 0, false],
  ['the callee', 1, false],
  ['the caller of an accepted call', 0, true],
])('a block by %s ends the call between the two immediately, without a notice', async (_who, blocking, isAnswered) => {
  const players = [await server.member('elif'), await server.member('mert')];
  const { id } = (await players[0].post('/calls', { userId: players[1].id, kind: 'voice' })).call;
  if (isAnswered) await players[1].post(`/calls/${id}/accept`);
  // The two players have the indexes 0 and 1, so `1 - blocking` is the other one.
  await players[blocking].post(`/users/${players[1 - blocking].id}/block`);
  for (const player of players) {
    // Both phones have to learn that the call is over. The test leaves open which final status it
    // gets.
    expect(['ringing', 'accepted']).not.toContain((await player.get(`/calls/${id}`)).call.status);
    expect((await player.get('/notifications')).notifications).toEqual([]);
  }
});

test("a block doesn't end a call with somebody else", async () => {
  const [elif, mert, can] = [await server.member('elif'), await server.member('mert'), await server.member('can')];
  const { id } = (await elif.post('/calls', { userId: mert.id, kind: 'voice' })).call;
  // Blocks somebody who isn't part of the call.
  await elif.post(`/users/${can.id}/block`);
  expect((await mert.get(`/calls/${id}`)).call.status).toBe('ringing');
});

test("players can't be invited to a table where somebody sits whom they have blocked", async () => {
  const [elif, mert, can] = [await server.member('elif'), await server.member('mert'), await server.member('can')];
  // Followers can normally be invited, as the next test shows. So it's the block that empties the
  // list below.
  await can.post(`/users/${elif.id}/follow`);
  await can.post(`/users/${mert.id}/block`);
  const { table } = await elif.post('/tables', WISHES);
  await mert.post(`/tables/${table.id}/join`, JOIN);
  expect((await elif.get(`/tables/${table.id}/invitable`)).users).toEqual([]);
  // The list alone isn't enough, because a phone can send an invitation without having loaded it.
  expect(await elif.post(`/tables/${table.id}/invite`, { userId: can.id })).toMatchObject({ error: 'blocked' });
});

test('a friend who came and left can be invited again, and still needs no password', async () => {
  const [elif, can] = [await server.member('elif'), await server.member('can')];
  await can.post(`/users/${elif.id}/follow`);
  const { table } = await elif.post('/tables', { ...WISHES, isPrivate: true, password: 'gizli' });
  // Returns whether the friend counts as invited and how many notices they have received so far.
  const getInvitations = async () => {
    const { users } = await elif.get(`/tables/${table.id}/invitable`);
    return [users[0].invited, (await can.get('/notifications')).notifications.length];
  };
  // The first round goes from [false, 0] to [true, 1], and the second from [false, 1] to [true,
  // 2].
  for (const count of [1, 2]) {
    expect(await getInvitations()).toEqual([false, count - 1]);
    // Two taps in a row cause only one notice.
    for (let taps = 0; taps < 2; taps++) await elif.post(`/tables/${table.id}/invite`, { userId: can.id });
    expect(await getInvitations()).toEqual([true, count]);
    // `JOIN` contains no password, so it's the invitation that opens the private table.
    expect(await can.post(`/tables/${table.id}/join`, JOIN)).toMatchObject({ status: 200 });
    await can.post(`/tables/${table.id}/leave`, {});
  }
  // After leaving for the second time, the friend gets no new invitation and can still return.
  expect(await can.post(`/tables/${table.id}/join`, JOIN)).toMatchObject({ status: 200 });
});

test("players who haven't passed the age gate or completed their profile aren't listed", async () => {
  const [elif, newcomer, mert] = [await server.member('elif'), await server.guest(), await server.member('mert')];
  // Guests aren't listed anyway. With another provider, the missing answers at the age gate are
  // what keeps this player out.
  newcomer.account.provider = 'google';
  // An empty city is enough to make a profile incomplete.
  mert.account.city = '';
  expect((await elif.get('/discover')).users).toEqual([]);
  // An unfinished player can still see others. The list has exactly one entry, so the player
  // without a city is missing here, too.
  expect((await newcomer.get('/discover')).users).toMatchObject([{ id: elif.id }]);
});

test('some residents have videos, which phones can load', async () => {
  const town = await openTestService({ residents: 48 });
  const guest = await town.guest();
  const { users } = await guest.get('/discover');
  const videos: string[] = users.flatMap((user: { videos: string[] }) => user.videos);
  // The set counts each address once, in case several residents share a video.
  expect(new Set(videos).size).toBe(3);
  const clip = await fetch(videos[0]);
  // The address has to lead to a real video, and not just to any successful answer.
  expect([clip.status, clip.headers.get('content-type')]).toEqual([200, 'video/webm']);
  await town.close();
});
