/*
 * Produces two pictures for each game: its artwork and the podium it stands on.
 * drawCarouselSlidePictures goes through GAME_KEYS, gets the artwork from the function listed in
 * ART and the podium from podium, and has inSlide turn both into picture records. The artwork
 * functions return bare markup in the coordinates of the slide, mostly arranged around x 120. Many
 * pieces refer to the blur filter by its id, so their markup works only after the caller has put
 * BLUR_FILTER in front. Later markup covers earlier markup throughout.
 */
import { GAME_KEYS, type GameKey } from '../../src/core/catalog';
import { SLIDE_ART_LAYOUT, SLIDE_W } from '../../src/home/slideBox';
import { STAGE_LOOK } from '../../src/home/stageLook';
import { type GeneratedPicture, linearGradient, radialGradient, svg } from './paint';
import {
  BLUR_FILTER,
  type ColorOrGradient,
  clipSvgToBox,
  drawBlankCard,
  drawBox,
  drawColourCardPicture,
  drawDie,
  drawFaceDownCardPicture,
  drawLine,
  drawPlayingCardPicture,
  drawRoleCardPicture,
  drawSmallMic,
  drawSoftShadow,
  drawSparkle,
  drawSuit,
  drawText,
  drawTilePicture,
  embedPicture,
  fillRadially,
  fillSvgShape,
  glow,
  rotateSvg,
  type SvgBoxBounds,
  scaleIcon,
  strokeAttributes,
  textWidth,
  tiltSvg,
} from './slidePieces';

/**
 * The outer tiles mirror each other around x 120, and the second glow is painted over them but
 * under the red tile, which sets that tile apart. A tile keeps its shape of 120 by 160 inside its
 * box: 62 by 86 gives a scale of 0.517 and a tile 62 wide and about 82.7 high.
 */
const art101 = () => `
  ${glow([66, 26, 108, 108], '#FF8A7A', 0.45)}
  ${drawTilePicture([40, 50, 62, 86], -17, 'yellow', 7)}${drawTilePicture([138, 50, 62, 86], 17, 'blue', 7)}
  ${glow([75, 36, 90, 110], '#FF8A7A', 0.4)}
  ${drawTilePicture([85, 42, 70, 97], 0, 'red', 7)}
  ${glow([142, 92, 60, 76], '#F5C542', 0.6)}${drawTilePicture([152, 102, 40, 56], 12, 'black', 6)}
  ${drawSparkle(74, 36, 13)}${drawSparkle(172, 30, 9, 0.85)}`;

/**
 * Left edge and value of each blue tile. The places are 38 apart, and the one at 103, where the 5
 * would be, stays free for the yellow tile that artOkey draws at 101.
 */
const RUN = [
  [27, 3],
  [65, 4],
  [141, 6],
  [179, 7],
];

/**
 * The rack is painted in two parts with the tiles between them. The boxes of the blue tiles end at
 * y 132 and the front part starts at 124, so it hides their feet and they seem to stand in the
 * rack.
 */
function artOkey() {
  const rail: SvgBoxBounds = [22, 102, 196, 34];
  const lip: SvgBoxBounds = [14, 124, 212, 26];
  // Measuring and drawing share these values; if they differed, the label would no longer fit its
  // background.
  const tag = { size: 8, spacing: 0.7 };
  // The text is centred in this width, so the extra 14 leaves 7 on each side.
  const tagWidth = textWidth('SAHTE OKEY', tag) + 14;
  // The wood is clipped to rounded corners together with the gradient laid over it. The glow
  // behind the yellow tile passes its own middle stop, strength 0.5 at 0.45, where the default
  // would be 0.38 at 0.5.
  return `
  ${glow([66, 30, 108, 108], '#7DB4FF', 0.5)}${drawSoftShadow([16, 104, 208, 44], 12, 8, 0.4)}
  ${clipSvgToBox(rail, 6, `${embedPicture(rail, 'table/rack_wood.webp', 'slice')}${drawBox(rail, 0, ['rgba(255,214,160,0.2)', 'rgba(60,26,8,0.4)'])}`)}
  ${RUN.map(([x, value]) => drawTilePicture([x, 82, 36, 50], 0, 'blue', value)).join('')}
  ${glow([88, 50, 64, 78], '#7DB4FF', 0.95, [0.45, 0.5])}
  ${drawTilePicture([101, 62, 38, 53], 0, 'yellow', 0)}
  ${drawSoftShadow([18, 120, 204, 10], 4, -3, 0.5)}
  ${clipSvgToBox(lip, 9, `${embedPicture(lip, 'table/rack_wood.webp', 'slice')}${drawBox(lip, 0, ['rgba(255,220,170,0.18)', 'rgba(40,16,4,0.55)'])}${drawBox([14, 124, 212, 2], 0, 'rgba(255,255,255,0.25)')}`)}
  ${drawBox([86, 38, tagWidth, 17], 8.5, 'rgba(13,22,44,0.88)', 0, strokeAttributes('#7DB4FF', 1, 0.65))}
  ${drawText('SAHTE OKEY', 86 + tagWidth / 2, 46.5, { ...tag, color: '#BFDBFE' })}
  ${drawSparkle(92, 62, 10)}${drawSparkle(140, 70, 8, 0.85)}`;
}

