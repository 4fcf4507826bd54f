import { onlyWindow } from './onlyWindow';

/** A phone has one player at a time, so stored keys need no prefix. */
export const storedKey = (key: string): string => key;

/** On a phone the app has one window. */
export const { tellWindows, onWindowWord, showSign, isShownElsewhere, inOneWindow } = onlyWindow;
export const windowSign = '';
