import { api } from '../core/api';
import { mapTable, type Table, type User } from '../core/records';
import { useAppStore } from '../core/store';
import type { ActionResult, TableFailure } from '../core/storeTypes';
import { type AlertButton, AppAlert } from '../ui/alert';
import { showTable } from '../ui/navigation';

/** Lets the request that gives up the old seat go out first. */
const SWITCH_MS = 400;

const CANCEL: AlertButton = { text: 'Vazgeç', style: 'cancel' };

let seating: Promise<void> | null = null;

/**
 * Runs one way to a seat at a time. A second tap, on this screen or another, gets the first one's end: it would ask for a
 * second seat before the answer about the first is here.
 */
export function takeSeat(way: () => Promise<void>): Promise<void> {
  seating ??= way().finally(() => {
    seating = null;
  });
  return seating;
}

export function showPlayingNotice(): void {
  AppAlert.alert('Oyunun sürüyor', 'Yeni bir masaya geçmeden önce sürmekte olan oyununu bitir.', [
    CANCEL,
    { text: 'Oyuna dön', onPress: () => showTable('Game') },
  ]);
}

/** Tells that the player sits at a table already, and offers the way back to it when it is known which one. */
export function showSeatedNotice(tableId?: string): void {
  const title = 'Zaten açık bir masan var';
  const { lobbyTable } = useAppStore.getState();
  if (lobbyTable && (!tableId || tableId === lobbyTable.id)) {
    AppAlert.alert(title, `"${lobbyTable.name}" masasında oturuyorsun. Aynı anda tek masada oturabilirsin.`, [
      CANCEL,
      { text: 'Masana dön', onPress: () => showTable('Lobby') },
    ]);
  } else if (tableId) {
    AppAlert.alert(title, 'Daha önce oturduğun bir masa hâlâ açık. Aynı anda tek masada oturabilirsin.', [
      CANCEL,
      { text: 'Masadan kalk', style: 'destructive', onPress: () => void releaseServerSeat(tableId) },
      { text: 'Masana dön', onPress: () => void takeSeat(() => returnToServerTable(tableId)) },
    ]);
  } else {
    AppAlert.alert(title, 'Aynı anda tek masada oturabilirsin.');
  }
}

/** True when the player can't open a table now; the dialog has said why. */
export function blockNewTable(): boolean {
  const { game, lobbyTable } = useAppStore.getState();
  if (game?.phase === 'playing') showPlayingNotice();
  else if (lobbyTable) showSeatedNotice(lobbyTable.id);
  else return false;
  return true;
}

/** True when a refused seat has been explained by the player's other table; every other reason is the caller's to tell. */
export function explainTableFail({ ok, reason, tableId }: ActionResult): boolean {
  if (ok) return false;
  if (reason === 'playing') showPlayingNotice();
  else if (reason === 'seated') showSeatedNotice(tableId);
  else return false;
  return true;
}

/** The fullest open table that the player can join and pay for, the first one on a tie. */
export function pickQuickTable(tables: readonly Table[], user: User): Table | null {
  let best: Table | null = null;
  for (const table of tables) {
    const { status, players, maxPlayers, isPrivate, hasPassword, stake } = table;
    const isFitting =
      status === 'waiting' &&
      players.length < (maxPlayers || 4) &&
      !isPrivate &&
      !hasPassword &&
      !players.some(({ id }) => id === user.id) &&
      (stake <= 0 || user.chips >= stake);
    if (isFitting && players.length > (best?.players.length ?? -1)) best = table;
  }
  return best;
}

/** Joins a table that the phone doesn't list. Null when it has closed. Fails like a request. */
async function joinUnlisted(tableId: string): Promise<ActionResult | null> {
  const { table: record } = await api.table(tableId);
  if (record?.status !== 'waiting' && record?.status !== 'full') return null;
  const table = mapTable(record);
  const { tables, joinTable } = useAppStore.getState();
  useAppStore.setState({ tables: [table, ...tables.filter(({ id }) => id !== table.id)] });
  return joinTable(tableId);
}

async function returnToServerTable(tableId: string): Promise<void> {
  const title = 'Masana dönülemedi';
  try {
    const joined = await joinUnlisted(tableId);
    if (!joined) AppAlert.alert('Masa kapandı', 'Bu masa artık açık değil. Yeni masa açabilirsin.');
    else if (joined.ok) showTable('Lobby');
    else AppAlert.alert(title, 'Bir sorun oldu, tekrar dene.');
  } catch {
    AppAlert.alert(title, 'Bağlantını kontrol edip tekrar dene.');
  }
}

async function releaseServerSeat(tableId: string): Promise<void> {
  try {
    await api.leaveTable(tableId, { abandon: false });
    AppAlert.alert('Masadan kalktın', 'Artık yeni bir masa açabilir ya da başka masaya katılabilirsin.');
  } catch {
    AppAlert.alert('Masadan kalkılamadı', 'Bağlantını kontrol edip tekrar dene.');
  }
}

const CLOSED_INVITE = 'Davet edildiğin masa artık açık değil.';
const INVITE_FAIL_TEXTS: Partial<Record<TableFailure, string>> = {
  chips: 'Bu masanın bahsi için yeterli çipin yok.',
  full: 'Masa doldu, başka bir masaya katılabilirsin.',
  closed: CLOSED_INVITE,
  missing: 'Masa bulunamadı.',
  password: 'Bu masaya şifreyle girilir.',
};

/** Takes the player who tapped an invitation to that table, or says what stands in the way. */
export async function acceptTableInvite(tableId: string): Promise<void> {
  // Where the player sits a moment from now decides what the invitation means.
  await seating;
  const { isAuthenticated, lobbyTable } = useAppStore.getState();
  if (!isAuthenticated || isInGame()) return;
  if (!lobbyTable) {
    await takeSeat(() => joinInvited(tableId));
  } else if (lobbyTable.id === tableId) {
    showTable('Lobby');
  } else {
    AppAlert.alert('Başka bir masadasın', 'Bulunduğun masadan kalkıp davet edildiğin masaya geçilsin mi?', [
      CANCEL,
      { text: 'Masaya geç', onPress: () => switchTo(tableId, lobbyTable.id) },
    ]);
  }
}

/** Tells the player that an invitation has to wait for the end of their game. */
function isInGame(): boolean {
  const { game } = useAppStore.getState();
  if (!game || game.phase === 'lobby') return false;
  AppAlert.alert('Oyundasın', 'Davete katılmak için önce bu oyunu bitir.');
  return true;
}

function switchTo(tableId: string, from: string): void {
  // The countdown may have ended while the question stood there, and leaving a match costs its stake.
  if (isInGame()) return;
  const { lobbyTable, leaveGame } = useAppStore.getState();
  if (lobbyTable?.id !== from) return;
  leaveGame();
  void takeSeat(async () => {
    await new Promise((resolve) => setTimeout(resolve, SWITCH_MS));
    await joinInvited(tableId);
  });
}

async function joinInvited(tableId: string): Promise<void> {
  try {
    const joined = await joinUnlisted(tableId);
    if (!joined) {
      AppAlert.alert('Masa kapandı', CLOSED_INVITE);
    } else if (joined.ok) {
      showTable('Lobby');
    } else if (!explainTableFail(joined)) {
      const text = INVITE_FAIL_TEXTS[joined.reason as TableFailure];
      AppAlert.alert('Masaya katılamadın', text ?? 'Bir sorun oldu, tekrar dene.');
    }
  } catch {
    AppAlert.alert('Masa bulunamadı', CLOSED_INVITE);
  }
}
