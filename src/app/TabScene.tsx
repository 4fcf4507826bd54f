import { type ReactNode, startTransition, useCallback, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { type LayoutChangeEvent, type StyleProp, StyleSheet, type ViewStyle } from 'react-native';
import Animated, { type SharedValue, useAnimatedStyle, useSharedValue } from 'react-native-reanimated';
import { whenIdle } from '../core/whenIdle';
import { drawLevel } from '../ui/drawLevel';
import { ScreenWait } from '../ui/lazyScreen';

/** Lets the navigator move a scene without re-rendering it. */
export interface SceneHandle {
  /** Opacity, 0 or 1. */
  o: SharedValue<number>;
  /** Horizontal offset. */
  x: SharedValue<number>;
  visible: boolean;
  /** Whether the scene is visible and laid out, with its content. */
  ready: boolean;
  /** Whether the scene has been ready before. Showing it again takes no time. */
  shownBefore: boolean;
  /** Scenes of a higher level cover the others. */
  setVisible: (visible: boolean, level?: number) => void;
}

interface TabSceneProps {
  routeKey: string;
  order: number;
  focused: boolean;
  register: (routeKey: string, handle: SceneHandle | null) => void;
  onReady: (routeKey: string) => void;
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
}

/** The level of the current scene, or of the one that is about to be shown. */
export const IN_FRONT = 2;

/** Milliseconds for which the first screen has the phone to itself. */
const FIRST_SCREEN_MS = 900;
const NEXT_SCENE_MS = 250;

/** One tab's screen. It is built once and stays mounted. While hidden, it is neither laid out nor drawn. */
export function TabScene({ routeKey, order, focused, register, onReady, style, children }: TabSceneProps) {
  const [{ visible, level }, show] = useState({ visible: focused, level: focused ? IN_FRONT : 0 });
  const o = useSharedValue(focused ? 1 : 0);
  const x = useSharedValue(0);
  const laidOut = useRef(false);
  const waits = useRef(false);
  const built = useBuilt(visible, order);

  const [handle] = useState<SceneHandle>(() => ({
    o,
    x,
    visible: focused,
    ready: false,
    shownBefore: false,
    setVisible(nowVisible, nowLevel) {
      handle.visible = nowVisible;
      if (!nowVisible) {
        laidOut.current = false;
        handle.ready = false;
        o.value = 0;
      }
      show((now) => {
        const next = { visible: nowVisible, level: nowLevel ?? now.level };
        return next.visible === now.visible && next.level === now.level ? now : next;
      });
    },
  }));

  const look = useCallback(() => {
    handle.ready = handle.visible && laidOut.current && !waits.current;
    if (!handle.ready) return;
    handle.shownBefore = true;
    onReady(routeKey);
  }, [handle, onReady, routeKey]);

  useLayoutEffect(() => {
    register(routeKey, handle);
    return () => register(routeKey, null);
  }, [register, routeKey, handle]);

  useEffect(() => {
    if (level > 0 && handle.ready) onReady(routeKey);
  }, [level, handle, onReady, routeKey]);

  const onLayout = ({ nativeEvent }: LayoutChangeEvent) => {
    // A layout event may arrive after the scene has been hidden again.
    laidOut.current = handle.visible && nativeEvent.layout.width > 0;
    look();
  };
  /** While its code loads, a scene contains only a placeholder, which isn't worth switching to. */
  const onWait = useCallback(
    (nowWaits: boolean) => {
      waits.current = nowWaits;
      look();
    },
    [look],
  );

  const placed = useAnimatedStyle(() => ({ opacity: o.value, transform: [{ translateX: x.value }] }));
  return (
    <Animated.View
      needsOffscreenAlphaCompositing
      // Touches and screen readers follow the navigator's focus, which changes a moment after the tab on the screen.
      // Until then, no touch is meant for the old tab.
      pointerEvents={focused && level === IN_FRONT ? 'auto' : 'none'}
      aria-hidden={!focused}
      onLayout={onLayout}
      style={[StyleSheet.absoluteFill, style, drawLevel(level), placed, !visible && styles.cold]}
    >
      {built && <ScreenWait value={onWait}>{children}</ScreenWait>}
    </Animated.View>
  );
}

/**
 * Returns whether the screen is built. The tabs behind the first one are built one at a time once the phone is idle, or
 * as soon as they are opened.
 */
function useBuilt(visible: boolean, order: number): boolean {
  const [built, setBuilt] = useState(visible);
  useEffect(() => {
    if (built) return;
    return whenIdle(() => startTransition(() => setBuilt(true)), FIRST_SCREEN_MS + NEXT_SCENE_MS * order);
  }, [built, order]);
  if (visible && !built) setBuilt(true);
  return built || visible;
}

const styles = StyleSheet.create({
  cold: { display: 'none' },
});
