import { type ComponentType, useCallback, useEffect, useState } from 'react';
import { StatusBar, StyleSheet } from 'react-native';
import { GestureHandlerRootView } from 'react-native-gesture-handler';
import { ReducedMotionConfig, ReduceMotion } from 'react-native-reanimated';
import { initialWindowMetrics, SafeAreaProvider } from 'react-native-safe-area-context';
import { appCallbacks } from '../core/appCallbacks';
import { loadCodeWithRetry } from '../core/loadCodeWithRetry';
import { bootApp } from '../core/start/boot';
import { bootstrapFromApi, refreshServerConfig } from '../core/start/bootstrap';
import { clearPickedPhotos } from '../core/start/pickedPhotos';
import { disablePush, initFcm } from '../core/start/push';
import { useAppStore } from '../core/store';
import { shop } from '../core/store/shop';
import { refreshOwnUser } from '../core/store/staleResponses';
import { LAZY_LOAD_DELAY_MS, whenIdle } from '../core/whenIdle';
import { hydrateStoreProducts, refreshStoreCatalog } from '../economy/storeCatalog';
import { onAppActive } from '../platform/appState';
import { AppUpdater } from '../platform/appUpdater';
import { startLiveUpdates } from '../social/liveUpdates';
import { acceptTableInvite } from '../table/joining/tableInvite';
// This import makes the app record when views arrive in `useGameSession`, even before the first table is shown.
import '../table/match/serviceClock';
import { AppAlertHost } from '../ui/AppAlertHost';
import { DoubleTapBlocker } from '../ui/doubleTap';
import { appTouchHandlers } from '../ui/fingers';
import { lazyComponentWhenIdle } from '../ui/lazyScreen';
import { MultiTouchContext } from '../ui/MultiTouchButton';
import { useSystemReducedMotion } from '../ui/reducedMotion';
import { BelowCallBar } from '../voice/BelowCallBar';
import { BootSplash } from './BootSplash';
import { RootNavigator } from './RootNavigator';
import { ServerUnavailableScreen } from './ServerUnavailableScreen';

// The code of these overlays loads once the app is idle, so it doesn't delay the first screen.
const Calls = lazyComponentWhenIdle(() => import('../voice/CallHost').then((file) => file.CallHost));
const Coins = lazyComponentWhenIdle(() => import('../economy/CoinFxLayer').then((file) => file.CoinFxLayer));
const Updates = lazyComponentWhenIdle(() =>
  import('../settings/update/SelfUpdateGate').then((file) => file.SelfUpdateGate),
);
const Toasts = lazyComponentWhenIdle(() => import('../social/toast/ToastHost').then((file) => file.ToastHost));
const Reports = lazyComponentWhenIdle(() => import('../social/ReportSheet').then((file) => file.ReportSheetHost));

/**
 * Components that exist once for the whole app, the lowest first. If a new component shows something above every
 * screen, or watches something throughout the app, add it to the list that says when it is needed. If a push message or
 * a notice has to call a function of another subsystem, add that function to `appCallbacks` in core/appCallbacks.ts.
 */
const OVERLAYS: Record<'withTheScreens' | 'always' | 'afterTheSplash' | 'onTop', ComponentType[]> = {
  withTheScreens: [Coins, LiveAlerts, Toasts],
  /**
   * Mounted even if `ServerUnavailableScreen` replaces the screens. The player may have opened the app by answering a
   * call, and can report the caller.
   */
  always: [Calls, Reports],
  // Not every build has an updater of its own.
  afterTheSplash: AppUpdater ? [Updates] : [],
  onTop: [AppAlertHost],
};

appCallbacks.acceptTableInvite = (tableId) => void acceptTableInvite(tableId);
appCallbacks.matchMissed = (tableId) =>
  void loadCodeWithRetry(() => import('../table/match/missedMatch')).then((file) => file.showMissedMatchEnd(tableId));

