import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { wordSvgPath } from './letters';
import { linearGradient, radialGradient } from './paint';
import { drawEmbeddedTile } from './tiles';

// Pieces from which the pictures for the stage and for the list of tables are put together.

type Stops = Parameters<typeof linearGradient>[1];
/** A colour, or the colours of a gradient, evenly spaced unless they have positions. */
export type ColorOrGradient = string | readonly (string | Readonly<Stops[number]>)[];

let idCount = 0;
/** Returns a new id. Each gradient, clip path and tile in a picture needs its own. */
const newId = () => `slide${idCount++}`;

const stopsOf = (fill: Exclude<ColorOrGradient, string>): Stops =>
  fill.map((stop, i) => (typeof stop === 'string' ? [i / (fill.length - 1), stop] : (stop as Stops[number])));

/** Fills a shape. `deg` is the direction of the gradient: 180 is from top to bottom, 90 from left to right. */
export function fillSvgShape(fill: ColorOrGradient, deg: number, shape: (paint: string) => string): string {
  if (typeof fill === 'string') return shape(`fill="${fill}"`);
  const id = newId();
  const turn = (deg * Math.PI) / 180;
  const [dx, dy] = [Math.sin(turn) / 2, -Math.cos(turn) / 2];
  return linearGradient(id, stopsOf(fill), [0.5 - dx, 0.5 - dy, 0.5 + dx, 0.5 + dy]) + shape(`fill="url(#${id})"`);
}

/** Fills a shape with a radial gradient. `light` is its centre and radius. */
export function fillRadially(
  fill: Exclude<ColorOrGradient, string>,
  light: [number, number, number],
  shape: (paint: string) => string,
) {
  const id = newId();
  return radialGradient(id, stopsOf(fill), light) + shape(`fill="url(#${id})"`);
}

export type SvgBoxBounds = readonly [left: number, top: number, width: number, height: number];

export const drawBox = ([x, y, w, h]: SvgBoxBounds, r: number, fill: ColorOrGradient, deg = 180, more = '') =>
  fillSvgShape(fill, deg, (paint) => `<rect x="${x}" y="${y}" width="${w}" height="${h}" rx="${r}" ${paint} ${more}/>`);

export const strokeAttributes = (color: string, width = 1, opacity = 1) =>
  `stroke="${color}" stroke-width="${width}" stroke-opacity="${opacity}"`;

export const drawLine = (d: string, color: string, width: number, more = '') =>
  `<path d="${d}" fill="none" stroke="${color}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round" ${more}/>`;

/** Rotates the content of a box around the middle of its lower edge. */
export const tiltSvg = ([x, y, w, h]: SvgBoxBounds, deg: number, content: string) =>
  `<g transform="rotate(${deg} ${x + w / 2} ${y + h})">${content}</g>`;

/** Rotates the content of a box around its centre. */
export const rotateSvg = ([x, y, w, h]: SvgBoxBounds, deg: number, content: string) =>
  `<g transform="rotate(${deg} ${x + w / 2} ${y + h / 2})">${content}</g>`;

/** Hides everything outside the box. */
export function clipSvgToBox([x, y, w, h]: SvgBoxBounds, r: number, content: string) {
  const id = newId();
  return `<clipPath id="${id}"><rect x="${x}" y="${y}" width="${w}" height="${h}" rx="${r}"/></clipPath><g clip-path="url(#${id})">${content}</g>`;
}

export function glow([x, y, w, h]: SvgBoxBounds, color: string, opacity: number, mid?: [number, number]) {
  // By default, the light fades faster near its centre, because one that fades evenly has a visible edge.
  const [at, strength] = mid ?? [0.5, opacity * 0.4];
  return fillRadially(
    [
      [0, color, opacity],
      [at, color, strength],
      [1, color, 0],
    ],
    [0.5, 0.5, 0.5],
    (paint) => `<ellipse cx="${x + w / 2}" cy="${y + h / 2}" rx="${w / 2}" ry="${h / 2}" ${paint}/>`,
  );
}

