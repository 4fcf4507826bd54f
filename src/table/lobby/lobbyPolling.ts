import { resolveAvatarUrl } from '../../core/avatarAddress';
import { isRecord, ownPropertyOf, parseRecords, type UncheckedRecord } from '../../core/lookup';
import { api } from '../../core/service/api';
import { pollAlways } from '../../core/service/polling';
import { isRetryable, refusalOf } from '../../core/service/refusal';
import { startStopwatch } from '../../core/stopwatch';
import { useAppStore } from '../../core/store';
import { isServerTable } from '../../core/store/currentGame';
import { isBot, mapTable, readyFlagsOf, type Table, type User } from '../../core/store/records';
import { sameData } from '../../core/store/sameData';
import { isResultPending, settleLeave } from '../../core/store/tables/pendingReports';
import { reopenDone, reopenState } from '../../core/store/tables/reopenWait';
import { requestJoin } from '../../core/store/tables/seatRequests';
import { explainWhyNoLongerReady } from '../../core/store/tables/startGame';
import { readOut } from '../../platform/readOut';
import { applyTableSettings, settingsLine, settingsSig } from '../joining/tableSettings';
import {
  alertInLobby,
  appendFeed,
  feedId,
  type LobbyFeedItem,
  lobbyLive,
  mergeTableChat,
  noLobbyChangeSinceGuard,
  useLobbySession,
} from '../lobbySession';
import { clockSkew, narrowClock, parseServiceTime } from './lobbyClock';
import { closeEndedLobby, enterGame, isMatchRunByService, type LobbyEndReason, lobbyOnScreen } from './lobbyExits';

const POLL_MS = 800;
/** Value of `lobbyLive.miss` at which the lobby closes. */
const MISSES_UNTIL_CLOSED = 3;
/**
 * For this many milliseconds after the player got a lost seat back, the app doesn't request it again. If they lose it
 * that soon, they have probably given it up on another phone.
 */
const LEFT_AGAIN_MS = 60_000;
/**
 * Number of polls in a row that may contradict the player's ready flag or seat after the request for it has ended. If
 * more of them do, the app stops showing the player's choice.
 */
const MAX_DOUBTS = 3;

/** The lobby that a poll was sent for. */
interface Lobby {
  tableId: string;
  myId: string;
  /** Check this after every `await`: the player may have left, or the match may have begun. */
  isStillInLobby(): boolean;
}

/** Keeps a lobby in sync with the service until its match begins or the returned function is called. */
export function startLobbyPolling(tableId: string, myId: string): () => void {
  if (!isServerTable(tableId)) return () => {};
  Object.assign(lobbyLive, { aloneWarned: false, closedHandled: false, miss: 0 });
  const refreshLobby = async (isWanted: () => boolean) => {
    if (lobbyLive.entered) return;
    const isStillInLobby = () => isWanted() && !lobbyLive.entered && useAppStore.getState().lobbyTable?.id === tableId;
    const lobby = { tableId, myId, isStillInLobby };
    // The service refuses the chat to a player who has lost the seat.
    const isSeated = lobbyLive.miss === 0;
    const tableRefresh = refreshTable(lobby);
    await Promise.all([tableRefresh, isSeated && readChat(lobby, tableRefresh)]);
  };
  return pollAlways(refreshLobby, POLL_MS).stop;
}

async function refreshTable(lobby: Lobby): Promise<void> {
  const { tableId, myId, isStillInLobby } = lobby;
  const hasMyChanges = noLobbyChangeSinceGuard();
  const settingsBefore = lobbyLive.settingsSig;
  const wasStarting = useLobbySession.getState().startAtMs !== null;
  // Read this before sending the request, because it may change before the response arrives. If the response still
  // shows the last match, the app could then mistake that match for the next one.
  const reopening = isResultPending(useAppStore, tableId) ? 'wait' : reopenState(tableId);
  const sentAt = Date.now();
  let record: UncheckedRecord | undefined;
  try {
    record = (await api.table(tableId)).table;
  } catch (error) {
    if (isStillInLobby() && isTableGone(error)) countMiss();
    return;
  }
  const receivedAt = Date.now();
  if (!isRecord(record) || !isStillInLobby()) return;

  const table = mapTable(record);
  const isSeated = table.players.some(({ id }) => id === myId);
  lobbyLive.isBegunElsewhere = table.begunElsewhere === true;
  if (lobbyLive.isBegunElsewhere) lobbyLive.isReadyHere = false;
  const place = playerTableStatus(table, isSeated, isMatchRunByService(table), reopening);
  if (place === 'last match') {
    // The service is reachable. If it hasn't received the last match's result yet, send that now instead of waiting for
    // the next retry.
    void settleLeave(useAppStore);
    return;
  }
  reopenDone(tableId);
  if (place === 'nowhere') {
    closeEndedLobby();
    return;
  }
  if (place === 'match') {
    applyTableSettings(table);
    applyMatchSeats(table);
    enterGame(useLobbySession.getState().startAtMs === null);
    return;
  }
  if (table.status !== 'playing') {
    storeMatchId(table);
    applyStartTime(record, sentAt, receivedAt, hasMyChanges());
  }
  if (place === 'no seat') {
    if (record.leftElsewhere === true) countMiss('left');
    else if (table.status === 'playing') countMiss('taken');
    else await rejoin(lobby);
    return;
  }
  lobbyLive.miss = 0;
  if (lobbyLive.isReturning) Object.assign(lobbyLive, { isReturning: false, sinceReturn: startStopwatch() });
  // If the owner has saved settings on this phone during the poll, they may be newer than those in the response.
  if (lobbyLive.settingsSig === settingsBefore) applySettings(table, toText(record.ownerId), myId);
  applyPlayers(record, table, myId, hasMyChanges(), wasStarting);
}

