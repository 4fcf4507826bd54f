import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { closeAlert, currentAlert, mountAlertHost } from '../core/alert';
import { parseCallConfig, useCallConfig } from '../core/callConfig';
import { signedIn } from '../core/service/fakePlayer';
import { initialGameSession, useGameSession } from '../core/service/gameSession';
import { useAppStore } from '../core/store';
import type { Table, User } from '../core/store/records';
import { plainStore } from '../platform/plainStore';
import './CallHost';
import {
  bringApp,
  engines,
  freshPhone,
  type HeldRequest,
  holdRequests,
  microphoneOpen,
  permissionsModule,
  phone,
  settle,
  waiting,
} from './fakeVoice';
import { speakingFromVolumes } from './speaking';
import { TableVoiceButton } from './TableVoiceButton';
import { choose } from './tableChoice';
import { leaveTableVoice, setTableListen, setTableMic, useTableVoice } from './tableSession';
import { joinTableVoice, keepTableVoice, resumeTableVoice, useSeatSpeaking } from './tableVoice';
import { holdTableVoice, setTableAutoListen } from './tableVoiceHolds';

jest.mock('../platform/voiceEngine', () => require('./fakeVoice').voiceEngineModule);
jest.mock('../platform/permissions', () => require('./fakeVoice').permissionsModule);
jest.mock('../platform/appState', () => require('./fakeVoice').appStateModule);
jest.mock('../platform/callService', () => require('./fakeVoice').callServiceModule);

const JOIN = 'POST /v1/tables/masa/voice';
const BEAT = `${JOIN}/beat`;
const LEAVE = `${JOIN}/leave`;
const STATUS = 'GET /v1/tables/masa/voice/status';

let held: HeldRequest[];
let player = 0;
const sent = (call: string) => waiting(held, call);
const calls = () => held.map(({ call }) => call);
const voice = useTableVoice.getState;
const close: (() => void)[] = [];

function start(table: object = {}, user: Partial<User> = {}) {
  freshPhone();
  player += 1;
  signedIn({ id: `ben-${player}`, ...user });
  const settings = { ready: true, speakers: 'all', perMin: 0, autoListen: true, ...table };
  useCallConfig.setState(parseCallConfig({ ready: true, appId: '0'.repeat(32), table: settings }));
  held = holdRequests();
}

const session = (id: number, changes: object = {}) => ({
  session: { id, active: true, canSpeak: 1, mayTalk: true, listen: false, beatSeconds: 5, ...changes },
  agora: { appId: '0'.repeat(32), token: 't', channel: 'masa', uid: 1 },
  peers: { [`ben-${player}`]: 1, mert: 2 },
});
const LISTENS = { listen: true, canSpeak: false };

async function pass(ms: number) {
  jest.advanceTimersByTime(ms);
  await settle();
}

function hold(tableId = 'masa') {
  const release = holdTableVoice(tableId);
  close.push(release);
  return release;
}

/** What the dialog on screen says; then it is answered. */
async function dialog(button?: string) {
  const alert = currentAlert();
  if (!alert) return null;
  closeAlert(alert, alert.buttons.find(({ text }) => text === button) ?? alert.buttons[0]);
  await settle();
  return alert.message;
}

async function talk(changes?: object) {
  hold();
  void joinTableVoice('masa');
  await settle();
  await sent(JOIN).answer(session(1, changes));
}

/** Somebody talks at the table, and the player hears it without doing anything. */
async function listen() {
  hold();
  await settle();
  await pass(600);
  await sent(STATUS).answer({ pollSeconds: 8, autoListen: true, speakers: 1 });
  await sent(JOIN).answer(session(1, LISTENS));
  expect([voice().status, voice().mode, microphoneOpen()]).toEqual(['on', 'listen', false]);
}

beforeAll(() => {
  jest.useFakeTimers();
  mountAlertHost();
});
beforeEach(() => start());
afterEach(async () => {
  void leaveTableVoice();
  for (const release of close.splice(0)) release();
  await pass(3000);
  while (currentAlert()) await dialog();
});

