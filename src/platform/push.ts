export interface PushMessage {
  messageId?: string;
  data?: Record<string, unknown>;
}

type Listener<Value> = (value: Value) => void;

export interface PushClient {
  /** Returns the phone's push token. */
  token(): Promise<string | null>;
  /**
   * Invalidates the phone's push token, so that nothing sent to it arrives any more, and deletes stored messages. The
   * next call of `token` creates a new one.
   */
  dropToken(): Promise<void>;
  onToken(listener: Listener<string>): void;
  /** Receives messages that arrive while the app is in the foreground. */
  onMessage(listener: Listener<PushMessage>): void;
  /** Receives notifications that the player taps while the app is in the background. */
  onOpened(listener: Listener<PushMessage>): void;
  /** Returns the notification whose tap started the app. */
  startNotice(): Promise<PushMessage | null>;
}

const library = () => require('@react-native-firebase/messaging') as typeof import('@react-native-firebase/messaging');

/** Throws in a build without push messaging. */
export function getPushClient(): PushClient {
  const firebase = library();
  const messaging = firebase.getMessaging();
  return {
    token: () => firebase.getToken(messaging),
    async dropToken() {
      const { preferencesClearAll } =
        require('@react-native-firebase/app') as typeof import('@react-native-firebase/app');
      // The library stores the last hundred notifications, including their text, in these preferences.
      await preferencesClearAll();
      await firebase.deleteToken(messaging);
    },
    onToken: (listener) => void firebase.onTokenRefresh(messaging, listener),
    onMessage: (listener) => void firebase.onMessage(messaging, listener),
    onOpened: (listener) => void firebase.onNotificationOpenedApp(messaging, listener),
    startNotice: () => firebase.getInitialNotification(messaging),
  };
}

/**
 * Registers an empty handler for messages that arrive while the app is in the background, because Firebase logs a
 * warning without one. The app loads its news from the service when it is opened.
 */
export function ignoreBackgroundPush(): void {
  try {
    const firebase = library();
    firebase.setBackgroundMessageHandler(firebase.getMessaging(), async () => undefined);
  } catch {
    // This build has no push messaging.
  }
}
