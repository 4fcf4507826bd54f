import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { parseCallConfig, useCallConfig } from '../../core/callConfig';
import { signedIn } from '../../core/service/fakePlayer';
import { initialGameSession, useGameSession } from '../../core/service/gameSession';
import { useAppStore } from '../../core/store';
import type { TableGame } from '../../core/store/tableGame';
import { followMatch } from '../../core/store/tables/followMatch';
import { fakeTap } from '../../ui/fakeTap';
import '../../voice/CallHost';
import {
  bringApp,
  engines,
  freshPhone,
  type HeldRequest,
  holdRequests,
  microphoneOpen,
  settle,
  waiting,
} from '../../voice/fakeVoice';
import { leaveTableVoice, useTableVoice } from '../../voice/tableSession';
import { HOLD_GRACE_MS } from '../../voice/tableVoiceHolds';
import { type SocialVoiceState, useSocialVoice } from './socialVoice';
import { DARK_TONE } from './tones';
import { MicButton, micLook } from './VoiceControls';

jest.mock('../../platform/voiceEngine', () => require('../../voice/fakeVoice').voiceEngineModule);
jest.mock('../../platform/permissions', () => require('../../voice/fakeVoice').permissionsModule);
jest.mock('../../platform/appState', () => require('../../voice/fakeVoice').appStateModule);
jest.mock('../../platform/callService', () => require('../../voice/fakeVoice').callServiceModule);

let page: ReactTestRenderer;
afterEach(async () => {
  await act(async () => page?.unmount());
  void leaveTableVoice('sign-out');
  jest.useRealTimers();
});

const JOIN = 'POST /v1/tables/masa/voice';
const JOINED = {
  session: { id: 1, active: true, canSpeak: true, mayTalk: true, listen: false, beatSeconds: 5 },
  agora: { appId: '', token: 't', channel: 'masa', uid: 1 },
  peers: { ben: 1 },
};

let voice!: SocialVoiceState;
let held: HeldRequest[];

function Table({ canTalk = true, hasButton = true }) {
  voice = useSocialVoice('masa', canTalk);
  return hasButton ? <MicButton voice={voice} tone={DARK_TONE} size={76} /> : null;
}

