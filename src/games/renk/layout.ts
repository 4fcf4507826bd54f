import { CARD_RATIO } from './palette';

/** Positions on the table, in points. Numbers that are multiplied by `k` are in units of the design. */

export interface Point {
  x: number;
  y: number;
}

export interface LayoutRect extends Point {
  w: number;
  h: number;
}

export type OtherSeatSide = 'top' | 'left' | 'right';

export interface RenkLayout {
  land: boolean;
  /** Points per unit of the design. */
  k: number;
  W: number;
  H: number;
  topSeat: Point;
  /** The seats at the sides: their top edge, and the horizontal centre of each. */
  sideY: number;
  side: { left: number; right: number };
  canak: Point;
  ring: LayoutRect;
  deck: Point;
  pile: Point;
  colorPill: Point;
  dirLabel: { cx: number; y: number };
  toastTop: number;
  toastMaxW: number;
  /** Position of the player's own row in portrait. */
  row: Point;
  handTop: number;
  handH: number;
  handX: number;
  handW: number;
  /** The x on which the fan is centred if there is enough space. */
  handCx: number;
  handPadTop: number;
  handCardW: number;
  pileCardW: number;
  /** The y from which the player's own card flies to the pile. */
  handPlayY: number;
  pickerK: number;
  deckC: Point;
  pileCardC: Point;
  tableC: Point;
  anchors: Record<OtherSeatSide | 'me', Point>;
  /** Landscape only: the toast, and the elements in the lower corners. */
  boxes?: {
    toast: LayoutRect;
    meAvatar: Point;
    status: LayoutRect;
    sonKart: Point;
    buttons: LayoutRect;
  };
}

/** Rotation of the pile's top card in degrees. A dropped card settles at the same angle. */
export const TOP_CARD_TILT = 7;

const clamp = (value: number, min: number, max: number) => Math.min(max, Math.max(min, value));

/**
 * Returns the layout for landscape if `sides` has the insets at the left and right, otherwise for portrait. `bottom` is
 * the height that stays free at the lower edge.
 */
export const renkLayout = (
  W: number,
  H: number,
  bottom: number,
  sides?: { left: number; right: number },
): RenkLayout => (sides ? landscape(W, H, bottom, sides.left, sides.right) : portrait(W, H, bottom));

/** Returns the centres of the top cards of the deck and the pile, and the width of a card on the pile. */
const cardCentres = (deck: Point, pile: Point, k: number) => ({
  deckC: { x: deck.x + 31 * k, y: deck.y + 44 * k },
  pileCardC: { x: pile.x + 64 * k, y: pile.y + 63.6 * k },
  pileCardW: 80 * k,
});

/** Returns the layout for portrait. The design is 390 × 706 units, and one unit is `k` points on the screen. */
function portrait(W: number, H: number, bottom: number): RenkLayout {
  const k = Math.max(0.62, Math.min(W / 390, (H - bottom) / 706));
  const left = (W - 390 * k) / 2;
  const x = (u: number) => left + u * k;

  const handH = 150 * k;
  const handTop = H - bottom - handH;
  const rowTop = handTop - 56 * k;
  const toastTop = rowTop - 34 * k;
  const centerY = (84 * k + toastTop - 2 * k) / 2;
  const y = (u: number) => centerY + u * k;

  const topSeat = { x: x(195), y: 4 * k };
  const sideY = y(-56);
  const deck = { x: x(88), y: y(-4) };
  const pile = { x: x(172), y: y(-18) };
  const me = { x: W / 2, y: handTop + 50 * k };
  return {
    land: false,
    k,
    W,
    H,
    topSeat,
    sideY,
    side: { left: x(38), right: x(352) },
    canak: { x: x(131), y: y(-178) },
    ring: { x: x(50), y: y(-81), w: 290 * k, h: 266 * k },
    deck,
    pile,
    colorPill: { x: x(180), y: y(118) },
    dirLabel: { cx: x(195), y: y(160) },
    toastTop,
    toastMaxW: W - 24,
    row: { x: x(9), y: rowTop },
    handTop,
    handH,
    handX: 0,
    handW: W,
    handCx: W / 2,
    handPadTop: 32 * k,
    handCardW: 66 * k,
    handPlayY: me.y,
    pickerK: clamp(k, 0.85, 1.15),
    ...cardCentres(deck, pile, k),
    tableC: { x: x(195), y: y(52) },
    anchors: {
      top: { x: topSeat.x - 32 * k, y: topSeat.y + 28 * k },
      left: { x: x(38), y: sideY + 28 * k },
      right: { x: x(352), y: sideY + 28 * k },
      me,
    },
  };
}

