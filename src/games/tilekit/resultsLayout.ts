import { MAX_BOXED_TEXT_FONT_SCALE } from '../../ui/boxedText';
import { hasTwoColumns } from '../../ui/column';

/** A landscape page with less height than this gets the layout for phones. */
const MIN_WIDE_PAGE_H = 560;
/**
 * Minimum page height for a full-size picture of the winner. On a lower upright page, the player in fourth place would
 * be cut off. A wide page needs this height only after a match, whose gains would otherwise push the buttons out.
 */
const MIN_FULL_PAGE_H = 740;
/** Height of the winning hand. If an upright page shows it, a full-size picture needs this much more height. */
const HAND_H = 128;
/** Height of the match's gains. They must be visible without scrolling, because the page may soon close by itself. */
const GAINS_H = 220;
/**
 * Height of the chip balance. An upright page with gains pins the balance above the buttons, so that the player sees it
 * change before the page closes.
 */
const BALANCE_H = 34;
/**
 * Minimum height of an upright page without gains for a compact picture of the winner. On a lower page, as on a small
 * phone with system bars, only a tiny picture leaves enough space for the ranking.
 */
const MIN_COMPACT_PAGE_H = 600;
/** An upright page without gains shows the winning hand above the ranking if it is at least this high. */
const MIN_HAND_FIRST_H = 540;
/** Minimum heights for a compact and for a tiny picture after a match, when an upright page also shows the gains. */
const MIN_COMPACT_WITH_GAINS_H = 725;
const MIN_TINY_WITH_GAINS_H = 690;

interface Phone {
  width: number;
  height: number;
  /** Sum of the safe area's insets at the top and the bottom. */
  bars: number;
  fontScale: number;
}

interface ResultContent {
  /** Whether the page shows the tiles of the winning hand. After a match, that is its last hand. */
  hand: boolean;
  /** Whether nobody won. */
  even: boolean;
  /** Whether the page shows the gains of the match. */
  gains: boolean;
}

export interface ResultsLayoutData {
  shape: 'lying' | 'wide' | 'upright';
  /** Size of the winner's picture. If it isn't `full`, the ranking and the gains are more compact, too. */
  winner: 'full' | 'compact' | 'tiny' | 'least' | 'unseen';
  /** Whether an upright page shows the winning hand before the ranking instead of after it. */
  handFirst: boolean;
}

/**
 * Chooses the layout for the results of a hand or a match. Showing the whole ranking matters more than a large picture
 * of the winner.
 */
export function resultsLayout(phone: Phone, { hand, even, gains }: ResultContent): ResultsLayoutData {
  const { width, height, bars, fontScale } = phone;
  const textScale = Math.max(1, Math.min(fontScale, MAX_BOXED_TEXT_FONT_SCALE));
  const usableHeight = (height - bars - (gains ? BALANCE_H : 0)) / textScale;
  if (width > height && usableHeight < MIN_WIDE_PAGE_H)
    return { shape: 'lying', winner: gains ? 'tiny' : 'compact', handFirst: true };
  if (hasTwoColumns(phone))
    return { shape: 'wide', winner: gains && usableHeight < MIN_FULL_PAGE_H ? 'compact' : 'full', handFirst: true };

  const fullHeight = MIN_FULL_PAGE_H + (hand ? HAND_H : 0) + (gains ? GAINS_H : 0);
  const upright = (winner: ResultsLayoutData['winner']): ResultsLayoutData => ({
    shape: 'upright',
    winner,
    handFirst: winner === 'full' || (usableHeight >= MIN_HAND_FIRST_H && !gains),
  });
  if (usableHeight >= fullHeight) return upright('full');
  if (gains)
    return upright(
      usableHeight >= MIN_COMPACT_WITH_GAINS_H ? 'compact' : usableHeight >= MIN_TINY_WITH_GAINS_H ? 'tiny' : 'unseen',
    );
  if (usableHeight >= MIN_COMPACT_PAGE_H) return upright('compact');
  // If the page shows tiles although nobody won the match, the text takes one more line. The picture can be even
  // smaller then, because there is no winner to recognize.
  return upright(hand && even ? 'least' : 'tiny');
}
