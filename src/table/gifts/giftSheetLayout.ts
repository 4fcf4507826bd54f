/** Heights of the sheet's rows. */
export const ROW = { handle: 14, header: 52, targets: 64, received: 34, tabs: 44, footer: 60 } as const;
export const GAP = 8;
/** Android's recommended minimum size of a touch target. */
export const TOUCH = 48;
export const BORDER = 1;

const PAD_X = 14;
const PAD_TOP = 8;
const COLUMNS = 4;
const CARD_H = 96;
const MAX_ROWS = 3;

interface Size {
  width: number;
  height: number;
}
interface Insets {
  top: number;
  bottom: number;
  left: number;
  right: number;
}
interface Counts {
  /** Number of players who can receive a gift. */
  targets: number;
  /** Whether the selected player has gifts to show. */
  received: boolean;
}

export type GiftSheetLayout = ReturnType<typeof giftSheetLayout>;

/** Returns the sheet's layout for a window: a grid of cards in portrait, one row of cards in landscape. */
export function giftSheetLayout(window: Size, insets: Insets, { targets, received }: Counts) {
  const landscape = window.width > window.height;
  const side = landscape ? 8 : 0;
  const left = Math.round(insets.left + side);
  const right = Math.round(insets.right + side);
  const width = Math.min(Math.max(0, window.width - left - right), landscape ? 860 : 560);
  const maxHeight = Math.max(0, window.height - insets.top - (landscape ? 12 : 40));
  const padBottom = Math.max(0, insets.bottom) + (landscape ? 8 : 12);
  const frame = { landscape, left, right, width, maxHeight, padX: PAD_X, padTop: PAD_TOP, padBottom };
  const commonH = PAD_TOP + ROW.header + ROW.tabs + GAP + GAP + ROW.footer + padBottom;

  if (landscape) {
    const giftsH = 94;
    const cards = { cols: 0, cardW: 84, cardH: giftsH, art: 40, giftsH, giftsMinH: giftsH };
    return { ...frame, ...cards, fixedH: commonH + GAP, chipH: 44, chipAvatar: 30 };
  }

  const fixedH = commonH + ROW.handle + (targets > 1 ? ROW.targets : 0) + (received ? ROW.received + GAP : 0);
  const grid = width - 2 * PAD_X - 2 * BORDER;
  const maxGiftsH = MAX_ROWS * CARD_H + (MAX_ROWS - 1) * GAP;
  return {
    ...frame,
    cols: COLUMNS,
    cardW: Math.floor((grid - (COLUMNS - 1) * GAP) / COLUMNS),
    cardH: CARD_H,
    art: 42,
    giftsH: Math.max(CARD_H, Math.min(maxGiftsH, maxHeight - fixedH)),
    giftsMinH: CARD_H,
    fixedH,
    chipH: ROW.targets - GAP,
    chipAvatar: 36,
  };
}
