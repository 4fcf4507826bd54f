import { useCallback } from 'react';
import { useAppStore } from '../core/store';

interface SignInNavigation {
  navigate(route: 'LoginSheet'): void;
}

/** Runs an action for signed-in players and asks the others to sign in. Tells which of the two it was. */
export function useRequireAuth(navigation: SignInNavigation): (action?: () => void) => boolean {
  const signedIn = useAppStore((state) => state.isAuthenticated);
  return useCallback(
    (action) => {
      if (signedIn) action?.();
      else navigation.navigate('LoginSheet');
      return signedIn;
    },
    [signedIn, navigation],
  );
}
