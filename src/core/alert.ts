import { Alert } from 'react-native';

export interface AlertButton {
  text?: string;
  style?: 'default' | 'cancel' | 'destructive';
  onPress?: () => void;
}

export interface AlertOptions {
  /** Lets the back button or a tap beside the card close a dialog that has no cancel button. */
  cancelable?: boolean;
  /**
   * Runs when the dialog is dismissed, unless that counts as pressing one of its buttons (see `dismissAlertIfAllowed`).
   */
  onDismiss?: () => void;
  /** Removes the dialog when aborted, without running any handler. */
  signal?: AbortSignal;
  /** Replaces an older dialog with the same title, which is outdated by now. */
  replaces?: boolean;
  /**
   * Set this for a dialog that interrupts the player. It then ignores quick taps for longer, because they may still be
   * meant for the screen below.
   */
  isUnexpected?: boolean;
}

export interface AlertRecord {
  id: number;
  title: string;
  message: string;
  buttons: AlertButton[];
  options?: AlertOptions;
}

let queue: readonly AlertRecord[] = [];
let lastId = 0;
let hosts = 0;
const listeners = new Set<() => void>();

function setQueue(next: readonly AlertRecord[]) {
  queue = next;
  for (const listener of listeners) listener();
}

/**
 * Shows the app's dialogs, one at a time. `alert` queues a dialog and returns at once; button handlers report the
 * choice.
 */
export const AppAlert = {
  alert(title?: string, message?: string, buttons?: AlertButton[], options?: AlertOptions): void {
    if (options?.signal?.aborted) return;
    if (hosts === 0) {
      Alert.alert(title ?? '', message, buttons, options);
      return;
    }
    lastId += 1;
    const shown = buttons?.length ? buttons : [{ text: 'Tamam' }];
    const record: AlertRecord = { id: lastId, title: title ?? '', message: message ?? '', buttons: shown, options };
    const others = options?.replaces ? queue.filter((older) => older.title !== record.title) : queue;
    setQueue([...others, record]);
    options?.signal?.addEventListener('abort', () => {
      if (queue.includes(record)) setQueue(queue.filter((waiting) => waiting !== record));
    });
  },
};

/** Returns the dialog to show, for the component that renders it. */
export const getCurrentAlert = (): AlertRecord | undefined => queue[0];

export function subscribeToAlerts(listener: () => void): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}

/** Registers a component that shows the queue. While there is none, React Native's `Alert` is used. */
export function registerAlertHost(): () => void {
  hosts += 1;
  return () => {
    hosts -= 1;
  };
}

/**
 * Closes a dialog and then runs the handler of the pressed button, or `onDismiss` if no button was pressed. Does
 * nothing if the dialog is already closed: its buttons can still be tapped while it fades out, and a double tap must
 * not pay twice.
 */
export function closeAlert(alert: AlertRecord, button?: AlertButton): void {
  if (!queue.includes(alert)) return;
  setQueue(queue.filter((waiting) => waiting !== alert));
  if (button) button.onPress?.();
  else alert.options?.onDismiss?.();
}

const cancelOf = ({ buttons }: AlertRecord) => buttons.find(({ style }) => style === 'cancel');

/** Handles the back button and taps beside the card. The dialog's buttons and options decide whether it closes. */
export function dismissAlertIfAllowed(alert: AlertRecord, by: 'backdrop' | 'back'): void {
  const { buttons, options } = alert;
  const cancel = cancelOf(alert);
  if (cancel) closeAlert(alert, cancel);
  else if (by === 'back' && buttons.length === 1) closeAlert(alert, buttons[0]);
  else if (options?.cancelable) closeAlert(alert);
}

/**
 * Cancels the dialogs that have a cancel button when a match begins, because they would cover the table. The
 * consequences may also have changed since the player was asked: signing out, for example, could now cost them the
 * stake.
 */
export function cancelOpenAlerts(): void {
  for (const alert of queue) {
    const cancel = cancelOf(alert);
    if (cancel) closeAlert(alert, cancel);
  }
}

/** Closes all dialogs when the player changes. Otherwise, the next player could read and answer them. */
export function closeAllAlerts(): void {
  for (const alert of queue) closeAlert(alert, cancelOf(alert));
}
