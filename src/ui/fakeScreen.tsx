import { NavigationContext } from '@react-navigation/native';
import type { ReactNode } from 'react';
import { noteScreenSwitch } from './useScreenFocus';

/** For tests: a screen around some content, which can lose the focus and regain it. */
export function fakeScreen() {
  let isFocused = true;
  const watchers = new Set<() => void>();
  const navigation = {
    isFocused: () => isFocused,
    getParent: () => undefined,
    addListener: (_event: string, changed: () => void) => {
      watchers.add(changed);
      return () => watchers.delete(changed);
    },
  };
  return {
    /** Wraps the content in the screen. */
    around: (content: ReactNode) => <NavigationContext value={navigation as never}>{content}</NavigationContext>,
    setFocused(focused: boolean) {
      isFocused = focused;
      noteScreenSwitch();
      for (const changed of watchers) changed();
    },
  };
}
