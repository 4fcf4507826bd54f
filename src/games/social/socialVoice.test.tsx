/*
 * Runs the voice hook inside a minimal table and checks the microphone from two sides: the label
 * that `micLook` derives from the hook's state, and whether the fake engine's microphone is really
 * open. Each render puts the hook's result in `voice`, and the tests act through it or through the
 * rendered button. Server requests are held until a test answers them, so a join can be observed
 * halfway. Time is faked as well, which lets the tests step over the grace period without waiting.
 */
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { parseCallConfig, useCallConfig } from '../../core/callConfig';
import { fakeSignIn } from '../../core/service/fakePlayer';
import { initialGameSession, useGameSession } from '../../core/service/gameSession';
import { useAppStore } from '../../core/store';
import type { CurrentGame } from '../../core/store/currentGame';
import { createMatchListener } from '../../core/store/tables/matchListener';
import { simulateTap } from '../../ui/simulateTap';
import '../../voice/CallHost';
import {
  fakeVoiceEngines,
  findHeldRequest,
  flushMicrotasks,
  type HeldRequest,
  holdRequests,
  isFakeMicOpen,
  resetFakeVoice,
  simulateAppState,
} from '../../voice/fakeVoice';
import { leaveTableVoice, useTableVoice } from '../../voice/tableSession';
import { HOLD_GRACE_MS } from '../../voice/tableVoiceHolds';
import { type SocialVoiceState, useSocialVoice } from './socialVoice';
import { DARK_TONE } from './tones';
import { MicButton, micLook } from './VoiceControls';

// Jest hoists these calls above the imports, so each factory has to `require` the fakes itself.
// All four take them from one module, whose state the imported helpers read and change.
jest.mock('../../platform/voiceEngine', () => require('../../voice/fakeVoice').fakeVoiceEngineModule);
jest.mock('../../platform/permissions', () => require('../../voice/fakeVoice').fakePermissionsModule);
jest.mock('../../platform/appState', () => require('../../voice/fakeVoice').fakeAppStateModule);
jest.mock('../../platform/nativeCall', () => require('../../voice/fakeVoice').fakeNativeCallModule);

let page: ReactTestRenderer;
// Unmounting comes first, while the timers are still fake, so that the hook's cleanup runs before
// voice is left. A test may have replaced `page`, so this unmounts the latest one.
afterEach(async () => {
  await act(async () => page?.unmount());
  void leaveTableVoice('sign-out');
  jest.useRealTimers();
});

/**
 * Also serves as a prefix: the leave request is this text followed by `/leave`.
 */
const JOIN = 'POST /v1/tables/masa/voice';
/**
 * Grants a session in which the player may talk. The uid 1 under `peers` matches the one under
 * `agora`, and `ben` is the id that signs in below.
 */
const JOINED = {
  session: { id: 1, active: true, canSpeak: true, mayTalk: true, listen: false, beatSeconds: 5 },
  agora: { appId: '', token: 't', channel: 'masa', uid: 1 },
  peers: { ben: 1 },
};

/**
 * Read this at the moment of use. Every render replaces it, and an older copy's `toggleMic` would
 * still act on the old `micOn`.
 */
let voice!: SocialVoiceState;
let heldRequests: HeldRequest[];

/**
 * Without the button the hook stays mounted, so losing the button can be tested separately from
 * closing the table.
 */
function Table({ canTalk = true, hasButton = true }) {
  voice = useSocialVoice('masa', canTalk);
  return hasButton ? <MicButton voice={voice} tone={DARK_TONE} size={76} /> : null;
}

