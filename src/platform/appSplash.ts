const library = () => require('expo-splash-screen') as typeof import('expo-splash-screen');

const quietly = (work: () => unknown) => {
  try {
    void Promise.resolve(work()).catch(() => undefined);
  } catch {
    // Without the native splash screen module there is nothing to hold or hide.
  }
};

/** The splash screen that the phone shows before the app's first render. */
export const AppSplash = {
  /** Keeps the splash screen up until `hide`. */
  hold: () => quietly(() => library().preventAutoHideAsync()),
  hide: () => quietly(() => library().hide()),
};
