import { useWindowDimensions, type ViewStyle } from 'react-native';

export const COLUMN_W = 640;

/**
 * A page is one column in the middle of the window, no wider than can be read at a glance. What scrolls still fills the
 * window, and its content takes this. Tables and waiting rooms have the whole window.
 */
export const column = { alignSelf: 'center', width: '100%', maxWidth: COLUMN_W } as const satisfies ViewStyle;

/** What fills a part of a page is measured from its column, not from the window. */
export const useColumnWidth = (): number => Math.min(useWindowDimensions().width, COLUMN_W);
