/*
 * Plays banners, light bursts, confetti and flying gifts above a table. A call on the ref measures
 * the layer, turns window points into layer points and queues the effect; the queue then moves one
 * effect per frame into the state that is rendered. Each effect component runs its own animation
 * and reports its key when it is over, which removes it from that state. Queue and running list
 * have the same upper limit, and both drop their oldest entries first.
 */
import { memo, type Ref, startTransition, useCallback, useEffect, useImperativeHandle, useRef, useState } from 'react';
import { type LayoutChangeEvent, StyleSheet, Text, View } from 'react-native';
import Animated, {
  cancelAnimation,
  Easing,
  ReduceMotion,
  type SharedValue,
  useAnimatedStyle,
  useSharedValue,
  withDelay,
  withTiming,
} from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { AppGradient } from '../../ui/AppGradient';
import { bakedAnimation, outCubic } from '../../ui/bakedAnimation';
import { ConfettiBurst } from '../../ui/ConfettiBurst';
import { clamp01 } from '../../ui/easing';
import { useLowEnd, useSystemReducedMotion } from '../../ui/reducedMotion';
import { withSpring } from '../../ui/spring';
import { WILL_CHANGE } from '../../ui/willChange';
import { type FlyingGiftData, type FxPoint, type GiftEffectData, GiftFlight } from './GiftFlight';

/**
 * `fill` holds the gradient of a banner, and its middle colour also backs the glow around the
 * pill. Bursts use only `glow`.
 */
const TONES = {
  gold: { fill: ['#FFF3CC', '#F5B93E', '#B5650F'], text: '#3A1F00', edge: '#FFE9A8', glow: '#FFD35E' },
  green: { fill: ['#D2FCE7', '#3ECF8E', '#137A4B'], text: '#03301B', edge: '#B8F5D6', glow: '#7CF0B9' },
  royal: { fill: ['#D5DFFF', '#5C7CFF', '#2B3FB0'], text: '#FFFFFF', edge: '#DCE4FF', glow: '#9DB4FF' },
  red: { fill: ['#FFD2CB', '#E85D4C', '#9A2318'], text: '#FFFFFF', edge: '#FFD9D2', glow: '#FF9384' },
} as const;
export type FxTone = keyof typeof TONES;

/**
 * Points in here are already relative to the layer, unlike those of the handle. The key identifies
 * an effect both for React and for its removal.
 */
type TableEffect =
  | { kind: 'banner'; key: string; at: FxPoint; text: string; tone: FxTone }
  | { kind: 'burst'; key: string; at: FxPoint; tone: FxTone; big: boolean }
  | { kind: 'confetti'; key: string; at?: FxPoint }
  | GiftEffectData;

/** All points are window coordinates. */
export interface TableFxHandle {
  banner(at: FxPoint, text: string, tone?: FxTone): void;
  burst(at: FxPoint, tone?: FxTone, big?: boolean): void;
  gift(from: FxPoint, to: FxPoint, art: FlyingGiftData, caption?: string): void;
  confetti(at?: FxPoint): void;
}

/** Maximum number of effects at the same time. More would only hide each other. */
const MAX_EFFECTS = 12;
/** Maximum number of gifts that fly with sparks and hearts at the same time. */
const MAX_SPARKLING_GIFTS = 2;
/**
 * Counts for the whole module, so keys stay unique across several layers and remounts.
 */
let effectCount = 0;
const nextKey = () => `fx-${effectCount++}`;

