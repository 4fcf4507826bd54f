import { getCurrentAlert, registerAlertHost } from '../core/alert';
import { parseCallConfig, useCallConfig } from '../core/callConfig';
import { fakeSignIn } from '../core/service/fakePlayer';
import { markSessionReady } from '../core/service/session';
import { useAppStore } from '../core/store';
import { callActions } from './callActions';
import './CallHost';
import { useCallStore } from './callStore';
import {
  fakePhoneState,
  fakeVoiceEngines,
  findHeldRequest,
  flushMicrotasks,
  type HeldRequest,
  holdRequests,
  isFakeMicOpen,
  resetFakeVoice,
  simulateAppState,
} from './fakeVoice';
import { leaveTableVoice, useTableVoice } from './tableSession';
import { joinTableVoice } from './tableVoice';
import { holdTableVoice } from './tableVoiceHolds';
import type { CallRecord } from './voiceApi';

jest.mock('../platform/voiceEngine', () => require('./fakeVoice').fakeVoiceEngineModule);
jest.mock('../platform/permissions', () => require('./fakeVoice').fakePermissionsModule);
jest.mock('../platform/appState', () => require('./fakeVoice').fakeAppStateModule);
jest.mock('../platform/nativeCall', () => require('./fakeVoice').fakeNativeCallModule);

const APP_ID = '0'.repeat(32);
const MERT = { id: 'mert', name: 'Mert', avatarUrl: '' };
const ZEYNEP = { id: 'zeynep', name: 'Zeynep', avatarUrl: '' };

let requests: HeldRequest[];
let lastId = 0;
const cleanups: (() => void)[] = [];

beforeAll(() => void registerAlertHost());

beforeEach(() => {
  jest.useFakeTimers();
  resetFakeVoice();
  markSessionReady();
  fakeSignIn({ id: 'ben' });
  useCallConfig.setState(parseCallConfig({ ready: true, appId: APP_ID, table: { ready: true, speakers: 'all' } }));
  requests = holdRequests();
});

afterEach(async () => {
  void callActions.hangup();
  void leaveTableVoice();
  for (const release of cleanups.splice(0)) release();
  await pass(70_000);
});

async function pass(ms: number) {
  jest.advanceTimersByTime(ms);
  await flushMicrotasks();
}

const sent = (call: string) => findHeldRequest(requests, call);
const phase = () => useCallStore.getState().phase;
const newId = () => `arama-${++lastId}`;
const ticket = (channel: string) => ({ appId: APP_ID, token: 't', channel, uid: 1, peerUid: 2 });

function record(id: string, status: CallRecord['status'], role: CallRecord['role'] = 'caller'): CallRecord {
  return { id, role, status, kind: 'voice', peer: MERT, serverTime: Date.now() / 1000, ringLeft: 30, beatSeconds: 5 };
}

/** Calls a player, whose phone then rings. */
async function ringAt(peer = MERT) {
  const id = newId();
  void callActions.dial(peer, 'voice');
  await flushMicrotasks();
  await sent('POST /v1/calls').answer({ call: record(id, 'ringing') });
  return id;
}

async function ringHere() {
  const id = newId();
  void callActions.checkIncoming();
  await sent('GET /v1/calls/incoming').answer({ call: record(id, 'ringing', 'callee') });
  expect(fakePhoneState.ringing).toBe(true);
  return id;
}

/** Connects a call: the service has admitted the player to the channel, and Mert has joined it. */
async function talk() {
  const id = await ringAt();
  await pass(1500);
  await sent(`GET /v1/calls/${id}`).answer({ call: record(id, 'accepted') });
  await sent(`POST /v1/calls/${id}/beat`).answer({ call: record(id, 'accepted'), agora: ticket(id) });
  for (const { events } of fakeVoiceEngines) events?.onJoined?.(2);
  expect([phase(), isFakeMicOpen()]).toEqual(['active', true]);
  return id;
}

