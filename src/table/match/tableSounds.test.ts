/*
 * Checks the table's sounds in two layers: the functions that compute cues are compared with exact
 * times and volumes, then `startTableSounds` runs against the session store under fake timers. In
 * the second layer a test changes the session, moves the clock forward and reads which names
 * reached the mocked `playGameSfx`. The store and the start time of the last heard match outlive a
 * test, so `beforeEach` replaces the whole session before it starts the sounds, and `afterEach`
 * stops them.
 */
import { AccessibilityInfo } from 'react-native';
import { initialGameSession, useGameSession } from '../../core/service/gameSession';
import { playGameSfx } from '../../core/sounds';
import type { GameEvent, SeatView } from '../../games/engine';
import {
  countdownCues,
  dealCues,
  endCue,
  roundCue,
  startTableSounds,
  type TableSoundSet,
  turnClock,
} from './tableSounds';

jest.mock('../../core/sounds', () => ({ playGameSfx: jest.fn() }));

test('ticks for the last five seconds, louder for the last one, and leaves out those already past', () => {
  // The tick for n seconds left is due at 3500 - n * 1000. Five and four seconds give -1500 and
  // -500 and drop out, and three gives 500.
  expect(countdownCues(3500)).toEqual([
    { name: 'countdown', at: 500, volume: 0.42, rate: 1 },
    { name: 'countdown', at: 1500, volume: 0.42, rate: 1 },
    { name: 'countdown', at: 2500, volume: 0.6, rate: 1.15 },
  ]);
  // With exactly five seconds left the first tick is due at 0, which still counts as not past.
  expect(countdownCues(5000).map(({ at }) => at)).toEqual([0, 1000, 2000, 3000, 4000]);
});

test('slides cards one after another, and plays the sound that fits the outcome', () => {
  const dealt = dealCues(3);
  expect(dealt.map(({ at }) => at)).toEqual([0, 70, 140]);
  // The third card has index 2, so its volume is 0.42 * (1 - 0.04 * 2) = 0.3864, compared loosely
  // because of floating-point rounding.
  expect(dealt[2].volume).toBeCloseTo(0.3864);
  expect(dealCues(-1)).toEqual([]);
  expect([roundCue(2, 1, 9), roundCue(1, 2, 9), roundCue(2, 2, 9)].map(({ name }) => name)).toEqual([
    'win',
    'lose',
    'ready',
  ]);
  // `endCue` accepts an unknown outcome, so a draw and a missing outcome share the neutral sound.
  expect(['win', 'lose', 'draw', undefined].map((outcome) => endCue(outcome).name)).toEqual([
    'win',
    'lose',
    'ready',
    'ready',
  ]);
});

