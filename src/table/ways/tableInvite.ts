import { AppAlert } from '../../core/alert';
import { showTable } from '../../core/navigation';
import { refusalOf } from '../../core/service/refusal';
import { useAppStore } from '../../core/store';
import type { TableFailure } from '../../core/store/storeTypes';
import { isMatchRunning } from '../../core/store/tableGame';
import { tellRefused } from '../../core/store/tables/tooFewChips';
import { tellInLobby } from '../lobbySession';
import { leaveLobbyScreen } from '../match/gameExit';
import { afterSeating, CANCEL, explainTableFail, type IsHere, isOnWayTo, joinUnlisted, takeSeat } from './guards';

/** Lets the request that gives up the old seat go out first. */
const SWITCH_MS = 400;

const CLOSED_INVITE = 'Davet edildiğin masa artık açık değil.';
const INVITE_FAIL_TEXTS: Partial<Record<TableFailure, string>> = {
  full: 'Masa doldu, başka bir masaya katılabilirsin.',
  closed: CLOSED_INVITE,
  missing: 'Masa bulunamadı.',
  password: 'Bu masaya şifreyle girilir.',
};

/** Takes the player who tapped an invitation to that table, or says what stands in the way. */
export async function acceptTableInvite(tableId: string): Promise<void> {
  if (isOnWayTo(tableId)) return;
  // Where the player sits a moment from now decides what the invitation means.
  await afterSeating();
  const { isAuthenticated, lobbyTable } = useAppStore.getState();
  if (!isAuthenticated || isInGame()) return;
  if (!lobbyTable) {
    await takeSeat((isHere) => joinInvited(tableId, isHere), tableId);
  } else if (lobbyTable.id === tableId) {
    showTable('Lobby');
  } else {
    tellInLobby('Başka bir masadasın', 'Bulunduğun masadan kalkıp davet edildiğin masaya geçilsin mi?', [
      CANCEL,
      { text: 'Masaya geç', onPress: () => switchTo(tableId, lobbyTable.id) },
    ]);
  }
}

/** Tells the player that an invitation has to wait for the end of their game. */
function isInGame(): boolean {
  if (!isMatchRunning(useAppStore.getState().game)) return false;
  AppAlert.alert('Oyundasın', 'Davete katılmak için önce bu oyunu bitir.');
  return true;
}

function switchTo(tableId: string, from: string): void {
  // The countdown may have ended while the question stood there, and leaving a match costs its stake.
  if (isInGame()) return;
  const { lobbyTable, leaveGame } = useAppStore.getState();
  if (lobbyTable?.id !== from) return;
  leaveGame();
  // The other table may have closed meanwhile.
  leaveLobbyScreen();
  void takeSeat(async (isHere) => {
    await new Promise((resolve) => setTimeout(resolve, SWITCH_MS));
    await joinInvited(tableId, isHere);
  }, tableId);
}

async function joinInvited(tableId: string, isHere: IsHere): Promise<void> {
  try {
    const joined = await joinUnlisted(tableId, isHere);
    if (!joined) {
      AppAlert.alert('Masa kapandı', CLOSED_INVITE);
    } else if (joined.ok) {
      showTable('Lobby');
    } else if (!explainTableFail(joined)) {
      const text = INVITE_FAIL_TEXTS[joined.reason as TableFailure] ?? 'Bir sorun oldu, tekrar dene.';
      await tellRefused(useAppStore, 'Masaya katılamadın', joined.reason, joined.stake, text);
    }
  } catch (error) {
    if (!isHere()) return;
    if (refusalOf(error)) AppAlert.alert('Masa bulunamadı', CLOSED_INVITE);
    else AppAlert.alert('Masaya katılamadın', 'Bağlantını kontrol edip tekrar dene.');
  }
}