describe('a call', () => {
  test("doesn't rejoin its channel when a heartbeat is answered after hanging up", async () => {
    const id = await talk();
    const beat = sent(`POST /v1/calls/${id}/beat`);
    void callActions.hangup();
    await pass(0);
    await beat.answer({ call: record(id, 'accepted'), agora: ticket(id) });
    expect([phase(), fakeVoiceEngines.size]).toEqual(['idle', 0]);
  });

  test('tells the service at once that the other player has dropped out, even with a heartbeat in flight', async () => {
    const id = await talk();
    const beat = `POST /v1/calls/${id}/beat`;
    for (const { events } of fakeVoiceEngines) events?.onLeft?.(2, false);
    await sent(beat).answer({ call: record(id, 'accepted') });
    expect(sent(beat).body).toEqual({ connected: false });
    await sent(beat).answer({ call: record(id, 'accepted') });
    expect(requests).toEqual([]);
  });

  test("doesn't undo a purchase of chips when an older balance arrives late", async () => {
    const id = await talk();
    const chips = () => useAppStore.getState().user.chips;
    await pass(5000);
    const beat = sent(`POST /v1/calls/${id}/beat`);
    useAppStore.getState().applyPurchaseBalance(60_000);
    await beat.answer({ call: { ...record(id, 'accepted'), chips: 9900 } });
    expect(chips()).toBe(60_000);
    // The purchase and the price of the call have both changed the balance, and only the service knows the result.
    await sent('GET /v1/me').answer({ user: { id: 'ben', chips: 59_900 } });
    expect(chips()).toBe(59_900);
  });

  test('ends when the player blocks the other one, but not when they block someone else', async () => {
    const id = await talk();
    useAppStore.getState().blockUser(ZEYNEP.id);
    expect(phase()).toBe('active');
    useAppStore.getState().blockUser(MERT.id);
    await pass(0);
    expect([phase(), fakeVoiceEngines.size]).toEqual(['idle', 0]);
    sent(`POST /v1/calls/${id}/end`);
  });

  test("doesn't ring after a sign-out, which also stops the polling", async () => {
    void callActions.checkIncoming();
    useAppStore.getState().logout();
    await sent('GET /v1/calls/incoming').answer({ call: record(newId(), 'ringing', 'callee') });
    expect([phase(), fakePhoneState.ringing]).toEqual(['idle', false]);
    void callActions.checkIncoming();
    expect(requests.filter(({ call }) => call === 'GET /v1/calls/incoming')).toEqual([]);
  });

  test("doesn't ring again after the player has declined it", async () => {
    const id = await ringHere();
    await pass(2000);
    const poll = sent(`GET /v1/calls/${id}`);
    void callActions.decline();
    await poll.answer({ call: record(id, 'ringing', 'callee') });
    expect([phase(), fakePhoneState.ringing]).toEqual(['idle', false]);
  });

  test('stops ringing, with the microphone closed, when the player answers on another phone', async () => {
    const id = await ringHere();
    await pass(2000);
    await sent(`GET /v1/calls/${id}`).answer({ call: record(id, 'accepted', 'callee') });
    await pass(4000);
    expect([phase(), fakePhoneState.ringing, fakeVoiceEngines.size]).toEqual(['idle', false, 0]);
  });

  test('closes silently if the player has already answered it on another phone', async () => {
    const id = await ringHere();
    // The notification that the ringing is over arrives while the phone is still asking for the microphone.
    let allow = (_answer: 'granted') => {};
    fakePhoneState.permission = new Promise((resolve) => {
      allow = resolve;
    });
    void callActions.accept();
    void callActions.pushEnded(id);
    await sent(`GET /v1/calls/${id}`).answer({ call: record(id, 'accepted', 'callee') });
    allow('granted');
    await flushMicrotasks();
    await sent(`POST /v1/calls/${id}/accept`).answer({ error: 'call_accepted' }, 409);
    expect([phase(), fakeVoiceEngines.size]).toEqual(['idle', 0]);
    expect(requests.filter(({ call }) => call === `POST /v1/calls/${id}/end`)).toEqual([]);
  });

  test('continues on another phone of the player if this one may not use its microphone', async () => {
    const id = await ringHere();
    fakePhoneState.permission = Promise.resolve('denied');
    void callActions.accept();
    await flushMicrotasks();
    // The service ignores a decline if another phone of the player has answered, but a request to end the call would
    // end it there.
    expect(requests.filter(({ call }) => call.startsWith('POST')).map(({ call }) => call)).toEqual([
      `POST /v1/calls/${id}/decline`,
    ]);
    expect([phase(), fakePhoneState.ringing]).toEqual(['ended', false]);
  });

  test('connects without further taps if both players call each other at the same moment', async () => {
    void callActions.dial(MERT, 'voice');
    await flushMicrotasks();
    await sent('POST /v1/calls').answer({ error: 'in_call' }, 409);
    const id = newId();
    await sent('GET /v1/calls/incoming').answer({ call: record(id, 'ringing', 'callee') });
    await sent(`POST /v1/calls/${id}/accept`).answer({ call: record(id, 'accepted', 'callee'), agora: ticket(id) });
    expect([phase(), isFakeMicOpen(), getCurrentAlert()]).toEqual(['connecting', true, undefined]);
  });

  test.each<[string, object, string]>([
    ["a call from someone else, which isn't answered automatically", { peer: ZEYNEP }, 'voice'],
    ['a video call from the same friend', { kind: 'video' }, 'video'],
  ])('gives way to %s', async (_caller, changes, kind) => {
    void callActions.dial(MERT, 'voice');
    await flushMicrotasks();
    await sent('POST /v1/calls').answer({ error: 'in_call' }, 409);
    await sent('GET /v1/calls/incoming').answer({ call: { ...record(newId(), 'ringing', 'callee'), ...changes } });
    expect(useCallStore.getState()).toMatchObject({ phase: 'incoming', kind });
    expect(getCurrentAlert()).toBeUndefined();
  });

  test("doesn't return to ringing when late responses arrive after it was answered", async () => {
    const id = await ringHere();
    void callActions.pushEnded(id);
    await pass(2000);
    const polls = requests.filter((request) => request.call === `GET /v1/calls/${id}`);
    void callActions.accept();
    await flushMicrotasks();
    await sent(`POST /v1/calls/${id}/accept`).answer({ call: record(id, 'accepted', 'callee'), agora: ticket(id) });
    expect(polls).toHaveLength(2);
    for (const poll of polls) await poll.answer({ call: record(id, 'ringing', 'callee') });
    expect([phase(), fakePhoneState.ringing]).toEqual(['connecting', false]);
  });

  test.each<[string, object, number, string[]]>([
    ['reports it as ringing', { call: record('yanlis', 'ringing') }, 200, ['POST /v1/calls/yanlis/end']],
    ['refuses it late', { error: 'busy' }, 409, []],
  ])("stays cancelled and doesn't affect the next call if the service %s", async (_situation, answer, code, ended) => {
    void callActions.dial(MERT, 'voice');
    await flushMicrotasks();
    void callActions.hangup();
    void callActions.dial(ZEYNEP, 'voice');
    await flushMicrotasks();
    const [first, second] = requests;
    await first.answer(answer, code);
    expect(requests.map(({ call }) => call)).toEqual(['POST /v1/calls', ...ended]);
    const id = newId();
    await second.answer({ call: record(id, 'ringing') });
    expect(useCallStore.getState()).toMatchObject({ phase: 'outgoing', peer: ZEYNEP, call: { id } });
  });

  test('sends its first heartbeat even if one of the previous call is still in flight', async () => {
    await talk();
    void callActions.hangup();
    const id = await ringAt(ZEYNEP);
    await pass(1500);
    await sent(`GET /v1/calls/${id}`).answer({ call: record(id, 'accepted') });
    await sent(`POST /v1/calls/${id}/beat`).answer({ call: record(id, 'accepted'), agora: ticket(id) });
    expect([...fakeVoiceEngines].map(({ channel }) => channel)).toEqual([id]);
  });

  test('requests its channel until it gets one', async () => {
    const id = await ringAt();
    await pass(1500);
    await sent(`GET /v1/calls/${id}`).answer({ call: record(id, 'accepted') });
    await sent(`POST /v1/calls/${id}/beat`).lose();
    await pass(1500);
    await sent(`POST /v1/calls/${id}/beat`).answer({ call: record(id, 'accepted') });
    await pass(1500);
    await sent(`POST /v1/calls/${id}/beat`).answer({ call: record(id, 'accepted'), agora: ticket(id) });
    expect(isFakeMicOpen()).toBe(true);
  });

  test('connects in a hidden browser window too, where responses still arrive', async () => {
    const id = await ringAt();
    fakePhoneState.inFront = false;
    await pass(1500);
    await sent(`GET /v1/calls/${id}`).answer({ call: record(id, 'accepted') });
    await sent(`POST /v1/calls/${id}/beat`).answer({ call: record(id, 'accepted'), agora: ticket(id) });
    expect([isFakeMicOpen(), requests]).toEqual([true, []]);
  });

  test("is ended if the player declines while answering, so that the caller isn't connected to nobody", async () => {
    const id = await ringHere();
    void callActions.accept();
    await flushMicrotasks();
    const accept = sent(`POST /v1/calls/${id}/accept`);
    void callActions.decline();
    await accept.answer({ call: record(id, 'accepted', 'callee'), agora: ticket(id) });
    expect(sent(`POST /v1/calls/${id}/end`).body).toEqual({ connected: false });
    expect(fakeVoiceEngines.size).toBe(0);
  });

  test('closes silently when answered from a notification after another phone has taken it', async () => {
    const id = newId();
    void callActions.answerFromPush(id, { name: 'Mert' });
    await flushMicrotasks();
    await sent(`GET /v1/calls/${id}`).answer({ call: record(id, 'accepted', 'callee') });
    expect(phase()).toBe('idle');
  });

  test('is declined again if the player declines while answering and the connection drops', async () => {
    const id = await ringHere();
    void callActions.accept();
    await flushMicrotasks();
    const accept = sent(`POST /v1/calls/${id}/accept`);
    void callActions.decline();
    await accept.lose();
    expect(requests.map(({ call }) => call)).toEqual(Array(2).fill(`POST /v1/calls/${id}/decline`));
  });

  test('is declined, with retries, if answering it gets no response', async () => {
    const id = await ringHere();
    void callActions.accept();
    await flushMicrotasks();
    await sent(`POST /v1/calls/${id}/accept`).lose();
    await sent(`POST /v1/calls/${id}/decline`).lose();
    await pass(1500);
    sent(`POST /v1/calls/${id}/decline`);
    expect(requests).toHaveLength(1);
    expect(phase()).toBe('ended');
  });

  test("ends here too, and is declined, if the service doesn't confirm the answer", async () => {
    const id = await ringHere();
    void callActions.accept();
    await flushMicrotasks();
    await sent(`POST /v1/calls/${id}/accept`).answer({});
    expect(useCallStore.getState()).toMatchObject({ phase: 'ended', endText: 'Arama açılamadı' });
    sent(`POST /v1/calls/${id}/decline`);
  });

  test('stops ringing when the network is gone', async () => {
    await ringHere();
    for (let second = 0; second < 40; second += 1) await pass(1000);
    expect([fakePhoneState.ringing, phase()]).toEqual([false, 'idle']);
  });

  test('keeps ringing if it arrived while the phone asked for the microphone for an outgoing call', async () => {
    let allow = (_answer: 'granted') => {};
    fakePhoneState.permission = new Promise((resolve) => {
      allow = resolve;
    });
    const dialled = callActions.dial(ZEYNEP, 'voice');
    const id = await ringHere();
    allow('granted');
    expect(await dialled).toBe(false);
    expect(useCallStore.getState()).toMatchObject({ phase: 'incoming', call: { id } });
  });

  test('ends at the service when the player signs out, even if it had no id yet', async () => {
    const id = await talk();
    useAppStore.getState().logout();
    await flushMicrotasks();
    expect(sent(`POST /v1/calls/${id}/end`).token).toBe('Bearer anahtar');

    fakeSignIn({ id: 'ben' });
    void callActions.dial(MERT, 'voice');
    await flushMicrotasks();
    const start = sent('POST /v1/calls');
    useAppStore.getState().logout();
    await start.answer({ call: record('gec', 'ringing') });
    expect(sent('POST /v1/calls/gec/end').token).toBe('Bearer anahtar');
  });
});

