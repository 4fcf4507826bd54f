/*
 * Checks private calls and voice chat: ringing, answering, charging by the minute, ending, and the
 * exchange between connected phones. Most tests send requests to a test service, where `beat`
 * reports whether a phone hears the other. Tests that depend on long periods create their own
 * `PrivateCalls` on the same service and move a fake clock instead of waiting. Voice connections
 * use the ticket that the service hands out as `agora.token`. The players are shared variables, so
 * `start` must run before a test uses them.
 */
import WebSocket from 'ws';
import { PrivateCalls } from './calls';
import { CALL_CONFIG } from './config';
import type { ServiceSettings } from './settings';
import { openTestService, type TestPlayer, type TestResponse, type TestService } from './testing';
import { VoiceChannels } from './voiceChannels';

let server: TestService;
/**
 * Both are undefined until `start` assigns them. Code that runs while the tests are being declared
 * mustn't read them, but functions that are called later may.
 */
let [elif, mert]: TestPlayer[] = [];
const start = async (settings: Partial<ServiceSettings> = {}) => {
  server = await openTestService(settings);
  // The caller's 1200 chips pay for two minutes at 500 each: 1200, 700, 200. The remaining 200
  // can't pay for a third.
  [elif, mert] = [await server.member('elif', 1200), await server.member('mert')];
};
afterEach(() => {
  // Also puts back the values of `CALL_CONFIG` that a test has replaced, so that shortened times
  // don't carry over to the next test.
  jest.restoreAllMocks();
  return server.close();
});

const wait = (ms: number) => new Promise((done) => setTimeout(done, ms));
/** Waits until the condition is true. If that takes too long, the test times out. */
const until = async (condition: () => Promise<boolean> | boolean) => {
  while (!(await condition())) await wait(5);
};
/**
 * Suits calls that are expected to ring. Tests that expect a refusal send the request themselves,
 * to see its error.
 */
const ring = async () => (await elif.post('/calls', { userId: mert.id, kind: 'voice' })).call.id as string;

test('the caller pays for each minute that begins, until the chips run out', async () => {
  await start({ minuteMs: 1000 });
  const id = await ring();
  const { call } = await mert.get('/calls/incoming');
  expect(call).toMatchObject({ id, role: 'callee', peer: { id: elif.id } });
  // The callee mustn't learn how many chips the caller has.
  expect([call.chips, call.minutesLeft]).toEqual([undefined, undefined]);
  expect((await mert.post(`/calls/${id}/accept`)).agora).toMatchObject({ channel: id, uid: 2, peerUid: 1 });
  // The caller gets a ticket for the voice channel in the answer to a beat, once the callee has
  // accepted. The callee gets one in the answer to accepting.
  expect((await elif.post(`/calls/${id}/beat`, { connected: false })).agora).toMatchObject({ uid: 1 });
  expect(elif.account.chips).toBe(1200);

  await mert.post(`/calls/${id}/beat`, { connected: true });
  // The first minute is charged only when both phones have reported that they hear the other.
  expect(elif.account.chips).toBe(1200);
  // Sends more beats than needed: the balance must drop by one minute's price, however many
  // reports arrive within that minute.
  for (const player of [elif, mert, elif]) await player.post(`/calls/${id}/beat`, { connected: true });
  expect(elif.account.chips).toBe(700);
  // Sends no more beats. The second minute is charged as time passes, and when the third is due,
  // the 200 chips left are too few, so the call ends with two billed minutes.
  await until(async () => (await elif.get(`/calls/${id}`)).call.status === 'ended');
  expect(await elif.get(`/calls/${id}`)).toMatchObject({
    call: { status: 'ended', reason: 'chips', chips: 200, billedMinutes: 2 },
  });
});

test('a call continues however many others have begun since', async () => {
  await start();
  const [ada, can] = [(await server.member('ada')).account, (await server.member('can')).account];
  const calls = new PrivateCalls(server.service, new VoiceChannels());
  const { id } = calls.start(elif.account, mert.id, 'voice', 'telefon');
  calls.accept(mert.account, id, 'telefon');
  for (let more = 0; more < 500; more++) {
    const other = calls.start(ada, can.id, 'voice', 'telefon').id;
    // Each of these calls is accepted before it ends, because after three unanswered ones the
    // caller could no longer ring the same player.
    calls.accept(can, other, 'telefon');
    calls.hangUp(ada, other);
  }
  expect(calls.beat(elif.account, id, true).status).toBe('accepted');
  calls.stop();
});

