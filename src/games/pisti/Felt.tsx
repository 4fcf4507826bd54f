import { memo, useId } from 'react';
import { StyleSheet, View } from 'react-native';
import Svg, { Defs, Ellipse, LinearGradient, RadialGradient, Rect, Stop } from 'react-native-svg';
import type { PistiGeometry } from './geometry';

// Browsers know no radial gradient with two radii, so each lies on a shape of its own proportions.

export const PistiBackdrop = memo(function PistiBackdrop() {
  const id = useId().replace(/\W/g, '');
  return (
    <View style={styles.fill}>
      <Svg width="100%" height="100%">
        <Defs>
          <LinearGradient id={`${id}felt`} x1="0" y1="0" x2="0" y2="1">
            <Stop offset={0} stopColor="#0E6B4A" />
            <Stop offset={0.52} stopColor="#0C5D41" />
            <Stop offset={1} stopColor="#0A4D36" />
          </LinearGradient>
          <RadialGradient id={`${id}light`} cx="50%" cy="50%" r="50%">
            <Stop offset={0} stopColor="#34D399" stopOpacity={0.34} />
            <Stop offset={0.6} stopColor="#10B981" stopOpacity={0.1} />
            <Stop offset={1} stopColor="#10B981" stopOpacity={0} />
          </RadialGradient>
          <RadialGradient id={`${id}shade`} cx="50%" cy="50%" r="50%">
            <Stop offset={0.55} stopColor="#00140C" stopOpacity={0} />
            <Stop offset={1} stopColor="#00140C" stopOpacity={0.55} />
          </RadialGradient>
        </Defs>
        <Rect width="100%" height="100%" fill={`url(#${id}felt)`} />
        <Ellipse cx="50%" cy="43%" rx="70%" ry="34%" fill={`url(#${id}light)`} />
        <Rect x="-25%" y="-22%" width="150%" height="140%" fill={`url(#${id}shade)`} />
      </Svg>
    </View>
  );
});

/** The table: a dark oval with a dotted golden seam. */
export const PistiOval = memo(function PistiOval({ g }: { g: PistiGeometry }) {
  const id = useId().replace(/\W/g, '');
  const { cx, cy, rx, ry, k } = g.oval;
  const seam = { cx, cy, rx: rx + 3 * k, ry: ry + 3 * k, fill: 'none' };
  return (
    <View style={styles.fill}>
      <Svg width={g.W} height={g.H}>
        <Defs>
          <RadialGradient id={id} cx="50%" cy="50%" r="50%">
            <Stop offset={0} stopColor="#10B981" stopOpacity={0.16} />
            <Stop offset={1} stopColor="#021E14" stopOpacity={0.34} />
          </RadialGradient>
        </Defs>
        <Ellipse {...seam} stroke="#F5C542" strokeOpacity={0.1} strokeWidth={8 * k} />
        <Ellipse
          {...seam}
          stroke="#F5C542"
          strokeOpacity={0.55}
          strokeWidth={2 * k}
          strokeLinecap="round"
          strokeDasharray={[k, 9 * k]}
        />
        <Ellipse cx={cx} cy={cy} rx={rx} ry={ry} fill={`url(#${id})`} stroke="#A7F3D0" strokeOpacity={0.16} />
      </Svg>
    </View>
  );
});

const styles = StyleSheet.create({ fill: { ...StyleSheet.absoluteFill, pointerEvents: 'none' } });
