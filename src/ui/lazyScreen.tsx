import {
  type ComponentType,
  type LazyExoticComponent,
  lazy,
  type ReactNode,
  Suspense,
  useEffect,
  useState,
} from 'react';
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { colors } from './theme';
import { whenIdle } from './whenIdle';

const LONGEST_PAUSE_MS = 8000;

export type LazyScreen<Props> = LazyExoticComponent<ComponentType<Props>> & {
  /** Loads the screen before it is opened. */
  fetch: () => Promise<unknown>;
};

/**
 * A screen whose code is loaded when it is first opened. Call it once, at the top of a module. A screen that can't be
 * had now is asked for again until it comes: React would remember the first failure for ever.
 */
// biome-ignore lint/suspicious/noExplicitAny: a screen may take any props
export function lazyScreen<Props = any>(load: () => Promise<ComponentType<Props>>): LazyScreen<Props> {
  let loading: Promise<{ default: ComponentType<Props> }> | undefined;
  const fetch = () => {
    loading ??= untilLoaded(load).then((screen) => ({ default: screen }));
    return loading;
  };
  return Object.assign(lazy(fetch), { fetch });
}

async function untilLoaded<Result>(load: () => Promise<Result>): Promise<Result> {
  for (let pause = 400; ; pause = Math.min(pause * 2, LONGEST_PAUSE_MS)) {
    try {
      return await load();
    } catch (error) {
      if (__DEV__) console.warn('A screen did not load and is asked for again.', error);
      await new Promise((resolve) => setTimeout(resolve, pause));
    }
  }
}

/** Loads screens one after another while nothing else is going on, so that they open at once. */
export function fetchWhenIdle(screens: readonly Pick<LazyScreen<unknown>, 'fetch'>[]): () => void {
  let cancel = () => {};
  let stopped = false;
  const next = (index: number) => {
    if (stopped || index >= screens.length) return;
    cancel = whenIdle(() => void screens[index].fetch().then(() => next(index + 1)), 200);
  };
  next(0);
  return () => {
    stopped = true;
    cancel();
  };
}

/** Stands in for a screen until its code is there. */
export const ScreenSuspense = ({ children }: { children: ReactNode }) => (
  <Suspense fallback={<Loading />}>{children}</Suspense>
);

/** Most screens are there within a blink, and a spinner that only flashes makes them feel slower. */
function Loading() {
  const [late, setLate] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setLate(true), 300);
    return () => clearTimeout(timer);
  }, []);
  return <View style={styles.loading}>{late ? <ActivityIndicator color={colors.accent} size="large" /> : null}</View>;
}

const styles = StyleSheet.create({
  loading: { flex: 1, alignItems: 'center', justifyContent: 'center' },
});
