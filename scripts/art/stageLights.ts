import { LAMP_PICTURE_COUNT, LAMP_ROW_BOX, lampOpacity, PODIUM_LAMP_CENTRES } from '../../src/home/lamps';
import { blurFilter, type GeneratedPicture, svg } from './paint';
import { type ColorOrGradient, fillRadially, fillSvgShape, glow } from './slidePieces';

// The lights are drawn in white and tinted by the app, most of them in the colour of the game on the stage.

const WHITE = '#FFFFFF';
const horizontalFade = (strengths: [at: number, opacity: number][]): ColorOrGradient =>
  strengths.map(([at, opacity]) => [at, WHITE, opacity] as const);

const CONE_LENGTH = 760;

/** Draws a cone of light that falls from x, y. */
function cone(x: number, y: number, halfAngle: number, turn: number, strengths: ColorOrGradient) {
  const reach = CONE_LENGTH * Math.tan((halfAngle * Math.PI) / 180);
  const triangle = `<path d="M${x} ${y}L${x - reach} ${y + CONE_LENGTH}H${x + reach}Z"`;
  return `<g transform="rotate(${turn} ${x} ${y})">${fillSvgShape(strengths, 90, (paint) => `${triangle} ${paint}/>`)}</g>`;
}

function spot() {
  const side = horizontalFade([
    [0, 0],
    [0.5, 0.16],
    [1, 0],
  ]);
  const middle = horizontalFade([
    [0, 0],
    [0.265, 0.24],
    [0.5, 0.38],
    [0.735, 0.24],
    [1, 0],
  ]);
  return `${cone(19, 28, 12, -36, side)}${cone(451, 28, 12, 36, side)}${cone(235, 21, 26, 0, middle)}
    ${glow([-56, -105, 582, 280], WHITE, 0.6, [0.5, 0.3])}${glow([75, 210, 320, 238], WHITE, 0.55, [0.55, 0.18])}`;
}

const beam = () =>
  cone(
    235,
    21,
    9,
    0,
    horizontalFade([
      [0, 0],
      [0.333, 0.07],
      [0.5, 0.11],
      [0.667, 0.07],
      [1, 0],
    ]),
  );

const torch = () =>
  `<defs>${blurFilter('edge', 1.5)}</defs>${fillSvgShape(
    horizontalFade([
      [0, 0],
      [1, 0.45],
    ]),
    180,
    (paint) => `<path d="M2 0H58L34 210H26Z" ${paint} filter="url(#edge)"/>`,
  )}`;

const ground = () => `${glow([0, 0, 270, 84], WHITE, 0.45, [0.5, 0.3])}${glow([108, 34, 54, 60], WHITE, 0.45)}`;

const ring =
  () => `<ellipse cx="155" cy="39" rx="150" ry="34" fill="none" stroke="${WHITE}" stroke-opacity="0.18" stroke-width="8"/>
  ${fillRadially(
    [
      [0, WHITE, 0],
      [0.55, WHITE, 0],
      [1, WHITE, 0.45],
    ],
    [0.5, 0.5, 0.5],
    (paint) =>
      `<ellipse cx="155" cy="39" rx="145" ry="29" ${paint} stroke="${WHITE}" stroke-opacity="0.85" stroke-width="1.500"/>`,
  )}`;

/** Draws the shade in the corners and along the lower edge of the stage. The app tints it dark. */
const vignette =
  () => `<radialGradient id="vignette" gradientUnits="userSpaceOnUse" cx="0" cy="0" r="1" gradientTransform="translate(50 38) scale(90 70)">
    <stop offset="0.550" stop-color="${WHITE}" stop-opacity="0"/><stop offset="1" stop-color="${WHITE}" stop-opacity="0.550"/></radialGradient>
  <rect width="100" height="100" fill="url(#vignette)"/>`;

/** Draws one of the images of the lamps on the podium: either their glow, or the lamps themselves. */
const lamps = (picture: number, shape: (at: string) => string) => () =>
  PODIUM_LAMP_CENTRES.map(([x, y], lamp) => {
    const at = `cx="${x - LAMP_ROW_BOX.left}" cy="${y - LAMP_ROW_BOX.top}"`;
    return `<g fill="${WHITE}" opacity="${lampOpacity(picture, lamp).toFixed(3)}">${shape(at)}</g>`;
  }).join('');
const lampGlow = (at: string) => `<circle ${at} r="11" opacity="0.250"/><circle ${at} r="5.500" opacity="0.550"/>`;
const lampCore = (at: string) => `<circle ${at} r="3"/>`;

const lampPictures = () =>
  Object.fromEntries(
    Array.from({ length: LAMP_PICTURE_COUNT }).flatMap((_, picture) => [
      [`lampGlow${picture}`, { ...LAMP_ROW_BOX, ratio: 2, draw: lamps(picture, lampGlow) }] as const,
      [`lampCore${picture}`, { ...LAMP_ROW_BOX, ratio: 2, draw: lamps(picture, lampCore) }] as const,
    ]),
  );

// `ratio` is the number of pixels per unit of the drawing. A quarter is enough for large soft lights, but the ring has
// sharp edges.
const LIGHTS = {
  spot: { width: 470, height: 700, ratio: 0.25, draw: spot },
  beam: { width: 470, height: 700, ratio: 0.25, draw: beam },
  torch: { width: 60, height: 210, ratio: 1, draw: torch },
  ground: { width: 270, height: 94, ratio: 0.25, draw: ground },
  ring: { width: 310, height: 78, ratio: 2, draw: ring },
  vignette: { width: 100, height: 100, ratio: 1, draw: vignette },
  glow: { width: 64, height: 64, ratio: 1, draw: () => glow([0, 0, 64, 64], WHITE, 1) },
  ...lampPictures(),
};
export const STAGE_LIGHT_NAMES = Object.keys(LIGHTS);

export const drawStageLightPictures = (): GeneratedPicture[] =>
  Object.entries(LIGHTS).map(([name, { width, height, ratio, draw }]) => ({
    file: `stage/light_${name}.webp`,
    width: Math.ceil(width * ratio),
    height: Math.ceil(height * ratio),
    svg: svg(width, height, draw()),
  }));
