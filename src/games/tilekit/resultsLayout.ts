import { LARGEST_LETTERS } from '../../ui/boxedText';
import { hasTwoColumns } from '../../ui/column';

/** On a phone that lies on its side, all of the page has to do with less than this height. */
const LYING_H = 560;
/**
 * Below this height an upright page would cut the fourth place off under a large winner, and sooner with tiles between them.
 * Where the winner stands beside the places, what the match has brought would push the buttons out.
 */
const LOW_PAGE = 740;
const HAND_H = 128;
/** What the match has brought goes with the page after a few seconds: it has to be in sight without a swipe. */
const GAINS_H = 220;
/** The chips count while the page of a match stands, which leaves by itself: then they have their place above the buttons. */
const BALANCE_H = 34;
/** Below this one only a tiny winner leaves them their room: a small phone between its own bars. */
const LOWEST_PAGE = 600;
/** And below this one, as with large letters there, the places come before the tiles. */
const LEAST_PAGE = 540;
/** What the match has brought leaves less: here a face has its place above it, and here a smaller one. */
const GAINS_UNDER_FACE = 725;
const GAINS_UNDER_TINY = 690;

interface Phone {
  width: number;
  height: number;
  /** What the phone's own bars take from the height. */
  bars: number;
  fontScale: number;
}

interface Told {
  /** The winner's tiles are shown. */
  hand: boolean;
  /** Nobody has won. */
  even: boolean;
  /** What the match has brought is told. */
  gains: boolean;
}

export interface ResultsLayout {
  shape: 'lying' | 'wide' | 'upright';
  /** How large the winner is drawn. With less than a full one, all else moves closer together too. */
  winner: 'full' | 'compact' | 'tiny' | 'least' | 'unseen';
  /** The tiles stand before the places, and not at the end. */
  handFirst: boolean;
}

/** How the results of a hand or a match find room on a phone: the places of all four come before a large winner. */
export function resultsLayout(phone: Phone, { hand, even, gains }: Told): ResultsLayout {
  const { width, height, bars, fontScale } = phone;
  const letters = Math.max(1, Math.min(fontScale, LARGEST_LETTERS));
  const room = (height - bars - (gains ? BALANCE_H : 0)) / letters;
  if (width > height && room < LYING_H) return { shape: 'lying', winner: gains ? 'tiny' : 'compact', handFirst: true };
  if (hasTwoColumns(phone))
    return { shape: 'wide', winner: gains && room < LOW_PAGE ? 'compact' : 'full', handFirst: true };

  const enough = LOW_PAGE + (hand ? HAND_H : 0) + (gains ? GAINS_H : 0);
  const upright = (winner: ResultsLayout['winner']): ResultsLayout => ({
    shape: 'upright',
    winner,
    handFirst: winner === 'full' || (room >= LEAST_PAGE && !gains),
  });
  if (room >= enough) return upright('full');
  if (gains) return upright(room >= GAINS_UNDER_FACE ? 'compact' : room >= GAINS_UNDER_TINY ? 'tiny' : 'unseen');
  if (room >= LOWEST_PAGE) return upright('compact');
  // To say that nobody has won takes a line more, and no face has to be known.
  return upright(hand && even ? 'least' : 'tiny');
}
