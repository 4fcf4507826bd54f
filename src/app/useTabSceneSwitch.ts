import { useCallback, useEffect, useRef } from 'react';
import { Easing, type SharedValue, withTiming } from 'react-native-reanimated';
import { scheduleOnUI } from 'react-native-worklets';
import { useDecorReduced } from '../ui/reducedMotion';
import { useWhileFocused } from '../ui/screenFocus';
import { FRONT_TAB_SCENE_LEVEL, type TabSceneHandle } from './TabScene';

const SHIFT = 24;
const SLIDE_IN = { duration: 210, easing: Easing.out(Easing.cubic) };
const HIDE_DELAY_MS = SLIDE_IN.duration + 60;
/**
 * Milliseconds until the old scene is hidden if the new one doesn't slide in. The new scene needs a frame or two to
 * appear, and without the old one the player would see a blank page until then.
 */
const REDUCED_HIDE_DELAY_MS = 50;
/** Maximum milliseconds to wait for the layout of a scene that was shown before. The phone may not report it again. */
const KNOWN_SCENE_TIMEOUT_MS = 120;
/** Maximum milliseconds to wait for the layout of a new scene. */
const NEW_SCENE_TIMEOUT_MS = 450;

/** Shows the new scene at once. Unless `from` is 0, it begins that far to the side and slides into place. */
function switchScenes(o: SharedValue<number>, x: SharedValue<number>, from: number) {
  'worklet';
  o.value = 1;
  x.value = from;
  if (from !== 0) x.value = withTiming(0, SLIDE_IN);
}

/** Switches from one tab's scene to another. The new one is laid out invisibly above the old one, then shown. */
export function useTabSceneSwitch(routes: readonly { key: string }[], index: number) {
  const reduced = useDecorReduced();
  const latest = useRef({ routes, reduced });
  latest.current = { routes, reduced };
  const scenes = useRef(new Map<string, TabSceneHandle>()).current;
  const shownIndex = useRef(index);
  const pendingIndex = useRef<number | null>(null);
  const hideTimer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const commitTimer = useRef<ReturnType<typeof setTimeout>>(undefined);
  /**
   * Whether the tabs were the top screen before the current change. If the screen above them closes and another tab
   * opens at the same time, this is still false.
   */
  const isInSight = useRef(false);
  useWhileFocused(() => {
    isInSight.current = true;
    return () => {
      isInSight.current = false;
    };
  }, []);

  const sceneAt = useCallback((sceneIndex: number) => scenes.get(latest.current.routes[sceneIndex]?.key), [scenes]);

  const hideOthers = useCallback(() => {
    latest.current.routes.forEach((_, sceneIndex) => {
      if (sceneIndex !== shownIndex.current && sceneIndex !== pendingIndex.current)
        sceneAt(sceneIndex)?.setVisible(false);
    });
  }, [sceneAt]);

  const commit = useCallback(
    (next: number) => {
      const target = sceneAt(next);
      if (!target) return;
      const previous = shownIndex.current;
      const animated = !latest.current.reduced && next !== previous;
      pendingIndex.current = null;
      clearTimeout(commitTimer.current);
      if (next !== previous) {
        shownIndex.current = next;
        const from = animated ? Math.sign(next - previous) * SHIFT : 0;
        scheduleOnUI(switchScenes, target.opacity, target.offsetX, from);
      }
      clearTimeout(hideTimer.current);
      hideTimer.current = setTimeout(hideOthers, animated ? HIDE_DELAY_MS : REDUCED_HIDE_DELAY_MS);
    },
    [sceneAt, hideOthers],
  );

  const switchTo = useCallback(
    (next: number) => {
      if (next === (pendingIndex.current ?? shownIndex.current)) return;
      const target = sceneAt(next);
      if (!target) return;
      pendingIndex.current = next;
      latest.current.routes.forEach((_, sceneIndex) => {
        const scene = sceneAt(sceneIndex);
        // A scene from an earlier switch may still be visible. It must not cover the scene that the player is leaving
        // now.
        if (scene?.visible && scene !== target) scene.setVisible(true, sceneIndex === shownIndex.current ? 1 : 0);
      });
      target.setVisible(true, FRONT_TAB_SCENE_LEVEL);
      if (!isInSight.current) {
        // Another screen covers the tabs, so the switch needs no animation. When the player returns, the new tab is
        // already there.
        shownIndex.current = next;
        target.opacity.value = 1;
      }
      clearTimeout(commitTimer.current);
      const stopWaiting = () => {
        target.laidOut = true;
        // A blank scene calls `onReady` once it has something to show.
        if (!target.blank) commit(next);
      };
      commitTimer.current = setTimeout(stopWaiting, target.shownBefore ? KNOWN_SCENE_TIMEOUT_MS : NEW_SCENE_TIMEOUT_MS);
    },
    [sceneAt, commit],
  );

  const onReady = useCallback(
    (routeKey: string) => {
      const next = pendingIndex.current;
      if (next !== null && latest.current.routes[next]?.key === routeKey) commit(next);
    },
    [commit],
  );

  const register = useCallback(
    (routeKey: string, handle: TabSceneHandle | null) => {
      if (handle) scenes.set(routeKey, handle);
      else scenes.delete(routeKey);
    },
    [scenes],
  );

  useEffect(
    () => () => {
      clearTimeout(hideTimer.current);
      clearTimeout(commitTimer.current);
    },
    [],
  );

  return { switchTo, register, onReady };
}
