import { cardHeight } from '../cards/cardDesigns';
import type { Box, CardPlace } from '../cards/cardDrag';
import { type BoxPose, type CardTableScale, makeStage, poseAroundOrigin } from '../cards/layers';

/**
 * Positions of everything at a Pişti table. Each `CardTableScale` converts coordinates of the design to those of the
 * table. In portrait, all regions share one; in landscape, each has its own.
 */
export interface PistiGeometry {
  landscape: boolean;
  W: number;
  H: number;
  mid: CardTableScale;
  hand: CardTableScale;
  oppSeat: CardTableScale;
  oppFan: CardTableScale;
  oppTaken: CardTableScale;
  myTaken: CardTableScale;
  score: CardTableScale;
  mySeat: CardTableScale;
  turn: CardTableScale;
  event: CardTableScale;
  panel: CardTableScale;
  scoreW?: number;
  turnW?: number;
  eventRow?: { x: number; w: number };
  pileCountAt?: { x: number; y: number };
  /** Whether the opponent's points are shown beside the seat, in addition to the score bar. */
  showPoints: boolean;
  oval: { cx: number; cy: number; rx: number; ry: number; k: number };
  /** Touch area over the hand. */
  area: Box;
  zone: Box;
  panelLayout?: RoundEndPanelLayout;
}

export interface RoundEndPanelLayout {
  landscape: true;
  maxW: number;
  maxH: number;
  left: number;
  right: number;
}

export const PISTI_BANDS = { top: 76, bottom: 784, midTop: 218, midBottom: 528 };
export const HAND_W = 76;
export const PILE_W = 80;
export const CENTRE_X = 195;
const HAND_STEP = 70;

// Only the landscape layout uses these numbers. The first two are the top edges of the pile and of the hand's cards in
// the design.
const MID_REF_Y = 290;
const HAND_REF_Y = 662;
const COL_W = 362;
const SIDE_PAD = 8;
const EDGE_PAD = 6;
const COL_GAP = 10;
const MAX_SCALE = 1.2;
const SIDE_MAX_SCALE = 1.1;
const OPP_FAN_BOX = { x0: 138, y0: 78, w: 130, h: 64 };
const OPP_TAKEN_BOX = { x0: 278, y0: 74, w: 98, h: 76 };
const MY_TAKEN_BOX = { x0: 276, y0: 530, w: 102, h: 76 };
const SCORE_H = 63;
const TURN_H = 63;
const EVENT_H = 26;
const TICKER_H = 66;
export const PANEL_LAND_W = 640;
export const PANEL_LAND_H = 274;

/** Poses of the cards under the pile's top card, the highest one first. `x` and `y` are offsets in the pile's box. */
export const UNDER_POSES = [
  { x: 10, y: 9, r: 8 },
  { x: 8, y: 10, r: -9 },
  { x: 12, y: 6, r: 14 },
  { x: 6, y: 12, r: -18 },
] as const;

export function pistiGeo(W: number, H: number, insets = { left: 0, right: 0 }): PistiGeometry {
  return W > H ? landscapeGeometry(W, H, Math.max(0, insets.left), Math.max(0, insets.right)) : portraitGeometry(W, H);
}

function portraitGeometry(W: number, H: number): PistiGeometry {
  const st = makeStage(W, H, PISTI_BANDS);
  return {
    landscape: false,
    W,
    H,
    mid: st,
    hand: st,
    oppSeat: st,
    oppFan: st,
    oppTaken: st,
    myTaken: st,
    score: st,
    mySeat: st,
    turn: st,
    event: st,
    panel: st,
    showPoints: true,
    oval: { cx: st.x(CENTRE_X), cy: st.yMid(357), rx: st.px(173), ry: st.px(129), k: st.s },
    area: { x: 0, y: st.yBot(608), w: W, h: H - st.yBot(608) },
    zone: { x: st.x(116), y: st.yMid(266), w: st.px(158), h: st.px(188) },
  };
}

/** Size of a seat: an avatar of 48 units with its ring and its name. */
const seatBlock = (s: number) => ({ w: Math.max(70, 48 * s + 34), h: 48 * s + 30 });

