/*
 * Draws the animated table background of a tile game's guide: coloured felt, a swaying lamp, a
 * dashed frame and rising sparks. `makeFeltStage` turns one game's colours into finished styles
 * once and binds them to `FeltStage`, so the resulting component needs no props.
 */
import type { ComponentType } from 'react';
import { StyleSheet, View, type ViewStyle } from 'react-native';
import { keyframes, kfSway } from '../frame/keyframes';
import { A } from '../frame/Layer';
import { at, bg, circle, fill } from './sceneStyles';

/**
 * Colours of a tile game's guide. `glow` and `sway` contain only the values for red, green and blue. Each use adds its
 * own opacity.
 */
export interface TileGameGuideColors {
  glow: string;
  sway: string;
  spark: string;
  grad: readonly [string, string];
  light: string;
}

export const TONE_101: TileGameGuideColors = {
  glow: '232, 93, 76',
  sway: '255, 138, 122',
  spark: '#FF8A7A',
  grad: ['#E85D4C', '#C8322A'],
  light: '#FF8A7A',
};

export const TONE_OKEY: TileGameGuideColors = {
  glow: '59, 130, 246',
  sway: '125, 180, 255',
  spark: '#7DB4FF',
  grad: ['#3B82F6', '#1D4ED8'],
  light: '#7DB4FF',
};

/**
 * A spark starts 16 below its position, fades in by 20% and then drifts up to 130 above it while
 * it grows and fades out.
 */
const kfRise = keyframes({
  '0%': { opacity: 0, transform: [{ translateY: 16 }, { scale: 0.6 }] },
  '20%': { opacity: 1, transform: [{ translateY: -13 }, { scale: 0.7 }] },
  '100%': { opacity: 0, transform: [{ translateY: -130 }, { scale: 1.1 }] },
});

/** Position, diameter, loop duration and delay of each spark. */
const SPARKS = [
  [40, 250, 4, 5200, -800],
  [96, 300, 3, 6100, -2400],
  [300, 270, 4, 4600, -1600],
  [330, 200, 3, 5600, -3300],
  [190, 316, 2, 6600, -4100],
] as const;

interface FeltStageProps {
  felt: ViewStyle;
  lamp: ViewStyle;
  ember: ViewStyle;
}

/**
 * Later layers cover earlier ones. The coordinates fit a scene 358 wide: the lamp is centred at 29
 * + 150 = 179, and the frame ends at 350, 8 from the edge. The lamp turns about its top edge,
 * which lies above the scene.
 */
const FeltStage = ({ felt, lamp, ember }: FeltStageProps) => (
  <View style={[fill, felt]}>
    <A kf={kfSway(8)} dur={8000} style={[at(29, -80, 300, 320), lamp, styles.lamp]} />
    <View style={[at(0, 170, 358, 160), FLOOR]} />
    <View style={[at(8, 8, 342, 314), styles.frame]} />
    {SPARKS.map(([x, y, size, dur, delay]) => (
      <A
        key={x}
        kf={kfRise}
        dur={dur}
        delay={delay}
        ease="ease-in"
        still={false}
        style={[at(x, y), circle(size), ember]}
      />
    ))}
    <View style={[fill, styles.edge]} />
  </View>
);

/** Creates the felt background for all scenes of a guide, under a swinging lamp. */
export function makeFeltStage({ glow, sway, spark }: TileGameGuideColors, strength: number): ComponentType {
  const stageProps = {
    felt: bg(
      `radial-gradient(ellipse 80% 58% at 50% -8%, rgba(${glow}, ${strength}) 0%, rgba(${glow}, 0.15) 45%, rgba(${glow}, 0) 75%), linear-gradient(180deg, #1E3A5F 0%, #152A45 100%)`,
    ),
    lamp: bg(`radial-gradient(ellipse 50% 62% at 50% 0%, rgba(${sway}, 0.3) 0%, rgba(${sway}, 0) 70%)`),
    ember: { backgroundColor: spark, boxShadow: `0 0 6px ${spark}, 0 0 12px rgba(${glow}, 0.8)` },
  };
  // React passes its own props as a second argument, which `FeltStage` ignores. Each call returns
  // a new component type, so call this outside of rendering; otherwise React would remount the
  // stage every time.
  return FeltStage.bind(null, stageProps);
}

/**
 * The centre lies below the box, so only the top of the ellipse shows. The shade ends at 120% -
 * 0.7 * 70% = 71% of the height.
 */
const FLOOR = bg('radial-gradient(ellipse 90% 70% at 50% 120%, rgba(5, 12, 28, 0.55) 0%, rgba(5, 12, 28, 0) 70%)');

const styles = StyleSheet.create({
  lamp: { transformOrigin: '50% 0%' },
  frame: { borderRadius: 22, borderWidth: 1, borderStyle: 'dashed', borderColor: 'rgba(255, 255, 255, 0.09)' },
  edge: { borderRadius: 28, boxShadow: 'inset 0 1px 0 rgba(255, 255, 255, 0.12)' },
});
