/*
 * Plays 400 random evenings of calls and table voice against a fake phone and a small simulated
 * service. `Evening` either lets the player act or moves one held request forward, and `Town`
 * works out the service's responses. After each step, the fake phone is compared with what the
 * stores show; at the end, the player goes home and nothing may stay open. The evening, its
 * service and its connection draw from one generator seeded with the evening's number, so an error
 * that names the seed tells which choices led there.
 */
import { closeAlert, getCurrentAlert, registerAlertHost } from '../core/alert';
import { parseCallConfig, useCallConfig } from '../core/callConfig';
import type { UncheckedRecord } from '../core/lookup';
import { fakeSignIn } from '../core/service/fakePlayer';
import { setTokens } from '../core/service/http';
import { useAppStore } from '../core/store';
import { type Rng, seededRng } from '../games/random';
import type { VoiceEvents } from '../platform/voiceEngine';
import { callActions } from './callActions';
import { recentlyEnded } from './callControl';
import './CallHost';
import type { CallPhase } from './callPhase';
import { useCallStore } from './callStore';
import { engineOwner } from './engine';
import {
  fakePhoneState,
  fakeVoiceEngines,
  flushMicrotasks,
  type HeldRequest,
  holdRequests,
  isFakeMicOpen,
  resetFakeVoice,
  simulateAppState,
} from './fakeVoice';
import { leaveTableVoice, setTableListen, setTableMic, useTableVoice } from './tableSession';
import { joinTableVoice } from './tableVoice';
import { holdTableVoice, setTableAutoListen } from './tableVoiceHolds';

// Jest hoists these calls above the imports, so each factory loads its fake with `require` instead
// of using an imported name.
jest.mock('../platform/voiceEngine', () => require('./fakeVoice').fakeVoiceEngineModule);
jest.mock('../platform/permissions', () => require('./fakeVoice').fakePermissionsModule);
jest.mock('../platform/appState', () => require('./fakeVoice').fakeAppStateModule);
jest.mock('../platform/nativeCall', () => require('./fakeVoice').fakeNativeCallModule);

const EVENINGS = 400;
const STEPS = 70;
const TABLES = [{ id: 'masa-1' }, { id: 'masa-2' }];
const FRIEND = { id: 'mert', name: 'Mert', avatarUrl: '' };
const RING_MS = 20_000;
const APP_ID = '0'.repeat(32);

/**
 * The names must be keys of `deeds`; as they are plain strings, the type checker doesn't notice a
 * misspelt one. A name that is listed twice is drawn twice as often: in `idle`, joining a table
 * has 2 chances in 8 and dialing has 1.
 */
const USUAL_ACTIONS: Record<CallPhase, string[]> = {
  idle: [
    'open a table',
    'join a table',
    'join a table',
    'dial',
    'somebody calls',
    'microphone on',
    'time passes',
    'time passes',
  ],
  dialing: ['time passes'],
  outgoing: ['the friend answers', 'time passes'],
  incoming: ['accept', 'accept', 'decline', 'join a table'],
  accepting: ['answer for the microphone', 'time passes'],
  connecting: ['the friend is heard', 'time passes'],
  active: ['time passes', 'mute', 'the friend hangs up', 'the friend leaves the channel', 'hangup'],
  ended: ['dismiss', 'dial', 'open a table'],
};

interface Call {
  id: string;
  /**
   * The access token of the player the call belongs to. A call to the player has none until it is
   * accepted.
   */
  owner?: string;
  role: 'caller' | 'callee';
  status: 'ringing' | 'accepted' | 'ended' | 'declined' | 'missed';
  kind: 'voice' | 'video';
  since: number;
}

/**
 * The last id of a call or voice session. Each simulated evening continues the count, because the phone remembers ended
 * calls.
 */
let lastId = 0;

/** A minimal service that tracks which calls and voice sessions it considers active. */
class Town {
  readonly calls: Call[] = [];
  readonly sessions = new Map<number, { owner?: string; table: string; listen: boolean }>();
  constructor(private readonly chance: Rng) {}

  /**
   * Unanswered calls expire only when this runs, not by a timer. A call that has rung for exactly
   * 20,000 ms still rings; one millisecond later it becomes missed.
   */
  running() {
    for (const call of this.calls) {
      if (call.status === 'ringing' && Date.now() - call.since > RING_MS) call.status = 'missed';
    }
    return this.calls.filter(({ status }) => status === 'ringing' || status === 'accepted');
  }

  /** Calls the player, unless a call is active. */
  ring() {
    if (this.running().length === 0) this.open('callee', this.chance() < 0.5 ? 'voice' : 'video');
  }

