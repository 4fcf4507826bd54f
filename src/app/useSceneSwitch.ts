import { useCallback, useEffect, useRef } from 'react';
import { Easing, type SharedValue, withTiming } from 'react-native-reanimated';
import { scheduleOnUI } from 'react-native-worklets';
import { useDecorReduced } from '../ui/reducedMotion';
import { useWhileFocused } from '../ui/useScreenFocus';
import { IN_FRONT, type SceneHandle } from './TabScene';

const SHIFT = 24;
const IN = { duration: 210, easing: Easing.out(Easing.cubic) };
const HIDE_AFTER_MS = IN.duration + 60;
/**
 * Without a slide, the new scene still needs a frame or two to appear. Hiding the old one sooner would leave a blank.
 */
const HIDE_STILL_MS = 50;
/**
 * Maximum milliseconds to wait for the layout of a scene that was shown before. Not every phone reports its layout again.
 */
const AGAIN_MS = 120;
/** Maximum milliseconds to wait for the layout of a new scene. */
const FIRST_TIME_MS = 450;

/** Shows the new scene at once, slightly to the side, and slides it into place. */
function switchScenes(o: SharedValue<number>, x: SharedValue<number>, from: number) {
  'worklet';
  o.value = 1;
  x.value = from;
  if (from !== 0) x.value = withTiming(0, IN);
}

/** Switches from one tab's scene to another. The new one is laid out invisibly above the old one, then shown. */
export function useSceneSwitch(routes: readonly { key: string }[], index: number) {
  const reduced = useDecorReduced();
  const latest = useRef({ routes, reduced });
  latest.current = { routes, reduced };
  const scenes = useRef(new Map<string, SceneHandle>()).current;
  const shown = useRef(index);
  const pending = useRef<number | null>(null);
  const hideTimer = useRef<ReturnType<typeof setTimeout>>(undefined);
  const commitTimer = useRef<ReturnType<typeof setTimeout>>(undefined);
  /** Whether the tabs were visible in the last frame. */
  const inSight = useRef(false);
  useWhileFocused(() => {
    inSight.current = true;
    return () => {
      inSight.current = false;
    };
  }, []);

  const sceneAt = useCallback((place: number) => scenes.get(latest.current.routes[place]?.key), [scenes]);

  const hideOthers = useCallback(() => {
    latest.current.routes.forEach((_, place) => {
      if (place !== shown.current && place !== pending.current) sceneAt(place)?.setVisible(false);
    });
  }, [sceneAt]);

  const commit = useCallback(
    (next: number) => {
      const target = sceneAt(next);
      if (!target) return;
      const previous = shown.current;
      const animated = !latest.current.reduced && next !== previous;
      pending.current = null;
      clearTimeout(commitTimer.current);
      if (next !== previous) {
        shown.current = next;
        const from = animated ? Math.sign(next - previous) * SHIFT : 0;
        scheduleOnUI(switchScenes, target.o, target.x, from);
      }
      clearTimeout(hideTimer.current);
      hideTimer.current = setTimeout(hideOthers, animated ? HIDE_AFTER_MS : HIDE_STILL_MS);
    },
    [sceneAt, hideOthers],
  );

  const switchTo = useCallback(
    (next: number) => {
      if (next === (pending.current ?? shown.current)) return;
      const target = sceneAt(next);
      if (!target) return;
      pending.current = next;
      latest.current.routes.forEach((_, place) => {
        const scene = sceneAt(place);
        // A scene from an earlier switch may still be visible and must not cover the one being left now.
        if (scene?.visible && scene !== target) scene.setVisible(true, place === shown.current ? 1 : 0);
      });
      target.setVisible(true, IN_FRONT);
      if (!inSight.current) {
        // The tabs are covered by another screen. On return, the player finds this tab there and sees no change.
        shown.current = next;
        target.o.value = 1;
      }
      clearTimeout(commitTimer.current);
      const stopWaiting = () => {
        target.laidOut = true;
        // A blank scene calls `onReady` once it has something to show.
        if (!target.blank) commit(next);
      };
      commitTimer.current = setTimeout(stopWaiting, target.shownBefore ? AGAIN_MS : FIRST_TIME_MS);
    },
    [sceneAt, commit],
  );

  const onReady = useCallback(
    (routeKey: string) => {
      const next = pending.current;
      if (next !== null && latest.current.routes[next]?.key === routeKey) commit(next);
    },
    [commit],
  );

  const register = useCallback(
    (routeKey: string, handle: SceneHandle | null) => {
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
