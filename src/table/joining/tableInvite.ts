import { AppAlert } from '../../core/alert';
import { showTable } from '../../core/navigation';
import { refusalOf } from '../../core/service/refusal';
import { useAppStore } from '../../core/store';
import type { TableFailure } from '../../core/store/storeTypes';
import { isMatchRunning } from '../../core/store/tableGame';
import { tellRefused } from '../../core/store/tables/tooFewChips';
import { tellInLobby } from '../lobbySession';
import { leaveLobbyScreen } from '../match/gameExit';
import { afterSeating, CANCEL, explainTableFail, type IsHere, isOnWayTo, joinUnlisted, takeSeat } from './takeSeat';

/** Milliseconds to wait before joining, so the request that gives up the old seat is sent first. */
const SWITCH_MS = 400;

const CLOSED_INVITE = 'Davet edildiğin masa artık açık değil.';
const INVITE_FAIL_TEXTS: Partial<Record<TableFailure, string>> = {
  full: 'Masa doldu, başka bir masaya katılabilirsin.',
  closed: CLOSED_INVITE,
  missing: 'Masa bulunamadı.',
  password: 'Bu masaya şifreyle girilir.',
};

/** Takes the player to the table that they were invited to, or tells them why that isn't possible. */
export async function acceptTableInvite(tableId: string): Promise<void> {
  if (isOnWayTo(tableId)) return;
  // If the player is just being seated somewhere, that decides what to do with the invitation.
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

/** Whether the player is in a match. If so, tells them that the invitation has to wait until it ends. */
function isInGame(): boolean {
  if (!isMatchRunning(useAppStore.getState().game)) return false;
  AppAlert.alert('Oyundasın', 'Davete katılmak için önce bu oyunu bitir.');
  return true;
}

function switchTo(tableId: string, from: string): void {
  // The match may have begun while the dialog was open, and leaving it would cost the stake.
  if (isInGame()) return;
  const { lobbyTable, leaveGame } = useAppStore.getState();
  if (lobbyTable?.id !== from) return;
  leaveGame();
  // The other table may have closed by now, so don't leave the old lobby's screen open.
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
