import { Vibration } from 'react-native';

/** `pattern` alternates pauses and pulses, in milliseconds. */
export const vibrate = (pattern: number[]): void => Vibration.vibrate(pattern);
