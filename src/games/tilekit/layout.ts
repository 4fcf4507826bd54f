import { RACK_PAD, rackHeightFor, rackWidthFor, TILE_ASPECT, TILE_FIT, tileHForRow } from './rackGeometry';
import { RACK_COLS, RACK_ROWS } from './rules/rackSize';

/** A rectangle. Those of a layout are relative to the table, measured ones to the window. */
export interface LayoutFrame {
  x: number;
  y: number;
  w: number;
  h: number;
}

export interface TableSizes {
  /** Diameter of the other players' avatars. */
  avatar: number;
  discardW: number;
  discardH: number;
  pileW: number;
  pileH: number;
  icon: number;
  meter: number;
}

export interface MeldGeometry {
  cellW: number;
  cellH: number;
  /** Whether the series blocks are side by side instead of stacked. */
  split: boolean;
  blocks: number;
  contentW: number;
}

/**
 * Positions of the parts of a table. Seat 0 is the player; seats 1, 2 and 3 sit to the right, across and to the left.
 */
export interface TableLayout {
  landscape: boolean;
  width: number;
  height: number;
  topLeft: LayoutFrame;
  topRight: LayoutFrame;
  coinW: number;
  seats: Record<1 | 2 | 3, LayoutFrame>;
  seatMode: Record<1 | 2 | 3, 'stack' | 'row'>;
  /** By seat. The slots of seats 0 and 3 include space for a caption. */
  discards: [LayoutFrame, LayoutFrame, LayoutFrame, LayoutFrame];
  stock: LayoutFrame;
  indicator: LayoutFrame;
  meter: LayoutFrame;
  board: LayoutFrame;
  meld: MeldGeometry;
  turnStatus: LayoutFrame;
  turnSeconds: LayoutFrame;
  timerBar: LayoutFrame;
  myVip: LayoutFrame;
  actions: LayoutFrame;
  sort: LayoutFrame;
  rack: LayoutFrame;
  rackAspect: number;
  rackInset: number;
  /** Only in portrait. */
  chatBar?: LayoutFrame;
  chatPopover: LayoutFrame;
  chatLines: LayoutFrame;
  sizes: TableSizes;
}

export interface TableInsets {
  top: number;
  bottom: number;
  left: number;
  right: number;
}

export const PORTRAIT_SIZES: TableSizes = {
  avatar: 40,
  discardW: 32,
  discardH: 45,
  pileW: 32,
  pileH: 45,
  icon: 34,
  meter: 50,
};
export const LANDSCAPE_SIZES: TableSizes = {
  avatar: 32,
  discardW: 30,
  discardH: 41,
  pileW: 30,
  pileH: 41,
  icon: 32,
  meter: 44,
};

export const TOP_BAR_H = 40;
export const TOP_GAP = 6;
export const ROUND_PILL_W = 64;
export const COIN_PILL_W = 108;
export const COIN_PILL_COMPACT_W = 84;
/** Height of the caption under a discard slot. */
export const CAPTION_H = 14;
export const ACTION_ROW_H = 38;
export const TURN_ROW_H = 28;
export const SIDE_COLUMN_MAX_W = 86;
export const LANDSCAPE_TILE_ASPECT = 0.75;
export const PORTRAIT_TILE_ASPECT = 0.75;
/** One column per tile value. */
export const SERIES_COLS = 13;
export const SERIES_ROWS = 15;
export const PAIR_BOARDS = 3;
export const PAIR_COLS = 2;
export const PAIR_ROWS = 9;
export const BOARD_PAD = 3;
export const SPLIT_GAP = 6;
export const SERIES_PAIR_GAP = 5;
export const PAIR_GAP = 4;
export const PAIR_SUB_GAP = 2;
export const CELL_ASPECT = 1.32;
export const CELL_MAX_W = 24;

const EDGE_MARGIN = 8;
const MAX_TILE_W = 50;
/** Distance from the top edge to the row below the top groups. */
const SECOND_ROW_Y = 48;
const MIN_CHAT_LINES_W = 130;
/** How much larger a discard slot or the indicator's frame is than its tile. */
const SLOT_PADDING = 10;

export const seriesBlockRows = (rows: number, blocks: number): number => Math.ceil(rows / Math.max(1, blocks));

/** Returns the number of rows of a pair board. If `split`, its two halves are side by side. */
export const pairBlockRows = (split: boolean): number => (split ? Math.ceil(PAIR_ROWS / 2) : PAIR_ROWS);

