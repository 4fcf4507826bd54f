/*
 * Draws a small picture for each game in `ART`, and a second one for renk with a pot on top.
 * `cardArt` looks up the colours of a game, has `ground` paint a felt table or a voice room, and
 * puts the objects from `ART` over it. `picture` then wraps the markup with its file name and
 * size. The helpers return strings of SVG, so the order in which they are joined is the order of
 * painting.
 */
import type { GameKey } from '../../src/core/catalog';
import { type FeltLook, GAME_LOOK, type VoiceRoomLook } from '../../src/table/gameLooks';
import { type GeneratedPicture, linearGradient, svg } from './paint';
import { drawLine, drawSuit, drawText, type Suit, strokeAttributes, textWidth } from './slidePieces';

// The small pictures in the list of tables, for all games except 101 and Okey. Each picture is 171 by 116.
const WIDTH = 171;
const HEIGHT = 116;
/**
 * Scales the output but not the coordinates: 171 by 116 units become 513 by 348 pixels.
 */
const PIXELS_PER_POINT = 3;

const RED = '#DC2626';
const INK = '#121826';

const circle = (x: number, y: number, r: number, attributes: string) =>
  `<circle cx="${x}" cy="${y}" r="${r}" ${attributes}/>`;
/**
 * The content is drawn around its own origin, turned there in degrees, clockwise if positive, and
 * then moved to x, y.
 */
const at = (x: number, y: number, turn: number, content: string) =>
  `<g transform="translate(${x} ${y}) rotate(${turn})">${content}</g>`;

/**
 * `rank` and `kind` work as a pair: if either is missing, the card stays blank. `ink` isn't
 * derived from the suit, so hearts and diamonds must be given `RED`.
 */
interface Card {
  turn?: number;
  fill?: string;
  rim?: string;
  rank?: string;
  kind?: Suit;
  ink?: string;
}

function card(x: number, y: number, { turn = 0, fill = '#FFFFFF', rim = '#00000026', rank, kind, ink = INK }: Card) {
  // The face is centred on the origin, so that `turn` pivots the card around its middle.
  const face = `<rect x="-9" y="-13" width="18" height="26" rx="3" fill="${fill}" stroke="${rim}"/>`;
  return at(x, y, turn, face + (rank && kind ? rankAndSuit(rank, kind, ink) : ''));
}

/** Draws a rank and its suit side by side, centred on a card. */
function rankAndSuit(rank: string, kind: Suit, ink: string) {
  const look = { size: 10, weight: 0.24 };
  const suitSize = 7.4;
  const rankWidth = textWidth(rank, look);
  // Centres rank and suit as one group. For a rank 6 wide, the group is 13.4 wide, so it starts at
  // -6.7 and the suit at -0.7. In the x of the text below, the two small corrections cancel out,
  // which leaves the middle of the rank.
  const left = -(rankWidth + suitSize) / 2;
  return (
    drawText(rank, left + look.size * 0.72 * 0.12 + (rankWidth - look.size * 0.72 * 0.24) / 2, 0.8, {
      ...look,
      color: ink,
    }) + drawSuit(kind, left + rankWidth, 0.8 - suitSize / 2, suitSize, ink)
  );
}

/**
 * Each number in `pips` serves as both x and y, so the pips lie on one diagonal. That suits the
 * faces one, two and three: `[-3.8, 0, 3.8]` gives a three.
 */
const die = (x: number, y: number, turn: number, pips: number[]) =>
  at(
    x,
    y,
    turn,
    `<rect x="-7.5" y="-7.5" width="15" height="15" rx="3.4" fill="#FFFFFF" stroke="#00000026"/>${pips
      .map((pip) => circle(pip, pip, 1.6, 'fill="#3B2412"'))
      .join('')}`,
  );

/**
 * The ring and the 7 are placed in picture coordinates and don't turn with their cards. If you
 * move the card at 69, 59 or the one at 93, 59, move its symbol too. The ring comes before the
 * second card, which covers its right edge.
 */
const renk = () => `${card(69, 59, { turn: -18, fill: '#1F1630', rim: '#F0ABFC' })}
  ${circle(69, 59, 4.5, 'fill="none" stroke="#F0ABFC" stroke-width="1.6"')}
  ${card(81, 57, { turn: -2, fill: '#2563EB', rim: '#FFFFFF' })}${card(93, 59, { turn: 14, fill: '#EF4444', rim: '#FFFFFF' })}
  ${circle(93, 59, 6.2, 'fill="#FFFFFF"')}${drawText('7', 93, 59, { size: 11, color: '#EF4444', weight: 0.24 })}`;

