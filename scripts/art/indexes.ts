/*
 * Builds the source text of four TypeScript modules, each mapping names to `require` calls for
 * pictures, and writes them over the index files under src/assets. Keys and file names come from
 * lists such as `GIFT_IDS`, so a new entry there reaches the app's imports without editing a
 * module by hand. Nothing here checks that a picture exists, so the lists must agree with the
 * files that the drawings produce.
 */
import { writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { GAME_KEYS } from '../../src/core/catalog';
import { SEAT_FACES } from './faces';
import { GIFT_IDS } from './gifts';
import { STAGE_LIGHTS } from './stageLights';
import { TILE_COLORS } from './tiles';

const FOLDER = join(__dirname, '../../src/assets');
const HEAD =
  "import type { ImageSourcePropType } from 'react-native';\n\n// Written by scripts/art/make.ts: the bundler finds a file only by its literal name.\n\n";

/** Writes the modules through which the app imports groups of pictures. */
export function writeIndexes() {
  // `writeFileSync` replaces an old index but doesn't create folders, so these four must already
  // exist.
  writeFileSync(join(FOLDER, 'tiles/index.ts'), tileIndex());
  writeFileSync(join(FOLDER, 'avatars/index.ts'), avatarIndex());
  writeFileSync(join(FOLDER, 'gifts/index.ts'), giftIndex());
  writeFileSync(join(FOLDER, 'stage/index.ts'), stageIndex());
}

function tileIndex(): string {
  // Returns a declaration without `export const`, which the template below puts in front. Files
  // count from 1 and the array from 0: index 0 holds the picture ending in `_1`, and index 12 the
  // one ending in `_13`.
  const list = (name: string, prefix: string) =>
    `${name}: Record<TileInk, ImageSourcePropType[]> = {\n${TILE_COLORS.map(
      (color) =>
        `  ${color}: [\n${Array.from({ length: 13 }, (_, i) => `    require('./${prefix}${color}_${i + 1}.webp'),\n`).join('')}  ],\n`,
    ).join('')}};\n`;
  // `tilePictures` spreads the other constants while the module loads, so it has to stay below
  // them.
  return `${HEAD}type TileInk = ${TILE_COLORS.map((color) => `'${color}'`).join(' | ')};

/** By colour, then by value minus 1. */
export const ${list('tileFaces', '')}
/** The same with larger digits, for tiles drawn small. */
export const ${list('smallTileFaces', 's_')}
export const tileBack: ImageSourcePropType = require('./back.webp');
export const tileJoker: ImageSourcePropType = require('./joker.webp');
export const smallTileJoker: ImageSourcePropType = require('./s_joker.webp');

/** All of them, to load before the first table opens. */
export const tilePictures: ImageSourcePropType[] = [
  ...Object.values(tileFaces).flat(),
  ...Object.values(smallTileFaces).flat(),
  tileBack,
  tileJoker,
  smallTileJoker,
];
`;
}

function avatarIndex(): string {
  // A look and its file can have different names. The look is written as an unquoted key, so it
  // must be a valid identifier.
  const faces = Object.entries(SEAT_FACES).map(([look, file]) => `  ${look}: require('./${file}.webp'),\n`);
  // The looks in `LOCAL_AVATARS` are written out by name, unlike the rest. Renaming or removing
  // one of them in `SEAT_FACES` means changing this list too.
  return `${HEAD}type Look =
  ${Object.keys(SEAT_FACES)
    .map((look) => `'${look}'`)
    .join(' | ')};

/** Faces for seats and examples, by look. */
export const seatAvatars: Record<Look, ImageSourcePropType> = {
${faces.join('')}};

/** A table without photos picks from these by place, so their order stays. */
export const LOCAL_AVATARS: ImageSourcePropType[] = [
  seatAvatars.beanie,
  seatAvatars.redhead,
  seatAvatars.blue,
  seatAvatars.party,
  seatAvatars.manV2,
  seatAvatars.glassesV2,
  seatAvatars.brunette,
  seatAvatars.sunglasses,
];
`;
}

function giftIndex(): string {
  const pictures = GIFT_IDS.map((id) => `  ${id}: require('./${id}.webp'),\n`);
  // The keys are typed as plain strings, so the compiler accepts an unknown id, and the lookup
  // then gives undefined.
  return `${HEAD}/** By gift id. */
export const giftPictures: Record<string, ImageSourcePropType> = {
${pictures.join('')}};
`;
}

function stageIndex(): string {
  const list = (name: string, prefix: string) =>
    `export const ${name}: Record<Game, ImageSourcePropType> = {\n${GAME_KEYS.map(
      (game) => `  ${game}: require('./${prefix}${game}.webp'),\n`,
    ).join('')}};\n`;
  // `lights` has a cast on each value instead of a `Record` type, so its type keeps the exact
  // names of the lights without a separate union.
  return `${HEAD}type Game = ${GAME_KEYS.map((game) => `'${game}'`).join(' | ')};

${list('slideArt', '')}
${list('podiums', 'podium_')}
/** Drawn in white: \`Tinted\` gives them their colour. */
export const lights = {
${STAGE_LIGHTS.map((light) => `  ${light}: require('./light_${light}.webp') as ImageSourcePropType,\n`).join('')}};
`;
}
