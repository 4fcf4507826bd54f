import type { ViewStyle } from 'react-native';

/** For a view that keeps moving. Android moves its views without redrawing them, so it needs nothing here. */
export const WILL_CHANGE: ViewStyle = {};
