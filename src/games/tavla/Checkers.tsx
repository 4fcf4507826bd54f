/*
 * Draws the checkers of a board as one player sees it. The resting ones are turned from board
 * counts into a flat list of positions, which one Svg paints after the trays of borne-off
 * checkers. A checker in motion is a separate animated view on top of that, with its own small
 * Svg, so that its frames don't redraw the resting layer. It runs from one place to another once
 * after mounting, then reports back through a callback. Neither layer takes touches.
 */
import { memo, useEffect, useMemo } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, {
  cancelAnimation,
  Easing,
  interpolate,
  useAnimatedStyle,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';
import Svg, { Circle, G, Rect } from 'react-native-svg';
import { scheduleOnRN } from 'react-native-worklets';
import { type BoardGeom, barXY, checkerXY, type Point, trayBox, traySlab } from './geometry';
import { BoardNumber, CHECKER, CheckerDefs, CheckerShape, TV } from './pieces';
import { getCheckerLandingXY, POINT_NUMBERS, rectProps } from './places';
import type { Flight, TavlaBoard } from './planning';
import { toAbs } from './rules/board';
import { checkersAt } from './rules/view';

/**
 * A stack of five shows no number, and a stack of six shows 6.
 */
const COUNT_SHOWN_FROM = 6;
const BAR_COUNT_SHOWN_FROM = 2;

interface PlacedChecker extends Point {
  /**
   * React key: the checker's place, and its position in the stack there. When a checker is picked up, the others keep
   * their keys, and most don't re-render, which saves time on a slow phone.
   */
  key: string;
  ivory: boolean;
  /** Number of checkers in the stack. Only the topmost checker of a large enough stack shows it. */
  count?: number;
}

/**
 * Lists the checkers on the points first, then those on the bar. Within a stack, only the last
 * entry can carry `count`: for six checkers on a point, entries 0 to 4 have none and entry 5 has
 * 6.
 */
function placeCheckers(g: BoardGeom, mySeat: number, board: TavlaBoard): PlacedChecker[] {
  const stack = (place: string, count: number, ivory: boolean, countShownFrom: number, at: (i: number) => Point) =>
    Array.from({ length: count }, (_, i) => ({
      ...at(i),
      key: `${place}.${i}`,
      ivory,
      count: i === count - 1 && count >= countShownFrom ? count : undefined,
    }));
  const onPoints = POINT_NUMBERS.flatMap((point) => {
    // Point numbers here are the player's own view, while the board is looked up by absolute
    // point, hence the conversion. A point without checkers adds nothing to the list.
    const checkers = checkersAt(board, toAbs(mySeat, point));
    if (!checkers) return [];
    return stack(`${point}`, checkers.count, checkers.seat === mySeat, COUNT_SHOWN_FROM, (i) =>
      checkerXY(g, point, i, checkers.count),
    );
  });
  // The index in `board.bar` is the seat. A count of 0 gives an empty stack, so that seat needs no
  // special case.
  const onBar = board.bar.flatMap((count, seat) => {
    const mine = seat === mySeat;
    return stack(`bar${seat}`, count, mine, BAR_COUNT_SHOWN_FROM, (i) => barXY(g, mine, i, count));
  });
  return [...onPoints, ...onBar];
}

/** The checkers that lie on the board, in a single Svg. It doesn't re-render with every view of the match. */
export const CheckerLayer = memo(function CheckerLayer({
  g,
  mySeat,
  board,
}: {
  g: BoardGeom;
  mySeat: number;
  board: TavlaBoard;
}) {
  // The list is drawn twice, first the shapes and then the numbers, because later Svg elements
  // cover earlier ones. A number drawn with its own checker could end up under a neighbour.
  const checkers = placeCheckers(g, mySeat, board);
  return (
    <View style={styles.layer}>
      <Svg width={g.w} height={g.h}>
        <CheckerDefs />
        {board.off.map((count, seat) => (
          <Tray key={seat} g={g} mine={seat === mySeat} count={count} />
        ))}
        {checkers.map(({ key, x, y, ivory }) => (
          <CheckerShape key={key} cx={x} cy={y} r={g.r} ivory={ivory} />
        ))}
        {checkers.map(({ key, x, y, ivory, count }) =>
          count ? (
            <BoardNumber
              key={key}
              x={x}
              y={y}
              value={count}
              size={0.9 * g.r}
              color={CHECKER[ivory ? 'ivory' : 'navy'].text}
            />
          ) : null,
        )}
      </Svg>
    </View>
  );
});

/**
 * Draws at most 15 slabs, but the badge shows `count` as it is, including 0.
 */
const Tray = memo(function Tray({ g, mine, count }: { g: BoardGeom; mine: boolean; count: number }) {
  const s = Math.min(g.ua, g.ub);
  const tray = trayBox(g, mine);
  // The badge's radius is 8 * s, so a centre 11 * s from the tray's end leaves a gap of 3 * s.
  const inside = 11 * s;
  // The badge is at the end that faces the middle of the board.
  const badge =
    g.o === 'h'
      ? { cx: tray.x + tray.w / 2, cy: mine ? tray.y + inside : tray.y + tray.h - inside }
      : { cx: mine ? tray.x + inside : tray.x + tray.w - inside, cy: tray.y + tray.h / 2 };
  const { stops, stroke } = CHECKER[mine ? 'ivory' : 'navy'];
  return (
    <G>
      {Array.from({ length: Math.min(15, count) }, (_, slot) => {
        const slab = traySlab(g, mine, slot);
        return (
          <Rect
            key={slot}
            {...rectProps(slab)}
            rx={Math.min(slab.w, slab.h) / 2}
            fill={mine ? stops[1] : stops[0]}
            stroke={stroke}
            strokeWidth={0.8}
          />
        );
      })}
      <Circle {...badge} r={8 * s} fill="rgba(12, 6, 2, 0.82)" />
      <BoardNumber x={badge.cx} y={badge.cy} value={count} size={10 * s} color={mine ? TV.goldSoft : TV.cream} />
    </G>
  );
});

interface CheckerPictureProps {
  size: number;
  r: number;
  ivory: boolean;
  prefix: string;
  shadow?: boolean;
}

/**
 * A single checker in its own Svg, which therefore needs its own definitions. The same `prefix`
 * must go to both the definitions and the shape, or the shape would refer to other ids. With a
 * shadow, the checker sits one unit higher.
 */
export const CheckerPicture = memo(function CheckerPicture({
  size,
  r,
  ivory,
  prefix,
  shadow = false,
}: CheckerPictureProps) {
  return (
    <Svg width={size} height={size}>
      <CheckerDefs prefix={prefix} />
      <CheckerShape
        cx={size / 2}
        cy={size / 2 - (shadow ? 1 : 0)}
        r={r}
        ivory={ivory}
        prefix={prefix}
        shadow={shadow}
      />
    </Svg>
  );
});

interface FlyingCheckerProps {
  g: BoardGeom;
  mySeat: number;
  flight: Flight;
  onLanded(flight: Flight): void;
}

export function FlyingChecker({ g, mySeat, flight, onLanded }: FlyingCheckerProps) {
  const { seat, from, to, base, hit, dur } = flight;
  const size = g.d + 6;
  // Both ends come from the flight's `base` board, not from the board on display, so a new view of
  // the match doesn't bend the path.
  const start = useMemo(() => getCheckerLandingXY(g, mySeat, base, seat, from), [g, mySeat, base, seat, from]);
  const end = useMemo(() => getCheckerLandingXY(g, mySeat, base, seat, to), [g, mySeat, base, seat, to]);
  const progress = useSharedValue(0);
  // biome-ignore lint/correctness/useExhaustiveDependencies: each checker flies once
  useEffect(() => {
    // The flight is fixed at mount. Another flight needs a newly mounted component, for example
    // through another `key`.
    const land = () => onLanded(flight);
    // The completion callback runs on the UI thread, so `land` is scheduled on the React Native
    // thread.
    progress.value = withTiming(1, { duration: dur, easing: Easing.inOut(Easing.cubic) }, (finished) => {
      if (finished) scheduleOnRN(land);
    });
    // Cancelling ends the animation with `finished` false, so an unmounted checker never reports a
    // landing.
    return () => cancelAnimation(progress);
  }, []);
  // Largest scale, reached halfway. From x 100 to 200 with a `size` of 40, the view's left edge is
  // then at 150 - 20 = 130.
  const rise = hit ? 1.05 : 1.16;
  const flying = useAnimatedStyle(() => ({
    transform: [
      { translateX: interpolate(progress.value, [0, 1], [start.x, end.x]) - size / 2 },
      { translateY: interpolate(progress.value, [0, 1], [start.y, end.y]) - size / 2 },
      { scale: interpolate(progress.value, [0, 0.5, 1], [1, rise, 1]) },
    ],
  }));
  return (
    <Animated.View style={[styles.flying, { width: size, height: size }, flying]}>
      <CheckerPicture size={size} r={g.r} ivory={seat === mySeat} prefix="fly" shadow />
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  layer: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
  flying: { position: 'absolute', left: 0, top: 0, pointerEvents: 'none' },
});