export const BLUR_FILTER =
  '<filter id="soft" x="-20%" y="-20%" width="140%" height="140%"><feGaussianBlur stdDeviation="1.6"/></filter>';

/** Draws a soft shadow that is darkest in the middle. */
export function drawSoftShadow([x, y, w, h]: SvgBoxBounds, r: number, drop = 10, opacity = 0.42) {
  const layers = [0, 1, 2].map((i) =>
    drawBox(
      [x - 4 + 2 * i, y + drop - 2 + 2 * i, w + 8 - 4 * i, h + 4 - 4 * i],
      r + 4 - 2 * i,
      `rgba(0,0,0,${(opacity / 3).toFixed(3)})`,
    ),
  );
  return `<g filter="url(#soft)">${layers.join('')}</g>`;
}

const STAR = 'M12 0C12.8 7.2 16.8 11.2 24 12 16.8 12.8 12.8 16.8 12 24 11.2 16.8 7.2 12.8 0 12 7.2 11.2 11.2 7.2 12 0Z';

/** Scales a drawing of 24 by 24 units to `size`, and moves its upper left corner to x, y. */
export const scaleIcon = (x: number, y: number, size: number, content: string) =>
  `<g transform="translate(${x} ${y}) scale(${size / 24})">${content}</g>`;

export const drawSparkle = (x: number, y: number, size: number, opacity = 1, color = '#FFFFFF') =>
  scaleIcon(x, y, size, `<path d="${STAR}" fill="${color}" opacity="${opacity}"/>`);

interface TextLook {
  /** Font size. Capitals are 0.72 times as high. */
  size: number;
  color: string;
  spacing?: number;
  weight?: number;
}

const CAPITAL_HEIGHT = 0.72;

/** Returns the width of a text as drawn. */
export function textWidth(text: string, { size, spacing = 0, weight = 0.2 }: Omit<TextLook, 'color'>) {
  const height = size * CAPITAL_HEIGHT * (1 - weight);
  const pen = size * CAPITAL_HEIGHT * weight;
  return wordSvgPath(text, height, pen * 1.35 + spacing).width + pen;
}

/** Draws a text with its centre at x, y. */
export function drawText(content: string, x: number, y: number, { size, color, spacing = 0, weight = 0.2 }: TextLook) {
  const capitals = size * CAPITAL_HEIGHT;
  const pen = capitals * weight;
  const { d, width } = wordSvgPath(content, capitals - pen, pen * 1.35 + spacing);
  return `<g transform="translate(${x - width / 2} ${y - (capitals - pen) / 2})">${drawLine(d, color, pen)}</g>`;
}

export const SUITS = {
  diamond: 'M12 2L19.6 12L12 22L4.4 12Z',
  heart:
    'M12 21.3C10.4 18.4 2.6 14.7 2.6 9.1C2.6 5.9 4.9 3.6 7.7 3.6C9.6 3.6 11.2 4.6 12 6.1C12.8 4.6 14.4 3.6 16.3 3.6C19.1 3.6 21.4 5.9 21.4 9.1C21.4 14.7 13.6 18.4 12 21.3Z',
  spade:
    'M12 2.2C13.1 5.4 20.6 8.8 20.6 13.8C20.6 16.5 18.5 18.3 16.2 18.3C14.7 18.3 13.5 17.7 12.8 16.8C12.9 18.9 13.9 20.7 15.7 21.6H8.3C10.1 20.7 11.1 18.9 11.2 16.8C10.5 17.7 9.3 18.3 7.8 18.3C5.5 18.3 3.4 16.5 3.4 13.8C3.4 8.8 10.9 5.4 12 2.2Z',
  club: 'M12 3.7a3.7 3.7 0 1 1 0 7.4a3.7 3.7 0 1 1 0-7.4ZM7.3 9.5a3.7 3.7 0 1 1 0 7.4a3.7 3.7 0 1 1 0-7.4ZM16.7 9.5a3.7 3.7 0 1 1 0 7.4a3.7 3.7 0 1 1 0-7.4ZM10 9.5H14L13 15.4C13.1 18.4 14 20.4 15.8 21.4H8.2C10 20.4 10.9 18.4 11 15.4Z',
} as const;
export type Suit = keyof typeof SUITS;

