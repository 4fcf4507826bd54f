import { useEffect, useState } from 'react';
import { StatusBar, type StatusBarProps } from 'react-native';
import { onAppActive } from '../platform/appState';
import { useScreenFocus } from './useScreenFocus';

/** How the phone's own bar looks while the screen around is in front. Some phones forget that while the app is away. */
export function ScreenStatusBar({ barStyle }: Required<Pick<StatusBarProps, 'barStyle'>>) {
  const isInFront = useScreenFocus(true);
  const [returns, setReturns] = useState(0);
  useEffect(() => (isInFront ? onAppActive(() => setReturns((times) => times + 1)) : undefined), [isInFront]);
  return isInFront ? <StatusBar key={returns} barStyle={barStyle} /> : null;
}
