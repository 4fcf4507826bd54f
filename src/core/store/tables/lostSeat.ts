import { type AlertButton, AppAlert } from '../../alert';
import { appCallbacks } from '../../appCallbacks';
import { refreshOwnUser, stillSignedInGuard } from '../staleResponses';
import type { Store } from '../storeTypes';

const AWAY_TEXT =
  'Bağlantın uzun süre dönmediği için masadan çıkarıldın. Masaya koyduğun çip yandı, ayrılma cezası kesildi.';
const ELSEWHERE_TITLE = 'Maçın başka yerde açık';
const ELSEWHERE_TEXT = 'Bu maça başka bir pencerede ya da telefonda devam ediyorsun.';
const LEFT_TEXT = 'Bu masadan ayrıldın.';

export const explainPlayedElsewhere = (buttons?: AlertButton[]): void =>
  AppAlert.alert(ELSEWHERE_TITLE, ELSEWHERE_TEXT, buttons, { isUnexpected: true });

/**
 * Call this when the player can no longer play their match here. Returns the text to show at the table. If `why` is
 * "elsewhere" or "away", a dialog also tells the player, whichever screen is open. `playHere` takes the match back from
 * their other window or phone.
 */
export function handleLostSeat(store: Store, why: string, playHere: () => void): string {
  appCallbacks.leaveTableVoice();
  if (why === 'elsewhere') {
    const isStillSignedIn = stillSignedInGuard();
    const takeBack = () => {
      const { game, lobbyTable } = store.getState();
      if (isStillSignedIn() && !game && !lobbyTable) playHere();
    };
    explainPlayedElsewhere([
      { text: 'Tamam', style: 'cancel' },
      { text: 'Burada oyna', onPress: takeBack },
    ]);
    return ELSEWHERE_TEXT;
  }
  // Losing a seat can cost chips, so load the new balance.
  refreshOwnUser(store);
  if (why !== 'away') return LEFT_TEXT;
  AppAlert.alert('Masadan çıkarıldın', AWAY_TEXT);
  return AWAY_TEXT;
}
