/** Communication between the windows of one player. */
export interface WindowChannel {
  /** Sends a message to the other windows that share this one's stores. They receive it in `onWindowMessage`. */
  tellWindows(message: string): void;
  onWindowMessage(listener: (message: string) => void): void;
  /** Shows `flag` to the other windows until the returned function is called or this window closes. */
  showFlagToOtherWindows(flag: string): () => void;
  isFlagSetInOtherWindow(flag: string): Promise<boolean>;
  /** Waits until no other window is running work that was started with this function, then runs `work`. */
  withCrossWindowLock<Result>(work: () => Promise<Result>): Promise<Result>;
}

/** For a window that shares its stores with no other one. */
export const channelWithoutOtherWindows: WindowChannel = {
  tellWindows: () => {},
  onWindowMessage: () => {},
  showFlagToOtherWindows: () => () => {},
  isFlagSetInOtherWindow: async () => false,
  withCrossWindowLock: (work) => work(),
};