/**
 * Returns where the player is, according to a poll of the lobby's table. After a match, the table has to reopen for the
 * next one. `reopening` is "wait" while the service may still show the last match, "late" if the table should have
 * reopened by now, and null if it isn't expected to reopen.
 */
export function playerTableStatus(
  { status }: Pick<Table, 'status'>,
  isSeated: boolean,
  isHosted: boolean,
  reopening: 'wait' | 'late' | null,
): 'nowhere' | 'lobby' | 'no seat' | 'last match' | 'match' {
  if (status === 'finished') return 'nowhere';
  if (status !== 'playing') return isSeated ? 'lobby' : 'no seat';
  if (reopening === 'wait') return 'last match';
  // The table should have reopened by now, but a match is running there. If the service hosts that match and the player
  // is in it, it counts as the next match, which may have begun while this phone was offline. Otherwise, the lobby
  // closes.
  if (reopening === 'late' && !(isSeated && isHosted)) return 'nowhere';
  // A player who has lost the seat must not start a match of their own.
  return isSeated ? 'match' : 'no seat';
}

const toText = (value: unknown): string => (value ? String(value) : '');

function isTableGone(error: unknown): boolean {
  const refusal = refusalOf(error);
  return refusal?.status === 404 || refusal?.says('not_found') === true;
}

function countMiss(why: LobbyEndReason = 'closed'): void {
  lobbyLive.miss += 1;
  if (lobbyLive.miss >= MISSES_UNTIL_CLOSED) closeEndedLobby(why);
}

async function rejoin({ tableId, isStillInLobby }: Lobby): Promise<void> {
  if (lobbyLive.sinceReturn() < LEFT_AGAIN_MS) {
    countMiss('left');
    return;
  }
  try {
    await requestJoin(tableId, useAppStore.getState().lobbyTable?.password);
    if (isStillInLobby()) Object.assign(lobbyLive, { miss: 0, isReturning: true });
  } catch (error) {
    // Count a final refusal as a miss. After several misses, the lobby closes. Otherwise the player could keep waiting
    // at a table where somebody else has the seat by now.
    if (!isStillInLobby() || isRetryable(error)) return;
    countMiss(isTableGone(error) || refusalOf(error)?.says('table_unavailable') ? 'closed' : 'taken');
  }
}

/** Stores the match's id before the countdown can end, so that no phone deals a match without an id. */
function storeMatchId({ playId }: Table): void {
  const { lobbyTable } = useAppStore.getState();
  if (lobbyTable && playId && playId !== lobbyTable.playId) {
    useAppStore.setState({ lobbyTable: { ...lobbyTable, playId } });
  }
}

function applyMatchSeats({ players, seatOf, maxPlayers, playId }: Table): void {
  const { lobbyTable } = useAppStore.getState();
  if (!lobbyTable) return;
  useAppStore.setState({
    lobbyTable: {
      ...lobbyTable,
      players,
      seatOf: seatOf ?? lobbyTable.seatOf,
      maxPlayers: maxPlayers || lobbyTable.maxPlayers || 4,
      playId,
    },
  });
}

