import { findFocusedRoute, type LinkingOptions } from '@react-navigation/native';
import type { RootStackParamList } from '../core/routes';
// Hears of each step in the history first, so it must be there before the navigator.
import '../platform/backButton';

/**
 * Gives the browser's back button one step for each screen. The address shows where the player is, but opens nothing: a
 * reloaded page starts like the app.
 */
export const linking: LinkingOptions<RootStackParamList> | undefined = {
  prefixes: [],
  getStateFromPath: () => undefined,
  getPathFromState(state) {
    const name = findFocusedRoute(state)?.name;
    const { pathname, searchParams } = new URL(window.location.href);
    searchParams.delete('screen');
    // The navigator tells steps apart by this, not by a hash, when it leaves several screens at once.
    if (name && name !== 'Oyna' && name !== 'Main') searchParams.set('screen', name);
    const search = searchParams.toString();
    return search ? `${pathname}?${search}` : pathname;
  },
};
