/*
 * Builds the artwork of the tiles as SVG text and lists it with file names and output sizes. Each
 * face function hands its drawing to `body`, which lays it on the shared ivory tile, and
 * `drawTilePictures` wraps the results with `svg`. Everything is laid out in one space of 120 by
 * 160, even the pictures saved at 75 by 100. Ids such as `face` and `ink` are the same in every
 * tile, so a tile placed inside another drawing has to go through `drawEmbeddedTile`, which
 * prefixes them.
 */
import { COLOR_SHAPES, starPath } from '../../src/games/colorShapes';
import { wordSvgPath } from './letters';
import { blurFilter, type GeneratedPicture, linearGradient, svg } from './paint';

/**
 * Each pair is the light and then the dark end of the ink. The keys also appear in the file names
 * and select the symbol in `COLOR_SHAPES`.
 */
const INKS = {
  red: ['#E5353C', '#B3131F'],
  black: ['#2A3145', '#0F1420'],
  blue: ['#2B74E4', '#0E47A8'],
  yellow: ['#F29A0C', '#C96A00'],
} as const;
type Color = keyof typeof INKS;
export const TILE_COLOR_KEYS = Object.keys(INKS) as Color[];

/** Draws the ivory body, 120 by 160, with `face` on it. The lower side of the tile is visible below the face. */
const body = (face: string) => `
  <defs>
    ${linearGradient('side', [
      [0, '#E9D8AE'],
      [0.9, '#C9AE78'],
      [1, '#A98B55'],
    ])}
    ${linearGradient('face', [
      [0, '#FFFEF8'],
      [0.6, '#FDF6E3'],
      [1, '#F4E7C6'],
    ])}
    ${linearGradient('rim', [
      [0, '#FFFFFF'],
      [0.5, '#FFFFFF', 0.5],
      [1, '#D8C08C', 0.6],
    ])}
    ${blurFilter('soft', 2)}
  </defs>
  <rect x="1" y="1" width="118" height="158" rx="16" fill="url(#side)" stroke="#8A6D3B" stroke-opacity="0.55" stroke-width="1.5"/>
  <rect x="3" y="2.5" width="114" height="146" rx="14.5" fill="url(#face)"/>
  <rect x="4.2" y="3.7" width="111.6" height="143.6" rx="13.5" fill="none" stroke="url(#rim)" stroke-width="2.4"/>
  ${face}`;

function numberFace(color: Color, value: number, small: boolean): string {
  const [light, dark] = INKS[color];
  const height = small ? 79 : 72;
  // Small pictures shrink to 75/120 = 0.625 of the drawing, so a pen of 21 ends up about 13 pixels
  // wide, where 17.5 would leave only 11.
  const pen = small ? 21 : 17.5;
  // `width` serves to centre the number on x = 60: a width of 40 gives x = 40, or 37 for a 1.
  const { d, width } = wordSvgPath(String(value), height, pen * 1.32, value > 9 ? 0.8 : 1);
  // The flag of a 1 is lighter than its stem, so the digit would look off-centre without this shift.
  const x = 60 - width / 2 - (value === 1 ? 3 : 0);
  const y = small ? 18 : 20;
  const symbol = small ? { y: 128, size: 0.25 } : { y: 124, size: 0.27 };
  const engraved = (attributes: string) =>
    `<path d="${d}" transform="translate(${x} ${y})" fill="none" stroke-linecap="round" stroke-linejoin="round" ${attributes}/>`;
  // The gradient uses the path's own coordinates and reaches 10 beyond it at both ends, because
  // the stroke spills over by half the pen. The white copy lies 1.8 lower and is painted first, so
  // only a thin light edge shows under the ink.
  return body(`
    <defs><linearGradient id="ink" gradientUnits="userSpaceOnUse" x1="0" y1="-10" x2="0" y2="${height + 10}">
      <stop offset="0" stop-color="${light}"/><stop offset="1" stop-color="${dark}"/></linearGradient></defs>
    <g transform="translate(0 1.8)">${engraved(`stroke="#FFFFFF" stroke-width="${pen}"`)}</g>
    ${engraved(`stroke="url(#ink)" stroke-width="${pen}"`)}
    <path d="${COLOR_SHAPES[color]}" transform="translate(60 ${symbol.y}) scale(${symbol.size})" fill="${dark}" fill-rule="evenodd"/>`);
}

