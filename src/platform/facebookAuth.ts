const library = () => require('react-native-fbsdk-next') as typeof import('react-native-fbsdk-next');

export const facebookAuth = {
  /** Starts Facebook's SDK with its collection of usage data and advertising ids turned off. */
  initialise(appId: string): void {
    const { Settings } = library();
    Settings.setAppID(appId);
    Settings.setAutoLogAppEventsEnabled(false);
    Settings.setAdvertiserIDCollectionEnabled(false);
    Settings.initializeSDK();
  },
  logOut: (): void => library().LoginManager.logOut(),
  /** Returns false if the player closed the login. */
  async logIn(permissions: string[]): Promise<boolean> {
    const answer = await library().LoginManager.logInWithPermissions(permissions);
    return !answer.isCancelled;
  },
  async accessToken(): Promise<string | null> {
    const token = await library().AccessToken.getCurrentAccessToken();
    return token?.accessToken ?? null;
  },
};
