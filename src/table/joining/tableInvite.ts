import { AppAlert } from '../../core/alert';
import { showTable } from '../../core/navigation';
import { refusalOf } from '../../core/service/refusal';
import { useAppStore } from '../../core/store';
import { isInMatch } from '../../core/store/currentGame';
import type { TableEntryFailure } from '../../core/store/storeTypes';
import { explainSeatRefusal } from '../../core/store/tables/tooFewChips';
import {
  explainTableFail,
  type IsStillSignedIn,
  isJoiningByInvite,
  joinUnlisted,
  runSeatAttempt,
  waitForSeatAttempt,
} from './seatAttempt';

const CLOSED_INVITE = 'Davet edildiğin masa artık açık değil.';
const INVITE_FAIL_TEXTS: Partial<Record<TableEntryFailure, string>> = {
  full: 'Masa doldu, başka bir masaya katılabilirsin.',
  closed: CLOSED_INVITE,
  missing: 'Masa bulunamadı.',
  password: 'Bu masaya şifreyle girilir.',
};

/** Tries to take the player to the table that they were invited to. */
export async function acceptTableInvite(tableId: string): Promise<void> {
  if (isJoiningByInvite(tableId)) return;
  // If the player is just being seated somewhere, wait for the result. What happens to the invitation depends on it.
  await waitForSeatAttempt();
  const { isAuthenticated, lobbyTable } = useAppStore.getState();
  if (!isAuthenticated) return;
  if (isInMatchNow()) AppAlert.alert('Oyundasın', 'Davete katılmak için önce bu oyunu bitir.');
  else if (lobbyTable?.id === tableId) showTable('Lobby');
  // A match may begin in the player's current lobby before the service responds. Then don't join the other table, and
  // show no dialog over the match.
  else
    await runSeatAttempt(
      (isStillSignedIn) => joinInvited(tableId, () => isStillSignedIn() && !isInMatchNow()),
      tableId,
    );
}

const isInMatchNow = () => isInMatch(useAppStore.getState());

async function joinInvited(tableId: string, isWanted: IsStillSignedIn): Promise<void> {
  try {
    const joined = await joinUnlisted(tableId, isWanted);
    if (!joined) {
      AppAlert.alert('Masa kapandı', CLOSED_INVITE);
    } else if (joined.ok) {
      showTable('Lobby');
    } else if (!explainTableFail(joined)) {
      const text = INVITE_FAIL_TEXTS[joined.reason as TableEntryFailure] ?? 'Bir sorun oldu, tekrar dene.';
      await explainSeatRefusal(useAppStore, 'Masaya katılamadın', joined.reason, joined.stake, text);
    }
  } catch (error) {
    if (!isWanted()) return;
    if (refusalOf(error)) AppAlert.alert('Masa bulunamadı', CLOSED_INVITE);
    else AppAlert.alert('Masaya katılamadın', 'Bağlantını kontrol edip tekrar dene.');
  }
}
