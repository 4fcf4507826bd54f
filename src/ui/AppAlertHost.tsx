import { useCallback, useEffect, useState, useSyncExternalStore } from 'react';
import { type AlertRecord, currentAlert, dismissAlert, mountAlertHost, subscribeToAlerts } from '../core/alert';
import { AlertWindow } from './AlertWindow';
import { OverWindow } from './OverWindow';

interface AlertState {
  alert?: AlertRecord;
  /** Stays on the layer while that fades out. */
  shown?: AlertRecord;
  /** It took the place of another dialog. */
  chained: boolean;
  opening: number;
}

/** Shows the dialogs of `AppAlert`, one after the other, over everything else. The app mounts it once. */
export function AppAlertHost() {
  useEffect(mountAlertHost, []);
  const alert = useSyncExternalStore(subscribeToAlerts, currentAlert, currentAlert);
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
  const closed = useCallback(() => setLayer((now) => (now.alert ? now : { ...now, shown: undefined })), []);

  // Most evenings begin without a dialog, and the first screen need not wait for what only a dialog takes.
  if (opening === 0) return null;
  return (
    <OverWindow
      // Each opening is a new window: it has to lie above those that were opened since the last one.
      key={opening}
      visible={shown !== undefined}
      onBack={() => alert && dismissAlert(alert, 'back')}
    >
      {shown ? <AlertWindow alert={shown} chained={chained} open={open} onClosed={closed} /> : null}
    </OverWindow>
  );
}