function landscapeGeometry(W: number, H: number, insetL: number, insetR: number): PistiGeometry {
  /** Returns a region in which the point (refX, refY) of the design is at (x, y) on the table. */
  const region = (s: number, refX: number, x: number, refY: number, y: number): CardTableScale => {
    const across = (u: number) => x + (u - refX) * s;
    const down = (u: number) => y + (u - refY) * s;
    return { W, H, s, x: across, yTop: down, yMid: down, yBot: down, px: (u) => u * s };
  };

  const left = insetL + SIDE_PAD;
  const right = W - insetR - SIDE_PAD;
  const innerWidth = Math.max(0, right - left);
  const bottom = H - EDGE_PAD;
  const availableHeight = bottom - EDGE_PAD;
  const s = Math.max(0.5, Math.min(MAX_SCALE, (availableHeight - 8) / 300, (innerWidth - 280) / COL_W));
  const colW = COL_W * s;
  const sideW = Math.max(0, (innerWidth - colW) / 2 - COL_GAP);

  // In the side column, the opponent's cards are beside the seat or below it, depending on where they can be larger.
  const sideHeight = availableHeight - 12;
  const maxScale = Math.min(s, SIDE_MAX_SCALE, sideW / MY_TAKEN_BOX.w, (sideHeight - 36) / 200);
  const besideScale = Math.min(maxScale, (sideW - 38) / 178, (sideW - 74) / OPP_FAN_BOX.w, (sideHeight - 30) / 200);
  const belowScale = Math.min(maxScale, (sideHeight - 32) / 264);
  const isBeside = besideScale >= belowScale;
  const sideScale = Math.max(0.5, isBeside ? besideScale : belowScale);
  const seat = seatBlock(sideScale);

  const cx = left + innerWidth / 2;
  const handTop = bottom - 113 * s;
  const hand = region(s, CENTRE_X, cx, HAND_REF_Y, handTop);
  const midTop = EDGE_PAD + Math.max(0, (handTop - 57 * s - 8 - EDGE_PAD - 130 * s) / 2);
  const mid = region(s, CENTRE_X, cx, MID_REF_Y, midTop);
  const midBottom = midTop + 130 * s;
  const area = { x: cx - colW / 2 - 5, y: midBottom + 4, w: colW + 10, h: H - (midBottom + 4) };
  const zoneTop = Math.max(0, mid.yMid(266));

  const seatTop = bottom - seat.h;
  const turnTop = seatTop - 6 - TURN_H * sideScale;
  const scoreW = Math.min(200 * sideScale, sideW);
  const scoreH = SCORE_H * sideScale;
  const eventBottom = EDGE_PAD + EVENT_H * sideScale;
  const scoreTop = Math.max(
    eventBottom + 6,
    (eventBottom + turnTop - scoreH) / 2,
    // Leaves some space above the score if there is enough height.
    Math.min(TICKER_H, turnTop - 6 - scoreH),
  );

  const rightColumnX = right - sideW;
  const rightColumnCentre = rightColumnX + sideW / 2;
  const fanLeft = rightColumnX + (sideW - (OPP_FAN_BOX.w * sideScale + 4 + seat.w)) / 2;
  const seatMid = EDGE_PAD + 29 * sideScale;
  const oppSeat = region(
    sideScale,
    45,
    isBeside ? fanLeft + OPP_FAN_BOX.w * sideScale + 4 + seat.w / 2 : rightColumnCentre,
    111,
    seatMid,
  );
  const oppFan = isBeside
    ? region(sideScale, OPP_FAN_BOX.x0, fanLeft, OPP_FAN_BOX.y0, EDGE_PAD)
    : region(sideScale, OPP_FAN_BOX.x0, rightColumnCentre - 65 * sideScale, OPP_FAN_BOX.y0, EDGE_PAD + seat.h + 2);
  const topBlock = isBeside ? Math.max(seat.h, OPP_FAN_BOX.h * sideScale) : seat.h + 2 + OPP_FAN_BOX.h * sideScale;

  const maxW = Math.max(0, innerWidth - 8);
  const maxH = Math.max(0, H - 12);
  const panelScale = Math.max(0.6, Math.min(1, maxW / PANEL_LAND_W, maxH / PANEL_LAND_H));
  const ovalY = (midTop + midBottom) / 2;

  return {
    landscape: true,
    W,
    H,
    mid,
    hand,
    oppSeat,
    oppFan,
    oppTaken: region(
      sideScale,
      OPP_TAKEN_BOX.x0,
      rightColumnCentre - 49 * sideScale,
      OPP_TAKEN_BOX.y0,
      EDGE_PAD + topBlock + 6,
    ),
    myTaken: region(
      sideScale,
      MY_TAKEN_BOX.x0,
      rightColumnCentre - 51 * sideScale,
      MY_TAKEN_BOX.y0,
      bottom - MY_TAKEN_BOX.h * sideScale,
    ),
    score: region(sideScale, 95, left + (sideW - scoreW) / 2, 158, scoreTop),
    mySeat: region(sideScale, 42, left + seat.w / 2, 566, seatTop + 29 * sideScale),
    turn: region(sideScale, 80, left, 544, turnTop),
    event: region(sideScale, CENTRE_X, left + sideW / 2, 498, EDGE_PAD),
    panel: region(panelScale, 0, 0, 0, 0),
    scoreW,
    turnW: sideW,
    eventRow: { x: left, w: sideW },
    pileCountAt: { x: mid.x(281), y: mid.yMid(396) },
    showPoints: false,
    oval: { cx: mid.x(206), cy: ovalY, rx: 186 * s, ry: Math.min(78 * s, ovalY - 4 * s - 1), k: s },
    area,
    zone: { x: mid.x(116), y: zoneTop, w: 158 * s, h: Math.max(40 * s, area.y - 4 - zoneTop) },
    panelLayout: { landscape: true, maxW, maxH, left: insetL, right: insetR },
  };
}

