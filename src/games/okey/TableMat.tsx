/*
 * Draws a faint, purely decorative mat into the frame that the layout assigns to it. One petal,
 * turned in quarter steps around the centre of the drawing, forms the flower inside a ring. Being
 * memoized, it renders again only when it receives another frame object.
 */
import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import Svg, { Circle, Path } from 'react-native-svg';
import { T } from '../../ui/tableTokens';
import type { LayoutFrame } from '../tilekit/layout';
import { abs } from '../tilekit/TableControls';

/**
 * In the 100 × 100 units of the `viewBox`, pointing up from just above the centre. It ends at y =
 * 46, so the four turned copies leave a small gap around (50, 50).
 */
const PETAL = 'M50 46C36 36 36 18 50 6C64 18 64 36 50 46Z';

/** Decorates the middle of the table in portrait. The mat shows the false okey's flower. */
export const TableMat = memo(function TableMat({ frame }: { frame: LayoutFrame }) {
  // Leaves 14 on both sides along the shorter edge: a frame of 200 × 150 gives a flower of 122.
  const size = Math.min(frame.w, frame.h) - 28;
  return (
    <View style={[abs(frame), styles.mat]}>
      <View style={styles.seam} />
      <Svg width={size} height={size} viewBox="0 0 100 100">
        <Circle cx={50} cy={50} r={48} fill="none" stroke={T.gold} strokeOpacity={0.1} strokeWidth={0.8} />
        {[0, 90, 180, 270].map((turn) => (
          <Path key={turn} d={PETAL} transform={`rotate(${turn} 50 50)`} fill="#BFD6FF" fillOpacity={0.07} />
        ))}
      </Svg>
    </View>
  );
});

/**
 * The mat ignores touches, so they reach whatever lies behind it.
 */
const styles = StyleSheet.create({
  mat: {
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 22,
    borderWidth: 1,
    borderColor: T.boardBorder,
    backgroundColor: 'rgba(8, 16, 34, 0.16)',
    pointerEvents: 'none',
  },
  seam: {
    ...StyleSheet.absoluteFill,
    margin: 6,
    borderRadius: 17,
    borderWidth: 1,
    borderStyle: 'dashed',
    borderColor: 'rgba(245, 197, 66, 0.16)',
  },
});
