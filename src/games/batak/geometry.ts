import { cardHeight } from '../cards/cardDesigns';
import type { Box, CardPlace } from '../cards/cardDrag';
import { type BoxPose, type CardTableScale, DESIGN_W, makeStage, poseAroundOrigin } from '../cards/layers';

/** Edges of the top, middle and bottom bands of the portrait design, in design units. See `CardTableScale`. */
export const BATAK_BANDS = { top: 76, midTop: 200, midBottom: 528, bottom: 784 };
export const HAND_W = 64;
export const TRICK_W = 62;
/** How far a selected card is raised, in design units. */
export const SELECT_LIFT = 30;
/** Top of the touch area over the hand in portrait, in design units. */
export const HAND_TOUCH_TOP = 600;

interface Point {
  x: number;
  y: number;
}

export interface SeatBox extends Box {
  /** Width of the avatar's column. */
  av: number;
  /** `row` shows the cards beside the avatar, `top` and `side` show them below it. */
  mode: 'top' | 'side' | 'row';
}

export interface BubblePlace extends Point {
  tail: 'left' | 'right';
  /** Whether `x` is measured from the right edge of the table. */
  anchorRight?: boolean;
}

export interface DealEndLayout {
  p(u: number): number;
  width: number;
  cols: 1 | 2;
  padL: number;
  padR: number;
}

type Margins = { left: number; right: number };

/**
 * The layout of a Batak table, in points. Seats are numbered from the player: 1 is on the right, 2 across the table, 3
 * on the left.
 */
export interface BatakGeometry {
  land: boolean;
  W: number;
  H: number;
  /** Both convert a length from design units to points. `pt` is for the trick's cards. */
  p(u: number): number;
  pt(u: number): number;
  trickW: number;
  oval: { cx: number; cy: number; rx: number; ry: number };
  score: Point & { w: number };
  trump: Point & { w: number };
  bidBadge: Point;
  seats: Record<1 | 2 | 3, SeatBox>;
  statusTop: number;
  /** Distances from the left and right edges. */
  statusRow: Margins;
  chip: { cx: number; top: number; subTop: number };
  chipRow: Margins;
  /** Centre of the player's avatar. */
  me: Point;
  meBox: Point & { w: number };
  turn: Point & { column: boolean; maxW?: number };
  myTricks: { right: number; top?: number; bottom?: number; column: boolean; w?: number };
  bubbles: readonly [BubblePlace, BubblePlace, BubblePlace, BubblePlace];
  panel: {
    left: number;
    width: number;
    top?: number;
    bottom?: number;
    bid?: { left: number; width: number };
    /** How far the side seats move up to make room for the panel. */
    rise: number;
  };
  dealEnd: DealEndLayout;
  /** Touch area over the hand. */
  touch: Box;
  /** Area in which the player can drop a card to play it. */
  zone: Box;
  zoneRadius: number;
  dealFrom: Point;
  trick(rel: number): Required<Pick<BoxPose, 'x' | 'y' | 'rotate'>>;
  seatCenter(rel: number): Point;
  /** Returns the place of card `i` in a hand of `n`. The card is rotated about the middle of its lower edge. */
  handSlot(i: number, n: number, lift?: number): CardPlace;
  handEdges(n: number): number[];
  /** Returns the pose in which a card of the trick's size exactly covers hand card `i`. */
  handFlight(i: number, n: number, lift?: number): BoxPose;
  /** Returns the starting pose of a card that another player throws. */
  seatFlight(rel: number): BoxPose;
}

/** Returns a seat's position relative to the player: 0 is the player, 1 is the next in turn order, on the right. */
export const relSeat = (seat: number, mySeat: number) => (seat - mySeat + 4) % 4;

/** `scoreRows` is the number of rows in the score table. */
export function batakGeo(W: number, H: number, insets = { left: 0, right: 0 }, scoreRows = 4): BatakGeometry {
  return W > H ? landscapeGeo(W, H, insets, scoreRows) : portraitGeo(W, H);
}

/** A row of overlapping hand cards. All but the last show only a strip of width `step`. */
interface Fan {
  start: number;
  step: number;
  /** Width of a card. */
  w: number;
}

function handEdges({ start, step, w }: Fan, n: number): number[] {
  if (n <= 0) return [];
  return [...Array.from({ length: n }, (_, i) => start + i * step), start + (n - 1) * step + w];
}