/**
 * The dark card has no value and therefore gets the face for choosing a colour, which needs
 * neither ink nor medal. For the others, medal is the diameter before the rim is taken off: 42
 * gives a light disc of radius 18, and 50 one of radius 22. The card marked as front is painted
 * last because it overlaps both neighbours.
 */
const artRenk = () => `
  ${glow([50, 20, 140, 120], '#F0ABFC', 0.45)}
  ${drawColourCardPicture([38, 40, 74, 106], -17, { face: ['#5B8DF8', '#2563EB', '#1742B8'], value: '4', ink: '#2563EB', medal: 42 })}
  ${drawColourCardPicture([128, 40, 74, 106], 17, { face: ['#3B4658', '#1F2937', '#0F172A'] })}
  ${drawColourCardPicture([78, 26, 84, 120], 0, { face: ['#F06A5E', '#E2463A', '#B42A20'], value: '7', ink: '#E2463A', medal: 50, front: true })}
  ${drawSparkle(30, 40, 11, 0.9)}${drawSparkle(196, 30, 13)}`;

/**
 * The deck is three cards, each 4 units further right and up. Only the top one carries the logo,
 * so the image data is embedded once.
 */
function artPisti() {
  const tag = { size: 12, spacing: 0.5 };
  const tagWidth = textWidth('PİŞTİ!', tag) + 18;
  // A streak that fades out to the right. Its stops are written out with positions because a plain
  // list of colours can't carry an opacity.
  const speed = (x: number, y: number, w: number, opacity: number) =>
    drawBox(
      [x, y, w, 3],
      1.5,
      [
        [0, '#6EE7B7', opacity],
        [1, '#6EE7B7', 0],
      ],
      90,
    );
  // The badge turns around the centre of the box given to rotateSvg, so that box has to match the
  // one drawn inside, or the badge would shift as well as turn.
  return `
  ${glow([70, 24, 130, 120], '#6EE7B7', 0.4)}
  ${drawFaceDownCardPicture(20, 72, false)}${drawFaceDownCardPicture(24, 68, false)}${drawFaceDownCardPicture(28, 64, true)}
  ${drawPlayingCardPicture([86, 46, 72, 102], -8, { rank: 'J', suit: 'club', ink: '#1B2A4A', tint: '#1B2A4A' })}
  ${drawPlayingCardPicture([120, 30, 76, 106], 13, { rank: 'J', suit: 'heart', ink: '#D7263D', tint: '#D7263D', big: 30, glow: '#6EE7B7' })}
  ${speed(200, 64, 26, 0.9)}${speed(204, 76, 32, 0.75)}${speed(200, 88, 20, 0.6)}
  ${rotateSvg(
    [148, 8, tagWidth, 22],
    -8,
    `${drawSoftShadow([148, 8, tagWidth, 22], 8, 4, 0.3)}${drawBox([148, 8, tagWidth, 22], 8, ['#F5C542', '#F5A524'], 135, strokeAttributes('#FFF0B8', 1, 0.7))}${drawText('PİŞTİ!', 148 + tagWidth / 2, 19.5, { ...tag, color: '#3B2A06' })}`,
  )}
  ${drawSparkle(112, 26, 12)}`;
}

function artBatak() {
  // Without `as const`, the suit would widen to string and no longer fit the type the card
  // expects.
  const look = { suit: 'spade', ink: '#121C33', tint: '#7C3AED' } as const;
  // Takes the place of the panel with the crown. It works with the card's untilted box, as the
  // tilt is applied around it later, and it is clipped to the card, so the glow in the corner
  // can't spill over the edge. For the box at 80, 28 the centre is 120, 86, and the large spade
  // starts at 97, 63.
  const ace = ([x, y, w, h]: SvgBoxBounds) => `
    ${glow([x - 9, y - 9, 64, 64], '#7C3AED', 0.2)}
    ${glow([x + w / 2 - 34, y + h / 2 - 34, 68, 68], '#7C3AED', 0.16)}
    ${drawSuit('spade', x + w / 2 - 23, y + h / 2 - 23, 46, '#121C33')}
    <circle cx="${x + w / 2}" cy="${y + h / 2 + 0.8}" r="3.300" fill="#F5C542"/>`;
  // The badge's box has its centre at 195, 31, which is also the centre of the disc, so the
  // rotation tilts the lettering without moving the disc.
  return `
  ${glow([50, 20, 140, 120], '#C4B5FD', 0.45)}
  ${drawPlayingCardPicture([42, 40, 72, 104], -16, { ...look, rank: 'Q', big: 27 })}
  ${drawPlayingCardPicture([126, 40, 72, 104], 16, { ...look, rank: 'K', big: 27 })}
  ${drawPlayingCardPicture([80, 28, 80, 116], 0, { ...look, rank: 'A', radius: 11, glow: '#C4B5FD', middle: ace })}
  ${rotateSvg(
    [170, 6, 50, 50],
    8,
    `${glow([156, -8, 78, 78], '#A78BFA', 0.75)}<ellipse cx="195" cy="35" rx="24" ry="24" fill="#000000" opacity="0.3" filter="url(#soft)"/>
    ${fillRadially(['#A78BFA', [0.55, '#7C3AED'], '#4C1D95'], [0.35, 0.3, 0.75], (paint) => `<circle cx="195" cy="31" r="24" ${paint}/>`)}
    <circle cx="195" cy="31" r="23" fill="none" stroke="#F5C542" stroke-width="2"/>
    ${drawSuit('spade', 186, 15.5, 18, '#FFFFFF')}${drawText('KOZ', 195, 40, { size: 9.5, color: '#FDE68A', spacing: 0.5 })}`,
  )}
  ${drawSparkle(30, 46, 12)}${drawSparkle(66, 20, 8, 0.85)}`;
}

