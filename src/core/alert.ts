import { Alert } from 'react-native';

export interface AlertButton {
  text?: string;
  style?: 'default' | 'cancel' | 'destructive';
  onPress?: () => void;
}

export interface AlertOptions {
  /** Lets a tap beside the card or the back button close a dialog that has no cancel button. */
  cancelable?: boolean;
  /** Runs when the dialog is closed without a button. */
  onDismiss?: () => void;
  /** Aborted, it takes the dialog away unanswered: what was asked needs no decision any more. */
  signal?: AbortSignal;
  /** Takes the place of an older dialog with the same title: what that one says holds no longer. */
  replaces?: boolean;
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

/** The app's one dialog. A call queues it and never waits; the handlers of its buttons say what the player chose. */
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

/** The dialog on screen, for the component that shows it. */
export const currentAlert = (): AlertRecord | undefined => queue[0];

export function subscribeToAlerts(listener: () => void): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}

/** Counts a component that shows the queue; without one the phone's own dialog is used. */
export function mountAlertHost(): () => void {
  hosts += 1;
  return () => {
    hosts -= 1;
  };
}

/**
 * Takes a dialog away and then runs what the player chose. A dialog that is already gone runs nothing: its buttons can
 * still be tapped while it fades, and a second tap must not pay twice.
 */
export function closeAlert(alert: AlertRecord, button?: AlertButton): void {
  if (!queue.includes(alert)) return;
  setQueue(queue.filter((waiting) => waiting !== alert));
  if (button) button.onPress?.();
  else alert.options?.onDismiss?.();
}

const cancelOf = ({ buttons }: AlertRecord) => buttons.find(({ style }) => style === 'cancel');

/** What a tap beside the card or the back button means. Some dialogs have to be answered, then nothing happens. */
export function dismissAlert(alert: AlertRecord, by: 'backdrop' | 'back'): void {
  const { buttons, options } = alert;
  const cancel = cancelOf(alert);
  if (cancel) closeAlert(alert, cancel);
  else if (by === 'back' && buttons.length === 1) closeAlert(alert, buttons[0]);
  else if (options?.cancelable) closeAlert(alert);
}

/**
 * Answers no to every open question, as a match begins behind it: it would hide the table, and was asked when less was at
 * stake. Signing out, say, would give the match up.
 */
export function declineQuestions(): void {
  for (const alert of queue) {
    const cancel = cancelOf(alert);
    if (cancel) closeAlert(alert, cancel);
  }
}

/** Takes away what was meant for a player who has left: the next one would read it, and answer in their place. */
export function dropAlerts(): void {
  for (const alert of queue) closeAlert(alert, cancelOf(alert));
}
