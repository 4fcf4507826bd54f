import { isListedPlayer } from '../account/guestTexts';
import { dateKey } from '../economy/dailyStreak';
import { applyCallConfig } from '../voice/callConfig';
import { api, type ServerConfig } from './api';
import { gameStateSettings } from './catalog';
import { applyServerContent, hydrateAppContent } from './content';
import { ApiFailure, getAccessToken } from './http';
import { isRecord, type Loose } from './lookup';
import { saveAppPrefs } from './prefs';
import { mapNotice, mapTable, mapUser, mergeThreads, type Table, type User } from './records';
import { isSessionOver } from './session';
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

/** Asks the service for everything that the app shows. Never fails; what doesn't come stays as it was. */
export async function bootstrapFromApi(store: AppStoreApi): Promise<BootstrapResult> {
  try {
    shop.hydrateStoreProducts().catch(ignore);
    hydrateAppContent().catch(ignore);
    const maintenance = await loadConfig(store);
    await loadPublic(store);
    if (!getAccessToken()) return { ok: true, maintenance };
    return (await loadPlayer(store)) ? { ok: true, maintenance } : { ok: false, maintenance: false };
  } catch {
    return { ok: false, maintenance: false };
  }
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
  let player = getState().user.id;
  const isHere = () => getAccessToken() !== null && getState().user.id === player;
  const { dailyStreak, lastClaimDate } = getState();

  const noAnswer = () => null;
  const [me, discover, tables, chats, daily, notices, blocks] = await Promise.all([
    api.me().catch((error: unknown) => ({ error })),
    api.discover().catch(noAnswer),
    api.tables().catch(noAnswer),
    api.chats().catch(noAnswer),
    api.dailyStatus().catch(noAnswer),
    api.notifications().catch(noAnswer),
    api.blocks().catch(noAnswer),
  ]);
  if (!isHere()) return false;

  if ('error' in me && me.error instanceof ApiFailure && me.error.status === 401) {
    const refused = getAccessToken();
    const isOver = await isSessionOver();
    if (getState().user.id !== player) return false;
    if (isOver) {
      getState().logout();
      return false;
    }
    // The other answers were refusals of the same token.
    if (!renewed && getAccessToken() !== refused) return loadPlayer(store, true);
  }
  if ('user' in me && isRecord(me.user)) {
    getState().applyRemoteUser(mapUser(me.user));
    player = getState().user.id;
    shop.recoverStorePurchases({ force: true }).catch(ignore);
    copyNotifyPrefs(isHere).catch(ignore);
  }

  if (Array.isArray(blocks?.ids)) setState({ blockedUserIds: blocks.ids.map(String) });
  const blocked = new Set(getState().blockedUserIds);
  const found = recordsOf(discover?.users);
  if (found.length > 0) {
    const isStranger = (user: User) => !['', 'me', 'guest', player].includes(user.id) && isListedPlayer(user);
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
  if (listed.length > 0) {
    const read = await Promise.all(listed.map(readTable));
    if (!isHere()) return false;
    setState({ tables: read });
  }
  return true;
}

/** The list leaves out what only a table's own record says. */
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
