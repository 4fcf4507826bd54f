import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { useAnimatedStyle } from 'react-native-reanimated';
import { stageLightPictures } from '../assets/stage';
import type { GameKey } from '../core/catalog';
import { AnimatedStagePiece } from '../ui/AnimatedStagePiece';
import { lerp, riseAndFall } from '../ui/cycle';
import { abs, DESIGN_W, FILL_IMAGE, Grad, Loop } from '../ui/stageKit';
import { TintedImage } from '../ui/TintedImage';
import { WILL_CHANGE } from '../ui/willChange';
import type { CarouselState } from './carousel';
import { useAfterFirstFrame } from './deferredRender';
import { glideStyle } from './glide';
import { gameLightStrength } from './poses';
import { ringDelta, STAGE_LOOK, tint } from './stageLook';

/** Dust motes in the beam, each as left, top and size. The motes of a group glimmer together. */
const DUST = [
  {
    period: 2900,
    delay: 900,
    motes: [
      [182, 96, 2],
      [206, 150, 2],
    ],
  },
  {
    period: 3600,
    delay: 1800,
    motes: [
      [172, 186, 3],
      [216, 66, 2],
    ],
  },
];

const DUST_BOX = { left: 172, top: 66, width: 46, height: 123 };

const dustPose = (p: number) => {
  'worklet';
  return { opacity: lerp(0.1, 0.9, riseAndFall(p)) };
};

interface StageBackdropProps extends Pick<CarouselState, 'index' | 'pos' | 'glides'> {
  games: readonly GameKey[];
  lite: boolean;
  /** Width of the window divided by the width of the layout; at least 1. */
  widen: number;
  /** The stage's corner radius. It rounds only the static layers, because the animated ones end above the corners. */
  bottomRadius?: number;
}

/**
 * The light behind the stage. Each game has its own colour. While the ring turns, one colour fades into the next,
 * unless `lite` is set.
 */
export const StageBackdrop = memo(function StageBackdrop({
  games,
  index,
  pos,
  glides,
  lite,
  widen,
  bottomRadius = 0,
}: StageBackdropProps) {
  const isAfterFirstFrame = useAfterFirstFrame();
  const n = games.length;
  const maxDistance = lite || !isAfterFirstFrame ? 0 : 1;
  const corners = { borderBottomLeftRadius: bottomRadius, borderBottomRightRadius: bottomRadius };
  return (
    <View style={[styles.backdrop, { marginHorizontal: (DESIGN_W / 2) * (1 - widen) }]}>
      <View style={styles.lights}>
        <View style={[styles.middle, widen > 1 && { transform: [{ scaleX: widen }] }]}>
          <Loop kind="sway" amp={6} period={9000} style={styles.light}>
            {games.map((game, gameIndex) =>
              Math.abs(ringDelta(index, gameIndex, n)) > maxDistance ? null : (
                <SpotSlotBase key={game} game={game} place={gameIndex} n={n} pos={pos} glides={glides} />
              ),
            )}
          </Loop>
          <WhiteBeamBase />
          {lite || !isAfterFirstFrame ? null : <Motes />}
        </View>
      </View>
      <TintedImage source={stageLightPictures.vignette} color="#060B18" style={[FILL_IMAGE, corners]} />
      <Grad colors={FADE} locations={FADE_LOCATIONS} style={[StyleSheet.absoluteFill, corners]} />
    </View>
  );
});

interface SpotSlotProps extends Pick<CarouselState, 'pos' | 'glides'> {
  game: GameKey;
  place: number;
  n: number;
}

const SpotSlotBase = memo(function SpotSlotBase({ game, place, n, pos, glides }: SpotSlotProps) {
  const lightStyle = useAnimatedStyle(() => ({
    opacity: gameLightStrength(place, n, pos.value),
    ...glideStyle(glides.value),
  }));
  return (
    <Animated.View renderToHardwareTextureAndroid style={[StyleSheet.absoluteFill, WILL_CHANGE, lightStyle]}>
      <TintedImage source={stageLightPictures.spot} color={tint(STAGE_LOOK[game], 1)} style={FILL_IMAGE} />
    </Animated.View>
  );
});

const FADE = ['rgba(18, 28, 51, 0)', 'rgba(18, 28, 51, 0)', 'rgba(18, 28, 51, 0.78)', '#121C33', '#121C33'];
const FADE_LOCATIONS = [0, 0.56, 0.74, 0.92, 1];

const styles = StyleSheet.create({
  backdrop: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
  // The lights end here, because the gradient drawn over them is opaque from 92 % of the height down.
  lights: { position: 'absolute', left: 0, top: 0, right: 0, height: '92%', overflow: 'hidden', borderWidth: 0 },
  middle: { alignSelf: 'center', width: DESIGN_W, height: '100%' },
  // A light swings around its source, which is near the top.
  light: { ...abs(-40, -60, 470, 700), transformOrigin: '50% 3%' },
  dust: { position: 'absolute', ...DUST_BOX },
  mote: { borderRadius: 2, backgroundColor: '#FFFFFF' },
});

// The next two components are the same for every game. Memoized, they don't re-render when the ring turns.

const Motes = memo(function Motes() {
  return DUST.map(({ period, delay, motes }) => (
    <AnimatedStagePiece key={period} look={dustPose} period={period} delay={delay} style={styles.dust}>
      {motes.map(([left, top, size]) => (
        <View key={left} style={[abs(left - DUST_BOX.left, top - DUST_BOX.top, size, size), styles.mote]} />
      ))}
    </AnimatedStagePiece>
  ));
});

const WhiteBeamBase = memo(function WhiteBeamBase() {
  return (
    <Loop kind="sway" amp={-5} period={7000} style={styles.light}>
      <TintedImage source={stageLightPictures.beam} color="#FFFFFF" style={FILL_IMAGE} />
    </Loop>
  );
});
