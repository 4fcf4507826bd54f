import { onlyWindow } from './onlyWindow';

/** A phone has one player at a time, so its stored keys stay as they are. */
export const storedKey = (key: string): string => key;

/** On a phone the app has one window. */
export const { tellWindows, onWindowWord, showSign, isShownElsewhere, inOneWindow } = onlyWindow;
export const windowSign = '';
