/*
 * Layout pieces for the social game scenes: a corner pill, a striped background and a card that
 * flips. The flip takes its timing from a pair of keyframes made by `flipKf`.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import Svg, { Path } from 'react-native-svg';
import { A } from '../frame/Layer';
import { at, fill, rowStyle } from './sceneStyles';
import { type flipKf, LOOP_MS } from './socialMotion';

interface CornerPillProps {
  gap: number;
  border: string;
  children: ReactNode;
}

/** A pill in the corner opposite the step's number. */
export const CornerPill = ({ gap, border, children }: CornerPillProps) => (
  <View style={[styles.corner, { gap, borderColor: border }]}>{children}</View>
);

interface StripesProps {
  w: number;
  h: number;
  /** Distance from one band to the next. */
  step: number;
  color: string;
}

/** Diagonal bands, as wide as the gaps between them. */
export const Stripes = ({ w, h, step, color }: StripesProps) => {
  // The bands run at 45 degrees, so a distance of `step` between them measures `step` times √2
  // along the horizontal edge.
  const across = step * Math.SQRT2;
  // Each band rises from the bottom edge to the top, moving `h` to the right, so the first starts
  // at -h. For w 100, h 40 and step 10, 140 / 14.14 rounds up to 10, plus one makes 11 bands, and
  // the last starts at 101.4, past the right edge.
  const bands = Array.from({ length: Math.ceil((w + h) / across) + 1 }, (_, i) => `M${i * across - h} ${h}l${h} ${-h}`);
  return (
    <View style={fill}>
      <Svg width={w} height={h}>
        <Path d={bands.join('')} stroke={color} strokeWidth={step / 2} />
      </Svg>
    </View>
  );
};

interface FlipCardProps {
  w: number;
  h: number;
  flip: ReturnType<typeof flipKf>;
  front: ReactNode;
  back: ReactNode;
}

/**
 * Both faces share one box and one duration, which keeps them in step: the back narrows to nothing
 * before the front starts to widen.
 */
export const FlipCard = ({ w, h, flip, front, back }: FlipCardProps) => (
  <View style={{ width: w, height: h }}>
    <A kf={flip.back} dur={LOOP_MS} ease="ease-out" still={false} style={at(0, 0, w, h)}>
      {back}
    </A>
    <A kf={flip.front} dur={LOOP_MS} ease="ease-out" style={at(0, 0, w, h)}>
      {front}
    </A>
  </View>
);

const styles = StyleSheet.create({
  corner: {
    ...rowStyle,
    position: 'absolute',
    top: 14,
    right: 14,
    height: 24,
    paddingHorizontal: 10,
    borderRadius: 12,
    borderWidth: 1,
    backgroundColor: 'rgba(255, 255, 255, 0.92)',
    boxShadow: '0 2px 8px rgba(27, 42, 74, 0.08)',
  },
});