/** Adds the functions that both layouts derive in the same way. */
function withSharedFunctions(
  layout: Omit<BatakGeometry, 'handEdges' | 'handFlight' | 'seatFlight'>,
  fanOf: (n: number) => Fan,
): BatakGeometry {
  const { trickW, handSlot, seatCenter } = layout;
  const trickH = cardHeight('batak', trickW);
  return {
    ...layout,
    handEdges: (n) => handEdges(fanOf(n), n),
    handFlight(i, n, lift) {
      const { x, y, w, h, rotate } = handSlot(i, n, lift);
      const box = poseAroundOrigin(x, y, w, h, rotate, 0.5, 1);
      return { x: box.x + (w - trickW) / 2, y: box.y + (h - trickH) / 2, rotate, scale: w / trickW };
    },
    seatFlight(rel) {
      const { x, y } = seatCenter(rel);
      const rotate = rel === 3 ? -30 : rel === 1 ? 30 : 0;
      return { x: x - trickW / 2, y: y - trickH / 2, rotate, scale: 0.4, opacity: 0.6 };
    },
  };
}

const radians = (degrees: number) => (degrees * Math.PI) / 180;

/** Returns how far a card that is rotated by `degrees` lies below the top of the hand's arc. */
const arcDrop = (degrees: number, radius: number) => (1 - Math.cos(radians(degrees))) * radius;

// --- portrait

/** Width that the turn clock's ring adds to an avatar. */
export const TURN_RING_SPACE = 10;
const NAME_H = 19;
/** Size of the other players' avatars. */
export const OTHERS_AVATAR_SIZE = 44;

const TRICK_SLOTS = [
  { x: 164, y: 386, rotate: 4 },
  { x: 212, y: 338, rotate: 12 },
  { x: 164, y: 288, rotate: -5 },
  { x: 116, y: 338, rotate: -14 },
];

function portraitGeo(W: number, H: number): BatakGeometry {
  const st = makeStage(W, H, BATAK_BANDS);
  const { x, yTop, yMid, yBot, px } = st;
  const avatar = px(OTHERS_AVATAR_SIZE) + TURN_RING_SPACE + NAME_H;
  const me = { x: x(34), y: yBot(565) };
  const centers = [me, { x: x(348), y: yMid(318) }, { x: x(190), y: yTop(104) }, { x: x(42), y: yMid(318) }];
  const side = { y: yMid(290), w: px(76), h: avatar + px(51), av: px(76), mode: 'side' } as const;
  const layout = {
    land: false,
    W,
    H,
    p: px,
    pt: px,
    trickW: px(TRICK_W),
    oval: { cx: x(195), cy: yMid(378), rx: px(133), ry: px(120) },
    score: { x: x(8), y: yTop(80), w: px(110) },
    trump: { x: x(258), y: yTop(80), w: px(126) },
    bidBadge: { x: x(258), y: yTop(136) },
    seats: {
      1: { ...side, x: x(310) },
      2: { x: x(126), y: yTop(76), w: px(128), h: avatar + px(26), av: px(128), mode: 'top' as const },
      3: { ...side, x: x(4) },
    },
    statusTop: yMid(492),
    statusRow: { left: 0, right: 0 },
    chip: { cx: x(195), top: yMid(336), subTop: yMid(438) },
    chipRow: { left: 0, right: 0 },
    me,
    meBox: { x: me.x - px(50), y: me.y - (px(40) + TURN_RING_SPACE) / 2, w: px(100) },
    turn: { x: x(66), y: yBot(552), column: false },
    myTricks: { right: W - x(380), top: yBot(551), column: false },
    bubbles: [
      { x: x(62), y: yBot(516), tail: 'left' },
      { x: W - x(316), y: yMid(292), tail: 'right', anchorRight: true },
      { x: x(176), y: yTop(180), tail: 'left' },
      { x: x(74), y: yMid(292), tail: 'left' },
    ] as const,
    panel: { left: x(40), top: yMid(300), width: px(310), rise: px(104) },
    dealEnd: { p: px, width: Math.min(W - 24, px(330)), cols: 1 as const, padL: 0, padR: 0 },
    touch: { x: 0, y: yBot(HAND_TOUCH_TOP), w: W, h: H - yBot(HAND_TOUCH_TOP) },
    zone: { x: x(94), y: yMid(266), w: px(202), h: px(226) },
    zoneRadius: px(60),
    dealFrom: { x: x(195), y: yMid(380) },
    trick(rel: number) {
      const slot = TRICK_SLOTS[rel] ?? TRICK_SLOTS[3];
      return { x: x(slot.x), y: yMid(slot.y), rotate: slot.rotate };
    },
    seatCenter: (rel: number) => centers[rel] ?? centers[3],
    handSlot: (i: number, n: number, lift?: number) => portraitSlot(st, i, n, lift),
  };
  return withSharedFunctions(layout, (n) => {
    const { start, step } = portraitFan(n);
    return { start: x(start), step: px(step), w: px(HAND_W) };
  });
}

