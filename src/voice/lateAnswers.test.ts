import { currentAlert, mountAlertHost } from '../core/alert';
import { parseCallConfig, useCallConfig } from '../core/callConfig';
import { signedIn } from '../core/service/fakePlayer';
import { markSessionReady } from '../core/service/session';
import { useAppStore } from '../core/store';
import { callActions } from './callActions';
import './CallHost';
import { useCallStore } from './callStore';
import {
  bringApp,
  engines,
  freshPhone,
  type HeldRequest,
  holdRequests,
  microphoneOpen,
  phone,
  settle,
  waiting,
} from './fakeVoice';
import { leaveTableVoice, useTableVoice } from './tableSession';
import { joinTableVoice } from './tableVoice';
import { holdTableVoice } from './tableVoiceHolds';
import type { CallRecord } from './voiceApi';

jest.mock('../platform/voiceEngine', () => require('./fakeVoice').voiceEngineModule);
jest.mock('../platform/permissions', () => require('./fakeVoice').permissionsModule);
jest.mock('../platform/appState', () => require('./fakeVoice').appStateModule);
jest.mock('../platform/callService', () => require('./fakeVoice').callServiceModule);

const APP_ID = '0'.repeat(32);
const MERT = { id: 'mert', name: 'Mert', avatarUrl: '' };
const ZEYNEP = { id: 'zeynep', name: 'Zeynep', avatarUrl: '' };

let held: HeldRequest[];
let lastId = 0;
const close: (() => void)[] = [];

beforeAll(() => void mountAlertHost());

beforeEach(() => {
  jest.useFakeTimers();
  freshPhone();
  markSessionReady();
  signedIn({ id: 'ben' });
  useCallConfig.setState(parseCallConfig({ ready: true, appId: APP_ID, table: { ready: true, speakers: 'all' } }));
  held = holdRequests();
});

afterEach(async () => {
  void callActions.hangup();
  void leaveTableVoice();
  for (const release of close.splice(0)) release();
  await pass(70_000);
});

async function pass(ms: number) {
  jest.advanceTimersByTime(ms);
  await settle();
}

const sent = (call: string) => waiting(held, call);
const phase = () => useCallStore.getState().phase;
const newId = () => `arama-${++lastId}`;
const ticket = (channel: string) => ({ appId: APP_ID, token: 't', channel, uid: 1, peerUid: 2 });

function record(id: string, status: CallRecord['status'], role: CallRecord['role'] = 'caller'): CallRecord {
  return { id, role, status, kind: 'voice', peer: MERT, serverTime: Date.now() / 1000, ringLeft: 30, beatSeconds: 5 };
}

/** The player has called Mert, and it rings there. */
async function ringAt(peer = MERT) {
  const id = newId();
  void callActions.dial(peer, 'voice');
  await settle();
  await sent('POST /v1/calls').answer({ call: record(id, 'ringing') });
  return id;
}

async function ringHere() {
  const id = newId();
  void callActions.checkIncoming();
  await sent('GET /v1/calls/incoming').answer({ call: record(id, 'ringing', 'callee') });
  expect(phone.ringing).toBe(true);
  return id;
}

/** Both talk: the service has let the player into the channel, and Mert is there. */
async function talk() {
  const id = await ringAt();
  await pass(1500);
  await sent(`GET /v1/calls/${id}`).answer({ call: record(id, 'accepted') });
  await sent(`POST /v1/calls/${id}/beat`).answer({ call: record(id, 'accepted'), agora: ticket(id) });
  for (const { events } of engines) events?.onJoined?.(2);
  expect([phase(), microphoneOpen()]).toEqual(['active', true]);
  return id;
}

