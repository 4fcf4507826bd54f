/*
 * Draws a bright scene backdrop in layers: a vertical gradient, patterned paper, light from above
 * and in the middle, a passing sheen and a thin rim on top. `PatternedPaper` can also be used by
 * itself at any size.
 */
import { useId } from 'react';
import { StyleSheet, View } from 'react-native';
import Svg, { Circle, Defs, Path, Pattern, Rect } from 'react-native-svg';
import { keyframesFromRows } from '../frame/keyframes';
import { A } from '../frame/Layer';
import { at, bg, fill } from './sceneStyles';

/**
 * The band crosses within 60% of 7000 ms, then waits 2800 ms out of view: its left edge ends at
 * -140 + 560 = 420, past the width of 358.
 */
const kfSheen = keyframesFromRows({ '0%': [1], '60%, 100%': [1, 560] });

interface PatternedPaperProps {
  width: number;
  height: number;
  /** Spacing between dots or lines. */
  step: number;
  color: string;
  opacity: number;
  /**
   * Each tile draws only its top and left edge, for example M20 0H0V20 for a step of 20; the
   * neighbouring tiles close the squares.
   */
  lines?: boolean;
}

/** Dotted or squared paper. */
export function PatternedPaper({ width, height, step, color, opacity, lines = false }: PatternedPaperProps) {
  // Each paper needs its own pattern id, and `url(#...)` needs one without the punctuation that
  // `useId` can add.
  const id = useId().replace(/\W/g, '');
  return (
    <View style={at(0, 0, width, height)}>
      <Svg width={width} height={height}>
        <Defs>
          <Pattern id={id} width={step} height={step} patternUnits="userSpaceOnUse">
            {lines ? (
              <Path d={`M${step} 0H0V${step}`} fill="none" stroke={color} strokeOpacity={opacity} />
            ) : (
              <Circle cx={step / 2} cy={step / 2} r={1} fill={color} fillOpacity={opacity} />
            )}
          </Pattern>
        </Defs>
        <Rect width={width} height={height} fill={`url(#${id})`} />
      </Svg>
    </View>
  );
}

/**
 * `glow` must end with its opacity. The light's outer colour is made by replacing that last number
 * with 0, so "255, 255, 255, 0.9" fades to "255, 255, 255, 0" without a change of hue.
 */
interface BrightSceneBackgroundProps {
  /** Top and bottom colour. */
  background: readonly [string, string];
  /** The game's colour as red, green and blue, for the paper's pattern and the rim. */
  rgb: string;
  /** Colour of the light from above: red, green, blue and opacity. */
  glow: string;
  step: number;
  /**
   * Halves the pattern's opacity from 0.16 to 0.08, as lines cover more of the paper than dots.
   */
  lines?: boolean;
}

/** The bright background of the Çiz Bil and Casus scenes. */
export const BrightSceneBackground = ({ background, rgb, glow, step, lines = false }: BrightSceneBackgroundProps) => (
  <View style={[fill, bg(`linear-gradient(180deg, ${background[0]} 0%, ${background[1]} 100%)`)]}>
    <PatternedPaper
      width={358}
      height={330}
      step={step}
      color={`rgb(${rgb})`}
      opacity={lines ? 0.08 : 0.16}
      lines={lines}
    />
    <View
      style={[
        fill,
        bg(
          `radial-gradient(70% 55% at 50% -5%, rgba(${glow}) 0%, rgba(${glow.replace(/[\d.]+$/, '0')}) 100%), radial-gradient(55% 45% at 50% 58%, rgba(255, 255, 255, 0.75) 0%, rgba(255, 255, 255, 0) 100%)`,
        ),
      ]}
    />
    <A kf={kfSheen} dur={7000} still={false} style={at(-140, -60, 90, 460)}>
      <View style={[fill, styles.sheen]} />
    </A>
    <View style={[fill, styles.rim, { borderColor: `rgba(${rgb}, 0.16)` }]} />
  </View>
);

const styles = StyleSheet.create({
  sheen: {
    transform: [{ rotate: '20deg' }],
    ...bg(
      'linear-gradient(90deg, rgba(255, 255, 255, 0) 0%, rgba(255, 255, 255, 0.5) 50%, rgba(255, 255, 255, 0) 100%)',
    ),
  },
  rim: { borderWidth: 1, borderRadius: 28 },
});