/** Returns the fan of `n` cards in design units. `turn` is the angle between two neighbouring cards, in degrees. */
function portraitFan(n: number) {
  const step = n > 1 ? Math.min(40, 276 / (n - 1)) : 0;
  const turn = n > 1 ? Math.min(4, 30 / (n - 1)) : 0;
  return { start: (DESIGN_W - ((n - 1) * step + HAND_W)) / 2, step, turn };
}

function portraitSlot(st: CardTableScale, i: number, n: number, lift = 0): CardPlace {
  const { start, step, turn } = portraitFan(n);
  const rotate = (i - (n - 1) / 2) * turn;
  const w = st.px(HAND_W);
  const y = st.yBot(620 + 38 + arcDrop(rotate, 420) - lift);
  return { x: st.x(start + i * step), y, w, h: cardHeight('batak', w), rotate };
}

// --- landscape

const EDGE_GAP = 8;
/**
 * Height of the landscape design without its fixed distances: the upper seat and the status line (94), two trick cards
 * one above the other, a hand card, and the gaps.
 */
const LANDSCAPE_DESIGN_H = 94 + (2 * 77.76 + 6) + 12 + 92.16 + 7;
const LANDSCAPE_TRICK_W = 54;
/** Space for the bubble that says "Pas" beside a player. */
const BUBBLE_W = 52;

export const landscapeScale = (H: number, span: number) =>
  Math.max(0.5, Math.min(1.25, (H - 37) / LANDSCAPE_DESIGN_H, span / 600));

