import { useCallback, useEffect, useState, useSyncExternalStore } from 'react';
import {
  type AlertRecord,
  dismissAlertIfAllowed,
  getCurrentAlert,
  registerAlertHost,
  subscribeToAlerts,
} from '../core/alert';
import { AlertWindow } from './AlertWindow';
import { AppModal } from './AppModal';

interface AlertState {
  alert?: AlertRecord;
  /** The dialog in the window. That is `alert`, or the previous dialog while it fades out. */
  shown?: AlertRecord;
  /** Whether `alert` replaced another dialog. */
  chained: boolean;
  /** How many windows have been opened so far. A dialog that replaces another one uses the same window. */
  opening: number;
}

/** Shows the dialogs of `AppAlert` one at a time. The app mounts it once. */
export function AppAlertHost() {
  useEffect(registerAlertHost, []);
  const alert = useSyncExternalStore(subscribeToAlerts, getCurrentAlert, getCurrentAlert);
  const [layer, setLayer] = useState<AlertState>({ chained: false, opening: 0 });
  if (alert !== layer.alert) {
    setLayer({
      alert,
      shown: alert ?? layer.shown,
      chained: Boolean(alert && layer.alert),
      opening: layer.opening + (alert && !layer.alert ? 1 : 0),
    });
  }
  const { shown, chained, opening } = layer;
  const open = alert !== undefined;
  const clearShown = useCallback(() => setLayer((now) => (now.alert ? now : { ...now, shown: undefined })), []);

  // Most sessions start without a dialog, so the first screen shouldn't wait for the dialog's window.
  if (opening === 0) return null;
  return (
    <AppModal
      // A new key opens a new window, which is above all others. The previous one would be below windows that have
      // opened since.
      key={opening}
      visible={shown !== undefined}
      isUnexpected={shown?.options?.isUnexpected}
      contentId={shown?.id}
      onBack={() => alert && dismissAlertIfAllowed(alert, 'back')}
    >
      {shown ? <AlertWindow alert={shown} chained={chained} open={open} onClosed={clearShown} /> : null}
    </AppModal>
  );
}
