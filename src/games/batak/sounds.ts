/*
 * Turns the events of one update into sounds and spoken words. `batakCues` gives the later sounds
 * a delay in `at`, so that they fall in with the stages of the card animation, whose lengths come
 * from `./timing`. `eventText` supplies the words for bids, passes and played cards, and
 * `BATAK_SOUNDS` bundles both for the table.
 */
import { dealCues, roundCue, type SoundCue, type TableSoundSet, turnClock } from '../../table/match/tableSounds';
import { cardSpeech } from '../cards/CardFace';
import type { GameEvent, SeatView } from '../engine';
import type { BatakEvent } from './rules/steps';
import { FLY_MS, HOLD_MS, SWEEP_FLIGHT_MS } from './timing';

/**
 * The flight takes `FLY_MS`, 260 ms, so this sound comes just before the card lands.
 */
const PLACE_SOUND_AT_MS = 240;
const AFTER_SWEEP_MS = 150;

type TableEvent = BatakEvent | { kind: 'round_start'; round: number };

export function batakCues(_before: SeatView | null, view: SeatView, events: readonly GameEvent[]): SoundCue[] {
  const { mySeat } = view as SeatView & { mySeat: number };
  const list = events as readonly TableEvent[];
  // The last trick arrives in the same list as `deal_end`, and its hold has to pass before the
  // result is heard.
  const endsTrick = list.some((event) => event.kind === 'trick');
  return list.flatMap((event): SoundCue[] => {
    switch (event.kind) {
      case 'round_start':
        return [
          ...(event.round > 1 ? [{ name: 'cardShuffle', volume: 0.5 } as const] : []),
          ...dealCues(8, { gap: 55, volume: 0.38 }),
        ];
      case 'bid':
        return [{ name: 'pop', volume: event.seat === mySeat ? 0.3 : 0.38, rate: 1.05 }];
      case 'pass':
        return [{ name: 'knock', volume: 0.45 }];
      case 'contract':
        return [{ name: 'ready', at: 150, volume: 0.5 }];
      case 'trump':
        return [{ name: 'cardWild', at: 120, volume: 0.55 }];
      case 'play':
        return [
          { name: 'cardSlide', volume: event.seat === mySeat ? 0.32 : 0.42 },
          { name: 'cardPlace', at: PLACE_SOUND_AT_MS, volume: event.cut ? 0.95 : 0.75 },
          ...(event.cut ? [{ name: 'knock', at: PLACE_SOUND_AT_MS, volume: 0.55 } as const] : []),
        ];
      case 'trick':
        return [{ name: 'cardCollect', at: FLY_MS + HOLD_MS }];
      case 'deal_end': {
        // The end of the match has a sound of its own.
        if (event.matchOver || !Array.isArray(event.summary?.deltas)) return [];
        // Without a trick this is 260 + 380 + 150 = 790 ms; the hold of 950 ms makes it 1740 ms.
        const at = FLY_MS + (endsTrick ? HOLD_MS : 0) + SWEEP_FLIGHT_MS + AFTER_SWEEP_MS;
        // A missing delta becomes `NaN`, which `|| 0` turns into a result of zero.
        return [roundCue(Number(event.summary.deltas[mySeat]) || 0, 0, at)];
      }
      default:
        return [];
    }
  });
}

function eventText(event: GameEvent, name: string) {
  const tableEvent = event as TableEvent;
  // Without a name there is nobody to attribute the words to, so nothing is said.
  if (!name) return undefined;
  if (tableEvent.kind === 'bid') return `${name}: ${tableEvent.value}`;
  if (tableEvent.kind === 'pass') return `${name}: pas`;
  return tableEvent.kind === 'play' ? `${name}: ${cardSpeech(tableEvent.card)}` : undefined;
}

export const BATAK_SOUNDS: TableSoundSet = { game: 'batak', cues: batakCues, words: eventText, clock: turnClock };
