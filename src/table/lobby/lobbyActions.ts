import { resolveAvatarUrl } from '../../core/avatarAddress';
import { GAMES } from '../../core/catalog';
import { isRecord, type UncheckedRecord } from '../../core/lookup';
import type { ReportContextKind } from '../../core/reportReasons';
import { api } from '../../core/service/api';
import { refusalOf } from '../../core/service/refusal';
import { openReport, type ReportablePlayer } from '../../core/service/report';
import { useAppStore } from '../../core/store';
import { isMatchRunning } from '../../core/store/currentGame';
import { isBot, mapTable, readyFlagsOf, type User } from '../../core/store/records';
import { reopenDone } from '../../core/store/tables/reopenWait';
import { tableFailFromError } from '../../core/store/tables/tableFailures';
import { explainTooFewChips } from '../../core/store/tables/tooFewChips';
import { lowerTr } from '../../core/turkish';
import {
  alertInLobby,
  appendFeed,
  feedId,
  isCountdownRunning,
  lobbyLive,
  refetchTableAfterFailure,
  trackLobbyRequest,
  useLobbySession,
} from '../lobbySession';
import { parseServiceTime } from './lobbyClock';
import { type LobbyFacts, lobbyFacts } from './lobbyFacts';

/** Returns the current state of the lobby, which may be newer than the last render. */
export const currentLobbyFacts = (): LobbyFacts => {
  const session = useLobbySession.getState();
  return lobbyFacts({ ...useAppStore.getState(), ...session, counting: isCountdownRunning(session) });
};

const addMyItem = (kind: string, text: string) => {
  const { user } = useAppStore.getState();
  const item = { id: feedId(kind), avatarUrl: resolveAvatarUrl(user), text };
  useLobbySession.setState(({ feed }) => ({ feed: appendFeed(feed, [item]) }));
};

export function toggleReady(): void {
  const { counting, meReady } = currentLobbyFacts();
  if (!counting) setReady(!meReady);
}

/**
 * Opens the report sheet. First withdraws the player's ready flag, which stops the countdown. Otherwise the player
 * could be dealt into a match with the reported player.
 */
export function reportFromLobby(player: ReportablePlayer, context: ReportContextKind, refId?: string): void {
  if (currentLobbyFacts().meReady) setReady(false);
  openReport(player, context, { refId });
}

function setReady(ready: boolean): void {
  const { tableId = '', user } = currentLobbyFacts();
  lobbyLive.pendingReady = ready;
  // If the player withdraws “Hazırım”, leave `isReadyHere` as it is. A poll sets it to false once the service reports
  // that the player isn't ready. If the request is lost, the match may still begin, and then it has to begin on this
  // phone.
  if (ready) lobbyLive.isReadyHere = true;
  // The match can't start without this player. Stop the countdown, and let the owner request the start again.
  else useLobbySession.setState({ startAtMs: null, botsMode: false });
  trackLobbyRequest(useAppStore.getState().setLobbyReady(user.id, ready)).then(
    // The service has accepted the request, so the table has reopened after the last match. If a poll finds a match
    // running from now on, it is the next one.
    () => reopenDone(tableId),
    async (error) => {
      if (lobbyLive.pendingReady !== ready || currentLobbyFacts().tableId !== tableId) return;
      lobbyLive.pendingReady = null;
      // If only the response was lost, the change has worked. Don't show an error message then, because the player
      // would tap again and undo the change.
      const isApplied = readyFlagsOf(await refetchTableAfterFailure(error, tableId))[user.id] === ready;
      const facts = currentLobbyFacts();
      if (!isApplied && facts.tableId === tableId && facts.meReady !== ready) explainFailedReady(error);
    },
  );
}

function explainFailedReady(error: unknown): void {
  if (!refusalOf(error)) alertInLobby('Bağlantı kurulamadı', 'Bağlantını kontrol edip tekrar dene.');
  else if (tableFailFromError(error) === 'chips') {
    const { lobbyTable } = useAppStore.getState();
    if (lobbyTable) void explainTooFewChips(useAppStore, lobbyTable.stake, { signal: lobbyLive.end.signal });
  }
}

