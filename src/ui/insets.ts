import { useContext, useMemo } from 'react';
import { type EdgeInsets, initialWindowMetrics, SafeAreaInsetsContext } from 'react-native-safe-area-context';

/** Empty space at the end of a tab's scrolling content. */
export const TAB_BAR_CONTENT_INSET = 20;

/** Approximate height of the tab bar, without the system bar below it. */
export const TAB_BAR_H = 62;

const UNKNOWN: EdgeInsets = initialWindowMetrics?.insets ?? { top: 0, bottom: 0, left: 0, right: 0 };

/**
 * Returns how much space to leave on each side for the status bar, cut-outs, the system's navigation bar and, on a
 * screen in portrait, the bar of a minimized call.
 */
export function useAppSafeArea() {
  const raw = useContext(SafeAreaInsetsContext) ?? UNKNOWN;
  return useMemo(
    () => ({
      top: Math.max(0, raw.top),
      bottom: Math.max(0, raw.bottom),
      left: raw.left,
      right: raw.right,
      raw,
    }),
    [raw],
  );
}
