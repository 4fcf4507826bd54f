export interface RingPoint {
  x: number;
  y: number;
}

interface Ring {
  w: number;
  h: number;
  cx: number;
  cy: number;
  rx: number;
  ry: number;
  /** Diameter of a picture */
  avatar: number;
  seatW: number;
  seatH: number;
  /** Centre of each seat's picture, by seat number */
  points: RingPoint[];
}

interface SeatTexts {
  /** Whether the texts of all seats move closer to their pictures */
  tight: boolean;
  /** For each seat, whether the line below the name moves onto the bottom of the picture */
  covered: boolean[];
  /** Vertical range from the texts of the upper seats to the player's own picture */
  middle: { from: number; to: number };
}

/** Where the players of a table sit around its middle */
export interface RingGeometry extends Ring, SeatTexts {
  /** Maximum width of each name plate */
  nameW: number[];
  /**
   * How much further each plate can extend to the right of its picture than to the left. Negative if it can extend
   * further to the left.
   */
  nameOver: number[];
}

export interface RingLayoutOptions {
  /** The diameter to try first */
  avatar: number;
  scale?: number;
  minAvatar?: number;
  maxRx?: number;
  maxRy?: number;
  /**
   * Space for the content in the middle. The pictures shrink until it is high enough, but not below `minAvatar`. Its
   * width only limits how far names extend towards the middle.
   */
  middleH?: number;
  middleW?: number;
}

interface LabelLayout {
  /** Distance from the picture to the name, height of the name, and distance from the name to the line below it */
  nameTop: number;
  nameH: number;
  captionTop: number;
}

/** All sizes at scale 1 */
export const CAPTION_H = 13;
export const SEAT_LABEL_LAYOUT: LabelLayout = { nameTop: 6, nameH: 18, captionTop: 2 };
export const TIGHT_SEAT_LABEL_LAYOUT: LabelLayout = { nameTop: 1, nameH: 16, captionTop: 0 };
const heightOf = ({ nameTop, nameH, captionTop }: LabelLayout) => nameTop + nameH + captionTop + CAPTION_H;
/** How far badges extend above the picture */
const BADGE_TOP = 5;
const LABEL_H = heightOf(SEAT_LABEL_LAYOUT);
/** Distance from a picture to the bottom of its name */
const NAME_H = SEAT_LABEL_LAYOUT.nameTop + SEAT_LABEL_LAYOUT.nameH;

/**
 * Places the players in a ring, with the viewer at the bottom. The pictures start at the size `avatar` and shrink until
 * no picture or name covers another one, and until the content in the middle fits. They never become smaller than
 * `minAvatar`.
 */
export function ringLayout(
  count: number,
  mySeat: number,
  w: number,
  h: number,
  {
    avatar,
    scale = 1,
    minAvatar = 36 * scale,
    maxRx = Infinity,
    maxRy = Infinity,
    middleH = -Infinity,
    middleW = 0,
  }: RingLayoutOptions,
): RingGeometry {
  const n = Math.max(1, count);
  const ownSeat = mySeat >= 0 && mySeat < n ? mySeat : 0;
  for (let size = avatar; ; size = Math.max(minAvatar, size - 4 * scale)) {
    const seatW = size + 22 * scale;
    const top = size / 2 + 6 * scale;
    const bottom = h - size / 2 - LABEL_H * scale - 2;
    const cx = w / 2;
    const cy = (top + bottom) / 2;
    const rx = Math.max(0, Math.min(maxRx, w / 2 - seatW / 2 - 2));
    const ry = Math.max(0, Math.min(maxRy, (bottom - top) / 2));
    const points = Array.from({ length: n }, (_, seat) => {
      const angle = Math.PI / 2 + (((seat - ownSeat + n) % n) * 2 * Math.PI) / n;
      return { x: cx + rx * Math.cos(angle), y: cy + ry * Math.sin(angle) };
    });
    const ring = { w, h, cx, cy, rx, ry, avatar: size, seatW, seatH: size + LABEL_H * scale, points };
    const texts = textsOf(ring, scale);
    const isMiddleTooLow = texts.middle.to - texts.middle.from < middleH;
    if (size > minAvatar && (isMiddleTooLow || collides(points, size, seatW, scale))) continue;
    const shownTexts = isMiddleTooLow ? raisedTexts(ring, scale, texts) : texts;
    const plates = platesOf({ ...ring, ...shownTexts }, scale, middleW, middleH);
    return {
      ...ring,
      ...shownTexts,
      nameW: plates.map(({ width }) => width),
      nameOver: plates.map(({ over }) => over),
    };
  }
}

/**
 * Returns the vertical centre for content of this height: about halfway between the names above and the pictures below.
 * Content that fits into `middle` always stays within that range.
 */
export const computeRingContentCentreY = (
  { cy, middle: { from, to } }: Ring & SeatTexts,
  scale: number,
  height: number,
) => Math.max(from + height / 2, Math.min(to - height / 2, cy + (NAME_H * scale) / 2));

/**
 * Returns how wide content of this height can be in the middle before it covers a picture at the sides. Infinite if no
 * picture is beside the content.
 */
export function maxRingContentWidth(ring: Ring & SeatTexts, scale: number, height: number) {
  const y = computeRingContentCentreY(ring, scale, height);
  const besideContent = ring.points
    .map((point) => ({ aside: Math.abs(point.x - ring.cx), down: Math.abs(point.y - y) }))
    .filter(({ aside, down }) => aside > ring.avatar / 2 && down < (ring.avatar + height) / 2);
  return 2 * Math.min(...besideContent.map(({ aside }) => aside)) - ring.avatar;
}