  private open(role: Call['role'], kind: Call['kind'], owner?: string) {
    const call: Call = { id: `call-${++lastId}`, role, kind, owner, status: 'ringing', since: Date.now() };
    this.calls.push(call);
    return call;
  }

  /**
   * Describes a call as the phone receives it, with times in seconds. A call that has rung for 5
   * seconds has a `ringLeft` of 15.
   */
  private record({ id, role, status, kind, since }: Call) {
    const peer = { id: 'mert', name: 'Mert', avatarUrl: '' };
    const serverTime = Date.now() / 1000;
    return {
      id,
      role,
      status,
      kind,
      peer,
      serverTime,
      ringLeft: status === 'ringing' ? (since + RING_MS - Date.now()) / 1000 : 0,
      beatSeconds: 5,
    };
  }

  /**
   * Splitting 'POST /v1/calls/call-7/end' at spaces and slashes gives 'POST', '', 'v1', 'calls',
   * 'call-7' and 'end', so the first three parts are skipped. For a table, the step is the second
   * part after the id, and a request without one is a join.
   */
  handle({ call: operation, body, token }: HeldRequest): [number, object] {
    const [, , , subject, id, ...rest] = operation.split(/[ /]/);
    if (!token) return [401, { error: 'unauthorized' }];
    return subject === 'tables' ? this.voice(id, rest[1] ?? 'join', body, token) : this.call(id, rest[0], body, token);
  }

  private call(
    id: string | undefined,
    step: string | undefined,
    body: UncheckedRecord,
    token: string,
  ): [number, object] {
    if (!id) {
      // One running call is enough to refuse another, whoever it belongs to. After a lost hangup,
      // dialing can therefore fail until that call is over.
      if (this.running().length > 0) return [409, { error: 'in_call' }];
      return [200, { call: this.record(this.open('caller', body.kind as Call['kind'], token)) }];
    }
    if (id === 'incoming') {
      const call = this.running().find(({ role, status }) => role === 'callee' && status === 'ringing');
      return [200, call ? { call: this.record(call) } : {}];
    }
    const call = this.calls.find((one) => one.id === id);
    // After signing out, the player has another token, so calls of the earlier player look as if
    // they didn't exist. A call without an owner is open to everybody.
    if (!call || (call.owner && call.owner !== token)) return [404, { error: 'not_found' }];
    if (step === 'accept') {
      if (call.status !== 'ringing') return [409, { error: `call_${call.status}` }];
      call.status = 'accepted';
      // From here on the call counts as the player's, and `goHome` expects it to be ended at the
      // service too.
      call.owner = token;
    }
    if (step === 'decline' && call.status === 'ringing') call.status = 'declined';
    // Only a ringing or accepted call can be ended. One that was declined, missed or ended before
    // keeps its status, so a late or repeated request changes nothing.
    if ((step === 'end' || step === 'fail') && this.running().includes(call)) call.status = 'ended';
    const agora = { appId: APP_ID, token: 't', channel: call.id, uid: 1, peerUid: 2 };
    // The data for joining the channel comes only with accepting or with a beat, and only while
    // the call is accepted. A caller thus gets it from the first beat after the friend has
    // answered.
    const joins = call.status === 'accepted' && (step === 'accept' || step === 'beat');
    return [200, { call: this.record(call), ...(joins && { agora }) }];
  }

  private voice(table: string, step: string, body: UncheckedRecord, token: string): [number, object] {
    if (step === 'status') return [200, { autoListen: this.chance() < 0.9, speakers: this.chance() < 0.7 ? 1 : 0 }];
    const id = Number(body.session);
    const session = this.sessions.get(id);
    if (step === 'leave') {
      // A late request to leave from an earlier player can't remove the session of the current
      // one.
      if (session?.owner === token) this.sessions.delete(id);
      return [200, {}];
    }
    if (step === 'beat') {
      // About 3 beats in 100 find the session gone, even if nobody has left. The phone must then
      // cope with a table voice that the service has ended.
      const active = session !== undefined && this.chance() < 0.97;
      if (!active) this.sessions.delete(id);
      const canSpeak = !session?.listen && this.chance() < 0.95;
      return [200, { session: { id, active, reason: 'lost', canSpeak, listen: session?.listen, beatSeconds: 5 } }];
    }
    // Joining again replaces the player's session at the same table. Sessions at other tables stay
    // until the phone leaves them, so a forgotten leave shows up in `goHome`.
    for (const [other, { table: at, owner }] of this.sessions) {
      if (at === table && owner === token) this.sessions.delete(other);
    }
    const listen = body.listen === true;
    this.sessions.set(++lastId, { owner: token, table, listen });
    const canSpeak = !listen;
    return [
      200,
      {
        session: { id: lastId, canSpeak, mayTalk: true, listen, beatSeconds: 5 },
        agora: { appId: APP_ID, token: 't', channel: table, uid: 5 },
        peers: { ben: 5, mert: 6 },
      },
    ];
  }
}

