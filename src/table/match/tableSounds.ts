import { useEffect } from 'react';
import type { GameKey } from '../../core/catalog';
import { type GameSessionState, useGameSession } from '../../core/service/gameSession';
import { type GameSound, playGameSfx } from '../../core/sounds';
import { stopwatch } from '../../core/stopwatch';
import type { GameEvent, SeatView, TurnSeatView } from '../../games/engine';
import { readOut } from '../../platform/readOut';
import { type Roster, type SeatedView, spokenName } from './seatNames';
import { serviceNow } from './serviceClock';

/** A game sound; what is left out is the sound's own. */
export interface SoundCue {
  name: GameSound;
  /** Milliseconds from now. */
  at?: number;
  volume?: number;
  rate?: number;
}

export interface TableClock {
  /** Both on the service's clock. */
  deadline: number;
  serverNow?: number;
}

/** What can be heard of a game. */
export interface TableSoundSet {
  game: GameKey;
  /** What calls for sounds in a new view or new events; there is no view before the first one of a match. */
  cues(before: SeatView | null, view: SeatView, events: readonly GameEvent[]): SoundCue[];
  /**
   * What has just happened, for whoever can't see it. `name` is who did it: empty when it was the player, who knows it, or
   * nobody. What comes of that can still be news.
   */
  words?(event: GameEvent, name: string, view: SeatView): string | undefined;
  /** The deadline whose last seconds tick. */
  clock?(view: SeatView): TableClock | null;
}

/** A phone that sleeps holds its timers back until it wakes. What is later than this belongs to a moment that was missed. */
const LATEST_MS = 500;

/** Seconds before a deadline at which it begins to tick. */
export const TICK_FROM = 5;

export function countdownCues(leftMs: number, from = TICK_FROM): SoundCue[] {
  return Array.from({ length: from }, (_, passed): Required<SoundCue> => {
    const left = from - passed;
    const strength = left > 1 ? { volume: 0.42, rate: 1 } : { volume: 0.6, rate: 1.15 };
    return { name: 'countdown', at: leftMs - left * 1000, ...strength };
  }).filter(({ at }) => at >= 0);
}

export const dealCues = (count: number, { start = 0, gap = 70, volume = 0.42 } = {}): SoundCue[] =>
  Array.from({ length: Math.max(0, count) }, (_, i) => ({
    name: 'cardSlide',
    at: start + i * gap,
    volume: volume * (1 - 0.04 * i),
  }));

/** What a round was for the player. */
export function roundCue(mine: number, other: number, at: number): SoundCue {
  if (mine > other) return { name: 'win', at, volume: 0.7 };
  return { name: mine < other ? 'lose' : 'ready', at, volume: 0.6 };
}

export const endCue = (outcome: unknown): SoundCue => ({
  name: outcome === 'win' || outcome === 'lose' ? outcome : 'ready',
  at: 300,
});

/** The player's own turn; others may think in silence. */
export function turnClock(view: SeatView): TableClock | null {
  const { phase, turn, mySeat, deadline, serverNow } = view as TurnSeatView;
  return phase === 'playing' && turn === mySeat && deadline ? { deadline, serverNow } : null;
}

/** Plays the sounds of a table for as long as its screen is open. */
export function useTableSounds(sounds: TableSoundSet): void {
  useEffect(() => startTableSounds(sounds), [sounds]);
}

/** The match whose first view has been heard. Outlives the screen: whoever comes back to a table has heard it begin. */
let heard = 0;

export function startTableSounds(sounds: TableSoundSet): () => void {
  const timers = new Set<ReturnType<typeof setTimeout>>();
  const cancel = (timer: ReturnType<typeof setTimeout>) => {
    clearTimeout(timer);
    timers.delete(timer);
  };

  /** Plays the cues and gives the timers of those to come. */
  const play = (cues: readonly SoundCue[]) =>
    cues.flatMap(({ name, at = 0, volume, rate }) => {
      if (at <= 0) {
        playGameSfx(name, { volume, rate });
        return [];
      }
      const passed = stopwatch();
      const timer = setTimeout(() => {
        timers.delete(timer);
        if (passed() - at < LATEST_MS) playGameSfx(name, { volume, rate });
      }, at);
      timers.add(timer);
      return [timer];
    });

  let ticks: ReturnType<typeof setTimeout>[] = [];
  let tickingFor: number | null = null;
  const stopTicking = () => {
    ticks.forEach(cancel);
    ticks = [];
    tickingFor = null;
  };
  const tickFor = (view: SeatView) => {
    const clock = sounds.clock?.(view) ?? null;
    if ((clock?.deadline ?? null) === tickingFor) return;
    stopTicking();
    if (!clock) return;
    tickingFor = clock.deadline;
    ticks = play(countdownCues(clock.deadline - serviceNow(clock.serverNow)));
  };

  const tell = (event: GameEvent & { seat?: number }, view: SeatView & SeatedView, roster: Roster) => {
    const { seat } = event;
    const name = seat === undefined || seat === view.mySeat ? '' : spokenName(view, roster, seat);
    const words = sounds.words?.(event, name, view);
    if (words) readOut(words);
  };

  const now = useGameSession.getState();
  let startedAt = heard;
  let { seq } = now.events;
  let view = now.gameType === sounds.game ? now.view : null;
  let ended = now.end !== null;
  if (view && !ended) tickFor(view);

  const follow = (state: GameSessionState) => {
    if (state.startedAt !== startedAt) {
      startedAt = state.startedAt;
      heard = startedAt;
      seq = 0;
      view = null;
      ended = state.end !== null;
      stopTicking();
    }
    if (state.gameType !== sounds.game) return;

    const before = view;
    const hasNews = state.events.seq !== seq;
    seq = state.events.seq;
    view = state.view;
    if (view && (hasNews || view !== before)) {
      const seen = view as SeatView & SeatedView;
      const events = hasNews ? (state.events.list ?? []) : [];
      attempt(() => play(sounds.cues(before, seen, events)));
      for (const event of events) attempt(() => tell(event, seen, state.roster));
    }

    if (state.end && !ended) {
      stopTicking();
      play([endCue(state.end.outcome)]);
    }
    ended = state.end !== null;
    if (ended || view === before) return;
    if (view) tickFor(view);
    else stopTicking();
  };
  follow(now);
  const unsubscribe = useGameSession.subscribe(follow);

  return () => {
    unsubscribe();
    timers.forEach(cancel);
  };
}

/** A table that can be seen is worth more than the sound or the words it missed: a fault here would stop its pictures too. */
function attempt(make: () => void) {
  try {
    make();
  } catch {}
}