/** The pot that a table of Renk Atak can play for. */
const pot = () => {
  const gold = 'stroke="#B7791F" stroke-width="0.8"';
  const coins = [
    [-4, -6],
    [4, -6],
    [0, -8.4],
  ];
  // The coins come before the bowl, whose rim at -5 hides their lower parts.
  return at(
    117,
    62,
    0,
    `${coins.map(([x, y]) => circle(x, y, 3.4, `fill="#FFE08A" ${gold}`)).join('')}
    <path d="M-9-5H9C9 3 5 7 0 7S-9 3-9-5Z" fill="#F5B53E" ${gold}/>`,
  );
};

/** Draws the objects in each game's picture, such as cards or houses. The two Okey games share card-table.webp. */
const ART: Record<Exclude<GameKey, 'okey101' | 'okey'>, () => string> = {
  renk,
  // The cross is centred on 63, 58, the middle of the second card. It matches without a rotation
  // because that card isn't turned.
  pisti: () => `${card(60, 59, { turn: -4, fill: '#0B7A57', rim: '#FFFFFF' })}
    ${card(63, 58, { fill: '#12976D', rim: '#FFFFFF' })}
    <path d="M57 50l12 16M69 50L57 66" stroke="#FFFFFF88" stroke-width="1.4"/>
    ${card(90, 59, { turn: -12, rank: '7', kind: 'club' })}${card(108, 58, { turn: 12, rank: 'J', kind: 'heart', ink: RED })}`,
  // The four cards lie around 85.5, 59 and overlap at their corners, so their order decides which
  // one is on top.
  batak: () => `${card(85.5, 44, { rank: 'A', kind: 'spade' })}
    ${card(66, 59, { turn: -90, rank: 'K', kind: 'heart', ink: RED })}
    ${card(105, 59, { turn: 90, rank: 'Q', kind: 'diamond', ink: RED })}${card(85.5, 74, { rank: 'J', kind: 'spade' })}`,
  tavla: () => `${circle(58, 46, 8, 'fill="#F8F1E4" stroke="#C9A86A" stroke-width="2"')}
    ${circle(113, 72, 8, 'fill="#1F1712" stroke="#F5C542" stroke-width="2"')}
    ${die(78, 56, -12, [-3.4, 3.4])}${die(96, 61, 14, [-3.8, 0, 3.8])}`,
  // The steps of the roof line must add up: the last one, `v15`, goes from 63 back to 78, where
  // the path began, and so `Z` closes a level base.
  gece: () => `<path d="M92 17a13 13 0 1 0 9.4 18.4A11 11 0 0 1 92 17Z" fill="#FFE9C7"/>
    ${circle(64, 24, 1.6, 'fill="#FFE9C7"')}${circle(112, 22, 1.3, 'fill="#FFE9C7"')}${circle(72, 38, 1, 'fill="#FFE9C7"')}
    <path d="M36 78V62l13-10 13 10v-6l11-9 12 9v8l12-10 13 10v-4l11-8 14 11v15Z" fill="#12081F"/>
    <path d="M46 65h5v6h-5ZM70 60h5v6h-5ZM95 64h5v6h-5ZM119 63h5v6h-5Z" fill="#FFC65C"/>`,
  // The pale tip reuses three corners of the orange pencil, so it covers the point exactly. Move
  // both paths together.
  ciz: () => `<rect x="52" y="16" width="68" height="54" rx="7" fill="#FFFFFF" ${strokeAttributes('#0D9488', 2)}/>
    ${drawLine('M70 45c0-9 6-14 14-14s14 5 14 14-6 13-14 13-14-4-14-13ZM71 38l-1-11 9 5M97 38l1-11-9 5', '#0D9488', 2.4)}
    ${circle(79, 44, 1.9, 'fill="#0D9488"')}${circle(89, 44, 1.9, 'fill="#0D9488"')}
    ${drawLine('M60 62c4-4 6 2 10-1', '#F97316', 2.2)}
    <path d="M126 44l5 5-20 20-7 2 2-7Z" fill="#F97316"/><path d="M106 64l5 5-7 2Z" fill="#FFE3C2"/>`,
  // The question mark is inside the group, so it tilts with the paper around the paper's centre,
  // 80, 44. The lens is partly transparent and lets the paper show through.
  casus: () => `<g transform="rotate(-6 80 44)">
      <rect x="58" y="16" width="44" height="56" rx="6" fill="#FFFFFF" ${strokeAttributes('#C7D2FE', 1.5)}/>
      ${drawLine('M66 25h28', '#C7D2FE', 3)}${drawText('?', 80, 50, { size: 34, color: '#4F46E5' })}</g>
    ${circle(108, 56, 10, `fill="#FFFFFFAA" ${strokeAttributes('#4F46E5', 4)}`)}${drawLine('M116 64l9 9', '#4F46E5', 5.5)}`,
};

