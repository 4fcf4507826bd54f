import { DefaultTheme, NavigationContainer } from '@react-navigation/native';
import type { NativeStackNavigationOptions } from '@react-navigation/native-stack';
import { type ComponentProps, memo, useEffect, useLayoutEffect, useSyncExternalStore } from 'react';
import { navigationRef } from '../core/navigation';
import type { RootStackParamList, RouteName } from '../core/routes';
import { whenIdle } from '../core/whenIdle';
import { resetBrowserHistory } from '../platform/backButton';
import { fetchScreensWhenIdle, lazyComponentWhenIdle, lazyOverlay, lazyScreen } from '../ui/lazyScreen';
import { useHasGamePill } from '../ui/pillInset';
import { notifyScreenSwitchListeners } from '../ui/screenFocus';
import { colors } from '../ui/theme';
import { isDevGalleryRequested } from './gallery/galleryAddress';
import { gateScreensToPreload, useComplianceUpkeep, useGateScreen } from './gates';
import { linking } from './linking';
import { MenuMusic } from './MenuMusic';
import { createScreenStack } from './screenStack';
import { screenOptions, screens, screensToFetch } from './screens';

/** The gallery of the app's widgets, for developers. Left out of production builds. */
const GalleryPage = __DEV__ ? lazyScreen(() => import('./gallery/DevGallery').then((file) => file.DevGallery)) : null;

/** Shows the gate that the player still has to pass, or the app itself. */
export function RootNavigator() {
  useComplianceUpkeep();
  const gate = useGateScreen();
  useScreenPrefetch(gate !== null);
  if (GalleryPage && isDevGalleryRequested) return <GalleryPage />;
  return gate ?? <AppScreens />;
}

/** Milliseconds before the other screens are loaded, to let the first one settle. */
const FETCH_DELAY_MS = 3000;
/**
 * Milliseconds before the other screens are loaded while a gate is shown. This is shorter than `FETCH_DELAY_MS`,
 * because a gate has little to do and the next one may be just a tap away.
 */
const GATE_FETCH_DELAY_MS = 600;

function useScreenPrefetch(atGate: boolean) {
  useEffect(() => {
    // Load nothing here in development, because a screen that doesn't build could break the others.
    if (__DEV__) return;
    const appScreens = [...screensToFetch, LobbyKeeper, ActiveGamePill];
    const inOrder = atGate ? [...gateScreensToPreload, ...appScreens] : [...appScreens, ...gateScreensToPreload];
    return whenIdle(() => fetchScreensWhenIdle(inOrder), atGate ? GATE_FETCH_DELAY_MS : FETCH_DELAY_MS);
  }, [atGate]);
}

const Stack = createScreenStack<RootStackParamList>();

const theme = { ...DefaultTheme, colors: { ...DefaultTheme.colors, background: colors.bg } };

const standardOptions: NativeStackNavigationOptions = {
  headerShown: false,
  // Without this, the library would track the height of each screen's header, although it is never shown.
  header: () => null,
  contentStyle: { backgroundColor: colors.bg },
  animation: 'ios_from_right',
  animationDuration: 320,
  orientation: 'portrait_up',
};

type StackLayout = NonNullable<ComponentProps<typeof Stack.Navigator>['layout']>;

const focusReportingLayout: StackLayout = ({ state: { routes, index }, children }) => (
  <>
    {children}
    <FocusReporter screen={routes[index].key} />
  </>
);

function FocusReporter({ screen }: { screen: string }) {
  // biome-ignore lint/correctness/useExhaustiveDependencies: runs for each screen that gets the focus
  useLayoutEffect(notifyScreenSwitchListeners, [screen]);
  return null;
}

const AppScreens = memo(function AppScreens() {
  useEffect(() => resetBrowserHistory, []);
  return (
    <NavigationContainer
      ref={navigationRef}
      theme={theme}
      linking={linking}
      documentTitle={{ enabled: false }}
      // Lets a tab be opened by its name alone.
      navigationInChildEnabled
    >
      <Stack.Navigator initialRouteName="Main" screenOptions={standardOptions} layout={focusReportingLayout}>
        {(Object.keys(screens) as RouteName[]).map((name) => (
          <Stack.Screen key={name} name={name} component={screens[name]} options={screenOptions[name]} />
        ))}
      </Stack.Navigator>
      <Companions />
    </NavigationContainer>
  );
});

const ActiveGamePill = lazyOverlay(() => import('../table/lobby/ActiveGamePill').then((file) => file.ActiveGamePill));
const LobbyKeeper = lazyOverlay(() => import('../table/lobby/LobbyKeeper').then((file) => file.LobbyKeeper));
const IncomingCallWatcher = lazyComponentWhenIdle(() =>
  import('../voice/CallWatcher').then((file) => file.IncomingCallWatcher),
);

/** Components that accompany all screens, as long as no gate replaces them. */
function Companions() {
  const route = useCurrentRoute();
  const sitsAtTable = useHasGamePill();
  return (
    <>
      {sitsAtTable ? (
        <>
          <ActiveGamePill route={route} />
          <LobbyKeeper />
        </>
      ) : null}
      <MenuMusic route={route} />
      <IncomingCallWatcher />
    </>
  );
}

const currentRoute = () => (navigationRef.isReady() ? navigationRef.getCurrentRoute()?.name : undefined);

function subscribeToRoute(listener: () => void) {
  const stops = [navigationRef.addListener('ready', listener), navigationRef.addListener('state', listener)];
  return () => {
    for (const stop of stops) stop();
  };
}

/** Returns the name of the screen on top. If no screen covers the tabs, returns the name of the current tab. */
const useCurrentRoute = () => useSyncExternalStore(subscribeToRoute, currentRoute, currentRoute);