/** A layer that plays short effects above a table. It covers its parent and never receives a touch. */
export function TableFxLayer({ ref }: { ref?: Ref<TableFxHandle> }) {
  const view = useRef<View>(null);
  // Measurements, animation frames and flights can call back after the layer is gone; they check
  // this first.
  const isMounted = useRef(false);
  // The first entry has normally been started already and stays until its frame is over. A
  // non-empty queue therefore means that a chain of frames is running.
  const queue = useRef<readonly TableEffect[]>([]);
  const [effects, setEffects] = useState<readonly TableEffect[]>([]);
  // Render the effects in a transition. React interrupts it for urgent updates, such as those of a tile that the player
  // is dragging.
  const updateEffects = useCallback((next: (running: readonly TableEffect[]) => readonly TableEffect[]) => {
    startTransition(() => setEffects(next));
  }, []);
  const [{ width, height }, setSize] = useState({ width: 0, height: 0 });

  useEffect(() => {
    isMounted.current = true;
    return () => {
      isMounted.current = false;
    };
  }, []);

  useImperativeHandle(ref, () => {
    /** Starts the waiting effects, one per frame. A dozen at once would delay a tile that the player is dragging. */
    const startNext = () => {
      const [effect] = queue.current;
      if (!effect || !isMounted.current) return;
      updateEffects((running) => {
        // Counted inside the updater, so that it sees the newest list. With two gifts in the air,
        // the third starts as crowded; the value isn't recalculated when one of them lands.
        const crowded = running.filter(({ kind }) => kind === 'gift').length >= MAX_SPARKLING_GIFTS;
        return [...running, effect.kind === 'gift' ? { ...effect, crowded } : effect].slice(-MAX_EFFECTS);
      });
      requestAnimationFrame(() => {
        // Removes the effect by identity, not by position. If 15 banners arrive at once, the limit
        // has already cut the started one from the queue, and dropping the first entry would lose
        // one that was never shown.
        queue.current = queue.current.filter((one) => one !== effect);
        startNext();
      });
    };
    /**
     * Adds an effect to the queue. All points are window coordinates, so it first measures where in the window the
     * layer is.
     */
    const add = (make: (inLayer: (point: FxPoint) => FxPoint) => TableEffect) =>
      view.current?.measureInWindow((left, top) => {
        // The measurement can be answered later, when the layer may have been unmounted.
        if (!isMounted.current) return;
        queue.current = [...queue.current, make(({ x, y }) => ({ x: x - left, y: y - top }))].slice(-MAX_EFFECTS);
        // Only the effect that enters an empty queue starts the chain. Starting it for others too
        // would run several chains side by side and break the pace of one per frame.
        if (queue.current.length === 1) startNext();
      });
    return {
      banner: (at, text, tone = 'gold') =>
        add((inLayer) => ({ kind: 'banner', key: nextKey(), at: inLayer(at), text, tone })),
      burst: (at, tone = 'gold', big = false) =>
        add((inLayer) => ({ kind: 'burst', key: nextKey(), at: inLayer(at), tone, big })),
      // An empty caption falls back to the label as well as a missing one. `crowded` is only a
      // placeholder until the gift leaves the queue.
      gift: (from, to, art, caption) =>
        add((inLayer) => ({
          kind: 'gift',
          key: nextKey(),
          from: inLayer(from),
          to: inLayer(to),
          art,
          caption: caption || art.label,
          crowded: false,
        })),
      // Without a point, `at` stays undefined and `ConfettiBurst` gets no origin.
      confetti: (at) => add((inLayer) => ({ kind: 'confetti', key: nextKey(), at: at && inLayer(at) })),
    };
  }, [updateEffects]);

  // Stays the same function across renders. Effects list it as a dependency, and a new one would
  // restart the timer of a running burst.
  const end = useCallback(
    (key: string) => {
      if (isMounted.current) updateEffects((running) => running.filter((effect) => effect.key !== key));
    },
    [updateEffects],
  );
  // Takes `at` without conversion, so it has to be a layer point. It skips the queue to light up
  // at the moment of the hit. Cutting the list to its last 10 entries (2 - 12 = -10) leaves room
  // for the two new ones.
  const celebrate = useCallback(
    (at: FxPoint) => {
      if (!isMounted.current) return;
      const light: TableEffect = { kind: 'burst', key: nextKey(), at, tone: 'gold', big: true };
      const paper: TableEffect = { kind: 'confetti', key: nextKey(), at };
      updateEffects((running) => [...running.slice(2 - MAX_EFFECTS), light, paper]);
    },
    [updateEffects],
  );
  const measure = useCallback(({ nativeEvent: { layout } }: LayoutChangeEvent) => {
    setSize({ width: layout.width, height: layout.height });
  }, []);

  // `collapsable={false}` keeps a native view on Android, which `measureInWindow` needs.
  return (
    <View ref={view} collapsable={false} onLayout={measure} style={styles.layer}>
      {effects.map((effect) => {
        if (effect.kind === 'banner') return <Banner key={effect.key} effect={effect} width={width} onDone={end} />;
        if (effect.kind === 'burst') return <Burst key={effect.key} effect={effect} onDone={end} />;
        if (effect.kind === 'confetti') return <Confetti key={effect.key} effect={effect} onDone={end} />;
        const size = { width, height };
        return <GiftFlight key={effect.key} effect={effect} {...size} onDone={end} onLuxuryHit={celebrate} />;
      })}
    </View>
  );
}

