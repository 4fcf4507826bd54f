import type { SoundCue, TableSoundSet, TickSoundDeadline } from '../../table/match/tableSounds';
import type { GameEvent, SeatView } from '../engine';
import type { GecePhase } from './rules/roles';
import type { GeceEvent } from './rules/steps';
import type { GeceView } from './rules/view';

const PHASE_CUES: Partial<Record<GecePhase, SoundCue>> = {
  night: { name: 'night' },
  morning: { name: 'day' },
  vote: { name: 'gavel' },
  reveal: { name: 'reveal', volume: 0.6 },
  hunter: { name: 'whoosh', volume: 0.45 },
};

export function geceCues(before: SeatView | null, view: SeatView, events: readonly GameEvent[]): SoundCue[] {
  const { phase, myRole } = view as GeceView;
  const cues: SoundCue[] = [];
  if (!before && phase === 'role' && myRole) {
    cues.push({ name: 'cardFlip', volume: 0.55 }, { name: 'reveal', at: 250, volume: 0.6 });
  }

  // The event list has a death before the phase that shows it, but the sound of the phase has to come first. Delay the
  // sound of the death, and also that of a calm night or of a vote that eliminates nobody.
  const geceEvents = events as readonly GeceEvent[];
  const opensPhase = geceEvents.some((event) => event.kind === 'phase' && PHASE_CUES[event.phase]);
  for (const event of geceEvents) {
    switch (event.kind) {
      case 'phase': {
        const cue = PHASE_CUES[event.phase];
        if (cue) cues.push(cue);
        break;
      }
      case 'death':
        cues.push({ name: 'toll', at: opensPhase ? 700 : 0 });
        break;
      case 'calm':
        cues.push({ name: 'ready', at: opensPhase ? 700 : 0, volume: 0.5 });
        break;
      case 'novote':
        cues.push({ name: 'pop', at: opensPhase ? 500 : 0, volume: 0.4 });
        break;
      case 'vote':
        cues.push({ name: 'knock', volume: 0.4 });
        break;
      case 'ready':
        cues.push({ name: 'pop', volume: 0.3 });
        break;
    }
  }
  return cues;
}

/** Returns the deadline whose last seconds tick; null if the player doesn't have to choose anybody now. */
export function geceClock(view: SeatView): TickSoundDeadline | null {
  const { phase, myAlive, nightAction, myTarget, vote, hunter, deadline, serverNow } = view as GeceView;
  const hasToChoose =
    (phase === 'night' && myAlive && nightAction !== null && myTarget === null) ||
    (phase === 'vote' && myAlive && vote?.mine === null) ||
    (phase === 'hunter' && hunter?.mine === true);
  return hasToChoose && deadline ? { deadline, serverNow } : null;
}

export const GECE_SOUNDS: TableSoundSet = { game: 'gece', cues: geceCues, clock: geceClock };
