import type { ReactNode } from 'react';
import { type ColorValue, type StyleProp, StyleSheet, View, type ViewProps, type ViewStyle } from 'react-native';
import { GradientFill } from './GradientFill';
import { MotionEnter } from './motion';

interface AppGradientProps {
  colors: readonly ColorValue[];
  locations?: readonly number[];
  /** Where the gradient starts and ends, as fractions of the surface's size. By default it runs from top to bottom. */
  start?: { x: number; y: number };
  end?: { x: number; y: number };
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
  pointerEvents?: ViewProps['pointerEvents'];
  /** If false, children can extend beyond the surface. */
  clip?: boolean;
  /**
   * The index of the surface in a list. If set, the surface plays an entrance and shrinks slightly under the finger.
   */
  enterIndex?: number;
}

const TOP = { x: 0, y: 0 };
const BOTTOM = { x: 0, y: 1 };

/** A surface filled with a gradient. */
export function AppGradient({
  colors,
  locations,
  start = TOP,
  end = BOTTOM,
  style,
  children,
  pointerEvents,
  clip = true,
  enterIndex,
}: AppGradientProps) {
  const content = (
    <>
      <GradientFill
        colors={colors as [ColorValue, ColorValue, ...ColorValue[]]}
        locations={locations as [number, number, ...number[]] | undefined}
        start={start}
        end={end}
        style={styles.fill}
      />
      {children}
    </>
  );
  const container = { pointerEvents, style: [clip && styles.clip, style] };
  if (enterIndex === undefined) return <View {...container}>{content}</View>;
  return (
    <MotionEnter index={enterIndex} pressFeedback {...container}>
      {content}
    </MotionEnter>
  );
}

const styles = StyleSheet.create({
  clip: { overflow: 'hidden' },
  // Below all children. Without the negative `zIndex`, browsers would paint the gradient above children that aren't
  // positioned, such as an SVG.
  fill: { ...StyleSheet.absoluteFill, zIndex: -1, pointerEvents: 'none' },
});