/** Returns the widths of both groups in the top bar, and of the coins in the right one. */
export function topGroupWidths(landscape: boolean, icon: number, compact = false, voice = false) {
  const coin = compact ? COIN_PILL_COMPACT_W : COIN_PILL_W;
  return {
    left: 2 * icon + ROUND_PILL_W + 2 * TOP_GAP + (landscape && voice ? icon + TOP_GAP : 0),
    right: landscape ? 3 * icon + 3 * TOP_GAP + coin : icon + TOP_GAP + coin,
    coin,
  };
}

interface RackShape {
  tileAspect?: number;
  sideInset?: number;
  cols?: number;
  widestTile?: number;
}

/** Sizes a rack to fit a width and a height, with tiles no wider than `widestTile`. */
export function rackBox(maxW: number, maxH: number, shape: RackShape = {}) {
  const { tileAspect = TILE_ASPECT, sideInset = 0, cols = RACK_COLS, widestTile = MAX_TILE_W } = shape;
  const slotW = (maxW - RACK_PAD.left - RACK_PAD.right - 2 * sideInset) / cols;
  let tileW = Math.min(widestTile, Math.floor(slotW * TILE_FIT));
  let tileH = Math.round(tileW / tileAspect);
  if (rackHeightFor(tileH) > maxH) {
    tileH = tileHForRow((maxH - RACK_PAD.top - RACK_PAD.bottom) / RACK_ROWS);
    tileW = Math.round(tileH * tileAspect);
  }
  return { w: Math.min(maxW, rackWidthFor(tileW, sideInset, cols)), h: rackHeightFor(tileH), tileW, tileH };
}

/**
 * Sizes the cells of the meld board to fit its width and height. They fill about `minFill` of the width or more, unless
 * they reach `CELL_MAX_W` first. If that makes the board too tall, it scrolls.
 */
export function meldFor(board: LayoutFrame, split: boolean, blocks: number, minFill: number): MeldGeometry {
  const columns = SERIES_COLS * (split ? blocks : 1) + PAIR_BOARDS * PAIR_COLS * (split ? 2 : 1);
  const gaps =
    2 * BOARD_PAD +
    SERIES_PAIR_GAP +
    (PAIR_BOARDS - 1) * PAIR_GAP +
    (split ? SPLIT_GAP * (blocks - 1) + PAIR_BOARDS * PAIR_SUB_GAP : 0);
  const rows = Math.max(seriesBlockRows(SERIES_ROWS, split ? blocks : 1), pairBlockRows(split));
  const byWidth = (board.w - gaps) / columns;
  const byHeight = (board.h - 2 * BOARD_PAD) / rows / CELL_ASPECT;
  const cell = Math.min(byWidth, CELL_MAX_W, Math.max(byHeight, minFill * byWidth));
  const cellW = Math.max(8, Math.floor(cell * 4) / 4);
  return {
    cellW,
    cellH: Math.max(11, Math.round(cellW * CELL_ASPECT)),
    split,
    blocks: split ? blocks : 2,
    contentW: columns * cellW + gaps,
  };
}

export interface TableLayoutOptions {
  /** Whether the table has voice chat. In landscape, the top bar has a button for it. */
  voice?: boolean;
  /** Whether a call is minimized. In landscape, its bar covers the middle of the top edge. */
  callBar?: boolean;
}

/** Computes the layout of a table for four. */
export function computeTableLayout(
  width: number,
  height: number,
  insets: TableInsets,
  extras: TableLayoutOptions = {},
): TableLayout {
  return width > height ? landscapeLayout(width, height, insets, extras) : portraitLayout(width, height, insets);
}

const frame = (x: number, y: number, w: number, h: number): LayoutFrame => ({ x, y, w, h });