export function drawTilePictures(): GeneratedPicture[] {
  const faces = (Object.keys(INKS) as Color[]).flatMap((color) =>
    Array.from({ length: 13 }, (_, i) => i + 1).flatMap((value) => [
      {
        file: `tiles/${color}_${value}.webp`,
        width: 120,
        height: 160,
        svg: svg(120, 160, numberFace(color, value, false)),
      },
      {
        file: `tiles/s_${color}_${value}.webp`,
        width: 75,
        height: 100,
        svg: svg(120, 160, numberFace(color, value, true)),
      },
    ]),
  );
  return [
    ...faces,
    { file: 'tiles/joker.webp', width: 120, height: 160, svg: svg(120, 160, jokerFace(1.12)) },
    { file: 'tiles/s_joker.webp', width: 75, height: 100, svg: svg(120, 160, jokerFace(1.25)) },
    { file: 'tiles/back.webp', width: 120, height: 160, svg: svg(120, 160, backFace()) },
  ];
}

/** Draws the false okey: the four colours around a star. */
function jokerFace(scale: number): string {
  // The petal points up from the centre and `rotate` turns it clockwise, so blue at 90 lies on the
  // right. Its tip is 46 from the centre, or 57.5 at a scale of 1.25, which still fits on the
  // face.
  const petal = (color: Color, angle: number) =>
    `<path transform="rotate(${angle})" d="M0 -4 C-17 -16 -15 -36 0 -46 C15 -36 17 -16 0 -4 Z" fill="${INKS[color][0]}" stroke="${INKS[color][1]}" stroke-width="1.5"/>`;
  return body(`<g transform="translate(60 75) scale(${scale})">
    ${petal('red', 0)}${petal('blue', 90)}${petal('black', 180)}${petal('yellow', 270)}
    <path d="${starPath(8, 13, 7)}" fill="#F5C542" stroke="#8A5A12" stroke-width="1.5"/></g>`);
}

/** Draws the back of a tile: a star made of two squares, as on old Anatolian wall tiles, on a dark blue panel. */
function backFace(): string {
  const star =
    '<rect x="-19" y="-19" width="38" height="38"/><rect x="-19" y="-19" width="38" height="38" transform="rotate(45)"/>';
  // The star is painted in gold and again in blue at 0.76 of the size, which leaves a gold
  // outline.
  return body(`<defs>${linearGradient('panel', [
    [0, '#33588F'],
    [1, '#1B3157'],
  ])}</defs>
    <rect x="13" y="12.500" width="94" height="126" rx="9" fill="url(#panel)" stroke="#14264A" stroke-width="2"/>
    <rect x="20" y="19.500" width="80" height="112" rx="5" fill="none" stroke="#F0C766" stroke-width="2.4"/>
    <g transform="translate(60 75.500)"><g fill="#F0C766">${star}</g><g fill="#27477A" transform="scale(0.76)">${star}</g>
      <path d="${starPath(8, 13, 7)}" fill="#F0C766"/></g>`);
}

/** Draws a whole tile for use inside another drawing. `prefix` makes its ids unique there. */
export function drawEmbeddedTile(color: Color, value: number, prefix: string): string {
  // A value of 0 selects the joker, and `color` then has no effect.
  const drawing = value === 0 ? jokerFace(1) : numberFace(color, value, false);
  // Definitions and references must change together: with the prefix `a`, `id="ink"` becomes
  // `id="a-ink"` and `url(#ink)` becomes `url(#a-ink)`.
  return drawing.replace(/(id="|url\(#)/g, `$1${prefix}-`);
}
