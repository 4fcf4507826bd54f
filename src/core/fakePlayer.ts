import { setTokens } from './http';
import type { Table, User } from './records';
import { useAppStore } from './store';

const start = useAppStore.getState();

/** A fresh app of a test, in which this player is signed in. */
export function signedIn(player: Partial<User> & { id: string }): void {
  setTokens({ access_token: 'anahtar' });
  useAppStore.setState(start, true);
  useAppStore.getState().applyRemoteUser({ chips: 10_000, ...player });
}

export const openTable = (changes: Partial<Table> & { id: string }): Table => ({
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
