import { DefaultTheme, NavigationContainer } from '@react-navigation/native';
import { createNativeStackNavigator, type NativeStackNavigationOptions } from '@react-navigation/native-stack';
import { Suspense, useEffect, useSyncExternalStore } from 'react';
import { useAppStore } from '../core/store';
import { galleryAsked } from './gallery/asked';
import { useComplianceUpkeep, useGate } from './gates';
import { fetchWhenIdle, lazyScreen, ScreenSuspense } from './lazyScreen';
import { linking } from './linking';
import { MenuMusic } from './MenuMusic';
import { navigationRef } from './navigation';
import type { RootStackParamList, RouteName } from './routes';
import { screenOptions, screens, screensToFetch } from './screens';
import { colors } from './theme';
import { whenIdle } from './whenIdle';

/** Every widget on one page, for those who build screens. Left out of what players get. */
const GalleryPage = __DEV__ ? lazyScreen(() => import('./gallery/GalleryPage').then((file) => file.GalleryPage)) : null;

/** The root of all screens: what the player still has to pass, or the app itself. */
export function RootNavigator() {
  useComplianceUpkeep();
  const gate = useGate();
  const stand = GalleryPage && galleryAsked ? <GalleryPage /> : gate;
  return stand ? <ScreenSuspense>{stand}</ScreenSuspense> : <AppScreens />;
}

const Stack = createNativeStackNavigator<RootStackParamList>();

const theme = { ...DefaultTheme, colors: { ...DefaultTheme.colors, background: colors.bg } };

const standardOptions: NativeStackNavigationOptions = {
  headerShown: false,
  contentStyle: { backgroundColor: colors.bg },
  animation: 'ios_from_right',
  animationDuration: 320,
  orientation: 'portrait_up',
};

const screenLayout = ({ children }: { children: React.ReactElement }) => <ScreenSuspense>{children}</ScreenSuspense>;

/** Lets the first screen settle before the others are loaded. */
const FETCH_AFTER_MS = 3000;

function AppScreens() {
  // A developer loads only what is opened, so that a screen that doesn't build disturbs nobody.
  useEffect(
    () =>
      __DEV__
        ? undefined
        : whenIdle(() => fetchWhenIdle([LobbyKeeper, ActiveGamePill, ...screensToFetch]), FETCH_AFTER_MS),
    [],
  );
  return (
    <NavigationContainer
      ref={navigationRef}
      theme={theme}
      linking={linking}
      documentTitle={{ enabled: false }}
      // A tab can be opened by its bare name.
      navigationInChildEnabled
    >
      <Stack.Navigator initialRouteName="Main" screenOptions={standardOptions} screenLayout={screenLayout}>
        {(Object.keys(screens) as RouteName[]).map((name) => (
          <Stack.Screen key={name} name={name} component={screens[name]} options={screenOptions[name]} />
        ))}
      </Stack.Navigator>
      <Companions />
    </NavigationContainer>
  );
}

const ActiveGamePill = lazyScreen(() => import('../table/lobby/ActiveGamePill').then((file) => file.ActiveGamePill));
const LobbyKeeper = lazyScreen(() => import('../table/lobby/LobbyKeeper').then((file) => file.LobbyKeeper));
const IncomingCallWatcher = lazyScreen(() => import('../voice/CallWatcher').then((file) => file.IncomingCallWatcher));

/** What watches over the screens for as long as no gate stands in front of them. */
function Companions() {
  const route = useCurrentRoute();
  const sitsAtTable = useAppStore((state) => state.lobbyTable !== null || state.game !== null);
  return (
    <>
      {sitsAtTable ? (
        <Suspense>
          <ActiveGamePill route={route} />
          <LobbyKeeper />
        </Suspense>
      ) : null}
      <MenuMusic route={route} />
      <Suspense>
        <IncomingCallWatcher />
      </Suspense>
    </>
  );
}

const currentRoute = () => (navigationRef.isReady() ? navigationRef.getCurrentRoute()?.name : undefined);

function followRoute(changed: () => void) {
  const stops = [navigationRef.addListener('ready', changed), navigationRef.addListener('state', changed)];
  return () => {
    for (const stop of stops) stop();
  };
}

/** The innermost screen that the player sees: the tab while the tabs are on top. */
const useCurrentRoute = () => useSyncExternalStore(followRoute, currentRoute, currentRoute);
