/** Cuts a hand into one slot a card, halfway between neighbours, however much the cards overlap. */
export function edgesFromCenters(centers: readonly number[], halfCard: number): number[] {
  if (centers.length === 0) return [];
  const between = centers.slice(1).map((center, index) => (centers[index] + center) / 2);
  return [centers[0] - halfCard, ...between, centers.at(-1)! + halfCard];
}

/** The slot at `x`, or -1. */
export function stripIndex(edges: readonly number[], x: number): number {
  'worklet';
  for (let i = 0; i + 1 < edges.length; i++) {
    if (x >= edges[i] && x < edges[i + 1]) return i;
  }
  return -1;
}
