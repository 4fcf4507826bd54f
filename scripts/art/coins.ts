/*
 * Builds SVG markup for coins: one detailed front, and simpler flat or leaning coins that are
 * combined into stacks and heaps. The simpler ones refer to gradients by id, so they show their
 * colours only in a picture that also contains the shared definitions. Stacks and heaps scatter
 * their coins with a seeded generator, so the same arguments give the same markup each time.
 */
import { seededRng } from '../../src/games/random';
import { wordSvgPath } from './letters';
import { linearGradient, radialGradient } from './paint';

/** Draws the front of the coin in a square of 100. */
export function drawCoinFace(): string {
  const { d, width } = wordSvgPath('P', 33, 0);
  const letter = `d="${d}" fill="none" stroke-linecap="round" stroke-linejoin="round"`;
  // Subtracting half the letter's width centres it whatever its outline. The offsets shift the
  // pale copy that is drawn underneath as a lit edge.
  const at = (dx: number, dy: number) => `transform="translate(${50.8 - width / 2 + dx} ${33.5 + dy})"`;
  // The beads start at the top and run clockwise: bead 0 is at (50, 9.4) and bead 7, a quarter
  // turn on, at (89.6, 49). The same markup is drawn twice, dark and then pale with a small shift,
  // which makes the beads look raised.
  const beads = Array.from({ length: 28 }, (_, i) => {
    const angle = (2 * Math.PI * i) / 28;
    return `<circle cx="${(50 + 39.6 * Math.sin(angle)).toFixed(2)}" cy="${(49 - 39.6 * Math.cos(angle)).toFixed(2)}" r="1.7"/>`;
  }).join('');
  return `<defs>
    ${linearGradient('rim', [
      [0, '#FFF0B3'],
      [0.45, '#F4BD37'],
      [1, '#B8720C'],
    ])}
    ${radialGradient(
      'plate',
      [
        [0, '#FFE897'],
        [0.6, '#F9C840'],
        [1, '#E79F1C'],
      ],
      [0.38, 0.28, 0.85],
    )}
    ${linearGradient('lip', [
      [0, '#A8650A'],
      [1, '#FFE9A0'],
    ])}</defs>
    <circle cx="50" cy="51.5" r="47.5" fill="#8C5208"/>
    <circle cx="50" cy="49" r="46.6" fill="url(#rim)" stroke="#B06A0A" stroke-width="1.8"/>
    <g fill="#C98414">${beads}</g><g fill="#FFF3C4" transform="translate(-0.5 -0.7)">${beads}</g>
    <circle cx="50" cy="49" r="34" fill="url(#plate)" stroke="url(#lip)" stroke-width="2.6"/>
    <path ${letter} ${at(0.8, 1.2)} stroke="#FFF1B8" stroke-width="9.4"/>
    <path ${letter} ${at(0, 0)} stroke="#A9620A" stroke-width="9.4"/>
    <path d="M20 36 C25 22 37 14 50 13" fill="none" stroke="#FFFFFF" stroke-width="3.4" stroke-linecap="round" opacity="0.7"/>`;
}

/** The gradients that the coins below are painted with. Include them once in each picture that shows such coins. */
export const COIN_DEFS = `${linearGradient(
  'coinEdge',
  [
    [0, '#B46E0B'],
    [0.25, '#F2B632'],
    [0.45, '#FFE58C'],
    [0.7, '#DB9118'],
    [1, '#8F5207'],
  ],
  [0, 0, 1, 0],
)}
  ${linearGradient(
    'coinTop',
    [
      [0, '#FFF0B0'],
      [0.5, '#FBCB45'],
      [1, '#E9A422'],
    ],
    [0, 0, 0.4, 1],
  )}`;