export const drawSuit = (kind: Suit, x: number, y: number, size: number, color: string) =>
  scaleIcon(x, y, size, `<path d="${SUITS[kind]}" fill="${color}"/>`);

const crown = (x: number, y: number, w: number, h: number) =>
  `<g transform="translate(${x} ${y}) scale(${w / 24} ${h / 14})"><path d="M3 12.6L1.4 3.4L7.4 7.4L12 1.2L16.6 7.4L22.600 3.4L21 12.600Z" fill="#F5A524" stroke="#B7791F" stroke-linejoin="round"/></g>`;

interface CardLook {
  rank: string;
  suit: Suit;
  ink: string;
  tint: string;
  /** Font size of the rank in the middle. */
  big?: number;
  radius?: number;
  glow?: string;
  /** Draws the middle of the card, instead of a panel with a crown. The argument is the card's box. */
  middle?: (at: SvgBoxBounds) => string;
}

export function drawPlayingCardPicture(at: SvgBoxBounds, deg: number, look: CardLook) {
  const [x, y, w, h] = at;
  const { rank, suit: kind, ink, big = 28, radius = 10 } = look;
  const size = w >= 80 ? 15 : 14;
  const suitSize = size >= 15 ? 10 : 9;
  const corner = `${drawText(rank, x + 11, y + 5 + size / 2, { size, color: ink })}${drawSuit(kind, x + 11 - suitSize / 2, y + 5 + size, suitSize, ink)}`;
  return tiltSvg(
    at,
    deg,
    `${look.glow ? glow([x - 16, y - 16, w + 32, h + 32], look.glow, 0.5) : ''}
    ${drawSoftShadow(at, radius, 12, 0.45)}
    ${drawBox(at, radius, ['#FFFFFF', '#F5EFE3'], 165, strokeAttributes('#1B2A4A', 1, 0.14))}
    ${look.middle ? clipSvgToBox(at, radius, look.middle(at)) : courtPanel(at, look.tint, ink, rank, kind, big)}
    ${corner}<g transform="rotate(180 ${x + w / 2} ${y + h / 2})">${corner}</g>
    ${drawLine(`M${x + radius} ${y + 1}H${x + w - radius}`, '#FFFFFF', 1)}`,
  );
}

function courtPanel([x, y, w, h]: SvgBoxBounds, tint: string, ink: string, rank: string, kind: Suit, big: number) {
  const large = big > 28;
  const [crownW, crownH, suitSize] = large ? [18, 11, 15] : [16, 10, 13];
  const middle = x + w / 2;
  const top = y + (h - crownH - big - suitSize) / 2;
  const wash: ColorOrGradient = [
    [0, tint, 0.1],
    [1, tint, 0.02],
  ];
  return `${drawBox([x + 15, y + 17, w - 30, h - 34], 6, wash, 180, strokeAttributes(tint, 1, 0.3))}
    ${crown(middle - crownW / 2, top, crownW, crownH)}
    ${drawText(rank, middle, top + crownH + big / 2, { size: big, color: ink })}
    ${drawSuit(kind, middle - suitSize / 2, top + crownH + big, suitSize, ink)}`;
}

/** Draws one of the app's own tiles, as large as the box allows. */
export function drawTilePicture(
  at: SvgBoxBounds,
  deg: number,
  color: Parameters<typeof drawEmbeddedTile>[0],
  value: number,
) {
  const [x, y, w, h] = at;
  const scale = Math.min(w / 120, h / 160);
  const [left, top] = [x + (w - 120 * scale) / 2, y + (h - 160 * scale) / 2];
  const frame: SvgBoxBounds = [left, top, 120 * scale, 160 * scale];
  return tiltSvg(
    at,
    deg,
    `${drawSoftShadow(frame, 16 * scale, 7, 0.4)}<g transform="translate(${left} ${top}) scale(${scale})">${drawEmbeddedTile(color, value, newId())}</g>`,
  );
}