// ---- Tavla: a board of 210 by 124, tilted backwards

const TILT = (32 * Math.PI) / 180;
/**
 * In units of the board. A larger value flattens the perspective. On the board, the divisor in
 * project never falls below this value, so it can't reach zero there.
 */
const EYE_DISTANCE = 560;

/** Returns where a point of the board appears in the picture. */
function project(x: number, y: number): [number, number] {
  // Zero at the near edge of the board and -124 at the far edge, so the near edge keeps its full
  // size.
  const rise = y - 124;
  const scale = EYE_DISTANCE / (EYE_DISTANCE - rise * Math.sin(TILT));
  // The middle of the board, x 105, always lands on x 120. The near edge runs from 15 to 225 at y
  // 148; at the far edge the scale is about 0.895, so it runs from 26 to 214 at y 53.9.
  return [120 + (x - 105) * scale, 148 + rise * Math.cos(TILT) * scale];
}

/**
 * Projects the corners only and joins them with straight lines, which is enough because
 * perspective keeps straight lines straight. A curve has to arrive as many points, as plate does
 * it.
 */
const shape = (points: [number, number][]) =>
  `M${points
    .map(([x, y]) =>
      project(x, y)
        .map((n) => n.toFixed(2))
        .join(' '),
    )
    .join('L')}Z`;

/**
 * Makes a rounded rectangle on the board. The corners are made of points instead of SVG arcs,
 * since project can only move points.
 */
function plate(x: number, y: number, w: number, h: number, r: number) {
  // The centre of each corner's arc and the angle it starts at; y grows downwards, so -90 points
  // up. The corners go clockwise, and each arc must end on the side where the next begins, or the
  // outline would cross itself.
  const corners = [
    [x + w - r, y + r, -90],
    [x + w - r, y + h - r, 0],
    [x + r, y + h - r, 90],
    [x + r, y + r, 180],
  ];
  return shape(
    corners.flatMap(([cx, cy, from]) =>
      Array.from({ length: 7 }, (_, step): [number, number] => {
        // Seven steps of 15 degrees cover a quarter turn including both ends. For the frame, the
        // first corner has its centre at 199, 11 and goes from 199, 1 to 209, 11.
        const angle = ((from + step * 15) * Math.PI) / 180;
        return [cx + r * Math.cos(angle), cy + r * Math.sin(angle)];
      }),
    ),
  );
}

/**
 * Seven edges enclose the six points of each half. The space from 101 to 109 is left for the bar
 * in the middle.
 */
const FIELD_EDGES = [
  [10, 25.2, 40.3, 55.5, 70.7, 85.8, 101],
  [109, 124.2, 139.3, 154.5, 169.7, 184.8, 200],
];
/**
 * Centres on the board, before projection. Each x is the middle of a point, such as 17.6 between
 * the edges 10 and 25.2. Within a column the far checker comes first, so that the nearer one is
 * painted over it.
 */
const WHITE = [
  [17.6, 17],
  [17.6, 31],
  [146.9, 17],
  [162.1, 107],
  [116.6, 93],
  [116.6, 107],
];
/**
 * No column is shared with WHITE, so it doesn't matter that all the white ones are painted first.
 */
const BLACK = [
  [47.9, 17],
  [47.9, 31],
  [192.4, 17],
  [192.4, 31],
  [78.2, 79],
  [78.2, 93],
  [78.2, 107],
];

/**
 * The board gets its thickness from two darker copies of the frame, 5 and 3 units lower, painted
 * before the frame itself. Fields, points, bar and checkers are projected; the dice are not, and
 * their positions are those of the picture.
 */