// Each row has the situation for the title, the action that ends the call, and the expected status
// and reason. The actions read `elif` and `mert` only when they run, which is after `start`.
test.each<[string, (id: string) => Promise<unknown>, string, string]>([
  ['the callee declines', (id) => mert.post(`/calls/${id}/decline`), 'declined', ''],
  ['the caller cancels', (id) => elif.post(`/calls/${id}/end`, { connected: false }), 'missed', 'cancel'],
  [
    'the two never heard each other',
    async (id) => {
      await mert.post(`/calls/${id}/accept`);
      await elif.post(`/calls/${id}/end`, { connected: false });
    },
    'failed',
    '',
  ],
])('a call costs nothing if %s', async (_situation, end, status, reason) => {
  await start();
  const id = await ring();
  await end(id);
  // Some beats may still arrive late.
  for (const player of [elif, mert]) await player.post(`/calls/${id}/beat`, { connected: true });
  expect(await mert.get(`/calls/${id}`)).toMatchObject({ call: { status, reason } });
  // A call that is over can't be accepted any more, and the error names its final status, for
  // example `call_declined`.
  expect(await mert.post(`/calls/${id}/accept`)).toMatchObject({ error: `call_${status}` });
  expect(elif.account.chips).toBe(1200);
  // Only the cancelled call leaves a notification. A callee who declined or accepted already knows
  // about the call.
  expect((await mert.get('/notifications')).notifications).toHaveLength(status === 'missed' ? 1 : 0);
});

test('if two phones answer a call, the first one gets it, and only that one can end it by declining', async () => {
  await start();
  const id = await ring();
  // Signs in to the same account again, as a second phone. The service must tell the two apart,
  // since the account alone doesn't show which one answered.
  const tablet = await server.member('mert');
  expect(await mert.post(`/calls/${id}/accept`)).toMatchObject({ status: 200 });
  expect(await tablet.post(`/calls/${id}/accept`)).toMatchObject({ status: 409, error: 'call_accepted' });
  // Has no effect on the call, because the other phone has already answered it.
  await tablet.post(`/calls/${id}/decline`);
  expect(await elif.get(`/calls/${id}`)).toMatchObject({ call: { status: 'accepted' } });
  // The phone that answered can still decline, because it may never have learned that the call was accepted.
  await mert.post(`/calls/${id}/decline`);
  expect(await elif.get(`/calls/${id}`)).toMatchObject({ call: { status: 'failed' } });
});

test('a caller whose app was killed can call again, and only the new call keeps ringing', async () => {
  await start();
  const lost = await ring();
  await elif.get(`/calls/${lost}`);
  // Comes from the same phone as the lost call, so it replaces that call, which becomes a missed
  // one. The tablet below is a different phone of the same account and is refused while the new
  // call rings.
  const id = await ring();
  expect(await mert.get('/calls/incoming')).toMatchObject({ call: { id } });
  expect(await mert.get(`/calls/${lost}`)).toMatchObject({ call: { status: 'missed' } });
  const tablet = await server.member('elif');
  expect(await tablet.post('/calls', { userId: mert.id, kind: 'voice' })).toMatchObject({ error: 'in_call' });
});

test("a call rings for its full time even if the caller's phone stops polling behind another app", async () => {
  await start();
  // The clock is replaced after `start`, which needs real time for its requests, but before
  // `PrivateCalls` is created, so that its timers follow the fake clock.
  jest.useFakeTimers();
  const calls = new PrivateCalls(server.service, new VoiceChannels());
  const call = calls.start(elif.account, mert.id, 'voice', 'telefon');
  jest.advanceTimersByTime(44_000);
  // Keeps the status as a string now, because `call` is a live object that changes when the
  // ringing ends after 44 + 1 = 45 seconds.
  const before = call.status;
  jest.advanceTimersByTime(1000);
  jest.useRealTimers();
  expect([before, call.status]).toEqual(['ringing', 'missed']);
});

