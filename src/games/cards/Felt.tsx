import { memo, useId } from 'react';
import { StyleSheet, View } from 'react-native';
import Svg, { Defs, Ellipse, LinearGradient, RadialGradient, Rect, Stop } from 'react-native-svg';

/** Colours of a card table, and the positions and radii of its light and its shade in percent of the screen. */
export interface FeltLook {
  /** Colours from top to bottom. */
  cloth: readonly [string, string, string];
  light: { near: string; far: string; opacity: number; cy: number; rx: number; ry: number };
  shade: { color: string; cy: number; rx: number; ry: number };
  /** Colours of the table's middle and its rim. */
  oval: readonly [string, string];
  outline: { color: string; opacity: number };
  seam: string;
}

// Browsers don't support radial gradients with two radii. So each radial gradient here is a circle, which the SVG
// stretches to the size of the shape that it fills.

export const FeltBackdrop = memo(function FeltBackdrop({ look }: { look: FeltLook }) {
  const id = useId().replace(/\W/g, '');
  const { cloth, light, shade } = look;
  return (
    <View style={styles.fill}>
      <Svg width="100%" height="100%">
        <Defs>
          <LinearGradient id={`${id}felt`} x1="0" y1="0" x2="0" y2="1">
            <Stop offset={0} stopColor={cloth[0]} />
            <Stop offset={0.5} stopColor={cloth[1]} />
            <Stop offset={1} stopColor={cloth[2]} />
          </LinearGradient>
          <RadialGradient id={`${id}light`} cx="50%" cy="50%" r="50%">
            <Stop offset={0} stopColor={light.near} stopOpacity={light.opacity} />
            <Stop offset={0.6} stopColor={light.far} stopOpacity={0.1} />
            <Stop offset={1} stopColor={light.far} stopOpacity={0} />
          </RadialGradient>
          <RadialGradient id={`${id}shade`} cx="50%" cy="50%" r="50%">
            <Stop offset={0.55} stopColor={shade.color} stopOpacity={0} />
            <Stop offset={1} stopColor={shade.color} stopOpacity={0.55} />
          </RadialGradient>
        </Defs>
        <Rect width="100%" height="100%" fill={`url(#${id}felt)`} />
        <Ellipse cx="50%" cy={`${light.cy}%`} rx={`${light.rx}%`} ry={`${light.ry}%`} fill={`url(#${id}light)`} />
        <Rect
          x={`${50 - shade.rx}%`}
          y={`${shade.cy - shade.ry}%`}
          width={`${2 * shade.rx}%`}
          height={`${2 * shade.ry}%`}
          fill={`url(#${id}shade)`}
        />
      </Svg>
    </View>
  );
});

interface FeltOvalProps {
  look: FeltLook;
  W: number;
  H: number;
  cx: number;
  cy: number;
  rx: number;
  ry: number;
  /** Points per unit of the design. */
  k: number;
  /** Distance between the rim and the seam around it, in units of the design. */
  seamGap?: number;
}

/** The table itself: an oval with a dotted seam. */
export const FeltOval = memo(function FeltOval({ look, W, H, cx, cy, rx, ry, k, seamGap = 0 }: FeltOvalProps) {
  const id = useId().replace(/\W/g, '');
  const { oval, outline } = look;
  const seam = { cx, cy, rx: rx + seamGap * k, ry: ry + seamGap * k, fill: 'none', stroke: look.seam };
  return (
    <View style={styles.fill}>
      <Svg width={W} height={H}>
        <Defs>
          <RadialGradient id={id} cx="50%" cy="50%" r="50%">
            <Stop offset={0} stopColor={oval[0]} stopOpacity={0.16} />
            <Stop offset={1} stopColor={oval[1]} stopOpacity={0.34} />
          </RadialGradient>
        </Defs>
        <Ellipse {...seam} strokeOpacity={0.1} strokeWidth={8 * k} />
        <Ellipse
          {...seam}
          strokeOpacity={0.55}
          strokeWidth={2 * k}
          strokeLinecap="round"
          strokeDasharray={[k, 9 * k]}
        />
        <Ellipse
          cx={cx}
          cy={cy}
          rx={rx}
          ry={ry}
          fill={`url(#${id})`}
          stroke={outline.color}
          strokeOpacity={outline.opacity}
        />
      </Svg>
    </View>
  );
});

const styles = StyleSheet.create({ fill: { ...StyleSheet.absoluteFill, pointerEvents: 'none' } });
