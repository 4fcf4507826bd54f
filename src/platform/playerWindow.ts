/** A phone has one player at a time, so its stored keys stay as they are. */
export const storedKey = (key: string): string => key;

/** On a phone the app has one window. */
export const tellWindows = (_word: string): void => {};
export const onWindowWord = (_listener: (word: string) => void): void => {};
export const windowSign = '';
export const showSign = (_sign: string) => (): void => {};
export const isShownElsewhere = async (_sign: string): Promise<boolean> => false;
export const inOneWindow = <Result>(work: () => Promise<Result>): Promise<Result> => work();