test("after three unanswered calls, the caller can't ring the same player again for five minutes", async () => {
  await start();
  jest.useFakeTimers();
  const calls = new PrivateCalls(server.service, new VoiceChannels());
  const passMinutes = (count: number) => {
    jest.advanceTimersByTime(count * 60_000);
    // Keeps both players online while the clock jumps. An offline callee is refused with the same
    // `peer_unavailable` as a caller who has rung too often, so the results couldn't tell the two
    // apart.
    for (const { account } of [elif, mert]) account.seenAt = Date.now();
  };
  // Makes one complete call and returns "rang" or the error's message. Unless `isAnswered` is set,
  // the callee hangs up without accepting, which counts as unanswered.
  const call = (from = elif, to = mert, isAnswered = false) => {
    try {
      const { id } = calls.start(from.account, to.id, 'voice', 'telefon');
      if (isAnswered) calls.accept(to.account, id, 'telefon');
      calls.hangUp(to.account, id);
      return 'rang';
    } catch (error) {
      return (error as Error).message;
    }
  };
  const results = [call(), call(), call(), call()];
  passMinutes(4.9);
  results.push(call());
  // Brings the total to 4.9 + 0.2 = 5.1 minutes, just past the limit. Three more calls may then
  // ring before the fourth is refused.
  passMinutes(0.2);
  results.push(call(), call(), call(), call());
  // The callee calls back, and that call is answered.
  results.push(call(mert, elif, true), call());
  // Returns to the real clock before the check, so that a failed check can't leave the fake one
  // running for the cleanup and later tests.
  jest.useRealTimers();
  const refused = 'peer_unavailable';
  expect(results).toEqual(['rang', 'rang', 'rang', refused, refused, 'rang', 'rang', 'rang', refused, 'rang', 'rang']);
});

test('a call rings for an offline player who hides their presence, and they find a missed call', async () => {
  await start();
  mert.account.seenAt = 0;
  expect(await elif.post('/calls', { userId: mert.id, kind: 'voice' })).toMatchObject({ error: 'peer_unavailable' });
  // With the presence hidden, the call rings although the player is still offline. The refusal
  // above would otherwise give away what they hide.
  mert.account.hideOnline = true;
  await elif.post(`/calls/${await ring()}/end`, { connected: false });
  expect((await mert.get('/notifications')).notifications).toMatchObject([{ title: 'Cevapsız arama' }]);
});

test('an accepted call ends without a charge if the two never hear each other', async () => {
  // Shortens the time between expected beats before the service starts, so that the call gives up
  // soon enough for a test.
  jest.replaceProperty(CALL_CONFIG, 'beatSeconds', 0.2);
  await start();
  const id = await ring();
  await mert.post(`/calls/${id}/accept`);
  // Both phones keep reporting, but just one of them hears the other. That mustn't count as a
  // connection, so the call fails in the end and the caller keeps all 1200 chips.
  const isStillAccepted = async () => {
    await elif.post(`/calls/${id}/beat`, { connected: true });
    return (await mert.post(`/calls/${id}/beat`, { connected: false })).call.status === 'accepted';
  };
  expect(await isStillAccepted()).toBe(true);
  await until(async () => !(await isStillAccepted()));
  expect(await elif.get(`/calls/${id}`)).toMatchObject({ call: { status: 'failed', chips: 1200 } });
});

test('a minute is charged only if both hear each other when it begins, and a call that stays silent ends', async () => {
  jest.replaceProperty(CALL_CONFIG, 'beatSeconds', 0.6);
  // A minute of 300 ms is shorter than the silence that the call tolerates. Minutes can thus run
  // out during a silence while the call is still accepted.
  await start({ minuteMs: 300 });
  const id = await ring();
  await mert.post(`/calls/${id}/accept`);
  // Both phones keep sending beats. Only the voice fails.
  const talk = async (isHeard: boolean) => {
    await mert.post(`/calls/${id}/beat`, { connected: true });
    return (await elif.post(`/calls/${id}/beat`, { connected: isHeard })).call;
  };
  expect(await talk(true)).toMatchObject({ chips: 700 });
  await talk(false);
  // Lets two whole minutes pass in silence. Neither is charged, now or later: when the voice
  // returns, the balance drops from 700 to 200, by a single minute.
  await wait(600);
  expect(await talk(false)).toMatchObject({ status: 'accepted', chips: 700 });
  expect(await talk(true)).toMatchObject({ chips: 200 });
  // No further minute begins while the two can't hear each other, so the call ends as `lost` and
  // not for lack of chips.
  await until(async () => (await talk(false)).status !== 'accepted');
  expect(await talk(false)).toMatchObject({ status: 'ended', reason: 'lost', chips: 200 });
});

