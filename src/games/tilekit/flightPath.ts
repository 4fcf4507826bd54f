import { clamp01, mix, quad, smooth } from '../../ui/easing';

interface Point {
  x: number;
  y: number;
}

export interface FlightBoxes {
  /** Top left corners. */
  from: Point;
  to: Point;
  /** The size that the flying tile is drawn in. */
  w: number;
  h: number;
  /** The size that it has where it starts and where it lands, when that differs. */
  fromW?: number;
  fromH?: number;
  toW?: number;
  toH?: number;
  /** False flies straight; a number is the height of the arc. */
  arc?: false | number;
  /** Degrees, mid-way. */
  tilt?: number;
  /** Shrinks away into its target. */
  absorb?: boolean;
}

export interface FlightPath {
  /** Centres of the tile. */
  start: Point;
  control: Point;
  end: Point;
  scales: [number, number];
  tilt: number;
  /** How high the tile gets above the table, as its growth and its shadow tell. */
  peak: number;
  absorb: boolean;
  w: number;
  h: number;
  /** Where and how large the landing shows. */
  impact: Point & { size: number };
}

export function flightPath(flight: FlightBoxes): FlightPath {
  const { from, to, w, h, fromW = w, fromH = h, toW = w, toH = h, arc, absorb = false } = flight;
  const start = { x: from.x + fromW / 2, y: from.y + fromH / 2 };
  const end = { x: to.x + toW / 2, y: to.y + toH / 2 };
  const distance = Math.hypot(end.x - start.x, end.y - start.y);
  const height = arc === false ? 0 : (arc ?? Math.min(80, Math.max(20, 0.3 * distance)));
  const side = end.x >= start.x ? 1 : -1;
  return {
    start,
    control: {
      x: (start.x + end.x) / 2,
      y: height ? Math.min(start.y, end.y) - height : (start.y + end.y) / 2,
    },
    end,
    scales: [(fromW / w + fromH / h) / 2, (toW / w + toH / h) / 2],
    tilt: flight.tilt ?? side * Math.min(14, 5 + 0.025 * distance),
    peak: height ? 1 : 0.35,
    absorb,
    w,
    h,
    impact: { x: end.x, y: end.y + 0.32 * toH, size: toW },
  };
}

/** Where the tile is at `t` of its way, and how it looks there. */
export function flightPose(path: FlightPath, t: number, lift: number) {
  'worklet';
  return {
    x: quad(path.start.x, path.control.x, path.end.x, t) - path.w / 2,
    y: quad(path.start.y, path.control.y, path.end.y, t) - path.h / 2,
    z: Math.max(lift * (1 - smooth(0.55, 1, t)), Math.sin(Math.PI * t) * path.peak),
    scale: mix(path.scales[0], path.scales[1], t),
    turn: path.tilt * Math.sin(Math.PI * t),
    fade: path.absorb ? smooth(0.6, 1, t) : 0,
  };
}

/** How far a flipping tile has turned over: edge-on at a half, where its face takes over from its back. */
export const flipAt = (t: number): number => {
  'worklet';
  return clamp01((t - 0.12) / 0.5);
};
