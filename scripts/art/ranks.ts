/*
 * Composes one shield per league as layered SVG shapes on a 100 by 100 canvas centred on x = 50.
 * The rank's three tones colour the metal, outlines and highlights, its tier decides which
 * ornaments surround the shield, and its name selects the emblem. SVG paints in document order, so
 * the ornaments come first and the shield covers their inner ends.
 */
import { LEAGUES, type League } from '../../src/core/contentDefaults';
import { BUILT_IN_RANKS, rankTier } from '../../src/ui/rankTones';
import { type GeneratedPicture, linearGradient, svg } from './paint';

/**
 * Goes round the centre in steps of 36 degrees, alternating between the full radius and 0.44 of
 * it. `top` is the y of the upper tip, not of the centre: `star(32, 17.8)` has its centre at y
 * 49.8, starts at 50.00 32.00 and continues to 54.60 43.46.
 */
function star(top: number, radius: number): string {
  const points = Array.from({ length: 10 }, (_, corner) => {
    const distance = corner % 2 === 0 ? radius : radius * 0.44;
    const angle = (Math.PI * corner) / 5;
    return `${(50 + distance * Math.sin(angle)).toFixed(2)} ${(top + radius - distance * Math.cos(angle)).toFixed(2)}`;
  });
  return `M${points.join(' L')} Z`;
}

const SHIELD = 'M50 13 L79 25 V52 C79 70 65 82 50 90 C35 82 21 70 21 52 V25 Z';
const FACE = 'M50 21 L72 30 V52 C72 66 61.5 76 50 83 C38.5 76 28 66 28 52 V30 Z';
/** Three feathers, the longest at the back. Their tips step down towards the shield. */
const FEATHERS = [
  'M27 79 C10 74 1 60 2 45 C2.6 35 7 28 13 23 C13 34 18 46 27 60 Z',
  'M27 79 C15 74 7.5 62 8 50 C8.4 42.5 12 38 17 34.5 C16.6 44 20 54 27 66 Z',
  'M27 79 C19 75 13 66 13.4 56.5 C13.7 51 16.4 48 20 45.5 C19.8 54 22 62 27 71 Z',
];
const BLADE = 'M30 46 L3 18 L9.5 31 L1.5 28.5 L6 42 L20 60 Z';
/**
 * Symmetric about x = 50, so it needs no mirrored copy. Its base at y 22 ends up behind the
 * shield.
 */
const CREST = 'M31 22 L28 7 L42 15 L50 2 L58 15 L72 7 L69 22 Z';
const CROWN = 'M34 40 L43 47 L50 33 L57 47 L66 40 L62 60 H38 Z';
/**
 * Centres of the beads, each 1 unit above a tip of `CROWN`. Move them together with the crown.
 */
const CROWN_POINTS = [
  [34, 39],
  [50, 32],
  [66, 39],
];
const GEM = 'M50 31 L67 42 L50 65 L33 42 Z';
/**
 * The upper triangle and the middle facet run in opposite directions, so under SVG's default fill
 * rule their overlap stays empty and shows the gem's own colour. Reversing one of them would fill
 * it.
 */
const GEM_LIGHT = 'M33 42 L50 31 L67 42 Z M50 31 L43 42 L50 65 L57 42 Z';
/** Mirrors the ornaments on the left of the shield to its right. */
const MIRRORED = 'matrix(-1 0 0 1 100 0)';

/** Draws a rank's shield. All but the lowest rank have feathers, and the highest also has blades and a crest. */
function shield(rank: League): string {
  const { light, mid, dark } = BUILT_IN_RANKS[rank];
  const tier = rankTier(rank);
  const metal = 'fill="url(#metal)"';
  const outline = `stroke="${dark}" stroke-linejoin="round"`;
  // The group flips the gradient along with the shapes, so the light on the two sides is symmetric
  // too.
  const pair = (paths: string[]) => {
    const left = paths.map((d) => `<path d="${d}" ${metal} ${outline}/>`).join('');
    return `${left}<g transform="${MIRRORED}">${left}</g>`;
  };
  const crown = `<path d="${CROWN}" ${metal}/><rect x="38" y="63" width="24" height="4" rx="1" ${metal}/>
    ${CROWN_POINTS.map(([x, y]) => `<circle cx="${x}" cy="${y}" r="2" fill="${light}"/>`).join('')}`;
  // The `Record` type makes the compiler ask for an emblem when a league is added.
  const emblems: Record<League, string> = {
    BRONZ: `<path d="${star(32, 17.8)}" ${metal}/>`,
    GUMUS: `<path d="${star(30, 21)}" ${metal}/>`,
    ALTIN: crown,
    ELMAS: `<path d="${GEM}" fill="${mid}" stroke="${light}" stroke-width="1.5" stroke-linejoin="round"/>
    <path d="${GEM_LIGHT}" fill="${light}" fill-opacity="0.7"/>`,
    EFSANE: crown,
  };
  // The gradient ids can repeat from rank to rank because each shield becomes a separate SVG
  // document. `metal` runs diagonally across the bounding box of each shape that uses it, not
  // across the whole picture.
  return `<defs>${linearGradient(
    'metal',
    [
      [0, light],
      [0.4, mid],
      [0.6, light],
      [1, dark],
    ],
    [0, 0, 1, 1],
  )}${linearGradient('face', [
    [0, '#30476C'],
    [1, '#101C35'],
  ])}</defs>
  ${tier === 4 ? pair([BLADE]) : ''}${tier >= 1 ? pair(FEATHERS) : ''}
  ${tier === 4 ? `<path d="${CREST}" ${metal} ${outline}/>` : ''}
  <path d="${SHIELD}" ${metal} ${outline} stroke-width="2"/>
  <path d="${FACE}" fill="url(#face)" stroke="${light}" stroke-linejoin="round"/>
  ${emblems[rank]}
  <path d="M29 29 L47 21" stroke="#FFFFFF" stroke-opacity="0.65" stroke-width="2" stroke-linecap="round"/>
  <circle cx="50" cy="74" r="2" fill="${light}"/>`;
}

export const drawRankPictures = (): GeneratedPicture[] =>
  LEAGUES.map((rank) => ({
    file: `ranks/${rank.toLowerCase()}.webp`,
    width: 330,
    height: 330,
    quality: 0.9,
    svg: svg(100, 100, shield(rank)),
  }));