test("after a short interruption, the next minute is charged when the last one ends, not at a phone's next beat", async () => {
  await start();
  jest.useFakeTimers();
  const calls = new PrivateCalls(server.service, new VoiceChannels());
  const { id } = calls.start(elif.account, mert.id, 'voice', 'telefon');
  calls.accept(mert.account, id, 'telefon');
  const sendBeats = (isHeard: boolean) => {
    for (const { account } of [elif, mert]) calls.beat(account, id, isHeard);
  };
  const pass = (seconds: number) => jest.advanceTimersByTime(seconds * 1000);
  sendBeats(true);
  // Brings the clock to 30 seconds with regular beats. The voice then fails at 40 and is back at
  // 52, before the first minute is over.
  for (const seconds of [15, 15]) {
    pass(seconds);
    sendBeats(true);
  }
  pass(10);
  sendBeats(false);
  pass(12);
  sendBeats(true);
  const before = elif.account.chips;
  // Reaches 61 seconds without another beat. The charge from 700 to 200 must therefore come from
  // the service's own timer at the end of the minute.
  pass(9);
  calls.stop();
  jest.useRealTimers();
  expect([before, elif.account.chips]).toEqual([700, 200]);
});

// Each step removes the obstacle that the previous one ran into, so the next reason can show. The
// order of the steps matters: the players and the running call are carried along.
test('a refused call has a reason', async () => {
  await start();
  const call = (from: TestPlayer, to: TestPlayer) => from.post('/calls', { userId: to.id, kind: 'voice' });
  const guest = await server.guest();
  expect(await call(guest, mert)).toMatchObject({ error: 'guest_forbidden' });
  expect(await call(elif, guest)).toMatchObject({ error: 'calls_off' });
  await mert.post('/me/call-prefs', { accept: 'following' });
  expect(await call(elif, mert)).toMatchObject({ error: 'calls_following_only' });
  expect(await elif.get(`/users/${mert.id}/call-status`)).toMatchObject({
    accepts: false,
    reason: 'calls_following_only',
  });
  await mert.post(`/users/${elif.id}/follow`);
  // One chip less than a minute costs. With 500, the call below rings.
  elif.account.chips = 499;
  expect(await call(elif, mert)).toMatchObject({ error: 'chips' });
  elif.account.chips = 500;
  const id = await ring();
  expect(await call(mert, elif)).toMatchObject({ error: 'in_call' });
  expect(await guest.get(`/calls/${id}`)).toMatchObject({ status: 403, error: 'forbidden' });
  await mert.post('/me/delete', { confirm: true });
  expect(await call(elif, mert)).toMatchObject({ error: 'user_unavailable' });
});

test('two browsers in a call learn of each other, and nobody else gets in', async () => {
  await start();
  const id = await ring();
  const tickets = [(await mert.post(`/calls/${id}/accept`)).agora.token];
  tickets.push((await elif.post(`/calls/${id}/beat`, { connected: false })).agora.token, 'guessed');
  const received: TestResponse[][] = [[], [], []];
  const sockets: WebSocket[] = [];
  // Connects one phone after another and waits for its first message before the next one opens.
  // This fixes who is already in the channel: the callee hears the caller join, while the caller
  // is told of the callee on entering.
  for (const [index, token] of tickets.entries()) {
    const socket = new WebSocket(`${server.address.replace('http', 'ws')}/ws/voice`);
    socket.on('message', (data) => received[index].push(JSON.parse(data.toString())));
    await new Promise((opened) => socket.once('open', opened));
    socket.send(JSON.stringify({ type: 'enter', token }));
    // Sent without waiting for the answer to `enter`. The callee's state must be kept for whoever
    // joins later, and the guessed ticket must get nothing but the refusal.
    socket.send(JSON.stringify({ type: 'state', state: { speaking: true } }));
    await until(() => received[index].length > 0);
    sockets.push(socket);
  }
  await until(() => received[0].length > 2 && received[1].length > 1);
  expect(received).toMatchObject([
    [
      { type: 'entered', uid: 2 },
      { type: 'joined', uid: 1 },
      { type: 'state', uid: 1, state: { speaking: true } },
    ],
    [
      { type: 'entered', uid: 1 },
      { type: 'joined', uid: 2, state: { speaking: true } },
    ],
    [{ type: 'refused' }],
  ]);
  // Hanging up makes the service close both voice connections. The phones don't close them
  // themselves.
  await elif.post(`/calls/${id}/end`, { connected: true });
  await until(() => sockets.slice(0, 2).every(({ readyState }) => readyState === WebSocket.CLOSED));
});