function landscapeGeo(W: number, H: number, insets: Margins, scoreRows: number): BatakGeometry {
  const L = insets.left + EDGE_GAP;
  const R = W - insets.right - EDGE_GAP;
  const span = R - L;
  const cx = (L + R) / 2;
  const k = landscapeScale(H, span);
  const p = (u: number) => u * k;
  const pt = (u: number) => (u * k * LANDSCAPE_TRICK_W) / TRICK_W;

  // The seat across from the player, and the status line below it.
  const avatar = p(OTHERS_AVATAR_SIZE) + TURN_RING_SPACE;
  const topH = avatar + NAME_H;
  const topAv = Math.max(avatar, 70);
  const top: SeatBox = { x: cx - topAv / 2, y: 4, w: topAv + p(6) + p(66), h: topH, av: topAv, mode: 'row' };
  const statusTop = 4 + topH + p(4);

  // The hand is at the bottom. The trick is between the status line and the hand.
  const handW = p(HAND_W);
  const handH = cardHeight('batak', handW);
  const handTop = H - 4 - p(7) - handH;
  const trickW = pt(TRICK_W);
  const trickH = cardHeight('batak', trickW);
  const dx = p(50);
  const dy = trickH / 2 + p(3);
  const fieldTop = statusTop + p(46);
  const fieldBottom = handTop - p(12);
  const cy = Math.max(fieldTop + dy + trickH / 2, (fieldTop + fieldBottom) / 2);

  // The player and the turn label are in the lower left corner, the tricks taken in the lower right. The hand gets the
  // space between them.
  const halfAvatar = (p(40) + TURN_RING_SPACE) / 2;
  const me = { x: L + Math.max(halfAvatar, 24), y: H - 4 - NAME_H - halfAvatar };
  const meTop = me.y - halfAvatar;
  const turnX = me.x + halfAvatar + p(8);
  const handLeft = turnX + p(118) + p(14);
  const handRight = R - p(112) - p(14);

  // The side seats are below the score table and the badges, and above the lower corners.
  const sideW = Math.max(p(76), 74);
  const sideH = topH + p(51);
  const minSideY = Math.max(4 + p(32) + scoreRows * p(20) + 2, 4 + p(86)) + p(6);
  const maxSideBottom = Math.min(meTop - p(10), H - 23 - p(66) - p(6));
  const sideY = Math.max(minSideY, Math.min(cy - avatar / 2, maxSideBottom - sideH));
  const side = { y: sideY, w: sideW, h: sideH, av: sideW, mode: 'side' } as const;
  const seats = { 1: { ...side, x: R - sideW }, 2: top, 3: { ...side, x: L } };

  // On a small phone, the texts of the score table and the badges need more width than the scale would give them.
  const scoreW = Math.max(84, p(110));
  const badgeW = Math.max(100, p(126));
  const statusHalf = Math.max(0, Math.min(cx - (L + scoreW + p(8)), R - badgeW - p(8) - cx));
  const chipHalf = Math.max(0, Math.min(cx - (L + sideW + p(8)), R - sideW - p(8) - cx));
  const rowAround = (halfWidth: number) => ({ left: cx - halfWidth, right: W - (cx + halfWidth) });
  // Make the bid panel wide enough for one row of bids, unless it would then cover the bubbles of the side players. If
  // so, try a smaller width. If that is still too wide, keep the panel's default width.
  const bubbleX = L + (sideW + avatar) / 2 + p(4);
  const bidHalf = Math.min(chipHalf, cx - (bubbleX + p(BUBBLE_W)));
  const bidWidth = [p(600) + 4, p(420) + 4].find((width) => width <= 2 * bidHalf);
  const touchTop = Math.max(handTop - p(SELECT_LIFT) - p(6), fieldBottom + p(4));
  const zoneW = 2 * dx + trickW + p(40);
  const zoneTop = fieldTop - p(8);
  const dealEndScale = Math.min(k, (H - 68) / 222, (span - 24) / 620);

  const fanOf = (n: number): Fan => {
    const step = n > 1 ? Math.min(p(48), Math.max(0, handRight - handLeft - handW) / (n - 1)) : 0;
    const width = (n - 1) * step + handW;
    return { start: Math.max(handLeft, Math.min(cx - width / 2, handRight - width)), step, w: handW };
  };
  const centers = [
    me,
    { x: seats[1].x + sideW / 2, y: sideY + avatar / 2 },
    { x: top.x + topAv / 2, y: top.y + avatar / 2 },
    { x: seats[3].x + sideW / 2, y: sideY + avatar / 2 },
  ];
  const layout = {
    land: true,
    W,
    H,
    p,
    pt,
    trickW,
    oval: { cx, cy, rx: p(150), ry: dy + trickH / 2 + p(12) },
    score: { x: L, y: 4, w: scoreW },
    trump: { x: R - badgeW, y: 4, w: badgeW },
    bidBadge: { x: R - badgeW, y: 4 + p(56) },
    seats,
    statusTop,
    statusRow: rowAround(statusHalf),
    chip: { cx, top: cy - p(62), subTop: cy - p(62) + p(102) },
    chipRow: rowAround(chipHalf),
    me,
    meBox: { x: me.x - halfAvatar - 4, y: meTop, w: 2 * halfAvatar + 8 },
    turn: { x: turnX, y: me.y - p(24), column: true, maxW: p(118) },
    myTricks: { right: W - R, bottom: 23, column: true, w: p(112) },
    bubbles: [
      { x: me.x - p(6), y: meTop - p(34), tail: 'left' },
      { x: W - (seats[1].x + (sideW - avatar) / 2) + p(4), y: sideY + p(4), tail: 'right', anchorRight: true },
      { x: top.x + top.w + p(6), y: top.y + p(8), tail: 'left' },
      { x: bubbleX, y: sideY + p(4), tail: 'left' },
    ] as const,
    panel: {
      left: cx - p(155),
      width: p(310),
      bottom: H - (handTop - p(6)),
      bid: bidWidth === undefined ? undefined : { left: cx - bidWidth / 2, width: bidWidth },
      rise: 0,
    },
    dealEnd: {
      p: (u: number) => u * dealEndScale,
      width: Math.min(span - 24, 620 * dealEndScale),
      cols: 2 as const,
      padL: insets.left,
      padR: insets.right,
    },
    touch: { x: handLeft - p(4), y: touchTop, w: handRight - handLeft + p(8), h: H - touchTop },
    zone: {
      x: cx - zoneW / 2,
      y: zoneTop,
      w: zoneW,
      h: Math.max(p(60), Math.min(fieldBottom + p(6), handTop - p(SELECT_LIFT) - p(10)) - zoneTop),
    },
    zoneRadius: p(60),
    dealFrom: { x: cx, y: cy },
    trick(rel: number) {
      const [ox, oy] = [
        [0, 1],
        [1, 0],
        [0, -1],
        [-1, 0],
      ][rel] ?? [0, 0];
      return {
        x: cx - trickW / 2 + ox * dx,
        y: cy - trickH / 2 + oy * dy,
        rotate: TRICK_SLOTS[rel]?.rotate ?? 0,
      };
    },
    seatCenter: (rel: number) => centers[rel] ?? centers[3],
    handSlot(i: number, n: number, lift = 0): CardPlace {
      const { start, step } = fanOf(n);
      const rotate = n > 1 ? (i - (n - 1) / 2) * Math.min(1.5, 12 / (n - 1)) : 0;
      return { x: start + i * step, y: handTop + arcDrop(rotate, p(600)) - p(lift), w: handW, h: handH, rotate };
    },
  };
  return withSharedFunctions(layout, fanOf);
}