describe('in the background, where timers and responses are paused,', () => {
  const sendEvent = (event: 'onReport' | 'onJoined' | 'onLeft', ...args: [number?, boolean?]) => {
    for (const { events } of fakeVoiceEngines)
      (events?.[event] as ((...all: unknown[]) => void) | undefined)?.(...args);
  };

  test('a call survives for ten minutes, and only the last of the delayed responses counts', async () => {
    const id = await talk();
    const beat = `POST /v1/calls/${id}/beat`;
    await sent(beat).answer({ call: record(id, 'accepted') });
    simulateAppState('back');
    const sentAt: number[] = [];
    for (let second = 0; second < 600; second += 2) {
      await pass(2000);
      sendEvent('onReport');
      const request = requests.find(({ call }) => call === beat);
      if (request) sentAt.push(second);
      // The phone also loses its connection for a while.
      if (second > 200 && second < 300) await request?.lose();
      else await request?.answer({ call: { ...record(id, 'accepted'), chips: 9000 - second } });
    }
    const pauses = sentAt.map((second, index) => second - (sentAt[index - 1] ?? 0));
    expect(Math.max(...pauses)).toBeLessThan(10);
    simulateAppState('front');
    await flushMicrotasks();
    expect([phase(), isFakeMicOpen()]).toEqual(['active', true]);
    expect(useAppStore.getState().user.chips).toBe(9000 - sentAt.at(-1)!);
    expect(requests.filter(({ call }) => call === 'GET /v1/me')).toEqual([]);
  });

  test('calls make no sound, but one that still rings is audible again when the player returns', async () => {
    const tones = () => [fakePhoneState.ringing, fakePhoneState.ringback];
    await ringHere();
    simulateAppState('back');
    expect(tones()).toEqual([false, false]);
    simulateAppState('front');
    expect(tones()).toEqual([true, false]);
    void callActions.decline();
    await ringAt();
    expect(tones()).toEqual([false, true]);
    simulateAppState('back');
    expect(tones()).toEqual([false, false]);
  });

  test('the service learns at once that the other player has dropped out, even before it has answered the last heartbeat', async () => {
    const id = await talk();
    simulateAppState('back');
    sendEvent('onLeft', 2, false);
    expect(requests.filter(({ call }) => call === `POST /v1/calls/${id}/beat`).map(({ body }) => body)).toEqual([
      { connected: true },
      { connected: false },
    ]);
  });

  test('the microphone closes when the other player hangs up, and the returning player can read why', async () => {
    await talk();
    simulateAppState('back');
    sendEvent('onLeft', 2, true);
    await flushMicrotasks();
    expect([fakeVoiceEngines.size, fakePhoneState.notice]).toEqual([0, false]);
    await pass(600_000);
    simulateAppState('front');
    await pass(2000);
    expect(useCallStore.getState()).toMatchObject({ phase: 'ended', endText: 'Arama sona erdi' });
    await pass(1000);
    expect(phase()).toBe('idle');
  });

  test('an outgoing call that is answered in the meantime connects when the player returns', async () => {
    const id = await ringAt();
    simulateAppState('back');
    await pass(60_000);
    simulateAppState('front');
    await flushMicrotasks();
    await sent(`GET /v1/calls/${id}`).answer({ call: record(id, 'accepted') });
    await sent(`POST /v1/calls/${id}/beat`).answer({ call: record(id, 'accepted'), agora: ticket(id) });
    expect(isFakeMicOpen()).toBe(true);
  });
});