const ASSETS = join(__dirname, '../../src/assets');

/** Embeds one of the app's own images. `slice` fills the box and cuts off the rest. */
export function embedPicture([x, y, w, h]: SvgBoxBounds, file: string, fit: 'meet' | 'slice') {
  const data = readFileSync(join(ASSETS, file)).toString('base64');
  return `<image x="${x}" y="${y}" width="${w}" height="${h}" preserveAspectRatio="xMidYMid ${fit}" href="data:image/webp;base64,${data}"/>`;
}

const CREAM: ColorOrGradient = ['#FFFDF6', [0.6, '#F4EBD8'], '#E6D8B8'];
/** Draws a blank card. A face drawn onto it leaves its edge visible as a frame. */
export const drawBlankCard = (at: SvgBoxBounds, r: number) => drawBox(at, r, CREAM, 160);

interface ColourCardLook {
  face: [string, string, string];
  /** Without a value, it's the card for choosing a colour. */
  value?: string;
  ink?: string;
  medal?: number;
  front?: boolean;
}

export function drawColourCardPicture(
  at: SvgBoxBounds,
  deg: number,
  { face, value, ink = '', medal = 0, front = false }: ColourCardLook,
) {
  const [x, y, w, h] = at;
  const inner: SvgBoxBounds = [x + 5, y + 5, w - 10, h - 10];
  return tiltSvg(
    at,
    deg,
    `${front ? glow([x - 18, y - 18, w + 36, h + 36], '#F0ABFC', 0.45) : ''}
    ${drawSoftShadow(at, 13, 14, 0.45)}${drawBlankCard(at, front ? 14 : 13)}
    ${drawBox(inner, front ? 10 : 9, [face[0], [0.48, face[1]], face[2]], 155)}
    ${drawBox([x + 8, y + 8, w - 16, h - 16], 7, 'none', 0, strokeAttributes('#FFFFFF', 1, 0.3))}
    ${value ? valueFace(inner, value, ink, medal, front) : choiceFace(inner)}`,
  );
}

function valueFace([x, y, w, h]: SvgBoxBounds, value: string, ink: string, medal: number, front: boolean) {
  const [left, top, size] = front ? [8, 6, 15] : [7, 5, 13];
  const [cx, cy] = [x + w / 2, y + h / 2];
  const at = [x + left + size * 0.3, y + top + size / 2] as const;
  const index = `${drawText(value, at[0], at[1] + 1, { size, color: 'rgba(0,0,0,0.35)' })}${drawText(value, ...at, { size, color: '#FFFFFF' })}`;
  const big = front ? 29 : 24;
  return `${index}<g transform="rotate(180 ${cx} ${cy})">${index}</g>
    <circle cx="${cx}" cy="${cy}" r="${medal / 2 + 0.5}" fill="#FFFFFF" opacity="0.24"/>
    <circle cx="${cx}" cy="${cy}" r="${medal / 2 - 3}" fill="#FBF6EA"/>
    ${drawText(value, cx, cy - 3, { size: big, color: ink })}${drawBox([cx - 5, cy + big * 0.36 + 1, 10, 3], 1.5, ink)}`;
}

const FOUR = { red: '#E2463A', blue: '#2563EB', yellow: '#F2A900', dark: '#111827' };

