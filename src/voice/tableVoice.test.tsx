/*
 * Plays table voice chat through from taps and app events to the engine and the service, both
 * replaced by fakes. Requests are held in `requests` until a test answers or loses them, and fake
 * timers drive polls, heartbeats and retries, so each test sets the exact order of events. Before
 * each test, `start` resets the stores and signs in a new player. Afterwards the voice chat is
 * left, tables are released and dialogs are closed, so that nothing reaches the next test.
 */
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { closeAlert, getCurrentAlert, registerAlertHost } from '../core/alert';
import { appCallbacks } from '../core/appCallbacks';
import { parseCallConfig, useCallConfig } from '../core/callConfig';
import { fakeSignIn } from '../core/service/fakePlayer';
import { initialGameSession, useGameSession } from '../core/service/gameSession';
import { useAppStore } from '../core/store';
import type { Table, User } from '../core/store/records';
import { unencryptedStore } from '../platform/unencryptedStore';
import './CallHost';
import { callActions } from './callActions';
import {
  fakePermissionsModule,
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
import { speakingFromVolumes } from './speaking';
import { TableVoiceButton } from './TableVoiceButton';
import { leaveTableVoice, openTableVoiceSession, setTableListen, setTableMic, useTableVoice } from './tableSession';
import { joinTableVoice, restoreVoiceOnReconnect, resumeTableVoice, useSeatSpeaking } from './tableVoice';
import { holdTableVoice, setTableAutoListen } from './tableVoiceHolds';
import { clearVoiceSettings, saveVoiceSettings } from './voiceSettings';

// Jest moves these calls above the imports, so a factory can't use an imported binding. That is
// why each one calls `require` for the fake itself.
jest.mock('../platform/voiceEngine', () => require('./fakeVoice').fakeVoiceEngineModule);
jest.mock('../platform/permissions', () => require('./fakeVoice').fakePermissionsModule);
jest.mock('../platform/appState', () => require('./fakeVoice').fakeAppStateModule);
jest.mock('../platform/nativeCall', () => require('./fakeVoice').fakeNativeCallModule);

const JOIN = 'POST /v1/tables/masa/voice';
const BEAT = `${JOIN}/beat`;
const LEAVE = `${JOIN}/leave`;
const STATUS = 'GET /v1/tables/masa/voice/status';

let requests: HeldRequest[];
/**
 * Raised by each `start`, so that every test has a player of its own. What is stored under a
 * player's id, such as the choice to turn automatic listening off, then can't affect a later test.
 */
let player = 0;
const sent = (call: string) => findHeldRequest(requests, call);
/**
 * A request disappears from this list once it is answered or lost, so an empty list means that the
 * phone is waiting for nothing.
 */
const calls = () => requests.map(({ call }) => call);
const voice = useTableVoice.getState;
const cleanups: (() => void)[] = [];

function start(table: object = {}, user: Partial<User> = {}) {
  resetFakeVoice();
  player += 1;
  fakeSignIn({ id: `ben-${player}`, ...user });
  const settings = { ready: true, speakers: 'all', perMin: 0, autoListen: true, ...table };
  useCallConfig.setState(parseCallConfig({ ready: true, appId: '0'.repeat(32), table: settings }));
  // Leaving the voice chat keeps `autoOff`, `pollDisabled` and `refusedAt`, so these would carry
  // over from the previous test. Passing true replaces the whole state instead of merging into it.
  useTableVoice.setState(useTableVoice.getInitialState(), true);
  clearVoiceSettings();
  requests = holdRequests();
}

/**
 * Serves as the response to a join and to a heartbeat. Its 5 seconds are the shortest interval
 * that `startBeats` allows, which is why tests let 5000 ms pass for each heartbeat. Uid 2 belongs
 * to 'mert' unless a test sends other peers.
 */
const session = (id: number, changes: object = {}) => ({
  session: { id, active: true, canSpeak: 1, mayTalk: true, listen: false, beatSeconds: 5, ...changes },
  agora: { appId: '0'.repeat(32), token: 't', channel: 'masa', uid: 1 },
  peers: { [`ben-${player}`]: 1, mert: 2 },
});
const AS_LISTENER = { listen: true, canSpeak: false };

/**
 * Advancing the timers only runs their callbacks. The promises which those callbacks start need
 * the flush before their effects, such as a new request, can be seen.
 */
async function pass(ms: number) {
  jest.advanceTimersByTime(ms);
  await flushMicrotasks();
}

/**
 * Registers the release as a cleanup as well, so the table closes even if a test fails halfway. A
 * test may therefore release the same hold twice. In a test that calls this first, `cleanups[0]`
 * is its first hold.
 */
function hold(tableId = 'masa') {
  const release = holdTableVoice(tableId);
  cleanups.push(release);
  return release;
}

/** Closes the open dialog with a button and returns its message. */
async function dialog(button?: string) {
  const alert = getCurrentAlert();
  if (!alert) return null;
  // Without a matching label, the first button is pressed. Its handler may send a request or open
  // another dialog, hence the flush before the message is returned.
  closeAlert(alert, alert.buttons.find(({ text }) => text === button) ?? alert.buttons[0]);
  await flushMicrotasks();
  return alert.message;
}

async function talk(changes?: object) {
  hold();
  void joinTableVoice('masa');
  // Joining first goes through asynchronous steps, such as the permission for the microphone and
  // loading the settings. Without the flush, there would be no join request to answer yet.
  await flushMicrotasks();
  await sent(JOIN).answer(session(1, changes));
}

/** Lets someone talk at the table, so that the player listens automatically. */
async function listen() {
  hold();
  await flushMicrotasks();
  // By 600 ms after the table opens, the first status request has been sent. Its answer of one
  // speaker makes the phone join as a listener.
  await pass(600);
  await sent(STATUS).answer({ pollSeconds: 8, autoListen: true, speakers: 1 });
  await sent(JOIN).answer(session(1, AS_LISTENER));
  // Checked here so that a test which builds on a listener fails at its starting point, and not
  // later with a misleading result.
  expect([voice().status, voice().mode, isFakeMicOpen()]).toEqual(['on', 'listen', false]);
}

beforeAll(() => {
  jest.useFakeTimers();
  registerAlertHost();
});
beforeEach(() => start());
afterEach(async () => {
  void leaveTableVoice();
  // `splice(0)` empties the list while returning its entries, so the next test starts with no
  // cleanups. The 3000 ms that follow are longer than the 2500 ms for which a voice chat outlives
  // its last screen.
  for (const release of cleanups.splice(0)) release();
  await pass(3000);
  while (getCurrentAlert()) await dialog();
});

describe('joining', () => {
  test.each<[string, object, Partial<User>, string]>([
    ["where it isn't offered", { ready: false }, {}, 'Masada sesli sohbet yakında.'],
    ['to guests', {}, { isGuest: true }, 'Masada sesli sohbet için hesabınla giriş yapman gerekiyor.'],
  ])('is refused %s', async (_situation, table, user, text) => {
    // The price of 100 shows the order of the checks: the refusal appears instead of the price
    // dialog, and no request is sent.
    start({ perMin: 100, ...table }, user);
    hold();
    await joinTableVoice('masa');
    expect([await dialog(), calls()]).toEqual([text, []]);
  });

  test.each([
    ['not_seated', 'Sesli sohbete yalnız masada oturanlar katılabilir.'],
    ['chips', 'Sesli sohbet için bakiyen yetmiyor.'],
    ['not_found', 'Masada sesli sohbet şu an kullanılamıyor.'],
    ['', 'Sesli sohbete bağlanılamadı. Tekrar dene.'],
    ['anything', 'Sesli sohbete bağlanılamadı. Tekrar dene.'],
  ])('shows the right message if the service refuses with "%s"', async (error, text) => {
    hold();
    void joinTableVoice('masa');
    await flushMicrotasks();
    // The HTTP status is 404 in every row, so the text can depend only on the error code. A code
    // without a text of its own gets the general message.
    await sent(JOIN).answer({ error }, 404);
    expect([await dialog(), voice().status]).toEqual([text, 'off']);
  });

  test('repeats a refused permission dialog only after a tap, not each time the table opens', async () => {
    const request = jest.spyOn(fakePermissionsModule.permissions, 'request');
    fakePhoneState.permission = Promise.resolve('denied');
    hold();
    for (const join of [resumeTableVoice, resumeTableVoice, joinTableVoice, resumeTableVoice]) await join('masa');
    // The first resume asks and is refused, the second doesn't ask, the tap asks again, and the
    // last resume stays quiet. That makes two permission dialogs and no join request.
    expect([request.mock.calls.length, calls()]).toEqual([2, []]);
    // The player has allowed the microphone in the phone's settings.
    fakePhoneState.permission = null;
    void resumeTableVoice('masa');
    await flushMicrotasks();
    await sent(JOIN).answer(session(1));
    expect(isFakeMicOpen()).toBe(true);
  });

  test('points to the settings after a permanent refusal of the microphone, but only after a tap', async () => {
    fakePhoneState.permission = Promise.resolve('never');
    hold();
    await resumeTableVoice('masa');
    // Resuming isn't a tap, so it must stay silent: a message here would appear each time the
    // table opens.
    expect(await dialog()).toBeNull();
    await joinTableVoice('masa');
    expect(await dialog()).toMatch('telefonun ayarlarından');
  });

  test('costs nothing until the player has accepted the price', async () => {
    start({ perMin: 1500 });
    hold();
    void joinTableVoice('masa');
    void joinTableVoice('masa');
    await flushMicrotasks();
    expect(await dialog('Vazgeç')).toBe('Sesli sohbet dakikası 1.5K çip. Açık kaldığı sürece her dakika düşer.');
    // The second tap came while the price dialog was open. If it had opened a dialog of its own,
    // that one would be showing now.
    expect([getCurrentAlert(), calls()]).toEqual([undefined, []]);
    void joinTableVoice('masa');
    await flushMicrotasks();
    await dialog('Aç');
    expect(calls()).toEqual([JOIN]);
  });

  test('opens the microphone only for players who may speak', async () => {
    await talk();
    expect([voice().status, voice().micOn, isFakeMicOpen()]).toEqual(['on', true, true]);
    void leaveTableVoice();
    // Lets the leave request go out before `start` replaces the list of requests. Otherwise, it
    // could turn up among the calls that are compared below.
    await pass(0);
    start({ speakers: 'vip' });
    await talk({ canSpeak: false, mayTalk: false });
    expect([voice().status, isFakeMicOpen()]).toEqual(['on', false]);
    expect(await dialog()).toBe('Bu masada yalnız VIP oyuncular konuşabiliyor. Sen dinleyebilirsin.');
    // Without the right to speak, this neither opens the microphone nor sends a heartbeat, which
    // is why the list of calls stays empty.
    setTableMic(true);
    expect([isFakeMicOpen(), calls()]).toEqual([false, []]);
  });

  test.each([
    ['keeps the microphone closed in a match with push-to-talk', null, false],
    ['opens the microphone in the lobby, which has no push-to-talk button', { id: 'masa' } as Table, true],
  ])('with a tap on the button %s', async (_how, lobbyTable, isOpen) => {
    useAppStore.setState({ lobbyTable });
    saveVoiceSettings('masa', { ptt: true });
    await talk();
    expect([voice().status, isFakeMicOpen()]).toEqual(['on', isOpen]);
    // The reason 'sign-out' also clears the voice settings, so push-to-talk doesn't stay on after
    // this test.
    void leaveTableVoice('sign-out');
    useAppStore.setState({ lobbyTable: null });
  });

  test.each<[string, number, string[]]>([
    ['does nothing if the table closes', 3000, []],
    // For a moment, neither the lobby nor the match shows the table.
    ['continues if the match begins', 200, [JOIN]],
  ])('%s while the phone asks for the microphone', async (_situation, closedForMs, expectedCalls) => {
    let allow = (_answer: 'granted') => {};
    // The promise runs its executor at once, so `allow` is already the real resolver when the test
    // calls it. Until then, the permission dialog counts as open.
    fakePhoneState.permission = new Promise((resolve) => {
      allow = resolve;
    });
    const release = hold();
    void joinTableVoice('masa');
    await flushMicrotasks();
    release();
    // The limit is 2500 ms without a screen for the table. After 3000 ms the table is closed and
    // the granted permission leads to nothing, whereas after 200 ms the join continues.
    await pass(closedForMs);
    allow('granted');
    await flushMicrotasks();
    expect(calls()).toEqual(expectedCalls);
  });
});

describe('a listener', () => {
  test('becomes a talker in the same channel, but keeps listening if refused', async () => {
    await listen();
    const [engine] = fakeVoiceEngines;
    void joinTableVoice('masa');
    await flushMicrotasks();
    await sent(JOIN).answer({ error: 'chips' }, 409);
    expect([await dialog(), voice().status, voice().mode]).toEqual([
      'Sesli sohbet için bakiyen yetmiyor.',
      'on',
      'listen',
    ]);
    // Turns the sound off first, so that the check below proves that a tap to talk turns it on
    // again.
    setTableListen(false);
    void joinTableVoice('masa');
    await flushMicrotasks();
    await sent(JOIN).answer(session(2));
    expect(voice()).toMatchObject({ mode: 'talk', sessionId: 2, micOn: true, listenOn: true, busy: false });
    // The set still holds exactly the engine from before the tap. A second engine, or a new one in
    // its place, would mean that the player had left the channel and joined again.
    expect([[...fakeVoiceEngines], engine.othersMuted, isFakeMicOpen()]).toEqual([[engine], false, true]);
  });

  test('rejoins as a listener if the response to becoming a talker is lost', async () => {
    await listen();
    void joinTableVoice('masa');
    await flushMicrotasks();
    await sent(JOIN).lose();
    expect(await dialog()).toBe('Sesli sohbete bağlanılamadı. Tekrar dene.');
    // This is a second join request. The first one asked to talk and was lost, after which
    // `turnListenerIntoTalker` left the voice chat and started over as a listener.
    expect(sent(JOIN).body).toEqual({ listen: true });
    await sent(JOIN).answer(session(3, AS_LISTENER));
    expect([voice().status, voice().mode, isFakeMicOpen()]).toEqual(['on', 'listen', false]);
  });

  test('becomes a talker even if the third heartbeat in a row is lost meanwhile', async () => {
    await listen();
    for (let beat = 0; beat < 3; beat += 1) {
      await pass(5000);
      // The tap comes while the third heartbeat is still open. Its loss raises the count of
      // failures to 3, but `busy` marks the heartbeat as outdated, so it doesn't end the voice
      // chat.
      if (beat === 2) void joinTableVoice('masa');
      await flushMicrotasks();
      await sent(BEAT).lose();
    }
    await sent(JOIN).answer(session(2));
    // Becoming a talker has set the count of failures back to 0. The next loss therefore makes 1
    // of 3, and the player stays in the voice chat.
    await pass(5000);
    // This is the first loss of a talker's heartbeat.
    await sent(BEAT).lose();
    expect([voice().mode, isFakeMicOpen()]).toEqual(['talk', true]);
  });

  test('becomes a talker in the next match as soon as there is a connection, without an error message', async () => {
    useGameSession.setState({ ...initialGameSession(), tableId: 'masa', gameType: 'gece', status: 'live' });
    cleanups.push(restoreVoiceOnReconnect('masa'), () => useGameSession.setState(initialGameSession()));
    await listen();
    // Because this isn't a tap, the lost response leads to `waitToTalk` and not to an error. The
    // join that follows within 3000 ms comes from `restoreVoiceOnReconnect`.
    void resumeTableVoice('masa');
    await flushMicrotasks();
    await sent(JOIN).lose();
    await pass(3000);
    expect(await dialog()).toBe(null);
    await sent(JOIN).answer(session(2));
    expect([voice().mode, isFakeMicOpen()]).toEqual(['talk', true]);
  });

  test('can start to talk although the phone treats its own dialog as leaving the app', async () => {
    await listen();
    let allow = (_answer: 'granted') => {};
    fakePhoneState.permission = new Promise((resolve) => {
      allow = resolve;
    });
    void joinTableVoice('masa');
    await flushMicrotasks();
    // Going to the background ends the listener's session at once. The tap must survive that, and
    // then join from scratch instead of converting a session that is gone.
    simulateAppState('back');
    expect(voice().status).toBe('off');
    allow('granted');
    await flushMicrotasks();
    // The app has to be in front again before the response arrives, because
    // `openTableVoiceSession` gives up a session that it gets in the background.
    simulateAppState('front');
    await sent(JOIN).answer(session(2));
    expect([voice().mode, isFakeMicOpen()]).toEqual(['talk', true]);
  });

  test('leaves when nobody has talked for a while', async () => {
    await listen();
    const leftAtPoll: number[] = [];
    for (let poll = 1; poll <= 6; poll += 1) {
      await pass(8000);
      // The speaker at the second poll restarts the count. Without it, the quiet would last from
      // the first poll at 8 seconds to the fourth at 32, which is 24 seconds, and the player would
      // leave there.
      const speakers = poll === 2 ? 1 : 0;
      await requests.find(({ call }) => call === STATUS)?.answer({ autoListen: true, speakers });
      // Heartbeats run alongside the polls. They are answered as active so that only the quiet can
      // end the session. The loop is needed because a heartbeat that fell due in the meantime
      // follows as soon as the open one is answered.
      while (calls().includes(BEAT)) await sent(BEAT).answer(session(1, AS_LISTENER));
      if (voice().status === 'off') leftAtPoll.push(poll);
    }
    // It has been quiet since the third poll, so the twenty seconds are over at the sixth.
    expect(leftAtPoll).toEqual([6]);
  });

  test('can turn automatic listening off, and the choice is stored', async () => {
    await listen();
    void setTableAutoListen(false);
    await flushMicrotasks();
    expect(voice()).toMatchObject({ status: 'off', autoOff: true });
    // The key contains the player's id, so the choice belongs to this player and not to the phone.
    expect(await unencryptedStore.get(`tableVoice:autoListenOff:v1:ben-${player}`)).toBe('1');
    await pass(30_000);
    expect(calls()).toEqual([]);
    void setTableAutoListen(true);
    await pass(0);
    expect(calls()).toEqual([STATUS]);
  });
});

describe('a voice session', () => {
  test('sends one heartbeat at a time, and a single further one for all changes in between', async () => {
    await talk();
    await pass(5000);
    setTableMic(false);
    setTableMic(true);
    setTableMic(false);
    // The open request keeps the state from when it was sent. The three changes since then have
    // only noted that another heartbeat must follow.
    expect(requests.map(({ call, body }) => [call, body])).toEqual([[BEAT, { session: 1, mic: true }]]);
    await sent(BEAT).answer(session(1));
    // The repeat reads the microphone's state when it is sent, so it reports the last of the three
    // changes. The two before it never reach the service.
    expect(requests.map(({ call, body }) => [call, body])).toEqual([[BEAT, { session: 1, mic: false }]]);
    await sent(BEAT).answer(session(1));
    expect(calls()).toEqual([]);
  });

  test.each([
    ['chips', 'Çipin bittiği için masadaki sesli sohbet kapandı.'],
    ['disabled', 'Masada sesli sohbet şu an kapalı.'],
    ['something else', null],
  ])('ends with the right message, if any, for the reason "%s"', async (reason, text) => {
    await talk();
    await pass(5000);
    await sent(BEAT).answer({ session: { id: 1, active: false, reason } });
    // No leave request is sent, because the service has already ended the session. A reason that
    // `ENDED_TEXT` doesn't contain closes the voice chat without a dialog.
    expect([voice().status, fakeVoiceEngines.size, calls(), await dialog()]).toEqual(['off', 0, [], text]);
  });

  test("moves silently to another window of the player, and isn't taken back", async () => {
    await talk();
    await pass(5000);
    await sent(BEAT).answer({ session: { id: 1, active: false, reason: 'elsewhere' } });
    expect([await dialog(), voice().status, isFakeMicOpen()]).toEqual([null, 'off', false]);
    await pass(5000);
    // The reason 'elsewhere' doesn't count as an interruption, so the phone doesn't wait to talk
    // again. If it rejoined, two windows could keep taking the session from each other.
    expect(calls()).toEqual([]);
  });

  test('ends after three failed heartbeats in a row', async () => {
    await talk();
    // The success in third place sets the count back to 0. Without that, the fourth heartbeat
    // would be the third failure, and the check at the start of the next round would fail.
    for (const answered of [false, false, true, false, false, false]) {
      expect(voice().status).toBe('on');
      await pass(5000);
      await (answered ? sent(BEAT).answer(session(1)) : sent(BEAT).lose());
    }
    // The service hasn't said that the session is over, so the phone still tries to end it there.
    expect([voice().status, calls()]).toEqual(['off', [LEAVE]]);
  });

  test('closes the microphone of a player who may no longer speak', async () => {
    await talk();
    await pass(5000);
    await sent(BEAT).answer(session(1, { canSpeak: false }));
    expect([voice().micOn, isFakeMicOpen()]).toEqual([false, false]);
  });

  test('continues from one screen of the table to the next, and ends if none follows', async () => {
    await talk();
    const lobby = cleanups[0];
    const game = hold();
    lobby();
    // Releasing the same hold twice must count once. Otherwise, the second call would use up the
    // hold of the match, and the voice chat would end during the next 4000 ms.
    lobby();
    await pass(4000);
    expect(voice().status).toBe('on');
    game();
    // This gap of 2000 ms without a screen is below the limit of 2500 ms, so the next screen still
    // finds the voice chat open.
    await pass(2000);
    const next = hold();
    await pass(4000);
    expect(voice().status).toBe('on');
    next();
    await pass(2499);
    expect(voice().status).toBe('on');
    await pass(1);
    expect([voice().status, isFakeMicOpen()]).toEqual(['off', false]);
  });

  test('ends at once when another table opens', async () => {
    await talk();
    cleanups[0]();
    hold('baska');
    // No time has passed since the first table closed. The period of 2500 ms applies only while no
    // other table is open.
    expect([voice().status, isFakeMicOpen()]).toEqual(['off', false]);
  });
});

describe('a network that blocks voice', () => {
  const BLOCKED_TEXT = 'Bu ağdan sesli sohbete ulaşılamıyor. Yazarak katılabilirsin.';
  const reportReachable = async (isReachable: boolean) => {
    for (const { events } of fakeVoiceEngines) events?.onReached?.(isReachable);
    await flushMicrotasks();
  };
  // Compares the engine's microphone with the one that the screen shows, because the two must not
  // differ when the channel can't be reached.
  const microphoneAndDialog = async () => [isFakeMicOpen(), voice().micOn, await dialog()];

  test('closes the microphone until the channel can be reached and the player taps again', async () => {
    await talk();
    await reportReachable(false);
    expect(await microphoneAndDialog()).toEqual([false, false, BLOCKED_TEXT]);
    // Closing the microphone sends a heartbeat at once, so the service doesn't go on counting this
    // player as a talker until the next regular one.
    expect(sent(BEAT).body).toMatchObject({ mic: false });
    // The channel still counts as unreachable, so `switchTableMic` opens the microphone and closes
    // it again straight away, with the same message.
    setTableMic(true);
    expect(await microphoneAndDialog()).toEqual([false, false, BLOCKED_TEXT]);
    // The engine has kept trying, or the player has switched to another network.
    await reportReachable(true);
    // Reaching the channel doesn't reopen the microphone by itself. The player has been told that
    // they can't be heard, so they must choose to speak again.
    expect(await microphoneAndDialog()).toEqual([false, false, null]);
    setTableMic(true);
    expect(await microphoneAndDialog()).toEqual([true, true, null]);
  });

  test("isn't reported if an established connection drops and recovers", async () => {
    await talk();
    // The first report is true, and `onReached` ignores everything after that. The engine is
    // expected to recover from a later drop on its own.
    for (const isReachable of [true, false, true]) await reportReachable(isReachable);
    expect(await microphoneAndDialog()).toEqual([true, true, null]);
  });

  test('is reported to a listener only when they want to talk', async () => {
    await listen();
    // The result is kept even though a listener gets no message. Becoming a talker stays within
    // the same attempt, so the check after the join finds it and closes the microphone.
    await reportReachable(false);
    expect(await dialog()).toBeNull();
    void joinTableVoice('masa');
    await flushMicrotasks();
    await sent(JOIN).answer(session(2));
    expect(await microphoneAndDialog()).toEqual([false, false, BLOCKED_TEXT]);
  });

  test('keeps the microphone closed when the player returns to the table, until they tap the button', async () => {
    await talk();
    await reportReachable(false);
    await dialog();
    void leaveTableVoice('unmount');
    void resumeTableVoice('masa');
    await flushMicrotasks();
    await sent(JOIN).answer(session(2));
    await reportReachable(false);
    // Closing the microphone was saved as the choice for this table, so the resumed session starts
    // with it closed. The second report then has nothing to close, and no dialog appears.
    expect(await microphoneAndDialog()).toEqual([false, false, null]);
    void leaveTableVoice();
    // A tap saves the microphone as wanted again. The new attempt also doesn't know yet whether
    // the channel can be reached, so the microphone opens until a report says otherwise.
    void joinTableVoice('masa');
    await flushMicrotasks();
    await sent(JOIN).answer(session(3));
    expect(await microphoneAndDialog()).toEqual([true, true, null]);
  });
});

describe('an open table', () => {
  test("isn't listened to automatically after the player has left its voice chat", async () => {
    await listen();
    void leaveTableVoice('user');
    await sent(LEAVE).answer({});
    // Much longer than the interval between polls, so a status request would show up here if
    // leaving by hand didn't stop automatic listening.
    await pass(30_000);
    expect(calls()).toEqual([]);
  });

  test("isn't listened to automatically on a phone in silent mode", async () => {
    fakePhoneState.silent = true;
    hold();
    await flushMicrotasks();
    await pass(600);
    await sent(STATUS).answer({ autoListen: true, speakers: 2 });
    expect(calls()).toEqual([]);
  });

  test("isn't listened to if it closes before the service responds, for example because the match has moved", async () => {
    const release = hold();
    await flushMicrotasks();
    await pass(600);
    release();
    // Two speakers would normally make the phone join. The table was released before this
    // response, so the response must be ignored.
    await sent(STATUS).answer({ autoListen: true, speakers: 2 });
    expect(calls()).toEqual([]);
  });

  test("isn't polled if it exists only on this phone", async () => {
    // Only the id differs from the tests above, in which the same 600 ms lead to a status request.
    hold('t-new-1');
    await flushMicrotasks();
    await pass(600);
    expect(calls()).toEqual([]);
  });

  test('is polled as often as the service asks for, within limits, and never again if there is no table voice chat', async () => {
    hold();
    await flushMicrotasks();
    await pass(600);
    await sent(STATUS).answer({ pollSeconds: 3, autoListen: true, speakers: 0 });
    await pass(3000);
    // An interval of 3 seconds was used as given. The 2 seconds requested here are out of range,
    // so the next poll comes after 8 seconds: nothing at 7999 ms, and the request one millisecond
    // later.
    await sent(STATUS).answer({ pollSeconds: 2, autoListen: true, speakers: 0 });
    await pass(7999);
    expect(calls()).toEqual([]);
    await pass(1);
    await sent(STATUS).answer({ error: 'not_found' }, 404);
    await pass(60_000);
    expect(calls()).toEqual([]);
  });
});

describe('a match that is played by talking', () => {
  const setConnection = (status: 'live' | 'reconnecting') => useGameSession.setState({ status });
  let stopRestoring: () => void;
  beforeEach(async () => {
    // Replaces the start from the outer `beforeEach`. With automatic listening off, the join
    // requests below come from restoring the voice chat, or from the test itself, and not from
    // polling.
    start({ autoListen: false });
    useGameSession.setState({ ...initialGameSession(), tableId: 'masa', gameType: 'gece', status: 'live' });
    await talk();
    stopRestoring = restoreVoiceOnReconnect('masa');
  });
  // Runs before the outer `afterEach`, so nothing tries to restore the voice chat while that one
  // leaves it.
  afterEach(() => {
    stopRestoring();
    useGameSession.setState(initialGameSession());
  });

  // The third loss makes the phone leave with the reason 'lost' and wait to talk again. As the
  // match is still live, a new join request is already open when this returns.
  async function loseConnection() {
    for (let beat = 0; beat < 3; beat += 1) {
      await pass(5000);
      await sent(BEAT).lose();
    }
    await sent(LEAVE).lose();
  }

  test.each<[string, (() => unknown)[]]>([
    ['has forgotten the session', [() => sent(BEAT).answer({ session: { id: 1, active: false, reason: 'lost' } })]],
    ['was unreachable for a while', Array(3).fill(() => sent(BEAT).lose())],
  ])('restores the voice chat with the same settings after the service %s', async (_how, beats) => {
    // Saved as the choice for this table, which is why the microphone is still closed after the
    // voice chat has been restored.
    setTableMic(false);
    await sent(BEAT).answer(session(1));
    setConnection('reconnecting');
    for (const beat of beats) {
      await pass(5000);
      await beat();
    }
    // A talker would normally read that the connection was lost. In a match with voice the message
    // is left out, because the voice chat comes back by itself.
    expect([voice().status, await dialog()]).toEqual(['off', null]);
    await pass(1000);
    setConnection('live');
    await flushMicrotasks();
    await sent(JOIN).answer(session(2));
    expect(voice()).toMatchObject({ status: 'on', mode: 'talk', sessionId: 2, micOn: false });
  });

  test('keeps trying to resume the voice chat, without showing an error', async () => {
    await loseConnection();
    for (let time = 0; time < 2; time += 1) {
      await sent(JOIN).lose();
      // Retries are 3000 ms apart: nothing is sent after 2999 ms, and the last millisecond sends
      // the next join.
      await pass(2999);
      expect([await dialog(), calls()]).toEqual([null, []]);
      await pass(1);
    }
    await sent(JOIN).answer(session(2));
    expect(isFakeMicOpen()).toBe(true);
  });

  async function getCall() {
    const call = { id: `arama-${player}`, role: 'callee', status: 'ringing', kind: 'voice', peer: { id: 'mert' } };
    void callActions.checkIncoming();
    await sent('GET /v1/calls/incoming').answer({ call: { ...call, serverTime: Date.now() / 1000, ringLeft: 30 } });
  }

  /** Lets a call ring just before the service responds to the phone's attempt to rejoin the voice chat. */
  async function getCallWhileRejoining() {
    // The call now owns the engine, so the session that the service grants next is given up. The
    // phone leaves with 'lost', which keeps the wish to talk until the call is declined.
    await getCall();
    await sent(JOIN).answer(session(2));
    expect([voice().status, isFakeMicOpen()]).toEqual(['off', false]);
  }

  test.each<[string, boolean, () => unknown]>([
    [
      'rejoins a lost voice chat even if automatic listening has failed too',
      true,
      async () => {
        await sent(JOIN).lose();
        // A failed listener wouldn't want to talk by itself. `leaveTableVoice` takes the wish over
        // from the previous stay, or this attempt would erase it.
        void openTableVoiceSession('masa', 'listen');
        await flushMicrotasks();
        await sent(JOIN).lose();
      },
    ],
    [
      'rejoins a lost voice chat after the player has declined a call',
      true,
      async () => {
        await getCallWhileRejoining();
        void callActions.decline();
      },
    ],
    [
      'lets the player talk as soon as automatic listening has joined, if it was just joining when the match began',
      true,
      async () => {
        await sent(JOIN).lose();
        void leaveTableVoice('unmount');
        void openTableVoiceSession('masa', 'listen');
        // The listener's join is still open, so the wish to talk has to wait for it. Once it is
        // answered, a second join request asks for the right to speak.
        void resumeTableVoice('masa');
        await flushMicrotasks();
        await sent(JOIN).answer(session(2, AS_LISTENER));
        expect(calls()).toContain(JOIN);
      },
    ],
    [
      'joins the voice chat after the player has declined a call that was ringing when the match began',
      true,
      async () => {
        await sent(JOIN).lose();
        void leaveTableVoice('unmount');
        await getCall();
        await resumeTableVoice('masa');
        // The call holds the engine, so resuming sends nothing and shows nothing. It has to
        // remember the wish, because the test only declines the call afterwards.
        expect([await dialog(), calls()]).toEqual([null, []]);
        void callActions.decline();
      },
    ],
    [
      "doesn't rejoin a lost voice chat after the player has taken a call",
      false,
      async () => {
        await getCallWhileRejoining();
        void callActions.accept();
        await flushMicrotasks();
        void callActions.hangup();
      },
    ],
    [
      "doesn't rejoin a lost voice chat after the match has moved to another window",
      false,
      async () => {
        await sent(JOIN).lose();
        appCallbacks.leaveTableVoice();
      },
    ],
    [
      "doesn't rejoin a lost voice chat after the player has used another app",
      false,
      async () => {
        await sent(JOIN).lose();
        // No session is open at this moment, so leaving for the background only clears the wish to
        // talk. Returning to the front doesn't bring it back.
        simulateAppState('back');
        simulateAppState('front');
      },
    ],
  ])('%s', async (_title, joins, interrupt) => {
    await loseConnection();
    await interrupt();
    // Covers several retry intervals of 3000 ms, so a join that is merely delayed would still be
    // noticed.
    await pass(10_000);
    expect(calls().includes(JOIN)).toBe(joins);
  });

  test("doesn't open the microphone later if a tap has failed to open it", async () => {
    void leaveTableVoice();
    await sent(LEAVE).answer({});
    void joinTableVoice('masa');
    await flushMicrotasks();
    // After a tap, the failed join ends with 'error' and not with 'lost'. So no wish to talk is
    // left that the restored connection could act on.
    await sent(JOIN).lose();
    expect(await dialog()).toBe('Sesli sohbete bağlanılamadı. Tekrar dene.');
    setConnection('reconnecting');
    setConnection('live');
    await pass(10_000);
    expect(calls()).not.toContain(JOIN);
  });

  test('checks at once whether the service still knows the session when the connection is back', async () => {
    setConnection('reconnecting');
    expect(calls()).toEqual([]);
    setConnection('live');
    // No time has passed, so this heartbeat comes from the change to 'live' and not from the
    // timer.
    expect(calls()).toEqual([BEAT]);
  });

  test.each<[string, () => unknown]>([
    ['the player', () => leaveTableVoice()],
    [
      'the service',
      async () => {
        await pass(5000);
        await sent(BEAT).answer({ session: { id: 1, active: false, reason: 'disabled' } });
      },
    ],
  ])("doesn't rejoin the voice chat after %s has ended it", async (_who, end) => {
    // Not awaited, because `leaveTableVoice` resolves only after the response to its leave
    // request, which this test never gives.
    void end();
    await flushMicrotasks();
    setConnection('reconnecting');
    setConnection('live');
    await flushMicrotasks();
    expect(calls()).not.toContain(JOIN);
  });
});

const seatStates: string[] = [];

function Seat() {
  seatStates.push(useSeatSpeaking('mert'));
  return null;
}

describe("the table's voice chat", () => {
  const ids = new Map([
    [2, 'mert'],
    [3, 'elif'],
  ]);
  const speakingIds = (...players: string[]) => Object.fromEntries(players.map((id) => [id, true as const]));

  // A report covers either the player or the others, and leaves the other side as it was. The
  // player's own entry has uid 0 or none. In the row with 28 and 27, 'mert' is added and 'elif'
  // dropped, uid 9 is skipped as unknown, and 'ben' stays although no entry mentions them.
  test.each<[string, string[], Parameters<typeof speakingFromVolumes>[1], string, string[]]>([
    ['shows the player as speaking at a volume of 18', ['mert'], [{ uid: 0, volume: 18 }], 'ben', ['mert', 'ben']],
    [
      "doesn't show the player as speaking if the microphone picks up only noise",
      ['ben', 'mert'],
      [{ volume: 90, vad: 0 }],
      'ben',
      ['mert'],
    ],
    ['ignores the volume of a closed microphone', ['ben'], [{ uid: 0, volume: 90 }], '', ['ben']],
    [
      'shows known players as speaking from a volume of 28',
      ['ben', 'elif'],
      [
        { uid: 2, volume: 28 },
        { uid: 3, volume: 27 },
        { uid: 9, volume: 99 },
      ],
      'ben',
      ['ben', 'mert'],
    ],
    ['no longer shows others as speaking when they are silent', ['ben', 'mert'], [], 'ben', ['ben']],
  ])('%s', (_situation, before, levels, ownId, after) => {
    expect(speakingFromVolumes(speakingIds(...before), levels, ids, ownId)).toEqual(speakingIds(...after));
  });

  test('keeps the same object while the same players speak', () => {
    const before = speakingIds('ben', 'mert');
    // `onVolumes` writes to the store only if it gets a different object. Reports arrive often, so
    // a new but equal object would render the seats again each time.
    expect(speakingFromVolumes(before, [{ uid: 2, volume: 200 }], ids, 'ben')).toBe(before);
  });

  test("mutes a blocked player and doesn't show them as speaking until the block is lifted", async () => {
    await talk();
    const { blockUser, unblockUser } = useAppStore.getState();
    const [engine] = fakeVoiceEngines;
    const speaks = () => {
      engine.events?.onVolumes?.([{ uid: 2, volume: 200 }]);
      return 'mert' in voice().speaking;
    };
    expect([speaks(), engine.silenced.has(2)]).toEqual([true, false]);
    blockUser('mert');
    // No engine event or heartbeat has happened since the block, so blocking itself must have
    // muted the uid.
    expect([speaks(), engine.silenced.has(2)]).toEqual([false, true]);
    // The blocked player rejoins, and the engine has unmuted them.
    engine.silenced.clear();
    engine.events?.onJoined?.(2);
    expect(engine.silenced.has(2)).toBe(true);
    unblockUser('mert');
    expect([speaks(), engine.silenced.has(2)]).toEqual([true, false]);
  });

  test('keeps a blocked player muted when they return with a new uid', async () => {
    await talk();
    const [engine] = fakeVoiceEngines;
    // Returns whether the uid was muted before and after the response that shows whose it is. An
    // unknown uid makes `onJoined` send the heartbeat that is answered here.
    const rejoin = async (uid: number, peers: object) => {
      engine.events?.onJoined?.(uid);
      const before = engine.silenced.has(uid);
      await sent(BEAT).answer({ ...session(1), peers });
      return [before, engine.silenced.has(uid)];
    };
    expect(await rejoin(3, { mert: 3 })).toEqual([false, false]);
    useAppStore.getState().blockUser('mert');
    expect(await rejoin(4, { mert: 4 })).toEqual([true, true]);
    // While somebody is blocked, uid 5 is muted as a precaution. The response shows that it
    // belongs to 'elif', who isn't blocked, so the sound comes back.
    expect(await rejoin(5, { mert: 4, elif: 5 })).toEqual([true, false]);
  });

  test('distinguishes seats of players who are speaking from those who only listen', async () => {
    await talk();
    let tree: ReactTestRenderer | undefined;
    act(() => {
      tree = create(<Seat />);
    });
    const [{ events }] = fakeVoiceEngines;
    act(() => events?.onJoined?.(2));
    act(() => events?.onVolumes?.([{ uid: 2, volume: 80 }]));
    // Reports the same speaker again at another volume. The list of states below has 'speaking'
    // only once, which shows that the seat didn't render a second time.
    act(() => events?.onVolumes?.([{ uid: 2, volume: 90 }]));
    act(() => events?.onLeft?.(2, true));
    expect(seatStates).toEqual(['off', 'listening', 'speaking', 'off']);
    act(() => tree?.unmount());
  });
});

test('the button joins the voice chat, opens its settings and reflects their changes', async () => {
  let tree!: ReactTestRenderer;
  act(() => {
    tree = create(<TableVoiceButton tableId="masa" size={36} />);
  });
  // Several nodes can carry the same label, so this takes the one that also handles the tap.
  // `find` throws unless exactly one node matches.
  const find = (label: string) =>
    tree.root.find((node) => node.props.accessibilityLabel === label && node.props.onPress);
  const tap = (label: string) => act(async () => void find(label).props.onPress());
  await tap('Masada sesli sohbete katıl');
  await act(async () => {
    await flushMicrotasks();
    await sent(JOIN).answer(session(1));
    // A player takes a moment before the next tap.
    await pass(400);
  });
  await tap('Sesli sohbet ayarları');
  expect(find('Mikrofon').props).toMatchObject({ disabled: false, 'aria-checked': true });
  await tap('Mikrofon');
  expect([find('Mikrofon').props['aria-checked'], isFakeMicOpen()]).toEqual([false, false]);
  await tap('Sesli sohbetten çık');
  // `find` has already thrown if the button to join is missing, so the comparison with null only
  // turns its result into a value for the list. An empty set of engines shows that the channel was
  // released.
  expect([find('Masada sesli sohbete katıl') !== null, fakeVoiceEngines.size]).toEqual([true, 0]);
  act(() => tree.unmount());
});