/** Draws a coin lying flat. `y` is the centre of its upper side. */
export function drawFlatCoin(x: number, y: number, r: number): string {
  // The upper side is squashed to 0.4 of its width. With a radius of 10, it is 4 high on each side
  // of `y`, and the edge below it is 3 thick.
  const ry = r * 0.4;
  const thickness = r * 0.3;
  // The edge goes down, round the front and up again. The upper side is painted afterwards and
  // hides the straight line that closes the path.
  return `<path d="M${x - r} ${y} v${thickness} a${r} ${ry} 0 0 0 ${2 * r} 0 v${-thickness} Z" fill="url(#coinEdge)" stroke="#7C4705" stroke-width="0.5"/>
    <ellipse cx="${x}" cy="${y}" rx="${r}" ry="${ry}" fill="url(#coinTop)" stroke="#A9640A" stroke-width="0.5"/>
    <ellipse cx="${x}" cy="${y}" rx="${r * 0.7}" ry="${ry * 0.68}" fill="none" stroke="#C47E12" stroke-width="${r * 0.07}"/>
    <ellipse cx="${x}" cy="${y}" rx="${r * 0.24}" ry="${ry * 0.24}" fill="#D08A14"/>`;
}

/** Draws a stack of `count` coins. `y` is its lower end. */
export function drawCoinStack(x: number, y: number, r: number, count: number, seed = 3): string {
  const rng = seededRng(seed);
  // A flat coin reaches 0.3 r + 0.4 r below its centre, so starting at 0.7 r puts the lowest
  // coin's rim on `y`. Each further coin rises by one thickness. They are drawn from the bottom
  // up, so that upper coins cover lower ones.
  return Array.from({ length: count }, (_, i) =>
    drawFlatCoin(x + (rng() - 0.5) * r * 0.16, y - r * 0.7 - i * r * 0.3, r),
  ).join('');
}

/** Draws a coin whose front is turned to the viewer. */
export function drawLeaningCoin(x: number, y: number, r: number, turn: number): string {
  // SVG applies the transforms from right to left: the coin is flattened, then turned, then moved.
  // The dark circle sticks out below the face as its edge.
  return `<g transform="translate(${x} ${y}) rotate(${turn}) scale(1 0.86)"><circle cy="${r * 0.14}" r="${r}" fill="#9A5C09"/>
    <circle r="${r}" fill="url(#coinTop)" stroke="#A9640A" stroke-width="0.5"/><circle r="${r * 0.7}" fill="none" stroke="#C47E12" stroke-width="${r * 0.1}"/>
    <path transform="scale(${r * 0.045})" d="M0 -8 L2.2 -2.6 8 -2.6 3.4 1 5 7 0 3.4 -5 7 -3.4 1 -8 -2.6 -2.2 -2.6 Z" fill="#C47E12"/></g>`;
}

/** Draws a heap of coins, highest in the middle. The centres of all coins are between `left` and `right`. */
export function drawCoinHeap(left: number, right: number, base: number, height: number, r: number, seed = 5): string {
  const rng = seededRng(seed);
  // Rows are half a radius apart, so a height of 40 with a radius of 8 gives 10 rows.
  const rows = Math.max(2, Math.round(height / (r * 0.5)));
  let heap = '';
  for (let row = 0; row < rows; row++) {
    const fraction = row / rows;
    // The rows narrow along an ellipse. The inset of 0.4 r leaves room for the sideways scatter of
    // at most 0.25 r.
    const halfWidth = ((right - left) / 2) * Math.sqrt(1 - fraction * fraction) - r * 0.4;
    // Near the top the width can shrink to nothing or below, so at least one coin is kept. A
    // single coin goes in the middle, which also avoids dividing by `count - 1` = 0.
    const count = Math.max(1, Math.round((2 * halfWidth) / (r * 1.15)));
    for (let i = 0; i < count; i++) {
      const x =
        (left + right) / 2 +
        (count === 1 ? 0 : -halfWidth + (2 * halfWidth * i) / (count - 1)) +
        (rng() - 0.5) * r * 0.5;
      const y = base - row * r * 0.5 - r * 0.3 + (rng() - 0.5) * r * 0.2;
      // A leaning coin draws one more random number than a flat one. Adding, removing or
      // reordering calls of `rng` therefore rearranges all coins that follow.
      heap += rng() < 0.3 ? drawLeaningCoin(x, y - r * 0.3, r * 0.86, (rng() - 0.5) * 50) : drawFlatCoin(x, y, r);
    }
  }
  return heap;
}
