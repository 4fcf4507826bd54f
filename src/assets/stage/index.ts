/*
 * Maps each game to its slide and podium pictures, and holds the light pictures, which belong to
 * no game. Both game tables are typed with the same union, so a game added to `Game` fails to
 * compile until each table has a picture for it. The lights are keyed by their own names, and
 * their casts are needed because `require` returns an untyped value.
 */
import type { ImageSourcePropType } from 'react-native';

// Written by scripts/art/make.ts: the bundler finds a file only by its literal name.

type Game = 'okey101' | 'okey' | 'renk' | 'pisti' | 'batak' | 'tavla' | 'gece' | 'ciz' | 'casus';

/**
 * The file name is the bare game id: `batak` loads `batak.webp`.
 */
export const slideArt: Record<Game, ImageSourcePropType> = {
  okey101: require('./okey101.webp'),
  okey: require('./okey.webp'),
  renk: require('./renk.webp'),
  pisti: require('./pisti.webp'),
  batak: require('./batak.webp'),
  tavla: require('./tavla.webp'),
  gece: require('./gece.webp'),
  ciz: require('./ciz.webp'),
  casus: require('./casus.webp'),
};

/**
 * Has the same keys as `slideArt`, but the file names begin with `podium_`: `tavla` loads
 * `podium_tavla.webp` here and `tavla.webp` there.
 */
export const podiums: Record<Game, ImageSourcePropType> = {
  okey101: require('./podium_okey101.webp'),
  okey: require('./podium_okey.webp'),
  renk: require('./podium_renk.webp'),
  pisti: require('./podium_pisti.webp'),
  batak: require('./podium_batak.webp'),
  tavla: require('./podium_tavla.webp'),
  gece: require('./podium_gece.webp'),
  ciz: require('./podium_ciz.webp'),
  casus: require('./podium_casus.webp'),
};

/** Drawn in white: `Tinted` gives them their colour. */
export const lights = {
  spot: require('./light_spot.webp') as ImageSourcePropType,
  beam: require('./light_beam.webp') as ImageSourcePropType,
  torch: require('./light_torch.webp') as ImageSourcePropType,
  ground: require('./light_ground.webp') as ImageSourcePropType,
  ring: require('./light_ring.webp') as ImageSourcePropType,
  vignette: require('./light_vignette.webp') as ImageSourcePropType,
  glow: require('./light_glow.webp') as ImageSourcePropType,
  lampGlow0: require('./light_lampGlow0.webp') as ImageSourcePropType,
  lampCore0: require('./light_lampCore0.webp') as ImageSourcePropType,
  lampGlow1: require('./light_lampGlow1.webp') as ImageSourcePropType,
  lampCore1: require('./light_lampCore1.webp') as ImageSourcePropType,
  lampGlow2: require('./light_lampGlow2.webp') as ImageSourcePropType,
  lampCore2: require('./light_lampCore2.webp') as ImageSourcePropType,
};
