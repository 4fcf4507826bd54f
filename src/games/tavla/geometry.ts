// Positions on the board are given in units: `a` along the two rows of points and `b` across them. In portrait, the
// rows are vertical. Points are numbered from the viewer's perspective, with the viewer's home at the bottom right.

/** Size of the board in units, along `a` and `b`. */
export const DA = 596;
export const DB = 336;
export const BAR_A = 274;
export const DICE_A = 406;
export const BOARD_FRAME_WIDTH = 14;
/** Half the width of a point's base. */
const HALF_BASE = 19;
const POINT_LENGTH = 132;
const CHECKER_SIZE = 34;
/** Length of the space for the checkers on a point. The space ends just before the middle of the board. */
const LANE_LENGTH = 150;
const SLOTS = 15;
const SLOT_LENGTH = 146 / SLOTS;
const SLOT_GAP = 1.4;

export type BoardOrientation = 'h' | 'v';

export interface Point {
  x: number;
  y: number;
}

export interface Box extends Point {
  w: number;
  h: number;
}

export interface BoardGeom {
  o: BoardOrientation;
  w: number;
  h: number;
  /** Density-independent pixels per unit, along `a` and `b`. */
  ua: number;
  ub: number;
  /** Diameter and radius of a checker. */
  d: number;
  r: number;
  /** Side length of a die. */
  die: number;
}

/** The geometry that the drag gesture needs, as plain numbers. */
export interface GeomLite {
  o: 0 | 1;
  ua: number;
  ub: number;
  me: 0 | 1;
  d: number;
}

/**
 * Returns the largest board that fits. In portrait, the board always fills the width, and gets shorter if there is too
 * little height.
 */
export function makeGeom(o: BoardOrientation, width: number, height: number): BoardGeom {
  const w = Math.max(120, width);
  const h = Math.max(120, height);
  const landscape = o === 'h';
  const ub = landscape ? Math.min(w / DA, h / DB) : w / DB;
  const ua = landscape ? ub : Math.min(h / DA, ub);
  const d = CHECKER_SIZE * Math.min(ua, ub);
  return {
    o,
    w: landscape ? DA * ua : DB * ub,
    h: landscape ? DB * ub : DA * ua,
    ua,
    ub,
    d,
    r: d / 2,
    die: landscape ? 30 * ua : Math.min(36 * ua, 40 * ub),
  };
}

export const liteOf = (g: BoardGeom, seat: number): GeomLite => ({
  o: g.o === 'h' ? 0 : 1,
  ua: g.ua,
  ub: g.ub,
  me: seat === 1 ? 1 : 0,
  d: g.d,
});

/** Converts distances along `a` and `b`, already in pixels, to `x` and `y`. */
const toXY = (g: BoardGeom, a: number, b: number): Point => (g.o === 'h' ? { x: a, y: b } : { x: b, y: a });

export const pt = (g: BoardGeom, a: number, b: number) => toXY(g, a * g.ua, b * g.ub);

export function box(g: BoardGeom, a: number, b: number, alongA: number, alongB: number): Box {
  const size = pt(g, alongA, alongB);
  return { ...pt(g, a, b), w: size.x, h: size.y };
}

export function pointInfo(point: number) {
  const far = point >= 13;
  const col = far ? point - 13 : 12 - point;
  return { far, col, a: 34 + 40 * col + (col >= 6 ? 40 : 0), amber: far === (col % 2 === 0) };
}

/** Returns the centre of checker `i` in a stack of `n`, counted from the frame. */
export function checkerXY(g: BoardGeom, point: number, i: number, n: number): Point {
  const { far, a } = pointInfo(point);
  const size = Math.max(n, i + 1);
  const lane = LANE_LENGTH * g.ub;
  const hasSpace = size <= Math.max(1, Math.floor(lane / g.d));
  const step = hasSpace ? g.d : Math.max(4, (lane - g.d) / (size - 1));
  const b = far ? BOARD_FRAME_WIDTH * g.ub + g.r + i * step : (DB - BOARD_FRAME_WIDTH) * g.ub - g.r - i * step;
  return toXY(g, a * g.ua, b);
}

/** Returns the centre of hit checker `i` of `n`. Each player has one half of the bar. */
export function barXY(g: BoardGeom, mine: boolean, i: number, n: number): Point {
  const start = (mine ? 216 : 120) * g.ub;
  const end = mine ? (DB - BOARD_FRAME_WIDTH) * g.ub - g.r : BOARD_FRAME_WIDTH * g.ub + g.r;
  const size = Math.max(n, i + 1);
  const step = size <= 1 ? g.d : Math.min(g.d, Math.abs(end - start) / (size - 1));
  return toXY(g, BAR_A * g.ua, mine ? start + i * step : start - i * step);
}