/** One evening: a player who taps at random, over a connection that delays, reorders and sometimes loses messages. */
class Evening {
  readonly log: string[] = [];
  /**
   * The generator is passed as a function because field initializers run before the constructor
   * body assigns `chance`. Passing `this.chance` itself would hand over undefined.
   */
  private readonly town = new Town(() => this.chance());
  private readonly chance: Rng;
  /**
   * Responses that the service has worked out but the phone hasn't received. A request that is
   * held without an entry here hasn't reached the service yet.
   */
  private readonly replies = new Map<HeldRequest, [number, object]>();
  private readonly held: HeldRequest[];
  /** Open screens that show a table. */
  private readonly shown: { id: string; close(): void }[] = [];
  private permission: ((answer: 'granted' | 'denied') => void) | null = null;
  /** Whether a request or response was lost. The service may then not know that a call or voice session has ended. */
  private lossy = false;

  constructor(seed: number) {
    this.chance = seededRng(seed);
    this.held = holdRequests(() => {
      this.lossy = true;
    });
  }

  /**
   * An empty list gives undefined despite the return type, so callers whose list can be empty have
   * to check the result.
   */
  private pick<Item>(from: readonly Item[]): Item {
    return from[Math.floor(this.chance() * from.length)];
  }

  private deeds: Record<string, () => unknown> = {
    dial: () => callActions.dial(FRIEND, this.pick(['voice', 'video'])),
    hangup: () => callActions.hangup(),
    accept: () => callActions.accept(),
    decline: () => callActions.decline(),
    dismiss: () => callActions.dismiss(),
    redial: () => callActions.redial(),
    mute: () => callActions.toggleMute(),
    speaker: () => callActions.toggleSpeaker(),
    camera: () => callActions.toggleCamera(),
    'look for a call': () => callActions.checkIncoming(),
    'open a notice': () => callActions.openFromPush(this.someCall(), false),
    'answer a notice': () => callActions.answerFromPush(this.someCall()),
    'notice of an end': () => callActions.pushEnded(this.someCall()),
    'join a table': () => joinTableVoice(this.pick(this.chance() < 0.8 ? this.shown : TABLES)?.id ?? ''),
    'leave the table': () => leaveTableVoice(),
    'microphone on': () => setTableMic(true),
    'microphone off': () => setTableMic(false),
    'table sound': () => setTableListen(this.chance() < 0.5),
    'auto-listen': () => setTableAutoListen(this.chance() < 0.8),
    'open a table': () => {
      const { id } = this.pick(TABLES);
      // Keeps the function that ends the hold, so that closing the screen later releases exactly
      // this hold, even if the same table is open twice.
      this.shown.push({ id, close: holdTableVoice(id) });
    },
    'close a table': () => this.shown.splice(Math.floor(this.chance() * this.shown.length), 1)[0]?.close(),
    'answer a dialog': () => {
      const alert = getCurrentAlert();
      // The added undefined stands for closing the dialog without choosing a button.
      if (alert) closeAlert(alert, this.pick([...alert.buttons, undefined]));
    },
    'be asked for the microphone': () => {
      // The question stays open until a later step answers it, so calls can end and other actions
      // can happen while the player hesitates.
      fakePhoneState.permission = new Promise((resolve) => {
        this.permission = resolve;
      });
    },
    'answer for the microphone': () => {
      this.permission?.(this.chance() < 0.8 ? 'granted' : 'denied');
      fakePhoneState.permission = null;
    },
    'look at another app': () => simulateAppState('back'),
    'come back': () => simulateAppState('front'),
    'sign out': () => {
      useAppStore.getState().logout();
      // The log has grown by at least one entry since any earlier sign-out, so each name is new
      // within the evening. It also serves as the token by which the service tells the players
      // apart.
      const player = `oyuncu-${this.log.length}`;
      fakeSignIn({ id: player });
      setTokens({ access_token: player });
    },
    'somebody calls': () => {
      // The service only records the call. The phone learns of it from the check that follows,
      // whose response can be late or lost like any other.
      this.town.ring();
      return callActions.checkIncoming();
    },
    'the friend answers': () => {
      const call = this.town.running().find(({ role }) => role === 'caller');
      // Changes only the service's record; the phone finds out from a later response.
      if (call) call.status = 'accepted';
    },
    'the friend hangs up': () => {
      const call = this.pick(this.town.running());
      if (call) call.status = 'ended';
    },
    'the friend is heard': () => this.channelEvent((events) => events?.onJoined?.(2)),
    'the friend leaves the channel': () => this.channelEvent((events) => events?.onLeft?.(2, this.chance() < 0.5)),
    'the engine reports': () => this.channelEvent((events) => events?.onReport?.()),
    'the ticket runs out': () => this.channelEvent((events) => events?.onTicketNeeded?.()),
    // Longer steps could make requests time out, so the steps are short while a request is in flight.
    'time passes': () => jest.advanceTimersByTime(Math.floor(this.chance() * (this.held.length > 0 ? 1500 : 9000))),
  };