test("a dropped connection doesn't hang up: the phone can return with the same ticket", async () => {
  await start();
  const id = await ring();
  const { agora } = await mert.post(`/calls/${id}/accept`);
  const hers = await server.talk((await elif.post(`/calls/${id}/beat`, { connected: false })).agora.token);
  const his = await server.talk(agora.token);
  await hers.hear('joined');
  // A dropped connection is reported with `hungUp: false`, so the other side can wait for a
  // return. A deliberate `close` gives `hungUp: true`.
  his.drop();
  expect(await hers.hear('left')).toMatchObject({ uid: 2, hungUp: false });
  const again = await server.talk(agora.token);
  expect(await hers.hear('joined')).toMatchObject({ uid: 2 });
  again.close();
  expect(await hers.hear('left')).toMatchObject({ uid: 2, hungUp: true });
});

test('the service regularly requests reports, because the timers of a hidden window may be suspended', async () => {
  await start();
  const id = await ring();
  const { agora } = await mert.post(`/calls/${id}/accept`);
  // Must be saved before the spy is installed, or `hurried` would call itself without end.
  const originalSetInterval = setInterval;
  // Speeds up only intervals of 2000 ms and leaves others alone. Two requests then take about 40
  // ms instead of four seconds. Hearing a second one shows that they repeat.
  const hurried = (work: () => void, ms?: number) => originalSetInterval(work, ms === 2000 ? 20 : ms);
  const clock = jest.spyOn(globalThis, 'setInterval').mockImplementation(hurried as typeof setInterval);
  const his = await server.talk(agora.token);
  await his.hear('report');
  await his.hear('report');
  clock.mockRestore();
});

test("only seated players can use a table's voice chat, and leaving the seat ends it", async () => {
  await start();
  const { table } = await elif.post('/tables', { stake: 0, rounds: 1, mode: 'TEK', name: 'Sohbet' });
  expect(await mert.post(`/tables/${table.id}/voice`)).toMatchObject({ error: 'not_seated' });
  await mert.post(`/tables/${table.id}/join`, { games: ['okey101'] });
  const first = await elif.post(`/tables/${table.id}/voice`);
  await mert.post(`/tables/${table.id}/voice`, { listen: true });
  expect(await mert.get(`/tables/${table.id}/voice/status`)).toMatchObject({ speakers: 1 });
  // Reused for all the beats below. It keeps naming the first session until the new id is put in,
  // which is how the replaced session gets tested.
  const beat = { session: first.session.id, mic: false };
  const hers = await server.talk(first.agora.token);
  // Makes sure that the voice connection is in place before the status is read from her other
  // window.
  await hers.hear('entered');
  // Elif's other window doesn't count her own voice, and mustn't take over her voice chat by listening automatically.
  expect(await elif.get(`/tables/${table.id}/voice/status`)).toMatchObject({ autoListen: false, speakers: 0 });
  // Elif's app is killed. When it starts again, it can listen automatically.
  hers.drop();
  await until(async () => (await elif.get(`/tables/${table.id}/voice/status`)).autoListen);
  const next = await elif.post(`/tables/${table.id}/voice`);
  expect((await elif.post(`/tables/${table.id}/voice/beat`, beat)).session).toMatchObject({
    active: false,
    reason: 'elsewhere',
  });
  beat.session = next.session.id;
  const answer = await elif.post(`/tables/${table.id}/voice/beat`, beat);
  // The listener appears among the peers too, although the status counted just one speaker.
  expect([answer.session.active, Object.keys(answer.peers).sort()]).toEqual([true, [elif.id, mert.id].sort()]);
  // Giving up the seat is enough to end the voice session: the next beat finds it inactive, with
  // `left` as the reason instead of `elsewhere`.
  await elif.post(`/tables/${table.id}/leave`, { abandon: false });
  expect((await elif.post(`/tables/${table.id}/voice/beat`, beat)).session).toMatchObject({
    active: false,
    reason: 'left',
  });
  expect(await elif.get(`/tables/${table.id}/voice/status`)).toMatchObject({ autoListen: false, speakers: 0 });
});
