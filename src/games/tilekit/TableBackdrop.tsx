/*
 * Draws the two still backgrounds of a tile table: the felt behind everything and the wood of the
 * rack. Each is a stack of layers in paint order, with a base first and translucent gradients for
 * light and shadow over it. Both let touches through and are memoized, so they are drawn again
 * only when their props change or they remount. The rack takes its measures from the rack layout,
 * which ties the ledges to the rows of slots.
 */
import { memo, useId } from 'react';
import { Image, StyleSheet, View } from 'react-native';
import Svg, { Defs, Ellipse, LinearGradient, RadialGradient, Rect, Stop } from 'react-native-svg';
import { T } from '../../ui/tableTokens';
import { ledgeOf, RACK_PAD, type RackLayout } from './rackGeometry';

const WOOD = require('../../assets/table/rack_wood.webp');

interface TableBackdropProps {
  width: number;
  height: number;
  /**
   * Chooses only the place and shape of the light. It isn't derived from `width` and `height`, so
   * it has to agree with them.
   */
  landscape: boolean;
}

/** The felt of both Okey tables, lit from above and dark towards its edges. */
export const TableBackdrop = memo(function TableBackdrop({ width, height, landscape }: TableBackdropProps) {
  // The id keeps the gradients of several drawings apart, because on the web SVG ids are shared by
  // the whole page. React's ids can contain characters such as colons, which could break a
  // `url(#…)` reference, so they are removed.
  const id = useId().replace(/\W/g, '');
  // These are shares of the width and height. An upright table of 400 by 800 gets an ellipse
  // centred at y = 272 with radii of 280 and 304, so it reaches past both sides.
  const light = landscape ? { cy: 0.38, rx: 0.48, ry: 0.62 } : { cy: 0.34, rx: 0.7, ry: 0.38 };
  return (
    <View style={styles.fill}>
      <Svg width={width} height={height}>
        <Defs>
          <LinearGradient id={`${id}felt`} x1="0" y1="0" x2="0" y2="1">
            <Stop offset={0} stopColor={T.feltTop} />
            <Stop offset={0.55} stopColor={T.feltMid} />
            <Stop offset={1} stopColor={T.feltBottom} />
          </LinearGradient>
          <RadialGradient id={`${id}light`} cx="50%" cy="50%" r="50%">
            <Stop offset={0} stopColor="#BFD6FF" stopOpacity={0.22} />
            <Stop offset={0.6} stopColor="#BFD6FF" stopOpacity={0.06} />
            <Stop offset={1} stopColor="#BFD6FF" stopOpacity={0} />
          </RadialGradient>
          <RadialGradient id={`${id}shade`} cx="50%" cy="50%" r="72%">
            <Stop offset={0.55} stopColor="#000000" stopOpacity={0} />
            <Stop offset={1} stopColor="#000000" stopOpacity={0.5} />
          </RadialGradient>
        </Defs>
        <Rect width={width} height={height} fill={`url(#${id}felt)`} />
        <Ellipse
          cx={width / 2}
          cy={light.cy * height}
          rx={light.rx * width}
          ry={light.ry * height}
          fill={`url(#${id}light)`}
        />
        <Rect width={width} height={height} fill={`url(#${id}shade)`} />
      </Svg>
    </View>
  );
});

/** The rack's wood, with a ledge under each row of tiles. */
export const RackBackdrop = memo(function RackBackdrop({ layout, rows }: { layout: RackLayout; rows: number }) {
  // Both backdrops name a gradient `shade`, so this prefix is what tells them apart when they are
  // on screen together.
  const id = useId().replace(/\W/g, '');
  // The widths and heights derived from these are clamped to 0 where margins are subtracted,
  // because SVG doesn't allow a negative size.
  const { width, height, slotH, tileH } = layout;
  const ledge = ledgeOf(tileH);
  // The shade changes from cream to black between 0.4 and 0.41, where both are fully transparent,
  // so no muddy blend of the two shows. The two strips at the end mirror each other: the right one
  // starts at `width - 8` and is 5 wide, so it ends 3 from the edge, as far as the left one starts
  // from its own.
  return (
    <View style={styles.fill}>
      <Image source={WOOD} resizeMode="cover" fadeDuration={0} style={styles.wood} />
      <Svg width={width} height={height} style={styles.drawing}>
        <Defs>
          <LinearGradient id={`${id}shade`} x1="0" y1="0" x2="0" y2="1">
            <Stop offset={0} stopColor="#FFE2B8" stopOpacity={0.2} />
            <Stop offset={0.4} stopColor="#FFE2B8" stopOpacity={0} />
            <Stop offset={0.41} stopColor="#000000" stopOpacity={0} />
            <Stop offset={1} stopColor="#000000" stopOpacity={0.3} />
          </LinearGradient>
          <LinearGradient id={`${id}band`} x1="0" y1="0" x2="0" y2="1">
            <Stop offset={0} stopColor="#000000" stopOpacity={0} />
            <Stop offset={1} stopColor="#000000" stopOpacity={0.16} />
          </LinearGradient>
          <LinearGradient id={`${id}ledge`} x1="0" y1="0" x2="0" y2="1">
            <Stop offset={0} stopColor="#E2AE74" />
            <Stop offset={0.35} stopColor="#B97B43" />
            <Stop offset={1} stopColor="#74431E" />
          </LinearGradient>
        </Defs>
        <Rect width={width} height={height} fill={`url(#${id}shade)`} />
        <Rect x={10} y={1} width={Math.max(0, width - 20)} height={1} fill="#FFEBCB" fillOpacity={0.45} />
        {Array.from({ length: rows }, (_, row) => {
          // `foot` is the lower edge of this row's slots. With slots 60 high, the first row ends
          // 60 below the top padding and the second 120. From there upwards come the ledge and
          // then the shadow band, 27 high; the dark line lies just below.
          const foot = RACK_PAD.top + (row + 1) * slotH;
          const band = 0.45 * slotH;
          return [
            <Rect key={`band${row}`} y={foot - ledge - band} width={width} height={band} fill={`url(#${id}band)`} />,
            <Rect
              key={`ledge${row}`}
              x={5}
              y={foot - ledge}
              width={Math.max(0, width - 10)}
              height={ledge}
              rx={3}
              fill={`url(#${id}ledge)`}
            />,
            <Rect
              key={`line${row}`}
              x={6}
              y={foot}
              width={Math.max(0, width - 12)}
              height={2}
              fill="#1E0F04"
              fillOpacity={0.55}
            />,
          ];
        })}
        {[3, width - 8].map((x) => (
          <Rect
            key={x}
            x={x}
            y={4}
            width={5}
            height={Math.max(0, height - 8)}
            rx={3}
            fill="#2C1707"
            fillOpacity={0.6}
          />
        ))}
      </Svg>
    </View>
  );
});

/**
 * `drawing` is positioned absolutely so that it covers the wood instead of being laid out beside
 * it.
 */
const styles = StyleSheet.create({
  fill: { ...StyleSheet.absoluteFill, overflow: 'hidden', pointerEvents: 'none' },
  wood: { ...StyleSheet.absoluteFill, width: '100%', height: '100%' },
  drawing: { position: 'absolute', left: 0, top: 0 },
});
