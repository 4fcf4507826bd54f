import { applyCallConfig } from '../callConfig';
import { gameStateSettings, isNewGame } from '../catalog';
import { applyServerContent, hydrateAppContent } from '../content';
import { isNonBlank } from '../contentDefaults';
import { isListedPlayer } from '../guestTexts';
import { isRecord, parseList, parseRecords, toStringOrDefault, type UncheckedRecord } from '../lookup';
import { api, type ServerConfigResponse } from '../service/api';
import { getAccessToken, getBalanceStaleCount } from '../service/http';
import { refusalOf } from '../service/refusal';
import { sendLowPriority } from '../service/sendLowPriority';
import { isSessionOver, markSessionReady } from '../service/session';
import { startStopwatch, unstartedStopwatch } from '../stopwatch';
import { blockedPlayersResponseReceiver, sendPendingPlayerBlocks } from '../store/blocking';
import { chatsResponseReceiver } from '../store/chats/chatList';
import { dailyStatusResponseReceiver } from '../store/dailyStatus';
import { internalStoreState, sameSignInGuard } from '../store/internalStoreState';
import { noticesResponseReceiver } from '../store/noticeList';
import { saveAppPrefs } from '../store/prefs';
import { type AppPrefs, NOTIFY_PREFS, PRIVACY_PREFS } from '../store/prefsRecord';
import { mapUser, type Table, type User } from '../store/records';
import { sendPendingPrefs } from '../store/servedPrefs';
import { shop } from '../store/shop';
import { ownUserResponseReceiver, refreshOwnUser, stillSignedInGuard } from '../store/staleResponses';
import type { FeatureUnlockRule, ServedLeague, Store } from '../store/storeTypes';
import { openTablesFromResponse } from '../store/tables/openTables';
import { explainLostUploads } from '../store/uploads';
import { waitAtMost } from '../waitAtMost';
import { whenIdle } from '../whenIdle';

export const CONFIG_REFRESH_MS = 60_000;
const MAX_TABLES = 30;
const FIRST_TAB_TIMEOUT_MS = 500;
const REWARD_TIMEOUT_MS = 1500;

const ignore = () => undefined;
const noAnswer = () => null;
/** Whether a response has any fields. An empty or plain-text response, as from a proxy, becomes an empty record. */
const hasFields = <Answer extends object>(answer: Answer | null | undefined): answer is Answer =>
  isRecord(answer) && Object.keys(answer).length > 0;

const textOrUndefined = (value: unknown) => (isNonBlank(value) ? value : undefined);

/**
 * Converts a league sent by the service. A name or colour that isn't text could crash the app on rendering, so the
 * app's own is used instead.
 */
const rankOf = ({ code, label, color, sort, imageUrl }: UncheckedRecord): ServedLeague => ({
  code: toStringOrDefault(code),
  label: textOrUndefined(label),
  color: textOrUndefined(color),
  sort: Number(sort) || 0,
  imageUrl: textOrUndefined(imageUrl),
});

/**
 * Pairs of names for the same feature. If the first name has a value, `applyServerConfig` copies it to the second name.
 */
const ALIASES = [
  ['discover.enabled', 'discover_enabled'],
  ['discover_enabled', 'discover.enabled'],
  ['home_wheel', 'home.lucky_wheel'],
  ['chat_enabled', 'chat.enabled'],
  ['shop_enabled', 'shop.enabled'],
  ['voice_call', 'calls.voice'],
  ['video_call', 'calls.video'],
];

/** Applies the service's configuration, or safe defaults without one. */
export function applyServerConfig(store: Store, config: ServerConfigResponse | null): void {
  if (config) hasConfig = true;
  applyServerContent(config?.content);
  applyCallConfig(config?.calls);

  const flags = new Map<string, boolean>();
  const rules = new Map<string, FeatureUnlockRule>();
  for (const { code, enabled, minLevel, minRank } of parseRecords(config?.features) ?? []) {
    flags.set(String(code), Boolean(enabled));
    rules.set(String(code), { minLevel: Number(minLevel) || 0, minRank: String(minRank ?? '') });
  }
  for (const [code, alias] of ALIASES) {
    const on = flags.get(code);
    if (on !== undefined) flags.set(alias, on);
  }

  const settings = isRecord(config?.settings) ? (config.settings as ServerConfigResponse['settings']) : {};
  const games = Array.isArray(config?.games) ? config.games.map(String) : ['okey101'];
  store.setState((state) => ({
    featureFlags: { ...state.featureFlags, ...Object.fromEntries(flags) },
    featureRules: { ...state.featureRules, ...Object.fromEntries(rules) },
    ranks: Array.isArray(config?.ranks) ? config.ranks.filter(isRecord).map(rankOf) : state.ranks,
    appSettings: { ...settings, game_types: games.join(','), ...gameStateSettings(config) },
  }));
}

