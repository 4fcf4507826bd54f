import { useMemo } from 'react';
import { COLUMN_W, column } from '../ui/column';
import { useAppSafeArea } from '../ui/insets';
import { useBottomInset } from '../ui/pillInset';
import { spacing } from '../ui/theme';

/**
 * Returns the style of a page's scrolling content: one column of readable width. Its padding leaves space for cut-outs,
 * the system's navigation bar and the pill that leads back to a table.
 */
export function usePageColumnStyle({ maxWidth = COLUMN_W, below = 32 } = {}) {
  const { left, right } = useAppSafeArea();
  const end = useBottomInset();
  return useMemo(
    () => ({
      ...column,
      maxWidth: maxWidth + left + right,
      gap: spacing.xl,
      paddingTop: spacing.sm,
      paddingLeft: left + spacing.lg,
      paddingRight: right + spacing.lg,
      paddingBottom: end + below,
    }),
    [end, left, right, maxWidth, below],
  );
}
