import { useMemo } from 'react';
import { COLUMN_W, column } from '../ui/column';
import { useAppSafeArea } from '../ui/insets';
import { usePageEnd } from '../ui/pillRoom';
import { spacing } from '../ui/theme';

/** How the content of a page lies in its scroll view: one column, no wider than can be read, clear of what covers its edges. */
export function usePageColumn({ maxWidth = COLUMN_W, below = 32 } = {}) {
  const { left, right } = useAppSafeArea();
  const end = usePageEnd();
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
