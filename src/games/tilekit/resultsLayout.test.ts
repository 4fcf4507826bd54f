import { type ResultsLayout, resultsLayout } from './resultsLayout';

const HAND = { hand: true, even: false, gains: false };
const EVEN = { ...HAND, even: true };
const MATCH = { ...HAND, gains: true };
const BARE = { hand: false, even: false, gains: false };

type Phone = [width: number, height: number, bars?: number, fontScale?: number];

test.each<[string, Phone, typeof HAND, ResultsLayout['shape'], ResultsLayout['winner'], handFirst: boolean]>([
  ['a phone on its side', [844, 390], HAND, 'lying', 'compact', true],
  ['the same at the end of a match', [844, 390], MATCH, 'lying', 'tiny', true],
  ['a tablet on its side', [1280, 800], MATCH, 'wide', 'full', true],
  ['a low tablet', [1024, 600], MATCH, 'wide', 'compact', true],
  ['the same between its own bars', [1024, 600, 72], MATCH, 'lying', 'tiny', true],
  ['a laptop', [1366, 650], MATCH, 'wide', 'compact', true],
  ['a laptop after a hand', [1366, 650], HAND, 'wide', 'full', true],
  ['a tablet', [800, 1280], MATCH, 'upright', 'full', true],
  ['a large phone', [390, 868], HAND, 'upright', 'full', true],
  ['the same between its own bars', [390, 868, 1], HAND, 'upright', 'compact', true],
  ['a small phone', [360, 640], HAND, 'upright', 'compact', true],
  ['a small phone between its own bars', [360, 640, 72], HAND, 'upright', 'tiny', true],
  ['the same at the end of a match', [360, 640, 72], MATCH, 'upright', 'unseen', false],
  ['a cheap phone between its own bars at the end of a match', [360, 800, 72], MATCH, 'upright', 'tiny', false],
  ['a larger one', [390, 844, 72], MATCH, 'upright', 'compact', false],
  ['a small phone with large letters', [360, 640, 0, 2], EVEN, 'upright', 'least', false],
  ['a small phone that has no tiles to show', [360, 590], { ...BARE, even: true }, 'upright', 'tiny', true],
])('on %s the results find room', (_phone, [width, height, bars = 0, fontScale = 1], told, shape, winner, handFirst) =>
  expect(resultsLayout({ width, height, bars, fontScale }, told)).toEqual({ shape, winner, handFirst }),
);
