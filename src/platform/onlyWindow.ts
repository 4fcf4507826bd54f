/** Communication between the windows of one player. */
export interface Windows {
  /** Sends a message to the other windows that share this one's stores. They receive it in `onWindowWord`. */
  tellWindows(word: string): void;
  onWindowWord(listener: (word: string) => void): void;
  /** Shows `sign` to the other windows until the returned function is called or this window closes. */
  showSign(sign: string): () => void;
  isShownElsewhere(sign: string): Promise<boolean>;
  /** Runs `work` as soon as no other window is running any. */
  inOneWindow<Result>(work: () => Promise<Result>): Promise<Result>;
}

/** For a window that shares its stores with no other one. */
export const onlyWindow: Windows = {
  tellWindows: () => {},
  onWindowWord: () => {},
  showSign: () => () => {},
  isShownElsewhere: async () => false,
  inOneWindow: (work) => work(),
};
