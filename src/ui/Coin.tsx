/*
 * Draws the coin and the shop's drawings from two bundled images. `AnimatedCoin` puts two animated
 * views around one image, because rising and swelling both animate `transform` and would replace
 * each other on a single view. All coins share the two animations built at module level. `ShopArt`
 * doesn't move: it shifts the whole sheet behind a small view that clips it.
 */
import { Image, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import Animated from 'react-native-reanimated';
import { backAndForthAnimation } from './bakedAnimation';
import { useScreenActive } from './reducedMotion';
import { SKIP_OFFSCREEN } from './skipOffscreen';

export const COIN_IMAGE = require('../assets/brand/coin.webp');

const SPIN_MS = 2800;

interface AnimatedCoinProps {
  size?: number;
  /** The coin doesn't really turn: it grows and shrinks slightly. */
  spin?: boolean;
  float?: boolean;
  glow?: boolean;
  spinDuration?: number;
  style?: StyleProp<ViewStyle>;
}

/** A coin that is animated only while its screen is focused. */
export function AnimatedCoin({
  size = 40,
  spin = false,
  float = false,
  glow = false,
  spinDuration = SPIN_MS,
  style,
}: AnimatedCoinProps) {
  // With `glow` alone, no activity is requested and the halo is drawn without any animation.
  const active = useScreenActive(spin || float);
  // The halo sticks out evenly without changing the coin's layout size. For a size of 40, it is
  // 55.2 wide and starts at (40 - 55.2) / 2 = -7.6.
  const haloSize = 1.38 * size;
  const haloPosition = {
    width: haloSize,
    height: haloSize,
    borderRadius: haloSize / 2,
    left: (size - haloSize) / 2,
    top: (size - haloSize) / 2,
  };
  return (
    <View style={[SKIP_OFFSCREEN, { width: size, height: size }, style]}>
      {glow ? <View style={[styles.glow, haloPosition]} /> : null}
      <Animated.View style={float && active && RISE}>
        <Animated.View style={spin && active && [SWELL, { animationDuration: spinDuration / 2 }]}>
          <Image source={COIN_IMAGE} resizeMode="contain" style={{ width: size, height: size }} />
        </Animated.View>
      </Animated.View>
    </View>
  );
}

const RISE = backAndForthAnimation({ transform: [{ translateY: 0 }] }, { transform: [{ translateY: -5 }] }, 1600);
/**
 * The component overrides this duration with half of `spinDuration`, for example 1300 for 2600.
 */
const SWELL = backAndForthAnimation({ transform: [{ scale: 1 }] }, { transform: [{ scale: 1.05 }] }, SPIN_MS / 2);

const SHOP_ART = require('../assets/brand/chip-products.webp');
/**
 * Column and row of each drawing. `ShopArt` relies on a grid of 3 columns and 2 rows.
 */
const SHOP_ART_CELLS = {
  stack: [0, 0],
  stackLarge: [1, 0],
  bag: [2, 0],
  safe: [0, 1],
  chest: [1, 1],
  vault: [2, 1],
} as const;

export type ShopArtKind = keyof typeof SHOP_ART_CELLS;

/** One of the six drawings in the shop's sprite sheet. */
export function ShopArt({ kind, size = 120 }: { kind: ShopArtKind; size?: number }) {
  const [column, row] = SHOP_ART_CELLS[kind];
  // At a size of 120, the sheet is 360 × 240, and `vault` moves it to left -240 and top -120.
  const position = { width: 3 * size, height: 2 * size, left: -column * size, top: -row * size };
  return (
    <View style={[styles.cell, { width: size, height: size }]}>
      <Image source={SHOP_ART} style={[styles.atlas, position]} />
    </View>
  );
}

const styles = StyleSheet.create({
  glow: {
    position: 'absolute',
    backgroundColor: 'rgba(245, 197, 66, 0.24)',
    borderWidth: 1,
    borderColor: 'rgba(245, 185, 62, 0.42)',
  },
  cell: { overflow: 'hidden', borderWidth: 0, pointerEvents: 'none' },
  atlas: { position: 'absolute' },
});