/** Returns the layout for landscape: a top row, a middle band, and a bottom row with the hand between two corners. */
function landscape(W: number, H: number, bottom: number, leftInset: number, rightInset: number): RenkLayout {
  const bottomEdge = H - bottom;
  const x0 = leftInset + 8;
  const x1 = W - rightInset - 8;
  const width = x1 - x0;
  const cx = (x0 + x1) / 2;
  // The scale depends on three things: the height of all rows, the width of the middle group, which needs 168 points
  // beside it, and the width of the bottom row.
  const k = clamp(Math.min((bottomEdge - 41) / 338.8, (width - 168) / 336, (width - 16) / 486), 0.55, 1.2);

  const handCardW = 70 * k;
  const cardH = CARD_RATIO * handCardW;
  const handPadTop = 20 * k;
  const handH = handPadTop + cardH + 18 * k;
  const handTop = bottomEdge - handH;

  const me = { x: x0, y: bottomEdge - 2 - 102 * k, w: 104 * k };
  const actions = { x: x1 - 150 * k, y: bottomEdge - 2 - 116 * k, w: 150 * k };
  const handX = me.x + me.w + 8;
  const handPlayY = handTop + handPadTop + cardH / 2;

  const avatar = 46 * k + 10;
  const topSeat = { x: cx, y: 2 };
  const topSeatHeight = avatar + 19;
  const bandTop = 2 + topSeatHeight + 2;
  const toastBottom = handTop - 4;
  const toastTop = toastBottom - 26 * k;
  const bandH = toastTop - 4 - bandTop;

  const groupX = cx - 168 * k;
  const groupY = bandTop + Math.max(0, (bandH - 128 * k) / 2);
  const midY = groupY + 64 * k;
  const pile = { x: groupX + 84 * k, y: groupY };
  const deck = { x: groupX, y: groupY + 2 * k };
  const pillX = groupX + 224 * k;

  const sideW = Math.max(76 * k, 74);
  const sideSeatHeight = topSeatHeight + 26 * k;
  const sideH = sideSeatHeight + 15 + 20 * k;
  const sideY = Math.max(60, Math.min(midY - sideSeatHeight / 2, toastBottom - sideH));
  const side = { left: x0 + sideW / 2, right: x1 - sideW / 2 };
  const toastMaxW = Math.min(W - 24, width - 2 * (sideW + 8));

  return {
    land: true,
    k,
    W,
    H,
    topSeat,
    sideY,
    side,
    canak: { x: cx + 78 * k, y: 2 },
    ring: { x: groupX - 24 * k, y: bandTop - 6, w: 384 * k, h: bandH + 12 },
    deck,
    pile,
    colorPill: { x: pillX, y: midY - 27 * k },
    dirLabel: { cx: pillX + 56 * k, y: midY + 3 * k },
    toastTop,
    toastMaxW,
    row: { x: 0, y: handTop },
    handTop,
    handH,
    handX,
    handW: Math.max(0, actions.x - 8 - handX),
    handCx: cx,
    handPadTop,
    handCardW,
    handPlayY,
    pickerK: clamp(Math.min((H - 24) / 215, (W - 2 * Math.max(leftInset, rightInset) - 24) / 516), 0.6, 1.1),
    ...cardCentres(deck, pile, k),
    tableC: { x: cx, y: midY },
    anchors: {
      top: { x: cx - 32 * k, y: 2 + avatar / 2 },
      left: { x: side.left, y: sideY + avatar / 2 },
      right: { x: side.right, y: sideY + avatar / 2 },
      me: { x: cx, y: handPlayY },
    },
    boxes: {
      toast: { x: cx - toastMaxW / 2, y: toastTop, w: toastMaxW, h: 26 * k },
      meAvatar: { x: me.x, y: me.y },
      status: { x: me.x, y: me.y + 54 * k, w: me.w, h: 48 * k },
      sonKart: { x: x1 - 142 * k, y: actions.y + 24 * k },
      buttons: { x: actions.x, y: actions.y + 76 * k, w: actions.w, h: 40 * k },
    },
  };
}