function artTavla() {
  // With a single colour, the direction has no effect, and no gradient is created.
  const solid = (d: string, fill: ColorOrGradient, deg = 180, more = '') =>
    fillSvgShape(fill, deg, (paint) => `<path d="${d}" ${paint} ${more}/>`);
  // Two halves with six columns, each with a triangle at the far and the near edge, give 24
  // points.
  const points = FIELD_EDGES.flatMap((edges, field) =>
    edges.slice(1).flatMap((right, i) => {
      // The list was shortened at its front, so index i here is the edge to the left: for i 0,
      // left is 10 and right is 25.2.
      const left = edges[i];
      const middle = (left + right) / 2;
      // Facing points differ in colour, and so do neighbours within a half. Adding the field
      // mirrors the pattern at the bar: column 5 of the first half and column 0 of the second are
      // both odd and get the same colours.
      const [top, bottom] = (i + field) % 2 === 0 ? ['#9A3412', '#2A1A10'] : ['#2A1A10', '#9A3412'];
      return [
        solid(
          shape([
            [left, 10],
            [right, 10],
            [middle, 54],
          ]),
          top,
        ),
        solid(
          shape([
            [left, 114],
            [right, 114],
            [middle, 70],
          ]),
          bottom,
        ),
      ];
    }),
  );
  // The position is on the board, but the ellipses are built directly in the picture.
  const checker = ([x, y]: number[], colors: [string, string], rim: string) => {
    const [cx, cy] = project(x, y);
    // Projecting a second point at the same depth makes the far checkers smaller: the radius is
    // about 6.0 at y 17 and 6.5 at y 107.
    const rx = project(x + 6.6, y)[0] - cx;
    // The factor is close to the cosine of the tilt, 0.848, so the checkers appear to lie on the
    // board.
    const ry = rx * 0.86;
    // The rim lies 1 below the centre and the face 0.8 above it, which leaves a visible edge of
    // 1.8 beneath the face.
    return `<ellipse cx="${cx + 0.6}" cy="${cy + 2.4}" rx="${rx + 0.4}" ry="${ry}" fill="#1B0D04" opacity="0.45"/>
      <ellipse cx="${cx}" cy="${cy + 1}" rx="${rx}" ry="${ry}" fill="${rim}"/>
      ${fillRadially(colors, [0.38, 0.34, 0.7], (paint) => `<ellipse cx="${cx}" cy="${cy - 0.8}" rx="${rx}" ry="${ry}" ${paint} ${strokeAttributes(rim, 0.8)}/>`)}
      <ellipse cx="${cx}" cy="${cy - 0.8}" rx="${rx * 0.58}" ry="${ry * 0.58}" fill="none" ${strokeAttributes(rim, 0.7, 0.6)}/>`;
  };
  // One outline serves the two lower layers, the surface and the fine highlight, so they stay
  // aligned.
  const frame = plate(1, 1, 208, 122, 10);
  const field: ColorOrGradient = ['#F3DDAE', '#DDB777'];
  return `
  <ellipse cx="120" cy="150" rx="106" ry="9" fill="#000000" opacity="0.42" filter="url(#soft)"/>
  <g transform="translate(0 5)">${solid(frame, '#3B1A07')}</g><g transform="translate(0 3)">${solid(frame, '#6B3413')}</g>
  ${solid(frame, ['#B0652D', '#6E3713'], 180, strokeAttributes('#3B1A07', 1.2))}
  ${solid(plate(9, 9, 93, 106, 4), field, 135, strokeAttributes('#3B1A07', 1.4, 0.7))}${solid(plate(108, 9, 93, 106, 4), field, 135, strokeAttributes('#3B1A07', 1.4, 0.7))}
  ${points.join('')}
  ${solid(
    shape([
      [102, 4],
      [108, 4],
      [108, 120],
      [102, 120],
    ]),
    '#4A2208',
  )}
  ${drawLine(frame, '#FFDCAA', 1, 'opacity="0.45"')}
  ${WHITE.map((at) => checker(at, ['#FFFFFF', '#E6DAC0'], '#B8A47E')).join('')}
  ${BLACK.map((at) => checker(at, ['#5B6474', '#111827'], '#0B0F19')).join('')}
  ${drawDie(
    70,
    120,
    -16,
    [9.5, 20.5].flatMap((x) => [8.5, 15, 21.5].map((y) => [x, y] as const)),
  )}
  ${drawDie(136, 114, 14, [
    [8.5, 8.5],
    [21.5, 8.5],
    [15, 15],
    [8.5, 21.5],
    [21.5, 21.5],
  ])}`;
}

// ---- The three social games

const WING =
  'C1.200 -7.400 2 -9.600 3.200 -11.200 C4.200 -8.800 4.300 -7.200 4.700 -5.600 C9 -5.400 14.600 -8.400 20 -11.500 C18.500 -6.400 18.400 -2.400 19.400 2.600 C16.400 0.600 13.600 0.900 11.600 3.400 C9.200 1.800 6.600 2.400 5.200 5.600 C3.200 6 1.200 8.200 0 11.500';
/**
 * WING has no starting point of its own, so each path supplies 0, -6. It starts and ends on x 0,
 * which lets the mirrored copy meet it there; the stroke in the same colour closes the seam. The
 * figure is centred on 0, 0, as drawRoleCardPicture expects.
 */
const bat = `<g transform="scale(1.05)"><path d="M0 -6 ${WING}Z" fill="#FDA4AF" stroke="#FDA4AF" stroke-width="0.400"/><path d="M0 -6 ${WING}Z" fill="#FDA4AF" stroke="#FDA4AF" stroke-width="0.400" transform="scale(-1 1)"/>
  <circle cx="-1.900" cy="-3.400" r="0.900" fill="#3A0717"/><circle cx="1.900" cy="-3.400" r="0.900" fill="#3A0717"/></g>`;
/**
 * Also centred on 0, 0. The roof is traced a second time as an open line, so only the slopes get
 * the darker colour.
 */
const house = `<path d="M-14 1 L0 -13 L14 1 L11 3.500 V14 H-11 V3.500 Z" fill="#FDE7C8" stroke="#FDE7C8" stroke-linejoin="round"/>
  <path d="M-14 1 L0 -13 L14 1" fill="none" stroke="#E9B98A" stroke-width="2.400" stroke-linecap="round" stroke-linejoin="round"/>
  <rect x="-4.500" y="2" width="9" height="9" rx="1.200" fill="#FCD34D"/><path d="M0 2 V11 M-4.500 6.500 H4.500" stroke="#8A5A2B" stroke-width="1"/>`;

