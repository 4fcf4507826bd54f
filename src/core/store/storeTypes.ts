import type { GameKey, TableOptions } from '../catalog';
import type { PickedPhoto } from '../service/http';
import type { CurrentGame, Okey101ConnectionState, SavedGameInfo } from './currentGame';
import type { AppPrefs } from './prefsRecord';
import type { ChatThread, ChipPackage, MessageType, Notice, Table, TableMode, User, VipPlan } from './records';

/**
 * The result that an action returns to the screen. Game moves put the text to show into `reason`, table actions one of
 * the codes of `TableEntryFailure`.
 */
export interface ActionResult {
  ok: boolean;
  reason?: string;
  /** The table where the player already sits. */
  tableId?: string;
  /** The table that was opened. */
  id?: string;
}

export type TableEntryFailure =
  | 'chips'
  | 'password'
  | 'closed'
  | 'full'
  | 'seated'
  | 'playing'
  | 'missing'
  /** Show nothing, for example because the player has signed out or is in a match by now. */
  | 'left'
  | 'error';

export interface FeatureUnlockRule {
  minLevel: number;
  minRank: string;
}

export interface ServedLeague {
  code: string;
  label?: string;
  color?: string;
  sort?: number;
  imageUrl?: string;
}

export interface StoreState {
  isAuthenticated: boolean;
  guestMode: boolean;
  user: User;
  tables: Table[];
  /**
   * Whether the service has sent the list of tables. Until then, an empty `tables` doesn't mean that there are none.
   */
  hasTables: boolean;
  users: User[];
  threads: ChatThread[];
  /** Whether the service has sent the chats. */
  hasChats: boolean;
  packages: ChipPackage[];
  subscriptions: VipPlan[];
  dailyStreak: number;
  /** The service's date at the last claim, as YYYY-MM-DD (see `serviceToday`). Empty if none is known. */
  lastClaimDate: string;
  game: CurrentGame | null;
  lobbyTable: Table | null;
  online: Okey101ConnectionState | null;
  lobbyReady: Record<string, boolean>;
  onlineCount: number;
  blockedUserIds: string[];
  reportedUserIds: string[];
  featureFlags: Record<string, boolean>;
  featureRules: Record<string, FeatureUnlockRule>;
  /** The leagues as the service has sent them. `isFeatureEnabled` expects the lowest first. */
  ranks: ServedLeague[];
  appSettings: Record<string, string | number>;
  notifications: Notice[];
  /** Whether the service has sent the notices. */
  hasNotices: boolean;
  /** `onboardingSeen` is absent until the stored preferences have been read. */
  prefs: Omit<AppPrefs, 'onboardingSeen'> & Partial<Pick<AppPrefs, 'onboardingSeen'>>;
}

export type PurchaseResult = 'ok' | 'pending' | 'queued' | 'cancelled' | 'offline' | 'unavailable' | 'failed';

export interface GeneralStoreActions {
  /** Applies the player's own record from the service and signs them in. */
  applyRemoteUser(record: object): void;
  logout(): void;
  isFeatureEnabled(code: string, standard?: boolean): boolean;
  /** Claims today's reward and returns its chips; 0 if it has already been claimed. */
  claimDailyBonus(): number;
  /** A negative amount deducts chips. */
  addChips(amount: number): void;
  purchasePackage(productId: string): Promise<PurchaseResult>;
  applyPurchaseBalance(chips: number, isVip?: boolean): void;
  blockUser(userId: string): void;
  unblockUser(userId: string): void;
  reportUser(userId: string, category?: string): void;
  updateProfile(changes: Partial<User>): void;
}

export interface NewTableRequest {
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

export interface TableStoreActions {
  createTable(request: NewTableRequest): Promise<ActionResult>;
  joinTable(tableId: string, password?: string): Promise<ActionResult>;
  restoreLobby(table: Table): void;
  /** Resolves to true if the player sits in a lobby again. */
  returnToTableLobby(options?: { rounds?: number }): Promise<boolean>;
  /**
   * Returns the player from a match to the lobby of the same table, if the table is waiting for players. If the player
   * no longer counts as ready there, a dialog tells them, unless `knowsWhy` is set. Resolves to true if the player is
   * in that lobby.
   */
  returnToWaitingTable(tableId: string, knowsWhy?: boolean): Promise<boolean>;
  setLobbyReady(userId: string, ready: boolean): Promise<void>;
  fillLobbyWithBots(): void;
  /** Returns false if the match can't begin. */
  startGameFromLobby(options?: GameStartOptions): boolean;
  leaveGame(options?: { abandon?: boolean }): void;
  /**
   * Gives up the player's table when they sign out or another player signs in. A match that can be saved on the phone
   * is saved instead. It stays in `game` until the caller clears the player's data, because removing it here would look
   * as if the player had left the table.
   */
  endPlaySession(): void;
}

/** Saving and resuming a 101 match that is played on this phone. */
export interface SavedGameStoreActions {
  saveGameSnapshot(): Promise<void>;
  loadSavedGame(): Promise<SavedGameInfo | null>;
  resumeSavedGame(): Promise<boolean>;
  discardSavedGame(): Promise<void>;
}

export interface SentGift {
  id: string;
  cost: number;
}

export interface ThreadStoreActions {
  /** Resolves to true if the service's messages are loaded. */
  loadThreadMessages(threadId: string): Promise<boolean>;
  /**
   * Returns the id of the chat with that player and creates the chat if needed. Returns an empty string if there can't
   * be one, or if this phone doesn't know the player and `peer` is missing.
   */
  ensureThread(userId: string, peer?: User): string;
  sendMessage(userId: string, text: string, type?: MessageType, gift?: SentGift): void;
  sendPhoto(userId: string, photo: PickedPhoto): void;
  /**
   * Tries to send the messages that are still waiting in any chat, including recent ones from an earlier run of the
   * app. Call it after the service has listed the chats.
   */
  sendWaiting(): Promise<void>;
}

export type AppStore = StoreState &
  GeneralStoreActions &
  ThreadStoreActions &
  TableStoreActions &
  SavedGameStoreActions;

/** The part of the app store that functions with a `store` parameter use. */
export interface Store {
  getState(): AppStore;
  setState(change: Partial<AppStore> | ((state: AppStore) => Partial<AppStore>)): void;
  subscribe(listener: (state: StoreState, previous: StoreState) => void): unknown;
}
