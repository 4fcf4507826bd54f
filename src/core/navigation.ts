import { createNavigationContainerRef } from '@react-navigation/native';
import type { RootStackParamList, TabParamList } from './routes';

/**
 * The way to every screen from outside the screens. Ready only while the app itself shows, not while a gate stands in
 * front of it, so ask `isReady()` first. A tab can be opened by its bare name.
 */
export const navigationRef = createNavigationContainerRef<RootStackParamList & TabParamList>();

/**
 * Leads to the player's table. Where its screen lies below others already, they go: two screens would follow one table
 * twice.
 */
export function showTable(route: 'Game' | 'Lobby'): void {
  if (navigationRef.isReady()) navigationRef.navigate(route, undefined, { pop: true });
}
