import { useCallback, useEffect, useMemo, useSyncExternalStore } from 'react';
import { useAppStore } from '../../core/store';
import { onAppActive } from '../../platform/appState';
import { useBackButton } from '../../ui/useBackButton';
import { useCallStore } from '../../voice/callStore';
import { isInGameNow } from './isInGameNow';
import { getUpdateController } from './theController';
import { UpdateScreen } from './UpdateScreen';
import type { UpdateController } from './updateController';
import { canSnooze, isUpdateWaitingForPlayer } from './updateState';

const POLL_MS = 1000;

/** Updates the app, in builds that can update themselves. */
export function SelfUpdateGate() {
  const controller = getUpdateController();
  return controller ? <UpdatePrompt controller={controller} /> : null;
}

/** Shows an update over the whole app, but never over a table or a call. */
export function UpdatePrompt({ controller }: { controller: UpdateController }) {
  const state = useSyncExternalStore(controller.subscribe, controller.getState);
  const isActive = state.phase !== 'idle';
  const isBusy = useInGame(isActive);
  const visible = isActive && !isBusy;

  useEffect(() => {
    void controller.check(true);
    return onAppActive(() => void controller.onForeground());
  }, [controller]);
  useEffect(() => {
    if (visible) controller.resume();
  }, [visible, controller]);
  useBackButton(visible, () => {
    const latestState = controller.getState();
    if (canSnooze(latestState) && isUpdateWaitingForPlayer(latestState)) controller.snooze();
  });

  const actions = useMemo(
    () => ({
      onDownload: () => void controller.startDownload(),
      onInstall: () => void controller.install(),
      onOpenSettings: () => void controller.openSettings(),
      onRetry: controller.retry,
      onSnooze: controller.snooze,
    }),
    [controller],
  );
  return visible ? <UpdateScreen state={state} {...actions} /> : null;
}

/**
 * Returns `isInGameNow()`. If `isEnabled` is true, re-renders when the value changes. For that, the app has to check
 * every second which screen is focused, so `isEnabled` should be false while there is no update.
 */
function useInGame(isEnabled: boolean): boolean {
  const subscribe = useCallback(
    (listener: () => void) => {
      if (!isEnabled) return () => undefined;
      const timer = setInterval(listener, POLL_MS);
      const unsubscribers = [useAppStore.subscribe(listener), useCallStore.subscribe(listener)];
      return () => {
        clearInterval(timer);
        for (const unsubscribe of unsubscribers) unsubscribe();
      };
    },
    [isEnabled],
  );
  return useSyncExternalStore(subscribe, isInGameNow);
}
