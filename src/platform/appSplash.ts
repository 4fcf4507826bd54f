const library = () => require('expo-splash-screen') as typeof import('expo-splash-screen');

const quietly = (work: () => unknown) => {
  try {
    void Promise.resolve(work()).catch(() => undefined);
  } catch {
    // Without the launch screen's module there is nothing to hold or hide.
  }
};

/** The launch screen that the phone shows before the app can draw. */
export const AppSplash = {
  /** Keeps it up until `hide`. */
  hold: () => quietly(() => library().preventAutoHideAsync()),
  hide: () => quietly(() => library().hide()),
};