interface EffectProps<Kind extends TableEffect['kind']> {
  effect: Extract<TableEffect, { kind: Kind }>;
  onDone: (key: string) => void;
}

const BANNER_W = 210;
/**
 * Number of letters that fit into `BANNER_W`. Each further letter widens the banner by `EXTRA_LETTER_W`, roughly the
 * width of a wide capital.
 */
const BANNER_LETTERS = 14;
const EXTRA_LETTER_W = 11;
const EDGE_MARGIN = 6;
// With the system's reduced motion, Reanimated would end the animation at once, and nobody could read the banner.
const IGNORE_REDUCED_MOTION = ReduceMotion.Never;

const Banner = memo(function Banner({ effect, width, onDone }: EffectProps<'banner'> & { width: number }) {
  const { key, at, text, tone } = effect;
  const { fill, text: color, edge, glow } = TONES[tone];
  // A text of 16 letters gets 210 + 2 * 11 = 232.
  const w = BANNER_W + EXTRA_LETTER_W * Math.max(0, text.length - BANNER_LETTERS);
  // Both settings are frozen at mount, because the animation below is also set up only once. A
  // change halfway would otherwise mix two variants.
  const [reduced] = useState(useSystemReducedMotion());
  const [lowEnd] = useState(useLowEnd());
  const pop = useSharedValue(reduced ? 1 : 0);
  const shine = useSharedValue(0);
  const out = useSharedValue(0);

  // biome-ignore lint/correctness/useExhaustiveDependencies: a banner plays once
  useEffect(() => {
    const done = () => onDone(key);
    if (!reduced) pop.value = withSpring(1, { damping: 10, stiffness: 250, mass: 0.7 });
    if (!reduced && !lowEnd) {
      shine.value = withDelay(170, withTiming(1, { duration: 640, easing: Easing.inOut(Easing.quad) }));
    }
    // The fade starts after 1180 ms and ends at 1460 ms. With reduced motion there is no entrance,
    // and the banner stays for 1500 ms before it fades. Both the delay and the timing must ignore
    // the system setting. The callback runs on the UI thread, so it has to hand `done` over to the
    // React Native thread.
    out.value = withDelay(
      reduced ? 1500 : 1180,
      withTiming(
        1,
        { duration: 280, easing: Easing.in(Easing.quad), reduceMotion: IGNORE_REDUCED_MOTION },
        (finished) => {
          if (finished) scheduleOnRN(done);
        },
      ),
      IGNORE_REDUCED_MOTION,
    );
    // Cancelling ends the fade with `finished` false, so an unmounted banner doesn't report itself
    // as done.
    return () => {
      for (const value of [pop, shine, out]) cancelAnimation(value);
    };
  }, []);

  // The banner is fully opaque once `pop` reaches a third. The spring overshoots 1: the scale
  // follows it for a bounce, while `Math.min` keeps the vertical shift from following.
  const floating = useAnimatedStyle(() => ({
    opacity: clamp01(3 * pop.value) * (1 - out.value),
    transform: [
      { translateY: 14 * (1 - Math.min(1, pop.value)) - 22 * out.value },
      { scale: 0.5 + 0.5 * pop.value - 0.06 * out.value },
    ],
  }));
  // Hidden at both ends of the run, so the strip doesn't rest beside the text. For a banner 210
  // wide it travels from -36 to 214.
  const gliding = useAnimatedStyle(() => ({
    opacity: shine.value > 0 && shine.value < 1 ? 0.6 : 0,
    transform: [{ translateX: -36 + shine.value * (w + 40) }, { rotate: '20deg' }],
  }));
  // In a layer 360 wide, a banner of 210 can start between 6 and 144. Before the first layout
  // `width` is 0, and the fallback makes the right limit equal to the margin. The outer `Math.max`
  // wins if the banner is wider than the layer, so the start of the text stays visible.
  const left = Math.max(EDGE_MARGIN, Math.min((width || w + 2 * EDGE_MARGIN) - w - EDGE_MARGIN, at.x - w / 2));
  return (
    <Animated.View style={[styles.banner, { left, top: Math.max(4, at.y - 16), width: w }, floating]}>
      {lowEnd ? null : <Twinkle color={glow} shine={shine} />}
      <View style={[styles.glow, { shadowColor: glow, backgroundColor: fill[1] }]}>
        <AppGradient colors={fill} style={[styles.pill, { borderColor: edge }]}>
          <Text numberOfLines={1} style={[styles.text, { color }]}>
            {text}
          </Text>
          {lowEnd ? null : <Animated.View style={[styles.shine, gliding]} />}
        </AppGradient>
      </View>
      {lowEnd ? null : <Twinkle color={glow} shine={shine} />}
    </Animated.View>
  );
});

