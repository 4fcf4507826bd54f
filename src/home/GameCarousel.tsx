/*
 * Draws the ring of games with its lights, arrows and dots, and turns swipes into moves of that
 * ring. The state comes from outside as `CarouselState`: `index` is the selected game for React,
 * while `pos`, `drag` and `glides` are shared values that animated styles read without a render. A
 * swipe moves `drag` along with the finger; letting go may raise or lower `selSV`, glide `pos`
 * there and pass the new position to `commit`. The arrows call `step` and the dots call `select`
 * instead. The first frame draws just the selected slide and the basics around it, and the
 * neighbours and most lights follow.
 */
import { memo, type ReactNode, type RefObject, useCallback, useEffect, useMemo, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Gesture, GestureDetector } from 'react-native-gesture-handler';
import Animated, { useAnimatedStyle, useSharedValue } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { gamePodiumPictures, gameSlidePictures, stageLightPictures } from '../assets/stage';
import { GAMES, type GameKey, type GameState } from '../core/catalog';
import { whenIdle } from '../core/whenIdle';
import { AnimatedStagePiece } from '../ui/AnimatedStagePiece';
import { toggleButtonProps } from '../ui/aria';
import { Text } from '../ui/boxedText';
import { fetchPictures } from '../ui/Picture';
import { Pressable } from '../ui/Pressable';
import { sidewaysTouchHandlers } from '../ui/sidewaysTouchHandlers';
import {
  abs,
  DESIGN_W,
  Grad,
  IconChevron,
  IconFlame,
  IconLock,
  IconMic,
  IconStar,
  Loop,
  Sparkle,
} from '../ui/stageKit';
import { TintedImage } from '../ui/TintedImage';
import { hideTouchMovesFromParents } from '../ui/touchPan';
import { WILL_CHANGE } from '../ui/willChange';
import { zLevelStyle } from '../ui/zLevelStyle';
import type { CarouselState } from './carousel';
import { useAfterFirstFrame, usePreviousFrameValue } from './deferredRender';
import { glideStyle, glideTo, slideArrivalStyle } from './glide';
import { getLampPictureTiming, LAMP_ROW_BOX, lampFadePose } from './lamps';
import { carouselSlidePose, floorRingPose, lampStrength, sparkPose, swipeStep, torchPose } from './poses';
import { Podium, SlideArt } from './SlideArt';
import { StageButton } from './StageButton';
import { CAROUSEL_H, SLIDE_H, SLIDE_W } from './slideBox';
import { type GameBadgeKind, ringDelta, rozetOf, STAGE_LOOK, type StageLook, tint } from './stageLook';

/**
 * The negative margins in the styles undo a side margin of this size, so the stage reaches the
 * screen's edges. The swipe area adds the same amount as padding, which keeps its children where
 * they were.
 */
const MARGIN = 16;
/**
 * Furthest the slides follow a finger, in the carousel's own units, so it applies after dividing
 * by the scale.
 */
const MAX_DRAG = 170;

/** How each game's artwork floats, all out of step: milliseconds per cycle, and how far into the cycle it starts. */
const SLIDE_BOB: Record<GameKey, [period: number, delay: number]> = {
  okey101: [3400, 0],
  okey: [3650, 600],
  renk: [3900, 1200],
  pisti: [4150, 1800],
  batak: [4400, 2400],
  gece: [4650, 3000],
  tavla: [4900, 3600],
  ciz: [3700, 2400],
  casus: [4000, 3000],
};

/** Sparks in front of the slides, each as x, y and size. The sparks of a group rise as one animated view. */
const SPARKS = [
  {
    period: 4300,
    delay: 750,
    sparks: [
      [62, 70, 4],
      [104, 32, 3],
      [140, 22, 2],
    ],
  },
  {
    period: 6100,
    delay: 2250,
    sparks: [
      [292, 44, 5],
      [252, 16, 3],
    ],
  },
  { period: 3400, delay: 3000, sparks: [[318, 172, 3]] },
  { period: 5200, delay: 3750, sparks: [[70, 176, 3]] },
];
/**
 * The second and third group: three sparks in place of seven.
 */