function choiceFace([x, y, w, h]: SvgBoxBounds) {
  const [cx, cy] = [x + w / 2, y + h * 0.46];
  const quarter = (color: string, turn: number) =>
    `<path d="M0 0L-14.500 -14.500A20.500 20.500 0 0 1 14.500 -14.500Z" fill="${color}" transform="rotate(${turn})"/>`;
  const square: SvgBoxBounds = [x + 6, y + 6, 11, 11];
  const cell = (color: string, dx: number, dy: number) => drawBox([square[0] + dx, square[1] + dy, 5.5, 5.5], 0, color);
  return `${clipSvgToBox(square, 2.5, cell(FOUR.red, 0, 0) + cell(FOUR.blue, 5.5, 0) + cell(FOUR.dark, 0, 5.5) + cell(FOUR.yellow, 5.5, 5.5))}
    ${drawBox(square, 2.5, 'none', 0, strokeAttributes('#FFFFFF', 1, 0.8))}
    <g transform="translate(${cx} ${cy})">${quarter(FOUR.red, 0)}${quarter(FOUR.blue, 90)}${quarter(FOUR.yellow, 180)}${quarter(FOUR.dark, 270)}
      <circle r="20.500" fill="none" stroke="#FFFFFF" stroke-width="3"/><circle r="5" fill="#FFFFFF"/></g>
    ${drawText('RENK SEÇ', cx, y + h - 10.5, { size: 7, color: '#FFFFFF', spacing: 0.5 })}`;
}

/** Draws a card of the deck, face down. */
export function drawFaceDownCardPicture(x: number, y: number, withLogo: boolean) {
  const at: SvgBoxBounds = [x, y, 58, 82];
  return rotateSvg(
    at,
    -14,
    `${drawSoftShadow(at, 9, 6, 0.35)}${drawBox(at, 9, '#F6F1E7', 180, strokeAttributes('#1B2A4A', 0.6, 0.2))}
    ${drawBox([x + 3, y + 3, 52, 76], 6, ['#26395F', '#121C33'], 160, strokeAttributes('#F5C542', 1, 0.65))}
    ${withLogo ? embedPicture([x + 12, y + 24, 34, 34], 'brand/logo.webp', 'meet') : ''}`,
  );
}

/** Draws the card of a secret role. `figure` is drawn around 0, 0. */
export function drawRoleCardPicture(
  x: number,
  deg: number,
  inner: [string, string, string],
  name: string,
  figure: string,
) {
  const at: SvgBoxBounds = [x, 72, 56, 80];
  const face: SvgBoxBounds = [x + 3, 75, 50, 74];
  return tiltSvg(
    at,
    deg,
    `${drawSoftShadow(at, 10, 12, 0.5)}${drawBox(at, 10, ['#FBE7A1', '#E0B04A', '#9C6B1E'], 160)}
    ${fillRadially([inner[0], [0.6, inner[1]], inner[2]], [0.5, 0.38, 0.7], (paint) => `<rect x="${face[0]}" y="${face[1]}" width="50" height="74" rx="7" ${paint}/>`)}
    ${drawBox([x + 6, 78, 44, 68], 5, 'none', 0, strokeAttributes('#FBE7A1', 0.7, 0.35))}
    <g transform="translate(${x + 28} 106)">${figure}</g>
    ${drawText(name, x + 28, 139, { size: 8, color: '#FBE7A1', spacing: 0.5 })}`,
  );
}

export function drawDie(x: number, y: number, deg: number, pips: readonly (readonly [number, number])[]) {
  const at: SvgBoxBounds = [x, y, 30, 30];
  const dots = pips.map(
    ([px, py]) =>
      `<circle cx="${x + px}" cy="${y + py + 0.5}" r="2.700" fill="#FFFFFF"/><circle cx="${x + px}" cy="${y + py}" r="2.600" fill="#1B2A4A"/>`,
  );
  return rotateSvg(
    at,
    deg,
    `${drawSoftShadow(at, 8, 8, 0.5)}${drawBox([x, y + 1, 30, 30], 8, '#C9BDA6')}${drawBox(at, 8, ['#FFFFFF', '#EDE7DC'], 145)}${dots.join('')}`,
  );
}

export const drawSmallMic = (x: number, y: number) =>
  scaleIcon(
    x,
    y,
    12,
    `<rect x="8.400" y="2" width="7.200" height="12.500" rx="3.600" fill="#0D9488"/>${drawLine('M5 11.200C5 20 19 20 19 11.200M12 18V22', '#0D9488', 2.4)}`,
  );
