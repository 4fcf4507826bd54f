/*
 * Paints the static board in one Svg, from back to front: frame, playing fields, points, bar with
 * hinges, trays and point numbers. Places are given in the board's own coordinates, and the
 * geometry helpers turn them into screen positions for either orientation. Gradients are defined
 * once at the top, under ids that belong to this instance, and the shapes refer to them by name.
 * The order of the elements matters, because each one covers what was drawn before it. The layer
 * ignores touches.
 */
import { memo, useId } from 'react';
import { StyleSheet, View } from 'react-native';
import Svg, { Defs, G, Line, LinearGradient, Path, RadialGradient, Rect, Stop } from 'react-native-svg';
import {
  BOARD_FRAME_WIDTH,
  type BoardGeom,
  box,
  DA,
  DB,
  labelXY,
  pointInfo,
  pt,
  trayBox,
  traySlab,
  trianglePath,
} from './geometry';
import { BoardNumber } from './pieces';
import { POINT_NUMBERS, rectProps } from './places';

/**
 * One faint slab for each of a tray's 15 places, so that an empty tray still shows its slots.
 */
const SLOTS = Array.from({ length: 15 }, (_, i) => i);
/**
 * The two fields span 14 to 254 and 294 to 534. The gap of 40 between them is exactly the bar,
 * which is drawn from 254 with a length of 40. Change these numbers together.
 */
const FIELD_STARTS = [14, 294];
const FIELD_LENGTH = 240;
/**
 * What remains between the frame's two long sides.
 */
const FIELD_BREADTH = DB - 2 * BOARD_FRAME_WIDTH;

/** The empty board: wood, points, bar and trays. Re-renders only when the space for it changes. */
export const EmptyBoard = memo(function EmptyBoard({ g }: { g: BoardGeom }) {
  // Keeps only letters, digits and underscores, so that the id can stand inside `url(#…)`. The
  // definitions and `fill` must build their names from the same id.
  const id = useId().replace(/\W/g, '');
  const fill = (name: string) => `url(#${id}${name})`;
  // Corner radii and most stroke widths are multiplied by the smaller value, so they stay even in
  // both directions and don't outgrow the tighter one.
  const s = Math.min(g.ua, g.ub);
  const landscape = g.o === 'h';
  /** Direction of the bar's gradient, which runs across the bar in both orientations. */
  const across = landscape ? { x1: '0', y1: '0', x2: '1', y2: '0' } : { x1: '0', y1: '0', x2: '0', y2: '1' };
  // A line across the board at the fixed position `a`. The bar's dark seam is at 274, the middle
  // of 254 to 294, and a light line at 275.2 makes it look carved.
  const line = (a: number, from: number, to: number) => {
    const [start, end] = [pt(g, a, from), pt(g, a, to)];
    return { x1: start.x, y1: start.y, x2: end.x, y2: end.y };
  };

  // The fields' outlines are drawn after the points, in a second pass over the same boxes, so that
  // they cover the edges of the triangles' bases.
  return (
    <View style={styles.base}>
      <Svg width={g.w} height={g.h}>
        <Defs>
          <LinearGradient id={`${id}frame`} x1="0" y1="0" x2="0" y2="1">
            <Stop offset={0} stopColor="#6B3F1E" />
            <Stop offset={0.5} stopColor="#4C2A12" />
            <Stop offset={1} stopColor="#361B09" />
          </LinearGradient>
          <RadialGradient id={`${id}field`} cx="50%" cy="50%" r="70%">
            <Stop offset={0} stopColor="#F0D3A2" />
            <Stop offset={0.6} stopColor="#E4BD84" />
            <Stop offset={1} stopColor="#CB9A5C" />
          </RadialGradient>
          <LinearGradient id={`${id}bar`} {...across}>
            <Stop offset={0} stopColor="#2C1507" />
            <Stop offset={0.22} stopColor="#5A3418" />
            <Stop offset={0.5} stopColor="#704522" />
            <Stop offset={0.78} stopColor="#5A3418" />
            <Stop offset={1} stopColor="#2C1507" />
          </LinearGradient>
          {[1, 2, 13, 14].map((point) => (
            <PointShade key={point} id={id + shadeOf(point)} g={g} point={point} />
          ))}
        </Defs>

        <Rect width={g.w} height={g.h} rx={16 * s} fill={fill('frame')} />
        <Grain g={g} a={0} length={DA} b={0} breadth={DB} lines={9} color="rgba(255, 214, 160, 0.07)" />
        <Rect
          x={4.5 * s}
          y={4.5 * s}
          width={g.w - 9 * s}
          height={g.h - 9 * s}
          rx={12 * s}
          fill="none"
          stroke="rgba(252, 211, 77, 0.42)"
          strokeWidth={1}
        />

        {FIELD_STARTS.map((a) => (
          <G key={a}>
            <Rect
              {...rectProps(box(g, a, BOARD_FRAME_WIDTH, FIELD_LENGTH, FIELD_BREADTH))}
              rx={3 * s}
              fill={fill('field')}
            />
            <Grain
              g={g}
              a={a}
              length={FIELD_LENGTH}
              b={BOARD_FRAME_WIDTH}
              breadth={FIELD_BREADTH}
              lines={17}
              color="rgba(122, 72, 24, 0.13)"
            />
          </G>
        ))}
        {POINT_NUMBERS.map((point) => (
          <Path
            key={point}
            d={trianglePath(g, point)}
            fill={fill(shadeOf(point))}
            stroke={pointInfo(point).amber ? '#8A4A0C' : '#0E1930'}
            strokeWidth={0.8}
            strokeLinejoin="round"
          />
        ))}
        {FIELD_STARTS.map((a) => (
          <Rect
            key={a}
            {...rectProps(box(g, a, BOARD_FRAME_WIDTH, FIELD_LENGTH, FIELD_BREADTH))}
            rx={3 * s}
            fill="none"
            stroke="#2E1606"
            strokeWidth={2 * s}
          />
        ))}

        <Rect {...rectProps(box(g, 254, 10, 40, DB - 20))} rx={2 * s} fill={fill('bar')} />
        <Line {...line(274, BOARD_FRAME_WIDTH, DB - BOARD_FRAME_WIDTH)} stroke="#1C0C03" strokeWidth={1.4 * s} />
        <Line
          {...line(275.2, BOARD_FRAME_WIDTH, DB - BOARD_FRAME_WIDTH)}
          stroke="rgba(255, 226, 180, 0.22)"
          strokeWidth={0.8 * s}
        />
        {[54, 258].map((b) => (
          <Hinge key={b} g={g} b={b} />
        ))}

        {[true, false].map((mine) => (
          <G key={String(mine)}>
            <Rect
              {...rectProps(trayBox(g, mine))}
              rx={6 * s}
              fill="#150A03"
              stroke={mine ? 'rgba(252, 211, 77, 0.7)' : '#000000'}
              strokeWidth={1.4 * s}
            />
            {SLOTS.map((slot) => (
              <Rect key={slot} {...rectProps(traySlab(g, mine, slot))} rx={2 * s} fill="rgba(255, 226, 180, 0.055)" />
            ))}
          </G>
        ))}

        {POINT_NUMBERS.map((point) => (
          <BoardNumber
            key={point}
            {...labelXY(g, point)}
            value={point}
            size={Math.max(8, 7.5 * s)}
            color="rgba(255, 243, 220, 0.55)"
            bold={false}
          />
        ))}
      </Svg>
    </View>
  );
});

