import { create } from 'zustand';
import { createOkeyMatchActions } from '../games/okey/play/createOkeyMatchActions';
import { createOkey101MatchActions } from '../games/okey101/play/createOkey101MatchActions';
import { createOkey101Actions, type Okey101PlayActions } from '../games/okey101/play/okey101Actions';
import { installMatchYieldToOtherWindow, installOkey101Autosave } from '../games/okey101/play/savedGame';
import { installOkey101Settlement } from '../games/okey101/play/settle';
import { currentUserSeed } from './store/builtIns';
import { createThreadActions } from './store/chats/threadActions';
import { createGeneralActions } from './store/generalActions';
import { DEFAULT_PREFS } from './store/prefsRecord';
import { syncSignOutAcrossWindows } from './store/signInSync';
import type { AppStore, StoreState } from './store/storeTypes';
import { installMatchResultReceiver } from './store/tables/matchResults';
import { shareOpenTableAcrossWindows } from './store/tables/openInOtherWindow';
import { installMatchReportSender } from './store/tables/pendingReports';
import { createTableActions } from './store/tables/tableActions';

// Leave out `onboardingSeen`, which is absent until the stored preferences have been read.
const { onboardingSeen: _, ...prefs } = DEFAULT_PREFS;

const initialState = (): StoreState => ({
  isAuthenticated: false,
  guestMode: false,
  user: { ...currentUserSeed },
  tables: [],
  hasTables: false,
  users: [],
  threads: [],
  hasChats: false,
  // The shop fills `packages` and `subscriptions` at launch.
  packages: [],
  subscriptions: [],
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
  hasNotices: false,
  prefs,
});

/**
 * The app's main store. It lives in memory. Some of its data is also stored on the phone, such as the preferences and a
 * match that is played there. Most of the rest comes from the service.
 */
export const useAppStore = create<AppStore & Okey101PlayActions>()((_set, _get, store) => ({
  ...initialState(),
  ...createGeneralActions(store),
  ...createThreadActions(store),
  ...createTableActions(store, { okey101: createOkey101MatchActions(store), okey: createOkeyMatchActions(store) }),
  ...createOkey101Actions(store),
}));

installOkey101Autosave(useAppStore);
installMatchResultReceiver(useAppStore);
syncSignOutAcrossWindows(useAppStore);
installMatchYieldToOtherWindow(useAppStore);
installMatchReportSender(useAppStore);
installOkey101Settlement(useAppStore);
shareOpenTableAcrossWindows(useAppStore);
