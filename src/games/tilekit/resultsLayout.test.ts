/*
 * Runs `resultsLayout` on a table of screens and page contents. The whole returned object is
 * compared, so a row pins shape, picture size and hand position together. Several heights sit
 * right at a threshold, so a small change to a constant can flip a row.
 */
import { type ResultsLayoutData, resultsLayout } from './resultsLayout';

const HAND = { hand: true, even: false, gains: false };
const EVEN = { ...HAND, even: true };
/**
 * Gains cost an upright page twice: 34 come off the usable height, and a full picture needs 220
 * more.
 */
const MATCH = { ...HAND, gains: true };
/**
 * Combined with `even: true`, this still gives `tiny`, because `least` needs both a hand and a
 * draw.
 */
const BARE = { hand: false, even: false, gains: false };

/**
 * The test callback fills in omitted entries: 0 for `bars`, 1 for `fontScale`.
 */
type Phone = [width: number, height: number, bars?: number, fontScale?: number];

// 868 is exactly 740 + 128, so one point of bars loses `full`. After a match, 800 − 72 − 34 = 694
// just reaches the 690 for `tiny`.
test.each<[string, Phone, typeof HAND, ResultsLayoutData['shape'], ResultsLayoutData['winner'], handFirst: boolean]>([
  ['a landscape phone after a hand', [844, 390], HAND, 'lying', 'compact', true],
  ['a landscape phone after a match', [844, 390], MATCH, 'lying', 'tiny', true],
  ['a landscape tablet after a match', [1280, 800], MATCH, 'wide', 'full', true],
  ['a small landscape tablet after a match', [1024, 600], MATCH, 'wide', 'compact', true],
  ['a small landscape tablet with system bars after a match', [1024, 600, 72], MATCH, 'lying', 'tiny', true],
  ['a laptop after a match', [1366, 650], MATCH, 'wide', 'compact', true],
  ['a laptop after a hand', [1366, 650], HAND, 'wide', 'full', true],
  ['a portrait tablet after a match', [800, 1280], MATCH, 'upright', 'full', true],
  ['a large phone after a hand', [390, 868], HAND, 'upright', 'full', true],
  ['a large phone that is one point too short for a full-size winner', [390, 868, 1], HAND, 'upright', 'compact', true],
  ['a small phone after a hand', [360, 640], HAND, 'upright', 'compact', true],
  ['a small phone with system bars after a hand', [360, 640, 72], HAND, 'upright', 'tiny', true],
  ['a small phone with system bars after a match', [360, 640, 72], MATCH, 'upright', 'unseen', false],
  ['a cheap phone with system bars after a match', [360, 800, 72], MATCH, 'upright', 'tiny', false],
  ['a larger phone with system bars after a match', [390, 844, 72], MATCH, 'upright', 'compact', false],
  ['a small phone with large text after a draw', [360, 640, 0, 2], EVEN, 'upright', 'least', false],
  ['a small phone without tiles to show after a draw', [360, 590], { ...BARE, even: true }, 'upright', 'tiny', true],
])('fits the results on %s', (_phone, [width, height, bars = 0, fontScale = 1], content, shape, winner, handFirst) =>
  expect(resultsLayout({ width, height, bars, fontScale }, content)).toEqual({ shape, winner, handFirst }),
);
