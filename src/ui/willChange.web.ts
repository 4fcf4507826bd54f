import type { ViewStyle } from 'react-native';

/** Makes the browser paint a view on a layer of its own. When the view moves, the browser then only moves the layer. */
export const WILL_CHANGE = { willChange: 'transform, opacity' } as ViewStyle;