/**
 * Upper left corner, diameter and opacity. The first entry becomes a circle of radius 1 at 41, 23.
 */
const STARS = [
  [40, 22, 2, 0.85],
  [64, 8, 2, 0.7],
  [108, 26, 3, 0.8],
  [214, 64, 2, 0.75],
  [26, 58, 2, 0.6],
];
/**
 * Upper left corners within the village, which is moved by 10, 78 as a whole: the first window
 * appears at 27, 118. They must follow if a house is moved.
 */
const WINDOWS = [
  [17, 40],
  [29, 40],
  [55, 22],
  [80, 37],
  [91, 37],
  [156, 39],
  [166, 39],
  [193, 44],
];

/**
 * The moon and stars are in coordinates of the slide, the village in its own. The two role cards
 * come last and cover the middle of the village; their boxes touch at x 120, and they lean away
 * from each other around their lower edges.
 */
const artGece = () => `
  ${glow([128, -16, 90, 90], '#E11D48', 0.45)}${glow([140, -4, 66, 66], '#FDA4AF', 0.75)}
  ${fillRadially(['#FFF8EC', [0.55, '#FDE4C8'], '#F4B7A6'], [0.36, 0.34, 0.7], (paint) => `<circle cx="173" cy="29" r="23" ${paint}/>`)}
  <g fill="rgba(214,140,130,0.35)"><circle cx="164.500" cy="22.500" r="4.500"/><circle cx="181.500" cy="33.500" r="3.500"/><circle cx="168" cy="39" r="2"/></g>
  ${STARS.map(([x, y, size, opacity]) => `<circle cx="${x + size / 2}" cy="${y + size / 2}" r="${size / 2}" fill="#FFFFFF" opacity="${opacity}"/>`).join('')}
  ${glow([10, 70, 220, 100], '#E11D48', 0.5)}
  <g transform="translate(10 78)">
    <ellipse cx="110" cy="64" rx="98" ry="12" fill="#000000" opacity="0.45" filter="url(#soft)"/>
    ${fillSvgShape(['#5A1230', [0.4, '#3A0B1E'], '#22060F'], 180, (paint) => `<path d="M2 58 C20 44 44 41 66 46 C96 53 120 40 150 42 C182 43 204 47 218 58 C196 72 24 72 2 58 Z" ${paint}/>`)}
    <g fill="#4A1027"><circle cx="118" cy="38" r="9"/><circle cx="130" cy="42" r="7"/><path d="M117 40 H119 V56 H117 Z M129 44 H131 V56 H129 Z"/></g>
    <g fill="#2E0A18" stroke="#A8355A" stroke-width="0.900" stroke-linejoin="round">
      <path d="M10 56 V35 L7 35 L25 23 L43 35 L40 35 V56 Z"/><path d="M50 56 V16 L48 16 L57 4 L66 16 L64 16 V56 Z"/>
      <path d="M70 56 V32 L66 32 L87 19 L108 32 L104 32 V56 Z"/><path d="M146 56 V34 L142 34 L162 21 L182 34 L178 34 V56 Z"/>
      <path d="M183 56 V40 L180 40 L195 30 L210 40 L207 40 V56 Z"/></g>
    ${WINDOWS.map(([x, y]) => `${glow([x - 4, y - 3.5, 12, 12], '#FCD34D', 0.5)}${drawBox([x, y, 4, 5], 0.6, '#FCD34D')}`).join('')}
  </g>
  ${drawRoleCardPicture(64, -10, ['#7A0F2E', '#3A0717', '#1C040C'], 'VAMPİR', bat)}
  ${drawRoleCardPicture(120, 10, ['#4A2A3A', '#24121C', '#12080E'], 'KÖYLÜ', house)}`;

