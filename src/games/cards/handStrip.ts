/**
 * Returns the edges of the strips that a hand is divided into, one strip per card. The edge between two neighbours is
 * halfway between their centres, however much the cards overlap.
 */
export function edgesFromCenters(centers: readonly number[], halfCard: number): number[] {
  if (centers.length === 0) return [];
  const boundaries = centers.slice(1).map((center, index) => (centers[index] + center) / 2);
  return [centers[0] - halfCard, ...boundaries, centers.at(-1)! + halfCard];
}

/** Returns the index of the strip at `x`, or -1. */
export function stripIndex(edges: readonly number[], x: number): number {
  'worklet';
  for (let i = 0; i + 1 < edges.length; i++) {
    if (x >= edges[i] && x < edges[i + 1]) return i;
  }
  return -1;
}

interface TurnedBox {
  x: number;
  y: number;
  w: number;
  h: number;
  /** Rotation about the box's centre, in degrees. */
  rotate: number;
}

/**
 * Returns the index of the card at a point, or -1. Where cards overlap, the last one counts. `stripIndex` alone isn't
 * enough, because the outer cards of a wide fan lean far out of their strips.
 */
export function cardIndexAt(slots: readonly TurnedBox[], px: number, py: number): number {
  'worklet';
  for (let i = slots.length - 1; i >= 0; i--) {
    const { x, y, w, h, rotate } = slots[i];
    const radians = (rotate * Math.PI) / 180;
    const dx = px - x - w / 2;
    const dy = py - y - h / 2;
    const across = dx * Math.cos(radians) + dy * Math.sin(radians);
    const down = dy * Math.cos(radians) - dx * Math.sin(radians);
    if (Math.abs(across) <= w / 2 && Math.abs(down) <= h / 2) return i;
  }
  return -1;
}
