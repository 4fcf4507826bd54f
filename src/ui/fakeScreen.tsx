import { NavigationContext } from '@react-navigation/native';
import type { ReactNode } from 'react';
import { noteNewFront } from './useScreenFocus';

/** The screen around what a test shows. Something else can come in front of it. */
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
    /** Puts it around the content. */
    around: (content: ReactNode) => <NavigationContext value={navigation as never}>{content}</NavigationContext>,
    setFocused(focused: boolean) {
      isFocused = focused;
      noteNewFront();
      for (const changed of watchers) changed();
    },
  };
}