describe('joining', () => {
  test.each<[string, object, Partial<User>, string]>([
    ['not offered', { ready: false }, {}, 'Masada sesli sohbet yakında.'],
    ['a guest', {}, { isGuest: true }, 'Masada sesli sohbet için hesabınla giriş yapman gerekiyor.'],
  ])('is refused: %s', async (_situation, table, user, text) => {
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
  ])('that the service refuses with "%s" says why', async (error, text) => {
    hold();
    void joinTableVoice('masa');
    await settle();
    await sent(JOIN).answer({ error }, 404);
    expect([await dialog(), voice().status]).toEqual([text, 'off']);
  });

  test('asks whoever has refused the microphone again only when they tap, not each time the table opens', async () => {
    const asked = jest.spyOn(permissionsModule.permissions, 'request');
    phone.permission = Promise.resolve('denied');
    hold();
    for (const join of [resumeTableVoice, resumeTableVoice, joinTableVoice, resumeTableVoice]) await join('masa');
    expect([asked.mock.calls.length, calls()]).toEqual([2, []]);
    // Allowed in the phone's settings meanwhile.
    phone.permission = null;
    void resumeTableVoice('masa');
    await settle();
    await sent(JOIN).answer(session(1));
    expect(microphoneOpen()).toBe(true);
  });

  test('leads whoever has refused the microphone for good to the settings when they tap, not at each new table', async () => {
    phone.permission = Promise.resolve('never');
    hold();
    await resumeTableVoice('masa');
    expect(await dialog()).toBeNull();
    await joinTableVoice('masa');
    expect(await dialog()).toMatch('telefonun ayarlarından');
  });

  test('costs nothing before the player has agreed to the price', async () => {
    start({ perMin: 1500 });
    hold();
    void joinTableVoice('masa');
    void joinTableVoice('masa');
    await settle();
    expect(await dialog('Vazgeç')).toBe('Sesli sohbet dakikası 1.5K çip. Açık kaldığı sürece her dakika düşer.');
    expect([currentAlert(), calls()]).toEqual([undefined, []]);
    void joinTableVoice('masa');
    await settle();
    await dialog('Aç');
    expect(calls()).toEqual([JOIN]);
  });

  test('opens the microphone only for those who may speak', async () => {
    await talk();
    expect([voice().status, voice().micOn, microphoneOpen()]).toEqual(['on', true, true]);
    void leaveTableVoice();
    await pass(0);
    start({ speakers: 'vip' });
    await talk({ canSpeak: false, mayTalk: false });
    expect([voice().status, microphoneOpen()]).toEqual(['on', false]);
    expect(await dialog()).toBe('Bu masada yalnız VIP oyuncular konuşabiliyor. Sen dinleyebilirsin.');
    setTableMic(true);
    expect([microphoneOpen(), calls()]).toEqual([false, []]);
  });

  test.each([
    ['stays closed in a match of whoever holds a button to talk', null, false],
    ['opens in the lobby, where there is no such button', { id: 'masa' } as Table, true],
  ])('by a tap: the microphone %s', async (_how, lobbyTable, isOpen) => {
    useAppStore.setState({ lobbyTable });
    choose('masa', { ptt: true });
    await talk();
    expect([voice().status, microphoneOpen()]).toEqual(['on', isOpen]);
    void leaveTableVoice('sign-out');
    useAppStore.setState({ lobbyTable: null });
  });

  test('does not open a table that closed while the phone asked for the microphone', async () => {
    let allow = (_answer: 'granted') => {};
    phone.permission = new Promise((resolve) => {
      allow = resolve;
    });
    const release = hold();
    void joinTableVoice('masa');
    await settle();
    release();
    await pass(3000);
    allow('granted');
    await settle();
    expect(calls()).toEqual([]);
  });
});