/** Sends a message to the table. Returns false if the text is blank or there is no table. */
export function sendLobbyMessage(text: string): boolean {
  const line = text.trim();
  const { lobbyTable, user } = useAppStore.getState();
  if (!line || !lobbyTable?.id) return false;
  addMyItem('msg', `${user.name}: ${line}`);
  lobbyLive.speech.say(line);
  return true;
}

const SEAT_REFUSALS: [code: string, title: string, message: string][] = [
  ['seat_taken', 'Koltuk dolu', 'Bu koltuğa az önce biri oturdu.'],
  ['table_locked', 'Oyun başlıyor', 'Geri sayım başladı, koltuk değiştirilemez.'],
];

export async function pickSeat(seat: number): Promise<void> {
  const { canPickSeat, lobbyTable, seats, user } = currentLobbyFacts();
  if (!canPickSeat || !lobbyTable || seats[seat]?.player !== null) return;
  lobbyLive.pendingSeat = seat;
  useAppStore.setState({ lobbyTable: { ...lobbyTable, seatOf: { ...lobbyTable.seatOf, [user.id]: seat } } });
  try {
    await trackLobbyRequest(api.changeSeat(lobbyTable.id, seat));
  } catch (error) {
    const { seatOf } = mapTable(await refetchTableAfterFailure(error, lobbyTable.id));
    if (useLobbySession.getState().tableId !== lobbyTable.id) return;
    if (lobbyLive.pendingSeat === seat) lobbyLive.pendingSeat = null;
    if (seatOf?.[user.id] === seat) return;
    const refusal = refusalOf(error);
    const [, title, message] = SEAT_REFUSALS.find(([code]) => refusal?.says(code)) ?? [
      '',
      'Koltuk değiştirilemedi',
      'Bu koltuğa şu an geçilemedi. Biraz sonra tekrar dene.',
    ];
    alertInLobby(title, message);
  }
}

const showWhoIsNotReady = (voice: boolean, unreadyPlayers: readonly User[] = []) => {
  const start = voice ? 'Oyunu başlatmak' : 'Botlarla başlamak';
  const others = unreadyPlayers.filter(({ id }) => id !== useAppStore.getState().user.id);
  const names = others.map(({ name }) => name).join(', ');
  let who = names && `${names} henüz hazır değil. `;
  if (others.length < unreadyPlayers.length)
    who = names ? `Sen ve ${names} henüz hazır değilsiniz. ` : 'Henüz hazır değilsin. ';
  alertInLobby('Herkes hazır değil', `${who}${start} için masadaki herkes hazır olmalı.`);
};

const showTooFewPlayers = (message: string) => alertInLobby('Kişi yetmiyor', message);

/**
 * Starts the countdown at the owner's request. Bots fill the free seats, but a voice game begins with the players who
 * are there.
 */
export async function startNow(): Promise<void> {
  const { isOwner, tableId, counting, voice, info, missing, humansReady, lobbyTable } = currentLobbyFacts();
  if (!isOwner || !tableId || counting) return;
  if (missing > 0) {
    showTooFewPlayers(
      `Bu oyun en az ${info.minPlayers} kişiyle başlar. ${missing} kişi daha gerekli, arkadaşlarını davet et.`,
    );
    return;
  }
  if (!humansReady) {
    const { lobbyReady } = useAppStore.getState();
    showWhoIsNotReady(
      voice,
      lobbyTable?.players.filter((player) => !isBot(player) && !lobbyReady[player.id]),
    );
    return;
  }
  if (useLobbySession.getState().botsMode) return;

  useLobbySession.setState({ botsMode: true });
  lobbyLive.isReadyHere = true;
  // Ignore the response if the owner has left the lobby or withdrawn “Hazırım” since the request.
  const isStillWanted = () => {
    const session = useLobbySession.getState();
    return session.tableId === tableId && session.botsMode;
  };
  try {
    const { table } = await trackLobbyRequest(api.fillTableBots(tableId));
    if (!isRecord(table)) throw new Error('no table in the response');
    if (isStillWanted()) applyStart(table, voice);
  } catch (error) {
    const table = await refetchTableAfterFailure(error, tableId);
    if (!isStillWanted() || currentLobbyFacts().counting) return;
    if (table.startsAt || table.status === 'playing') {
      applyStart(table, voice);
      return;
    }
    useLobbySession.setState({ botsMode: false });
    explainFailedStart(error, voice);
  }
}

