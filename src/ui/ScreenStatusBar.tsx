import { useEffect, useState } from 'react';
import { StatusBar, type StatusBarProps } from 'react-native';
import { onAppActive } from '../platform/appState';
import { useIsScreenFocused } from './screenFocus';

/**
 * Sets the status bar's style while this screen is focused, and again when the app returns from the background, because
 * some phones forget the style there.
 */
export function ScreenStatusBar({ barStyle }: Required<Pick<StatusBarProps, 'barStyle'>>) {
  const isInFront = useIsScreenFocused(true);
  const [returns, setReturns] = useState(0);
  useEffect(() => (isInFront ? onAppActive(() => setReturns((times) => times + 1)) : undefined), [isInFront]);
  return isInFront ? <StatusBar key={returns} barStyle={barStyle} /> : null;
}
