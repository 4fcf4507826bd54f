/*
 * Translates the events and the view of a match into sounds, a ticking clock and sentences for a
 * screen reader, bundled as the sound set of the table. All three depend on the viewer's seat, so
 * the same event can sound different, or be silent, for different players.
 */
import { spokenName } from '../../table/match/seatNames';
import type { SoundCue, TableSoundSet, TickSoundDeadline } from '../../table/match/tableSounds';
import type { GameEvent, SeatView } from '../engine';
import type { CasusEvent } from './rules/steps';
import type { CasusView } from './rules/view';
import { isActiveSeat } from './viewTexts';

const PHASE_CUES: Record<Extract<CasusEvent, { kind: 'phase' }>['phase'], SoundCue> = {
  questions: { name: 'ready', volume: 0.5 },
  vote: { name: 'gavel' },
  lastChance: { name: 'whoosh', volume: 0.45 },
};

export function casusCues(before: SeatView | null, view: SeatView, events: readonly GameEvent[]): SoundCue[] {
  const { phase, myRole, mySeat } = view as CasusView;
  // Without an earlier view, the cards have just appeared for this viewer. Someone without a role
  // has no card to turn over.
  const dealt = !before && phase === 'card' && myRole !== null;
  const start: SoundCue[] = dealt
    ? [
        { name: 'cardFlip', volume: 0.55 },
        { name: 'reveal', at: 250, volume: 0.55 },
      ]
    : [];
  // The deal comes before the events. Events without a cue become empty lists, which flatMap
  // removes.
  return [...start, ...(events as readonly CasusEvent[]).flatMap((event) => cueOf(event, mySeat) ?? [])];
}

function cueOf(event: CasusEvent, mySeat: number): SoundCue | null {
  switch (event.kind) {
    case 'phase':
      return PHASE_CUES[event.phase] ?? null;
    case 'ask':
      // The asked player gets the clear signal, the asker hears nothing about their own tap, and
      // the others hear a soft pop.
      if (event.target === mySeat) return { name: 'notify', volume: 0.6 };
      return event.asker === mySeat ? null : { name: 'pop', volume: 0.3 };
    case 'answered':
      return { name: 'pop', volume: 0.25, rate: 0.9 };
    case 'stepTimeout':
    case 'voteRequest':
      return { name: 'knock', volume: 0.38 };
    case 'vote':
      return { name: 'knock', volume: 0.45 };
    case 'voteResult':
      // A vote with a clear result is silent here, because the reveal event that follows has its
      // own sound.
      return event.tie ? { name: 'pop', volume: 0.4 } : null;
    case 'reveal':
      return { name: 'reveal', volume: 0.7 };
    case 'guess':
      return event.correct ? null : { name: 'error', volume: 0.45 };
    default:
      return null;
  }
}

/** Returns the deadline whose last seconds tick; null if the table isn't waiting for this player. */
export function casusClock(seatView: SeatView): TickSoundDeadline | null {
  const view = seatView as CasusView;
  const { phase, mySeat, asker, target, stepEnd, myVote, lastChanceSeat, deadline, serverNow } = view;
  if (!isActiveSeat(view, mySeat)) return null;
  if (phase === 'questions') {
    // The asker is awaited until they choose somebody; from then on it is the asked player.
    const isAwaited = target === mySeat || (asker === mySeat && target === null);
    return isAwaited && stepEnd !== null ? { deadline: stepEnd, serverNow } : null;
  }
  const isAwaited = (phase === 'vote' && myVote === null) || (phase === 'lastChance' && lastChanceSeat === mySeat);
  // Votes and the last chance have no stepEnd, so the deadline of the phase is used. A player who
  // has voted hears no ticking.
  return isAwaited && deadline ? { deadline, serverNow } : null;
}

/**
 * Events after which a screen reader says who asks next. After an answer, everybody knows that: it is the player who
 * has answered.
 */
const UNFORESEEN: CasusEvent['kind'][] = ['phase', 'stepTimeout', 'left'];

/** Returns what a screen reader says about who has to speak, unless it is the player's own turn. */
function spokenText(event: GameEvent, _name: string, view: SeatView) {
  const { kind } = event as CasusEvent;
  const casusView = view as CasusView;
  const { asker, target, mySeat } = casusView;
  const sentence = (seat: number | null, does: string) =>
    seat === null || seat === mySeat ? undefined : `${spokenName(casusView, {}, seat)} ${does}`;
  // Takes the asked seat from the view, not from the event, so nothing is said if the question is
  // already over.
  if (kind === 'ask') return sentence(target, 'cevaplıyor');
  return UNFORESEEN.includes(kind) && target === null ? sentence(asker, 'soru seçiyor') : undefined;
}

export const CASUS_SOUNDS: TableSoundSet = { game: 'casus', cues: casusCues, words: spokenText, clock: casusClock };
