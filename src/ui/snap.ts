import type { ViewStyle } from 'react-native';

/** For a strip of cards. Android follows its `snapToInterval` and needs no styles. */
export const SNAP_STRIP: ViewStyle = {};
export const SNAP_CARD: ViewStyle = {};