  private channelEvent(sendEvent: (events: VoiceEvents | null) => void) {
    // An engine that hasn't joined a channel reports nothing.
    for (const engine of fakeVoiceEngines) if (engine.channel) sendEvent(engine.events);
  }

  /**
   * Picks among all calls of the evening, including those long over, so notices can arrive late.
   * Ids start at 1, so 'call-0' is a call that nobody knows.
   */
  private someCall = () => this.pick(this.town.calls)?.id ?? 'call-0';

  /** Delivers one request to the service, or its response to the phone. Sometimes loses it instead. */
  private async carry() {
    // Picking any held request, not the oldest, is what puts messages out of order.
    const request = this.pick(this.held);
    if (!request) return;
    const reply = this.replies.get(request);
    // The loss can hit either half of the way. If a reply is already stored, the service has acted
    // on the request and only the phone doesn't know.
    if (this.chance() < 0.03) {
      this.lossy = true;
      this.log.push(`lost: ${request.call}`);
      await request.lose();
    } else if (reply) {
      this.log.push(`answer: ${request.call} ${JSON.stringify(reply)}`);
      await request.answer(reply[1], reply[0]);
    } else {
      // The request stays held after the service has handled it. Its response needs another turn,
      // and the player can do anything in between.
      this.replies.set(request, this.town.handle(request));
      this.log.push(`at the service: ${request.call}`);
    }
  }

  async play() {
    for (let step = 0; step < STEPS; step += 1) {
      const kind = this.chance();
      // While requests are held, half of the steps carry one, 35 in 100 take a usual action and 15
      // in 100 take any action. With nothing held, the first half goes to the usual actions as
      // well, which makes 85 in 100.
      if (kind < 0.5 && this.held.length > 0) await this.carry();
      else {
        // Mostly chooses an action that fits the situation, so that calls are answered and last for a while.
        const name = kind < 0.85 ? this.pick(this.usual()) : this.pick(Object.keys(this.deeds));
        this.log.push(name);
        // Not awaited, because an action may wait for a response that only a later step delivers;
        // awaiting it here would stop the evening for good. Flushing the microtasks lets it run up
        // to that point before the check.
        void this.deeds[name]();
        await flushMicrotasks();
      }
      this.check();
    }
  }

  private usual(): string[] {
    // Whatever blocks the player comes first: a dialog, then the question for the microphone, then
    // another app in front. Only after these does the phase of the call decide.
    if (getCurrentAlert()) return ['answer a dialog'];
    if (fakePhoneState.permission) return ['answer for the microphone'];
    if (!fakePhoneState.inFront) return ['come back', 'time passes'];
    return USUAL_ACTIONS[useCallStore.getState().phase];
  }

  private check() {
    const { phase, muted, call } = useCallStore.getState();
    const voice = useTableVoice.getState();
    const inCall = phase === 'connecting' || phase === 'active';
    if (fakeVoiceEngines.size > 1) throw new Error('two engines');
    for (const { channel, use } of fakeVoiceEngines) {
      // An engine used for a call belongs in the channel named after the call, any other in that
      // of its table. Without a running call or table voice, this is false or undefined, which
      // equals no channel, so an open microphone fails there.
      const expectedChannel = use === 'call' ? inCall && call?.id : voice.status === 'on' && voice.tableId;
      // A call that has just ended is muted at once, but its channel closes only in a microtask.
      if (channel && channel !== expectedChannel && isFakeMicOpen()) throw new Error(`still heard in ${channel}`);
    }
    const joined = [...fakeVoiceEngines].some(({ channel }) => channel !== null);
    // During a call, the microphone may be open only once a channel is joined and the player isn't
    // muted. The next line checks both directions: being heard while shown as muted fails, and so
    // does being silent while shown as open.
    const isShownOpen = inCall ? joined && !muted : voice.micOn;
    if (isFakeMicOpen() !== isShownOpen) throw new Error(`the microphone is ${isShownOpen ? 'closed' : 'open'}`);
    if (fakePhoneState.ringing !== (phase === 'incoming' && fakePhoneState.inFront)) throw new Error('ringing');
    if (fakePhoneState.ringing && recentlyEnded(String(call?.id))) throw new Error('an ended call rings again');
    if (voice.status === 'on' && !fakePhoneState.inFront) throw new Error('the table is on behind another app');
    if (fakePhoneState.notice && !inCall) throw new Error('the notice of a call stays');
    // An incoming call that is ringing or being accepted may still coexist with the table; from
    // connecting on, and from the first moment of dialing, it may not.
    if (voice.status !== 'off' && (inCall || phase === 'dialing' || phase === 'outgoing')) {
      throw new Error('a table and a call at once');
    }
  }