describe('a listener', () => {
  test('becomes a talker in the same channel, and goes on listening when refused', async () => {
    await listen();
    const [engine] = engines;
    void joinTableVoice('masa');
    await settle();
    await sent(JOIN).answer({ error: 'chips' }, 409);
    expect([await dialog(), voice().status, voice().mode]).toEqual([
      'Sesli sohbet için bakiyen yetmiyor.',
      'on',
      'listen',
    ]);
    setTableListen(false);
    void joinTableVoice('masa');
    await settle();
    await sent(JOIN).answer(session(2));
    expect(voice()).toMatchObject({ mode: 'talk', sessionId: 2, micOn: true, listenOn: true, busy: false });
    expect([[...engines], engine.othersMuted, microphoneOpen()]).toEqual([[engine], false, true]);
  });

  test('listens anew when no answer tells whether the service has a talker now', async () => {
    await listen();
    void joinTableVoice('masa');
    await settle();
    await sent(JOIN).lose();
    expect(await dialog()).toBe('Sesli sohbete bağlanılamadı. Tekrar dene.');
    expect(sent(JOIN).body).toEqual({ listen: true });
    await sent(JOIN).answer(session(3, LISTENS));
    expect([voice().status, voice().mode, microphoneOpen()]).toEqual(['on', 'listen', false]);
  });

  test('talks in the match that begins as soon as there is a line, and reads nothing meanwhile', async () => {
    useGameSession.setState({ ...initialGameSession(), tableId: 'masa', gameType: 'gece', status: 'live' });
    close.push(keepTableVoice('masa'), () => useGameSession.setState(initialGameSession()));
    await listen();
    void resumeTableVoice('masa');
    await settle();
    await sent(JOIN).lose();
    expect(await dialog()).toBe(null);
    await sent(JOIN).answer(session(2));
    expect([voice().mode, microphoneOpen()]).toEqual(['talk', true]);
  });

  test('can talk though the phone counts its own question as leaving the app', async () => {
    await listen();
    let allow = (_answer: 'granted') => {};
    phone.permission = new Promise((resolve) => {
      allow = resolve;
    });
    void joinTableVoice('masa');
    await settle();
    bringApp('back');
    expect(voice().status).toBe('off');
    allow('granted');
    await settle();
    bringApp('front');
    await sent(JOIN).answer(session(2));
    expect([voice().mode, microphoneOpen()]).toEqual(['talk', true]);
  });

  test('is let go when nobody has talked for a while', async () => {
    await listen();
    const left: number[] = [];
    for (let poll = 1; poll <= 6; poll += 1) {
      await pass(8000);
      const speakers = poll === 2 ? 1 : 0;
      await held.find(({ call }) => call === STATUS)?.answer({ autoListen: true, speakers });
      while (calls().includes(BEAT)) await sent(BEAT).answer(session(1, LISTENS));
      if (voice().status === 'off') left.push(poll);
    }
    // Quiet from the third poll on, and twenty seconds end with the sixth.
    expect(left).toEqual([6]);
  });

  test('who switches it off is not joined by itself any more, also after a restart', async () => {
    await listen();
    void setTableAutoListen(false);
    await settle();
    expect(voice()).toMatchObject({ status: 'off', autoOff: true });
    expect(await plainStore.get(`tableVoice:autoListenOff:v1:ben-${player}`)).toBe('1');
    await pass(30_000);
    expect(calls()).toEqual([]);
    void setTableAutoListen(true);
    await pass(0);
    expect(calls()).toEqual([STATUS]);
  });
});

