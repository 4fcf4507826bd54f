import { createNavigationContainerRef } from '@react-navigation/native';
import type { RootStackParamList, RouteName, TabParamList } from './routes';

/**
 * Navigates from outside the screens. Check `isReady()` first: it is false while a gate is shown instead of the app.
 * Open a tab by its bare name: navigating to "Main" would stack new tabs on top of the existing ones.
 */
export const navigationRef = createNavigationContainerRef<RootStackParamList & TabParamList>();

/** Whether one of these screens is focused. */
export const isAt = (...routes: RouteName[]): boolean =>
  navigationRef.isReady() && routes.some((name) => name === navigationRef.getCurrentRoute()?.name);

/**
 * Opens the screen of the player's table. If it is already in the stack, the screens above it close: with a second
 * copy, two screens would follow the same table.
 */
export function showTable(route: 'Game' | 'Lobby'): void {
  if (navigationRef.isReady()) navigationRef.navigate(route, undefined, { pop: true });
}
