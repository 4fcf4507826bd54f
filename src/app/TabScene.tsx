import { type ReactNode, startTransition, useCallback, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { type LayoutChangeEvent, type StyleProp, StyleSheet, type ViewStyle } from 'react-native';
import Animated, { type SharedValue, useAnimatedStyle, useSharedValue } from 'react-native-reanimated';
import { whenIdle } from '../core/whenIdle';
import { drawLevel } from '../ui/drawLevel';
import { ScreenWait } from '../ui/lazyScreen';

/** How the navigator moves one scene without drawing it anew. */
export interface SceneHandle {
  /** Opacity, 0 or 1. */
  o: SharedValue<number>;
  /** Offset to the side. */
  x: SharedValue<number>;
  visible: boolean;
  /** Laid out while shown, with its content. */
  ready: boolean;
  /** Was ready before, so that showing it again takes no time. */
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

/** The level of the scene to which the player goes, or has gone. */
export const IN_FRONT = 2;

/** The first screen has the phone for itself until it stands. */
const FIRST_SCREEN_MS = 900;
const NEXT_SCENE_MS = 250;

/** One tab's screen. It is built once and stays alive; while it isn't shown it is neither laid out nor drawn. */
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
    // A measure may come after the scene has been hidden again.
    laidOut.current = handle.visible && nativeEvent.layout.width > 0;
    look();
  };
  /** Code that is still on its way has a stand-in, and that is not worth coming here for. */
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
      // Touches and screen readers follow the navigator's focus, which comes a moment after the picture. Till then nobody
      // means the tab that is being left.
      pointerEvents={focused && level === IN_FRONT ? 'auto' : 'none'}
      aria-hidden={!focused}
      onLayout={onLayout}
      style={[StyleSheet.absoluteFill, style, drawLevel(level), placed, !visible && styles.cold]}
    >
      {built && <ScreenWait value={onWait}>{children}</ScreenWait>}
    </Animated.View>
  );
}

/** Builds the screens behind the first one as soon as the phone is idle, one at a time, or when they are asked for. */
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
