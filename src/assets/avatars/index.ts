import type { ImageSourcePropType } from 'react-native';

// Written by scripts/art/make.ts: the bundler finds a file only by its literal name.

type Look =
  'beanie' | 'redhead' | 'blue' | 'party' | 'man' | 'manV2' | 'glasses' | 'glassesV2' | 'brunette' | 'sunglasses';

/** Faces for seats and examples, by look. */
export const seatAvatars: Record<Look, ImageSourcePropType> = {
  beanie: require('./m2.webp'),
  redhead: require('./f1.webp'),
  blue: require('./f2.webp'),
  party: require('./f4.webp'),
  man: require('./m0.webp'),
  manV2: require('./m1.webp'),
  glasses: require('./f3.webp'),
  glassesV2: require('./m5.webp'),
  brunette: require('./f0.webp'),
  sunglasses: require('./m3.webp'),
};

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
