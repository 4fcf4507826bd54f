import {
  computeTableLayout,
  LANDSCAPE_TILE_ASPECT,
  type LayoutFrame,
  PORTRAIT_TILE_ASPECT,
  rackBox,
  type TableInsets,
  type TableLayout,
  type TableLayoutOptions,
  type TableSizes,
} from '../tilekit/layout';
import { computeLayout, rackHeightFor } from '../tilekit/rackGeometry';
import { OKEY_RACK } from './rules/rack';

export interface OkeyLayout extends TableLayout {
  /** Place for the tile that ends a hand, between the indicator and the player's own pile. */
  finish: LayoutFrame;
  /** Score plates, by seat. */
  scores: [LayoutFrame, LayoutFrame, LayoutFrame, LayoutFrame];
  sizes: TableSizes & {
    /** Size of a tile on the rack, and while it is drawn from a pile. */
    drawW: number;
    drawH: number;
  };
}

/** Size of another player's score plate. */
export const SCORE_W = 46;
export const SCORE_H = 20;
const OWN_SCORE_W = 104;
const OWN_SCORE_H = 28;
const MAX_TILE_WIDTH = 66;
/** A seat at the side in landscape, and its height together with the score plate below. */
const SIDE_SEAT = { w: 84, h: 76, avatar: 46 };
const SIDE_SEAT_HEIGHT = SIDE_SEAT.h + 2 + SCORE_H;

const frame = (x: number, y: number, w: number, h: number): LayoutFrame => ({ x, y, w, h });
const lowered = (box: LayoutFrame, by: number): LayoutFrame => ({ ...box, y: box.y + by });

/** Arranges the table like that of 101, with space for the scores and for the tile that ends a hand. */
export function computeOkeyLayout(
  width: number,
  height: number,
  insets: TableInsets,
  extras: TableLayoutOptions = {},
): OkeyLayout {
  const base = computeTableLayout(width, height, insets, extras);
  return base.landscape ? landscapeLayout(base, insets) : portraitLayout(base, insets);
}

/** Returns the frame of the score plate below a seat at the side. */
const plateBelow = ({ x, y, w, h }: LayoutFrame) =>
  frame(Math.round(x + (w - SCORE_W) / 2), y + h + 2, SCORE_W, SCORE_H);

/** Narrows the opposite player's seat to fit a score plate beside it. */
function splitOppositeSeat({ x, y, w, h }: LayoutFrame) {
  const seat = frame(x, y, w - SCORE_W - 4, h);
  return { seat, plate: frame(x + seat.w + 4, Math.round(y + (h - SCORE_H) / 2), SCORE_W, SCORE_H) };
}

/** Places the stock, the indicator and the finish zone side by side, centred in a row. */
function centerGroup({ sizes }: TableLayout, centerX: number, y: number, h: number) {
  const stockW = sizes.pileW + 12;
  const wellW = sizes.pileW + 10;
  const w = stockW + 10 + wellW + 10 + wellW;
  const x = Math.round(centerX - w / 2);
  return {
    x,
    w,
    stock: frame(x, y, stockW, h),
    indicator: frame(x + stockW + 10, y, wellW, h),
    finish: frame(x + stockW + 10 + wellW + 10, y, wellW, h),
  };
}

type UnsizedLayout = Omit<OkeyLayout, 'sizes'> & Pick<TableLayout, 'sizes'>;

function withTileSizes(layout: UnsizedLayout, avatar: number): OkeyLayout {
  const { rack, rackAspect, rackInset, sizes } = layout;
  const tile = computeLayout(rack.w, rack.h, false, rackAspect, rackInset, OKEY_RACK.cols, OKEY_RACK.rows);
  return { ...layout, sizes: { ...sizes, avatar, drawW: tile.tileW, drawH: tile.tileH } };
}