let sinceFetch = unstartedStopwatch;
let hasConfig = false;
let currentRefresh: Promise<boolean> | null = null;

/**
 * Fetches the configuration again while the app runs, but at most once a minute unless `force` is set. Simultaneous
 * callers share one request.
 */
export function refreshServerConfig(store: Store, { force = false } = {}): Promise<boolean> {
  if (currentRefresh) return currentRefresh;
  if (!force && sinceFetch() < CONFIG_REFRESH_MS) return Promise.resolve(false);
  sinceFetch = startStopwatch();
  currentRefresh = api
    .config()
    .then((config) => {
      if (!hasFields(config)) return false;
      applyServerConfig(store, config);
      return true;
    })
    .catch(() => false)
    .finally(() => {
      currentRefresh = null;
    });
  return currentRefresh;
}

/**
 * Call this before returning the player to a table. If the game is 101 or Okey and the app has no configuration yet,
 * loads the configuration, and rejects if that fails. Only the configuration says whether the service runs these two
 * games. Without it, the phone could deal a match of its own, and the player would lose the seat and the stake in the
 * real one.
 */
export async function requireServerConfig(store: Store, { gameType }: Pick<Table, 'gameType'>): Promise<void> {
  if (isNewGame(gameType) || hasConfig) return;
  if (!(await refreshServerConfig(store, { force: true }))) throw new Error('no configuration');
}

export interface BootstrapResult {
  ok: boolean;
  maintenance: boolean;
}

let currentRun: { token: string | null; result: Promise<BootstrapResult> } | null = null;

/**
 * Fetches the data that the app needs first. Never rejects: if a request fails, the app goes on with the data that it
 * has, or with defaults. The start of the app and a sign-in both call this, so simultaneous calls with the same access
 * token share one run.
 */
export function bootstrapFromApi(store: Store): Promise<BootstrapResult> {
  const token = getAccessToken();
  if (currentRun?.token === token) return currentRun.result;
  const result = loadEverything(store)
    .catch(() => ({ ok: false, maintenance: false }))
    .finally(() => {
      if (currentRun?.result === result) currentRun = null;
    });
  currentRun = { token, result };
  return result;
}

/** Whether data was still missing after the last run of `loadConfig`, `loadPlayer` and `loadPeople`. */
const missing = { config: false, player: false, people: false };
const MIN_CATCH_UP_INTERVAL_MS = 15_000;
let sinceCatchUp = unstartedStopwatch;

/** The `getBalanceStaleCount` for which the balance was last fetched. */
let handledStaleCount = 0;

/**
 * Fetches the balance if it is in doubt, for example because a stake may have been paid or a reward credited without a
 * response.
 */
async function refreshStaleBalance(store: Store): Promise<void> {
  const staleCount = getBalanceStaleCount();
  if (staleCount !== handledStaleCount && (await refreshOwnUser(store))) handledStaleCount = staleCount;
}

/**
 * Fetches data that is still missing because a request failed. Call this whenever the service responds: after a start
 * without a network, most games are still locked and the balance may be outdated. `isRefused` means that the service
 * refused the player's token. Everything is then fetched again, so that the token is renewed or the player signed out.
 * Except for the balance, this function fetches data every 15 seconds at most.
 */
export async function fetchMissingData(store: Store, isRefused: boolean): Promise<void> {
  if (!isRefused) void refreshStaleBalance(store);
  const needsBootstrap = missing.config || missing.player || isRefused;
  if (!(needsBootstrap || missing.people) || sinceCatchUp() < MIN_CATCH_UP_INTERVAL_MS) return;
  sinceCatchUp = startStopwatch();
  await (needsBootstrap ? bootstrapFromApi(store) : loadPeople(store));
}

