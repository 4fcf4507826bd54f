export interface PushMessage {
  messageId?: string;
  data?: Record<string, unknown>;
}

type Listener<Value> = (value: Value) => void;

export interface PushClient {
  /** The phone's address for push messages. */
  token(): Promise<string | null>;
  /**
   * Nothing that is sent to the phone's address arrives any more, and what has arrived is forgotten. The next question for it
   * brings a new one.
   */
  dropToken(): Promise<void>;
  onToken(listener: Listener<string>): void;
  /** Messages that arrive while the app is in front. */
  onMessage(listener: Listener<PushMessage>): void;
  /** Notices that the player tapped while the app ran in the background. */
  onOpened(listener: Listener<PushMessage>): void;
  /** The notice whose tap started the app. */
  startNotice(): Promise<PushMessage | null>;
}

const library = () => require('@react-native-firebase/messaging') as typeof import('@react-native-firebase/messaging');

/** Fails in a build without push messaging. */
export function pushClient(): PushClient {
  const firebase = library();
  const messaging = firebase.getMessaging();
  return {
    token: () => firebase.getToken(messaging),
    async dropToken() {
      const { preferencesClearAll } =
        require('@react-native-firebase/app') as typeof import('@react-native-firebase/app');
      // There the library keeps the last hundred notices, with their words.
      await preferencesClearAll();
      await firebase.deleteToken(messaging);
    },
    onToken: (listener) => void firebase.onTokenRefresh(messaging, listener),
    onMessage: (listener) => void firebase.onMessage(messaging, listener),
    onOpened: (listener) => void firebase.onNotificationOpenedApp(messaging, listener),
    startNotice: () => firebase.getInitialNotification(messaging),
  };
}

/** Messages to an app in the background need a handler, or the phone complains; the app reads them when it is opened. */
export function ignoreBackgroundPush(): void {
  try {
    const firebase = library();
    firebase.setBackgroundMessageHandler(firebase.getMessaging(), async () => undefined);
  } catch {
    // A build without push messaging.
  }
}
