import { isListedPlayer } from '../account/guestTexts';
import { dateKey } from '../economy/dailyStreak';
import { whenIdle } from '../ui/whenIdle';
import { applyCallConfig } from '../voice/callConfig';
import { api, type ServerConfig } from './api';
import { gameStateSettings } from './catalog';
import { applyServerContent, hydrateAppContent } from './content';
import { stillPlaying } from './generalActions';
import { ApiFailure, getAccessToken } from './http';
import { isRecord, type Loose } from './lookup';
import { saveAppPrefs } from './prefs';
import { mapNotice, mapTable, mapUser, mergeThreads, type Table, type User } from './records';
import { keepEqual } from './sameData';
import { isSessionOver, keepUser, markSessionReady } from './session';
import { shop } from './shop';
import type { AppStoreApi, FeatureRule, LeagueRank } from './storeTypes';

export const CONFIG_REFRESH_MS = 60_000;
const TABLES_READ = 30;

const ignore = () => undefined;
/** An empty record is what remains of a page that something on the way answered with. */
const hasFields = <Answer extends object>(answer: Answer | null | undefined): answer is Answer =>
  isRecord(answer) && Object.keys(answer).length > 0;
const recordsOf = (value: unknown): Loose[] => (Array.isArray(value) ? value.filter(isRecord) : []);

/** Features that the service names in two styles. What stands later in the list holds when both are sent. */
const ALIASES = [
  ['discover.enabled', 'discover_enabled'],
  ['discover_enabled', 'discover.enabled'],
  ['home_wheel', 'home.lucky_wheel'],
  ['chat_enabled', 'chat.enabled'],
  ['shop_enabled', 'shop.enabled'],
  ['voice_call', 'calls.voice'],
  ['video_call', 'calls.video'],
];

/** Takes over the service's configuration; without one, what is safe to assume. */
export function applyServerConfig(store: AppStoreApi, config: ServerConfig | null): void {
  if (config) holdsConfig = true;
  applyServerContent(config?.content);
  applyCallConfig(config?.calls);

  const flags = new Map<string, boolean>();
  const rules = new Map<string, FeatureRule>();
  for (const { code, enabled, minLevel, minRank } of recordsOf(config?.features)) {
    flags.set(String(code), Boolean(enabled));
    rules.set(String(code), { minLevel: Number(minLevel) || 0, minRank: String(minRank ?? '') });
  }
  for (const [code, alias] of ALIASES) {
    const on = flags.get(code);
    if (on !== undefined) flags.set(alias, on);
  }

  const settings = isRecord(config?.settings) ? (config.settings as ServerConfig['settings']) : {};
  const games = Array.isArray(config?.games) ? config.games.map(String) : ['okey101'];
  store.setState((state) => ({
    featureFlags: { ...state.featureFlags, ...Object.fromEntries(flags) },
    featureRules: { ...state.featureRules, ...Object.fromEntries(rules) },
    ranks: Array.isArray(config?.ranks) ? (recordsOf(config.ranks) as unknown as LeagueRank[]) : state.ranks,
    appSettings: { ...settings, game_types: games.join(','), ...gameStateSettings(config) },
  }));
}

let lastFetch = 0;
let holdsConfig = false;
let refresh: Promise<boolean> | null = null;

/** Fetches the configuration again while the app runs. Callers at the same time share one request. */
export function refreshServerConfig(store: AppStoreApi, { force = false } = {}): Promise<boolean> {
  if (refresh) return refresh;
  if (!force && Date.now() - lastFetch < CONFIG_REFRESH_MS) return Promise.resolve(false);
  lastFetch = Date.now();
  refresh = api
    .config()
    .then((config) => {
      if (!hasFields(config)) return false;
      applyServerConfig(store, config);
      return true;
    })
    .catch(() => false)
    .finally(() => {
      refresh = null;
    });
  return refresh;
}

export interface BootstrapResult {
  ok: boolean;
  maintenance: boolean;
}

let running: { token: string | null; result: Promise<BootstrapResult> } | null = null;

/**
 * Asks the service for everything that the app shows. Never fails; what doesn't come stays as it was. The start of the app
 * and the sign-in within it both ask: for one session everything is fetched once.
 */
export function bootstrapFromApi(store: AppStoreApi): Promise<BootstrapResult> {
  const token = getAccessToken();
  if (running?.token === token) return running.result;
  const result = loadEverything(store)
    .catch(() => ({ ok: false, maintenance: false }))
    .finally(() => {
      if (running?.result === result) running = null;
    });
  running = { token, result };
  return result;
}

/** All requests go out together: on a slow line each wait for another one would be seen. */
async function loadEverything(store: AppStoreApi): Promise<BootstrapResult> {
  shop.hydrateStoreProducts().catch(ignore);
  hydrateAppContent().catch(ignore);
  const [maintenance, isHere] = await Promise.all([
    loadConfig(store),
    getAccessToken() === null || loadPlayer(store),
    loadPublic(store),
  ]);
  return isHere ? { ok: true, maintenance } : { ok: false, maintenance: false };
}