// The catalog's code loads with the app, since a shop that opens right away must show its prices. The code for Google
// Play can wait.
shop.hydrateStoreProducts = hydrateStoreProducts;
shop.refreshCatalog = refreshStoreCatalog;
const loadPurchases = async () => {
  await new Promise<void>((resolve) => whenIdle(resolve, LAZY_LOAD_DELAY_MS));
  return import('../economy/purchases');
};
shop.refreshPlayPrices = async () => (await loadPurchases()).refreshPlayPrices();
shop.recoverStorePurchases = async (options) => (await loadPurchases()).recoverStorePurchases(options);
shop.buyStoreProduct = async (productId) => (await import('../economy/purchases')).buyStoreProduct(productId);

export function App() {
  const { booting, maintenance, boot } = useBoot();
  const [splashGone, setSplashGone] = useState(false);
  const hideSplash = useCallback(() => setSplashGone(true), []);
  useOutsideChanges();

  return (
    <GestureHandlerRootView {...appTouchHandlers} style={styles.app}>
      <MotionSetting />
      <SafeAreaProvider initialMetrics={initialWindowMetrics}>
        {maintenance ? <ServerUnavailableScreen checking={booting} onRetry={boot} /> : null}
        {!maintenance && !booting && (
          <>
            <StatusBar
              translucent
              backgroundColor="transparent"
              barStyle={splashGone ? 'dark-content' : 'light-content'}
            />
            <BelowCallBar>
              <RootNavigator />
            </BelowCallBar>
            {renderOverlays(OVERLAYS.withTheScreens)}
          </>
        )}
        {renderOverlays(OVERLAYS.always)}
        {splashGone ? renderOverlays(OVERLAYS.afterTheSplash) : <BootSplash ready={!booting} onHidden={hideSplash} />}
        {renderOverlays(OVERLAYS.onTop)}
        <DoubleTapBlocker />
      </SafeAreaProvider>
    </GestureHandlerRootView>
  );
}

/**
 * Reanimated reads the reduced-motion setting only at launch. This component keeps it up to date. It is mounted before
 * the screens, so they start with the right setting.
 */
function MotionSetting() {
  const reduced = useSystemReducedMotion();
  return <ReducedMotionConfig mode={reduced ? ReduceMotion.Always : ReduceMotion.Never} />;
}

function LiveAlerts() {
  useEffect(startLiveUpdates, []);
  return null;
}

/** Renders overlays. They also appear above the tables, so their buttons must work while thumbs rest on the screen. */
const renderOverlays = (overlays: ComponentType[]) => (
  <MultiTouchContext value>
    {overlays.map((Overlay, index) => (
      <Overlay key={index} />
    ))}
  </MultiTouchContext>
);

function useBoot() {
  const [state, setState] = useState({ booting: true, maintenance: false });
  const boot = useCallback(() => {
    setState((now) => (now.booting ? now : { ...now, booting: true }));
    void bootApp().then((maintenance) => setState({ booting: false, maintenance }));
  }, []);
  useEffect(boot, [boot]);
  return { ...state, boot };
}

async function refreshAfterPause() {
  // Refresh the balance along with the configuration, because the player may have bought chips on another phone.
  if (await refreshServerConfig(useAppStore)) await refreshOwnUser(useAppStore);
}

/**
 * Sets up push messages at launch. Refreshes them and the data when the player returns to the app or signs in. When a
 * player signs out or changes accounts, deletes the old push token.
 */
function useOutsideChanges() {
  useEffect(() => {
    void initFcm();
    whenIdle(clearPickedPhotos);
    const unsubscribeFromAppState = onAppActive(() => {
      void initFcm();
      if (useAppStore.getState().isAuthenticated) void refreshAfterPause();
    });
    const unsubscribeFromStore = useAppStore.subscribe(({ isAuthenticated, user }, previous) => {
      if (previous.isAuthenticated && user.id !== previous.user.id) {
        void disablePush();
        void clearPickedPhotos();
      }
      if (!isAuthenticated || previous.isAuthenticated) return;
      void bootstrapFromApi(useAppStore);
      void initFcm();
    });
    return () => {
      unsubscribeFromAppState();
      unsubscribeFromStore();
    };
  }, []);
}

const styles = StyleSheet.create({ app: { flex: 1 } });