const FEW_SPARKS = SPARKS.slice(1, 3);

/**
 * The delay from `getLampPictureTiming` also serves as the React key of a row in `Lamps`, so the
 * three delays must differ.
 */
const LAMP_ROWS = [
  { glow: stageLightPictures.lampGlow0, core: stageLightPictures.lampCore0, ...getLampPictureTiming(0) },
  { glow: stageLightPictures.lampGlow1, core: stageLightPictures.lampCore1, ...getLampPictureTiming(1) },
  { glow: stageLightPictures.lampGlow2, core: stageLightPictures.lampCore2, ...getLampPictureTiming(2) },
];

interface GameCarouselProps {
  /**
   * Needs at least one game, because the selected game's look is read without a check. Keep the
   * same array between renders: a new one starts the picture loading effect again.
   */
  games: readonly GameKey[];
  /**
   * A game without an entry counts as not open: its slide is locked and its badge is worked out as
   * for 'soon'.
   */
  states: Partial<Record<GameKey, GameState>>;
  carousel: CarouselState;
  /** Shows fewer sparks. */
  lite: boolean;
  /** Whether the phone is set to reduced motion. */
  still: boolean;
  /** Scale of the carousel; below 1 on short screens. */
  fit: number;
  onOpenGame: (game: GameKey) => void;
}

/** The ring of games: the selected one in the middle, its neighbours on either side. */
export const GameCarousel = memo(function GameCarousel({
  games,
  states,
  carousel,
  lite,
  still,
  fit,
  onOpenGame,
}: GameCarouselProps) {
  const { index, pos, drag, glides, step } = carousel;
  const n = games.length;
  // If the list gets shorter and `index` points past its end, the first game takes the place of
  // the missing one.
  const game = games[index] ?? games[0];
  const look = STAGE_LOOK[game];
  // The chips use `look` at once, while the lights and the arrows take their colour from this
  // hook's result. Those parts are memoized, so they re-render when this value changes and not in
  // the same pass as the chips.
  const previousLook = usePreviousFrameValue(look);
  // Keeps the first frame cheap. Torches, lamps, sparks and neighbouring slides are mounted once
  // this turns true.
  const isAfterFirstFrame = useAfterFirstFrame();
  // The arrow function returns the result of `whenIdle`, which React then uses as the effect's
  // cleanup. Each game adds two pictures, its slide and its podium.
  useEffect(
    () =>
      whenIdle(() => fetchPictures(games.flatMap((key) => [gameSlidePictures[key], gamePodiumPictures[key]])), 2000),
    [games],
  );
  // A transform doesn't change the space a view takes up in the layout. At a `fit` of 0.9 the
  // carousel looks a tenth shorter, so a bottom margin of -0.1 * `CAROUSEL_H` pulls the content
  // below up by that much. The style scales from the top edge, which therefore stays in place.
  return (
    <View
      collapsable={false}
      style={[styles.section, fit < 1 && { marginBottom: CAROUSEL_H * (fit - 1), transform: [{ scale: fit }] }]}
    >
      <GroundBase look={previousLook} still={still} />
      {isAfterFirstFrame ? <Torches look={previousLook} /> : null}
      <View style={styles.slides} collapsable={false}>
        {games.map((key, gameIndex) => {
          // Signed distance from the selected game, counted around the ring: 0 is the middle, and
          // -1 and 1 are its neighbours.
          const side = ringDelta(index, gameIndex, n);
          // The limit is 0 in the first frame and 1 afterwards, so a slide two places away isn't
          // mounted. It depends on `index`, not on `pos`, so slides come and go when the selection
          // changes and not while a finger is dragging.
          return Math.abs(side) > (isAfterFirstFrame ? 1 : 0) ? null : (
            <SlideLayer key={key} side={side} still={still}>
              <SlideBase
                game={key}
                place={gameIndex}
                n={n}
                pos={pos}
                drag={drag}
                glides={glides}
                locked={states[key] !== 'on'}
                still={still}
              />
            </SlideLayer>
          );
        })}
      </View>
      {isAfterFirstFrame ? (
        <>
          <Lamps look={previousLook} still={still} pos={pos} drag={drag} glides={glides} />
          <Lights look={previousLook} lite={lite} />
        </>
      ) : null}
      <View style={styles.chips}>
        <View style={[styles.chip, styles.category]}>
          <View style={[styles.dot, { backgroundColor: look.vurgu }]} />
          <Text style={styles.categoryText}>{look.kategori}</Text>
        </View>
        <Badge rozet={rozetOf(game, states[game] ?? 'soon')} look={look} />
      </View>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={`${GAMES[game].name} masaları`}
        onPress={() => onOpenGame(game)}
        style={styles.middle}
      />
      {n > 1 ? <Arrows look={previousLook} step={step} /> : null}
    </View>
  );
});

