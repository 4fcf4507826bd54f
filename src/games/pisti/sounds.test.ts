/*
 * Feeds hand-written event lists to `pistiCues` and compares the cues as strings of name and start
 * time in milliseconds. Volumes aren't checked. The last test covers the spoken text for the
 * face-up card.
 */
import type { GameEvent } from '../engine';
import { pistiViewFor } from './rules/view';
import { PISTI_SOUNDS, pistiCues } from './sounds';
import { matchWithHands, parseCards } from './testTable';

/**
 * The S2 on the floor is the card that the last test expects to hear as "Maça 2".
 */
const view = pistiViewFor(matchWithHands('S2', ['S3', 'S4']), 0);
const play = (seat: number, captured: boolean, pisti = 0) => ({
  kind: 'play',
  seat,
  card: parseCards('S7')[0],
  captured,
  pisti,
});
/**
 * By default seat 0, the player, wins the round 9 to 7.
 */
const roundEnd = (changes: object) => ({
  kind: 'round_end',
  leftoverTo: null,
  leftoverCount: 0,
  points: [9, 7],
  scores: [9, 7],
  matchOver: false,
  ...changes,
});

// Collecting starts at 300 + 450 = 750 ms, or at 300 + 1100 = 1400 ms after a pişti. The result
// follows the sweep: 300 + 450 + 380 + 120 = 1250 ms, or 1900 ms with the longer hold.
test.each<[string, object[], string[]]>([
  ["the player's own card that takes nothing", [play(0, false)], ['cardSlide 0', 'cardPlace 280']],
  ["the other player's pişti", [play(1, true, 10)], ['cardSlide 0', 'cardPlace 280', 'pisti 300', 'cardCollect 1400']],
  [
    'a capture and a new deal',
    [play(0, true), { kind: 'deal', dealNo: 3, handCount: 4 }, { kind: 'turn' }],
    [
      'cardSlide 0',
      'cardPlace 280',
      'cardCollect 750',
      'cardSlide 0',
      'cardSlide 70',
      'cardSlide 140',
      'cardSlide 210',
    ],
  ],
  [
    'leftover cards that go to the last taker',
    [play(0, false), roundEnd({ leftoverTo: 1, leftoverCount: 6 })],
    ['cardSlide 0', 'cardPlace 280', 'cardCollect 750', 'win 1250'],
  ],
  [
    'a lost round that ends with a pişti',
    [play(1, true, 10), roundEnd({ points: [3, 20] })],
    ['cardSlide 0', 'cardPlace 280', 'pisti 300', 'cardCollect 1400', 'lose 1900'],
  ],
  [
    'the end of a match, whose result has its own sound',
    [play(0, false), roundEnd({ matchOver: true })],
    ['cardSlide 0', 'cardPlace 280'],
  ],
  [
    'the start of a later round',
    [
      { kind: 'round_start', round: 2 },
      { kind: 'deal', dealNo: 1, handCount: 4 },
    ],
    ['cardShuffle 0', 'cardSlide 0', 'cardSlide 70', 'cardSlide 140', 'cardSlide 210', 'cardFlip 360'],
  ],
])('plays the sounds for %s', (_situation, events, expected) => {
  const cues = pistiCues(null, view, events as GameEvent[]);
  // Cues stay in the order of their events, not of their times, so a deal's `cardSlide 0` comes
  // after `cardCollect 750`.
  expect(cues.map(({ name, at = 0 }) => `${name} ${at}`)).toEqual(expected);
});

test('reads out the face-up card at the start', () => {
  const started = { kind: 'round_start', round: 1, starter: 0 };
  expect(PISTI_SOUNDS.words!(started, '', view)).toBe('Ortadaki kart: Maça 2');
});
