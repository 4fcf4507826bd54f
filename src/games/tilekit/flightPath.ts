import { clamp01, mix, quad, smooth } from '../../ui/easing';

interface Point {
  x: number;
  y: number;
}

export interface FlightBoxes {
  /** Top left corners of the start and the target. */
  from: Point;
  to: Point;
  /** Size in which the flying tile is drawn. */
  w: number;
  h: number;
  /** Size at the start and at the end, if different. */
  fromW?: number;
  fromH?: number;
  toW?: number;
  toH?: number;
  /** `false` flies straight; a number sets the height of the arc. */
  arc?: false | number;
  /** Tilt in degrees at mid-flight. */
  tilt?: number;
  /** Shrinks and fades into the target. */
  absorb?: boolean;
}

export interface FlightPath {
  /** Points of the quadratic curve that the tile's centre follows. */
  start: Point;
  control: Point;
  end: Point;
  scales: [number, number];
  tilt: number;
  /** How high the tile rises above the table, shown by its scale and shadow. */
  peak: number;
  absorb: boolean;
  w: number;
  h: number;
  /** Position and size of the landing effect. */
  impact: Point & { size: number };
}

export function flightPath(flight: FlightBoxes): FlightPath {
  const { from, to, w, h, fromW = w, fromH = h, toW = w, toH = h, arc, absorb = false } = flight;
  const start = { x: from.x + fromW / 2, y: from.y + fromH / 2 };
  const end = { x: to.x + toW / 2, y: to.y + toH / 2 };
  const distance = Math.hypot(end.x - start.x, end.y - start.y);
  const arcHeight = arc === false ? 0 : (arc ?? Math.min(80, Math.max(20, 0.3 * distance)));
  const direction = end.x >= start.x ? 1 : -1;
  return {
    start,
    control: {
      x: (start.x + end.x) / 2,
      y: arcHeight ? Math.min(start.y, end.y) - arcHeight : (start.y + end.y) / 2,
    },
    end,
    scales: [(fromW / w + fromH / h) / 2, (toW / w + toH / h) / 2],
    tilt: flight.tilt ?? direction * Math.min(14, 5 + 0.025 * distance),
    peak: arcHeight ? 1 : 0.35,
    absorb,
    w,
    h,
    impact: { x: end.x, y: end.y + 0.32 * toH, size: toW },
  };
}

/** Returns the tile's position and appearance at `t`, from 0 to 1. */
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

/**
 * Returns how far a flipping tile has turned, from 0 to 1. At 0.5, the tile is edge-on, and its face replaces its back.
 */
export const flipProgress = (t: number): number => {
  'worklet';
  return clamp01((t - 0.12) / 0.5);
};
