import { type AlertButton, AppAlert } from '../../alert';
import { OG_URL } from '../../buildConfig';
import { showTable } from '../../navigation';
import { reactions } from '../../reactions';
import { startGameSession, useGameSession } from '../../service/gameSession';
import { onlineAuth } from '../../service/onlineConnection';
import { refreshOwnRecord, stillPlaying } from '../lateAnswers';
import type { Store } from '../storeTypes';
import { matchOf } from '../tableGame';

const AWAY =
  'Bağlantın uzun süre dönmediği için masadan çıkarıldın. Masaya koyduğun çip yandı, ayrılma cezası kesildi.';
const ELSEWHERE_TITLE = 'Maçın başka yerde açık';
const ELSEWHERE = 'Bu maça başka bir pencerede ya da telefonda devam ediyorsun.';
const LEFT = 'Bu masadan ayrıldın.';
const MISSED_END = 'Sen yokken maçın bitti. Masan yeni maç için bekliyor.';

export const tellPlayedElsewhere = (buttons?: AlertButton[]): void =>
  AppAlert.alert(ELSEWHERE_TITLE, ELSEWHERE, buttons);

/**
 * Tells the player that this phone plays their match no longer, whatever screen they look at, and gives the text that
 * stands on the table. `playHere` takes the match back from the player's other window.
 */
export function tellLostSeat(store: Store, why: string, playHere: () => void): string {
  reactions.leaveTableVoice();
  if (why === 'elsewhere') {
    const isHere = stillPlaying();
    const takeBack = () => {
      const { game, lobbyTable } = store.getState();
      if (isHere() && !game && !lobbyTable) playHere();
    };
    AppAlert.alert(ELSEWHERE_TITLE, ELSEWHERE, [
      { text: 'Tamam', style: 'cancel' },
      { text: 'Burada oyna', onPress: takeBack },
    ]);
    return ELSEWHERE;
  }
  // A lost seat has cost chips.
  refreshOwnRecord(store);
  if (why !== 'away') return LEFT;
  AppAlert.alert('Masadan çıkarıldın', AWAY);
  return AWAY;
}

/**
 * The service knows no match at this table any more, so there is none that leaving could cost. Its people may wait in the
 * lobby again, and the way there, or out of the seat, begins at this record.
 */
export function closeMatch(store: Store): void {
  const match = matchOf(store.getState());
  if (!match) return;
  store.setState({ game: { ...match, phase: 'finished', matchOver: true, players: [] } });
  // The stake has come back.
  void refreshOwnRecord(store);
}

/**
 * The service says that the table waits for players. It may mean those of the next match: then the last one has ended while
 * this phone had no line, and its player belongs into the lobby.
 */
export async function followWait(store: Store, tableId: string, hasSeenMatch: boolean): Promise<void> {
  const isBack = await store.getState().returnToWaitingTable(tableId, hasSeenMatch);
  if (!isBack || !hasSeenMatch) return;
  AppAlert.alert('Maçın bitti', MISSED_END, undefined, { replaces: true });
  void refreshOwnRecord(store);
}

/** Takes a match on the service that ended for this player alone out of the app store. Set up once, with the store. */
export function followLostSeats(store: Store): void {
  useGameSession.subscribe((session, before) => {
    const { game } = store.getState();
    if (!game || game.tableId !== session.tableId) return;

    if (session.removed && !before.removed) {
      // Without the record no way out gives up a seat that another window plays on.
      store.setState({ game: null });
      const { gameType, roster, removed } = session;
      const playHere = () => {
        if (!gameType) return;
        store.setState({ game });
        startGameSession({
          ...session,
          gameType,
          roster: Object.values(roster),
          url: OG_URL,
          auth: onlineAuth,
        });
        showTable('Game');
      };
      useGameSession.setState({ status: 'error', info: tellLostSeat(store, removed, playHere) });
    } else if (session.end) return;
    else if (session.status === 'waiting') void followWait(store, game.tableId, session.view !== null);
    else if (session.status === 'error') closeMatch(store);
    else if (session.view !== before.view && session.view?.matchOver === false && game.matchOver) {
      // The service had reported an error, and the match goes on.
      store.setState({ game: { ...game, phase: 'playing', matchOver: false } });
    }
  });
}
