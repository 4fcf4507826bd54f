import { type BoardGeom, type BoardOrientation, type Box, DA, DB, makeGeom } from './geometry';

const EDGE = 8;
const TOP = 6;
const GAP = 10;
/** Minimum width of a column beside the board, and its preferred width at scale 1. */
const TAVLA_SIDE_MIN = 92;
const PREFERRED_SIDE = 150;
/** Height of the taller column's content at scale 1. */
const COLUMN_H = 230;
/** Space for the ring around the player's avatar and for the name below it. It's the same at every scale. */
const SEAT_NAME_H = 29;
/**
 * Height, at scale 1, of what is between the player's name and the roll button: the chips, the turn label and the time
 * left.
 */
const BETWEEN_H = 117;

interface Insets {
  left: number;
  right: number;
  bottom: number;
}

const clamp = (value: number, min: number, max: number) => Math.max(min, Math.min(max, value));

/** Lays out the board between two columns, for a table that is wider than tall. */
export function tavlaLandscapeLayout(width: number, height: number, insets: Insets) {
  const start = insets.left + EDGE;
  const availableWidth = Math.max(0, width - insets.right - EDGE - start);
  const availableHeight = Math.max(0, height - Math.max(TOP, insets.bottom) - TOP);
  const s = Math.max(0.3, Math.min(availableHeight / DB, (availableWidth - 2 * TAVLA_SIDE_MIN - 2 * GAP) / DA));
  const w = DA * s;
  const h = DB * s;

  const heightScale = clamp(height / 340, 0.82, 1.15);
  const side = Math.max(TAVLA_SIDE_MIN, Math.min(PREFERRED_SIDE * heightScale, (availableWidth - w - 2 * GAP) / 2));
  const k = clamp(Math.min(heightScale, side / TAVLA_SIDE_MIN, availableHeight / COLUMN_H), 0.7, 1.15);

  const x = start + Math.max(0, availableWidth - 2 * side - 2 * GAP - w) / 2;
  const board: Box = { x: x + side + GAP, y: TOP + (availableHeight - h) / 2, w, h };
  const left: Box = { x, y: TOP, w: side, h: availableHeight };
  const right: Box = { x: board.x + w + GAP, y: TOP, w: side, h: availableHeight };

  const avatar = Math.round(40 * k);
  const rollH = Math.round(44 * k);
  const contentHeight = avatar + SEAT_NAME_H + BETWEEN_H * k + rollH;
  const contentTop = TOP + Math.max(0, (availableHeight - contentHeight) / 2);
  const status = { w: 236 * s, h: 44 * k };
  return {
    k,
    s,
    board,
    left,
    right,
    /** Top of the right column's content. */
    contentTop,
    // The status is in the middle of the board's left half, opposite the dice.
    status: { x: board.x + 134 * s - status.w / 2, y: board.y + (DB / 2) * s - status.h / 2, ...status },
    roll: { x: right.x, y: contentTop + contentHeight - rollH, w: side, h: rollH },
    avatar,
  };
}

/** Heights of the areas above and below a portrait board, at scale 1. */
export const BAND_HEIGHTS = { top: 92, status: 38, bottom: 74 };

/**
 * Minimum height of a portrait board. The cover screens of some foldable phones are too low for the whole table, and
 * the board matters more than the area below it.
 */
const MIN_BOARD_HEIGHT = 190;

/** Returns the layout of a table of this size. */
export function tableLayout(w: number, h: number, landscape: boolean, insets: Insets) {
  if (landscape) {
    const lying = tavlaLandscapeLayout(w, h, insets);
    return { k: lying.k, g: geometryFor('h', lying.board.w, lying.board.h), lying, boardH: 0 };
  }
  const k = clamp(w / 390, 0.82, 1.15);
  const boardH = Math.max(
    MIN_BOARD_HEIGHT,
    h - (BAND_HEIGHTS.top + BAND_HEIGHTS.status + BAND_HEIGHTS.bottom) * k - insets.bottom - 6,
  );
  return { k, g: geometryFor('v', w - 16, boardH), lying: null, boardH };
}

// Caches the last four boards, so rotating the phone back and forth doesn't compute them again.
const geometries: { key: string; g: BoardGeom }[] = [];

function geometryFor(o: BoardOrientation, width: number, height: number): BoardGeom {
  const key = `${o}${width}x${height}`;
  const at = geometries.findIndex((known) => known.key === key);
  const entry = at >= 0 ? geometries.splice(at, 1)[0] : { key, g: makeGeom(o, width, height) };
  geometries.unshift(entry);
  geometries.length = Math.min(4, geometries.length);
  return entry.g;
}
