import { onWindowMessage, tellWindows } from '../../platform/browserWindows';
import { closeAllAlerts } from '../alert';
import { setTokens } from '../service/http';
import { closeReport } from '../service/report';
import { currentUserSeed } from './builtIns';
import { internalStoreState } from './internalStoreState';
import type { Store, StoreState } from './storeTypes';

const SIGNED_IN_PREFIX = 'signed in: ';

/**
 * Tells the browser's other windows who is signed in, because windows with the same storage share one player. An empty
 * id means that nobody is signed in.
 */
export const broadcastSignedInPlayer = (playerId = ''): void => tellWindows(SIGNED_IN_PREFIX + playerId);

/** Returns empty values for data in the store that the next player must not see. */
export const emptyPlayerData = () =>
  ({
    // The next player may have blocked some of them.
    users: [],
    threads: [],
    hasChats: false,
    notifications: [],
    hasNotices: false,
    blockedUserIds: [],
    reportedUserIds: [],
    lobbyTable: null,
    game: null,
    dailyStreak: 0,
    lastClaimDate: '',
  }) satisfies Partial<StoreState>;

/**
 * Signs the player out of this window only. The stored session stays, because it may already belong to another player.
 */
export function signOutThisWindow({ getState, setState }: Store): void {
  // Leave the table before the token is cleared below, because the service accepts the leave only with the token.
  getState().endPlaySession();
  internalStoreState.signIns += 1;
  setTokens(null);
  setState({
    isAuthenticated: false,
    guestMode: false,
    user: { ...currentUserSeed },
    ...emptyPlayerData(),
  });
}

/**
 * Closes dialogs and the report form when the player changes. Otherwise, the next player could answer them. Signs this
 * window out when another window signs the player out or signs in someone else. Set up once, with the store.
 */
export function syncSignOutAcrossWindows(store: Store): void {
  store.subscribe(({ user }, previous) => {
    if (!previous.isAuthenticated || user.id === previous.user.id) return;
    closeAllAlerts();
    closeReport();
  });
  onWindowMessage((message) => {
    const { isAuthenticated, user } = store.getState();
    if (isAuthenticated && message.startsWith(SIGNED_IN_PREFIX) && message !== SIGNED_IN_PREFIX + user.id)
      signOutThisWindow(store);
  });
}
