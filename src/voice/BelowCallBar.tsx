import { type ReactNode, useContext, useMemo } from 'react';
import { useWindowDimensions } from 'react-native';
import { SafeAreaInsetsContext } from 'react-native-safe-area-context';
import { isSmallCall, useCallStore } from './callStore';

/** What the bar of a call that goes on takes from the top of each screen. */
export const CALL_BAR_ROOM = 44;

/** On a phone that lies on its side it takes so much of a table's own bar to either side of the middle. */
export const HALF_CALL = 56;

/** While a call shows as a bar, the screens begin below it. */
export function BelowCallBar({ children }: { children: ReactNode }) {
  const insets = useContext(SafeAreaInsetsContext);
  const { width, height } = useWindowDimensions();
  // A phone on its side has no height to give away, and the middle of its upper edge is free.
  const isLower = useCallStore(isSmallCall) && height > width;
  const left = useMemo(
    () => (insets && isLower ? { ...insets, top: insets.top + CALL_BAR_ROOM } : insets),
    [insets, isLower],
  );
  return <SafeAreaInsetsContext value={left}>{children}</SafeAreaInsetsContext>;
}
