/*
 * Provides the tile pictures in two versions, one of them with larger digits, and a flat list of
 * all of them for loading ahead. Each colour has thirteen entries in rising order, so value 1 is
 * at index 0 and value 13 at index 12. Moving or inserting an entry would give every value behind
 * it the wrong face. The array type sets no length, so an index outside 0 to 12 gives undefined at
 * run time. The list is built once, as the module loads, and has 52 + 52 + 3 = 107 pictures.
 */
import type { ImageSourcePropType } from 'react-native';

// Written by scripts/art/make.ts: the bundler finds a file only by its literal name.

type TileInk = 'red' | 'black' | 'blue' | 'yellow';

/** By colour, then by value minus 1. */
export const tileFaces: Record<TileInk, ImageSourcePropType[]> = {
  red: [
    require('./red_1.webp'),
    require('./red_2.webp'),
    require('./red_3.webp'),
    require('./red_4.webp'),
    require('./red_5.webp'),
    require('./red_6.webp'),
    require('./red_7.webp'),
    require('./red_8.webp'),
    require('./red_9.webp'),
    require('./red_10.webp'),
    require('./red_11.webp'),
    require('./red_12.webp'),
    require('./red_13.webp'),
  ],
  black: [
    require('./black_1.webp'),
    require('./black_2.webp'),
    require('./black_3.webp'),
    require('./black_4.webp'),
    require('./black_5.webp'),
    require('./black_6.webp'),
    require('./black_7.webp'),
    require('./black_8.webp'),
    require('./black_9.webp'),
    require('./black_10.webp'),
    require('./black_11.webp'),
    require('./black_12.webp'),
    require('./black_13.webp'),
  ],
  blue: [
    require('./blue_1.webp'),
    require('./blue_2.webp'),
    require('./blue_3.webp'),
    require('./blue_4.webp'),
    require('./blue_5.webp'),
    require('./blue_6.webp'),
    require('./blue_7.webp'),
    require('./blue_8.webp'),
    require('./blue_9.webp'),
    require('./blue_10.webp'),
    require('./blue_11.webp'),
    require('./blue_12.webp'),
    require('./blue_13.webp'),
  ],
  yellow: [
    require('./yellow_1.webp'),
    require('./yellow_2.webp'),
    require('./yellow_3.webp'),
    require('./yellow_4.webp'),
    require('./yellow_5.webp'),
    require('./yellow_6.webp'),
    require('./yellow_7.webp'),
    require('./yellow_8.webp'),
    require('./yellow_9.webp'),
    require('./yellow_10.webp'),
    require('./yellow_11.webp'),
    require('./yellow_12.webp'),
    require('./yellow_13.webp'),
  ],
};

/** The same with larger digits, for tiles drawn small. */
export const smallTileFaces: Record<TileInk, ImageSourcePropType[]> = {
  red: [
    require('./s_red_1.webp'),
    require('./s_red_2.webp'),
    require('./s_red_3.webp'),
    require('./s_red_4.webp'),
    require('./s_red_5.webp'),
    require('./s_red_6.webp'),
    require('./s_red_7.webp'),
    require('./s_red_8.webp'),
    require('./s_red_9.webp'),
    require('./s_red_10.webp'),
    require('./s_red_11.webp'),
    require('./s_red_12.webp'),
    require('./s_red_13.webp'),
  ],
  black: [
    require('./s_black_1.webp'),
    require('./s_black_2.webp'),
    require('./s_black_3.webp'),
    require('./s_black_4.webp'),
    require('./s_black_5.webp'),
    require('./s_black_6.webp'),
    require('./s_black_7.webp'),
    require('./s_black_8.webp'),
    require('./s_black_9.webp'),
    require('./s_black_10.webp'),
    require('./s_black_11.webp'),
    require('./s_black_12.webp'),
    require('./s_black_13.webp'),
  ],
  blue: [
    require('./s_blue_1.webp'),
    require('./s_blue_2.webp'),
    require('./s_blue_3.webp'),
    require('./s_blue_4.webp'),
    require('./s_blue_5.webp'),
    require('./s_blue_6.webp'),
    require('./s_blue_7.webp'),
    require('./s_blue_8.webp'),
    require('./s_blue_9.webp'),
    require('./s_blue_10.webp'),
    require('./s_blue_11.webp'),
    require('./s_blue_12.webp'),
    require('./s_blue_13.webp'),
  ],
  yellow: [
    require('./s_yellow_1.webp'),
    require('./s_yellow_2.webp'),
    require('./s_yellow_3.webp'),
    require('./s_yellow_4.webp'),
    require('./s_yellow_5.webp'),
    require('./s_yellow_6.webp'),
    require('./s_yellow_7.webp'),
    require('./s_yellow_8.webp'),
    require('./s_yellow_9.webp'),
    require('./s_yellow_10.webp'),
    require('./s_yellow_11.webp'),
    require('./s_yellow_12.webp'),
    require('./s_yellow_13.webp'),
  ],
};

/**
 * Unlike the faces and the joker, the back has no version for small tiles, so this one picture
 * stands in `tilePictures` once.
 */
export const tileBack: ImageSourcePropType = require('./back.webp');
/**
 * Kept outside `tileFaces` because it is filed under neither a colour nor a value. No index into
 * that table leads here, so code that draws a joker has to choose this picture itself.
 */
export const tileJoker: ImageSourcePropType = require('./joker.webp');
/**
 * Has the prefix `s_`, like the files of `smallTileFaces`. The single pictures must be declared
 * above `tilePictures`, which reads them while the module loads: a `const` read before its
 * declaration throws. A further single picture must also be added to that list by hand, whereas a
 * new entry in either table gets there through `flat()`.
 */
export const smallTileJoker: ImageSourcePropType = require('./s_joker.webp');

/** All of them, to load before the first table opens. */
export const tilePictures: ImageSourcePropType[] = [
  ...Object.values(tileFaces).flat(),
  ...Object.values(smallTileFaces).flat(),
  tileBack,
  tileJoker,
  smallTileJoker,
];
