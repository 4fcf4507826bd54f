/*
 * Paints a face as a PNG, with its colours and proportions chosen by a seeded random generator.
 * `layersOf` turns the random numbers into a list of coloured shapes from back to front,
 * `drawPortrait` blends them into each point, and `png` wraps the result. A shape is a function
 * that returns a distance, so shapes can be cut and mirrored by simple arithmetic. The order of
 * the calls to `rng` is part of the result: an additional or moved call changes the faces.
 */
import { crc32, deflateSync } from 'node:zlib';
import { type Rng, seededRng } from '../src/games/random';

// Phones draw no SVG from the network, so the faces of the evening's players are painted here, point by point.

const SIZE = 192;

type Colour = readonly [red: number, green: number, blue: number];
/** Distance to the edge of a shape in a square from -1 to 1; negative inside. */
type Shape = (x: number, y: number) => number;

/**
 * For example, F6D3B8 becomes [246, 211, 184].
 */
const hex = (text: string): Colour => {
  const value = Number.parseInt(text, 16);
  return [value >> 16, (value >> 8) & 255, value & 255];
};
const shades = (texts: string) => texts.split(' ').map(hex);

const SKINS = shades('F6D3B8 EFC09C E2AC84 CF9468 B97F57');
const HAIRS = shades('1F1713 35231A 4E3020 6D4426 8A5A2E B98545 5B5654');
const CLOTHES = shades('2E6F95 A23B4A 3D7A57 D08A2E 5D4A8C 27374D C75B7A 4B7F8C');
const SKIES = shades('F2C9A1 A9D4C8 B7C9EC F0D58C D9BFE3 F3B6A8 BFD9A3 C9D3DC');
const INK = hex('2A1E1B');
const WHITE = hex('FFFFFF');

/**
 * The distance is exact only for a circle. With radii of 0.2 and 0.1, a point 0.1 beyond the right
 * end gets (1.5 − 1) × 0.1 = 0.05. The sign and the zero at the edge are right for every ellipse.
 */
const ellipse =
  (cx: number, cy: number, rx: number, ry: number): Shape =>
  (x, y) => {
    const dx = (x - cx) / rx;
    const dy = (y - cy) / ry;
    return (Math.sqrt(dx * dx + dy * dy) - 1) * Math.min(rx, ry);
  };
/**
 * The greater of two distances is negative only where both are. The minus sign swaps the inside
 * and outside of `other`, which cuts it out.
 */
const without =
  (shape: Shape, other: Shape): Shape =>
  (x, y) =>
    Math.max(shape(x, y), -other(x, y));
/**
 * `y` grows downwards, so this keeps the part where `y` is less than the limit.
 */
const above =
  (shape: Shape, limit: number): Shape =>
  (x, y) =>
    Math.max(shape(x, y), y - limit);
const below =
  (shape: Shape, limit: number): Shape =>
  (x, y) =>
    Math.max(shape(x, y), limit - y);
/** Both halves of a face at once. */
const twice =
  (shape: Shape): Shape =>
  (x, y) =>
    shape(Math.abs(x), y);

/**
 * Needs random numbers below 1, because 1 would give an index past the end.
 */
const pick = <Value>(list: readonly Value[], rng: Rng) => list[Math.floor(rng() * list.length)];
const mix = (a: Colour, b: Colour, share: number): Colour =>
  [0, 1, 2].map((part) => a[part] + (b[part] - a[part]) * share) as unknown as Colour;