/**
 * Returns the box of hand card `i` of `n` before its rotation, and its angle in the fan. The card rotates about a point
 * below it.
 */
export function handSlot(hand: CardTableScale, i: number, n: number, raised = false): CardPlace {
  const offset = i - (n - 1) / 2;
  const top = raised ? 640 : offset === 0 ? 658 : 662;
  const w = hand.px(HAND_W);
  return {
    x: hand.x(CENTRE_X - HAND_W / 2 + HAND_STEP * offset),
    y: hand.yBot(top),
    w,
    h: cardHeight('pisti', w),
    rotate: 6 * offset,
  };
}

/** Returns the box of a hand card as `handSlot` does, but for a rotation about the card's centre. */
export function handDragPose(hand: CardTableScale, i: number, n: number, raised = false): CardPlace {
  const { x, y, w, h, rotate } = handSlot(hand, i, n, raised);
  return { ...poseAroundOrigin(x, y, w, h, rotate, 0.5, 1.3), w, h };
}

export const handFlightPose = (hand: CardTableScale, i: number, n: number) => handDragPose(hand, i, n);

export const handCenters = (hand: CardTableScale, n: number) =>
  Array.from({ length: n }, (_, i) => hand.x(CENTRE_X + HAND_STEP * (i - (n - 1) / 2)));

export const handArea = (g: PistiGeometry) => g.area;
export const dropZone = (g: PistiGeometry) => g.zone;

export const pileBox = (st: CardTableScale): Box => ({ x: st.x(146), y: st.yMid(290), w: st.px(96), h: st.px(128) });

export const pileTopPose = (st: CardTableScale) => ({ x: st.x(154), y: st.yMid(297), rotate: 4 });

export function dropTarget(st: CardTableScale): CardPlace {
  const w = st.px(PILE_W);
  return { ...pileTopPose(st), w, h: cardHeight('pisti', w) };
}

/** Returns where a card played by the opponent starts its flight: at half size, in the middle of the fan. */
export function oppHandPose({ mid, oppFan }: PistiGeometry): BoxPose {
  const w = mid.px(PILE_W);
  return { x: oppFan.x(205) - w / 2, y: oppFan.yTop(110) - cardHeight('pisti', w) / 2, rotate: -8, scale: 0.5 };
}

/** Returns the point where swept cards land. */
export const takenCenter = ({ myTaken, oppTaken }: PistiGeometry, mine: boolean) =>
  mine ? { x: myTaken.x(332), y: myTaken.yBot(570) } : { x: oppTaken.x(331), y: oppTaken.yTop(107) };

/** Returns the point where the points of a pişti land. */
export function scoreCenter({ score, scoreW }: PistiGeometry, mine: boolean) {
  const y = score.yTop(178);
  if (scoreW === undefined) return { x: score.x(mine ? 146 : 244), y };
  return { x: score.x(95) + scoreW * (mine ? 0.255 : 0.745), y };
}
