/*
 * Draws a splash layer that takes over from the phone's splash screen and stays until the app is
 * ready. The layer first waits until its logo is drawn and its position is measured, or until a
 * time limit passes. Only then does it hide the phone's splash screen and let the motion hooks
 * run. Once `ready` is also true, the motion can end the splash, and `onHidden` tells the parent.
 */
import { useEffect, useRef, useState } from 'react';
import { Image, StatusBar, StyleSheet, View } from 'react-native';
import Animated from 'react-native-reanimated';
import Svg, { Circle, Defs, RadialGradient, Stop } from 'react-native-svg';
import { AppSplash } from '../platform/appSplash';
import { getScreenHeight } from '../platform/screenHeight';
import { useSplashDotMotion, useSplashMotion } from './splashMotion';

/** The same colour as the phone's own splash screen, to hide the transition from one to the other. */
const BACKGROUND = '#1B2A4A';
const LOGO = require('../assets/brand/splash_logo.webp');

const HALO_SIZE = 380;
const LOGO_SIZE = 288;
const DOT_SIZE = 8;
/**
 * Limits the wait for the logo and the measurement, so that a missing event can't leave the
 * phone's splash screen up forever.
 */
const MAX_WAIT_MS = 1500;
/**
 * Maximum distance to move the logo to where the phone's splash screen showed it. A larger distance means that the app
 * has another layout than that screen, such as a split window, and the logo stays in place.
 */
const MAX_SHIFT = 80;

export interface BootSplashProps {
  /** Whether the app has started and can be shown. */
  ready: boolean;
  onHidden: () => void;
}

/** Continues the phone's own splash screen, and shows that the app is alive while it starts. */
export function BootSplash({ ready, onHidden }: BootSplashProps) {
  const layer = useRef<View>(null);
  const [isLogoDrawn, setLogoDrawn] = useState(false);
  // Null until the layer has been measured. 0 is a valid result and counts as measured.
  const [shift, setShift] = useState<number | null>(null);
  const [isOverdue, setOverdue] = useState(false);
  // Never goes back to false, because none of its inputs is ever reset.
  const hasStarted = isOverdue || (isLogoDrawn && shift !== null);
  const motion = useSplashMotion(hasStarted, hasStarted && ready, onHidden);

  useEffect(() => {
    const timer = setTimeout(() => setOverdue(true), MAX_WAIT_MS);
    return () => {
      clearTimeout(timer);
      // Covers an unmount before the start, when the effect below hasn't hidden the phone's splash
      // screen yet.
      AppSplash.hide();
    };
  }, []);
  useEffect(() => {
    if (hasStarted) AppSplash.hide();
  }, [hasStarted]);

  // Finds how far the layer's centre is from the screen's centre. On a screen 800 high, a layer
  // with top 24 and height 776 has its centre at 412, so the logo moves by -12, which is up. In a
  // lower half with top 400 and height 400, the distance is -200, so the shift is 0.
  function measure() {
    layer.current?.measureInWindow((_x, top, _width, height) => {
      const distance = Math.round(getScreenHeight() / 2 - (top + height / 2));
      setShift(Math.abs(distance) < MAX_SHIFT ? distance : 0);
    });
  }

  // `collapsable={false}` keeps a native view on Android for `measureInWindow` to measure. Once
  // the app is ready, touches pass through the layer to the screens below, even while it is still
  // visible. A logo that fails to load counts as drawn, so the splash needn't wait for the time
  // limit.
  return (
    <Animated.View
      ref={layer}
      collapsable={false}
      onLayout={measure}
      style={[StyleSheet.absoluteFill, styles.layer, { pointerEvents: ready ? 'none' : 'auto' }, motion.layer]}
    >
      <StatusBar translucent backgroundColor="transparent" barStyle="light-content" />
      <View style={[styles.centre, { transform: [{ translateY: shift ?? 0 }] }]}>
        <Animated.View style={[styles.halo, motion.halo]}>
          <Halo />
        </Animated.View>
        <Animated.View style={motion.logo}>
          <Image
            source={LOGO}
            style={styles.logo}
            fadeDuration={0}
            accessibilityLabel="Pavra Okey"
            onLoad={() => setLogoDrawn(true)}
            onError={() => setLogoDrawn(true)}
          />
        </Animated.View>
        <Animated.View style={[styles.dots, motion.dots]}>
          {[0, 1, 2].map((index) => (
            <Dot key={index} place={index} clock={motion.clock} />
          ))}
        </Animated.View>
      </View>
    </Animated.View>
  );
}

function Halo() {
  return (
    <Svg width={HALO_SIZE} height={HALO_SIZE}>
      <Defs>
        <RadialGradient id="splashHalo" cx="50%" cy="50%" r="50%">
          <Stop offset="0" stopColor="#5B7FC7" stopOpacity={0.55} />
          <Stop offset="0.55" stopColor="#5B7FC7" stopOpacity={0.18} />
          <Stop offset="1" stopColor="#5B7FC7" stopOpacity={0} />
        </RadialGradient>
      </Defs>
      <Circle cx={HALO_SIZE / 2} cy={HALO_SIZE / 2} r={HALO_SIZE / 2} fill="url(#splashHalo)" />
    </Svg>
  );
}

/**
 * A component of its own, so that each dot calls the motion hook once instead of the parent
 * calling it in a loop.
 */
function Dot({ place, clock }: { place: number; clock: ReturnType<typeof useSplashMotion>['clock'] }) {
  return <Animated.View style={[styles.dot, useSplashDotMotion(place, clock)]} />;
}

/**
 * The halo is larger than the logo's box, so its offsets are negative: (288 - 380) / 2 = -46
 * centres it.
 */
const styles = StyleSheet.create({
  layer: { backgroundColor: BACKGROUND, alignItems: 'center', justifyContent: 'center', overflow: 'hidden' },
  centre: { width: LOGO_SIZE, height: LOGO_SIZE, alignItems: 'center', justifyContent: 'center' },
  halo: {
    position: 'absolute',
    left: (LOGO_SIZE - HALO_SIZE) / 2,
    top: (LOGO_SIZE - HALO_SIZE) / 2,
    width: HALO_SIZE,
    height: HALO_SIZE,
  },
  logo: { width: LOGO_SIZE, height: LOGO_SIZE },
  dots: { position: 'absolute', top: LOGO_SIZE / 2 + 118, flexDirection: 'row', gap: 9 },
  dot: { width: DOT_SIZE, height: DOT_SIZE, borderRadius: DOT_SIZE / 2, backgroundColor: '#FFFFFF' },
});