describe('a call', () => {
  test('that was hung up is not joined again by a beat under way', async () => {
    const id = await talk();
    const beat = sent(`POST /v1/calls/${id}/beat`);
    void callActions.hangup();
    await pass(0);
    await beat.answer({ call: record(id, 'accepted'), agora: ticket(id) });
    expect([phase(), engines.size]).toEqual(['idle', 0]);
  });

  test('tells the service at once when the other voice is gone, also while it answers', async () => {
    const id = await talk();
    const beat = `POST /v1/calls/${id}/beat`;
    for (const { events } of engines) events?.onLeft?.(2, false);
    await sent(beat).answer({ call: record(id, 'accepted') });
    expect(sent(beat).body).toEqual({ connected: false });
    await sent(beat).answer({ call: record(id, 'accepted') });
    expect(held).toEqual([]);
  });

  test('and its late bill leave chips alone that were bought meanwhile', async () => {
    const id = await talk();
    const chips = () => useAppStore.getState().user.chips;
    await pass(5000);
    const beat = sent(`POST /v1/calls/${id}/beat`);
    useAppStore.getState().applyPurchaseBalance(60_000);
    await beat.answer({ call: { ...record(id, 'accepted'), chips: 9900 } });
    expect(chips()).toBe(60_000);
    // Only the service knows what both come to.
    await sent('GET /v1/me').answer({ user: { id: 'ben', chips: 59_900 } });
    expect(chips()).toBe(59_900);
  });

  test('ends when the player blocks the other one, and goes on when it is somebody else', async () => {
    const id = await talk();
    useAppStore.getState().blockUser(ZEYNEP.id);
    expect(phase()).toBe('active');
    useAppStore.getState().blockUser(MERT.id);
    await pass(0);
    expect([phase(), engines.size]).toEqual(['idle', 0]);
    sent(`POST /v1/calls/${id}/end`);
  });

  test('to a player who has signed out rings for nobody, and nobody asks for one', async () => {
    void callActions.checkIncoming();
    useAppStore.getState().logout();
    await sent('GET /v1/calls/incoming').answer({ call: record(newId(), 'ringing', 'callee') });
    expect([phase(), phone.ringing]).toEqual(['idle', false]);
    void callActions.checkIncoming();
    expect(held.filter(({ call }) => call === 'GET /v1/calls/incoming')).toEqual([]);
  });

  test('that was declined does not ring again', async () => {
    const id = await ringHere();
    await pass(2000);
    const poll = sent(`GET /v1/calls/${id}`);
    void callActions.decline();
    await poll.answer({ call: record(id, 'ringing', 'callee') });
    expect([phase(), phone.ringing]).toEqual(['idle', false]);
  });

  test('that the player answers on another phone falls silent here, with the microphone closed', async () => {
    const id = await ringHere();
    await pass(2000);
    await sent(`GET /v1/calls/${id}`).answer({ call: record(id, 'accepted', 'callee') });
    await pass(4000);
    expect([phase(), phone.ringing, engines.size]).toEqual(['idle', false, 0]);
  });

  test('that the player answers on two phones is left to the first one, without a word here', async () => {
    const id = await ringHere();
    // The phone still asks for the microphone when the notice comes that the ringing is over.
    let allow = (_answer: 'granted') => {};
    phone.permission = new Promise((resolve) => {
      allow = resolve;
    });
    void callActions.accept();
    void callActions.pushEnded(id);
    await sent(`GET /v1/calls/${id}`).answer({ call: record(id, 'accepted', 'callee') });
    allow('granted');
    await settle();
    await sent(`POST /v1/calls/${id}/accept`).answer({ error: 'call_accepted' }, 409);
    expect([phase(), engines.size]).toEqual(['idle', 0]);
    expect(held.filter(({ call }) => call === `POST /v1/calls/${id}/end`)).toEqual([]);
  });

  test('that the player answers on another phone goes on there when this one may not use its microphone', async () => {
    const id = await ringHere();
    phone.permission = Promise.resolve('denied');
    void callActions.accept();
    await settle();
    // The service takes a "no" for too late once somebody has answered; anything else would end the talk.
    expect(held.filter(({ call }) => call.startsWith('POST')).map(({ call }) => call)).toEqual([
      `POST /v1/calls/${id}/decline`,
    ]);
    expect([phase(), phone.ringing]).toEqual(['ended', false]);
  });

  test('to somebody who calls at the same moment is answered instead', async () => {
    void callActions.dial(MERT, 'voice');
    await settle();
    await sent('POST /v1/calls').answer({ error: 'in_call' }, 409);
    const id = newId();
    await sent('GET /v1/calls/incoming').answer({ call: record(id, 'ringing', 'callee') });
    await sent(`POST /v1/calls/${id}/accept`).answer({ call: record(id, 'accepted', 'callee'), agora: ticket(id) });
    expect([phase(), microphoneOpen(), currentAlert()]).toEqual(['connecting', true, undefined]);
  });

  test.each<[string, object, string]>([
    ['somebody else, who is not answered by itself', { peer: ZEYNEP }, 'voice'],
    ['a friend who wants to be seen', { kind: 'video' }, 'video'],
  ])('gives way to the call of %s', async (_caller, about, kind) => {
    void callActions.dial(MERT, 'voice');
    await settle();
    await sent('POST /v1/calls').answer({ error: 'in_call' }, 409);
    await sent('GET /v1/calls/incoming').answer({ call: { ...record(newId(), 'ringing', 'callee'), ...about } });
    expect(useCallStore.getState()).toMatchObject({ phase: 'incoming', kind });
    expect(currentAlert()).toBeUndefined();
  });

  test('that has begun is not taken back to its ring', async () => {
    const id = await ringHere();
    void callActions.pushEnded(id);
    await pass(2000);
    const polls = held.filter((request) => request.call === `GET /v1/calls/${id}`);
    void callActions.accept();
    await settle();
    await sent(`POST /v1/calls/${id}/accept`).answer({ call: record(id, 'accepted', 'callee'), agora: ticket(id) });
    expect(polls).toHaveLength(2);
    for (const poll of polls) await poll.answer({ call: record(id, 'ringing', 'callee') });
    expect([phase(), phone.ringing]).toEqual(['connecting', false]);
  });

  test.each<[string, object, number, string[]]>([
    ['rings there after all', { call: record('yanlis', 'ringing') }, 200, ['POST /v1/calls/yanlis/end']],
    ['fails late', { error: 'busy' }, 409, []],
  ])('to somebody who was given up for another one: it %s', async (_situation, answer, code, ended) => {
    void callActions.dial(MERT, 'voice');
    await settle();
    void callActions.hangup();
    void callActions.dial(ZEYNEP, 'voice');
    await settle();
    const [first, second] = held;
    await first.answer(answer, code);
    expect(held.map(({ call }) => call)).toEqual(['POST /v1/calls', ...ended]);
    const id = newId();
    await second.answer({ call: record(id, 'ringing') });
    expect(useCallStore.getState()).toMatchObject({ phase: 'outgoing', peer: ZEYNEP, call: { id } });
  });

  test('gets its own first beat while one of the last call is still under way', async () => {
    await talk();
    void callActions.hangup();
    const id = await ringAt(ZEYNEP);
    await pass(1500);
    await sent(`GET /v1/calls/${id}`).answer({ call: record(id, 'accepted') });
    await sent(`POST /v1/calls/${id}/beat`).answer({ call: record(id, 'accepted'), agora: ticket(id) });
    expect([...engines].map(({ channel }) => channel)).toEqual([id]);
  });

  test('asks for its channel until it gets one', async () => {
    const id = await ringAt();
    await pass(1500);
    await sent(`GET /v1/calls/${id}`).answer({ call: record(id, 'accepted') });
    await sent(`POST /v1/calls/${id}/beat`).lose();
    await pass(1500);
    await sent(`POST /v1/calls/${id}/beat`).answer({ call: record(id, 'accepted') });
    await pass(1500);
    await sent(`POST /v1/calls/${id}/beat`).answer({ call: record(id, 'accepted'), agora: ticket(id) });
    expect(microphoneOpen()).toBe(true);
  });

  test('connects in a hidden window of a browser too, where answers do arrive', async () => {
    const id = await ringAt();
    phone.inFront = false;
    await pass(1500);
    await sent(`GET /v1/calls/${id}`).answer({ call: record(id, 'accepted') });
    await sent(`POST /v1/calls/${id}/beat`).answer({ call: record(id, 'accepted'), agora: ticket(id) });
    expect([microphoneOpen(), held]).toEqual([true, []]);
  });

  test('answered too late is ended, since the caller would pay for nobody', async () => {
    const id = await ringHere();
    void callActions.accept();
    await settle();
    const accept = sent(`POST /v1/calls/${id}/accept`);
    void callActions.decline();
    await accept.answer({ call: record(id, 'accepted', 'callee'), agora: ticket(id) });
    expect(sent(`POST /v1/calls/${id}/end`).body).toEqual({ connected: false });
    expect(engines.size).toBe(0);
  });

  test('answered from a notice after another phone took it closes without a word', async () => {
    const id = newId();
    void callActions.answerFromPush(id, { name: 'Mert' });
    await settle();
    await sent(`GET /v1/calls/${id}`).answer({ call: record(id, 'accepted', 'callee') });
    expect(phase()).toBe('idle');
  });

  test('declined while its answering gets lost is ended too', async () => {
    const id = await ringHere();
    void callActions.accept();
    await settle();
    const accept = sent(`POST /v1/calls/${id}/accept`);
    void callActions.decline();
    await accept.lose();
    expect(held.map(({ call }) => call)).toEqual(Array(2).fill(`POST /v1/calls/${id}/decline`));
  });

  test('whose answering got no answer is declined: the caller would wait for nobody, unless another phone took it', async () => {
    const id = await ringHere();
    void callActions.accept();
    await settle();
    await sent(`POST /v1/calls/${id}/accept`).lose();
    await sent(`POST /v1/calls/${id}/decline`).lose();
    await pass(1500);
    sent(`POST /v1/calls/${id}/decline`);
    expect(held).toHaveLength(1);
    expect(phase()).toBe('ended');
  });

  test('that the service has not confirmed is over here as well: the caller would wait for somebody who connects to nobody', async () => {
    const id = await ringHere();
    void callActions.accept();
    await settle();
    await sent(`POST /v1/calls/${id}/accept`).answer({});
    expect(useCallStore.getState()).toMatchObject({ phase: 'ended', endText: 'Arama açılamadı' });
    sent(`POST /v1/calls/${id}/decline`);
  });

  test('stops ringing when the network is gone', async () => {
    await ringHere();
    for (let second = 0; second < 40; second += 1) await pass(1000);
    expect([phone.ringing, phase()]).toEqual([false, 'idle']);
  });

  test('that began to ring while the phone asked for the microphone is not wiped away', async () => {
    let allow = (_answer: 'granted') => {};
    phone.permission = new Promise((resolve) => {
      allow = resolve;
    });
    const dialled = callActions.dial(ZEYNEP, 'voice');
    const id = await ringHere();
    allow('granted');
    expect(await dialled).toBe(false);
    expect(useCallStore.getState()).toMatchObject({ phase: 'incoming', call: { id } });
  });

  test('ends at the service when the player signs out, also one that had no name yet', async () => {
    const id = await talk();
    useAppStore.getState().logout();
    await settle();
    expect(sent(`POST /v1/calls/${id}/end`).token).toBe('Bearer anahtar');

    signedIn({ id: 'ben' });
    void callActions.dial(MERT, 'voice');
    await settle();
    const start = sent('POST /v1/calls');
    useAppStore.getState().logout();
    await start.answer({ call: record('gec', 'ringing') });
    expect(sent('POST /v1/calls/gec/end').token).toBe('Bearer anahtar');
  });
});

