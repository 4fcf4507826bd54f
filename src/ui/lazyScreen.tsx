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
import { untilLoaded } from '../core/untilLoaded';
import { FIRST_TAP_MS, whenIdle } from '../core/whenIdle';
import { reloadOutdatedPage } from '../platform/outdatedPage';
import { ListToCome } from './EmptyList';
import { PageHeader, type PageNavigation } from './PageHeader';
import { colors, radii } from './theme';

export type LazyScreen<Props> = FunctionComponent<Props> & {
  /** Loads the screen before it is opened. */
  fetch: () => Promise<void>;
};

/**
 * A screen whose code is loaded when it is first opened, and drawn at once where it has been fetched before. Call this once,
 * at the top of a module. React's own `lazy` would hold such a screen back for 300 ms and remember a failed download for
 * ever.
 */
// biome-ignore lint/suspicious/noExplicitAny: a screen may take any props
export const lazyScreen = <Props = any>(load: () => Promise<ComponentType<Props>>): LazyScreen<Props> =>
  lazily(load, Loading);

/** The same for a screen that lets the one below it show through. */
// biome-ignore lint/suspicious/noExplicitAny: a screen may take any props
export const lazySheet = <Props = any>(load: () => Promise<ComponentType<Props>>): LazyScreen<Props> =>
  lazily(load, LoadingSheet);

/** The same for what lies over a screen: nothing stands in for it until it is there, unless somebody waits for it. */
// biome-ignore lint/suspicious/noExplicitAny: an overlay may take any props
export const lazyOverlay = <Props = any>(
  load: () => Promise<ComponentType<Props>>,
  StandIn: ComponentType<Props & StandInProps> = Nothing,
): LazyScreen<Props> => lazily(load, StandIn);

/** For what is on duty all the time and has nothing to show at the start. */
// biome-ignore lint/suspicious/noExplicitAny: an overlay may take any props
export const lazyWatcher = <Props = any>(load: () => Promise<ComponentType<Props>>): LazyScreen<Props> =>
  lazily(load, Nothing, FIRST_TAP_MS);

export interface StandInProps {
  /** Doesn't wait for the next try. */
  onRetry: () => void;
}

function lazily<Props>(
  load: () => Promise<ComponentType<Props>>,
  StandIn: ComponentType<Props & StandInProps>,
  delay?: number,
): LazyScreen<Props> {
  let Loaded: ComponentType<Props> | undefined;
  let loading: Promise<void> | undefined;
  /** How many places on the screen wait for the code. */
  let waiting = 0;
  const tryToLoad = async () => {
    try {
      return await load();
    } catch (error) {
      // Don't interrupt the player for screens that are fetched ahead or for overlays that nobody waits for.
      if (waiting > 0 && StandIn !== Nothing) void reloadOutdatedPage();
      throw error;
    }
  };
  const fetch = () => {
    loading ??= untilLoaded(tryToLoad).then((component) => {
      Loaded = component;
    });
    return loading;
  };

  function Lazy(props: Props) {
    const [isThere, setThere] = useState(Loaded !== undefined);
    useEffect(() => {
      if (isThere) return;
      waiting += 1;
      let isOpen = true;
      const come = () => void fetch().then(() => isOpen && setThere(true));
      const cancel = delay === undefined ? come() : whenIdle(come, delay);
      return () => {
        waiting -= 1;
        isOpen = false;
        cancel?.();
      };
    }, [isThere]);
    const retry = () => {
      tryToLoad().then(
        (component) => {
          Loaded = component;
          setThere(true);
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

/** Told when a screen inside begins and ends waiting for its code. */
export const ScreenWait = createContext<(waits: boolean) => void>(() => {});

interface LoadingProps extends Partial<StandInProps> {
  /** Leads back where no screen is left with it. */
  onBack?: () => void;
  style?: ViewStyle;
}

/** Most screens are there within a blink, and a spinner that only flashes makes them feel slower. */
export function Loading({ onRetry, onBack, style }: LoadingProps) {
  const [late, setLate] = useState(false);
  const tell = useContext(ScreenWait);
  useLayoutEffect(() => {
    tell(true);
    return () => tell(false);
  }, [tell]);
  useEffect(() => {
    const timer = setTimeout(() => setLate(true), 300);
    return () => clearTimeout(timer);
  }, []);
  if (!late) return <View style={styles.screen} />;
  return (
    <View style={[styles.screen, style]}>
      <WayBack onBack={onBack} />
      <View style={styles.loading}>
        {onRetry ? (
          <ListToCome title="Sayfa yüklenemedi" onRetry={onRetry} style={styles.card} />
        ) : (
          <ActivityIndicator color={colors.primary} size="large" />
        )}
      </View>
    </View>
  );
}

/** For what doesn't hide the screen below. */
export const LoadingSheet = ({ onRetry, onBack }: LoadingProps) => (
  <Loading onRetry={onRetry} onBack={onBack} style={styles.veil} />
);

/** Where the page's own will be. A tab is left by the bar below it, and a gate not at all. */
function WayBack({ onBack }: Pick<LoadingProps, 'onBack'>) {
  const screen = useContext(NavigationContext);
  if (onBack) return <PageHeader title="" navigation={{ canGoBack: () => true, goBack: onBack, navigate: onBack }} />;
  if (screen?.getState().type !== 'stack') return null;
  return <PageHeader title="" navigation={screen as PageNavigation} />;
}

const Nothing = () => null;

const styles = StyleSheet.create({
  screen: { flex: 1 },
  loading: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  card: { paddingVertical: 24, borderRadius: radii.xl, backgroundColor: colors.bg },
  veil: { backgroundColor: 'rgba(18,28,51,0.88)' },
});
