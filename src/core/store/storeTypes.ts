import type { GameKey, TableOptions } from '../catalog';
import type { PickedPhoto } from '../service/http';
import type { AppPrefs } from './prefsRecord';
import type { ChatThread, ChipPackage, MessageType, Notice, Table, TableMode, User, VipPlan } from './records';
import type { OnlineGame, SavedGameInfo, TableGame } from './tableGame';

/**
 * What an action tells the screen that called it. Game moves give the text to show as `reason`, table actions one of
 * the codes of `TableFailure`.
 */
export interface ActionResult {
  ok: boolean;
  reason?: string;
  /** The table where the player already sits. */
  tableId?: string;
  /** The table that was opened. */
  id?: string;
}

export type TableFailure =
  | 'chips'
  | 'password'
  | 'closed'
  | 'full'
  | 'seated'
  | 'playing'
  | 'missing'
  /** Signed out meanwhile: there is nobody to be told. */
  | 'left'
  | 'error';

export interface FeatureRule {
  minLevel: number;
  minRank: string;
}

export interface LeagueRank {
  code: string;
  label?: string;
  color?: string;
  sort?: number;
  imageUrl?: string;
}

export interface AppState {
  isAuthenticated: boolean;
  guestMode: boolean;
  user: User;
  tables: Table[];
  /** The service has listed them. Until then, that there are none says nothing. */
  hasTables: boolean;
  users: User[];
  threads: ChatThread[];
  /** The same for the chats. */
  hasChats: boolean;
  packages: ChipPackage[];
  subscriptions: VipPlan[];
  dailyStreak: number;
  /** Local calendar date of the last claim (YYYY-MM-DD), empty for never. */
  lastClaimDate: string;
  game: TableGame | null;
  lobbyTable: Table | null;
  online: OnlineGame | null;
  lobbyReady: Record<string, boolean>;
  onlineCount: number;
  blockedUserIds: string[];
  reportedUserIds: string[];
  featureFlags: Record<string, boolean>;
  featureRules: Record<string, FeatureRule>;
  /** Lowest first. */
  ranks: LeagueRank[];
  appSettings: Record<string, string | number>;
  notifications: Notice[];
  /** The same for the notices. */
  hasNotices: boolean;
  /** `onboardingSeen` is absent until the stored preferences have been read. */
  prefs: Omit<AppPrefs, 'onboardingSeen'> & Partial<Pick<AppPrefs, 'onboardingSeen'>>;
}

export type PurchaseResult = 'ok' | 'pending' | 'queued' | 'cancelled' | 'offline' | 'unavailable' | 'failed';

export interface GeneralActions {
  /** Signs the player in with a user record of the service. */
  applyRemoteUser(record: object): void;
  logout(): void;
  isFeatureEnabled(code: string, standard?: boolean): boolean;
  /** The chips of the reward claimed now; 0 when today's is already taken. */
  claimDailyBonus(): number;
  /** Pays with a negative amount. */
  addChips(amount: number): void;
  purchasePackage(productId: string): Promise<PurchaseResult>;
  applyPurchaseBalance(chips: number, isVip?: boolean): void;
  blockUser(userId: string): void;
  unblockUser(userId: string): void;
  reportUser(userId: string, category?: string): void;
  updateProfile(changes: Partial<User>): void;
}

export interface TableRequest {
  stake: number;
  mode: TableMode;
  rounds: number;
  name?: string;
  isPrivate?: boolean;
  password?: string;
  /** Absent for 101. */
  gameType?: GameKey;
  options?: TableOptions;
}

export interface GameStartOptions {
  fillBots?: boolean;
  /** The match had begun before this phone saw its countdown. */
  isUnderWay?: boolean;
}

export interface TableActions {
  createTable(request: TableRequest): Promise<ActionResult>;
  joinTable(tableId: string, password?: string): Promise<ActionResult>;
  restoreLobby(table: Table): void;
  /** True when the player sits in a lobby again. */
  returnToTableLobby(options?: { rounds?: number }): Promise<boolean>;
  /**
   * Leads from a match that the service doesn't play to the lobby, if the table waits there for its players. There they read
   * why, unless the match has said so.
   */
  returnToWaitingTable(tableId: string, knowsWhy?: boolean): Promise<boolean>;
  setLobbyReady(userId: string, ready: boolean): Promise<void>;
  fillLobbyWithBots(): void;
  /** False while the match can't begin. */
  startGameFromLobby(options?: GameStartOptions): boolean;
  leaveGame(options?: { abandon?: boolean }): void;
  /**
   * Gives up whatever the player sits at, before somebody else takes over the phone. A match that the phone keeps stays in
   * the store until they do, as the table to come back to.
   */
  endPlaySession(): void;
}

/** A match that only this phone holds outlives the app. */
export interface SavedGameActions {
  saveGameSnapshot(): Promise<void>;
  loadSavedGame(): Promise<SavedGameInfo | null>;
  resumeSavedGame(): Promise<boolean>;
  discardSavedGame(): Promise<void>;
}

export interface SentGift {
  id: string;
  cost: number;
}

export interface ThreadActions {
  /** True when the service's messages are there. */
  loadThreadMessages(threadId: string): Promise<boolean>;
  /** The thread's id, or an empty text when no chat with that player can be had. */
  ensureThread(userId: string, peer?: User): string;
  sendMessage(userId: string, text: string, type?: MessageType, gift?: SentGift): void;
  sendPhoto(userId: string, photo: PickedPhoto): void;
  /**
   * Call it when the service has listed the chats: what got stuck on its way out goes on, whether its chat is open or not,
   * and also what an earlier run of the app has left.
   */
  sendWaiting(): Promise<void>;
}

export type AppStore = AppState & GeneralActions & ThreadActions & TableActions & SavedGameActions;

/** The app store, as it is handed to the modules that it is made of. */
export interface Store {
  getState(): AppStore;
  setState(change: Partial<AppStore> | ((state: AppStore) => Partial<AppStore>)): void;
  subscribe(listener: (state: AppState, previous: AppState) => void): unknown;
}
