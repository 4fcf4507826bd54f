import { CommonActions, createNavigationContainerRef, type NavigationState } from '@react-navigation/native';
import type { RootStackParamList, RouteName, TabParamList } from './routes';

/**
 * Navigates from outside the screens. Check `isReady()` first: it is false while a gate is shown instead of the app.
 * Open a tab by its bare name: navigating to "Main" could stack new tabs on top of the existing ones.
 */
export const navigationRef = createNavigationContainerRef<RootStackParamList & TabParamList>();

/** Whether one of these screens is focused. */
export const isScreenFocused = (...routes: RouteName[]): boolean =>
  navigationRef.isReady() && routes.some((name) => name === navigationRef.getCurrentRoute()?.name);

/**
 * Opens the screen of the player's table. If it is already in the stack, the screens above it close: with a second
 * copy, two screens would follow the same table.
 */
export function showTable(route: 'Game' | 'Lobby'): void {
  if (navigationRef.isReady()) navigationRef.navigate(route, undefined, { pop: true });
}

export const getRootStackState = () => (navigationRef.isReady() ? navigationRef.getRootState() : undefined);

/**
 * Returns an action that replaces all screens of the stack with `routes` and focuses the last one. The stack itself
 * stays. With a new stack, a browser wouldn't go back in its history, and its back button would lead to screens that no
 * longer exist.
 */
export function resetStackAction(stack: NavigationState, routes: { name: string; key?: string; state?: object }[]) {
  const state = { ...stack, index: routes.length - 1, routes } as NavigationState;
  return { ...CommonActions.reset(state), target: stack.key };
}

/** Removes the lobby's screen, even from below other screens. Those and the tabs stay. */
export function leaveLobbyScreen(): void {
  const stack = getRootStackState();
  const others = stack?.routes.filter(({ name }) => name !== 'Lobby') ?? [];
  if (stack && others.length < stack.routes.length) navigationRef.dispatch(resetStackAction(stack, others));
}