type Box = readonly [left: number, top: number, right: number, bottom: number];

function collides(points: readonly RingPoint[], avatar: number, seatW: number, scale: number) {
  const boxes = points.map(({ x, y }): Box[] => {
    const half = avatar / 2;
    const nameTop = y + half + SEAT_LABEL_LAYOUT.nameTop * scale;
    return [
      [x - half, y - half, x + half, y + half],
      [x - 0.4 * seatW, nameTop, x + 0.4 * seatW, nameTop + SEAT_LABEL_LAYOUT.nameH * scale],
    ];
  });
  const tolerance = 2 * scale;
  const overlap = (a: Box, b: Box) =>
    Math.min(a[2], b[2]) - Math.max(a[0], b[0]) > tolerance && Math.min(a[3], b[3]) - Math.max(a[1], b[1]) > tolerance;
  return boxes.some((one, seat) =>
    boxes.slice(seat + 1).some((other) => one.some((part) => other.some((next) => overlap(part, next)))),
  );
}

/** Returns for each seat whether another one is less than `down` below it and less than `aside` to the side. */
const crowdedSeats = ({ points }: Ring, down: number, aside: number) =>
  points.map((seat) => points.some(({ x, y }) => y > seat.y && y - seat.y < down && Math.abs(x - seat.x) < aside));

function textsOf(ring: Ring, scale: number): SeatTexts {
  // If a picture would cover the line below a name, the texts of all seats move closer to their pictures.
  const tight = crowdedSeats(ring, ring.seatH, 0.8 * ring.seatW).includes(true);
  return {
    tight,
    // If the badges of the next seat would still cover the line below a name, that line moves onto the picture above
    // the name. The badges may cover the lowest 3 points of the line, which contain only the tails of letters like ş.
    covered: crowdedSeats(
      ring,
      ring.avatar + (heightOf(TIGHT_SEAT_LABEL_LAYOUT) - 3 + BADGE_TOP) * scale,
      0.75 * ring.avatar,
    ),
    middle: middleBelow(ring, scale, heightOf(tight ? TIGHT_SEAT_LABEL_LAYOUT : SEAT_LABEL_LAYOUT)),
  };
}

/**
 * Returns the layout of the texts if the content in the middle doesn't fit. The lines below the names of the upper
 * seats move onto the pictures, which leaves their space to the content.
 */
const raisedTexts = (ring: Ring, scale: number, { covered }: SeatTexts): SeatTexts => ({
  tight: true,
  covered: covered.map((isCovered, seat) => isCovered || ring.points[seat].y < topOf(ring) + 1),
  middle: middleBelow(ring, scale, heightOf(TIGHT_SEAT_LABEL_LAYOUT) - CAPTION_H),
});

/**
 * Returns how far each name plate can extend. A seat without a neighbour at the height of its name has space for a
 * longer one.
 */
function platesOf(ring: Ring & SeatTexts, scale: number, middleW: number, middleH: number) {
  const { points, w, cx, avatar, seatW, tight, middle } = ring;
  const { nameTop, nameH } = tight ? TIGHT_SEAT_LABEL_LAYOUT : SEAT_LABEL_LAYOUT;
  // The width reserved for the content in the middle is `middleW`, or less if the pictures at the sides leave less.
  const contentW = middleW > 0 ? Math.min(middleW, maxRingContentWidth(ring, scale, middleH)) : 0;
  const contentY = computeRingContentCentreY(ring, scale, middleH);
  return points.map(({ x, y }, seat) => {
    const top = y + avatar / 2 + nameTop * scale;
    const bottom = top + nameH * scale;
    const [left, right] = [
      [x, 0.8 * seatW],
      [w - x, 0.8 * seatW],
    ];
    /** Limits how far the name may extend towards something at `otherX`. */
    const limitTowards = (otherX: number, maxReach: number) => {
      if (otherX < x + 1) left.push(maxReach);
      if (otherX > x - 1) right.push(maxReach);
    };
    if (bottom > middle.from && top < middle.to) limitTowards(cx, Math.abs(x - cx) - middleW / 2);
    for (const [other, point] of points.entries()) {
      if (other === seat) continue;
      const aside = Math.abs(point.x - x);
      // Both names may be long, so they share the distance.
      if (Math.abs(point.y - y) < nameH * scale) limitTowards(point.x, aside / 2);
      const isFaceBeside = bottom > point.y - avatar / 2 - BADGE_TOP * scale && top < point.y + avatar / 2;
      if (isFaceBeside) limitTowards(point.x, aside - avatar / 2 - BADGE_TOP * scale);
    }
    const isBesideMiddle = contentW > 0 && bottom > contentY - middleH / 2 && top < contentY + middleH / 2;
    // The edge of a plate is empty, so it may overlap the content a little.
    const toMiddle = isBesideMiddle ? Math.max(avatar, 2 * Math.abs(x - cx) - contentW) / 2 + 2.5 * scale : Infinity;
    const [toLeft, toRight] = [left, right].map((limits, side) =>
      Math.min(Math.max(seatW / 2 + 2 * scale, Math.min(...limits) - 2), (side === 0) === x > cx ? toMiddle : Infinity),
    );
    return { width: toLeft + toRight, over: toRight - toLeft };
  });
}

const topOf = ({ points }: Ring) => Math.min(...points.map(({ y }) => y));

const middleBelow = (ring: Ring, scale: number, labelH: number) => ({
  from: topOf(ring) + ring.avatar / 2 + labelH * scale,
  to: ring.cy + ring.ry - ring.avatar / 2 - BADGE_TOP * scale,
});
