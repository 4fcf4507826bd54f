import { useWindowDimensions, type ViewStyle } from 'react-native';

export const COLUMN_W = 640;

/**
 * Keeps the content of a page in the middle of the window, in a column that is narrow enough to read comfortably. Apply
 * this to the content of a scroll view, so that the scroll view itself still fills the window.
 */
export const column = { alignSelf: 'center', width: '100%', maxWidth: COLUMN_W } as const satisfies ViewStyle;

/** Minimum window width for two columns. Below that, neither has enough space for its content. */
const TWO_COLUMNS_W = 500;

/**
 * Whether to show two columns side by side. A window that is wider than high may still have space for only one, for
 * example on the small outer screen of a foldable phone.
 */
export const hasTwoColumns = ({ width, height }: { width: number; height: number }): boolean =>
  width > height && width >= TWO_COLUMNS_W;

const LOW_H = 480;

/**
 * Whether the window is too low for layouts that fill a whole phone in portrait. These have to get by with less space
 * then.
 */
export const isShortWindow = ({ height }: { height: number }): boolean => height < LOW_H;

/** Returns the width that `column` gives a page's content. Size the content by this, not by the window's width. */
export const useColumnWidth = (): number => Math.min(useWindowDimensions().width, COLUMN_W);
