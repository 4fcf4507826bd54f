import { type ReactNode, startTransition, useCallback, useEffect, useLayoutEffect, useState } from 'react';
import { type LayoutChangeEvent, type StyleProp, StyleSheet, type ViewStyle } from 'react-native';
import Animated, { type SharedValue, useAnimatedStyle, useSharedValue } from 'react-native-reanimated';
import { whenIdle } from '../core/whenIdle';
import { BlankScreenListenerContext } from '../ui/lazyScreen';
import { zLevelStyle } from '../ui/zLevelStyle';

/** Lets the navigator move a scene without re-rendering it. */
export interface TabSceneHandle {
  /** Opacity, 0 or 1. */
  opacity: SharedValue<number>;
  /** Horizontal offset. */
  offsetX: SharedValue<number>;
  visible: boolean;
  laidOut: boolean;
  /** Whether the scene has nothing to show yet, not even a spinner. */
  blank: boolean;
  /** Whether the scene has been ready before. It then needs less time to appear. */
  shownBefore: boolean;
  /** Scenes of a higher level cover the others. */
  setVisible: (visible: boolean, level?: number) => void;
}

interface TabSceneProps {
  routeKey: string;
  order: number;
  focused: boolean;
  register: (routeKey: string, handle: TabSceneHandle | null) => void;
  onReady: (routeKey: string) => void;
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
}

/** The level of the current scene, or of the one that is about to be shown. */
export const FRONT_TAB_SCENE_LEVEL = 2;

/** Minimum milliseconds before unopened tabs are built, so the first screen has the phone to itself. */
const FIRST_SCREEN_MS = 900;
const SCENE_INTERVAL_MS = 250;

/** One tab's screen. It is built once and stays mounted. While hidden, it is neither laid out nor drawn. */
export function TabScene({ routeKey, order, focused, register, onReady, style, children }: TabSceneProps) {
  const [{ visible, level }, show] = useState({ visible: focused, level: focused ? FRONT_TAB_SCENE_LEVEL : 0 });
  const o = useSharedValue(focused ? 1 : 0);
  const x = useSharedValue(0);
  const isBuilt = useIsBuilt(visible, order);

  const [handle] = useState<TabSceneHandle>(() => ({
    opacity: o,
    offsetX: x,
    visible: focused,
    laidOut: false,
    blank: false,
    shownBefore: false,
    setVisible(nowVisible, nowLevel) {
      handle.visible = nowVisible;
      if (!nowVisible) {
        handle.laidOut = false;
        o.value = 0;
      }
      show((now) => {
        const next = { visible: nowVisible, level: nowLevel ?? now.level };
        return next.visible === now.visible && next.level === now.level ? now : next;
      });
    },
  }));

  const reportIfReady = useCallback(() => {
    if (!handle.visible || !handle.laidOut || handle.blank) return;
    handle.shownBefore = true;
    onReady(routeKey);
  }, [handle, onReady, routeKey]);

  useLayoutEffect(() => {
    register(routeKey, handle);
    return () => register(routeKey, null);
  }, [register, routeKey, handle]);

  useEffect(() => {
    if (level > 0) reportIfReady();
  }, [level, reportIfReady]);

  const onLayout = ({ nativeEvent }: LayoutChangeEvent) => {
    // A layout event may arrive after the scene has been hidden again.
    handle.laidOut = handle.visible && nativeEvent.layout.width > 0;
    reportIfReady();
  };
  const onBlank = useCallback(
    (isBlank: boolean) => {
      handle.blank = isBlank;
      reportIfReady();
    },
    [handle, reportIfReady],
  );

  const sceneStyle = useAnimatedStyle(() => ({ opacity: o.value, transform: [{ translateX: x.value }] }));
  return (
    <Animated.View
      needsOffscreenAlphaCompositing
      // A new tab may appear before the navigator focuses it. Until then, neither tab takes touches. Otherwise a touch
      // could go through the new tab to the old one below it. Screen readers, too, reach only the focused tab.
      pointerEvents={focused && level === FRONT_TAB_SCENE_LEVEL ? 'auto' : 'none'}
      aria-hidden={!focused}
      onLayout={onLayout}
      style={[StyleSheet.absoluteFill, style, zLevelStyle(level), sceneStyle, !visible && styles.cold]}
    >
      {isBuilt && <BlankScreenListenerContext value={onBlank}>{children}</BlankScreenListenerContext>}
    </Animated.View>
  );
}

/** Returns whether the screen is built. Tabs that the player hasn't opened yet are built once the phone is idle. */
function useIsBuilt(visible: boolean, order: number): boolean {
  const [isBuilt, setBuilt] = useState(visible);
  useEffect(() => {
    if (isBuilt) return;
    return whenIdle(() => startTransition(() => setBuilt(true)), FIRST_SCREEN_MS + SCENE_INTERVAL_MS * order);
  }, [isBuilt, order]);
  if (visible && !isBuilt) setBuilt(true);
  return isBuilt || visible;
}

const styles = StyleSheet.create({
  cold: { display: 'none' },
});
