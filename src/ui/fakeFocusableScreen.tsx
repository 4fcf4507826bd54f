import { NavigationContext } from '@react-navigation/native';
import type { ReactNode } from 'react';
import { notifyScreenSwitchListeners } from './screenFocus';

/** For tests: a screen that can lose the focus and regain it. */
export function fakeFocusableScreen() {
  let isFocused = true;
  const listeners = new Set<() => void>();
  const navigation = {
    isFocused: () => isFocused,
    getParent: () => undefined,
    addListener: (_event: string, listener: () => void) => {
      listeners.add(listener);
      return () => listeners.delete(listener);
    },
  };
  return {
    /** Wraps the content in the screen. */
    around: (content: ReactNode) => <NavigationContext value={navigation as never}>{content}</NavigationContext>,
    setFocused(focused: boolean) {
      isFocused = focused;
      notifyScreenSwitchListeners();
      for (const listener of listeners) listener();
    },
  };
}
