import type { ViewStyle } from 'react-native';

/** For a strip of cards whose `snapToInterval` the phone follows by itself. */
export const SNAP_STRIP: ViewStyle = {};
export const SNAP_CARD: ViewStyle = {};