function applyStartTime(
  { serverNow, startsAt }: UncheckedRecord,
  sentAt: number,
  receivedAt: number,
  hasMyChanges: boolean,
): void {
  lobbyLive.clock = narrowClock(lobbyLive.clock, serverNow, sentAt, receivedAt);
  if (lobbyLive.clock) lobbyLive.skew = clockSkew(lobbyLive.clock);

  // If the player has just withdrawn “Hazırım”, treat the countdown as stopped, even if the response still has a start
  // time.
  const isStopped = lobbyLive.pendingReady === false;
  const startAtMs = lobbyLive.clock && !isStopped ? parseServiceTime(startsAt) : null;
  const { startAtMs: before } = useLobbySession.getState();
  if (startAtMs === before) return;
  if (before !== null && !startsAt) {
    // The poll may have been sent before the owner's start was confirmed. Then a missing start time doesn't mean that
    // the start was cancelled.
    if (!hasMyChanges) return;
    // The start was cancelled, for example because somebody has left. The owner must be able to start again.
    useLobbySession.setState({ botsMode: false });
  }
  useLobbySession.setState({ startAtMs });
}

const createNotice = (kind: string, line: string, player?: Pick<User, 'avatarUrl' | 'gender'>): LobbyFeedItem => ({
  id: feedId(kind),
  ...(player?.avatarUrl && { avatarUrl: resolveAvatarUrl(player) }),
  text: line,
});

const addToFeed = (...items: LobbyFeedItem[]) =>
  useLobbySession.setState(({ feed }) => ({ feed: appendFeed(feed, items) }));

/** Announces the players whose arrival at the table hasn't been announced yet. */
export function addJoinNotices(players: readonly User[], myId: string): void {
  const newPlayers = players.filter(({ id }) => !lobbyLive.seen.has(id));
  if (newPlayers.length === 0) return;
  for (const { id } of newPlayers) lobbyLive.seen.add(id);
  addToFeed(
    ...newPlayers.map((player) =>
      createNotice('join', player.id === myId ? 'Sen oyuna katıldın' : `${player.name} oyuna katıldı`, player),
    ),
  );
}

function applySettings(table: Table, receivedOwnerId: string, myId: string): void {
  const sig = settingsSig(table);
  const knownSig = lobbyLive.settingsSig;
  if (sig === knownSig) return;
  const { lobbyTable: before } = useAppStore.getState();
  lobbyLive.settingsSig = sig;
  applyTableSettings(table);
  const isOtherGame = before?.stake !== table.stake || before.gameType !== table.gameType;
  // Announce the settings in the first response only if the stake or game differs from what the player has seen before,
  // such as in the table list. Never announce settings to the owner, because only the owner can change them.
  const ownerId = receivedOwnerId || before?.ownerId;
  if ((!knownSig && !isOtherGame) || ownerId === myId) return;

  const line = settingsLine(table);
  const changer = table.players.find(({ id }) => id === ownerId);
  addToFeed(createNotice('settings', `Masa ayarları değişti: ${line}`, changer));
  if (isOtherGame && lobbyOnScreen()) {
    alertInLobby('Masa ayarları değişti', `${line}\nYeni ayarlarla oynamak için tekrar "Hazırım" de.`);
  }
}

/**
 * Loads the table's chat and adds new messages to the feed. Waits for `tableRefresh` before adding them, because it
 * loads the players at the table, whose avatars are used for messages that come without one.
 */
async function readChat({ tableId, isStillInLobby }: Lobby, tableRefresh: Promise<void>): Promise<void> {
  const receiveMessages = lobbyLive.speech.messagesReceiver();
  const [answer] = await Promise.all([api.tableChat(tableId).catch(() => null), tableRefresh]);
  const messages = parseRecords(answer?.messages);
  if (!messages || !isStillInLobby()) return;
  const unheardMessages = receiveMessages(messages);
  if (lobbyOnScreen()) for (const { name, text } of unheardMessages) readOut(`${name}: ${text}`);
  const newMessages = messages.filter(({ id }) => !lobbyLive.merged.has(id));
  for (const { id } of newMessages) lobbyLive.merged.add(id);
  const { feed } = useLobbySession.getState();
  const seatedPlayers = useAppStore.getState().lobbyTable?.players ?? [];
  const withAvatars = newMessages.map((message) => {
    const writer = seatedPlayers.find((player) => player.id === message.userId);
    // Seated players without a photo get the same default picture as in their seats. Choose it here, because it depends
    // on the player's gender, which a feed item doesn't store.
    return { ...message, avatarUrl: message.avatarUrl || resolveAvatarUrl(writer ?? { id: message.userId }) };
  });
  const merged = mergeTableChat(feed, withAvatars);
  if (merged !== feed) useLobbySession.setState({ feed: merged });
}

/**
 * Applies the players, seats and ready flags from the service. Keeps choices that the player has just made, and bots
 * that the response doesn't include yet.
 */
