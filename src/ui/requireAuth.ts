import { useCallback } from 'react';
import { useAppStore } from '../core/store';

interface SignInNavigation {
  navigate(route: 'LoginSheet'): void;
}

/**
 * Returns a function that runs an action for signed-in players and asks others to sign in. It returns whether the
 * player is signed in.
 */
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