function landscapeLayout(width: number, height: number, insets: TableInsets, extras: TableLayoutOptions): TableLayout {
  const { voice = false, callBar = false } = extras;
  const sizes = LANDSCAPE_SIZES;
  const left = insets.left + EDGE_MARGIN;
  const right = width - insets.right - EDGE_MARGIN;
  const { top } = insets;
  const bottom = height - insets.bottom;
  const usableW = right - left;
  const usableH = bottom - top;
  const middle = left + usableW / 2;

  const spanBeside = (groups: { left: number; right: number }) =>
    Math.floor(2 * (usableW / 2 - Math.max(groups.left, groups.right) - 10));
  let groups = topGroupWidths(true, sizes.icon, false, voice);
  if (spanBeside(groups) < 150) groups = topGroupWidths(true, sizes.icon, true, voice);
  const span = spanBeside(groups);
  const acrossInBar = span >= 124 && !callBar;
  const acrossW = acrossInBar ? Math.min(176, span) : 176;
  const acrossX = Math.round(middle - acrossW / 2);
  // On a small phone, the player's VIP badge moves closer to the buttons, away from the player opposite.
  const vipGap = Math.max(0, Math.min(6, acrossX - 54 - left - groups.left));

  const secondRow = top + SECOND_ROW_Y;
  const slotW = sizes.discardW + SLOT_PADDING;
  const slotH = sizes.discardH + SLOT_PADDING;
  const captionedH = slotH + CAPTION_H;
  const seatW = 70;
  const seatH = sizes.avatar + 30;

  const reservedH = SECOND_ROW_Y + slotH + 2 + seatH + 4 + captionedH + 12 + 4;
  const fitted = rackBox(
    usableW - 2 * (SIDE_COLUMN_MAX_W + 8),
    Math.min(Math.round(0.34 * usableH), usableH - reservedH),
    { tileAspect: LANDSCAPE_TILE_ASPECT },
  );
  const rack = frame(Math.round(middle - fitted.w / 2), bottom - 4 - fitted.h, fitted.w, fitted.h);

  const columnW = Math.min(SIDE_COLUMN_MAX_W, rack.x - 8 - left);
  const columnH = Math.min(rack.h, 104);
  const columnY = Math.round(rack.y + (rack.h - columnH) / 2);

  const lowY = rack.y - 12 - captionedH;
  const stockW = sizes.pileW + 12;
  const indicatorW = sizes.pileW + SLOT_PADDING;
  const stockX = Math.round(middle - (stockW + 10 + indicatorW) / 2);
  const indicatorX = stockX + stockW + 10;
  const pileMiddle = lowY + (sizes.pileH + SLOT_PADDING) / 2;
  const meterX = indicatorX + indicatorW + 16;
  const secondsX = stockX - 56;
  const statusW = Math.max(80, Math.min(170, secondsX - 6 - (left + 76)));

  const boardY = acrossInBar ? secondRow : top + 92;
  const board = frame(left + 76, boardY, usableW - 152, Math.max(40, lowY - 6 - boardY));
  const twoBlocks = meldFor(board, true, 2, 0);
  const threeBlocks = meldFor(board, true, 3, 0);

  const seatsTop = secondRow + slotH + 2;
  const seatY = Math.round(seatsTop + Math.max(0, (lowY - 4 - seatsTop - seatH) / 2));
  const popoverW = Math.min(420, usableW - 40);

  const meter = frame(meterX, Math.round(pileMiddle - 16), Math.min(88, right - 76 - meterX), 32);
  const ownDiscard = frame(right - seatW + 15, lowY, slotW, captionedH);
  // Chat lines go beside the piles if that space is wide enough to read them. Otherwise they cover part of the open
  // melds.
  const chatX = meter.x + meter.w + 8;
  const chatW = ownDiscard.x - 8 - chatX;
  const chatLines =
    chatW >= MIN_CHAT_LINES_W
      ? frame(chatX, lowY, chatW, captionedH + 4)
      : frame(board.x + 6, board.y + board.h - 46, Math.min(280, 0.4 * board.w), 42);

  return {
    landscape: true,
    width,
    height,
    topLeft: frame(left, top + 4, groups.left, TOP_BAR_H),
    topRight: frame(right - groups.right, top + 4, groups.right, TOP_BAR_H),
    coinW: groups.coin,
    seats: {
      1: frame(right - seatW, seatY, seatW, seatH),
      2: frame(acrossX, acrossInBar ? top + 1 : secondRow, acrossW, sizes.avatar + 8),
      3: frame(left, seatY, seatW, seatH),
    },
    seatMode: { 1: 'stack', 2: 'row', 3: 'stack' },
    discards: [
      ownDiscard,
      frame(right - slotW, secondRow, slotW, slotH),
      frame(left, secondRow, slotW, slotH),
      frame(left + Math.round((seatW - slotW) / 2), lowY, slotW, captionedH),
    ],
    stock: frame(stockX, lowY, stockW, captionedH),
    indicator: frame(indicatorX, lowY, indicatorW, captionedH),
    meter,
    board,
    meld: threeBlocks.cellW > twoBlocks.cellW ? threeBlocks : twoBlocks,
    turnStatus: frame(secondsX - 6 - statusW, Math.round(pileMiddle - 13), statusW, 26),
    turnSeconds: frame(secondsX, Math.round(pileMiddle - 15), 40, 30),
    timerBar: frame(rack.x + 14, rack.y - 5, rack.w - 28, 3),
    myVip: frame(left + groups.left + vipGap, top + 4, 52, TOP_BAR_H),
    actions: frame(rack.x - 8 - columnW, columnY, columnW, columnH),
    sort: frame(rack.x + rack.w + 8, columnY, columnW, columnH),
    rack,
    rackAspect: LANDSCAPE_TILE_ASPECT,
    rackInset: 0,
    chatPopover: frame(Math.round(middle - popoverW / 2), top + 50, popoverW, 44),
    chatLines,
    sizes,
  };
}