describe('the voice chat of a table', () => {
  const JOIN = 'POST /v1/tables/masa/voice';
  const session = (id: number, listen = false) => ({
    session: { id, canSpeak: !listen, mayTalk: true, listen, beatSeconds: 5 },
    agora: ticket('masa'),
    peers: { ben: 1, mert: 2 },
  });
  const status = () => useTableVoice.getState().status;

  async function join() {
    cleanups.push(holdTableVoice('masa'));
    void joinTableVoice('masa');
    await flushMicrotasks();
    return sent(JOIN);
  }

  test('opens the microphone only for the second response if the player leaves and rejoins', async () => {
    const first = await join();
    void leaveTableVoice();
    await join();
    const second = requests.filter((request) => request.call === JOIN)[1];
    await first.answer(session(1));
    expect([status(), fakeVoiceEngines.size]).toEqual(['joining', 0]);
    expect(sent('POST /v1/tables/masa/voice/leave').body).toEqual({ session: 1 });
    await second.answer(session(2));
    expect([status(), isFakeMicOpen()]).toEqual(['on', true]);
    void leaveTableVoice();
    expect(fakeVoiceEngines.size).toBe(0);
  });

  test.each<[string, () => unknown]>([
    ['switches to another app', () => simulateAppState('back')],
    ['calls someone', () => callActions.dial(MERT, 'voice')],
    ['gets a call', ringHere],
    ['signs out', () => useAppStore.getState().logout()],
  ])('stays closed if the player %s before the service responds', async (_situation, action) => {
    const joining = await join();
    void action();
    for (let turn = 0; turn < 3; turn += 1) await flushMicrotasks();
    await joining.answer(session(7));
    simulateAppState('front');
    await flushMicrotasks();
    expect([status(), isFakeMicOpen()]).toEqual(['off', false]);
    expect(sent('POST /v1/tables/masa/voice/leave')).toMatchObject({ body: { session: 7 }, token: 'Bearer anahtar' });
  });

  test('gives way to a call, which then has sound', async () => {
    await (await join()).answer(session(1));
    const id = await talk();
    expect(status()).toBe('off');
    expect([...fakeVoiceEngines].map(({ use, channel }) => [use, channel])).toEqual([['call', id]]);
  });
});
