import { useMemo } from 'react';
import { useAppSafeArea } from '../ui/insets';
import { spacing } from '../ui/theme';

/** How the content of a page lies in its scroll view: one column, no wider than can be read, clear of the phone's bars. */
export function usePageColumn({ maxWidth = 640, below = 32 } = {}) {
  const { bottom, left, right } = useAppSafeArea();
  return useMemo(
    () => ({
      alignSelf: 'center' as const,
      width: '100%' as const,
      maxWidth: maxWidth + left + right,
      gap: spacing.xl,
      paddingTop: spacing.sm,
      paddingLeft: left + spacing.lg,
      paddingRight: right + spacing.lg,
      paddingBottom: bottom + below,
    }),
    [bottom, left, right, maxWidth, below],
  );
}