function artCiz() {
  const pad: SvgBoxBounds = [52, 28, 128, 118];
  // All lines are one path, with the first at y 59. It starts below the coloured strip, which ends
  // at 44.
  const rules = [31, 47, 63, 79, 95, 111].map((y) => `M52 ${28 + y}H180`).join('');
  // They reach from y 22 to 36 while the pad starts at 28, so they have to be added outside the
  // clipped part to stick out above it.
  const rings = [14, 33, 52, 71, 90, 109].map((x) =>
    drawBox([52 + x, 22, 6, 14], 3, 'none', 0, strokeAttributes('#CBD5E1', 2)),
  );
  // The outline is used twice, as a faint fill and as a pen line; both copies must change
  // together. The fish is placed inside the tilted group and leans with the pad.
  const fish = `<g transform="translate(64 54)">
    <path d="M10 42 C22 20 52 16 74 40 C52 64 22 62 10 42 Z M74 40 L94 22 C89 34 89 46 94 58 Z" fill="#14B8A6" opacity="0.14"/>
    ${drawLine('M10 42 C22 20 52 16 74 40 C52 64 22 62 10 42 Z M74 40 L94 22 C89 34 89 46 94 58 Z', '#0F766E', 3.2)}
    ${drawLine('M37 30 C43 37 43 47 37 54', '#0F766E', 2.6)}${drawLine('M16 48 C19 51 22 51 25 48.500', '#0F766E', 2)}
    <circle cx="25" cy="37" r="3" fill="#0F766E"/>
    <circle cx="5" cy="27" r="3.400" fill="none" stroke="#14B8A6" stroke-width="2"/><circle cx="0" cy="16" r="2.200" fill="none" stroke="#14B8A6" stroke-width="2"/></g>`;
  const guessLook = { size: 13.5, spacing: 0.4 };
  // From left to right: margin 8, microphone 12, gap 5, the text, margin 10. The text therefore
  // starts 25 units into the bubble, which is the 25 used again when it is drawn.
  const bubbleWidth = 8 + 12 + 5 + textWidth('Balık!', guessLook) + 10;
  const bubble: SvgBoxBounds = [1, 16, bubbleWidth, 28];
  // The pencil is drawn lying flat and then rotated around 150, 97, its tip, so the tip stays on
  // the same spot whatever the angle.
  return `
  ${glow([50, 20, 140, 120], '#5EEAD4', 0.4)}
  ${tiltSvg(
    pad,
    -6,
    `${drawSoftShadow(pad, 10, 14, 0.45)}${drawBox([52, 30, 128, 118], 10, '#B9CFCC')}
    ${clipSvgToBox(pad, 10, `${drawBox(pad, 0, ['#FFFFFF', '#EEF6F5'])}${drawLine(rules, 'rgba(13,148,136,0.14)', 1)}${drawBox([52, 28, 128, 16], 0, ['#14B8A6', '#0F766E'])}`)}
    ${fish}${rings.join('')}`,
  )}
  <g transform="rotate(35 150 97)">
    <rect x="154" y="96" width="92" height="13" rx="6" fill="#000000" opacity="0.28" filter="url(#soft)"/>
    ${fillSvgShape(['#F4CBA0', '#E8B583', '#C98F58'], 180, (paint) => `<path d="M150 97 L168 90 V104 Z" ${paint}/>`)}<path d="M150 97 L156.500 94.500 V99.500 Z" fill="#1F2937"/>
    ${drawBox([168, 90, 56, 14], 0, ['#FDE047', [0.45, '#FACC15'], [0.55, '#EAB308'], '#CA8A04'])}
    ${drawBox([224, 90, 9, 14], 0, ['#F1F5F9', [0.6, '#94A3B8'], '#CBD5E1'])}
    ${fillSvgShape(['#FBCFE8', '#F472B6'], 180, (paint) => `<path d="M233 90 H243 A5 5 0 0 1 248 95 V99 A5 5 0 0 1 243 104 H233 Z" ${paint}/>`)}</g>
  ${rotateSvg(
    bubble,
    -6,
    `${drawSoftShadow(bubble, 14, 4, 0.3)}<rect x="21" y="37.500" width="9" height="9" rx="2" fill="#FFFFFF" transform="rotate(45 25.500 42)"/>
    ${drawBox(bubble, 14, '#FFFFFF', 0, strokeAttributes('#5EEAD4', 2, 0.7))}${drawSmallMic(9, 24)}${drawText('Balık!', 1 + 25 + textWidth('Balık!', guessLook) / 2, 30, { ...guessLook, color: '#0F766E' })}`,
  )}`;
}

/**
 * Drawn in a square of 24 for scaleIcon. At 62, 73 with size 30, its tip comes to 77, 100.25, just
 * above the small shadow on the map.
 */
const PIN =
  'M12 2.400C7.500 2.400 4.600 5.700 4.600 9.500C4.600 14.600 9.600 18.200 12 21.800C14.400 18.200 19.400 14.600 19.400 9.500C19.400 5.700 16.500 2.400 12 2.400Z';
/**
 * Moved by 111, 74, the figure is centred on x 141, the middle of its card. Its lower edge falls
 * at y 146, and the clip at 144 cuts it off, so the shoulders run out of the picture.
 */
const SPY =
  'M1 72C1 56 12 49 24 46.500V40A11 11 0 0 1 19 30V22H41V30A11 11 0 0 1 36 40V46.500C48 49 59 56 59 72Z M17 21C17 8 21 1 30 4C39 1 43 8 43 21Z';

/**
 * Each inner box is 4 units smaller on every side than its card, which leaves the cream edge
 * visible as a frame. The rectangle with the radial gradient repeats the numbers of `face`, so
 * they have to be changed together.
 */
