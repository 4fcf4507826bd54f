import { useCallback, useEffect, useMemo, useSyncExternalStore } from 'react';
import { useAppStore } from '../../core/store';
import { onAppActive } from '../../platform/appState';
import { useBackButton } from '../../ui/useBackButton';
import { useCallStore } from '../../voice/callStore';
import { isInGameNow } from './isInGameNow';
import { getUpdateController } from './theController';
import { UpdateScreen } from './UpdateScreen';
import type { UpdateController } from './updateController';
import { canSnooze, isWaiting } from './updateState';

const LOOK_MS = 1000;

/** Keeps builds up to date that no store looks after. */
export function SelfUpdateGate() {
  const controller = getUpdateController();
  return controller ? <UpdatePrompt controller={controller} /> : null;
}

/** Covers the whole app while an update waits for the player, but never a table or a call. */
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
    const now = controller.getState();
    if (canSnooze(now) && isWaiting(now)) controller.snooze();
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

/** `isInGameNow` as it changes. Only while `watches`: which screen is in front has to be looked at every second. */
function useInGame(watches: boolean): boolean {
  const follow = useCallback(
    (changed: () => void) => {
      if (!watches) return () => undefined;
      const timer = setInterval(changed, LOOK_MS);
      const stops = [useAppStore.subscribe(changed), useCallStore.subscribe(changed)];
      return () => {
        clearInterval(timer);
        for (const stop of stops) stop();
      };
    },
    [watches],
  );
  return useSyncExternalStore(follow, isInGameNow);
}
