import { onWindowWord, tellWindows } from '../../platform/playerWindow';
import { dropAlerts } from '../alert';
import { setTokens } from '../service/http';
import { closeReport } from '../service/report';
import { currentUserSeed } from './builtIns';
import { storeGuards } from './storeGuards';
import type { AppState, Store } from './storeTypes';

const WHO = 'signed in: ';

/**
 * Tells the browser's other windows who is signed in: all windows share one player, as on a phone. Without an id,
 * nobody is.
 */
export const tellWhoPlays = (playerId = ''): void => tellWindows(WHO + playerId);

/** Returns empty values for everything in the store that belongs to one player. */
export const nothingOfAPlayer = () =>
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
  }) satisfies Partial<AppState>;

/** Signs the player out of this window only. The stored session may already be another player's. */
export function clearSignIn({ getState, setState }: Store): void {
  // Sends the leave while the token, which is cleared below, still works.
  getState().endPlaySession();
  storeGuards.signIns += 1;
  setTokens(null);
  setState({
    isAuthenticated: false,
    guestMode: false,
    user: { ...currentUserSeed },
    ...nothingOfAPlayer(),
  });
}

/**
 * Closes dialogs and reports when the player changes, as the next player would answer them. Signs this window out when
 * another window signs the player out or signs in someone else. Set up once, with the store.
 */
export function syncSignInAcrossWindows(store: Store): void {
  store.subscribe(({ user }, former) => {
    if (!former.isAuthenticated || user.id === former.user.id) return;
    dropAlerts();
    closeReport();
  });
  onWindowWord((word) => {
    const { isAuthenticated, user } = store.getState();
    if (isAuthenticated && word.startsWith(WHO) && word !== WHO + user.id) clearSignIn(store);
  });
}
