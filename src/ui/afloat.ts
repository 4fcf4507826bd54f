import type { ViewStyle } from 'react-native';

/** For a view that keeps moving. A phone moves its views without drawing them anew. */
export const AFLOAT: ViewStyle = {};
