import { useEffect } from 'react';
import type { GameKey } from '../../core/catalog';
import { type GameSessionState, useGameSession } from '../../core/service/gameSession';
import { type GameSound, playGameSfx } from '../../core/sounds';
import { startStopwatch } from '../../core/stopwatch';
import type { GameEvent, SeatView, TurnBasedSeatView } from '../../games/engine';
import { readOut } from '../../platform/readOut';
import { type MatchWithPlayers, type NamesAndAvatarsById, spokenName } from './seatNames';
import { serviceNow } from './serviceClock';

/** A game sound. `volume` and `rate` default to the sound's own. */
export interface SoundCue {
  name: GameSound;
  /** Milliseconds from now. */
  at?: number;
  volume?: number;
  rate?: number;
}

export interface TickSoundDeadline {
  /** Both times are on the service's clock. */
  deadline: number;
  serverNow?: number;
}

/** The sounds and announcements of one game's table. */
export interface TableSoundSet {
  game: GameKey;
  /** Returns the sounds for a new view or new events. `before` is null for the first view of a session. */
  cues(before: SeatView | null, view: SeatView, events: readonly GameEvent[]): SoundCue[];
  /**
   * Returns what a screen reader says about an event, if anything. `name` is the name of the player at the event's
   * `seat`. It is empty if `seat` is undefined or the view's `mySeat`.
   */
  words?(event: GameEvent, name: string, view: SeatView): string | undefined;
  /** Returns the deadline whose last seconds tick. */
  clock?(view: SeatView): TickSoundDeadline | null;
}

/**
 * Milliseconds after which a late sound is skipped. Timers pause while the phone sleeps, so a timer may fire long after
 * its sound was due.
 */
const MAX_DELAY_MS = 500;

/** Seconds before a deadline at which the ticking starts. */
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

/** Returns the sound for the player's result of a round. */
export function roundCue(mine: number, other: number, at: number): SoundCue {
  if (mine > other) return { name: 'win', at, volume: 0.7 };
  return { name: mine < other ? 'lose' : 'ready', at, volume: 0.6 };
}

export const endCue = (outcome: unknown): SoundCue => ({
  name: outcome === 'win' || outcome === 'lose' ? outcome : 'ready',
  at: 300,
});

/** Returns the deadline of the player's own turn. Other players' turns don't tick. */
export function turnClock(view: SeatView): TickSoundDeadline | null {
  const { phase, turn, mySeat, deadline, serverNow } = view as TurnBasedSeatView;
  return phase === 'playing' && turn === mySeat && deadline ? { deadline, serverNow } : null;
}

/** Plays the sounds of a table and announces its events while its screen is mounted. */
export function useTableSounds(sounds: TableSoundSet): void {
  useEffect(() => startTableSounds(sounds), [sounds]);
}

/**
 * The `startedAt` that the session had when a table was last open. The value outlives the screen, so a player who
 * returns to the table doesn't hear the beginning again.
 */
let heardMatchStart = 0;

export function startTableSounds(sounds: TableSoundSet): () => void {
  const timers = new Set<ReturnType<typeof setTimeout>>();
  const cancel = (timer: ReturnType<typeof setTimeout>) => {
    clearTimeout(timer);
    timers.delete(timer);
  };

  /** Plays the cues that are due now and returns the timers of the later ones. */
  const play = (cues: readonly SoundCue[]) =>
    cues.flatMap(({ name, at = 0, volume, rate }) => {
      if (at <= 0) {
        playGameSfx(name, { volume, rate });
        return [];
      }
      const elapsed = startStopwatch();
      const timer = setTimeout(() => {
        timers.delete(timer);
        if (elapsed() - at < MAX_DELAY_MS) playGameSfx(name, { volume, rate });
      }, at);
      timers.add(timer);
      return [timer];
    });

  let tickTimers: ReturnType<typeof setTimeout>[] = [];
  let tickingDeadline: number | null = null;
  const stopTicking = () => {
    tickTimers.forEach(cancel);
    tickTimers = [];
    tickingDeadline = null;
  };
  const startTicking = (view: SeatView) => {
    const clock = sounds.clock?.(view) ?? null;
    if ((clock?.deadline ?? null) === tickingDeadline) return;
    stopTicking();
    if (!clock) return;
    tickingDeadline = clock.deadline;
    tickTimers = play(countdownCues(clock.deadline - serviceNow(clock.serverNow)));
  };

  const announceEvent = (
    event: GameEvent & { seat?: number },
    view: SeatView & MatchWithPlayers,
    roster: NamesAndAvatarsById,
  ) => {
    const { seat } = event;
    const name = seat === undefined || seat === view.mySeat ? '' : spokenName(view, roster, seat);
    const text = sounds.words?.(event, name, view);
    if (text) readOut(text);
  };

  const session = useGameSession.getState();
  let startedAt = heardMatchStart;
  let { seq } = session.events;
  let view = session.gameType === sounds.game ? session.view : null;
  let hasEnded = session.end !== null;
  if (view && !hasEnded) startTicking(view);

  const applySession = (state: GameSessionState) => {
    if (state.startedAt !== startedAt) {
      startedAt = state.startedAt;
      heardMatchStart = startedAt;
      seq = 0;
      view = null;
      hasEnded = state.end !== null;
      stopTicking();
    }
    if (state.gameType !== sounds.game) return;

    const before = view;
    const hasNewEvents = state.events.seq !== seq;
    seq = state.events.seq;
    view = state.view;
    if (view && (hasNewEvents || view !== before)) {
      const seatView = view as SeatView & MatchWithPlayers;
      const events = hasNewEvents ? (state.events.list ?? []) : [];
      attempt(() => play(sounds.cues(before, seatView, events)));
      for (const event of events) attempt(() => announceEvent(event, seatView, state.roster));
    }

    if (state.end && !hasEnded) {
      stopTicking();
      play([endCue(state.end.outcome)]);
    }
    hasEnded = state.end !== null;
    if (hasEnded || view === before) return;
    if (view) startTicking(view);
    else stopTicking();
  };
  applySession(session);
  const unsubscribe = useGameSession.subscribe(applySession);

  return () => {
    unsubscribe();
    timers.forEach(cancel);
  };
}

/**
 * Runs `action` and ignores its errors. Otherwise, an error in a sound or an announcement could keep the session's
 * store from passing the new view on to the table.
 */
function attempt(action: () => void) {
  try {
    action();
  } catch {}
}
