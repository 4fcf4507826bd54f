import { useId } from 'react';
import { type StyleProp, StyleSheet, Text, type TextProps, type ViewStyle } from 'react-native';
import Svg, { Defs, RadialGradient, Rect, Stop } from 'react-native-svg';

/** Where on the way out, the colour there, and its opacity when the colour's own doesn't hold. */
export type LightStop = readonly [offset: number, color: string, opacity?: number];

/** A phone forgets the opacity inside a gradient's colour, so it is handed over beside it. */
export function stopColor(color: string, opacity?: number) {
  const [, inside, alpha] = /^rgba\((.+),([^,]+)\)$/.exec(color) ?? [];
  return { stopColor: inside ? `rgb(${inside})` : color, stopOpacity: opacity ?? Number(alpha ?? 1) };
}

interface RadialProps {
  stops: readonly LightStop[];
  /** Centre and radii as parts of the box. */
  cx?: number;
  cy?: number;
  rx?: number;
  ry?: number;
  style?: StyleProp<ViewStyle>;
}

const percent = (part: number) => `${100 * part}%`;

/** Light or shade around a point, over the whole box. */
export function Radial({ stops, cx = 0.5, cy = 0.5, rx = 0.5, ry = 0.5, style }: RadialProps) {
  const id = useId();
  return (
    <Svg width="100%" height="100%" style={[styles.fill, style]}>
      <Defs>
        <RadialGradient id={id}>
          {stops.map(([offset, color, opacity]) => (
            <Stop key={offset} offset={offset} {...stopColor(color, opacity)} />
          ))}
        </RadialGradient>
      </Defs>
      {/* A gradient fits itself to what it fills: browsers know no radii of their own for width and height. */}
      <Rect
        x={percent(cx - rx)}
        y={percent(cy - ry)}
        width={percent(2 * rx)}
        height={percent(2 * ry)}
        fill={`url(#${id})`}
      />
    </Svg>
  );
}

/** Text that is part of a drawing, and therefore grows with the drawing alone. */
export const SceneText = ({ style, ...props }: TextProps) => (
  <Text allowFontScaling={false} {...props} style={[styles.text, style]} />
);

const styles = StyleSheet.create({
  fill: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
  text: { includeFontPadding: false },
});