function layersOf(gender: 'f' | 'm', rng: Rng): [Shape, Colour][] {
  const skin = pick(SKINS, rng);
  const hair = pick(HAIRS, rng);
  const cloth = pick(CLOTHES, rng);
  const shade = mix(skin, hex('7A3E2A'), 0.28);
  const width = 0.36 + rng() * 0.04;
  const head = ellipse(0, -0.08, width, 0.46);
  const layers: [Shape, Colour][] = [];

  // The gender is checked first, so 'm' draws no random number here.
  const long = gender === 'f' && rng() < 0.75;
  // Long hair comes first, because it hangs behind the body and the head.
  if (long) layers.push([below(ellipse(0, 0.12, width + 0.17, 0.74), -0.5), mix(hair, INK, 0.25)]);
  layers.push([ellipse(0, 1.02, 0.78, 0.5), cloth]);
  layers.push([ellipse(0, 0.56, 0.2, 0.16), mix(cloth, INK, 0.2)]);
  layers.push([ellipse(0, 0.42, 0.14, 0.22), shade]);
  layers.push([twice(ellipse(width, -0.04, 0.06, 0.1)), shade]);
  layers.push([head, skin]);
  layers.push([twice(ellipse(width * 0.62, 0.1, 0.08, 0.05)), mix(skin, hex('E2705F'), 0.25)]);

  // Below 0.2 there's only a beard, between 0.2 and 0.35 also a moustache, and from there to 0.5
  // only the moustache. The 1 rules out both.
  const beard = gender === 'm' ? rng() : 1;
  if (beard < 0.35) {
    layers.push([without(below(head, 0.06), ellipse(0, 0.02, width * 0.8, 0.2)), mix(hair, skin, 0.15)]);
  }
  if (beard > 0.2 && beard < 0.5) layers.push([ellipse(0, 0.12, 0.13, 0.035), hair]);

  const crown = ellipse(0, -0.2, width + 0.07, 0.46);
  const parting = gender === 'f' ? 0.05 + rng() * 0.07 : 0.02 + rng() * 0.08;
  // The cut-out is shifted to one side, so the hairline isn't symmetrical.
  const forehead = ellipse(rng() < 0.5 ? -parting : parting, 0.08, width * 1.02, 0.42);
  layers.push([without(above(crown, gender === 'f' ? 0.08 : -0.12), forehead), hair]);

  layers.push([twice(ellipse(0.145, -0.055, 0.055, 0.036)), WHITE]);
  layers.push([twice(ellipse(0.145, -0.052, 0.03, 0.034)), INK]);
  layers.push([twice(ellipse(0.155, -0.135, 0.075, gender === 'f' ? 0.012 : 0.02)), mix(hair, INK, 0.3)]);
  layers.push([ellipse(0, 0.055, 0.035, 0.022), shade]);
  const lips = gender === 'f' ? hex('C24D55') : mix(skin, hex('8E3B35'), 0.6);
  // The upper ellipse ends at 0.19 and the lower one at 0.235, which leaves a smiling crescent
  // 0.045 high in the middle.
  layers.push([without(ellipse(0, 0.16, 0.115, 0.075), ellipse(0, 0.125, 0.14, 0.065)), lips]);

  if (rng() < 0.22) {
    // Cutting the smaller ellipse out of the larger one leaves a ring about 0.017 wide.
    const rim = without(ellipse(0.15, -0.05, 0.115, 0.095), ellipse(0.15, -0.05, 0.098, 0.078));
    layers.push([twice(rim), INK], [ellipse(0, -0.06, 0.04, 0.009), INK]);
  }
  return layers;
}

/** The same number always gives the same face. */
export function drawPortrait(gender: 'f' | 'm', number: number): Buffer {
  // The two genders get different seeds for the same number, such as 23758 and 23759 for number 3.
  const rng = seededRng(number * 7919 + (gender === 'f' ? 1 : 2));
  for (let i = 0; i < 4; i++) rng();
  const sky = pick(SKIES, rng);
  const layers = layersOf(gender, rng);
  // Each row has one extra byte in front, which makes 192 × 577 bytes. The clamped array also
  // rounds the fractions that the blending leaves.
  const rows = new Uint8ClampedArray(SIZE * (SIZE * 3 + 1));
  let at = 0;
  for (let row = 0; row < SIZE; row++) {
    // Takes the middle of the point, so the first row is at about −0.995 and the last at 0.995.
    const y = (row + 0.5) / (SIZE / 2) - 1;
    // In a PNG, each row begins with its filter type. 0 means that the bytes are stored
    // unfiltered.
    rows[at++] = 0;
    for (let column = 0; column < SIZE; column++) {
      const x = (column + 0.5) / (SIZE / 2) - 1;
      // The background has 70% white at the top and fades to the plain colour at the bottom.
      let [red, green, blue] = mix(sky, WHITE, 0.35 - 0.35 * y);
      for (const [shape, paint] of layers) {
        // Edges one point wide keep the curves smooth.
        const cover = Math.min(1, 0.5 - shape(x, y) * (SIZE / 2));
        // A point exactly on an edge has a cover of 0.5. From half a point outside, the shape no
        // longer touches it.
        if (cover <= 0) continue;
        red += (paint[0] - red) * cover;
        green += (paint[1] - green) * cover;
        blue += (paint[2] - blue) * cover;
      }
      rows[at++] = red;
      rows[at++] = green;
      rows[at++] = blue;
    }
  }
  return png(rows);
}

function png(rows: Uint8ClampedArray): Buffer {
  const chunk = (name: string, data: Buffer) => {
    const body = Buffer.concat([Buffer.from(name, 'latin1'), data]);
    // Holds the length and the checksum, which go before and after the body. The length counts
    // only the data, but the checksum includes the chunk's name.
    const frame = Buffer.alloc(8);
    frame.writeUInt32BE(data.length, 0);
    frame.writeUInt32BE(crc32(body), 4);
    return Buffer.concat([frame.subarray(0, 4), body, frame.subarray(4)]);
  };
  const header = Buffer.alloc(13);
  header.writeUInt32BE(SIZE, 0);
  header.writeUInt32BE(SIZE, 4);
  // 8 bits per channel and colour type 2, which is RGB without transparency. This has to match the
  // three bytes per point in `rows`.
  header.set([8, 2, 0, 0, 0], 8);
  return Buffer.concat([
    Buffer.from([0x89, 0x50, 0x4e, 0x47, 0x0d, 0x0a, 0x1a, 0x0a]),
    chunk('IHDR', header),
    chunk('IDAT', deflateSync(rows)),
    chunk('IEND', Buffer.alloc(0)),
  ]);
}