describe('the microphone', () => {
  const says = () => micLook(voice, 'Elendin')?.text;
  const show = (props: object = {}) => act(async () => page.update(<Table {...props} />));

  beforeEach(async () => {
    jest.useFakeTimers();
    freshPhone();
    signedIn({ id: 'ben', isGuest: false });
    useCallConfig.setState(parseCallConfig({ ready: true, table: { ready: true, speakers: 'all' } }));
    held = holdRequests();
    await act(async () => {
      page = create(<Table />);
      await settle();
    });
    expect(says()).toBe('Bağlanıyor…');
    await act(async () => waiting(held, JOIN).answer(JOINED));
    expect([says(), microphoneOpen()]).toEqual(['Mikrofonun açık', true]);
  });

  test('is closed to whoever is out, and stays closed until it is opened by hand', async () => {
    await show({ canTalk: false });
    expect([says(), microphoneOpen()]).toEqual(['Elendin', false]);
    await act(async () => voice.toggleMic());
    expect(microphoneOpen()).toBe(false);
    await show();
    expect(says()).toBe('Mikrofonun kapalı');
    await act(async () => voice.toggleMic());
    expect(microphoneOpen()).toBe(true);
  });

  test('is closed by two hasty taps, and opened by a later one', async () => {
    const tap = () =>
      act(async () => fakeTap(page.root.findAllByProps({ accessibilityRole: 'button' })[0].props.onPress));
    await tap();
    await act(async () => jest.advanceTimersByTime(100));
    await tap();
    expect([says(), microphoneOpen()]).toEqual(['Mikrofonun kapalı', false]);
    await act(async () => jest.advanceTimersByTime(400));
    await tap();
    expect(microphoneOpen()).toBe(true);
  });

  test.each<[string, () => void, string]>([
    ['open', () => undefined, 'Mikrofonun açık'],
    ['closed', () => voice.toggleMic(), 'Mikrofonun kapalı'],
    ['held to talk', () => voice.setPtt(true), 'Basılı tut, konuş'],
  ])('of whoever was out is as before (%s) when the next match begins', async (_how, choose, after) => {
    await act(async () => choose());
    await act(async () => voice.pressIn());
    await show({ canTalk: false });
    await act(async () => page.unmount());
    await act(async () => {
      page = create(<Table />);
    });
    expect([says(), microphoneOpen()]).toEqual([after, after === 'Mikrofonun açık']);
  });

  test.each<[string, () => unknown]>([
    ['the finger goes', () => act(async () => voice.pressOut())],
    ['the button goes', () => show({ hasButton: false })],
    ['the app goes to the background', () => act(async () => bringApp('back'))],
    ['the player is out', () => show({ canTalk: false })],
    ['the table closes', () => act(async () => page.unmount())],
  ])('is open while it is held, and closed when %s', async (_what, go) => {
    await act(async () => voice.setPtt(true));
    expect([says(), microphoneOpen()]).toEqual(['Basılı tut, konuş', false]);
    await act(async () => voice.toggleListen());
    await act(async () => voice.pressIn());
    expect([says(), microphoneOpen()]).toEqual(['Konuşuyorsun', true]);
    await go();
    expect(microphoneOpen()).toBe(false);
  });

  const stays = () => undefined;
  const ends = () => useTableVoice.setState(useTableVoice.getInitialState());
  test.each<[string, string, () => void, () => void, string]>([
    ['open', 'was made small', () => undefined, stays, 'Mikrofonun açık'],
    ['closed', 'was made small', () => voice.toggleMic(), stays, 'Mikrofonun kapalı'],
    ['held to talk', 'was made small', () => voice.setPtt(true), stays, 'Basılı tut, konuş'],
    ['closed', 'has ended with the app', () => voice.toggleMic(), ends, 'Mikrofonun kapalı'],
    ['held to talk', 'has ended with the app', () => voice.setPtt(true), ends, 'Basılı tut, konuş'],
  ])('is as the player has left it (%s) when a table that %s comes back', async (_how, _why, choose, app, after) => {
    await act(async () => choose());
    expect(says()).toBe(after);
    await act(async () => page.unmount());
    await act(async () => jest.advanceTimersByTime(HOLD_GRACE_MS));
    expect(engines.size).toBe(0);
    app();

    await act(async () => {
      page = create(<Table />);
      await settle();
    });
    await act(async () => waiting(held, JOIN).answer(JOINED));
    expect([says(), microphoneOpen()]).toEqual([after, after === 'Mikrofonun açık']);
  });

  test('goes with the match to the player’s other window at once, and comes back with it', async () => {
    const game = { tableId: 'masa', phase: 'playing', players: [] } as unknown as TableGame;
    useAppStore.setState({ game });
    useGameSession.setState({ ...initialGameSession(), tableId: 'masa' });
    const match = { tableId: 'masa', connect: () => {}, hasResults: () => false };
    const service = followMatch(useAppStore, match, {
      onView: () => {},
      onEnd: () => {},
      onStatus: () => {},
      onRemoved: (removed) => useGameSession.setState({ removed }),
    });
    await act(async () => service.onRemoved?.('elsewhere'));
    expect(engines.size).toBe(0);
    await waiting(held, `${JOIN}/leave`).answer({});
    // Not even to listen: a player has one voice, and it would be taken from the other window.
    await act(async () => jest.advanceTimersByTimeAsync(30_000));
    expect(held.filter(({ call }) => call.startsWith(JOIN) || call.includes('/voice/status'))).toEqual([]);

    await act(async () => {
      useGameSession.setState({ removed: null });
      await settle();
    });
    await act(async () => waiting(held, JOIN).answer(JOINED));
    expect(microphoneOpen()).toBe(true);
  });
});