describe('a stay', () => {
  test('sends one beat at a time, and one more for whatever happened meanwhile', async () => {
    await talk();
    await pass(5000);
    setTableMic(false);
    setTableMic(true);
    setTableMic(false);
    expect(held.map(({ call, body }) => [call, body])).toEqual([[BEAT, { session: 1, mic: true }]]);
    await sent(BEAT).answer(session(1));
    expect(held.map(({ call, body }) => [call, body])).toEqual([[BEAT, { session: 1, mic: false }]]);
    await sent(BEAT).answer(session(1));
    expect(calls()).toEqual([]);
  });

  test.each([
    ['chips', 'Çipin bittiği için masadaki sesli sohbet kapandı.'],
    ['disabled', 'Masada sesli sohbet şu an kapalı.'],
    ['something else', null],
  ])('that the service ends for "%s" tells the talker', async (reason, text) => {
    await talk();
    await pass(5000);
    await sent(BEAT).answer({ session: { id: 1, active: false, reason } });
    expect([voice().status, engines.size, calls(), await dialog()]).toEqual(['off', 0, [], text]);
  });

  test('goes over to another window of the player without a word, and is not fetched back', async () => {
    await talk();
    await pass(5000);
    await sent(BEAT).answer({ session: { id: 1, active: false, reason: 'elsewhere' } });
    expect([await dialog(), voice().status, microphoneOpen()]).toEqual([null, 'off', false]);
    await pass(5000);
    expect(calls()).toEqual([]);
  });

  test('ends after three lost beats in a row', async () => {
    await talk();
    for (const answered of [false, false, true, false, false, false]) {
      expect(voice().status).toBe('on');
      await pass(5000);
      await (answered ? sent(BEAT).answer(session(1)) : sent(BEAT).lose());
    }
    expect([voice().status, calls()]).toEqual(['off', [LEAVE]]);
  });

  test('closes the microphone of a player who may no longer speak', async () => {
    await talk();
    await pass(5000);
    await sent(BEAT).answer(session(1, { canSpeak: false }));
    expect([voice().micOn, microphoneOpen()]).toEqual([false, false]);
  });

  test('goes on from one screen of the table to the next, and ends when none follows', async () => {
    await talk();
    const lobby = close[0];
    const game = hold();
    lobby();
    lobby();
    await pass(4000);
    expect(voice().status).toBe('on');
    game();
    await pass(2000);
    const next = hold();
    await pass(4000);
    expect(voice().status).toBe('on');
    next();
    await pass(2499);
    expect(voice().status).toBe('on');
    await pass(1);
    expect([voice().status, microphoneOpen()]).toEqual(['off', false]);
  });

  test('ends at once when another table opens', async () => {
    await talk();
    close[0]();
    hold('baska');
    expect([voice().status, microphoneOpen()]).toEqual(['off', false]);
  });
});

describe('a network that lets no voice through', () => {
  const NO_WAY = 'Bu ağdan sesli sohbete ulaşılamıyor. Yazarak katılabilirsin.';
  const reach = async (isThere: boolean) => {
    for (const { events } of engines) events?.onReached?.(isThere);
    await settle();
  };
  const heard = async () => [microphoneOpen(), voice().micOn, await dialog()];

  test('closes the microphone, and the tap opens it once there is a way', async () => {
    await talk();
    await reach(false);
    expect(await heard()).toEqual([false, false, NO_WAY]);
    expect(sent(BEAT).body).toMatchObject({ mic: false });
    setTableMic(true);
    expect(await heard()).toEqual([false, false, NO_WAY]);
    // The engine has gone on trying, or the player has gone over to another network.
    await reach(true);
    expect(await heard()).toEqual([false, false, null]);
    setTableMic(true);
    expect(await heard()).toEqual([true, true, null]);
  });

  test('is not told of a line that breaks later and comes back by itself', async () => {
    await talk();
    for (const isThere of [true, false, true]) await reach(isThere);
    expect(await heard()).toEqual([true, true, null]);
  });

  test('is told of to a listener only when they want to talk', async () => {
    await listen();
    await reach(false);
    expect(await dialog()).toBeNull();
    void joinTableVoice('masa');
    await settle();
    await sent(JOIN).answer(session(2));
    expect(await heard()).toEqual([false, false, NO_WAY]);
  });

  test('leaves the microphone closed at this table, also when it opens again, until the player taps', async () => {
    await talk();
    await reach(false);
    await dialog();
    void leaveTableVoice('unmount');
    void resumeTableVoice('masa');
    await settle();
    await sent(JOIN).answer(session(2));
    await reach(false);
    expect(await heard()).toEqual([false, false, null]);
    void leaveTableVoice();
    void joinTableVoice('masa');
    await settle();
    await sent(JOIN).answer(session(3));
    expect(await heard()).toEqual([true, true, null]);
  });
});