function Twinkle({ color, shine }: { color: string; shine: SharedValue<number> }) {
  const twinkling = useAnimatedStyle(() => {
    // Half a sine wave: 0 at both ends and 1 in the middle, where the star has scale 1.2 and is
    // turned by 45 degrees. If `shine` never starts, the star stays invisible.
    const k = Math.sin(Math.PI * shine.value);
    return { opacity: k, transform: [{ scale: 0.4 + 0.8 * k }, { rotate: `${90 * shine.value}deg` }] };
  });
  return <Animated.Text style={[styles.twinkle, { color }, twinkling]}>✦</Animated.Text>;
}

/** A flash of light with rays. It is only decoration, so a slow phone or one with reduced motion doesn't show it. */
function Burst(props: EffectProps<'burst'>) {
  // The array calls both hooks in every render. Joining them with `||` would skip the second one
  // whenever the first is true.
  const [isSkipped] = useState([useSystemReducedMotion(), useLowEnd()].includes(true));
  const { effect, onDone } = props;
  // A skipped burst must still report its end, or it would keep a place in the list. That updates
  // the parent, so it can't happen during render.
  useEffect(() => {
    if (isSkipped) onDone(effect.key);
  }, [isSkipped, effect.key, onDone]);
  return isSkipped ? null : <BurstLight {...props} />;
}

/** Returns the animations of a burst: for its flash, its ring and each of its rays. */
function burstAnimations(radius: number, rays: number, duration: number) {
  return {
    radius,
    duration,
    flash: bakedAnimation(duration, (t) => {
      const p = outCubic(t);
      return { opacity: (1 - p) ** 2 * 0.6, transform: [{ scale: 0.5 + p }] };
    }),
    ring: bakedAnimation(duration, (t) => {
      const p = outCubic(t);
      return { opacity: 1 - p, transform: [{ scale: 0.3 + 1.9 * p }] };
    }),
    rays: Array.from({ length: rays }, (_, i) => {
      // Spreads the rays evenly over the circle, turned by 0.2 radians. The ray's view is upright,
      // so it needs a further quarter turn to point away from the centre.
      const angle = (i / rays) * 2 * Math.PI + 0.2;
      // Long and short rays alternate: with a radius of 28 they travel 58.8 and 42, starting 10
      // from the centre.
      const reach = radius * (i % 2 === 1 ? 1.5 : 2.1);
      return bakedAnimation(duration, (t) => {
        const p = outCubic(t);
        const distance = 10 + p * reach;
        return {
          opacity: 1 - p,
          transform: [
            { translateX: Math.cos(angle) * distance },
            { translateY: Math.sin(angle) * distance },
            { rotate: `${angle + Math.PI / 2}rad` },
            { scaleY: 1 - 0.6 * p },
          ],
        };
      });
    }),
  };
}

