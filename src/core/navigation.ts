import { createNavigationContainerRef } from '@react-navigation/native';
import type { RootStackParamList, RouteName, TabParamList } from './routes';

/**
 * The way to every screen from outside the screens. Ready only while the app itself shows, not while a gate stands in
 * front of it, so ask `isReady()` first. A tab is opened by its bare name: through "Main" new tabs come over those there.
 */
export const navigationRef = createNavigationContainerRef<RootStackParamList & TabParamList>();

/** Whether the player looks at one of these screens. */
export const isAt = (...routes: RouteName[]): boolean =>
  navigationRef.isReady() && routes.some((name) => name === navigationRef.getCurrentRoute()?.name);

/**
 * Leads to the player's table. Where its screen lies below others already, they go: two screens would follow one table
 * twice.
 */
export function showTable(route: 'Game' | 'Lobby'): void {
  if (navigationRef.isReady()) navigationRef.navigate(route, undefined, { pop: true });
}
