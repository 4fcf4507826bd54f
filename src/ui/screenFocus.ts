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

function onFocusChange(screen: Screen, listener: () => void): () => void {
  const stops = [screen?.addListener('focus', listener), screen?.addListener('blur', listener)];
  return () => {
    for (const stop of stops) stop?.();
  };
}

/**
 * Whether the surrounding screen is focused, or `fallback` if there is none. Re-renders the caller whenever that
 * changes. If `wanted` is false, it always returns false and causes no re-renders.
 */
export function useIsScreenFocused(fallback: boolean, wanted = true): boolean {
  const screen = useContext(NavigationContext);
  const subscribe = useCallback((listener: () => void) => onFocusChange(screen, listener), [screen]);
  const isFocused = () => wanted && (screen ? screen.isFocused() : fallback);
  return useSyncExternalStore(subscribe, isFocused, isFocused);
}

/**
 * Runs an effect while the surrounding screen is focused, or always if there is none. It doesn't re-render the caller,
 * because that would delay the screen that is opening above it.
 */
export function useWhileFocused(effect: EffectCallback, inputs: DependencyList): void {
  const screen = useContext(NavigationContext);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the caller names what the effect depends on
  useEffect(
    () =>
      runEffectWhile(
        () => screen?.isFocused() ?? true,
        (listener) => onFocusChange(screen, listener),
        effect,
      ),
    [screen, ...inputs],
  );
}

/**
 * Like `useWhileFocused`, but when the player comes back, the effect runs before they see the screen again. All tabs
 * count as one screen, since the unselected ones have to be ready when they are tapped.
 */
export function useWhileUncovered(effect: EffectCallback, inputs: DependencyList): void {
  const own = useContext(NavigationContext);
  const screen = own?.getParent() ?? own;
  // biome-ignore lint/correctness/useExhaustiveDependencies: the caller names what the effect depends on
  useLayoutEffect(
    () =>
      runEffectWhile(
        () => screen?.isFocused() ?? true,
        (listener) => onScreenSwitch(listener, own),
        effect,
      ),
    [own, screen, ...inputs],
  );
}

/**
 * Runs the effect while `isOn` returns true. `watch` calls its callback whenever that may have changed. Returns a
 * function that ends the effect and stops watching.
 */
export function runEffectWhile(
  isOn: () => boolean,
  watch: (update: () => void) => () => void,
  effect: EffectCallback,
): () => void {
  let isRunning = false;
  let end: ReturnType<EffectCallback>;
  const setRunning = (on: boolean) => {
    if (on === isRunning) return;
    isRunning = on;
    if (on) end = effect();
    else end?.();
  };
  const update = () => setRunning(isOn());
  update();
  const stop = watch(update);
  return () => {
    stop();
    setRunning(false);
  };
}

const listeners = new Map<() => void, Screen>();
/**
 * Calls the listener twice whenever another screen comes to the front: before the first frame of that screen and
 * shortly after the first call. All tabs count as one screen. Pass `tab` if the listener belongs to a tab. If another
 * tab is selected when the tabs come to the front, the first call is skipped, since the player can't see the listener's
 * tab yet. Returns a function that removes the listener.
 */
export function onScreenSwitch(listener: () => void, tab: Screen): () => void {
  listeners.set(listener, tab);
  return () => void listeners.delete(listener);
}

const isBehind = (tab: Screen): boolean => tab?.getParent()?.isFocused() === true && !tab.isFocused();

/** Whether a screen that has just got the focus is being updated before the player sees its first frame. */
let isUnseen = false;

/**
 * Whether the player sees a change on this screen as it happens, provided that no other screen covers it. They don't if
 * the screen has only just got the focus, or if it is an unselected tab.
 */
export const isChangeVisibleOnScreen = (screen: Screen): boolean => !isUnseen && !isBehind(screen);

/**
 * Tells the listeners that another screen has got the focus. The navigator's own events may arrive too late, after the
 * first frame of that screen.
 */
export function notifyScreenSwitchListeners(): void {
  isUnseen = true;
  // By the time this microtask runs, React has rendered the changes that the listeners make below.
  queueMicrotask(() => {
    isUnseen = false;
  });
  for (const [listener, tab] of listeners) if (!isBehind(tab)) listener();
  setTimeout(() => {
    // Some listeners have already been called above. A second call does no harm.
    for (const listener of listeners.keys()) listener();
  }, 0);
}