/** Returns the name of a point's gradient. Points of the same half and colour share one. */
function shadeOf(point: number) {
  // There are four possible names, while gradients are defined for points 1, 2, 13 and 14 only.
  // Those four must yield all four names, or some points would refer to a gradient that doesn't
  // exist.
  const { far, amber } = pointInfo(point);
  return `${far ? 'far' : 'near'}${amber ? 'Amber' : 'Navy'}`;
}

/** The gradient of a point, from light at the base to dark at the tip. */
function PointShade({ id, g, point }: { id: string; g: BoardGeom; point: number }) {
  // Positions of base and tip along the gradient's axis. For a far point the base is at 0, and for
  // a near one at 1, so the light end stays at the base in both halves.
  const { far, amber } = pointInfo(point);
  const [base, tip] = far ? [0, 1] : [1, 0];
  const direction = g.o === 'h' ? { x1: 0, y1: base, x2: 0, y2: tip } : { x1: base, y1: 0, x2: tip, y2: 0 };
  return (
    <LinearGradient id={id} {...direction}>
      <Stop offset={0} stopColor={amber ? '#E89B35' : '#3F5A8F'} />
      <Stop offset={1} stopColor={amber ? '#B4610F' : '#17264A'} />
    </LinearGradient>
  );
}

/**
 * The area to cover: `length` runs from `a` along the board, `breadth` from `b` across it. `a`
 * also shifts the waves, so the two fields don't get the same grain.
 */
interface GrainProps {
  g: BoardGeom;
  a: number;
  length: number;
  b: number;
  breadth: number;
  lines: number;
  color: string;
}

/** Wood grain along the board. Each line is slightly different. */
function Grain({ g, a, length, b, breadth, lines, color }: GrainProps) {
  // The waves come from sines and not from random numbers, so each render gives the same grain.
  // All lines are joined into one path, which keeps the number of Svg elements low.
  const path = Array.from({ length: lines }, (_, i) => {
    const at = b + ((i + 0.5) * breadth) / lines + 3 * Math.sin(i * 2.4 + a);
    // Between -3 and 7. The two control points move by it in opposite directions, which gives a
    // slight S shape, and they are clamped to the area so that the curve doesn't swing out of it.
    const bend = 5 * Math.sin(i * 1.7 + a) + 2;
    const [start, one, two, end] = [
      pt(g, a, at),
      pt(g, a + length / 3, Math.min(b + breadth, Math.max(b, at + bend))),
      pt(g, a + (2 * length) / 3, Math.min(b + breadth, Math.max(b, at - bend))),
      pt(g, a + length, at),
    ];
    return `M${start.x} ${start.y}C${one.x} ${one.y} ${two.x} ${two.y} ${end.x} ${end.y}`;
  }).join('');
  return <Path d={path} fill="none" stroke={color} strokeWidth={1.3 * Math.min(g.ua, g.ub)} />;
}

function Hinge({ g, b }: { g: BoardGeom; b: number }) {
  const s = Math.min(g.ua, g.ub);
  // The plate is 14 long from 267, so its middle is the seam at 274. It covers the bar's seam,
  // which is therefore drawn again on top.
  const seam = [pt(g, 274, b), pt(g, 274, b + 24)];
  return (
    <G>
      <Rect {...rectProps(box(g, 267, b, 14, 24))} rx={2 * s} fill="#C9962F" stroke="#6E4A0F" strokeWidth={0.8 * s} />
      <Line
        x1={seam[0].x}
        y1={seam[0].y}
        x2={seam[1].x}
        y2={seam[1].y}
        stroke="rgba(70, 42, 4, 0.75)"
        strokeWidth={1.2 * s}
      />
    </G>
  );
}

const styles = StyleSheet.create({ base: { ...StyleSheet.absoluteFill, pointerEvents: 'none' } });