interface CarouselSwipeAreaProps extends Pick<GameCarouselProps, 'games' | 'carousel'> {
  /** Scale of the slides on the screen. */
  scale: number;
  children: ReactNode;
}

/** The area of the stage where a swipe turns the ring. */
export function CarouselSwipeArea({ games, carousel, scale, children }: CarouselSwipeAreaProps) {
  // The drag callbacks pass this view to `hideTouchMovesFromParents`. `collapsable={false}` keeps
  // the platform from optimizing the native view away.
  const view = useRef<View>(null);
  const pan = useSwipe(carousel, games.length, scale, view);
  return (
    // In a browser, the gesture would keep fingers from scrolling here by default. "pan-y" allows vertical scrolling.
    <GestureDetector gesture={pan} touchAction="pan-y">
      <View ref={view} collapsable={false} style={styles.touch}>
        {children}
      </View>
    </GestureDetector>
  );
}

/** Returns a pan gesture that drags the slides along. After a long or fast swipe, letting go turns the ring. */
function useSwipe(carousel: CarouselState, n: number, scale: number, view: RefObject<View | null>) {
  const { pos, drag, glides, selSV, commit, hold, settle } = carousel;
  // Where the finger went down. The touch handlers share this value with the gesture, which
  // measures its distance from here and not from the point where the pan became active.
  const start = useSharedValue({ x: 0, y: 0 });
  const touch = useMemo(() => sidewaysTouchHandlers(start), [start]);
  // Runs on the JS thread once the pan is active. `endDrag` undoes both calls, so a change to one
  // of the two callbacks usually needs its counterpart in the other.
  const startDrag = useCallback(() => {
    hideTouchMovesFromParents(view.current, true);
    hold();
  }, [view, hold]);
  const endDrag = useCallback(() => {
    hideTouchMovesFromParents(view.current, false);
    settle();
  }, [view, settle]);
  // Memoized so that a render during a swipe doesn't replace the gesture. With `manualActivation`,
  // the pan stays inactive until the touch handlers activate it.
  return useMemo(
    () =>
      Gesture.Pan()
        .manualActivation(true)
        .onTouchesDown(touch.down)
        .onTouchesMove(touch.move)
        .onStart(() => {
          // Gesture callbacks run on the UI thread, while `startDrag` uses a React ref and plain
          // functions, so it has to be scheduled on the JS thread.
          scheduleOnRN(startDrag);
        })
        .onUpdate(({ absoluteX }) => {
          // Turns gliding off, so the slides stick to the finger and don't trail behind it.
          glides.value = false;
          // Finger travel is in screen units, so dividing by the scale makes a shrunken slide keep
          // up with the finger. At a scale of 0.8, a move of 100 gives 125, and a move of 160
          // would give 200 but stops at 170.
          drag.value = Math.max(-MAX_DRAG, Math.min(MAX_DRAG, (absoluteX - start.value.x) / scale));
        })
        .onEnd(({ absoluteX, velocityX }) => {
          // Gets the distance as the finger travelled it, undivided and without the limit of
          // `MAX_DRAG`. A result of 0 means the ring stays where it is.
          const step = swipeStep(absoluteX - start.value.x, velocityX);
          // Gliding goes back on before `drag` and `pos` get their new targets. `drag` returns to
          // 0 in either case; if the ring also turns, both movements run together.
          glides.value = true;
          glideTo(drag, 0);
          if (step === 0 || n < 2) return;
          // Not wrapped to the length of the list: from 8 in a ring of nine, a step of 1 gives 9,
          // so `pos` goes on in the same direction and doesn't run back through all the games. The
          // slides get `n` along with `pos` to find their place.
          const next = selSV.value + step;
          // Written here on the UI thread, so another swipe counts from the new position even if
          // `commit` hasn't run on the JS thread yet.
          selSV.value = next;
          glideTo(pos, next);
          scheduleOnRN(commit, next);
        })
        .onFinalize((_event, success) => {
          // This callback also runs for touches that never became a pan, such as a tap, so
          // `endDrag` can be called without a `startDrag` before it.
          scheduleOnRN(endDrag);
          // After a successful pan, `onEnd` has already sent `drag` back, and at 0 there is
          // nothing to bring back. Otherwise the slides return to the middle here, and the
          // selection stays as it is.
          if (success || drag.value === 0) return;
          glides.value = true;
          glideTo(drag, 0);
        }),
    [start, touch, pos, drag, glides, selSV, commit, startDrag, endDrag, n, scale],
  );
}

