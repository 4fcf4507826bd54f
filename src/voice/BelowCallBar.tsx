import { type ReactNode, useContext, useMemo } from 'react';
import { useWindowDimensions } from 'react-native';
import { SafeAreaInsetsContext } from 'react-native-safe-area-context';
import { isCallMinimized, useCallStore } from './callStore';

/** Height of the space for a minimized call's bar. In portrait, it is added to the top inset of each screen. */
export const CALL_BAR_H = 44;

/** About half the width of the call's bar in landscape, where it covers the middle of a table's own bar. */
export const MINIMIZED_CALL_BAR_HALF_W = 56;

/** Moves its children down while a minimized call shows as a bar above them. */
export function BelowCallBar({ children }: { children: ReactNode }) {
  const insets = useContext(SafeAreaInsetsContext);
  const { width, height } = useWindowDimensions();
  // In landscape, the children stay where they are, because a phone has no height to spare.
  const isBarAbove = useCallStore(isCallMinimized) && height > width;
  const screenInsets = useMemo(
    () => (insets && isBarAbove ? { ...insets, top: insets.top + CALL_BAR_H } : insets),
    [insets, isBarAbove],
  );
  return <SafeAreaInsetsContext value={screenInsets}>{children}</SafeAreaInsetsContext>;
}