/**
 * Requests everything, and waits for the configuration and the player's own record. After that, waits half a second at
 * most for the data of the first tab, and 1.5 seconds for today's reward. Whatever arrives later is still applied.
 */
async function loadEverything(store: Store): Promise<BootstrapResult> {
  shop.hydrateStoreProducts().catch(ignore);
  hydrateAppContent().catch(ignore);
  const isSignedIn = getAccessToken() !== null;
  const needed = Promise.all([loadConfig(store), !isSignedIn || loadPlayer(store)]);
  const reward = isSignedIn ? loadReward(store) : Promise.resolve();
  const firstTab = (isSignedIn ? loadLists(store) : countOnline(store)).catch(ignore);
  sendLowPriority(shop.refreshCatalog).then(shop.refreshPlayPrices).catch(ignore);
  const [maintenance, isStillSignedIn] = await needed;
  if (!isStillSignedIn) return { ok: false, maintenance: false };
  await Promise.all([waitAtMost(FIRST_TAB_TIMEOUT_MS, firstTab), waitAtMost(REWARD_TIMEOUT_MS, reward)]);
  return { ok: true, maintenance };
}

async function loadConfig(store: Store): Promise<boolean> {
  const answer = await api.config().catch(() => null);
  const config = hasFields(answer) ? answer : null;
  missing.config = !config;
  if (config) sinceFetch = startStopwatch();
  // An outage while the app runs must not close the games that the service had opened.
  if (config || !hasConfig) applyServerConfig(store, config);
  return config !== null && isInMaintenance(store);
}

/** Whether the service is closed to players, according to its last configuration. */
export const isInMaintenance = ({ getState }: Store): boolean =>
  String(getState().appSettings.maintenance_mode) === '1';

async function countOnline(store: Store): Promise<void> {
  const answer = await sendLowPriority(api.online).catch(noAnswer);
  store.setState({ onlineCount: Number(answer?.online) || 1 });
}

/**
 * Loads the signed-in player. Returns false if they turn out to be signed out, or leave before the service responds.
 */
async function loadPlayer(store: Store, isRenewed = false): Promise<boolean> {
  const { getState } = store;
  const token = getAccessToken();
  const isStillSignedIn = stillSignedInGuard();
  const isSameSignIn = sameSignInGuard();
  const receiveRecord = ownUserResponseReceiver(store);
  const me = await api.me().catch((error: unknown) => ({ error }));
  if (!isStillSignedIn()) return false;

  if ('error' in me && refusalOf(me.error)?.status === 401) {
    const isOver = getAccessToken() === token && (await isSessionOver());
    // Don't check `isStillSignedIn` here. If the session is over, its tokens may be gone, but its player still has to
    // be signed out.
    if (!isSameSignIn()) return false;
    if (isOver) {
      getState().logout();
      return false;
    }
    if (!isRenewed && getAccessToken() !== token) return loadPlayer(store, true);
  }
  const ownRecord = 'user' in me && isRecord(me.user) ? me.user : null;
  missing.player = !ownRecord;
  if (ownRecord && receiveRecord(ownRecord)) {
    shop.recoverStorePurchases({ force: true }).catch(ignore);
    applyServedPrefs(store, isStillSignedIn, ownRecord).catch(ignore);
    void explainLostUploads(store);
  }
  // Requests with the player's token don't have to wait for the lists.
  markSessionReady();
  return true;
}

/**
 * Loads the status of the daily reward. Until it is known, a reward claimed today still looks available, and the
 * service responds to a second claim as if it were the first.
 */
const loadReward = (store: Store) => api.dailyStatus().then(dailyStatusResponseReceiver(store), ignore);

/** Requests all lists, and waits for the data that the first tab shows. */
async function loadLists(store: Store): Promise<void> {
  const firstTab = [loadTables(store), countOnline(store)];
  loadPeople(store).catch(ignore);
  const receiveChats = chatsResponseReceiver(store);
  sendLowPriority(api.chats)
    .then(({ threads }) => receiveChats(threads) && store.getState().sendWaiting())
    .catch(ignore);
  const receiveNotices = noticesResponseReceiver(store);
  sendLowPriority(api.notifications)
    .then(({ notifications }) => receiveNotices(notifications))
    .catch(ignore);
  await Promise.all(firstTab);
}