function landscapeLayout(base: TableLayout, insets: TableInsets): OkeyLayout {
  const { height, topLeft, topRight, sizes } = base;
  const [ownSlot, , acrossSlot, leftSlot] = base.discards;
  const left = topLeft.x;
  const right = topRight.x + topRight.w;
  const tableWidth = right - left;
  const centerX = left + tableWidth / 2;
  const bottom = height - insets.bottom;
  const barBottom = topLeft.y + topLeft.h;

  const acrossW = Math.min(200, tableWidth - 2 * (acrossSlot.w + 12));
  const opposite = splitOppositeSeat(frame(Math.round(centerX - acrossW / 2), barBottom + 4, acrossW, 56));

  const sideTop = acrossSlot.y + acrossSlot.h + 4;
  const rackSize = rackBox(
    tableWidth - 188,
    Math.min(
      Math.round((bottom - insets.top) * 0.45),
      rackHeightFor(MAX_TILE_WIDTH),
      bottom - 4 - (sideTop + SIDE_SEAT_HEIGHT + 4),
    ),
    { tileAspect: LANDSCAPE_TILE_ASPECT, cols: OKEY_RACK.cols, widestTile: MAX_TILE_WIDTH },
  );
  const rack = frame(Math.round(centerX - rackSize.w / 2), bottom - 4 - rackSize.h, rackSize.w, rackSize.h);
  const buttonW = Math.min(86, rack.x - 8 - left);
  const buttonH = Math.min(rack.h, 104);
  const buttonY = Math.round(rack.y + (rack.h - buttonH) / 2);

  const pileY = rack.y - 12 - leftSlot.h;
  const leftPile = { ...leftSlot, x: rack.x, y: pileY };
  const ownPile = { ...ownSlot, x: rack.x + rack.w - ownSlot.w, y: pileY };
  const group = centerGroup(base, centerX, pileY, leftSlot.h);
  const rowCenterY = pileY + (sizes.pileH + 10) / 2;

  const secondsX = Math.max(group.x - 56, leftPile.x + leftPile.w + 4);
  const turnSeconds = frame(secondsX, Math.round(rowCenterY - 15), 40, 30);
  const statusW = Math.min(170, turnSeconds.x - 6 - (leftPile.x + leftPile.w + 10));
  // Place the status beside the piles only if a name fits there, otherwise above them.
  const turnStatus =
    statusW >= 100
      ? frame(turnSeconds.x - 6 - statusW, Math.round(rowCenterY - 13), statusW, 26)
      : frame(group.x, Math.max(pileY - 26, opposite.seat.y + opposite.seat.h + 1), group.w, 22);

  const ownScoreX = group.finish.x + group.finish.w + 16;
  const ownScoreW = Math.max(0, Math.min(OWN_SCORE_W, ownPile.x - 10 - ownScoreX));
  const seatY = Math.round(sideTop + Math.max(0, (rack.y - 4 - sideTop - SIDE_SEAT_HEIGHT) / 2));
  const rightSeat = frame(right - SIDE_SEAT.w, seatY, SIDE_SEAT.w, SIDE_SEAT.h);
  const leftSeat = frame(left, seatY, SIDE_SEAT.w, SIDE_SEAT.h);
  const chatX = acrossSlot.x + acrossSlot.w + 10;
  // The chat gets the space between the top bar and the left player's seat, but not more than two messages need.
  const chatHeight = Math.min(64, seatY - barBottom - 4);

  return withTileSizes(
    {
      ...base,
      seats: { 1: rightSeat, 2: opposite.seat, 3: leftSeat },
      seatMode: { 1: 'stack', 2: 'row', 3: 'stack' },
      discards: [ownPile, base.discards[1], acrossSlot, leftPile],
      stock: group.stock,
      indicator: group.indicator,
      finish: group.finish,
      meter: frame(group.finish.x, group.finish.y, 0, 0),
      board: frame(left + 90, opposite.seat.y, tableWidth - 180, Math.max(40, pileY - 6 - opposite.seat.y)),
      turnStatus,
      turnSeconds,
      timerBar: frame(rack.x + 14, rack.y - 5, rack.w - 28, 3),
      actions: frame(rack.x - 8 - buttonW, buttonY, buttonW, buttonH),
      sort: frame(rack.x + rack.w + 8, buttonY, buttonW, buttonH),
      rack,
      chatLines: frame(chatX, barBottom + 4, Math.min(280, Math.max(0, opposite.seat.x - 10 - chatX)), chatHeight),
      scores: [
        frame(ownScoreX, Math.round(rowCenterY - OWN_SCORE_H / 2), ownScoreW, OWN_SCORE_H),
        plateBelow(rightSeat),
        opposite.plate,
        plateBelow(leftSeat),
      ],
    },
    SIDE_SEAT.avatar,
  );
}

