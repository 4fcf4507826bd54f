/*
 * Draws tiles that fly between two places on the table, above everything else in the parent. A
 * parent calls `launch` through the ref with boxes in window coordinates; the layer subtracts its
 * own origin and stores the flights in state, and each one mounts a tile that animates itself. On
 * landing the tile calls `onComplete`, plays its landing effect if it has one, and then asks the
 * layer to remove it. If a flight can't be shown, `onComplete` runs without it, so a caller that
 * has hidden the real tile can show it again.
 */
import { memo, type Ref, useCallback, useEffect, useImperativeHandle, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, {
  cancelAnimation,
  Easing,
  type SharedValue,
  useAnimatedStyle,
  useSharedValue,
  withDelay,
  withTiming,
} from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { isAppAway } from '../../platform/appState';
import { smooth } from '../../ui/easing';
import { useLowEnd, useSystemReducedMotion } from '../../ui/reducedMotion';
import { WILL_CHANGE } from '../../ui/willChange';
import { type FlightBoxes, type FlightPath, flightPath, flightPose, flipProgress } from './flightPath';
import { measureWindowBox } from './measureWindowBox';
import type { Tile } from './rules/tiles';
import { TileView } from './TileView';

/** The flight of a tile between two places, in window coordinates. */
export interface TileFlight extends FlightBoxes {
  tile?: Tile | null;
  /**
   * Travel time in milliseconds, 300 by default. A lift adds its own time before it.
   */
  duration?: number;
  delay?: number;
  /** Rises from its place before it starts. */
  lift?: boolean;
  /** Turns from its back to its face. */
  flip?: boolean;
  /**
   * Has no effect together with `flip`, which draws both sides.
   */
  faceDown?: boolean;
  impact?: 'gold' | 'dust';
  /** Called when the tile has landed, or if it can't fly. Not called if the table closes during the flight. */
  onComplete?: () => void;
}

export interface TileFlightHandle {
  launch(flights: readonly TileFlight[]): void;
}

interface LaunchedFlight extends TileFlight {
  key: string;
}

/**
 * Shared by all layers and never reset, so launching the same flight object twice still gives two
 * distinct keys.
 */
let flightCount = 0;

/** Animates tiles above a table. Covers its parent but ignores touches. */
export function TileFlightLayer({ ref }: { ref?: Ref<TileFlightHandle> }) {
  const view = useRef<View>(null);
  // Null until the first successful measurement. Later failures keep the last known origin, which
  // is better than losing flights.
  const layerOrigin = useRef<{ x: number; y: number } | null>(null);
  const mounted = useRef(false);
  const [flights, setFlights] = useState<readonly LaunchedFlight[]>([]);

  useEffect(() => {
    mounted.current = true;
    return () => {
      mounted.current = false;
    };
  }, []);

  // Runs on each layout of the layer and also from `launch`, when a flight arrives before an
  // origin is known.
  const measure = useCallback(async () => {
    layerOrigin.current = (await measureWindowBox(view)) ?? layerOrigin.current;
  }, []);

  useImperativeHandle(ref, () => {
    // Converts positions from window to layer coordinates: with the layer at (0, 24), a start at
    // (10, 200) becomes (10, 176). Widths and heights need no change.
    const add = (newFlights: readonly TileFlight[], { x, y }: { x: number; y: number }) => {
      const inLayer = newFlights.map((flight) => ({
        ...flight,
        key: `fl-${flightCount++}`,
        from: { x: flight.from.x - x, y: flight.from.y - y },
        to: { x: flight.to.x - x, y: flight.to.y - y },
      }));
      // Appends through an updater, so launches in quick succession don't overwrite each other's
      // flights.
      setFlights((running) => [...running, ...inLayer]);
    };
    // The caller of `launch` may hide the real tile during the flight. Without a flight, the real tile has to show at
    // once.
    const skip = (newFlights: readonly TileFlight[]) => {
      for (const flight of newFlights) flight.onComplete?.();
    };
    return {
      launch(newFlights) {
        if (newFlights.length === 0) return;
        // Animations pause in the background, so all flights launched there would start together when the player
        // returns.
        if (!view.current || isAppAway()) skip(newFlights);
        else if (layerOrigin.current) add(newFlights, layerOrigin.current);
        else {
          void measure().then(() => {
            // The table closed while the measurement was pending, so the flights are dropped
            // without `onComplete`, just as when it closes during a flight.
            if (!mounted.current) return;
            if (layerOrigin.current) add(newFlights, layerOrigin.current);
            else skip(newFlights);
          });
        }
      },
    };
  }, [measure]);

  const remove = useCallback((key: string) => {
    if (mounted.current) setFlights((running) => running.filter((flight) => flight.key !== key));
  }, []);

  return (
    <View ref={view} collapsable={false} onLayout={measure} style={styles.layer}>
      {flights.map((flight) => (
        <FlyingTile key={flight.key} flight={flight} onDone={remove} />
      ))}
    </View>
  );
}

interface FlyingTileProps {
  flight: LaunchedFlight;
  onDone: (key: string) => void;
}

/** Skips the flight with reduced motion. A change of that setting doesn't affect flights that have already started. */
const FlyingTile = memo(function FlyingTile(props: FlyingTileProps) {
  // The hook runs on every render, as React requires, but `useState` keeps only its first result.
  const [reduced] = useState(useSystemReducedMotion());
  const { flight, onDone } = props;
  useEffect(() => {
    if (!reduced) return;
    flight.onComplete?.();
    onDone(flight.key);
  }, [reduced, flight, onDone]);
  return reduced ? null : <FlyingTileView {...props} />;
});

/**
 * Also postpones the travel, so the tile finishes rising before it moves off.
 */
const LIFT_MS = 95;
/**
 * `Easing.back` overshoots, so `lift` briefly exceeds 1 before it settles. Code that reads it
 * can't assume a range of 0 to 1.
 */
const LIFT_OFF = { duration: LIFT_MS, easing: Easing.out(Easing.back(2.2)) };
const TRAVEL = Easing.bezier(0.42, 0, 0.3, 1);
const RING_MS = { gold: 640, dust: 440 } as const;
/** Frames for which a tile with a landing effect stays visible after landing, until the real one is on the screen. */
const OVERLAP_FRAMES = 3;

function FlyingTileView({ flight, onDone }: FlyingTileProps) {
  const { tile, w, h, flip = false, faceDown = false, absorb = false, impact } = flight;
  // Computed once, so the curve stays fixed even if the layer renders again or its origin changes
  // during the flight.
  const [path] = useState(() => flightPath(flight));
  // `progress` is the travel, `lift` the rise before it and `ring` the landing effect, each from 0
  // to 1. `hidden` is a switch that hides tile and shadow while the effect plays on.
  const progress = useSharedValue(0);
  const lift = useSharedValue(0);
  const ring = useSharedValue(0);
  const hidden = useSharedValue(0);

  // biome-ignore lint/correctness/useExhaustiveDependencies: a tile flies once
  useEffect(() => {
    let frame = 0;
    const done = () => onDone(flight.key);
    // Counts down one animation frame at a time: `hideAfter(3)` hides the tile in the third frame.
    // `frame` holds the latest request, so the cleanup can cancel the chain at any point.
    const hideAfter = (frames: number) => {
      frame = requestAnimationFrame(() => {
        if (frames > 1) hideAfter(frames - 1);
        else hidden.value = 1;
      });
    };
    // `onComplete` comes first so that the real tile can appear before this one goes. Without an
    // effect the flight is removed at once; with one it must stay mounted until the ring ends.
    const land = () => {
      flight.onComplete?.();
      if (!impact) {
        done();
        return;
      }
      hideAfter(OVERLAP_FRAMES);
      ring.value = withTiming(1, { duration: RING_MS[impact], easing: Easing.out(Easing.cubic) }, (finished) => {
        if (finished) scheduleOnRN(done);
      });
    };

    const delay = flight.delay ?? 0;
    if (flight.lift) lift.value = withDelay(delay, withTiming(1, LIFT_OFF));
    // With a delay of 50, a lift and a duration of 100, travel starts at 50 + 95 = 145 ms and ends
    // at 245 ms. The animation callback runs on the UI thread, so `land` has to be scheduled on
    // the JavaScript thread.
    progress.value = withDelay(
      delay + (flight.lift ? LIFT_MS : 0),
      withTiming(1, { duration: flight.duration ?? 300, easing: TRAVEL }, (finished) => {
        if (finished) scheduleOnRN(land);
      }),
    );
    // Cancelled animations report `finished` as false, so neither `land` nor `done` runs after the
    // tile has unmounted.
    return () => {
      cancelAnimationFrame(frame);
      for (const value of [progress, lift, ring]) cancelAnimation(value);
    };
  }, []);

  const flying = useAnimatedStyle(() => {
    const t = progress.value;
    const { x, y, z, scale, turn, fade } = flightPose(path, t, lift.value);
    // Narrows the tile to its edge and widens it again: half turned, the cosine is 0 and the width
    // stops at 0.04. The absolute value keeps the front from appearing mirrored.
    const width = flip ? Math.max(0.04, Math.abs(Math.cos(Math.PI * flipProgress(t)))) : 1;
    return {
      opacity: hidden.value ? 0 : absorb ? 1 - smooth(0.78, 1, t) : 1,
      transform: [
        { translateX: x },
        { translateY: y - 7 * lift.value * (1 - smooth(0, 0.4, t)) },
        { rotate: `${turn}deg` },
        { scale: scale * (1 + 0.14 * z) * (1 - 0.65 * fade) },
        { scaleX: width },
      ],
    };
  });
  // The higher the tile, the fainter and more distant its shadow: from `z` 0 to 1 the base opacity
  // falls from 0.3 to 0.16 and the drop grows from 3 to 17. The offset of 0.05 centres a shadow
  // that is 0.9 of the tile's size.
  const cast = useAnimatedStyle(() => {
    const t = progress.value;
    const { x, y, z, scale, fade } = flightPose(path, t, lift.value);
    return {
      opacity: hidden.value ? 0 : (0.3 - 0.14 * z) * (1 - fade) * (1 - smooth(0.8, 1, t)),
      transform: [
        { translateX: x + 0.05 * w + 3 * z },
        { translateY: y + 0.05 * h + 3 + 14 * z },
        { scale: scale * (1 + 0.06 * z) },
      ],
    };
  });
  const size = { width: w, height: h };
  return (
    <>
      <Animated.View style={[styles.placed, styles.shadow, { width: 0.9 * w, height: 0.9 * h }, cast]} />
      {impact ? <Impact kind={impact} path={path} ring={ring} /> : null}
      <Animated.View testID="flying-tile" style={[styles.placed, size, flying]}>
        {flip ? (
          <>
            <Side of={progress} back>
              <TileView faceDown width={w} height={h} />
            </Side>
            <Side of={progress}>
              <TileView tile={tile} width={w} height={h} />
            </Side>
          </>
        ) : (
          <TileView tile={tile} faceDown={faceDown} width={w} height={h} />
        )}
      </Animated.View>
    </>
  );
}

/**
 * Both sides stay mounted and swap by opacity at half a turn, when the tile is at its narrowest
 * and the change is hardest to see. The comparison with 0.5 is evaluated before `=== back`.
 */
function Side({ of, back = false, children }: { of: SharedValue<number>; back?: boolean; children: React.ReactNode }) {
  const turned = useAnimatedStyle(() => ({ opacity: flipProgress(of.value) < 0.5 === back ? 1 : 0 }));
  return <Animated.View style={[styles.placed, turned]}>{children}</Animated.View>;
}

interface ImpactProps {
  kind: 'gold' | 'dust';
  path: FlightPath;
  ring: SharedValue<number>;
}

/** Landing effect: golden for an okey, a little dust for any other tile. */
function Impact({ kind, path, ring }: ImpactProps) {
  // Low-end devices keep the halo, and the flash for gold, but skip the specks, each of which has
  // its own animated style.
  const lowEnd = useLowEnd();
  const gold = kind === 'gold';
  const { x, y, size } = path.impact;
  const squash = gold ? 0.7 : 0.4;
  const haloSize = (gold ? 3.4 : 2.6) * size;
  const speckCount = gold ? 10 : 6;

  // Mounted for the whole flight, so it must stay invisible while `ring` is 0. At `r` = 0.5 the
  // opacity is 0.7 × 0.25 = 0.175 and the growth 0.8; at 1 it has faded out.
  const flashing = useAnimatedStyle(() => {
    const r = ring.value;
    const growth = 0.4 + 0.8 * r;
    return { opacity: r > 0 ? 0.7 * (1 - r) ** 2 : 0, transform: [{ scaleX: growth }, { scaleY: growth * squash }] };
  });
  const spreading = useAnimatedStyle(() => {
    const r = ring.value;
    const growth = 0.3 + 0.95 * r;
    return { opacity: r > 0 ? 0.9 * (1 - r) : 0, transform: [{ scaleX: growth }, { scaleY: growth * squash }] };
  });
  return (
    <>
      {gold ? <Animated.View style={[styles.placed, disc(x, y, 2 * size), styles.flash, flashing]} /> : null}
      <Animated.View
        style={[styles.placed, disc(x, y, haloSize), gold ? styles.goldHalo : styles.dustHalo, spreading]}
      />
      {lowEnd
        ? null
        : Array.from({ length: speckCount }, (_, i) => (
            <Speck key={i} index={i} count={speckCount} gold={gold} x={x} y={y} size={size} ring={ring} />
          ))}
    </>
  );
}

/**
 * Centres a circle of diameter `d` on the point, so that scaling spreads it evenly around the
 * landing place.
 */
const disc = (x: number, y: number, d: number) => ({
  left: x - d / 2,
  top: y - d / 2,
  width: d,
  height: d,
  borderRadius: d / 2,
});

interface SpeckProps {
  index: number;
  count: number;
  gold: boolean;
  x: number;
  y: number;
  size: number;
  ring: SharedValue<number>;
}

/**
 * Ten sparks are spaced 36° apart around the circle. Six dust specks run from 180° to 360° in
 * steps of 36°, each nudged by 0.12 radians; screen y grows downwards, so that half points up.
 * Dividing by `count - 1` includes both ends and needs at least two specks.
 */
function Speck({ index, count, gold, x, y, size, ring }: SpeckProps) {
  // Sparks fly in all directions, dust only sideways and up.
  const angle = gold
    ? (2 * Math.PI * index) / count
    : Math.PI + (Math.PI * index) / (count - 1) + (index % 2 === 1 ? 0.12 : -0.12);
  const reachX = Math.cos(angle) * size * (gold ? 1.9 : 1.1);
  const reachY = Math.sin(angle) * size * (gold ? 1.9 : 1.1 * 0.45);
  // A spark is taller than it is wide, so the extra 90° lays its long side along its direction of
  // travel.
  const turn = `${(angle * 180) / Math.PI + 90}deg`;
  const weight = index % 3 === 0 ? 1.3 : 1;
  const rise = gold ? 0 : 6;
  const thrown = useAnimatedStyle(() => {
    const r = ring.value;
    // Specks start at 35% of their reach instead of at the centre and arrive at full reach as they
    // vanish.
    const fraction = 0.35 + 0.65 * r;
    return {
      opacity: r > 0 ? 1 - r : 0,
      transform: [
        { translateX: x + reachX * fraction - 2 },
        { translateY: y + reachY * fraction - rise * r - 2 },
        { rotate: turn },
        { scale: weight * (1 - 0.5 * r) },
      ],
    };
  });
  return <Animated.View style={[styles.placed, gold ? styles.spark : styles.speck, thrown]} />;
}

const styles = StyleSheet.create({
  layer: { ...StyleSheet.absoluteFill, zIndex: 70, elevation: 18, pointerEvents: 'none' },
  placed: { ...WILL_CHANGE, position: 'absolute', left: 0, top: 0 },
  shadow: { borderRadius: 6, backgroundColor: '#000000' },
  flash: { backgroundColor: 'rgba(255, 205, 92, 0.55)' },
  goldHalo: { borderWidth: 3, borderColor: '#F5C542' },
  dustHalo: { borderWidth: 2, borderColor: '#F4E9D2' },
  speck: { width: 4, height: 4, borderRadius: 2, backgroundColor: '#F4E9D2' },
  spark: { width: 4, height: 10, borderRadius: 2, backgroundColor: '#FFE9A8' },
});