function applyPlayers(
  record: UncheckedRecord,
  table: Table,
  myId: string,
  hasMyChanges: boolean,
  wasStarting: boolean,
): void {
  const { lobbyTable, lobbyReady, tables } = useAppStore.getState();
  if (!lobbyTable) return;
  const left = announceLeavers(lobbyTable.players, table.players);
  warnWhenAlone(lobbyTable.players, table.players, myId);

  const { botsMode } = useLobbySession.getState();
  const botsAreComing = botsMode && countBots(table.players) < countBots(lobbyTable.players);
  const players = botsAreComing ? lobbyTable.players.filter((player) => !left.includes(player)) : table.players;

  const ready = readyFlagsOf(record);
  const seatOf = { ...table.seatOf };
  keepMyChoices(ready, seatOf, myId, hasMyChanges);
  if (botsMode) for (const player of players) if (isBot(player)) ready[player.id] = true;
  // If the player is no longer ready, although they haven't withdrawn “Hazırım” on this phone, explain why. A dialog
  // appears only if they have too few chips or a match was about to start.
  if (ownPropertyOf(lobbyReady, myId) && !ready[myId])
    void explainWhyNoLongerReady(useAppStore, lobbyTable, wasStarting);

  const receivedOwnerId = toText(record.ownerId);
  const withPlayers = (current: Table): Table => ({
    ...current,
    players,
    status: 'waiting',
    ownerId: receivedOwnerId || current.ownerId || players[0]?.id,
  });
  const maxPlayers = table.maxPlayers || lobbyTable.maxPlayers || 4;
  const changes = {
    lobbyTable: { ...withPlayers(lobbyTable), seatOf, maxPlayers },
    lobbyReady: { ...lobbyReady, ...ready },
    tables: tables.map((listed) => (listed.id === table.id ? withPlayers(listed) : listed)),
  };
  if (!sameData(changes, { lobbyTable, lobbyReady, tables })) useAppStore.setState(changes);
}

const countBots = (players: readonly User[]) => players.filter(isBot).length;

function announceLeavers(before: readonly User[], now: readonly User[]): User[] {
  const left = before.filter((player) => !isBot(player) && !now.some(({ id }) => id === player.id));
  if (left.length === 0) return left;
  for (const { id } of left) lobbyLive.seen.delete(id);
  addToFeed(...left.map((player) => createNotice('leave', `${player.name} masadan çıktı`, player)));
  // Somebody has left, so hide the countdown. If the match is still about to start, the next tick shows it again.
  useLobbySession.setState({ countdown: null });
  return left;
}

function warnWhenAlone(before: readonly User[], now: readonly User[], myId: string): void {
  const people = now.filter((player) => !isBot(player));
  if (people.length > 1) lobbyLive.aloneWarned = false;
  const isLast = people.length === 1 && people[0].id === myId;
  const hadCompany = before.filter((player) => !isBot(player)).length > 1;
  if (!isLast || !hadCompany || lobbyLive.aloneWarned) return;
  lobbyLive.aloneWarned = true;
  if (lobbyOnScreen()) alertInLobby('Son kişi kaldın', 'Masada yalnız kaldın. Sen de çıkarsan masa kapanır.');
  addToFeed(createNotice('alone', 'Masada yalnız kaldın — çıkarsan masa kapanır', people[0]));
}

/**
 * Keeps the ready flag and seat that the player has just chosen. The response to a poll may not contain these choices
 * yet, and would otherwise undo them. Drops the choices if too many polls in a row contradict them.
 */
function keepMyChoices(
  ready: Record<string, boolean>,
  seatOf: Record<string, number>,
  myId: string,
  hasMyChanges: boolean,
): void {
  if (ready[myId] === lobbyLive.pendingReady) lobbyLive.pendingReady = null;
  if (seatOf[myId] === lobbyLive.pendingSeat) lobbyLive.pendingSeat = null;
  const { pendingReady, pendingSeat } = lobbyLive;
  const isContradicted = pendingReady !== null || pendingSeat !== null;
  if (!isContradicted) lobbyLive.doubts = 0;
  else if (hasMyChanges) lobbyLive.doubts += 1;
  if (lobbyLive.doubts > MAX_DOUBTS) {
    Object.assign(lobbyLive, { pendingReady: null, pendingSeat: null, doubts: 0 });
    return;
  }
  if (pendingReady !== null) ready[myId] = pendingReady;
  else if (hasMyChanges && !ready[myId]) lobbyLive.isReadyHere = false;
  if (pendingSeat !== null) seatOf[myId] = pendingSeat;
}
