/** A phone has one player at a time, so its stored keys stay as they are. */
export const storedKey = (key: string): string => key;
