import { create } from 'zustand';
import { autosaveGame } from '../games/okey101/play/life';
import { settleMatches } from '../games/okey101/play/settle';
import { playSlice } from '../games/okey101/play/slice';
import { currentUserSeed, mockPackages, mockSubscriptions } from './builtIns';
import { createGeneralActions } from './generalActions';
import { bookServiceMatches } from './matchRewards';
import { DEFAULT_PREFS } from './prefsRecord';
import type { AppState, AppStore } from './storeTypes';
import { createTableActions } from './tableActions';
import { createThreadActions } from './threadActions';

// An absent version tells the entry gate that the stored choices have not been read yet.
const { onboardingSeen: _, ...prefs } = DEFAULT_PREFS;

const initialState = (): AppState => ({
  isAuthenticated: false,
  guestMode: false,
  user: { ...currentUserSeed },
  tables: [],
  users: [],
  threads: [],
  packages: mockPackages,
  subscriptions: mockSubscriptions,
  dailyStreak: 0,
  lastClaimDate: '',
  game: null,
  lobbyTable: null,
  online: null,
  lobbyReady: {},
  onlineCount: 0,
  blockedUserIds: [],
  reportedUserIds: [],
  featureFlags: {},
  featureRules: {},
  ranks: [],
  appSettings: {},
  notifications: [],
  prefs,
});

/**
 * The one store of the app. It lives in memory: the preferences and the match on the phone are read back at the start,
 * everything else comes from the service.
 */
export const useAppStore = create<AppStore>()((set, get) => ({
  ...initialState(),
  ...createGeneralActions(set, get),
  ...createThreadActions(set, get),
  ...createTableActions(set, get),
  ...playSlice(set, get),
}));

autosaveGame(useAppStore);
bookServiceMatches(useAppStore);
settleMatches(useAppStore);