function portraitLayout(width: number, height: number, insets: TableInsets): TableLayout {
  const sizes = PORTRAIT_SIZES;
  const left = insets.left + EDGE_MARGIN;
  const right = width - insets.right - EDGE_MARGIN;
  const { top } = insets;
  const bottom = height - insets.bottom;
  const usableW = right - left;
  const groups = topGroupWidths(false, sizes.icon);

  // Place the parts of the table from the bottom up: the chat, the rack, the buttons, the turn clock and the piles. The
  // board gets the remaining space.
  const chatBar = frame(left, bottom - 50, usableW, 44);
  const fitted = rackBox(width - insets.left - insets.right - 12, Math.round(0.3 * (bottom - top)), {
    tileAspect: PORTRAIT_TILE_ASPECT,
  });
  const rack = frame(Math.round((width - fitted.w) / 2), chatBar.y - 6 - fitted.h, fitted.w, fitted.h);
  const actionsY = rack.y - 6 - ACTION_ROW_H;
  const turnY = actionsY - 6 - TURN_ROW_H;
  const secondsX = right - 52 - 6 - 34;

  const slotW = sizes.discardW + SLOT_PADDING;
  const slotH = sizes.discardH + SLOT_PADDING;
  const captionedH = slotH + CAPTION_H;
  const lowY = turnY - 6 - captionedH;
  const stockW = sizes.pileW + 12;
  const indicatorW = sizes.pileW + SLOT_PADDING;
  const meterW = sizes.meter + 8;
  const stockX = Math.round(left + (usableW - (stockW + indicatorW + meterW + 20)) / 2);

  const secondRow = top + SECOND_ROW_Y;
  const acrossW = Math.min(210, usableW - 104);
  const boardY = secondRow + slotH + 4;
  const board = frame(left + 50, boardY, usableW - 100, Math.max(40, lowY - 6 - boardY));
  const seatH = sizes.avatar + 42;
  const seatY = Math.round(boardY + Math.max(0, (board.h - seatH) / 2));

  return {
    landscape: false,
    width,
    height,
    topLeft: frame(left, top + 4, groups.left, TOP_BAR_H),
    topRight: frame(right - groups.right, top + 4, groups.right, TOP_BAR_H),
    coinW: groups.coin,
    seats: {
      1: frame(right - 48, seatY, 48, seatH),
      2: frame(Math.round(left + (usableW - acrossW) / 2), secondRow, acrossW, sizes.avatar + 12),
      3: frame(left, seatY, 48, seatH),
    },
    seatMode: { 1: 'stack', 2: 'row', 3: 'stack' },
    discards: [
      frame(right - slotW, lowY, slotW, captionedH),
      frame(right - slotW, secondRow, slotW, slotH),
      frame(left, secondRow, slotW, slotH),
      frame(left, lowY, slotW, captionedH),
    ],
    stock: frame(stockX, lowY, stockW, captionedH),
    indicator: frame(stockX + stockW + 10, lowY, indicatorW, captionedH),
    meter: frame(stockX + stockW + indicatorW + 20, lowY, meterW, captionedH),
    board,
    meld: meldFor(board, false, 2, 0.92),
    turnStatus: frame(left, turnY, 124, TURN_ROW_H),
    turnSeconds: frame(secondsX, turnY, 34, TURN_ROW_H),
    timerBar: frame(left + 132, turnY + 11, Math.max(20, secondsX - 8 - (left + 132)), 6),
    myVip: frame(right - 52, turnY, 52, TURN_ROW_H),
    actions: frame(left, actionsY, usableW - 120, ACTION_ROW_H),
    sort: frame(right - 112, actionsY, 112, ACTION_ROW_H),
    rack,
    rackAspect: PORTRAIT_TILE_ASPECT,
    rackInset: 0,
    chatBar,
    chatPopover: frame(left, chatBar.y - 50, usableW, 44),
    chatLines: frame(board.x + 6, board.y + board.h - 62, Math.min(260, board.w - 12), 58),
    sizes,
  };
}
