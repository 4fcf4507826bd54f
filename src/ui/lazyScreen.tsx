import { NavigationContext } from '@react-navigation/native';
import {
  type ComponentType,
  createContext,
  createElement,
  type FunctionComponent,
  useContext,
  useEffect,
  useLayoutEffect,
  useState,
} from 'react';
import { ActivityIndicator, StyleSheet, View, type ViewStyle } from 'react-native';
import { loadCodeWithRetry } from '../core/loadCodeWithRetry';
import { LAZY_LOAD_DELAY_MS, whenIdle } from '../core/whenIdle';
import { reloadOutdatedPage } from '../platform/outdatedPage';
import { LoadingSpinnerWithRetry } from './EmptyList';
import { PageHeader, type PageHeaderNavigationProp } from './PageHeader';
import { colors, radii } from './theme';

export type LazyComponentType<Props> = FunctionComponent<Props> & {
  /** Loads the screen before it is opened. */
  fetch: () => Promise<void>;
};

/**
 * Creates a screen whose code is loaded when it is first mounted, and that renders at once if the code has been fetched
 * before. Call this once, at the top of a module. React's own `lazy` would delay the screen by up to 300 ms and never
 * retry a failed download.
 */
// biome-ignore lint/suspicious/noExplicitAny: a screen may take any props
export const lazyScreen = <Props = any>(load: () => Promise<ComponentType<Props>>): LazyComponentType<Props> =>
  lazily(load, Loading);

/** Like `lazyScreen`, for a screen that lets the one below it show through. */
// biome-ignore lint/suspicious/noExplicitAny: a screen may take any props
export const lazySheet = <Props = any>(load: () => Promise<ComponentType<Props>>): LazyComponentType<Props> =>
  lazily(load, LoadingSheet);

/**
 * Like `lazyScreen`, for something that isn't a whole screen. Until it has loaded, it shows `StandIn`, or nothing if
 * that is omitted.
 */
// biome-ignore lint/suspicious/noExplicitAny: an overlay may take any props
export const lazyOverlay = <Props = any>(
  load: () => Promise<ComponentType<Props>>,
  StandIn: ComponentType<Props & StandInProps> = Nothing,
): LazyComponentType<Props> => lazily(load, StandIn);

/** Like `lazyScreen`, for a component that is mounted before it has anything to show. It loads when the app is idle. */
// biome-ignore lint/suspicious/noExplicitAny: an overlay may take any props
export const lazyComponentWhenIdle = <Props = any>(
  load: () => Promise<ComponentType<Props>>,
): LazyComponentType<Props> => lazily(load, Nothing, LAZY_LOAD_DELAY_MS);

export interface StandInProps {
  /** Retries now, without waiting for the next automatic attempt. */
  onRetry: () => void;
}

function lazily<Props>(
  load: () => Promise<ComponentType<Props>>,
  StandIn: ComponentType<Props & StandInProps>,
  delay?: number,
): LazyComponentType<Props> {
  let Loaded: ComponentType<Props> | undefined;
  let loading: Promise<void> | undefined;
  /** The number of mounted components that are waiting for the code. */
  let waitingCount = 0;
  const tryToLoad = async () => {
    try {
      return await load();
    } catch (error) {
      // The code may be missing because the browser's page is outdated. Reload the page then, but only if this screen
      // is mounted, since the player may be waiting for it. Code that is fetched ahead and overlays without a `StandIn`
      // load unnoticed.
      if (waitingCount > 0 && StandIn !== Nothing) void reloadOutdatedPage();
      throw error;
    }
  };
  const fetch = () => {
    loading ??= loadCodeWithRetry(tryToLoad).then((component) => {
      Loaded = component;
    });
    return loading;
  };

  function Lazy(props: Props) {
    const [isLoaded, setLoaded] = useState(Loaded !== undefined);
    useEffect(() => {
      if (isLoaded) return;
      waitingCount += 1;
      let isOpen = true;
      const fetchAndShow = () => void fetch().then(() => isOpen && setLoaded(true));
      const cancel = delay === undefined ? fetchAndShow() : whenIdle(fetchAndShow, delay);
      return () => {
        waitingCount -= 1;
        isOpen = false;
        cancel?.();
      };
    }, [isLoaded]);
    const retry = () => {
      tryToLoad().then(
        (component) => {
          Loaded = component;
          setLoaded(true);
        },
        () => undefined,
      );
    };
    return Loaded ? (
      createElement(Loaded as ComponentType<object>, props as object)
    ) : (
      <StandIn {...props} onRetry={retry} />
    );
  }
  return Object.assign(Lazy, { fetch });
}

/**
 * Loads screens one after another while the app is idle, so that they open at once later. Returns a function that stops
 * this.
 */
export function fetchScreensWhenIdle(screens: readonly Pick<LazyComponentType<unknown>, 'fetch'>[]): () => void {
  let cancel = () => {};
  let isStopped = false;
  const fetchFrom = (index: number) => {
    if (isStopped || index >= screens.length) return;
    cancel = whenIdle(() => void screens[index].fetch().then(() => fetchFrom(index + 1)), 200);
  };
  fetchFrom(0);
  return () => {
    isStopped = true;
    cancel();
  };
}

/** A callback for loading screens. They call it with true while they are blank, and then with false. */
export const BlankScreenListenerContext = createContext<(isBlank: boolean) => void>(() => {});

interface LoadingProps extends Partial<StandInProps> {
  /** Handles the back button of a page that isn't a screen of its own. A screen can simply be closed. */
  onBack?: () => void;
  style?: ViewStyle;
}

/**
 * Shows a spinner only after 300 ms. Most screens load faster, and a spinner that only flashes makes them feel slower.
 */
export function Loading({ onRetry, onBack, style }: LoadingProps) {
  const [isLate, setLate] = useState(false);
  const reportBlank = useContext(BlankScreenListenerContext);
  useLayoutEffect(() => {
    if (isLate) return;
    reportBlank(true);
    return () => reportBlank(false);
  }, [isLate, reportBlank]);
  useEffect(() => {
    const timer = setTimeout(() => setLate(true), 300);
    return () => clearTimeout(timer);
  }, []);
  if (!isLate) return <View style={styles.screen} />;
  return (
    <View style={[styles.screen, style]}>
      <WayBack onBack={onBack} />
      <View style={styles.loading}>
        {onRetry ? (
          <LoadingSpinnerWithRetry title="Sayfa yüklenemedi" onRetry={onRetry} style={styles.card} />
        ) : (
          <ActivityIndicator color={colors.primary} size="large" />
        )}
      </View>
    </View>
  );
}

/** A loading page that lets the screen below show through. */
export const LoadingSheet = ({ onRetry, onBack }: LoadingProps) => (
  <Loading onRetry={onRetry} onBack={onBack} style={styles.veil} />
);

/**
 * A back button for a page that is still loading. Tabs have none, because the player can use the tab bar. Gates have
 * none either, because the player can't leave them.
 */
function WayBack({ onBack }: Pick<LoadingProps, 'onBack'>) {
  const screen = useContext(NavigationContext);
  if (onBack) return <PageHeader title="" navigation={{ canGoBack: () => true, goBack: onBack, navigate: onBack }} />;
  if (screen?.getState().type !== 'stack') return null;
  return <PageHeader title="" navigation={screen as PageHeaderNavigationProp} />;
}

const Nothing = () => null;

const styles = StyleSheet.create({
  screen: { flex: 1 },
  loading: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  card: { paddingVertical: 24, borderRadius: radii.xl, backgroundColor: colors.bg },
  veil: { backgroundColor: 'rgba(18,28,51,0.88)' },
});