function portraitLayout(base: TableLayout, insets: TableInsets): OkeyLayout {
  const { width, height, topLeft, topRight, sizes } = base;
  const seatH = base.seats[1].h;
  // While a call is minimized, its bar above the table leaves little height on a small phone. The rack then shrinks to
  // make room for the seats, but only to the height of 101's rack.
  const spareHeight = Math.max(0, base.board.h - seatH - 2 - SCORE_H);
  const rackSize = rackBox(
    width - insets.left - insets.right - 12,
    Math.min(Math.round((height - insets.top - insets.bottom) * 0.3), base.rack.h + spareHeight),
    { tileAspect: PORTRAIT_TILE_ASPECT, cols: OKEY_RACK.cols, widestTile: MAX_TILE_WIDTH },
  );
  const rackY = base.rack.y + base.rack.h - rackSize.h;
  const rack = frame(Math.round((width - rackSize.w) / 2), rackY, rackSize.w, rackSize.h);
  // Everything between the board and the rack moves with the rack's upper edge.
  const shift = rackY - base.rack.y;
  const leftPile = lowered(base.discards[3], shift);
  const left = topLeft.x;
  const centerX = left + (topRight.x + topRight.w - left) / 2;
  const group = centerGroup(base, centerX, leftPile.y, leftPile.h);
  const board = { ...base.board, h: Math.max(60, leftPile.y - 6 - base.board.y) };

  const seatY = Math.round(board.y + Math.max(0, (board.h - seatH - SCORE_H - 2) / 2));
  const rightSeat = { ...base.seats[1], y: seatY };
  const leftSeat = { ...base.seats[3], y: seatY };
  const opposite = splitOppositeSeat(base.seats[2]);
  // The chat is at the bottom of the board, away from the opposite player's seat.
  const chatLines = frame(board.x + 8, board.y + board.h - 66, board.w - 16, 58);

  return withTileSizes(
    {
      ...base,
      seats: { 1: rightSeat, 2: opposite.seat, 3: leftSeat },
      discards: [lowered(base.discards[0], shift), base.discards[1], base.discards[2], leftPile],
      stock: group.stock,
      indicator: group.indicator,
      finish: group.finish,
      meter: frame(group.finish.x, group.finish.y, 0, 0),
      board,
      turnStatus: lowered(base.turnStatus, shift),
      turnSeconds: lowered(base.turnSeconds, shift),
      timerBar: lowered(base.timerBar, shift),
      myVip: lowered(base.myVip, shift),
      actions: lowered(base.actions, shift),
      sort: lowered(base.sort, shift),
      rack,
      chatLines,
      scores: [
        frame(
          Math.round(centerX - OWN_SCORE_W / 2),
          Math.min(chatLines.y - OWN_SCORE_H - 6, Math.round(board.y + (board.h - OWN_SCORE_H) / 2)),
          OWN_SCORE_W,
          OWN_SCORE_H,
        ),
        plateBelow(rightSeat),
        opposite.plate,
        plateBelow(leftSeat),
      ],
    },
    sizes.avatar,
  );
}