/** Top left corner of a card before it is rotated. */
export interface HandSlot extends Point {
  rot: number;
}

export interface HandLayout {
  slots: HandSlot[];
  /** Whether there are too many cards for a fan, so that they are in a scrollable strip. */
  scroll: boolean;
  contentW: number;
  cardW: number;
}

export function handSlots(count: number, L: RenkLayout): HandLayout {
  const { k, land, handW, handCardW: cardW, handPadTop } = L;
  if (count <= 0) return { slots: [], scroll: false, contentW: handW, cardW };

  const margin = land ? 0.22 * CARD_RATIO * cardW : 12 * k;
  const fullStep = land ? 0.56 * cardW : 36 * k;
  const minStep = land ? 0.34 * cardW : 22 * k;
  const step = count > 1 ? Math.min(fullStep, (handW - 2 * margin - cardW) / (count - 1)) : 0;
  if (count > 1 && step < minStep) return stripSlots(count, L);

  const span = cardW + (count - 1) * step;
  const centred = L.handCx - L.handX - span / 2;
  const left = land ? Math.max(margin, Math.min(handW - margin - span, centred)) : centred;
  const halfCount = ((count - 1) / 2) * (step / fullStep);
  // If there are many cards, limit the rotation of the outermost ones. Landscape has no height for a steep fan, and in
  // portrait the number of the leftmost card could be partly off the screen.
  const flattening = Math.min(1, 3 / halfCount);
  const slots = Array.from({ length: count }, (_, i) => {
    const t = (i - (count - 1) / 2) * (step / fullStep) * flattening;
    return { x: left + i * step, y: handPadTop + 1.1 * t * t * k, rot: clamp(4 * t, -18, 18) };
  });
  return { slots, scroll: false, contentW: handW, cardW };
}

function stripSlots(count: number, { k, land, handCardW: cardW, handPadTop }: RenkLayout): HandLayout {
  const margin = land ? 6 * k : 12 * k;
  const step = land ? 0.46 * cardW : 30 * k;
  const y = land ? handPadTop : 34 * k;
  const slots = Array.from({ length: count }, (_, i) => ({ x: margin + i * step, y, rot: 0 }));
  return { slots, scroll: true, contentW: 2 * margin + cardW + (count - 1) * step, cardW };
}

export interface DropZoneBounds {
  x0: number;
  y0: number;
  x1: number;
  y1: number;
}

/** Returns the area around the pile in which a card can be dropped. */
export function dropZone({ pile, k, land, handTop }: RenkLayout): DropZoneBounds {
  const y1 = pile.y + 150 * k;
  return { x0: pile.x - 22 * k, y0: pile.y - 40 * k, x1: pile.x + 150 * k, y1: land ? Math.min(y1, handTop) : y1 };
}

/**
 * Returns the places of the other seats in turn order, starting with the one after the player's own. In a match of
 * three or four, that seat is on the left, so that turns pass clockwise until somebody reverses the direction.
 */
export function seatPositions(seatCount: number): OtherSeatSide[] {
  if (seatCount <= 2) return ['top'];
  return seatCount === 3 ? ['left', 'right'] : ['left', 'top', 'right'];
}
