const library = () => require('expo-splash-screen') as typeof import('expo-splash-screen');

const quietly = (work: () => unknown) => {
  try {
    void Promise.resolve(work()).catch(() => undefined);
  } catch {
    // The app must start even if the splash screen fails.
  }
};

/** The splash screen that the phone shows before the app's first render. */
export const AppSplash = {
  /** Keeps the splash screen up until `hide`. */
  hold: () => quietly(() => library().preventAutoHideAsync()),
  hide: () => quietly(() => library().hide()),
};