describe('behind another app, where no timer runs and no answer arrives,', () => {
  const tell = (event: 'onReport' | 'onJoined' | 'onLeft', ...given: [number?, boolean?]) => {
    for (const { events } of engines) (events?.[event] as ((...all: unknown[]) => void) | undefined)?.(...given);
  };

  test('a call lives for ten minutes, and one answer of all that then come at once counts', async () => {
    const id = await talk();
    const beat = `POST /v1/calls/${id}/beat`;
    await sent(beat).answer({ call: record(id, 'accepted') });
    bringApp('back');
    const sentAt: number[] = [];
    for (let second = 0; second < 600; second += 2) {
      await pass(2000);
      tell('onReport');
      const request = held.find(({ call }) => call === beat);
      if (request) sentAt.push(second);
      // The phone also goes through a tunnel.
      if (second > 200 && second < 300) await request?.lose();
      else await request?.answer({ call: { ...record(id, 'accepted'), chips: 9000 - second } });
    }
    const pauses = sentAt.map((second, index) => second - (sentAt[index - 1] ?? 0));
    expect(Math.max(...pauses)).toBeLessThan(10);
    bringApp('front');
    await settle();
    expect([phase(), microphoneOpen()]).toEqual(['active', true]);
    expect(useAppStore.getState().user.chips).toBe(9000 - sentAt.at(-1)!);
    expect(held.filter(({ call }) => call === 'GET /v1/me')).toEqual([]);
  });

  test('no call rings, and one that still does is heard again by whoever comes back', async () => {
    const tones = () => [phone.ringing, phone.ringback];
    await ringHere();
    bringApp('back');
    expect(tones()).toEqual([false, false]);
    bringApp('front');
    expect(tones()).toEqual([true, false]);
    void callActions.decline();
    await ringAt();
    expect(tones()).toEqual([false, true]);
    bringApp('back');
    expect(tones()).toEqual([false, false]);
  });

  test('the service hears at once that the other voice is gone, also before it has answered the last beat', async () => {
    const id = await talk();
    bringApp('back');
    tell('onLeft', 2, false);
    expect(held.filter(({ call }) => call === `POST /v1/calls/${id}/beat`).map(({ body }) => body)).toEqual([
      { connected: true },
      { connected: false },
    ]);
  });

  test('the microphone closes when the other one hangs up, and whoever comes back reads why', async () => {
    await talk();
    bringApp('back');
    tell('onLeft', 2, true);
    await settle();
    expect([engines.size, phone.notice]).toEqual([0, false]);
    await pass(600_000);
    bringApp('front');
    await pass(2000);
    expect(useCallStore.getState()).toMatchObject({ phase: 'ended', endText: 'Arama sona erdi' });
    await pass(1000);
    expect(phase()).toBe('idle');
  });

  test('a call that is answered there after its caller has looked away is there for whoever comes back', async () => {
    const id = await ringAt();
    bringApp('back');
    await pass(60_000);
    bringApp('front');
    await settle();
    await sent(`GET /v1/calls/${id}`).answer({ call: record(id, 'accepted') });
    await sent(`POST /v1/calls/${id}/beat`).answer({ call: record(id, 'accepted'), agora: ticket(id) });
    expect(microphoneOpen()).toBe(true);
  });
});