/**
 * Draws the selected slide above its neighbours. The level is set on this wrapper, so the slide itself doesn't
 * re-render when its level changes.
 */
function SlideLayer({ side, still, children }: { side: number; still: boolean; children: ReactNode }) {
  // The state initializer runs once, so a slide keeps the arrival style for the side on which it
  // was mounted, and later turns don't start it again. With reduced motion the value is `false`,
  // which a style array ignores.
  const [arrival] = useState(() => !still && slideArrivalStyle(side));
  // The selected slide gets level 10 and its neighbours get 9.
  return (
    <View collapsable={false} style={[styles.slide, arrival, zLevelStyle(10 - Math.abs(side))]}>
      {children}
    </View>
  );
}

interface SlideProps extends Pick<CarouselState, 'pos' | 'drag' | 'glides'> {
  game: GameKey;
  place: number;
  n: number;
  locked: boolean;
  still: boolean;
}

/**
 * Neither `index` nor `side` is among the props, so turning the ring doesn't re-render a slide
 * that stays mounted. The shared values move it instead.
 */
const SlideBase = memo(function SlideBase({ game, place, n, pos, drag, glides, locked, still }: SlideProps) {
  const [period, delay] = SLIDE_BOB[game];
  // Reads the shared values on the UI thread, so a drag moves the slide without a React render.
  // `glideStyle` is spread last and wins if both objects set the same property.
  const slideStyle = useAnimatedStyle(() => ({
    ...carouselSlidePose(place, n, pos.value, drag.value),
    ...glideStyle(glides.value),
  }));
  // The slide is drawn into a texture while it moves, and its opacity applies to the finished
  // picture, so the podium doesn't show through the drawing as the slide fades. The podium is
  // outside the `Loop` and stays still while the drawing floats.
  return (
    <Animated.View
      renderToHardwareTextureAndroid
      needsOffscreenAlphaCompositing
      style={[styles.turning, WILL_CHANGE, slideStyle]}
    >
      <Podium game={game} />
      <Loop kind="float" period={period} delay={delay} active={!still} style={StyleSheet.absoluteFill}>
        <SlideArt game={game} locked={locked} />
      </Loop>
    </Animated.View>
  );
});

interface LitProps {
  look: StageLook;
  still: boolean;
}

/**
 * Full strength, since the pictures tinted with it bring their own transparency or get it from a
 * pose.
 */
const lightColor = (look: StageLook) => tint(look, 1);

/** The light on the floor around the podium. */
const GroundBase = memo(function GroundBase({ look, still }: LitProps) {
  // With reduced motion, `rest` gets the pose from the middle of the cycle, so the ring stays
  // visible without moving. Otherwise it is `false`.
  return (
    <View style={styles.ground}>
      <TintedImage source={stageLightPictures.glow} color="rgba(255,255,255,0.07)" style={styles.whiteFloor} />
      <TintedImage source={stageLightPictures.ground} color={lightColor(look)} style={styles.floor} />
      <View style={styles.floorEdge} />
      <AnimatedStagePiece look={floorRingPose} period={2600} rest={still && floorRingPose(0.5)} style={styles.ring}>
        <TintedImage source={stageLightPictures.ring} color={lightColor(look)} style={styles.fill} />
      </AnimatedStagePiece>
    </View>
  );
});

