/*
 * Turns what happens at a table of this game into sound cues, ticking seconds and lines for a
 * screen reader. The functions keep no state: they work from one seat's view, and the cues and
 * spoken lines also from the events. Only the spoken lines read something else, the blocked users
 * in the app store.
 */
import { useAppStore } from '../../core/store';
import type { SoundCue, TableSoundSet, TickSoundDeadline } from '../../table/match/tableSounds';
import type { GameEvent, SeatView } from '../engine';
import type { CizEvent } from './rules/steps';
import { type CizView, isChatLineShown } from './rules/view';

const chooseCue = (mine: boolean): SoundCue =>
  mine ? { name: 'notify', volume: 0.55 } : { name: 'whoosh', volume: 0.3 };

function correctCue({ me, isDrawer }: CizView, seat: number): SoundCue {
  if (seat === me) return { name: 'ding', volume: 0.85 };
  return isDrawer ? { name: 'ding', volume: 0.5, rate: 0.94 } : { name: 'ding', volume: 0.32, rate: 0.89 };
}

export function cizCues(before: SeatView | null, seatView: SeatView, events: readonly GameEvent[]): SoundCue[] {
  const view = seatView as CizView;
  // The first view can already be in the choose phase, so this cue comes from the view and needs
  // no event.
  const cues = !before && view.phase === 'choose' ? [chooseCue(view.drawer === view.me)] : [];
  for (const event of events as readonly CizEvent[]) {
    if (event.kind === 'choose') cues.push(chooseCue(event.drawer === view.me));
    else if (event.kind === 'draw') cues.push({ name: 'pop', volume: 0.35 });
    else if (event.kind === 'correct') cues.push(correctCue(view, event.seat));
    else if (event.kind === 'hint') cues.push({ name: 'cardFlip', volume: 0.35 });
    else if (event.kind === 'reveal') cues.push({ name: 'reveal', volume: 0.55 });
  }
  return cues;
}

/** Returns the deadline whose last seconds tick; null if the table isn't waiting for this player. */
export function cizClock(seatView: SeatView): TickSoundDeadline | null {
  const { phase, phaseEnd, deadline, serverNow, players, me, isDrawer } = seatView as CizView;
  // An onlooker's seat has no player, so nothing ticks for them.
  const player = players[me];
  const end = phaseEnd ?? deadline;
  if (!end || !player || player.left) return null;
  // In the draw phase, a player who has found the word is no longer awaited. With seat 0 drawing
  // and seat 1 done, the clock ticks for seats 0 and 2.
  const isAwaited = phase === 'choose' ? isDrawer : phase === 'draw' && (isDrawer || !player.guessed);
  return isAwaited ? { deadline: end, serverNow } : null;
}

/** Returns what a screen reader says when another player writes something or finds the word. */
function spokenText(event: GameEvent, name: string, view: SeatView) {
  const { me, players } = view as CizView;
  const line = event as CizEvent;
  if (line.kind !== 'chat' && line.kind !== 'guess' && line.kind !== 'correct') return undefined;
  if (line.seat === me || !isChatLineShown(line, players, useAppStore.getState().blockedUserIds)) return undefined;
  return line.kind === 'correct' ? `${name} bildi` : `${name}: ${line.text}`;
}

export const CIZ_SOUNDS: TableSoundSet = { game: 'ciz', cues: cizCues, words: spokenText, clock: cizClock };