/**
 * Built once when the module loads and shared by all bursts, since nothing in them depends on
 * position or tone.
 */
const SMALL_BURST = burstAnimations(28, 8, 640);
const BIG_BURST = burstAnimations(42, 12, 900);

function BurstLight({ effect, onDone }: EffectProps<'burst'>) {
  const { key, at, tone, big } = effect;
  const { glow } = TONES[tone];
  const { radius, duration, flash, ring, rays } = big ? BIG_BURST : SMALL_BURST;
  useEffect(() => {
    // The timer lasts as long as the baked animations and passes `key` on to `onDone`. Clearing it
    // prevents a report after unmount.
    const timer = setTimeout(onDone, duration, key);
    return () => clearTimeout(timer);
  }, [key, duration, onDone]);

  const disc = {
    left: at.x - radius,
    top: at.y - radius,
    width: 2 * radius,
    height: 2 * radius,
    borderRadius: radius,
  };
  // A ray is 4 by 12, so the offsets of 2 and 6 put its centre on the point; they have to change
  // together with `styles.ray`. Rays 0, 3, 6 and so on are white.
  return (
    <>
      <Animated.View style={[styles.placed, disc, { backgroundColor: glow }, flash]} />
      <Animated.View style={[styles.placed, disc, { borderWidth: 3, borderColor: glow }, ring]} />
      {rays.map((ray, i) => (
        <Animated.View
          key={i}
          style={[styles.ray, { left: at.x - 2, top: at.y - 6, backgroundColor: i % 3 === 0 ? '#FFFFFF' : glow }, ray]}
        />
      ))}
    </>
  );
}

/**
 * List updates keep the same effect object, so `memo` spares running confetti a new render when
 * other effects come and go.
 */
const Confetti = memo(function Confetti({ effect: { key, at }, onDone }: EffectProps<'confetti'>) {
  const done = useCallback(() => onDone(key), [key, onDone]);
  return <ConfettiBurst burstKey={key} origin={at} count={28} duration={1900} onDone={done} />;
});

/**
 * The shine strip reaches 12 beyond the pill at top and bottom, so that its ends don't show when
 * it is tilted.
 */
const styles = StyleSheet.create({
  layer: { ...StyleSheet.absoluteFill, zIndex: 75, elevation: 19, pointerEvents: 'none' },
  placed: { ...WILL_CHANGE, position: 'absolute' },
  banner: {
    ...WILL_CHANGE,
    position: 'absolute',
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 4,
  },
  glow: {
    flexShrink: 1,
    borderRadius: 999,
    shadowOffset: { width: 0, height: 0 },
    shadowOpacity: 0.75,
    shadowRadius: 10,
    elevation: 6,
  },
  pill: { paddingVertical: 5, paddingHorizontal: 13, borderRadius: 999, borderWidth: 1.5 },
  text: { fontSize: 13, fontWeight: '900', letterSpacing: 1.2 },
  shine: { position: 'absolute', left: 0, top: -12, bottom: -12, width: 22, backgroundColor: '#FFFFFF' },
  twinkle: { fontSize: 12 },
  ray: { ...WILL_CHANGE, position: 'absolute', width: 4, height: 12, borderRadius: 2 },
});
