import { type ReactNode, useEffect, useState } from 'react';
import { type StyleProp, StyleSheet, type ViewProps, type ViewStyle } from 'react-native';
import Animated, { ZoomOut } from 'react-native-reanimated';
import { bakedAnimation, startAfter } from '../../ui/bakedAnimation';
import { clamp01 } from '../../ui/easing';
import { useSystemReducedMotion } from '../../ui/reducedMotion';

const LEAVE = ZoomOut.duration(170);

/** Returns the position of a spring that moves from 0 to 1, with stiffness 320, damping 11 and mass 0.6. */
function springAt(ms: number): number {
  const fade = 11 / (2 * 0.6);
  const swing = Math.sqrt(320 / 0.6 - fade * fade);
  const t = Math.max(0, ms) / 1000;
  return 1 - Math.exp(-fade * t) * (Math.cos(swing * t) + (fade / swing) * Math.sin(swing * t));
}

/** Rises from 0 to 1 in `up` ms and falls back in `down` ms. */
const flashAt = (ms: number, up: number, down: number) => Math.min(clamp01(ms / up), clamp01(1 - (ms - up) / down));

/** Creates the animation of a tile and of the glow on it. */
function show(duration: number, dropAt: (ms: number) => number, glowAt: (ms: number) => number) {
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

const SHOWS = {
  /** Plays when the tile is laid. */
  drop: show(800, springAt, (ms) => flashAt(ms - 60, 120, 620)),
  /** Plays when the tile's meld is confirmed. */
  flash: show(
    630,
    () => 1,
    (ms) => flashAt(ms, 110, 520),
  ),
};

interface MeldTilePopProps {
  /** Whether the tile drops in when it first appears. */
  fresh: boolean;
  delay: number;
  /** Whether the meld still has to be played. The tile lights up when this turns false. */
  pending: boolean;
  style?: StyleProp<ViewStyle>;
  pointerEvents?: ViewProps['pointerEvents'];
  children: ReactNode;
}

/** Animates a tile on the board when it arrives, is confirmed and leaves. */
export function MeldTilePop({ fresh, delay, pending, style, pointerEvents, children }: MeldTilePopProps) {
  const reduced = useSystemReducedMotion();
  const [playing, setPlaying] = useState<{ name: keyof typeof SHOWS; delay: number } | null>(
    fresh && !reduced ? { name: 'drop', delay } : null,
  );
  const [wasPending, setWasPending] = useState(pending);
  if (pending !== wasPending) {
    setWasPending(pending);
    if (wasPending && !reduced) setPlaying({ name: 'flash', delay });
  }
  useEffect(() => {
    if (!playing) return;
    const end = setTimeout(setPlaying, playing.delay + SHOWS[playing.name].duration, null);
    return () => clearTimeout(end);
  }, [playing]);

  const look = playing && SHOWS[playing.name];
  const wait = playing && startAfter(playing.delay);
  return (
    <Animated.View exiting={reduced ? undefined : LEAVE} pointerEvents={pointerEvents} style={[styles.place, style]}>
      <Animated.View style={[styles.tile, look?.tile, wait]}>
        {children}
        {look ? <Animated.View style={[styles.glow, look.light, wait]} /> : null}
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