describe('the voice of a table', () => {
  const JOIN = 'POST /v1/tables/masa/voice';
  const session = (id: number, listen = false) => ({
    session: { id, canSpeak: !listen, mayTalk: true, listen, beatSeconds: 5 },
    agora: ticket('masa'),
    peers: { ben: 1, mert: 2 },
  });
  const status = () => useTableVoice.getState().status;

  async function join() {
    close.push(holdTableVoice('masa'));
    void joinTableVoice('masa');
    await settle();
    return sent(JOIN);
  }

  test('joined twice: only the second answer opens the microphone', async () => {
    const first = await join();
    void leaveTableVoice();
    await join();
    const second = held.filter((request) => request.call === JOIN)[1];
    await first.answer(session(1));
    expect([status(), engines.size]).toEqual(['joining', 0]);
    expect(sent('POST /v1/tables/masa/voice/leave').body).toEqual({ session: 1 });
    await second.answer(session(2));
    expect([status(), microphoneOpen()]).toEqual(['on', true]);
    void leaveTableVoice();
    expect(engines.size).toBe(0);
  });

  test.each<[string, () => unknown]>([
    ['looks at another app', () => bringApp('back')],
    ['calls somebody', () => callActions.dial(MERT, 'voice')],
    ['is called', ringHere],
    ['signs out', () => useAppStore.getState().logout()],
  ])('stays closed when the player %s before the answer', async (_situation, move) => {
    const joining = await join();
    void move();
    for (let turn = 0; turn < 3; turn += 1) await settle();
    await joining.answer(session(7));
    bringApp('front');
    await settle();
    expect([status(), microphoneOpen()]).toEqual(['off', false]);
    expect(sent('POST /v1/tables/masa/voice/leave')).toMatchObject({ body: { session: 7 }, token: 'Bearer anahtar' });
  });

  test('gives way to a call, and the call has sound', async () => {
    await (await join()).answer(session(1));
    const id = await talk();
    expect(status()).toBe('off');
    expect([...engines].map(({ use, channel }) => [use, channel])).toEqual([['call', id]]);
  });
});
