import { Vibration } from 'react-native';

/** Pause and pulse in turn, in milliseconds. */
export const vibrate = (pattern: number[]): void => Vibration.vibrate(pattern);
