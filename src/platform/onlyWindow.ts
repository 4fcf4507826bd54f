/** How a window reaches the other windows of its player. */
export interface Windows {
  /** Reaches the other windows that share this one's stores, where `onWindowWord` hears it. */
  tellWindows(word: string): void;
  onWindowWord(listener: (word: string) => void): void;
  /** Shows the other windows a sign until it is taken down or this window is gone. */
  showSign(sign: string): () => void;
  isShownElsewhere(sign: string): Promise<boolean>;
  /** Does the work when no other window is at it. */
  inOneWindow<Result>(work: () => Promise<Result>): Promise<Result>;
}

/** For a window that shares its stores with no other. */
export const onlyWindow: Windows = {
  tellWindows: () => {},
  onWindowWord: () => {},
  showSign: () => () => {},
  isShownElsewhere: async () => false,
  inOneWindow: (work) => work(),
};