describe('a table that is held', () => {
  test('is not heard again by itself once it was left by hand', async () => {
    await listen();
    void leaveTableVoice('user');
    await sent(LEAVE).answer({});
    await pass(30_000);
    expect(calls()).toEqual([]);
  });

  test('is not heard by itself on a silenced phone', async () => {
    phone.silent = true;
    hold();
    await settle();
    await pass(600);
    await sent(STATUS).answer({ autoListen: true, speakers: 2 });
    expect(calls()).toEqual([]);
  });

  test('is not asked about when only this phone knows it', async () => {
    hold('t-new-1');
    await settle();
    await pass(600);
    expect(calls()).toEqual([]);
  });

  test('is asked about as often as the service likes, and never again once it has no table voice', async () => {
    hold();
    await settle();
    await pass(600);
    await sent(STATUS).answer({ pollSeconds: 3, autoListen: true, speakers: 0 });
    await pass(3000);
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
  const line = (status: 'live' | 'reconnecting') => useGameSession.setState({ status });
  let hangUp: () => void;
  beforeEach(async () => {
    useGameSession.setState({ ...initialGameSession(), tableId: 'masa', gameType: 'gece', status: 'live' });
    await talk();
    hangUp = keepTableVoice('masa');
  });
  afterEach(() => {
    hangUp();
    useGameSession.setState(initialGameSession());
  });

  test.each<[string, (() => unknown)[]]>([
    ['forgot it', [() => sent(BEAT).answer({ session: { id: 1, active: false, reason: 'lost' } })]],
    ['was away for long', Array(3).fill(() => sent(BEAT).lose())],
  ])('has its voices back by themselves, as they were, after the service %s', async (_how, beats) => {
    setTableMic(false);
    await sent(BEAT).answer(session(1));
    line('reconnecting');
    for (const beat of beats) {
      await pass(5000);
      await beat();
    }
    expect([voice().status, await dialog()]).toEqual(['off', null]);
    await pass(1000);
    line('live');
    await settle();
    await sent(JOIN).answer(session(2));
    expect(voice()).toMatchObject({ status: 'on', mode: 'talk', sessionId: 2, micOn: false });
  });

  test('waits without a word for a line to come back on, also when it breaks twice', async () => {
    for (let beat = 0; beat < 3; beat += 1) {
      await pass(5000);
      await sent(BEAT).lose();
    }
    await sent(LEAVE).lose();
    for (let time = 0; time < 2; time += 1) {
      await sent(JOIN).lose();
      await pass(2999);
      expect([await dialog(), calls()]).toEqual([null, []]);
      await pass(1);
    }
    await sent(JOIN).answer(session(2));
    expect(microphoneOpen()).toBe(true);
  });

  test('opens no microphone later that a tap could not open', async () => {
    void leaveTableVoice();
    await sent(LEAVE).answer({});
    void joinTableVoice('masa');
    await settle();
    await sent(JOIN).lose();
    expect(await dialog()).toBe('Sesli sohbete bağlanılamadı. Tekrar dene.');
    line('reconnecting');
    line('live');
    await pass(10_000);
    expect(calls()).not.toContain(JOIN);
  });

  test('asks at once whether the service still knows the voice when the line is back', async () => {
    line('reconnecting');
    expect(calls()).toEqual([]);
    line('live');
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
  ])('stays silent when %s has ended the voice', async (_who, end) => {
    void end();
    await settle();
    line('reconnecting');
    line('live');
    await settle();
    expect(calls()).not.toContain(JOIN);
  });
});

const marks: string[] = [];

function Seat() {
  marks.push(useSeatSpeaking('mert'));
  return null;
}

describe('speaking', () => {
  const ids = new Map([
    [2, 'mert'],
    [3, 'elif'],
  ]);
  const on = (...players: string[]) => Object.fromEntries(players.map((id) => [id, true as const]));

  test.each<[string, string[], Parameters<typeof speakingFromVolumes>[1], string, string[]]>([
    ['the own voice', ['mert'], [{ uid: 0, volume: 18 }], 'ben', ['mert', 'ben']],
    ['noise at the own microphone', ['ben', 'mert'], [{ volume: 90, vad: 0 }], 'ben', ['mert']],
    ['a closed microphone', ['ben'], [{ uid: 0, volume: 90 }], '', ['ben']],
    [
      'others',
      ['ben', 'elif'],
      [
        { uid: 2, volume: 28 },
        { uid: 3, volume: 27 },
        { uid: 9, volume: 99 },
      ],
      'ben',
      ['ben', 'mert'],
    ],
    ['silence of the others', ['ben', 'mert'], [], 'ben', ['ben']],
  ])('%s', (_situation, before, levels, ownId, after) => {
    expect(speakingFromVolumes(on(...before), levels, ids, ownId)).toEqual(on(...after));
  });

  test('the same speakers draw nothing again', () => {
    const before = on('ben', 'mert');
    expect(speakingFromVolumes(before, [{ uid: 2, volume: 200 }], ids, 'ben')).toBe(before);
  });

  test('of somebody whom the player blocks is heard no more, nor marked, until the block is lifted', async () => {
    await talk();
    const { blockUser, unblockUser } = useAppStore.getState();
    const [engine] = engines;
    const speaks = () => {
      engine.events?.onVolumes?.([{ uid: 2, volume: 200 }]);
      return 'mert' in voice().speaking;
    };
    expect([speaks(), engine.silenced.has(2)]).toEqual([true, false]);
    blockUser('mert');
    expect([speaks(), engine.silenced.has(2)]).toEqual([false, true]);
    // The engine forgets it with each voice that comes anew.
    engine.silenced.clear();
    engine.events?.onJoined?.(2);
    expect(engine.silenced.has(2)).toBe(true);
    unblockUser('mert');
    expect([speaks(), engine.silenced.has(2)]).toEqual([true, false]);
  });

  test('of somebody blocked is not heard either when they leave the voice and come back', async () => {
    await talk();
    const [engine] = engines;
    const comeBack = async (uid: number, peers: object) => {
      engine.events?.onJoined?.(uid);
      const before = engine.silenced.has(uid);
      await sent(BEAT).answer({ ...session(1), peers });
      return [before, engine.silenced.has(uid)];
    };
    expect(await comeBack(3, { mert: 3 })).toEqual([false, false]);
    useAppStore.getState().blockUser('mert');
    expect(await comeBack(4, { mert: 4 })).toEqual([true, true]);
    expect(await comeBack(5, { mert: 4, elif: 5 })).toEqual([true, false]);
  });

  test('marks the seats of those who talk and of those who are there', async () => {
    await talk();
    let tree: ReactTestRenderer | undefined;
    act(() => {
      tree = create(<Seat />);
    });
    const [{ events }] = engines;
    act(() => events?.onJoined?.(2));
    act(() => events?.onVolumes?.([{ uid: 2, volume: 80 }]));
    act(() => events?.onVolumes?.([{ uid: 2, volume: 90 }]));
    act(() => events?.onLeft?.(2, true));
    expect(marks).toEqual(['off', 'listening', 'speaking', 'off']);
    act(() => tree?.unmount());
  });
});

test('the button joins, opens its settings, and follows what they change', async () => {
  let tree!: ReactTestRenderer;
  act(() => {
    tree = create(<TableVoiceButton tableId="masa" size={36} />);
  });
  const find = (label: string) =>
    tree.root.find((node) => node.props.accessibilityLabel === label && node.props.onPress);
  const tap = (label: string) => act(async () => void find(label).props.onPress());
  await tap('Masada sesli sohbete katıl');
  await act(async () => {
    await settle();
    await sent(JOIN).answer(session(1));
    // Sooner it would be the second half of a double tap.
    await pass(400);
  });
  await tap('Sesli sohbet ayarları');
  expect(find('Mikrofon').props).toMatchObject({ disabled: false, 'aria-checked': true });
  await tap('Mikrofon');
  expect([find('Mikrofon').props['aria-checked'], microphoneOpen()]).toEqual([false, false]);
  await tap('Sesli sohbetten çık');
  expect([find('Masada sesli sohbete katıl') !== null, engines.size]).toEqual([true, 0]);
  act(() => tree.unmount());
});
