/*
 * Holds types only: each `navigate` overload ties a route name to the parameters that the route
 * accepts.
 */
import type { CallNavigation } from '../../voice/startCall';

/** The parts of the navigation that a player's profile uses. */
export interface PlayerNavigation extends CallNavigation {
  navigate(route: 'LoginSheet', params?: { reason: 'link'; message?: string }): void;
  navigate(route: 'Shop', params?: { section: 'subs' }): void;
  navigate(route: 'Chat', params: { threadId: string; userId: string }): void;
  navigate(route: 'Main'): void;
  /**
   * `routes[index - 1]` is the screen below, or undefined when `index` is 0.
   */
  getState(): { index: number; routes: readonly { name: string; params?: object }[] };
  canGoBack(): boolean;
  goBack(): void;
  isFocused(): boolean;
}