export const trayBox = (g: BoardGeom, mine: boolean) => box(g, 542, mine ? 176 : BOARD_FRAME_WIDTH, 40, 146);

/** Returns the area of a borne-off checker in the tray. The checker is drawn from the side, as a narrow strip. */
export function traySlab(g: BoardGeom, mine: boolean, slot: number): Box {
  const b = mine ? DB - BOARD_FRAME_WIDTH - (slot + 1) * SLOT_LENGTH : BOARD_FRAME_WIDTH + slot * SLOT_LENGTH;
  return box(g, 547, b + SLOT_GAP, 30, SLOT_LENGTH - 2 * SLOT_GAP);
}

export function trayXY(g: BoardGeom, mine: boolean, slot: number): Point {
  const { x, y, w, h } = traySlab(g, mine, Math.min(slot, SLOTS - 1));
  return { x: x + w / 2, y: y + h / 2 };
}

export function trianglePath(g: BoardGeom, point: number): string {
  const { far, a } = pointInfo(point);
  const base = far ? BOARD_FRAME_WIDTH : DB - BOARD_FRAME_WIDTH;
  const tip = far ? base + POINT_LENGTH : base - POINT_LENGTH;
  const [start, end, top] = [pt(g, a - HALF_BASE, base), pt(g, a + HALF_BASE, base), pt(g, a, tip)];
  return `M${start.x} ${start.y}L${end.x} ${end.y}L${top.x} ${top.y}Z`;
}

export function labelXY(g: BoardGeom, point: number): Point {
  const { far, a } = pointInfo(point);
  return pt(g, a, far ? 7 : DB - 7);
}

export function diceXY(g: BoardGeom, count: number): Point[] {
  const step = g.die + 8 * Math.min(g.ua, g.ub);
  return Array.from({ length: count }, (_, i) =>
    toXY(g, DICE_A * g.ua + (i - (count - 1) / 2) * step, (DB / 2) * g.ub),
  );
}

// Touch areas. The area of a point includes the frame next to the point.

export function pointHit(g: BoardGeom, point: number): Box {
  const { far, a } = pointInfo(point);
  return box(g, a - 20, far ? 0 : DB / 2, 40, DB / 2);
}

/** Size that a tap area should have. On most phones, a point is narrower. */
const MIN_TAP_SIZE = 44;

/**
 * Returns the tap area of a point that can be used now. If the point is narrow, the area extends over neighbours that
 * can't be used. `isUseful` receives a neighbouring point, 25 for the bar or 0 for the tray.
 */
export function tavlaPointTapArea(g: BoardGeom, point: number, isUseful: (place: number) => boolean): Box {
  const { far, col } = pointInfo(point);
  const hit = pointHit(g, point);
  const extension = Math.max(0, (MIN_TAP_SIZE - (g.o === 'h' ? hit.w : hit.h)) / 2);
  const direction = far ? 1 : -1;
  // In the far half, the bar and the tray belong to the other player, so the area may extend over them.
  const previous = col === 6 ? (far ? null : 25) : col === 0 ? null : point - direction;
  const next = col === 5 ? (far ? null : 25) : col === 11 ? (far ? null : 0) : point + direction;
  const start = previous !== null && isUseful(previous) ? 0 : extension;
  const end = next !== null && isUseful(next) ? 0 : extension;
  const { x, y, w, h } = hit;
  return g.o === 'h' ? { x: x - start, y, w: w + start + end, h } : { x, y: y - start, w, h: h + start + end };
}

export const barHit = (g: BoardGeom) => box(g, 254, DB / 2, 40, DB / 2);
export const offHit = (g: BoardGeom) => box(g, 534, DB / 2, 62, DB / 2);

/**
 * Returns the place at `x` and `y`: 25 for the player's bar, 0 for the player's tray, a point in seat 0's numbering, or
 * −1 for anything else. Runs on the UI thread at every movement of a drag.
 */
export function hitCode(o: 0 | 1, ua: number, ub: number, me: 0 | 1, x: number, y: number): number {
  'worklet';
  const a = o === 0 ? x / ua : y / ua;
  const b = o === 0 ? y / ub : x / ub;
  if (b < -30 || b > 366 || a < -30 || a > 656) return -1;
  const near = b >= 168;
  if (a >= 534) return near ? 0 : -1;
  if (a >= 254 && a < 294) return near ? 25 : -1;
  const left = a < 254;
  const colInField = Math.floor((a - (left ? 14 : 294)) / 40);
  const col = (left ? 0 : 6) + Math.max(0, Math.min(5, colInField));
  const point = near ? 12 - col : 13 + col;
  return me === 1 ? 25 - point : point;
}
