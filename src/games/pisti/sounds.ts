/*
 * Turns the events of one update into timed sound cues, and into the text to be read out. The
 * start times are built from the durations that the animations use, so a change in the shared
 * timing moves both. `pistiCues` goes through the list once and carries the hold time and the
 * capture from the play over to the round's end, so the play has to come first.
 */
import { dealCues, roundCue, type SoundCue, type TableSoundSet, turnClock } from '../../table/match/tableSounds';
import type { GameEvent, SeatView } from '../engine';
import { cardName } from './rules/cards';
import type { PistiEvent } from './rules/steps';
import type { PistiView } from './rules/view';
import { FLY_MS, HOLD_MS, PISTI_HOLD_MS, SWEEP_FLIGHT_MS } from './timing';

/**
 * 20 ms before the flight ends at `FLY_MS`.
 */
const PLACE_AT = 280;
const FLIP_AT = 360;
const DEAL_GAP = 70;
const AFTER_SWEEP = 120;

type TableEvent = PistiEvent | { kind: 'round_start'; round: number; starter: number };

export function pistiCues(_before: SeatView | null, view: SeatView, events: readonly GameEvent[]): SoundCue[] {
  const { mySeat } = view as SeatView & { mySeat: number };
  const cues: SoundCue[] = [];
  let collected = false;
  let hold = HOLD_MS;
  // Reads `hold` when called, so a pişti must have set its longer hold before.
  const collect = () => {
    collected = true;
    cues.push({ name: 'cardCollect', at: FLY_MS + hold });
  };

  for (const event of events as readonly TableEvent[]) {
    switch (event.kind) {
      case 'round_start':
        if (event.round > 1) cues.push({ name: 'cardShuffle' });
        break;
      case 'play':
        cues.push({ name: 'cardSlide', volume: event.seat === mySeat ? 0.32 : 0.42 });
        cues.push({ name: 'cardPlace', at: PLACE_AT, volume: event.pisti > 0 ? 0.95 : 0.75 });
        if (event.pisti > 0) {
          cues.push({ name: 'pisti', at: FLY_MS });
          hold = PISTI_HOLD_MS;
        }
        if (event.captured) collect();
        break;
      case 'deal':
        // A missing or zero `handCount` counts as 4, and a larger one is cut to 4.
        cues.push(...dealCues(Math.min(4, event.handCount || 4), { gap: DEAL_GAP }));
        if (event.dealNo === 1) cues.push({ name: 'cardFlip', at: FLIP_AT, volume: 0.5 });
        break;
      case 'round_end': {
        // If the last play captured, its collecting sound is already in the list and mustn't be
        // added twice.
        if (!collected && event.leftoverTo !== null && event.leftoverCount > 0) collect();
        if (event.matchOver || !Array.isArray(event.points)) break;
        // Anything that isn't a number becomes 0, so the comparison never meets NaN.
        const points = event.points.map((earned) => Number(earned) || 0);
        const others = points.filter((_, seat) => seat !== mySeat);
        // Without a sweep this is 300 + 120 = 420 ms.
        const at = FLY_MS + AFTER_SWEEP + (collected ? hold + SWEEP_FLIGHT_MS : 0);
        cues.push(roundCue(points[mySeat] ?? 0, Math.max(...others), at));
      }
    }
  }
  return cues;
}

function pistiSpokenText(event: GameEvent, name: string, view: SeatView) {
  const played = event as TableEvent;
  const { lastMove, pileTop } = view as PistiView;
  if (played.kind === 'round_start' && pileTop) return `Ortadaki kart: ${cardName(pileTop)}`;
  if (played.kind !== 'play' || !name) return undefined;
  // A pişti is tested first because it's announced with its points instead of the number of cards.
  const gain =
    played.pisti > 0 ? `, pişti, ${played.pisti} puan` : played.captured ? `, ${lastMove?.count} kart aldı` : '';
  return `${name}: ${cardName(played.card)}${gain}`;
}

export const PISTI_SOUNDS: TableSoundSet = { game: 'pisti', cues: pistiCues, words: pistiSpokenText, clock: turnClock };