/**
 * Fills 10 rows of 15 dots, 10 units apart: index 17 is column 2 of row 1, at 34, 24. The dots
 * have no fill of their own and take the colour of the group that `cardArt` puts around them.
 */
const DOTS = Array.from({ length: 150 }, (_, index) =>
  circle(14 + 10 * (index % 15), 14 + 10 * Math.floor(index / 15), 0.9, ''),
).join('');

interface Ground {
  x: number;
  y: number;
  width: number;
  height: number;
  rx: number;
}

/** Draws the background with its gradient, glow and edge. Tables also have a shade along the top and a shadow below. */
function ground(look: FeltLook | VoiceRoomLook, frame: Ground, slant: number, content: string) {
  const { x, y, width, height, rx } = frame;
  // These are fractions of the rectangle, not units of the picture. A look without `glowAt` gets a
  // glow in the middle.
  const glow = ('glowAt' in look && look.glowAt) || { x: 0.5, y: 0.5, rx: 0.7, ry: 0.6 };
  // A transparent line marks a look without a seam, which gets no shade or shadow and a thinner
  // edge.
  const isTable = look.line !== 'transparent';
  const shape = (paint: string) => `<rect x="${x}" y="${y}" width="${width}" height="${height}" rx="${rx}" ${paint}/>`;
  // The shadow goes first, so that only its lower half shows below the table. The edge goes last,
  // to stay clear of the content. The gradient ids are fixed, so an SVG can hold one ground.
  return `<defs>
    ${linearGradient(
      'base',
      [
        [0, look.base[0]],
        [1, look.base[1]],
      ],
      [0, 0, slant, 1],
    )}
    <radialGradient id="glow" cx="0" cy="0" r="1" gradientTransform="translate(${glow.x} ${glow.y}) scale(${glow.rx} ${glow.ry})">
      <stop stop-color="${look.glow}" stop-opacity="${look.glowOpacity}"/><stop offset="0.7" stop-color="${look.glow}" stop-opacity="0"/></radialGradient>
    ${linearGradient('shade', [
      [0, '#000000', 0.35],
      [0.3, '#000000', 0],
    ])}</defs>
    ${isTable ? `<ellipse cx="${x + width / 2}" cy="${y + height}" rx="${width / 2.4}" ry="5" fill="#0B1224" opacity="0.16"/>` : ''}
    ${shape('fill="url(#base)"')}${shape('fill="url(#glow)"')}${isTable ? shape('fill="url(#shade)"') : ''}
    ${content}${shape(`fill="none" stroke="${look.edge}" stroke-width="${isTable ? 2 : 1.2}"`)}`;
}

function cardArt(game: keyof typeof ART): string {
  const { felt, voice } = GAME_LOOK[game];
  // Felt wins if a game has both looks.
  if (felt) {
    // The seam runs 6 units inside the frame passed below, on all four sides. Its numbers are
    // written out, so change them along with the frame.
    const seam = `<rect x="29" y="23" width="113" height="70" rx="21" fill="none" stroke="${felt.line}" stroke-dasharray="3 2.5"/>`;
    return ground(felt, { x: 23, y: 17, width: 125, height: 82, rx: 26 }, 0.35, seam) + ART[game]();
  }
  // Stops the whole run instead of producing a picture without a background.
  if (!voice) throw new Error(`${game} has neither a table nor a room`);
  const dots = game === 'ciz' ? `<g fill="#0D9488" opacity="0.14">${DOTS}</g>` : '';
  // A slant of 0 makes the gradient run straight down. With 0.35 it leans to the right.
  const slant = game === 'gece' ? 0 : 0.35;
  return ground(voice, { x: 4, y: 4, width: 163, height: 108, rx: 18 }, slant, dots) + ART[game]();
}

const picture = (name: string, body: string): GeneratedPicture => ({
  file: `table/card-${name}.webp`,
  width: WIDTH * PIXELS_PER_POINT,
  height: HEIGHT * PIXELS_PER_POINT,
  quality: 0.9,
  svg: svg(WIDTH, HEIGHT, body),
});

/**
 * The keys of `ART` become file names, so renaming a game renames its picture. `renk` is drawn
 * twice, and in `renk-canak` the pot is painted over the cards' background last.
 */
export const drawTableListPictures = (): GeneratedPicture[] => [
  ...(Object.keys(ART) as (keyof typeof ART)[]).map((game) => picture(game, cardArt(game))),
  picture('renk-canak', cardArt('renk') + pot()),
];