function artCasus() {
  const placeCard: SvgBoxBounds = [40, 42, 74, 104];
  const map: SvgBoxBounds = [44, 46, 66, 96];
  const spyCard: SvgBoxBounds = [98, 28, 86, 120];
  const face: SvgBoxBounds = [102, 32, 78, 112];
  // Six horizontal and four vertical lines in one path. They span the whole map and are clipped to
  // its rounded corners.
  const grid = `${[13, 27, 41, 55, 69, 83].map((y) => `M44 ${46 + y}H110`).join('')}${[13, 27, 41, 55].map((x) => `M${44 + x} 46V142`).join('')}`;
  const glass = [164, 98] as const;
  // The magnifying glass comes last, and its lens is filled with partly transparent colours, so
  // the spy card shows through. The handle is drawn upright and rotated around the middle of its
  // upper end, about 22.7 units from the centre of the lens and thus at the rim.
  return `
  ${glow([50, 20, 140, 120], '#A5B4FC', 0.42)}
  ${tiltSvg(
    placeCard,
    -13,
    `${drawSoftShadow(placeCard, 12, 12, 0.45)}${drawBlankCard(placeCard, 12)}
    ${clipSvgToBox(map, 8, `${drawBox(map, 0, ['#EEF2FF', '#C7D2FE'], 160)}${drawLine('M40 118C60 100 76 124 114 96', '#A5B4FC', 7, 'opacity="0.55"')}${drawLine(grid, 'rgba(67,56,202,0.14)', 1)}`)}
    <ellipse cx="77" cy="103" rx="8" ry="2.500" fill="#312E81" opacity="0.25"/>
    ${scaleIcon(62, 73, 30, `<path d="${PIN}" fill="#4338CA"/><circle cx="12" cy="9.400" r="2.800" fill="#FFFFFF"/>`)}
    ${drawText('KONUM', 77, 133, { size: 8, color: '#3730A3', spacing: 0.5 })}`,
  )}
  ${tiltSvg(
    spyCard,
    7,
    `${glow([80, 10, 122, 156], '#A5B4FC', 0.45)}${drawSoftShadow(spyCard, 13, 14, 0.5)}${drawBlankCard(spyCard, 13)}
    ${clipSvgToBox(
      face,
      9,
      `${fillRadially(['#4F46E5', [0.45, '#312E81'], '#1E1B4B'], [0.5, 0.3, 0.8], (paint) => `<rect x="102" y="32" width="78" height="112" ${paint}/>`)}
      ${glow([111, 62, 60, 60], '#818CF8', 0.5)}
      <g transform="translate(111 74)"><path d="${SPY}" fill="#0B0A24" stroke="#A5B4FC" stroke-opacity="0.85" stroke-width="1.200" stroke-linejoin="round"/>
        <path d="M24 47L30 58L36 47" fill="none" stroke="#A5B4FC" stroke-opacity="0.7" stroke-width="1.200" stroke-linejoin="round"/>
        <ellipse cx="30" cy="21.500" rx="23" ry="4.500" fill="#0B0A24" stroke="#A5B4FC" stroke-opacity="0.85" stroke-width="1.200"/></g>
      ${glow([127, 93, 28, 28], '#A5B4FC', 0.55)}${drawText('?', 141, 105.5, { size: 15, color: '#C7D2FE' })}`,
    )}
    ${drawText('?', 113, 45, { size: 13, color: '#C7D2FE' })}`,
  )}
  <g transform="rotate(-40 181 113)"><rect x="176" y="119" width="12" height="42" rx="6" fill="#000000" opacity="0.35" filter="url(#soft)"/>
    ${drawBox([175, 113, 12, 44], 6, ['#3B2414', '#7C4A26', '#3B2414'], 90)}${drawBox([175, 113, 12, 8], 2, ['#7E8A9C', '#E2E8F0', '#7E8A9C'], 90)}</g>
  ${glow([131, 65, 76, 76], '#A5B4FC', 0.45)}
  <circle cx="${glass[0]}" cy="${glass[1] + 2}" r="21.500" fill="none" stroke="#000000" stroke-opacity="0.35" stroke-width="5" filter="url(#soft)"/>
  ${fillRadially(
    [
      [0, '#FFFFFF', 0.65],
      [0.3, '#FFFFFF', 0.12],
      [0.6, '#A5B4FC', 0.18],
      [1, '#6366F1', 0.1],
    ],
    [0.34, 0.3, 0.7],
    (paint) => `<circle cx="${glass[0]}" cy="${glass[1]}" r="19" ${paint}/>`,
  )}
  <circle cx="${glass[0]}" cy="${glass[1]}" r="21.500" fill="none" stroke="#9AA5B8" stroke-width="5"/>
  <circle cx="${glass[0]}" cy="${glass[1]}" r="21.700" fill="none" stroke="#E9EDF3" stroke-width="3.400"/>
  ${drawLine('M150.500 92A15 15 0 0 1 160 84', '#FFFFFF', 2.4, 'opacity="0.8"')}`;
}

/**
 * The type demands an entry for each key, so a new game without a drawing fails to compile. The
 * entries are functions, so nothing is drawn until a picture is requested.
 */
const ART: Record<GameKey, () => string> = {
  okey101: art101,
  okey: artOkey,
  renk: artRenk,
  pisti: artPisti,
  batak: artBatak,
  tavla: artTavla,
  gece: artGece,
  ciz: artCiz,
  casus: artCasus,
};

// ---- The podium, seen slightly from above

const ring = (cy: number, rx: number, ry: number, more: string) =>
  `<ellipse cx="120" cy="${cy}" rx="${rx}" ry="${ry}" ${more}/>`;
/**
 * The sweep flag 0 takes the arc through the lower half, the side facing the viewer. With 184, 93,
 * 21 it goes from 27 to 213 and reaches down to y 205.
 */
const frontOf = (cy: number, rx: number, ry: number) => `M${120 - rx} ${cy}A${rx} ${ry} 0 0 0 ${120 + rx} ${cy}`;