/** Loads the players that this player has blocked, and those that Keşfet shows. */
async function loadPeople(store: Store): Promise<void> {
  const { getState, setState } = store;
  const isStillSignedIn = stillSignedInGuard();
  const applyBlocks = blockedPlayersResponseReceiver(store);
  const blocks = await sendLowPriority(api.blocks).catch(noAnswer);
  // Apply the blocked players at once. The app may be open by now, and would show what they write.
  applyBlocks(blocks?.ids);
  if (!isStillSignedIn()) return;
  // Keşfet may have loaded its players itself by now. Its cards must not be rearranged while somebody looks at them.
  const hasPlayers = () => getState().users.length > 0;
  const discover = await sendLowPriority(async () =>
    hasPlayers() ? { users: [] as UncheckedRecord[] } : api.discover(),
  ).catch(noAnswer);
  if (!isStillSignedIn()) return;
  const players = parseRecords(discover?.users);
  missing.people = !players || !parseList(blocks?.ids);
  void sendPendingPlayerBlocks(store);
  if (!players?.length || hasPlayers()) return;
  const ownId = getState().user.id;
  const isStranger = (one: User) => !['', 'me', 'guest', ownId].includes(one.id) && isListedPlayer(one);
  setState({ users: players.map(mapUser).filter(isStranger) });
}

/** Shows the open tables. Once the app is idle, also loads each table's own record, which may contain more details. */
async function loadTables({ getState, setState }: Store): Promise<void> {
  const isStillSignedIn = stillSignedInGuard();
  const isNewest = internalStoreState.tables.ask();
  const answer = await sendLowPriority(api.tables).catch(noAnswer);
  const listed = parseRecords(answer?.tables)?.slice(0, MAX_TABLES);
  if (!listed || !isStillSignedIn() || !isNewest()) return;
  const shown = openTablesFromResponse(listed, getState());
  setState({ tables: shown, hasTables: true });
  whenIdle(async () => {
    const detailed: UncheckedRecord[] = [];
    for (const table of listed) {
      // If the store has another list by now, that is newer than this one.
      if (!isStillSignedIn() || getState().tables !== shown) return;
      detailed.push(await readTable(table));
    }
    if (getState().tables === shown) setState({ tables: openTablesFromResponse(detailed, getState()) });
  });
}

async function readTable(listed: UncheckedRecord): Promise<UncheckedRecord> {
  const answer = await sendLowPriority(() => api.table(String(listed.id))).catch(noAnswer);
  return isRecord(answer?.table) ? answer.table : listed;
}

/**
 * Applies the settings that the service stores for the account. They replace the phone's settings, which may be
 * outdated or belong to another account, except for changes that the service hasn't confirmed yet.
 */
export async function applyServedPrefs(
  { getState }: Store,
  isStillSignedIn: () => boolean,
  ownRecord: UncheckedRecord,
): Promise<void> {
  const { prefs: prefsBefore } = getState();
  const pendingPrefs = await sendPendingPrefs();
  const notifyPrefs = await sendLowPriority(api.notifyPrefs).catch(noAnswer);
  if (!isStillSignedIn()) return;
  const served: Partial<AppPrefs> = {};
  for (const pref of PRIVACY_PREFS) if (typeof ownRecord[pref] === 'boolean') served[pref] = ownRecord[pref];
  if (hasFields(notifyPrefs)) for (const pref of NOTIFY_PREFS) served[pref] = notifyPrefs[pref] !== false;
  Object.assign(served, pendingPrefs);
  const { prefs } = getState();
  // A setting changed on this phone during the request is newer than the response.
  const changes = Object.entries(served).filter(([name, value]) => {
    const key = name as keyof AppPrefs;
    return prefs[key] === prefsBefore[key] && prefs[key] !== value;
  });
  if (changes.length > 0) await saveAppPrefs(Object.fromEntries(changes));
}
