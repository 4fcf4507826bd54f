/** Returns the SVG path of a star centred on 0, 0. */
export function starPath(rays: number, outer: number, inner: number): string {
  const points = Array.from({ length: rays * 2 }, (_, i) => {
    const radius = i % 2 === 0 ? outer : inner;
    const angle = (Math.PI * i) / rays;
    return `${(radius * Math.sin(angle)).toFixed(1)} ${(-radius * Math.cos(angle)).toFixed(1)}`;
  });
  return `M${points.join('L')}Z`;
}

/**
 * SVG paths that give each colour its own shape, for players who can't tell the colours apart: a tulip, a crescent, an
 * evil eye bead, a sun and a leaf. All are centred on 0, 0 and about 100 units high.
 */
export const COLOR_SHAPES = {
  red: 'M-40 -44 C-20 -38 -14 -26 -13 -18 C-10 -34 -4 -44 0 -52 C4 -44 10 -34 13 -18 C14 -26 20 -38 40 -44 C48 8 34 46 0 46 C-34 46 -48 8 -40 -44 Z',
  black: 'M36 -42 A48 48 0 1 0 36 42 A42 42 0 0 1 36 -42 Z',
  blue: 'M0 -48 A48 48 0 1 1 0 48 A48 48 0 1 1 0 -48 Z M0 -26 A26 26 0 1 0 0 26 A26 26 0 1 0 0 -26 Z M0 -12 A12 12 0 1 1 0 12 A12 12 0 1 1 0 -12 Z',
  yellow: starPath(8, 54, 30),
  green:
    'M48 -48 C52 -10 44 16 23 32 C6 45 -13 41 -24 34 L-42 52 L-52 42 L-34 24 C-41 13 -45 -6 -32 -23 C-16 -44 10 -52 48 -48 Z M28 -28 L-22 12 L-12 22 Z',
};
