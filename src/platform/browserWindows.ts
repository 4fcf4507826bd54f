import { channelWithoutOtherWindows } from './channelWithoutOtherWindows';

/** A phone has one player at a time, so stored keys need no prefix. */
export const storageKeyFor = (key: string): string => key;

/** On a phone the app has one window. */
export const { tellWindows, onWindowMessage, showFlagToOtherWindows, isFlagSetInOtherWindow, withCrossWindowLock } =
  channelWithoutOtherWindows;
export const windowId = '';
