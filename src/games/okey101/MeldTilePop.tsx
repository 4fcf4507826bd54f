import { type ReactNode, useEffect, useState } from 'react';
import { type StyleProp, StyleSheet, type ViewProps, type ViewStyle } from 'react-native';
import Animated, { ZoomOut } from 'react-native-reanimated';
import { animationDelayStyle, bakedAnimation } from '../../ui/bakedAnimation';
import { clamp01 } from '../../ui/easing';
import { useSystemReducedMotion } from '../../ui/reducedMotion';

const EXIT = ZoomOut.duration(170);

/** Returns the position of a spring that moves from 0 to 1, with stiffness 320, damping 11 and mass 0.6. */
function springAt(ms: number): number {
  const decay = 11 / (2 * 0.6);
  const frequency = Math.sqrt(320 / 0.6 - decay * decay);
  const t = Math.max(0, ms) / 1000;
  return 1 - Math.exp(-decay * t) * (Math.cos(frequency * t) + (decay / frequency) * Math.sin(frequency * t));
}

/** Returns the brightness of a flash that rises from 0 to 1 in `riseMs` and falls back to 0 in `fallMs`. */
const flashAt = (ms: number, riseMs: number, fallMs: number) =>
  Math.min(clamp01(ms / riseMs), clamp01(1 - (ms - riseMs) / fallMs));

/** Creates the animations of a tile and of the glow on it. */
function bakeTileAnimation(duration: number, dropAt: (ms: number) => number, glowAt: (ms: number) => number) {
  const STEPS = 40;
  return {
    duration,
    tile: bakedAnimation(
      duration,
      (t) => {
        const drop = dropAt(t * duration);
        return {
          opacity: Math.min(1, 2.5 * drop),
          transform: [
            { translateY: -18 * (1 - drop) },
            { scale: 0.45 + 0.55 * drop + 0.1 * glowAt(t * duration) },
            { rotate: `${-12 * (1 - drop)}deg` },
          ],
        };
      },
      STEPS,
    ),
    light: bakedAnimation(
      duration,
      (t) => ({ opacity: glowAt(t * duration), transform: [{ scale: 1 + 0.18 * glowAt(t * duration) }] }),
      STEPS,
    ),
  };
}

const ANIMATIONS = {
  /** Plays when the tile is laid. */
  drop: bakeTileAnimation(800, springAt, (ms) => flashAt(ms - 60, 120, 620)),
  /** Plays when the tile's meld is confirmed. */
  flash: bakeTileAnimation(
    630,
    () => 1,
    (ms) => flashAt(ms, 110, 520),
  ),
};

interface MeldTilePopProps {
  /** Whether the tile drops in when it first appears. */
  fresh: boolean;
  delay: number;
  /** Whether the tile's meld still has to be played. The tile lights up when this turns false. */
  pending: boolean;
  style?: StyleProp<ViewStyle>;
  pointerEvents?: ViewProps['pointerEvents'];
  children: ReactNode;
}

/** Animates a tile on the board when it arrives and when it is confirmed, unless the phone is set to reduced motion. */
export function MeldTilePop({ fresh, delay, pending, style, pointerEvents, children }: MeldTilePopProps) {
  const reduced = useSystemReducedMotion();
  const [playing, setPlaying] = useState<{ name: keyof typeof ANIMATIONS; delay: number } | null>(
    fresh && !reduced ? { name: 'drop', delay } : null,
  );
  const [wasPending, setWasPending] = useState(pending);
  if (pending !== wasPending) {
    setWasPending(pending);
    if (wasPending && !reduced) setPlaying({ name: 'flash', delay });
  }
  useEffect(() => {
    if (!playing) return;
    const timer = setTimeout(setPlaying, playing.delay + ANIMATIONS[playing.name].duration, null);
    return () => clearTimeout(timer);
  }, [playing]);

  const animation = playing && ANIMATIONS[playing.name];
  const delayStyle = playing && animationDelayStyle(playing.delay);
  return (
    <Animated.View exiting={reduced ? undefined : EXIT} pointerEvents={pointerEvents} style={[styles.place, style]}>
      <Animated.View style={[styles.tile, animation?.tile, delayStyle]}>
        {children}
        {animation ? <Animated.View style={[styles.glow, animation.light, delayStyle]} /> : null}
      </Animated.View>
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  place: { position: 'absolute' },
  tile: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  glow: {
    position: 'absolute',
    left: -1,
    top: -1,
    right: -1,
    bottom: -1,
    borderWidth: 1.5,
    borderRadius: 3,
    borderColor: '#FFE08A',
    backgroundColor: 'rgba(255, 224, 138, 0.32)',
    boxShadow: '0px 0px 6px rgba(255, 211, 94, 0.8)',
    opacity: 0,
    pointerEvents: 'none',
  },
});
