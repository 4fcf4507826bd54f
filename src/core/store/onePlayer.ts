import { onWindowWord, tellWindows } from '../../platform/playerWindow';
import { dropAlerts } from '../alert';
import { setTokens } from '../service/http';
import { closeReport } from '../service/report';
import { currentUserSeed } from './builtIns';
import { storeGuards } from './storeGuards';
import type { AppState, Store } from './storeTypes';

const WHO = 'signed in: ';

/** All windows of a browser have one player, as a phone has. Without an id nobody is signed in. */
export const tellWhoPlays = (playerId = ''): void => tellWindows(WHO + playerId);

/** What the store holds of one player, empty for the next. */
export const nothingOfAPlayer = () =>
  ({
    // Whom one player meets, the next one may have blocked.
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

/** Nobody plays in this window any more. The stored session may already be another player's. */
export function endSignIn({ getState, setState }: Store): void {
  // Leaving goes out with the token that is cleared next.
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
 * What this window still sent, stored or asked for the player of before would fall to the next one. Set up once, with the
 * store.
 */
export function followOnePlayer(store: Store): void {
  store.subscribe(({ user }, former) => {
    if (!former.isAuthenticated || user.id === former.user.id) return;
    dropAlerts();
    closeReport();
  });
  onWindowWord((word) => {
    const { isAuthenticated, user } = store.getState();
    if (isAuthenticated && word.startsWith(WHO) && word !== WHO + user.id) endSignIn(store);
  });
}
