import type { ViewStyle } from 'react-native';

/** Style for a view that keeps moving. It is empty on Android, which moves views without redrawing them. */
export const WILL_CHANGE: ViewStyle = {};