describe('at a table', () => {
  const NOW = 1_900_000_000_000;
  /** The service's clock is an hour behind the phone's. */
  const serviceTime = (ms: number) => NOW - 3_600_000 + ms;
  // By default it is the player's own turn with eight seconds left, so `turnClock` yields a
  // deadline and ticks fall due after 3, 4, 5, 6 and 7 seconds.
  const view = (changes: object = {}) =>
    ({
      phase: 'playing',
      turn: 0,
      mySeat: 0,
      deadline: serviceTime(8000),
      serverNow: serviceTime(0),
      ...changes,
    }) as unknown as SeatView;

  // Returns no cues unless a test supplies some, so that `played` otherwise contains just ticks
  // and end sounds.
  const cues = jest.fn<ReturnType<TableSoundSet['cues']>, Parameters<TableSoundSet['cues']>>(() => []);
  const setSession = useGameSession.setState;
  const played = () => jest.mocked(playGameSfx).mock.calls.map(([name]) => name);
  let stop: () => void;
  // `seq` has to change with the list, because `startTableSounds` recognises new events by that
  // number and not by the array.
  const sendEvents = (...list: GameEvent[]) =>
    setSession(({ events }) => ({ events: { seq: events.seq + 1, list, light: false } }));

  beforeEach(() => {
    jest.useFakeTimers({ now: NOW });
    jest.clearAllMocks();
    setSession({ ...initialGameSession(), gameType: 'pisti', startedAt: 1 }, true);
    // Comes after the session is set, since `startTableSounds` reads the current state at once and
    // sets its timers on the fake clock.
    stop = startTableSounds({ game: 'pisti', cues, clock: turnClock });
  });
  afterEach(() => stop());

  test('ticks only in the player’s own turn, once per deadline', () => {
    setSession({ view: view({ turn: 1 }) });
    jest.advanceTimersByTime(8000);
    expect(played()).toEqual([]);
    setSession({ view: view({ deadline: serviceTime(16_000), serverNow: serviceTime(8000) }) });
    jest.advanceTimersByTime(3500);
    // A newer view with the same deadline makes `startTicking` return early. One tick has played
    // by now, and the four timers already waiting play the rest.
    setSession({ view: view({ deadline: serviceTime(16_000), serverNow: serviceTime(11_500) }) });
    jest.advanceTimersByTime(20_000);
    expect(played()).toEqual(Array(5).fill('countdown'));
  });

  test('skips sounds that were due while the phone slept, but not later ones', () => {
    cues.mockReturnValueOnce([{ name: 'cardCollect', at: 900 }]);
    setSession({ view: view() });
    // Timers pause while a phone sleeps. When it wakes after this minute, the sounds are overdue.
    jest.setSystemTime(NOW + 60_000);
    // The timers do fire here, but about a minute late. That is beyond `MAX_DELAY_MS`, so their
    // sounds are dropped.
    jest.advanceTimersByTime(8000);
    expect(played()).toEqual([]);
    // Just 2.5 seconds are left, so the ticks for two seconds and one second remain, due after 500
    // and 1500 ms.
    setSession({ view: view({ deadline: serviceTime(70_500), serverNow: serviceTime(68_000) }) });
    jest.advanceTimersByTime(2500);
    expect(played()).toEqual(['countdown', 'countdown']);
  });

  test('reports the events of a view once, even after an error in the game’s cues', () => {
    cues.mockImplementationOnce(() => {
      throw new Error('unknown card');
    });
    // There is no view yet, so `cues` isn't called, but the new `seq` is remembered. The deal is
    // therefore missing from the first call below.
    sendEvents({ kind: 'deal' });
    setSession({ view: view() });
    cues.mockReturnValueOnce([{ name: 'cardPlace' }, { name: 'cardCollect', at: 200 }]);
    sendEvents({ kind: 'play' });
    expect(played()).toEqual(['cardPlace']);
    jest.advanceTimersByTime(200);
    expect(played()).toEqual(['cardPlace', 'cardCollect']);
    setSession({ status: 'reconnecting' });
    // The failed first call still counts: view and `seq` were stored before it, so the second call
    // has a `before` and gets the play alone. The status change adds no call.
    expect(cues.mock.calls.map(([before, , events]) => [before !== null, events.map(({ kind }) => kind)])).toEqual([
      [false, []],
      [true, ['play']],
    ]);
  });

  test('updates the table even if an event has no player or can’t be announced', () => {
    stop();
    const words = jest.fn((_event: GameEvent, name: string) => name);
    stop = startTableSounds({ game: 'pisti', cues, words });
    const table = jest.fn();
    // Subscribes after the sounds do, so an error that escaped from their listener could keep this
    // one from being called.
    const unsubscribe = useGameSession.subscribe(table);
    setSession({ view: view({ players: [{ id: 'a', name: 'Ali Er' }] }) });
    // A null seat is neither undefined nor `mySeat`, so the name is looked up and the fallback
    // word is expected instead of an empty name.
    sendEvents({ kind: 'voteResult', seat: null } as GameEvent);
    expect(words.mock.results).toMatchObject([{ value: 'Rakip' }]);
    words.mockImplementationOnce(() => {
      throw new Error('unknown card');
    });
    sendEvents({ kind: 'play' });
    expect(table).toHaveBeenCalledTimes(3);
    unsubscribe();
  });

  test('plays the start of a match that began before its screen opened, but not when the player returns to it', () => {
    stop();
    cues.mockReturnValue([{ name: 'cardSlide' }]);
    const events = { seq: 1, list: [{ kind: 'deal' }], light: false };
    // `startedAt` differs from the match heard last, so the first visit starts from `seq` 0 and no
    // view, and the deal counts as new. The second visit finds the same `startedAt` and takes over
    // the session's view and `seq` as already known.
    setSession({ ...initialGameSession(), gameType: 'pisti', startedAt: 2, view: view({ turn: 1 }), events });
    for (const _visit of [1, 2]) {
      stop = startTableSounds({ game: 'pisti', cues });
      expect(played()).toEqual(['cardSlide']);
      stop();
    }
    // `clearAllMocks` forgets calls but keeps return values, so the default has to be restored for
    // the next tests.
    cues.mockReturnValue([]);
  });

  test('announces the actions of others with their names, and the player’s own and automatic events without one', () => {
    stop();
    stop = startTableSounds({ game: 'pisti', cues, words: ({ kind }, name) => `${name} ${kind}`.trim() });
    setSession({ view: view({ players: [{}, { name: 'Ali' }] }) });
    sendEvents({ kind: 'timeout', seat: 0 } as GameEvent, { kind: 'play', seat: 1 } as GameEvent, { kind: 'deal' });
    const announced = jest.mocked(AccessibilityInfo.announceForAccessibility).mock.calls.flat();
    expect(announced).toEqual(['timeout', 'Ali play', 'deal']);
  });

  test('stops ticking at the end, plays one sound, and is silent once the screen is closed', () => {
    setSession({ view: view() });
    jest.advanceTimersByTime(3500);
    setSession({ end: { outcome: 'win' } });
    // This view again has the player's own deadline, but once the match has ended `applySession`
    // returns before it could start ticking.
    setSession({ view: view({ matchOver: true }) });
    jest.advanceTimersByTime(9000);
    expect(played()).toEqual(['countdown', 'win']);

    setSession({ ...initialGameSession(), gameType: 'pisti', startedAt: 2, view: view() });
    // Ticks for the new match are waiting at this point, so unsubscribing alone would not be
    // enough: `stop` has to clear the timers too.
    stop();
    jest.advanceTimersByTime(9000);
    expect(played()).toHaveLength(2);
  });
});