  /**
   * Lets the player leave in one of several ways. Afterwards, the phone must have released everything, and so must the
   * service if nothing was lost.
   */
  async goHome() {
    fakePhoneState.permission = null;
    // Settles a question that is still open, so that no action waits for it forever. If it was
    // answered before, a second answer to the same promise has no effect.
    this.permission?.('denied');
    await flushMicrotasks();
    // Closing one dialog can bring up the next, hence the loop.
    while (getCurrentAlert()) closeAlert(getCurrentAlert()!);
    for (const { close } of this.shown) close();
    // The third way does nothing about the table: closing the screens above must be enough to end
    // its voice.
    this.pick([() => void leaveTableVoice(), () => simulateAppState('back'), () => undefined])();
    void callActions.hangup();
    // Nobody answers these calls any more, so they stop ringing at the service instead of keeping
    // the phone in `incoming`.
    for (const call of this.town.running()) if (call.role === 'callee' && !call.owner) call.status = 'missed';
    this.log.push('home');
    await this.letTimePass();
    this.checkPhone();
    if (!fakePhoneState.inFront) {
      // Coming back to the front may start things again, so the phone gets another 90 seconds and
      // must have released everything once more.
      simulateAppState('front');
      await this.letTimePass();
      this.checkPhone();
    }
    const { phase } = useCallStore.getState();
    if (phase !== 'idle') throw new Error(`the call stays ${phase}`);
    if (this.lossy) return;
    // Calls without an owner were never accepted, so the player has nothing to end there.
    const calls = this.town.running().filter(({ owner }) => owner);
    if (calls.length > 0) throw new Error(`the service still has the call ${calls[0].id}`);
    if (this.town.sessions.size > 0) throw new Error('the service still has the player at a table');
  }

  private async letTimePass() {
    for (let second = 0; second < 90; second += 1) {
      // Answering a request can make the phone send another, so this repeats until none is held,
      // and only then does the clock move on.
      while (this.held.length > 0) {
        const [request] = this.held;
        // Uses the stored reply if the service has already handled the request. Handling it twice
        // could, for example, refuse an accept that had succeeded.
        const [status, json] = this.replies.get(request) ?? this.town.handle(request);
        this.log.push(`answer: ${request.call} ${JSON.stringify(json)}`);
        await request.answer(json, status);
      }
      jest.advanceTimersByTime(1000);
      await flushMicrotasks();
    }
  }

  private checkPhone() {
    if (fakeVoiceEngines.size > 0 || engineOwner() !== null) throw new Error('the engine is not given back');
    if (fakePhoneState.ringing || fakePhoneState.ringback || fakePhoneState.notice)
      throw new Error('the phone still rings');
  }
}

beforeAll(() => {
  jest.useFakeTimers();
  registerAlertHost();
});

test('leaves no microphone open and always releases the engine, whatever the player taps and however late responses arrive', async () => {
  const table = { ready: true, speakers: 'all', perMin: 10, autoListen: true };
  for (let seed = 1; seed <= EVENINGS; seed += 1) {
    // The evenings share the modules and their stores, so the fakes are reset and a new player
    // signs in before each one.
    resetFakeVoice();
    fakeSignIn({ id: `ben-${seed}` });
    setTokens({ access_token: 'ben' });
    useCallConfig.setState(parseCallConfig({ ready: true, appId: APP_ID, table }));
    const evening = new Evening(seed);
    try {
      await evening.play();
      await evening.goHome();
    } catch (error) {
      // Adds the seed and the last 70 log entries, which show the actions and messages that led to
      // the error.
      throw new Error(`Evening ${seed}: ${(error as Error).message}\n${evening.log.slice(-70).join('\n')}`);
    }
  }
});