/** Sparks and sparkles in front of the slides. */
const Lights = memo(function Lights({ look, lite }: { look: StageLook; lite: boolean }) {
  // The period is a group's React key, so no two groups may have the same one. The two sparkles
  // are drawn with `lite` as well.
  return (
    <View style={styles.lights}>
      {(lite ? FEW_SPARKS : SPARKS).map((group) => (
        <Sparks key={group.period} {...group} look={look} />
      ))}
      <Sparkle left={300} top={96} size={10} opacity={0.55} />
      <Sparkle left={84} top={132} size={8} opacity={0.5} />
    </View>
  );
});

/** The lamps on the podium, along which a light seems to run. */
const Lamps = memo(function Lamps({
  look,
  still,
  pos,
  drag,
  glides,
}: LitProps & Pick<CarouselState, 'pos' | 'drag' | 'glides'>) {
  // This opacity is on the parent of the three rows and multiplies with the fade of each row. The
  // lamps can thus dim as a whole during a turn without disturbing the running light.
  const lampStyle = useAnimatedStyle(() => ({
    opacity: lampStrength(pos.value, drag.value),
    ...glideStyle(glides.value),
  }));
  return (
    <Animated.View style={[styles.lamps, WILL_CHANGE, lampStyle]}>
      {LAMP_ROWS.map(({ glow, core, ...loop }) => (
        <AnimatedStagePiece
          key={loop.delay}
          look={lampFadePose}
          {...loop}
          rest={still && ALL_LAMPS}
          style={styles.fill}
        >
          <TintedImage source={glow} color={look.vurgu} style={styles.fill} />
          <TintedImage source={core} color="#FFF4D6" style={styles.fill} />
        </AnimatedStagePiece>
      ))}
    </Animated.View>
  );
});

/** The lamps without animation, all about equally bright. */
const ALL_LAMPS = { opacity: 0.75 };

/**
 * The second delay is half of the 6000 ms period, so the torches move half a cycle apart. At a
 * width of 60 they cover 92 to 152 and 238 to 298, which mirrors them around the middle at 195.
 */
const Torches = memo(function Torches({ look }: { look: StageLook }) {
  return (
    <View style={styles.lights}>
      <Torch x={92} delay={0} look={look} />
      <Torch x={238} delay={3000} look={look} />
    </View>
  );
});

interface TorchProps {
  x: number;
  delay: number;
  look: StageLook;
}

/**
 * The `torch` style sets the transform origin at the bottom centre, so a rotation or scale in the
 * pose leaves the foot of the beam in place.
 */
const Torch = ({ x, delay, look }: TorchProps) => (
  <AnimatedStagePiece look={torchPose} period={6000} delay={delay} style={[styles.torch, { left: x }]}>
    <TintedImage source={stageLightPictures.torch} color={lightColor(look)} style={styles.fill} />
  </AnimatedStagePiece>
);

/**
 * `sparks` holds x, y and size for each spark, in carousel coordinates. The list must not be
 * empty, or the box worked out from it becomes infinite, and the x values must differ because they
 * are the keys.
 */
interface SparksProps {
  period: number;
  delay: number;
  sparks: number[][];
  look: StageLook;
}

function Sparks({ period, delay, sparks, look }: SparksProps) {
  // These four values form the smallest box around the group, so the animated view is no larger
  // than it needs to be. The first group of `SPARKS` gives left 62, top 22, right 142 and bottom
  // 74, a box of 80 by 52. Its spark at (104, 32) is then drawn at (42, 10) inside that box.
  const left = Math.min(...sparks.map(([x]) => x));
  const top = Math.min(...sparks.map(([, y]) => y));
  const right = Math.max(...sparks.map(([x, , size]) => x + size));
  const bottom = Math.max(...sparks.map(([, y, size]) => y + size));
  // The shadow has no blur and spreads by the spark's own size, so a spark of 4 gets a solid halo
  // that makes it 12 across.
  return (
    <AnimatedStagePiece
      look={sparkPose}
      period={period}
      delay={delay}
      style={abs(left, top, right - left, bottom - top)}
    >
      {sparks.map(([x, y, size]) => (
        <View
          key={x}
          style={{
            ...abs(x - left, y - top, size, size),
            borderRadius: size / 2,
            backgroundColor: look.vurgu,
            boxShadow: `0 0 0 ${size}px ${tint(look, 0.35)}`,
          }}
        />
      ))}
    </AnimatedStagePiece>
  );
}

