import { useWindowDimensions, type ViewStyle } from 'react-native';

export const COLUMN_W = 640;

/**
 * A page is one column in the middle of the window, no wider than can be read at a glance. What scrolls still fills the
 * window, and its content takes this. Tables and waiting rooms have the whole window.
 */
export const column = { alignSelf: 'center', width: '100%', maxWidth: COLUMN_W } as const satisfies ViewStyle;

/** With less than this, neither of two columns has room for what it holds. */
const TWO_COLUMNS_W = 500;

/** Whether two columns stand side by side. The outer screen of a folded phone is hardly wider than high: it has one. */
export const hasTwoColumns = ({ width, height }: { width: number; height: number }): boolean =>
  width > height && width >= TWO_COLUMNS_W;

const LOW_H = 480;

/** Such a window is lower than any phone that stands upright: what fills a whole phone there must do with less. */
export const isLow = ({ height }: { height: number }): boolean => height < LOW_H;

/** What fills a part of a page is measured from its column, not from the window. */
export const useColumnWidth = (): number => Math.min(useWindowDimensions().width, COLUMN_W);
