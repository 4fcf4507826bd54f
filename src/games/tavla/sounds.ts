/*
 * Turns tavla events into sound cues and spoken text, and bundles both with the shared turn clock
 * for the table. `tavlaCues` goes through a batch of events in order and remembers whether the
 * dice have sounded, while `tavlaSpokenText` handles one event at a time.
 */
import { roundCue, type SoundCue, type TableSoundSet, turnClock } from '../../table/match/tableSounds';
import type { GameEvent, SeatView } from '../engine';
import { toPersp } from './rules/board';
import type { TavlaEvent } from './rules/steps';

const KNOCK_AT = 700;
const ROUND_END_AT = 450;

/** Returns the sounds for new events. The board plays the sounds of moves itself. */
export function tavlaCues(_before: SeatView | null, view: SeatView, events: readonly GameEvent[]): SoundCue[] {
  const { mySeat } = view as SeatView & { mySeat: number };
  const cues: SoundCue[] = [];
  let thrown = false;
  for (const event of events as readonly TavlaEvent[]) {
    // An opening and a roll in the same batch make only one dice sound.
    if ((event.kind === 'opening' || event.kind === 'roll') && !thrown) {
      thrown = true;
      cues.push({ name: 'dice' });
    }
    // The knock is delayed only if it follows a throw in this batch, so that the two don't start
    // together.
    if (event.kind === 'noMove') cues.push({ name: 'knock', volume: 0.4, ...(thrown && { at: KNOCK_AT }) });
    // A round that also ends the match gets no cue here.
    if (event.kind === 'roundEnd' && !event.matchOver) {
      const won = event.winner === mySeat;
      cues.push(roundCue(won ? 1 : 0, won ? 0 : 1, ROUND_END_AT));
    }
  }
  return cues;
}

/** Describes the opponent's throws and moves for screen readers, in the player's own numbering of the points. */
function tavlaSpokenText(event: GameEvent, name: string, view: SeatView) {
  const { mySeat } = view as SeatView & { mySeat: number };
  const played = event as TavlaEvent;
  if (!name) return undefined;
  if (played.kind === 'roll') return `${name}: ${played.dice.join(' ve ')}`;
  if (played.kind !== 'move') return undefined;
  const { from, to } = played;
  const start = from === 'bar' ? 'Kırık taş' : `${toPersp(mySeat, from)}. haneden`;
  return `${start} ${to === 'off' ? 'toplandı' : `${toPersp(mySeat, to)}. haneye`}`;
}

export const TAVLA_SOUNDS: TableSoundSet = { game: 'tavla', cues: tavlaCues, words: tavlaSpokenText, clock: turnClock };