/**
 * Shows the kind as it comes from `rozetOf`. Unlike the badge on a card, it keeps 'SESLİ', because
 * no second label for voice is shown here.
 */
function Badge({ rozet, look }: { rozet: GameBadgeKind; look: StageLook }) {
  if (rozet === 'POPÜLER') {
    return (
      <Grad colors={['#F5C542', '#F5A524']} deg={90} style={[styles.chip, styles.gold]}>
        <IconFlame />
        <Text style={[styles.badgeText, styles.goldText]}>{rozet}</Text>
      </Grad>
    );
  }
  const color = look.vurgu;
  return (
    <View style={[styles.chip, { backgroundColor: tint(look, 0.22), borderColor: tint(look, 0.65) }]}>
      {rozet === 'YAKINDA' ? <IconLock color={color} /> : null}
      {rozet === 'SESLİ' ? <IconMic color={color} /> : null}
      {rozet === 'YENİ' ? <IconStar color={color} /> : null}
      <Text style={[styles.badgeText, { color }]}>{rozet}</Text>
    </View>
  );
}

interface ArrowsProps {
  look: StageLook;
  step: (delta: number) => void;
}

/** The two arrows that turn the ring. A tap on either side of the middle slide does the same. */
const Arrows = memo(function Arrows({ look, step }: ArrowsProps) {
  // Gives two elements for each direction: a wide invisible zone and the visible button. The zone
  // comes first, so the button lies on top and receives its own taps. Screen readers and keyboard
  // focus skip the zone, since it would repeat what the labelled button does.
  return ([-1, 1] as const).map((delta) => {
    // This word picks the zone's style, the edge the button is attached to and the way the chevron
    // points, so the names `leftZone` and `rightZone` must keep this pattern.
    const dir = delta < 0 ? 'left' : 'right';
    return [
      <Pressable
        key={`zone ${dir}`}
        aria-hidden
        focusable={false}
        quick
        onPress={() => step(delta)}
        style={styles[`${dir}Zone`]}
      />,
      <StageButton
        key={dir}
        accessibilityLabel={delta < 0 ? 'Önceki oyun' : 'Sonraki oyun'}
        hitSlop={6}
        quick
        onPress={() => step(delta)}
        heldOpacity={0.8}
        heldScale={0.94}
        style={[styles.arrow, { [dir]: 6, backgroundColor: tint(look, 0.14) }]}
      >
        <Grad
          colors={['rgba(255,255,255,0.18)', 'rgba(255,255,255,0.04)']}
          style={[styles.arrowFace, { borderColor: tint(look, 0.5) }]}
        >
          <View style={styles.arrowShine} />
          <IconChevron dir={dir} />
        </Grad>
      </StageButton>,
    ];
  });
});

interface CarouselDotsProps {
  games: readonly GameKey[];
  carousel: Pick<CarouselState, 'index' | 'select'>;
}

/**
 * Reads just two fields, but `memo` compares the `carousel` object as a whole, so a new object
 * re-renders the dots even if both fields are unchanged.
 */
export const CarouselDots = memo(function CarouselDots({ games, carousel: { index, select } }: CarouselDotsProps) {
  return (
    <View style={styles.dots}>
      {games.map((game, gameIndex) => {
        // The selected dot grows from 7 to 24 wide and takes its game's accent colour.
        const selected = gameIndex === index;
        return (
          <Pressable
            key={game}
            accessibilityRole="button"
            accessibilityLabel={GAMES[game].name}
            {...toggleButtonProps(selected)}
            hitSlop={DOT_SLOP}
            quick
            onPress={() => select(gameIndex)}
            style={styles.dotButton}
          >
            <View style={[styles.place, selected && { width: 24, backgroundColor: STAGE_LOOK[game].vurgu }]} />
          </Pressable>
        );
      })}
    </View>
  );
});