async function loadConfig(store: AppStoreApi): Promise<boolean> {
  const answer = await api.config().catch(() => null);
  const config = hasFields(answer) ? answer : null;
  if (config) lastFetch = Date.now();
  // An outage while the app runs must not close the games that the service had opened.
  if (config || !holdsConfig) applyServerConfig(store, config);
  return String(config?.settings?.maintenance_mode ?? '0') === '1';
}

async function loadPublic(store: AppStoreApi): Promise<void> {
  const [catalog, online] = await Promise.all([
    api.shopPackages().catch(() => ({ packages: [] })),
    api.online().catch(() => null),
  ]);
  store.setState({ onlineCount: Number(online?.online) || 1 });
  shop.applyServerCatalog(catalog);
  shop.refreshPlayPrices().catch(ignore);
}

/** False when the player turned out to be signed out, or has left while the service answered. */
async function loadPlayer(store: AppStoreApi, renewed = false): Promise<boolean> {
  const { getState, setState } = store;
  const { dailyStreak, lastClaimDate, user } = getState();
  const token = getAccessToken();
  let isHere = stillPlaying(getState);

  const noAnswer = () => null;
  const lists = Promise.all([
    api.discover().catch(noAnswer),
    api.tables().catch(noAnswer),
    api.chats().catch(noAnswer),
    api.dailyStatus().catch(noAnswer),
    api.notifications().catch(noAnswer),
    api.blocks().catch(noAnswer),
  ]);
  const me = await api.me().catch((error: unknown) => ({ error }));
  if (!isHere()) return false;

  if ('error' in me && me.error instanceof ApiFailure && me.error.status === 401) {
    const isOver = getAccessToken() === token && (await isSessionOver());
    if (getState().user.id !== user.id) return false;
    if (isOver) {
      getState().logout();
      return false;
    }
    // The lists were refused with the same token.
    if (!renewed && getAccessToken() !== token) return loadPlayer(store, true);
  }
  if ('user' in me && isRecord(me.user)) {
    getState().applyRemoteUser(mapUser(me.user));
    isHere = stillPlaying(getState);
    keepUser(me.user).catch(ignore);
    shop.recoverStorePurchases({ force: true }).catch(ignore);
    copyNotifyPrefs(isHere).catch(ignore);
  }
  // Whoever wants to ask with the player's token need not wait for the lists.
  markSessionReady();

  const [discover, tables, chats, daily, notices, blocks] = await lists;
  if (!isHere()) return false;
  if (Array.isArray(blocks?.ids)) setState({ blockedUserIds: blocks.ids.map(String) });
  const blocked = new Set(getState().blockedUserIds);
  const found = recordsOf(discover?.users);
  if (found.length > 0) {
    const own = getState().user.id;
    const isStranger = (one: User) => !['', 'me', 'guest', own].includes(one.id) && isListedPlayer(one);
    setState({ users: found.map(mapUser).filter(isStranger) });
  }
  const threads = chats?.threads;
  if (Array.isArray(threads)) {
    setState((state) => ({ threads: mergeThreads(threads, state.threads, blocked) }));
  }
  // A reward claimed while the service answered is newer than its answer.
  const isUnclaimed = getState().dailyStreak === dailyStreak && getState().lastClaimDate === lastClaimDate;
  if (hasFields(daily) && isUnclaimed) setState(dailyState(daily));
  if (Array.isArray(notices?.notifications)) {
    setState({ notifications: recordsOf(notices.notifications).map(mapNotice) });
  }
  const listed = recordsOf(tables?.tables).slice(0, TABLES_READ);
  if (listed.length > 0) takeTables(store, listed);
  return true;
}

/** Shows the listed tables, and once the first screen stands also what only a table's own record says. */
function takeTables({ getState, setState }: AppStoreApi, listed: Loose[]): void {
  const shown = listed.map(mapTable);
  setState({ tables: shown });
  whenIdle(async () => {
    const read = await Promise.all(listed.map(readTable));
    // Any other list is newer.
    if (getState().tables === shown) setState({ tables: keepEqual(read, shown) });
  });
}

async function readTable(listed: Loose): Promise<Table> {
  const answer = await api.table(String(listed.id)).catch(() => null);
  return mapTable(isRecord(answer?.table) ? answer.table : listed);
}

/** A streak without today's claim ends yesterday; without that date it would begin again at day one. */
function dailyState({ streak, claimedToday }: { streak?: number; claimedToday?: boolean }) {
  const dailyStreak = Number(streak) || 0;
  if (claimedToday === true) return { dailyStreak, lastClaimDate: dateKey() };
  const yesterday = new Date();
  yesterday.setDate(yesterday.getDate() - 1);
  return { dailyStreak, lastClaimDate: dailyStreak > 0 ? dateKey(yesterday) : '' };
}

async function copyNotifyPrefs(isHere: () => boolean): Promise<void> {
  const prefs = await api.notifyPrefs();
  if (!hasFields(prefs) || !isHere()) return;
  await saveAppPrefs({
    followNotif: prefs.followNotif !== false,
    profileViewNotif: prefs.profileViewNotif !== false,
  });
}
