import { findFocusedRoute, type LinkingOptions } from '@react-navigation/native';
import type { RootStackParamList } from '../core/routes';
// Must be imported before the navigator mounts, to handle each history event first.
import '../platform/backButton';

/**
 * Adds the screens to the browser's history, so that its back button works as on a phone. Except for the first tab, the
 * address names the current screen, but a reload doesn't open that screen again. The app then starts as usual.
 */
export const linking: LinkingOptions<RootStackParamList> | undefined = {
  prefixes: [],
  getStateFromPath: () => undefined,
  getPathFromState(state) {
    const name = findFocusedRoute(state)?.name;
    const { pathname, searchParams } = new URL(window.location.href);
    searchParams.delete('screen');
    // When several screens close at once, the navigator searches the history for the entry with the remaining screen's
    // address. It ignores everything after a #, so the screen's name has to be a parameter.
    if (name && name !== 'Oyna' && name !== 'Main') searchParams.set('screen', name);
    const search = searchParams.toString();
    return search ? `${pathname}?${search}` : pathname;
  },
};
