/*
 * Brings the app's shared state to a known start for a test, so that nothing from an earlier
 * sign-in remains, and builds table records from defaults that a test overrides.
 */
import { unstartedStopwatch } from '../stopwatch';
import { useAppStore } from '../store';
import { internalStoreState } from '../store/internalStoreState';
import type { Table, User } from '../store/records';
import { setTokens } from './http';

const initialState = useAppStore.getState();

/** Resets the app store in a test and signs in this player. */
export function fakeSignIn(player: Partial<User> & { id: string }): void {
  setTokens({ access_token: 'anahtar' });
  clearTimeout(internalStoreState.retryTimer);
  internalStoreState.pendingReports = [];
  internalStoreState.mayBeSeated = false;
  internalStoreState.signIns += 1;
  internalStoreState.sinceDailyAsked = unstartedStopwatch;
  internalStoreState.dayEnd = null;
  // `true` replaces the whole state instead of merging into it. This has to precede
  // `applyRemoteUser`, or it would wipe the new player.
  useAppStore.setState(initialState, true);
  useAppStore.getState().applyRemoteUser({ chips: 10_000, ...player });
}

export const fakeTable = (changes: Partial<Table> & { id: string }): Table => ({
  gameType: 'okey101',
  name: 'Masa',
  city: 'İzmir',
  rankTier: 'BRONZ',
  mode: 'TEK',
  stake: 0,
  players: [],
  maxPlayers: 4,
  status: 'waiting',
  ...changes,
});
