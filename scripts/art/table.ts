/*
 * Draws the wood for a tile rack, two game tables and a trophy as SVG markup, and lists them with
 * their file names and pixel sizes. Each drawing function returns a string in its own units, in
 * which later shapes are painted over earlier ones. The two tables share one block of gradients
 * and place their tiles through `tile`, which takes a new number for each tile from a counter that
 * lasts as long as the module.
 */
import { COIN_DEFS, drawCoinStack } from './coins';
import { blurFilter, type GeneratedPicture, linearGradient, radialGradient, svg } from './paint';
import { drawEmbeddedTile } from './tiles';

/** Draws wood with a long grain. It is plain enough to be the background of a rack full of tiles. */
const rackWood = () => {
  // The first three rows of the matrix fix the colour, and the last turns one noise channel into
  // opacity. With `5 0 0 0 -2.2` the opacity is 5 × red − 2.2, so noise below 0.44 vanishes and
  // noise above 0.64 is solid. The frequency along x is much lower than along y, which stretches
  // the noise into a horizontal grain. The filter ignores what it is applied to, so the rectangles
  // need no fill.
  const layer = (id: string, frequency: string, seed: number, matrix: string) =>
    `<filter id="${id}" x="0" y="0" width="100%" height="100%" color-interpolation-filters="sRGB"><feTurbulence type="fractalNoise" baseFrequency="${frequency}" numOctaves="4" seed="${seed}"/><feColorMatrix values="${matrix}"/></filter>`;
  // The gradient must come first because the three noise layers are partly transparent and would
  // otherwise lie on nothing. The ids here have to match the `url(#...)` references below.
  return `<defs>${linearGradient('wood', [
    [0, '#BC7C44'],
    [0.5, '#A7663A'],
    [1, '#935530'],
  ])}
    ${layer('rings', '0.0012 0.03', 11, '0 0 0 0 0.3  0 0 0 0 0.13  0 0 0 0 0.05  5 0 0 0 -2.2')}
    ${layer('pores', '0.012 0.75', 4, '0 0 0 0 0.2  0 0 0 0 0.08  0 0 0 0 0.03  0 6 0 0 -3.2')}
    ${layer('gloss', '0.002 0.07', 23, '0 0 0 0 1  0 0 0 0 0.8  0 0 0 0 0.52  0 0 5 0 -2.5')}</defs>
    <rect width="1024" height="256" fill="url(#wood)"/>
    <rect width="1024" height="256" filter="url(#rings)" opacity="0.55"/>
    <rect width="1024" height="256" filter="url(#gloss)" opacity="0.22"/>
    <rect width="1024" height="256" filter="url(#pores)" opacity="0.34"/>`;
};

/**
 * Gives each tile its own string, `t0`, `t1` and so on, even when several share one picture. It is
 * never reset: the first run uses `t0` to `t12`, and a second run in the same process starts at
 * `t13`.
 */
let tileCount = 0;
/** Draws a whole tile, `width` wide, with its centre at x, y. */
function tile(
  color: 'red' | 'black' | 'blue' | 'yellow',
  value: number,
  x: number,
  y: number,
  width: number,
  turn = 0,
) {
  // An embedded tile is 120 units wide with its centre at 60, 80. The transforms apply from right
  // to left: the centre moves to the origin, then the tile is scaled, turned and put at x, y.
  // Turning it therefore doesn't shift its centre.
  const scale = width / 120;
  return `<g transform="translate(${x} ${y}) rotate(${turn}) scale(${scale}) translate(-60 -80)">${drawEmbeddedTile(color, value, `t${tileCount++}`)}</g>`;
}

/**
 * Here x is the centre of the first tile, not the left edge of the row. The step of 1.04 widths
 * leaves a gap of 4%: three tiles of width 13 from 69.5 have centres at 69.5, 83.02 and 96.54,
 * which centres them on the table, 166 wide.
 */
const row = (color: 'red' | 'black' | 'blue' | 'yellow', values: number[], x: number, y: number, width: number) =>
  values.map((value, i) => tile(color, value, x + i * width * 1.04, y, width)).join('');

/**
 * Both tables start with this block, so a change of colour here shows in both pictures. The ids
 * can repeat because each table ends up in an SVG of its own.
 */
const tableDefs = `<defs>${COIN_DEFS}
  ${linearGradient('rail', [
    [0, '#D39A5F'],
    [0.5, '#A5642F'],
    [1, '#6E3A17'],
  ])}
  ${radialGradient(
    'felt',
    [
      [0, '#4577B5'],
      [0.6, '#2C5289'],
      [1, '#1C3A66'],
    ],
    [0.5, 0.36, 0.75],
  )}${blurFilter('soft', 2)}</defs>`;

/**
 * The table of 101 and Okey in the list of tables, 166 by 92. Seats cover its corners, and the number of players covers
 * its middle.
 */