function applyStart(record: UncheckedRecord, voice: boolean): void {
  const { players, seatOf, maxPlayers, playId } = mapTable(record);
  const { lobbyTable, lobbyReady, user } = useAppStore.getState();
  const ready = readyFlagsOf(record, (flag) => flag !== false);
  if (lobbyLive.pendingReady !== null && user.id in ready) ready[user.id] = lobbyLive.pendingReady;
  if (lobbyTable) {
    useAppStore.setState({
      lobbyTable: {
        ...lobbyTable,
        ...(players.length > 0 && { players, seatOf }),
        ...(Number(record.maxPlayers) > 0 && { maxPlayers }),
        ...(Boolean(record.ownerId) && { ownerId: String(record.ownerId) }),
        ...(playId && { playId }),
      },
      lobbyReady: { ...lobbyReady, ...ready },
    });
  }

  const startAtMs = parseServiceTime(record.startsAt);
  const serviceNow = parseServiceTime(record.serverNow);
  const isStarting = startAtMs !== null && serviceNow !== null;
  if (isStarting) {
    lobbyLive.skew = serviceNow - Date.now();
    useLobbySession.setState({ startAtMs });
  } else if (voice) {
    // The response has no start time. Voice games have no bots to wait for, so set `botsMode` to false, which lets the
    // owner try again. At other tables, it stays true.
    useLobbySession.setState({ botsMode: false });
  }
  addMyItem('bots', voice ? 'Masa sahibi oyunu başlattı' : 'Boş koltuklar botlarla dolduruldu');
}

function explainFailedStart(error: unknown, voice: boolean): void {
  const refusal = refusalOf(error);
  if (refusal?.says('not_ready') || lowerTr(refusal?.text ?? '').includes('hazır')) {
    showWhoIsNotReady(voice);
  } else if (refusal?.says('not_enough_players', 'en az')) {
    const { minPlayers } = GAMES[currentLobbyFacts().game];
    showTooFewPlayers(refusal.text.includes('en az') ? refusal.text : `Bu oyun en az ${minPlayers} kişiyle başlar.`);
  } else if (voice) {
    alertInLobby('Oyun başlatılamadı', 'Oyun şu an başlatılamadı. Tekrar dene.');
  } else {
    alertInLobby('Botlar eklenemedi', 'Boş koltuklar şu an doldurulamadı. Tekrar dene.');
  }
}

/** Leaves the table. The last human player has to confirm this, because it closes the table. */
export function exitLobby(leave: () => void): void {
  const { lobbyTable, humans } = currentLobbyFacts();
  if (humans > 1) {
    leave();
    return;
  }
  const leaveIfStillHere = () => {
    // The countdown continues behind the dialog. If the match has begun by now, leaving it would cost the stake.
    const { lobbyTable: currentTable, game } = useAppStore.getState();
    if (!isMatchRunning(game) && currentTable?.id === lobbyTable?.id) leave();
  };
  alertInLobby('Masa kapanacak', 'Son kişisin. Çıkarsan masa kapanır. Emin misin?', [
    { text: 'Kal', style: 'cancel' },
    { text: 'Çık', style: 'destructive', onPress: leaveIfStillHere },
  ]);
}