/**
 * Extends the 16 high button to a touch height of 44. The sides get just 2, because neighbouring
 * buttons touch and a larger value would reach further into the next dot.
 */
const DOT_SLOP = { top: 14, bottom: 14, left: 2, right: 2 };

/**
 * Has the same top and height as `middle`. The zones end at 118 and start again at 272, so they
 * leave 120 to 270 to the button that opens the game. `as const` keeps 'absolute' from widening to
 * `string`, which the style types wouldn't accept.
 */
const zoneStyle = { position: 'absolute', top: 30, height: 190 } as const;
/**
 * The decorative layers set `pointerEvents: 'none'`, so touches pass through the slides, lights
 * and chips to the buttons.
 */
const styles = StyleSheet.create({
  touch: { marginHorizontal: -MARGIN, paddingHorizontal: MARGIN },
  section: { width: DESIGN_W, height: CAROUSEL_H, marginTop: 6, marginHorizontal: -MARGIN, transformOrigin: '50% 0%' },
  // This view has its own stacking context, so the slides' levels place them only above or below each other.
  slides: { ...StyleSheet.absoluteFill, zIndex: 0, pointerEvents: 'none' },
  slide: abs(75, 30, SLIDE_W, SLIDE_H),
  turning: { width: SLIDE_W, height: SLIDE_H, transformOrigin: '50% 100%' },
  fill: { position: 'absolute', left: 0, top: 0, width: '100%', height: '100%' },

  ground: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
  whiteFloor: abs(0, 196, 390, 88),
  floor: abs(60, 196, 270, 94),
  floorEdge: { ...abs(14, 204, 362, 76), borderRadius: 38, borderWidth: 1, borderColor: 'rgba(255,255,255,0.07)' },
  ring: abs(40, 204, 310, 78),

  lights: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
  torch: { position: 'absolute', top: 20, width: 60, height: 210, transformOrigin: '50% 100%' },
  lamps: { position: 'absolute', ...LAMP_ROW_BOX, pointerEvents: 'none' },

  chips: {
    position: 'absolute',
    top: 0,
    left: 0,
    right: 0,
    flexDirection: 'row',
    justifyContent: 'center',
    gap: 6,
    pointerEvents: 'none',
  },
  chip: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 5,
    height: 24,
    paddingHorizontal: 10,
    borderRadius: 12,
    borderWidth: 1,
  },
  category: { backgroundColor: 'rgba(255,255,255,0.08)', borderColor: 'rgba(255,255,255,0.14)' },
  dot: { width: 6, height: 6, borderRadius: 3 },
  categoryText: { color: 'rgba(255,255,255,0.88)', fontSize: 10, fontWeight: '900', letterSpacing: 1.4 },
  badgeText: { fontSize: 10, fontWeight: '900', letterSpacing: 1.1 },
  gold: { borderColor: 'rgba(255, 236, 170, 0.75)' },
  goldText: { color: '#3B2A06' },

  middle: abs(120, 30, 150, 190),
  leftZone: { ...zoneStyle, left: 0, width: 118 },
  rightZone: { ...zoneStyle, left: 272, width: 118 },
  arrow: {
    position: 'absolute',
    top: 96,
    width: 54,
    height: 54,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 27,
  },
  arrowFace: {
    width: 46,
    height: 46,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 23,
    borderWidth: 1,
  },
  arrowShine: { position: 'absolute', top: 0, left: 8, right: 8, height: 1, backgroundColor: 'rgba(255,255,255,0.35)' },

  dots: { flexDirection: 'row', justifyContent: 'center', height: 16, marginTop: 2 },
  dotButton: { height: 16, justifyContent: 'center', paddingHorizontal: 3 },
  place: { width: 7, height: 6, borderRadius: 3, backgroundColor: 'rgba(255,255,255,0.28)' },
});