describe('the microphone', () => {
  const micText = () => micLook(voice, 'Elendin')?.text;
  // Updates the same page, so the hook keeps its refs. Props that are left out return to their
  // defaults: `show()` lets the player talk again.
  const show = (props: object = {}) => act(async () => page.update(<Table {...props} />));

  // The sign-in, the configuration and the request holder must be in place before the table
  // mounts, because the hook joins on mount, and only for a player who isn't a guest while table
  // voice is ready.
  beforeEach(async () => {
    jest.useFakeTimers();
    resetFakeVoice();
    fakeSignIn({ id: 'ben', isGuest: false });
    useCallConfig.setState(parseCallConfig({ ready: true, table: { ready: true, speakers: 'all' } }));
    heldRequests = holdRequests();
    await act(async () => {
      page = create(<Table />);
      await flushMicrotasks();
    });
    expect(micText()).toBe('Bağlanıyor…');
    await act(async () => findHeldRequest(heldRequests, JOIN).answer(JOINED));
    expect([micText(), isFakeMicOpen()]).toEqual(['Mikrofonun açık', true]);
  });

  test('is off for a player who is out, and stays off until they turn it on', async () => {
    await show({ canTalk: false });
    expect([micText(), isFakeMicOpen()]).toEqual(['Elendin', false]);
    // Has no effect, because both branches of `toggleMic` require `canTalk`.
    await act(async () => voice.toggleMic());
    expect(isFakeMicOpen()).toBe(false);
    // The hook remembers that it already joined this table, so regaining `canTalk` doesn't resume
    // voice by itself.
    await show();
    expect(micText()).toBe('Mikrofonun kapalı');
    await act(async () => voice.toggleMic());
    expect(isFakeMicOpen()).toBe(true);
  });

  test('is turned off by a quick double tap, and on by a later tap', async () => {
    // Looks the button up for each tap, to get the `onPress` of the latest render.
    const tap = () =>
      act(async () => simulateTap(page.root.findAllByProps({ accessibilityRole: 'button' })[0].props.onPress));
    await tap();
    await act(async () => jest.advanceTimersByTime(100));
    await tap();
    expect([micText(), isFakeMicOpen()]).toEqual(['Mikrofonun kapalı', false]);
    // The second tap came 100 ms after the first and was ignored. This one comes 500 ms after the
    // first and counts.
    await act(async () => jest.advanceTimersByTime(400));
    await tap();
    expect(isFakeMicOpen()).toBe(true);
  });

  test.each<[string, () => void, string]>([
    ['on', () => undefined, 'Mikrofonun açık'],
    ['off', () => voice.toggleMic(), 'Mikrofonun kapalı'],
    ['push-to-talk', () => voice.setPtt(true), 'Basılı tut, konuş'],
  ])('returns to its previous state (%s) for the next match after its player was out', async (_how, choose, after) => {
    await act(async () => choose());
    // Does something only in the push-to-talk row, where it opens the microphone. That temporary
    // state must not be what returns.
    await act(async () => voice.pressIn());
    await show({ canTalk: false });
    await act(async () => page.unmount());
    // The clock hasn't moved since the unmount, so the grace period is still running and no new
    // join has to be answered. The new mount starts with an empty `joinedTableId` and therefore
    // resumes voice.
    await act(async () => {
      page = create(<Table />);
    });
    expect([micText(), isFakeMicOpen()]).toEqual([after, after === 'Mikrofonun açık']);
  });

  test.each<[string, () => unknown]>([
    ['the finger lifts', () => act(async () => voice.pressOut())],
    ['the button unmounts', () => show({ hasButton: false })],
    ['the app goes to the background', () => act(async () => simulateAppState('back'))],
    ['the player is out', () => show({ canTalk: false })],
    ['the table closes', () => act(async () => page.unmount())],
  ])('is on while the button is held, and off when %s', async (_what, endHold) => {
    await act(async () => voice.setPtt(true));
    expect([micText(), isFakeMicOpen()]).toEqual(['Basılı tut, konuş', false]);
    // Flips listening first, to show that talking doesn't depend on it.
    await act(async () => voice.toggleListen());
    await act(async () => voice.pressIn());
    expect([micText(), isFakeMicOpen()]).toEqual(['Konuşuyorsun', true]);
    await endHold();
    expect(isFakeMicOpen()).toBe(false);
  });

  const stays = () => undefined;
  // Resets the voice store, as a restart of the app would, but not the separate store of voice
  // settings.
  const ends = () => useTableVoice.setState(useTableVoice.getInitialState());
  test.each<[string, string, () => void, () => void, string]>([
    ['on', 'was minimized', () => undefined, stays, 'Mikrofonun açık'],
    ['off', 'was minimized', () => voice.toggleMic(), stays, 'Mikrofonun kapalı'],
    ['push-to-talk', 'was minimized', () => voice.setPtt(true), stays, 'Basılı tut, konuş'],
    ['off', 'ended with the app', () => voice.toggleMic(), ends, 'Mikrofonun kapalı'],
    ['push-to-talk', 'ended with the app', () => voice.setPtt(true), ends, 'Basılı tut, konuş'],
  ])("keeps the player's setting (%s) when a table that %s returns", async (_how, _why, choose, changeVoice, after) => {
    await act(async () => choose());
    expect(micText()).toBe(after);
    await act(async () => page.unmount());
    // Unlike the test for the next match, this lets the grace period run out. The engine is then
    // gone, and the returning table has to join anew.
    await act(async () => jest.advanceTimersByTime(HOLD_GRACE_MS));
    expect(fakeVoiceEngines.size).toBe(0);
    changeVoice();

    await act(async () => {
      page = create(<Table />);
      await flushMicrotasks();
    });
    await act(async () => findHeldRequest(heldRequests, JOIN).answer(JOINED));
    expect([micText(), isFakeMicOpen()]).toEqual([after, after === 'Mikrofonun açık']);
  });

  test("moves to the player's other window with the match, and comes back with it", async () => {
    const game = { tableId: 'masa', phase: 'playing', players: [] } as unknown as CurrentGame;
    useAppStore.setState({ game });
    useGameSession.setState({ ...initialGameSession(), tableId: 'masa' });
    const match = { tableId: 'masa', connect: () => {}, hasResults: () => false };
    const service = createMatchListener(useAppStore, match, {
      onView: () => {},
      onEnd: () => {},
      onStatus: () => {},
      onRemoved: (removed) => useGameSession.setState({ removed }),
    });
    await act(async () => service.onRemoved?.('elsewhere'));
    // No time has passed, so voice ended without the grace period.
    expect(fakeVoiceEngines.size).toBe(0);
    // This call starts with `JOIN` too. It is answered here so that the list checked below can be
    // empty.
    await findHeldRequest(heldRequests, `${JOIN}/leave`).answer({});
    // The phone doesn't even listen. A player has only one voice session, and listening here would take it from the
    // other window.
    await act(async () => jest.advanceTimersByTimeAsync(30_000));
    expect(heldRequests.filter(({ call }) => call.startsWith(JOIN) || call.includes('/voice/status'))).toEqual([]);

    // Clearing `removed` makes the seat valid again. The hook forgot the table while it was
    // invalid, so it now joins without a tap.
    await act(async () => {
      useGameSession.setState({ removed: null });
      await flushMicrotasks();
    });
    await act(async () => findHeldRequest(heldRequests, JOIN).answer(JOINED));
    expect(isFakeMicOpen()).toBe(true);
  });
});