/**
 * The gradients have fixed ids, which is possible because each podium becomes a document of its
 * own. Two podiums in one document would share the colours of a single game.
 */
function podium(game: GameKey) {
  const { isik, vurgu } = STAGE_LOOK[game];
  const light = `rgb(${isik.join(',')})`;
  // Painted from the floor upwards: shadow, base, drum, band of light, upper surface. The band is
  // three strokes of falling width and rising opacity, clipped to the drum because its arc is
  // wider, from 25 to 215 against 26 to 214. The gradient `face` is a circle of radius 1 stretched
  // to 112.8 by 28, so the light follows the flattened surface.
  return `<defs>${BLUR_FILTER}
    ${radialGradient('ground', [
      [0, '#000000', 0.55],
      [0.7, '#000000', 0],
    ])}
    ${linearGradient('plinth', [
      [0, '#1A2848'],
      [1, '#131F3C'],
    ])}
    ${radialGradient('spill', [
      [0, light, 0.35],
      [0.8, light, 0.16],
      [1, light, 0],
    ])}
    ${linearGradient(
      'drum',
      [
        [0, '#0A1328'],
        [0.22, '#1E2F55'],
        [0.48, '#2E4677'],
        [0.74, '#1C2C50'],
        [1, '#091127'],
      ],
      [0, 0, 1, 0],
    )}
    ${linearGradient(
      'gold',
      [
        [0, '#8A6420'],
        [0.25, '#E9C46A'],
        [0.48, '#FFF0B8'],
        [0.74, '#E9C46A'],
        [1, '#8A6420'],
      ],
      [0, 0, 1, 0],
    )}
    ${radialGradient('halo', [
      [0, light, 0.45],
      [0.6, light, 0.45],
      [1, light, 0],
    ])}
    <radialGradient id="face" gradientUnits="userSpaceOnUse" cx="0" cy="0" r="1" gradientTransform="translate(120 150) scale(112.8 28)">
      <stop offset="0" stop-color="${light}" stop-opacity="0.7"/><stop offset="0.45" stop-color="${light}" stop-opacity="0.22"/><stop offset="0.8" stop-color="#0D162C" stop-opacity="0.96"/></radialGradient>
    ${linearGradient(
      'sheen',
      [
        [0, '#FFFFFF', 0],
        [0.5, '#FFFFFF', 0.5],
        [1, '#FFFFFF', 0],
      ],
      [0, 0, 1, 0],
    )}</defs>
  ${ring(202, 114, 18, 'fill="url(#ground)"')}
  ${ring(196.5, 103.5, 21.5, `fill="#070D1C" ${strokeAttributes('#E9C46A', 0.8, 0.25)}`)}
  ${ring(192, 103.5, 21.5, `fill="url(#plinth)" ${strokeAttributes('#E9C46A', 1, 0.6)}`)}
  <ellipse cx="120" cy="196" rx="96" ry="16" fill="url(#spill)"/>
  <path d="M26 152V184A94 22 0 0 0 214 184V152Z" fill="url(#drum)"/>
  ${drawLine(frontOf(184, 93, 21), 'url(#gold)', 2, 'opacity="0.85"')}
  <clipPath id="side"><path d="M26 152V184A94 22 0 0 0 214 184V152Z"/></clipPath>
  <g clip-path="url(#side)">${drawLine(frontOf(174, 95, 20), vurgu, 13, 'opacity="0.14"')}${drawLine(frontOf(174, 95, 20), vurgu, 6, 'opacity="0.35"')}${drawLine(frontOf(174, 95, 20), vurgu, 2.2)}</g>
  ${ring(152, 116, 36, 'fill="url(#halo)"')}
  ${ring(152, 93.25, 19.25, 'fill="#0D162C"')}${ring(152, 93.25, 19.25, 'fill="url(#face)" stroke="url(#gold)" stroke-width="1.800"')}
  ${ring(152, 71.5, 12.5, `fill="none" ${strokeAttributes('#FFFFFF', 1, 0.2)}`)}
  <ellipse cx="115" cy="138.500" rx="45" ry="3.500" fill="url(#sheen)" opacity="0.7"/>`;
}

/**
 * Enlarges only the pixel size stated for a picture; the drawing itself stays in units of the
 * slide.
 */
const PIXELS_PER_POINT = 3;
/**
 * Artwork and podium have the same width and differ in their vertical section. Passing `top` on
 * lets both be drawn in the coordinates of the slide without shifting their numbers. A section 100
 * high would be 300 pixels high.
 */
const inSlide = (file: string, body: string, { top, height }: { top: number; height: number }): GeneratedPicture => ({
  file,
  width: SLIDE_W * PIXELS_PER_POINT,
  height: height * PIXELS_PER_POINT,
  svg: svg(SLIDE_W, height, body, 0, top),
});

/** Draws the artwork of each game, and the podium below it in the game's light. */
export const drawCarouselSlidePictures = (): GeneratedPicture[] => [
  ...GAME_KEYS.flatMap((game) => [
    inSlide(`stage/${game}.webp`, `<defs>${BLUR_FILTER}</defs>${ART[game]()}`, SLIDE_ART_LAYOUT.drawing),
    inSlide(`stage/podium_${game}.webp`, podium(game), SLIDE_ART_LAYOUT.podium),
  ]),
];
