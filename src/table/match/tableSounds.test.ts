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
  expect(countdownCues(3500)).toEqual([
    { name: 'countdown', at: 500, volume: 0.42, rate: 1 },
    { name: 'countdown', at: 1500, volume: 0.42, rate: 1 },
    { name: 'countdown', at: 2500, volume: 0.6, rate: 1.15 },
  ]);
  expect(countdownCues(5000).map(({ at }) => at)).toEqual([0, 1000, 2000, 3000, 4000]);
});

test('slides cards one after another, and plays the sound that fits the outcome', () => {
  const dealt = dealCues(3);
  expect(dealt.map(({ at }) => at)).toEqual([0, 70, 140]);
  expect(dealt[2].volume).toBeCloseTo(0.3864);
  expect(dealCues(-1)).toEqual([]);
  expect([roundCue(2, 1, 9), roundCue(1, 2, 9), roundCue(2, 2, 9)].map(({ name }) => name)).toEqual([
    'win',
    'lose',
    'ready',
  ]);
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
  const served = (ms: number) => NOW - 3_600_000 + ms;
  const view = (changes: object = {}) =>
    ({
      phase: 'playing',
      turn: 0,
      mySeat: 0,
      deadline: served(8000),
      serverNow: served(0),
      ...changes,
    }) as unknown as SeatView;

  const cues = jest.fn<ReturnType<TableSoundSet['cues']>, Parameters<TableSoundSet['cues']>>(() => []);
  const set = useGameSession.setState;
  const heard = () => jest.mocked(playGameSfx).mock.calls.map(([name]) => name);
  let stop: () => void;
  const happens = (...list: GameEvent[]) =>
    set(({ events }) => ({ events: { seq: events.seq + 1, list, light: false } }));

  beforeEach(() => {
    jest.useFakeTimers({ now: NOW });
    jest.clearAllMocks();
    set({ ...initialGameSession(), gameType: 'pisti', startedAt: 1 }, true);
    stop = startTableSounds({ game: 'pisti', cues, clock: turnClock });
  });
  afterEach(() => stop());

  test('ticks only in the player’s own turn, once per deadline', () => {
    set({ view: view({ turn: 1 }) });
    jest.advanceTimersByTime(8000);
    expect(heard()).toEqual([]);
    set({ view: view({ deadline: served(16_000), serverNow: served(8000) }) });
    jest.advanceTimersByTime(3500);
    set({ view: view({ deadline: served(16_000), serverNow: served(11_500) }) });
    jest.advanceTimersByTime(20_000);
    expect(heard()).toEqual(Array(5).fill('countdown'));
  });

  test('skips sounds that were due while the phone slept, but not later ones', () => {
    cues.mockReturnValueOnce([{ name: 'cardCollect', at: 900 }]);
    set({ view: view() });
    // Timers pause while a phone sleeps, and are all overdue when it wakes.
    jest.setSystemTime(NOW + 60_000);
    jest.advanceTimersByTime(8000);
    expect(heard()).toEqual([]);
    set({ view: view({ deadline: served(70_500), serverNow: served(68_000) }) });
    jest.advanceTimersByTime(2500);
    expect(heard()).toEqual(['countdown', 'countdown']);
  });

  test('reports the events of a view once, even after an error in the game’s cues', () => {
    cues.mockImplementationOnce(() => {
      throw new Error('unknown card');
    });
    happens({ kind: 'deal' });
    set({ view: view() });
    cues.mockReturnValueOnce([{ name: 'cardPlace' }, { name: 'cardCollect', at: 200 }]);
    happens({ kind: 'play' });
    expect(heard()).toEqual(['cardPlace']);
    jest.advanceTimersByTime(200);
    expect(heard()).toEqual(['cardPlace', 'cardCollect']);
    set({ status: 'reconnecting' });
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
    const leave = useGameSession.subscribe(table);
    set({ view: view({ players: [{ id: 'a', name: 'Ali Er' }] }) });
    happens({ kind: 'voteResult', seat: null } as GameEvent);
    expect(words.mock.results).toMatchObject([{ value: 'Rakip' }]);
    words.mockImplementationOnce(() => {
      throw new Error('unknown card');
    });
    happens({ kind: 'play' });
    expect(table).toHaveBeenCalledTimes(3);
    leave();
  });

  test('plays the start of a match that began before its screen, but not when the player returns to it', () => {
    stop();
    cues.mockReturnValue([{ name: 'cardSlide' }]);
    const events = { seq: 1, list: [{ kind: 'deal' }], light: false };
    set({ ...initialGameSession(), gameType: 'pisti', startedAt: 2, view: view({ turn: 1 }), events });
    for (const _visit of [1, 2]) {
      stop = startTableSounds({ game: 'pisti', cues });
      expect(heard()).toEqual(['cardSlide']);
      stop();
    }
    cues.mockReturnValue([]);
  });

  test('announces the actions of others with their names, and the player’s own and automatic events without one', () => {
    stop();
    stop = startTableSounds({ game: 'pisti', cues, words: ({ kind }, name) => `${name} ${kind}`.trim() });
    set({ view: view({ players: [{}, { name: 'Ali' }] }) });
    happens({ kind: 'timeout', seat: 0 } as GameEvent, { kind: 'play', seat: 1 } as GameEvent, { kind: 'deal' });
    const told = jest.mocked(AccessibilityInfo.announceForAccessibility).mock.calls.flat();
    expect(told).toEqual(['timeout', 'Ali play', 'deal']);
  });

  test('stops ticking at the end, plays one sound, and is silent once the screen is closed', () => {
    set({ view: view() });
    jest.advanceTimersByTime(3500);
    set({ end: { outcome: 'win' } });
    set({ view: view({ matchOver: true }) });
    jest.advanceTimersByTime(9000);
    expect(heard()).toEqual(['countdown', 'win']);

    set({ ...initialGameSession(), gameType: 'pisti', startedAt: 2, view: view() });
    stop();
    jest.advanceTimersByTime(9000);
    expect(heard()).toHaveLength(2);
  });
});
