import { type ComponentType, Suspense, useCallback, useEffect, useState } from 'react';
import { StatusBar, StyleSheet } from 'react-native';
import { GestureHandlerRootView } from 'react-native-gesture-handler';
import { initialWindowMetrics, SafeAreaProvider } from 'react-native-safe-area-context';
import { bootApp } from './core/boot';
import { bootstrapFromApi, refreshServerConfig } from './core/bootstrap';
import { initFcm } from './core/push';
import { reactions } from './core/reactions';
import { shop } from './core/shop';
import { useAppStore } from './core/store';
import { onAppActive } from './platform/appState';
import { startLiveAlerts } from './social/liveAlerts';
import { acceptTableInvite } from './table/guards';
// Notes when each view of a match arrives, also before a table has been on screen.
import './table/serviceClock';
import { AppAlertHost } from './ui/AppAlertHost';
import { BootSplash } from './ui/BootSplash';
import { lazyScreen } from './ui/lazyScreen';
import { RootNavigator } from './ui/RootNavigator';
import { ServerUnavailableScreen } from './ui/ServerUnavailableScreen';

const Calls = loadedBeside(() => import('./voice/CallHost').then((file) => file.CallHost));
const Reports = loadedBeside(() => import('./social/ReportSheet').then((file) => file.ReportSheetHost));

/** An overlay whose code comes beside the first screen, not before it. */
function loadedBeside(load: () => Promise<ComponentType>): ComponentType {
  const Overlay = lazyScreen(load);
  return () => (
    <Suspense>
      <Overlay />
    </Suspense>
  );
}

/**
 * What has to exist once for the whole app, lowest first. A subsystem with something to show or to watch over every screen
 * joins the list that says when. Functions that push messages and notices call go into `reactions` of core/reactions.ts.
 */
const OVERLAYS: Record<'withTheScreens' | 'always' | 'afterTheSplash' | 'onTop', ComponentType[]> = {
  withTheScreens: [LiveAlerts],
  /** Also over the screen that says that the service is closed: a call goes on there, and its other side can be reported. */
  always: [Calls, Reports],
  afterTheSplash: [],
  onTop: [AppAlertHost],
};

reactions.acceptTableInvite = (tableId) => void acceptTableInvite(tableId);

const purchases = () => import('./economy/purchases');
shop.buyStoreProduct = async (productId) => (await purchases()).buyStoreProduct(productId);
shop.recoverStorePurchases = async () => (await purchases()).recoverStorePurchases();

export function App() {
  const { booting, maintenance, boot } = useBoot();
  const [splashGone, setSplashGone] = useState(false);
  const hideSplash = useCallback(() => setSplashGone(true), []);
  useNewsFromOutside();

  return (
    <GestureHandlerRootView style={styles.app}>
      <SafeAreaProvider initialMetrics={initialWindowMetrics}>
        {maintenance ? <ServerUnavailableScreen checking={booting} onRetry={boot} /> : null}
        {!maintenance && !booting && (
          <>
            <StatusBar
              translucent
              backgroundColor="transparent"
              barStyle={splashGone ? 'dark-content' : 'light-content'}
            />
            <RootNavigator />
            {mount(OVERLAYS.withTheScreens)}
          </>
        )}
        {mount(OVERLAYS.always)}
        {splashGone ? mount(OVERLAYS.afterTheSplash) : <BootSplash ready={!booting} onHidden={hideSplash} />}
        {mount(OVERLAYS.onTop)}
      </SafeAreaProvider>
    </GestureHandlerRootView>
  );
}

function LiveAlerts() {
  useEffect(startLiveAlerts, []);
  return null;
}

const mount = (overlays: ComponentType[]) => overlays.map((Overlay, place) => <Overlay key={place} />);

function useBoot() {
  const [state, setState] = useState({ booting: true, maintenance: false });
  const boot = useCallback(() => {
    setState(({ maintenance }) => ({ booting: true, maintenance }));
    void bootApp().then((maintenance) => setState({ booting: false, maintenance }));
  }, []);
  useEffect(boot, [boot]);
  return { ...state, boot };
}

/** Coming back to the app and signing in both mean that the phone knows too little. */
function useNewsFromOutside() {
  useEffect(() => {
    void initFcm();
    const stopWatching = onAppActive(() => {
      void initFcm();
      if (useAppStore.getState().isAuthenticated) void refreshServerConfig(useAppStore);
    });
    const unsubscribe = useAppStore.subscribe(({ isAuthenticated }, former) => {
      if (!isAuthenticated || former.isAuthenticated) return;
      void bootstrapFromApi(useAppStore);
      void initFcm();
    });
    return () => {
      stopWatching();
      unsubscribe();
    };
  }, []);
}

const styles = StyleSheet.create({ app: { flex: 1 } });
