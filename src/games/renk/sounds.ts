/*
 * Turns one batch of table events into sound cues with volumes and start times in milliseconds.
 * `renkCues` walks the events in order, looks up the extra sound of a played card by its kind and
 * staggers the draws of several seats. It keeps nothing between calls, so its delays count within
 * a single batch.
 */
import { dealCues, type SoundCue, type TableSoundSet, turnClock } from '../../table/match/tableSounds';
import type { GameEvent, SeatView } from '../engine';
import { HAND_SIZE, type RenkCardKind } from './rules/cards';
import type { RenkEvent } from './rules/steps';

const PLACE_DELAY_MS = 300;
const EFFECT_DELAY_MS = 240;
/**
 * Milliseconds from one draw to the next if several seats draw cards in one step. The sounds and the flying cards both
 * use this interval.
 */
export const CARD_DRAW_GAP_MS = 140;
const MAX_SLIDES = 4;

const EFFECTS: Record<RenkCardKind, SoundCue | null> = {
  num: null,
  skip: { name: 'cardSkip', at: EFFECT_DELAY_MS },
  rev: { name: 'cardReverse', at: EFFECT_DELAY_MS },
  plus2: { name: 'cardPlus', at: EFFECT_DELAY_MS },
  wild4: { name: 'cardPlus', at: EFFECT_DELAY_MS },
  wild: { name: 'cardWild', at: EFFECT_DELAY_MS },
  canak: { name: 'coins', at: EFFECT_DELAY_MS, volume: 0.5 },
};

type TableEvent = RenkEvent | { kind: 'round_start' };

export function renkCues(_before: SeatView | null, view: SeatView, events: readonly GameEvent[]): SoundCue[] {
  const { mySeat } = view as SeatView & { mySeat: number };
  const list = events as readonly TableEvent[];
  // Worked out before the loop, so that the effect of a card is left out wherever the end event
  // stands in the list.
  const endsMatch = list.some((event) => event.kind === 'end');
  const cues: SoundCue[] = [];
  let draws = 0;

  for (const event of list) {
    switch (event.kind) {
      case 'round_start':
        cues.push(...dealCues(HAND_SIZE, { gap: 60, volume: 0.38 }));
        break;
      case 'play': {
        const { kind } = event.card;
        cues.push({ name: 'cardSlide', volume: event.seat === mySeat ? 0.32 : 0.42 });
        cues.push({ name: 'cardPlace', at: PLACE_DELAY_MS, volume: kind === 'num' ? 0.75 : 0.9 });
        const effect = EFFECTS[kind];
        if (effect && !endsMatch) cues.push(effect);
        break;
      }
      case 'draw': {
        // An empty draw leaves before `draws` goes up, so it makes no sound and doesn't delay the
        // next seat.
        if (event.count <= 0) break;
        // The first draw of the batch starts at 0 ms, the second at 140 and the third at 280.
        const start = CARD_DRAW_GAP_MS * draws++;
        if (event.reason === 'sonKart') cues.push({ name: 'error', at: start, volume: 0.4 });
        // Four cards slide at 60, 140, 220 and 300 ms after `start`, with the volume falling from
        // 0.45 to 0.342. Further cards add no sound.
        for (let i = 0; i < Math.min(MAX_SLIDES, event.count); i++) {
          cues.push({ name: 'cardSlide', at: start + 60 + 80 * i, volume: 0.45 * (1 - 0.08 * i) });
        }
        break;
      }
      case 'sonKart':
        cues.push({ name: 'ding', at: 120, volume: event.seat === mySeat ? 0.5 : 0.6 });
        break;
      case 'pass':
        cues.push({ name: 'knock', volume: 0.45 });
        break;
      case 'reshuffle':
        cues.push({ name: 'cardShuffle', at: 150, volume: 0.5 });
    }
  }
  return cues;
}

export const RENK_SOUNDS: TableSoundSet = { game: 'renk', cues: renkCues, clock: turnClock };
