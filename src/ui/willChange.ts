import type { ViewStyle } from 'react-native';

/** Empty on Android, which moves views without redrawing them. */
export const WILL_CHANGE: ViewStyle = {};