const cardTable = () => `${tableDefs}
  <rect x="5" y="9" width="156" height="81" rx="33" fill="#1B2A4A" opacity="0.25" filter="url(#soft)"/>
  <rect x="4" y="3" width="158" height="83" rx="33" fill="url(#rail)" stroke="#5C2F11" stroke-width="0.8"/>
  <rect x="6" y="4.500" width="154" height="78" rx="31" fill="none" stroke="#FFE2B0" stroke-opacity="0.55" stroke-width="1"/>
  <rect x="11.500" y="10" width="143" height="68.500" rx="26" fill="url(#felt)" stroke="#122545" stroke-width="1.4"/>
  <rect x="16" y="14.500" width="134" height="59.500" rx="22" fill="none" stroke="#BFD6F7" stroke-opacity="0.28" stroke-width="0.8"/>
  ${row('red', [5, 6, 7], 69.5, 25, 13)}${row('blue', [10, 11, 12], 62, 64, 13)}${tile('yellow', 0, 105, 64, 13, 9)}`;

/** The picture behind the invitation to open a table. The app shows it faintly. */
const bannerTable = () => `${tableDefs}
  <path d="M40 92 L28 128 H40 L50 96 M150 92 L162 128 H150 L140 96" fill="#6E3A17"/>
  <ellipse cx="95" cy="79" rx="90" ry="39" fill="#5C2F11"/><ellipse cx="95" cy="72" rx="90" ry="39" fill="url(#rail)"/>
  <ellipse cx="95" cy="70" rx="79" ry="32" fill="url(#felt)" stroke="#122545" stroke-width="1.500"/>
  ${tile('red', 1, 62, 34, 33, -13)}${tile('blue', 13, 124, 34, 33, 13)}${tile('yellow', 0, 93, 29, 37)}
  ${row('black', [7, 8, 9], 62, 79, 17)}${drawCoinStack(133, 91, 11, 5, 4)}${drawCoinStack(150, 84, 9, 3, 6)}`;

/**
 * The handles come first so that the cup hides their ends. Each is stroked twice along the same
 * path, 8.5 wide and then 5.5, which leaves a dark outline of 1.5 on both sides. Change both paths
 * together.
 */
const trophy = () => `<defs>
  ${linearGradient(
    'cup',
    [
      [0, '#FFF3BF'],
      [0.3, '#F9CE4F'],
      [0.55, '#FFE893'],
      [1, '#C07A12'],
    ],
    [0, 0, 1, 0.3],
  )}
  ${linearGradient('foot', [
    [0, '#8A4B22'],
    [1, '#552A10'],
  ])}</defs>
  <path d="M28 20 C6 16 6 50 33 53 M72 20 C94 16 94 50 67 53" fill="none" stroke="#9A5E0A" stroke-width="8.500" stroke-linecap="round"/>
  <path d="M28 20 C6 16 6 50 33 53 M72 20 C94 16 94 50 67 53" fill="none" stroke="#F6C544" stroke-width="5.500" stroke-linecap="round"/>
  <path d="M43 60 H57 L60 78 H40 Z" fill="url(#cup)" stroke="#9A5E0A" stroke-width="1.500"/>
  <path d="M25 10 H75 C76 42 68 64 50 66 C32 64 24 42 25 10 Z" fill="url(#cup)" stroke="#9A5E0A" stroke-width="1.800"/>
  <rect x="21.500" y="6" width="57" height="8.500" rx="4.200" fill="#FFE48C" stroke="#9A5E0A" stroke-width="1.500"/>
  <path d="M33 20 C33 36 36 47 42 54" fill="none" stroke="#FFFFFF" stroke-width="4" stroke-linecap="round" opacity="0.65"/>
  <path d="M50 22 L54.100 31.600 64.500 32.500 56.600 39.300 59 49.500 50 44 41 49.500 43.400 39.300 35.500 32.500 45.900 31.600 Z" fill="#E85D4C" stroke="#B13D30" stroke-width="1"/>
  <path d="M30 96 C29 84 34 77 40 76 H60 C66 77 71 84 70 96 Z" fill="url(#foot)" stroke="#3F1E0A" stroke-width="1.500"/>
  <rect x="40" y="83" width="20" height="7" rx="2" fill="#F6C544"/>`;

/**
 * The pixel size must keep the proportions of the drawing: 166 by 92 becomes 498 by 276 at a
 * factor of 3, and 192 by 132 becomes 480 by 330 at 2.5.
 */
export const drawTablePictures = (): GeneratedPicture[] => [
  { file: 'table/rack_wood.webp', width: 1024, height: 256, svg: svg(1024, 256, rackWood()), quality: 0.7 },
  { file: 'table/card-table.webp', width: 498, height: 276, svg: svg(166, 92, cardTable()) },
  { file: 'table/banner-table.webp', width: 480, height: 330, svg: svg(192, 132, bannerTable()) },
  { file: 'table/trophy.webp', width: 256, height: 256, svg: svg(100, 100, trophy()) },
];
