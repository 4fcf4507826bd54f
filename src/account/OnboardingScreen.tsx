/*
 * Shows a horizontal pager of four full-width slides and reports through `onDone` how the player
 * left it. The scroll offset `scrollX` is the shared source of the motion: the backdrop, texts,
 * dots and button derive their styles from it in worklets, so a swipe animates without rendering
 * React again. Beside it, the React state `current` holds the whole slide number and controls what
 * is discrete: sounds, disabled buttons, labels and which scenes are active. `lastT`, derived from
 * `scrollX`, runs from 0 to 1 between the third and fourth slides and turns the round next button
 * into the wide start button. Each way out goes through `leave`, which ignores repeated calls and
 * delays `onDone` briefly.
 */
import { useEffect, useRef, useState } from 'react';
import { StatusBar, StyleSheet, View } from 'react-native';
import Animated, {
  Easing,
  interpolate,
  interpolateColor,
  runOnUI,
  type SharedValue,
  scrollTo,
  useAnimatedProps,
  useAnimatedReaction,
  useAnimatedRef,
  useAnimatedScrollHandler,
  useAnimatedStyle,
  useDerivedValue,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';
import Svg, { Circle, Defs, Path, RadialGradient, Stop } from 'react-native-svg';
import { scheduleOnRN } from 'react-native-worklets';
import { useAppContent } from '../core/content';
import { playUiSfx } from '../core/sounds';
import { buzz } from '../core/store/prefs';
import { useScreenSize } from '../platform/screenSize';
import { AppGradient } from '../ui/AppGradient';
import { AppLogo, ScalePress } from '../ui/Buttons';
import { Text } from '../ui/boxedText';
import { ConfettiBurst } from '../ui/ConfettiBurst';
import { column, useColumnWidth } from '../ui/column';
import { useAppSafeArea } from '../ui/insets';
import { Pressable } from '../ui/Pressable';
import { useDecorReduced } from '../ui/reducedMotion';
import { useLoopClock } from './onboardingMotion';
import { ChipsScene, LeagueScene, SocialScene, TableScene } from './onboardingScenes';

/**
 * A signed-in player always leaves with 'continue'. Otherwise the start button on the last slide
 * gives 'register', while skipping and the sign-in link give 'login'. Only 'login' leaves without
 * confetti.
 */
export type OnboardingExit = 'continue' | 'register' | 'login';

interface Slide {
  key: string;
  accent: string;
  wash: string;
  sound: 'ob1' | 'ob2' | 'ob3' | 'ob4';
  /**
   * Typed after one scene, so every scene has to accept the same props.
   */
  Scene: typeof TableScene;
}

/** In the same order as the onboarding texts of the app's content. */
const SLIDES: readonly Slide[] = [
  {
    key: 'table',
    accent: '#FF6A5C',
    wash: '#3A1E3F',
    sound: 'ob1',
    Scene: TableScene,
  },
  {
    key: 'chips',
    accent: '#FFC542',
    wash: '#3B2C12',
    sound: 'ob2',
    Scene: ChipsScene,
  },
  {
    key: 'social',
    accent: '#8C7CFF',
    wash: '#221E4A',
    sound: 'ob3',
    Scene: SocialScene,
  },
  {
    key: 'league',
    accent: '#36C2A0',
    wash: '#0F3434',
    sound: 'ob4',
    Scene: LeagueScene,
  },
];

const LAST_INDEX = SLIDES.length - 1;
/**
 * One colour per slide, in slide order. The colour interpolations list their four stops by hand as
 * 0, 1, 2 and 3 widths, and `lastT` starts at 2 widths, so a change in the number of slides has to
 * be made there too.
 */
const ACCENTS = SLIDES.map((slide) => slide.accent);
const WASHES = SLIDES.map((slide) => slide.wash);
const BUTTON_SIZE = 66;
/** Usable screen height below which a slide's text has a smaller font size, to keep its last line above the button. */
const SHORT_SCREEN_HEIGHT = 700;
/** Heights of the logo row, the slide's text and the bar with the button. */
const LOGO_ROW_HEIGHT = { short: 56, tall: 70 };
const COPY_HEIGHT = { short: 172, tall: 220 };
const BAR_HEIGHT = 118;
/** A scene that would be smaller than this is left out. In a low window, there is space only for the text. */
const MIN_SCENE_SIZE = 80;

/**
 * Insets don't count as usable height. A screen 740 high with insets of 47 and 34 leaves 659 and
 * is short, although 740 itself is above the limit.
 */
const isShort = (height: number, { top, bottom }: { top: number; bottom: number }) =>
  height - top - bottom < SHORT_SCREEN_HEIGHT;
/**
 * Circumference of the progress ring, about 182. The 29 has to equal the `r` of the circles in
 * `NextButton`, or the ring would no longer fill in exact quarters.
 */
const RING_LENGTH = 2 * Math.PI * 29;

/**
 * The wrapper lets a worklet set `strokeDashoffset` through `animatedProps`.
 */
const AnimatedCircle = Animated.createAnimatedComponent(Circle);

interface OnboardingScreenProps {
  /**
   * Chooses the exits and the start label, and hides the sign-in link when true.
   */
  authed: boolean;
  /**
   * Called at most once per mount, 120 or 900 ms after the player chooses to leave.
   */
  onDone: (exit: OnboardingExit) => void;
}

/** The intro: four slides, animated by the scroll position. `useGateScreen` decides when to show it. */
export function OnboardingScreen({ authed, onDone }: OnboardingScreenProps) {
  const { width, height } = useScreenSize();
  const insets = useAppSafeArea();
  const reduced = useDecorReduced();
  const pager = useAnimatedRef<Animated.ScrollView>();
  const scrollX = useSharedValue(0);
  // Set in two places: by `next` as soon as the button is pressed, and by the reaction below once
  // a scroll has settled on a page.
  const [current, setCurrent] = useState(0);
  // 0 until the first layout. From then on each page gets the pager's measured height, which gives
  // `justifyContent` a space to centre the slide in.
  const [pagerHeight, setPagerHeight] = useState(0);
  const { leaving, burst, leave } = useExit(onDone);
  const intro = useEntrance(reduced);
  const texts = useAppContent((content) => content.marketing.onboarding);
  useSlideSounds(current, leaving);

  // Stays 0 through the first three slides. With a width of 400, an offset of 1000 gives (1000 -
  // 800) / 400 = 0.5, and 1200 gives 1.
  const lastT = useDerivedValue(() => clamp01((scrollX.value - 2 * width) / width));
  const onScroll = useAnimatedScrollHandler((event) => {
    scrollX.value = event.contentOffset.x;
  });
  // React Native Web doesn't report the end of a swipe. Assume that it has ended when a page is within 1 px of the
  // middle, and make that page the current one.
  useAnimatedReaction(
    () => {
      // With a width of 400, an offset of 799.5 rounds to page 2 and is 0.5 px away, so the result
      // is 2. An offset of 600 also rounds to page 2, but is 200 px away and gives -1, meaning
      // between pages.
      const page = Math.round(scrollX.value / width);
      return Math.abs(scrollX.value - page * width) < 1 ? page : -1;
    },
    (page, before) => {
      // The reaction runs on the UI thread, so the React setter has to be scheduled on the JS
      // thread. Comparing with the previous result avoids a call for each scroll event near the
      // same page.
      if (page >= 0 && page !== before) scheduleOnRN(setCurrent, page);
    },
  );
  const form = isShort(height, insets) ? 'short' : 'tall';
  const top = insets.top + LOGO_ROW_HEIGHT[form];
  // What is left for the scene after the fixed rows. For a 390 by 844 screen with insets of 47 and
  // 34, `top` is 117 and 844 - 117 - 34 - 220 - 118 leaves 355, so the width limit of 335.4
  // decides the scene's size. For a window 400 high without insets, 400 - 56 - 16 - 172 - 118
  // leaves 38, and the scene is left out.
  const maxSceneHeight = height - top - Math.max(insets.bottom, 16) - COPY_HEIGHT[form] - BAR_HEIGHT;
  const sceneSize = Math.min(0.86 * width, 0.42 * height, 380, maxSceneHeight);
  const finish = () => leave(authed ? 'continue' : 'register');

  // Moves one slide on, or ends the intro from the last one. `current` changes before the scroll
  // starts, so the labels and disabled states don't wait for the animation to settle.
  function next() {
    if (current === LAST_INDEX) return finish();
    const target = current + 1;
    setCurrent(target);
    runOnUI(() => {
      'worklet';
      // `scrollTo` works on the animated ref from the UI thread, hence `runOnUI`. The resulting
      // scroll events update `scrollX`, so a press animates the slides just as a swipe does.
      scrollTo(pager, target * width, 0, true);
    })();
  }

  const introStyle = useAnimatedStyle(() => ({
    opacity: intro.value,
    transform: [{ translateY: (1 - intro.value) * 30 }],
  }));
  // The skip button fades out while the sign-in link fades in. A view with opacity 0 can still be
  // pressed, so both are also disabled through `current`.
  const skipStyle = useAnimatedStyle(() => ({
    opacity: 1 - lastT.value,
    transform: [{ translateY: -10 * lastT.value }],
  }));
  const signInStyle = useAnimatedStyle(() => ({
    opacity: lastT.value,
    transform: [{ translateY: (1 - lastT.value) * 16 }],
  }));

  // A scene is active on the current slide and its direct neighbours: with `current` at 1, scenes
  // 0 to 2 are active and scene 3 is not. The top row uses "box-none", so a swipe that starts
  // between the logo and the skip button passes through to what lies beneath. The confetti is
  // mounted only once `burst` has left 0.
  return (
    <View style={styles.screen}>
      <StatusBar barStyle="light-content" />
      <Backdrop scrollX={scrollX} width={width} height={height} still={reduced} />

      <Animated.ScrollView
        ref={pager}
        horizontal
        pagingEnabled
        // Makes the view focusable. Otherwise only some browsers let the keyboard scroll it.
        tabIndex={0}
        bounces={false}
        overScrollMode="never"
        showsHorizontalScrollIndicator={false}
        scrollEventThrottle={16}
        onScroll={onScroll}
        onLayout={(event) => setPagerHeight(event.nativeEvent.layout.height)}
        style={styles.pager}
      >
        {SLIDES.map((slide, index) => (
          <View
            key={slide.key}
            style={[styles.page, { width, paddingTop: top }, pagerHeight > 0 && { height: pagerHeight }]}
          >
            {sceneSize >= MIN_SCENE_SIZE && (
              <View aria-hidden style={[styles.scene, { height: sceneSize + 20 }]}>
                <slide.Scene
                  index={index}
                  scrollX={scrollX}
                  width={width}
                  size={sceneSize}
                  active={!reduced && Math.abs(current - index) <= 1}
                />
              </View>
            )}
            <SlideCopy slide={slide} text={texts[index]} index={index} scrollX={scrollX} width={width} />
          </View>
        ))}
      </Animated.ScrollView>

      <Animated.View style={[styles.top, { paddingTop: insets.top + 8 }, introStyle]} pointerEvents="box-none">
        <AppLogo width={form === 'short' ? 62 : 86} />
        <Animated.View style={skipStyle}>
          <Pressable
            accessibilityRole="button"
            accessibilityLabel="Tanıtımı atla"
            hitSlop={12}
            disabled={current === LAST_INDEX}
            style={styles.skip}
            onPress={() => leave(authed ? 'continue' : 'login')}
          >
            <Text style={styles.skipText}>Atla</Text>
          </Pressable>
        </Animated.View>
      </Animated.View>

      <Animated.View style={[styles.bottom, { paddingBottom: Math.max(insets.bottom, 16) + 8 }, introStyle]}>
        <View style={styles.bar}>
          <Dots scrollX={scrollX} width={width} lastT={lastT} />
          <NextButton
            scrollX={scrollX}
            width={width}
            lastT={lastT}
            onLast={current === LAST_INDEX}
            shimmering={current === LAST_INDEX && !reduced}
            label={authed ? 'Hadi Oynayalım 🎉' : 'Hemen Başla 🎉'}
            onPress={next}
          />
        </View>
        {!authed && (
          <Animated.View style={signInStyle}>
            <Pressable
              accessibilityRole="button"
              hitSlop={10}
              disabled={current !== LAST_INDEX}
              style={styles.signIn}
              onPress={() => leave('login')}
            >
              <Text style={styles.signInText}>
                Zaten hesabın var mı? <Text style={styles.signInStrong}>Giriş yap</Text>
              </Text>
            </Pressable>
          </Animated.View>
        )}
      </Animated.View>

      {burst > 0 && (
        <ConfettiBurst
          burstKey={burst}
          count={56}
          spread={1.15}
          origin={{ x: width / 2, y: height - insets.bottom - 90 }}
        />
      )}
    </View>
  );
}

/**
 * Needs the 'worklet' directive because `lastT` calls it on the UI thread.
 */
function clamp01(value: number) {
  'worklet';
  return Math.min(1, Math.max(0, value));
}

/** Returns `leave`, which ends the intro. Only the first call has an effect. */
function useExit(onDone: (exit: OnboardingExit) => void) {
  // State as well as a ref: the state renders again so that `useSlideSounds` drops a pending
  // sound, while the ref changes at once and stops a second press that comes before that render.
  const [leaving, setLeaving] = useState(false);
  const [burst, setBurst] = useState(0);
  const hasLeft = useRef(false);

  function leave(exit: OnboardingExit) {
    if (hasLeft.current) return;
    // Never reset, so the intro can be left only once per mount.
    hasLeft.current = true;
    setLeaving(true);
    // True for 'continue' as well, so a signed-in player who skips also gets the confetti.
    const celebrates = exit !== 'login';
    if (celebrates) {
      setBurst((count) => count + 1);
      buzz(30);
      playUiSfx('celebrate', { volume: 0.1 });
    }
    // The longer delay leaves the confetti on screen for a moment before the owner is told.
    setTimeout(() => onDone(exit), celebrates ? 900 : 120);
  }

  return { leaving, burst, leave };
}

/**
 * Returns a value that goes from 0 to 1 in 700 ms and fades and lifts the top and bottom rows into
 * place. With reduced motion it starts at 1. If the setting is turned on midway, assigning 1
 * replaces the running animation.
 */
function useEntrance(reduced: boolean) {
  const intro = useSharedValue(reduced ? 1 : 0);
  useEffect(() => {
    intro.value = reduced ? 1 : withTiming(1, { duration: 700, easing: Easing.out(Easing.cubic) });
  }, [reduced, intro]);
  return intro;
}

/**
 * Plays a slide's sound shortly after it becomes current: after 450 ms for the first sound, after
 * 60 ms for later ones. Only the last sounded slide is remembered, so going back to an earlier
 * slide plays its sound again.
 */
function useSlideSounds(current: number, leaving: boolean) {
  const lastSoundedSlide = useRef(-1);
  useEffect(() => {
    if (leaving || lastSoundedSlide.current === current) return;
    const timer = setTimeout(
      () => {
        // Recorded when the sound plays, not when the timer starts. A slide left before its timer
        // fires therefore doesn't count as sounded.
        lastSoundedSlide.current = current;
        playUiSfx(SLIDES[current]?.sound ?? 'ob1');
      },
      lastSoundedSlide.current === -1 ? 450 : 60,
    );
    // Runs when the slide changes, when the player leaves and on unmount, so a pending sound never
    // plays over the next slide or the celebration.
    return () => clearTimeout(timer);
  }, [current, leaving]);
}

/**
 * `scrollX` is passed on as a shared value, not as a number, so that components read it inside
 * worklets and don't render for each scroll event.
 */
interface Motion {
  scrollX: SharedValue<number>;
  width: number;
}

/**
 * Layers a gradient, a half-transparent wash in the slide's colour, three glows and sixteen
 * particles. `still` stops both clocks, but the wash and the glows go on following the scroll.
 */
function Backdrop({ scrollX, width, height, still }: Motion & { height: number; still: boolean }) {
  const slowClock = useLoopClock(!still, 9000);
  const quickClock = useLoopClock(!still, 7000);
  // Blends the washes of the two slides in view: at an offset of 1.5 widths the colour is halfway
  // between the second and the third.
  const washStyle = useAnimatedStyle(() => ({
    backgroundColor: interpolateColor(scrollX.value, [0, width, 2 * width, 3 * width], WASHES),
  }));
  return (
    <View pointerEvents="none" style={[StyleSheet.absoluteFill, styles.backdrop]}>
      <AppGradient colors={['#0B1224', '#16223F', '#0B1224']} style={StyleSheet.absoluteFill} />
      <Animated.View style={[StyleSheet.absoluteFill, styles.wash, washStyle]} />
      <Orb
        color={ACCENTS[0]}
        size={1.1 * width}
        x={-0.45 * width}
        y={-0.12 * height}
        clock={slowClock}
        depth={0.08}
        scrollX={scrollX}
      />
      <Orb
        color={ACCENTS[2]}
        size={1.2 * width}
        x={0.35 * width}
        y={0.42 * height}
        clock={slowClock}
        depth={0.14}
        scrollX={scrollX}
      />
      <Orb
        color={ACCENTS[1]}
        size={0.8 * width}
        x={0.5 * width}
        y={-0.05 * height}
        clock={quickClock}
        depth={0.05}
        scrollX={scrollX}
      />
      {Array.from({ length: 16 }, (_, index) => (
        <Particle key={index} index={index} clock={quickClock} width={width} height={height} />
      ))}
    </View>
  );
}

interface OrbProps {
  color: string;
  size: number;
  x: number;
  y: number;
  clock: SharedValue<number>;
  /**
   * The share of the scroll distance by which the glow moves left. A larger value looks nearer:
   * with a width of 400, scrolling to the last slide moves a glow of depth 0.14 by 168 px and one
   * of 0.05 by 60 px.
   */
  depth: number;
  scrollX: SharedValue<number>;
}

function Orb({ color, size, x, y, clock, depth, scrollX }: OrbProps) {
  // The glow circles around its place on an ellipse, 30 px to each side and 24 px up and down.
  // Sine and cosine are the same at clock values 0 and 1, so a restart from 1 to 0 doesn't make it
  // jump.
  const style = useAnimatedStyle(() => {
    const turn = 2 * Math.PI * clock.value;
    return {
      transform: [
        { translateX: x - scrollX.value * depth + 30 * Math.sin(turn) },
        { translateY: y + 24 * Math.cos(turn) },
      ],
    };
  });
  // SVG ids are shared across a web page, so each colour gets its own: '#FF6A5C' becomes
  // `orbFF6A5C`. The '#' is removed because `url(#…)` adds its own.
  const id = `orb${color.slice(1)}`;
  return (
    <Animated.View style={[styles.corner, style]}>
      <Svg width={size} height={size} viewBox="0 0 100 100">
        <Defs>
          <RadialGradient id={id}>
            <Stop offset="0" stopColor={color} stopOpacity={0.55} />
            <Stop offset="1" stopColor={color} stopOpacity={0} />
          </RadialGradient>
        </Defs>
        <Circle cx={50} cy={50} r={50} fill={`url(#${id})`} />
      </Svg>
    </Animated.View>
  );
}

interface ParticleProps {
  index: number;
  clock: SharedValue<number>;
  width: number;
  height: number;
}

/**
 * Size, place and speed are computed from the index, not drawn at random, so a new render doesn't
 * move the particles. Index 5 gives a size of 3, an x of 71/97 of the width (265 % 97 = 71) and a
 * speed of 1.1. As 97 is prime, the sixteen x values all differ.
 */
function Particle({ index, clock, width, height }: ParticleProps) {
  const size = 2 + (index % 4);
  const x = (((53 * index) % 97) / 97) * width;
  const speed = 0.6 + 0.25 * (index % 3);
  const style = useAnimatedStyle(() => {
    // Progress of one rise, from 0 at the bottom edge to 1 at 40 px above the top. `index / 16`
    // spreads the particles out: at clock 0, number 8 is already halfway up. The opacity is 0 at
    // both ends, which hides the jump back to the bottom.
    const t = (clock.value * speed + index / 16) % 1;
    return {
      opacity: 0.7 * Math.sin(Math.PI * t),
      transform: [
        { translateX: x + 14 * Math.sin(2 * Math.PI * t + index) },
        { translateY: height - t * (height + 40) },
      ],
    };
  });
  return (
    <Animated.View
      style={[styles.corner, styles.particle, { width: size, height: size, borderRadius: size / 2 }, style]}
    />
  );
}

/** Returns the style of one text of a slide that is scrolling in or out. Each text moves at its own speed. */
function leavingStyle(pageOffset: number, width: number, fade: number, shift: number, shrink: number) {
  'worklet';
  // `pageOffset` is 0 for a centred slide and positive once it moves out to the left. At 0.5 with
  // a width of 400, the title (1.4, 0.45, 0.12) has an opacity of 0.3, a scale of 0.94 and an
  // extra shift of 90 px to the left, on top of the page's own 200.
  return {
    opacity: 1 - Math.min(1, fade * Math.abs(pageOffset)),
    transform: [{ translateX: -shift * pageOffset * width }, { scale: 1 - shrink * Math.abs(pageOffset) }],
  };
}

interface SlideCopyProps extends Motion {
  slide: Slide;
  text: { kicker: string; title: string; body: string };
  index: number;
}

function SlideCopy({ slide, text, index, scrollX, width }: SlideCopyProps) {
  const short = isShort(useScreenSize().height, useAppSafeArea());
  // Distance from the centred position in pages: with the pager on slide 1, slide 2 is at -1 and
  // slide 0 at 1.
  const pageOffset = useDerivedValue(() => (scrollX.value - index * width) / width);
  // The shift grows from kicker to title to body, so the lines drift apart during a swipe. They
  // are fully faded at offsets of about 0.63, 0.71 and 0.56, before the page has left the screen.
  const kickerStyle = useAnimatedStyle(() => leavingStyle(pageOffset.value, width, 1.6, 0.25, 0));
  const titleStyle = useAnimatedStyle(() => leavingStyle(pageOffset.value, width, 1.4, 0.45, 0.12));
  const bodyStyle = useAnimatedStyle(() => leavingStyle(pageOffset.value, width, 1.8, 0.7, 0));
  return (
    <View style={[styles.copy, short && styles.copyShort]}>
      <Animated.View style={[styles.kicker, { borderColor: `${slide.accent}88` }, kickerStyle]}>
        <View style={[styles.kickerDot, { backgroundColor: slide.accent }]} />
        <Text style={[styles.kickerText, { color: slide.accent }]}>{text.kicker}</Text>
      </Animated.View>
      <Animated.Text maxFontSizeMultiplier={1.1} style={[styles.title, short && styles.titleShort, titleStyle]}>
        {text.title}
      </Animated.Text>
      <Animated.Text maxFontSizeMultiplier={1.1} style={[styles.body, short && styles.bodyShort, bodyStyle]}>
        {text.body}
      </Animated.Text>
    </View>
  );
}

/**
 * The whole row slides left and is invisible once `lastT` reaches about 0.71, because the widening
 * button needs its space.
 */
function Dots({ scrollX, width, lastT }: Motion & { lastT: SharedValue<number> }) {
  const rowStyle = useAnimatedStyle(() => ({
    opacity: Math.max(0, 1 - 1.4 * lastT.value),
    transform: [{ translateX: -30 * lastT.value }],
  }));
  return (
    <Animated.View style={[styles.dots, rowStyle]}>
      {SLIDES.map((slide, index) => (
        <Dot key={slide.key} index={index} accent={slide.accent} scrollX={scrollX} width={width} />
      ))}
    </Animated.View>
  );
}

function Dot({ index, accent, scrollX, width }: Motion & { index: number; accent: string }) {
  const style = useAnimatedStyle(() => {
    // The dot is at its widest on its own page and at rest one page to either side. Halfway
    // between two pages both dots are 18 wide, and 18 + 18 equals 28 + 8, so the row keeps its
    // length. Without 'clamp', the width of a distant dot would fall below 0.
    const pages = [(index - 1) * width, index * width, (index + 1) * width];
    return {
      width: interpolate(scrollX.value, pages, [8, 28, 8], 'clamp'),
      opacity: interpolate(scrollX.value, pages, [0.35, 1, 0.35], 'clamp'),
      backgroundColor: interpolateColor(scrollX.value, pages, ['#FFFFFF', accent, '#FFFFFF']),
    };
  });
  return <Animated.View style={[styles.dot, style]} />;
}

interface NextButtonProps extends Motion {
  lastT: SharedValue<number>;
  onLast: boolean;
  shimmering: boolean;
  label: string;
  onPress: () => void;
}

/** The next button: a progress ring that widens into the start button on the last slide. */
function NextButton({ scrollX, width, lastT, onLast, shimmering, label, onPress }: NextButtonProps) {
  // The 48 is twice the horizontal padding of `styles.bottom`, so the two have to change together.
  const barWidth = useColumnWidth() - 48;
  const shimmer = useLoopClock(shimmering, 1700);
  // With a `barWidth` of 342, the button is 66 wide at 0, 204 at 0.5 and 342 at 1. The bar aligns
  // it to the end, so it grows to the left and the ring stays in place.
  const boxStyle = useAnimatedStyle(() => ({ width: BUTTON_SIZE + lastT.value * (barWidth - BUTTON_SIZE) }));
  const pillStyle = useAnimatedStyle(() => ({
    backgroundColor: interpolateColor(scrollX.value, [0, width, 2 * width, 3 * width], ACCENTS),
  }));
  // Gone at 0.5, just where the label starts to appear, so the arrow and the text are never
  // visible together.
  const ringStyle = useAnimatedStyle(() => ({ opacity: Math.max(0, 1 - 2 * lastT.value) }));
  const arrowStyle = useAnimatedStyle(() => ({ transform: [{ rotate: `${90 * lastT.value}deg` }] }));
  const labelStyle = useAnimatedStyle(() => ({
    opacity: interpolate(lastT.value, [0.5, 1], [0, 1], 'clamp'),
    transform: [{ scale: interpolate(lastT.value, [0.5, 1], [0.8, 1], 'clamp') }],
  }));
  // The strip travels from 120 px left of the button to 120 px beyond its full width. The pill
  // clips it, so it enters and leaves out of sight.
  const shimmerStyle = useAnimatedStyle(() => ({
    opacity: 0.28 * lastT.value,
    transform: [{ translateX: -120 + shimmer.value * (barWidth + 240) }, { skewX: '-20deg' }],
  }));
  // The dash is as long as the ring, and the offset hides the part still to come. The first slide
  // hides 3/4 of it, the second half, and the last none. `Math.min` keeps the offset from going
  // negative if the scroll passes the last page. The ring's rotation by -90 degrees makes it start
  // at the top.
  const ringProps = useAnimatedProps(() => ({
    strokeDashoffset: RING_LENGTH * (1 - Math.min(1, (scrollX.value / width + 1) / SLIDES.length)),
  }));

  // The label has the final `barWidth` from the start, even while the button is round, so its text
  // isn't laid out again as the button widens. The spoken label depends on `onLast` and so changes
  // on the press, ahead of the animation.
  return (
    <Animated.View style={[styles.next, boxStyle]}>
      <ScalePress
        activeScale={0.93}
        accessibilityLabel={onLast ? 'Hemen başla' : 'Sonraki'}
        style={styles.nextPress}
        quick={!onLast}
        onPress={onPress}
      >
        <Animated.View style={[styles.pill, pillStyle]}>
          <Animated.View pointerEvents="none" style={[styles.shimmer, shimmerStyle]} />
          <Animated.Text numberOfLines={1} style={[styles.nextLabel, { width: barWidth }, labelStyle]}>
            {label}
          </Animated.Text>
          <Animated.View style={[styles.ring, ringStyle]}>
            <Svg width={BUTTON_SIZE} height={BUTTON_SIZE}>
              <Circle cx={33} cy={33} r={29} stroke="#FFFFFF33" strokeWidth={3} fill="none" />
              <AnimatedCircle
                cx={33}
                cy={33}
                r={29}
                stroke="#FFFFFF"
                strokeWidth={3}
                strokeLinecap="round"
                fill="none"
                strokeDasharray={`${RING_LENGTH}`}
                transform="rotate(-90 33 33)"
                animatedProps={ringProps}
              />
            </Svg>
            <Animated.View style={[styles.arrow, arrowStyle]}>
              <Svg width={24} height={24} viewBox="0 0 24 24" fill="none">
                <Path
                  d="M5 12h14M13 6l6 6-6 6"
                  stroke="#FFFFFF"
                  strokeWidth={2.6}
                  strokeLinecap="round"
                  strokeLinejoin="round"
                />
              </Svg>
            </Animated.View>
          </Animated.View>
        </Animated.View>
      </ScalePress>
    </Animated.View>
  );
}

/**
 * Some numbers follow from `BUTTON_SIZE`: the arrow's 21 is (66 - 24) / 2 and the ring's centre of
 * 33 is 66 / 2. The row's height is fixed at that size too, so a new size means adjusting them as
 * well.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: '#0B1224', overflow: 'hidden' },
  // Clips the glows, which extend beyond the screen.
  backdrop: { overflow: 'hidden' },
  corner: { position: 'absolute', top: 0, left: 0 },
  wash: { opacity: 0.55 },
  particle: { backgroundColor: '#FFFFFF' },
  top: {
    ...column,
    position: 'absolute',
    top: 0,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    paddingHorizontal: 20,
  },
  skip: { paddingHorizontal: 18, paddingVertical: 9, borderRadius: 20, backgroundColor: 'rgba(255,255,255,0.14)' },
  skipText: { color: '#FFFFFF', fontSize: 14, fontWeight: '700' },
  pager: { flex: 1 },
  page: { alignItems: 'center', justifyContent: 'center' },
  scene: { width: '100%', alignItems: 'center', justifyContent: 'center' },
  copy: { alignItems: 'center', gap: 12, marginTop: 18, paddingHorizontal: 28 },
  copyShort: { gap: 7, marginTop: 4 },
  titleShort: { fontSize: 26, lineHeight: 30 },
  bodyShort: { fontSize: 13, lineHeight: 18 },
  kicker: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    paddingHorizontal: 14,
    paddingVertical: 6,
    borderRadius: 16,
    borderWidth: 1,
  },
  kickerDot: { width: 6, height: 6, borderRadius: 3 },
  kickerText: { fontSize: 11, fontWeight: '900', letterSpacing: 1.6 },
  title: { color: '#FFFFFF', fontSize: 33, lineHeight: 39, fontWeight: '900', textAlign: 'center' },
  body: { maxWidth: 340, color: 'rgba(255,255,255,0.78)', fontSize: 15, lineHeight: 22, textAlign: 'center' },
  bottom: { ...column, paddingTop: 12, paddingHorizontal: 24 },
  bar: { height: BUTTON_SIZE, flexDirection: 'row', alignItems: 'center', justifyContent: 'flex-end' },
  dots: { position: 'absolute', left: 0, flexDirection: 'row', gap: 7 },
  dot: { height: 8, borderRadius: 4 },
  next: { height: BUTTON_SIZE },
  nextPress: { flex: 1 },
  pill: { flex: 1, alignItems: 'center', justifyContent: 'center', borderRadius: BUTTON_SIZE / 2, overflow: 'hidden' },
  shimmer: { position: 'absolute', top: -10, bottom: -10, left: 0, width: 60, backgroundColor: '#FFFFFF' },
  nextLabel: { color: '#FFFFFF', fontSize: 18, fontWeight: '900', textAlign: 'center' },
  ring: { position: 'absolute', top: 0, right: 0, width: BUTTON_SIZE, height: BUTTON_SIZE },
  arrow: { position: 'absolute', top: 21, left: 21 },
  signIn: { alignSelf: 'center', marginTop: 14 },
  signInText: { color: 'rgba(255,255,255,0.78)', fontSize: 14 },
  signInStrong: { color: '#FFFFFF', fontWeight: '800' },
});
