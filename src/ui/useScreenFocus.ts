import { NavigationContext, type NavigationProp, type ParamListBase } from '@react-navigation/native';
import {
  type DependencyList,
  type EffectCallback,
  useCallback,
  useContext,
  useEffect,
  useLayoutEffect,
  useSyncExternalStore,
} from 'react';

type Screen = NavigationProp<ParamListBase> | undefined;

function onFocusChange(screen: Screen, changed: () => void): () => void {
  const stops = [screen?.addListener('focus', changed), screen?.addListener('blur', changed)];
  return () => {
    for (const stop of stops) stop?.();
  };
}

/**
 * Whether the screen around is in front; `alone` where there is none. Draws the caller at each step to another screen,
 * unless it isn't `wanted`.
 */
export function useScreenFocus(alone: boolean, wanted = true): boolean {
  const screen = useContext(NavigationContext);
  const subscribe = useCallback((changed: () => void) => onFocusChange(screen, changed), [screen]);
  const isFocused = () => wanted && (screen ? screen.isFocused() : alone);
  return useSyncExternalStore(subscribe, isFocused, isFocused);
}

/**
 * An effect that runs while the screen around is in front, or where there is none. It draws nothing: a step to another
 * screen would else draw the one that is being covered.
 */
export function useWhileInFront(effect: EffectCallback, inputs: DependencyList): void {
  const screen = useContext(NavigationContext);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the caller names what the effect depends on
  useEffect(
    () =>
      runWhile(
        () => screen?.isFocused() ?? true,
        (look) => onFocusChange(screen, look),
        effect,
      ),
    [screen, ...inputs],
  );
}

/**
 * The same for what the player finds when they come back: it runs before they see the screen again. The tabs count as one
 * screen, since a tap on those behind the chosen one must find them ready.
 */
export function useWhileInSight(effect: EffectCallback, inputs: DependencyList): void {
  const own = useContext(NavigationContext);
  const screen = own?.getParent() ?? own;
  // biome-ignore lint/correctness/useExhaustiveDependencies: the caller names what the effect depends on
  useLayoutEffect(
    () =>
      runWhile(
        () => screen?.isFocused() ?? true,
        (look) => onNewFront(look, own),
        effect,
      ),
    [own, screen, ...inputs],
  );
}

/** Runs the effect for as long as `isOn` holds; `watch` calls back when that may have changed. Gives what ends it all. */
export function runWhile(
  isOn: () => boolean,
  watch: (look: () => void) => () => void,
  effect: EffectCallback,
): () => void {
  let runs = false;
  let end: ReturnType<EffectCallback>;
  const turn = (on: boolean) => {
    if (on === runs) return;
    runs = on;
    if (on) end = effect();
    else end?.();
  };
  const look = () => turn(isOn());
  look();
  const stop = watch(look);
  return () => {
    stop();
    turn(false);
  };
}

const watchers = new Map<() => void, Screen>();
/**
 * Calls back before the first picture of each screen that comes to the front. In a tab behind the chosen one it does so right
 * after that, so that the player doesn't wait for what takes another tap to be seen.
 */
export function onNewFront(look: () => void, tab: Screen): () => void {
  watchers.set(look, tab);
  return () => void watchers.delete(look);
}

const isBehind = (tab: Screen): boolean => tab?.getParent()?.isFocused() === true && !tab.isFocused();

let isUnseen = false;

/**
 * Whether the player sees a change on this screen happen. On one that has just come to the front, or lies behind the chosen
 * tab, it is no news.
 */
export const isWatched = (screen: Screen): boolean => !isUnseen && !isBehind(screen);

/** Tells that another screen has come to the front. The navigator's own events may come after its first picture. */
export function noteNewFront(): void {
  isUnseen = true;
  // What the watchers change is drawn in the same go.
  queueMicrotask(() => {
    isUnseen = false;
  });
  for (const [look, tab] of watchers) if (!isBehind(tab)) look();
  setTimeout(() => {
    // Whoever has looked before finds nothing new.
    for (const look of watchers.keys()) look();
  }, 0);
}
