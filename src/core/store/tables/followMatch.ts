import { AppAlert } from '../../alert';
import { showTable } from '../../navigation';
import { reactions } from '../../reactions';
import type { ConnectionListener } from '../../service/onlineConnection';
import { refreshOwnRecord } from '../lateAnswers';
import type { User } from '../records';
import type { Store } from '../storeTypes';
import { matchOf, peopleAmong } from '../tableGame';
import { tellLostSeat } from './lostSeat';

/** A match that can run on the phone as well begins there when the service has shown none by then. */
const FIRST_VIEW_MS = 12_000;
const MISSED_END = 'Sen yokken maçın bitti. Masan yeni maç için bekliyor.';

interface FollowedMatch {
  tableId: string;
  /** Opens the line to the match, also when the player takes it back from another window. */
  connect(): void;
  /** The player reads how the match has ended. Nothing that the service says takes that away. */
  hasResults(): boolean;
  /** Of a game that a phone can play by itself. `play` does nothing once the player has left. */
  onPhone?: { play(reason: string): void; roster: readonly User[]; isUnderWay: boolean };
}

/**
 * What each word of the service means for the player, whatever the game: the way into the lobby, on to a match of this phone's
 * own, or out of the seat. The game's own `listener` only keeps what its screen shows.
 */
export function followMatch<View extends { matchOver: boolean }>(
  store: Store,
  { tableId, connect, hasResults, onPhone }: FollowedMatch,
  listener: ConnectionListener<View>,
): ConnectionListener<View> {
  const { getState, setState } = store;
  /** The match runs on the service, or has: one of this phone's own would pretend that the others play on. */
  let hasBegun = false;

  const playAlone = (reason: string) => {
    if (!hasBegun) onPhone?.play(reason);
  };
  // Among people the match goes on at the service, and a slow line must not cost this player the seat in it.
  if (onPhone && !onPhone.isUnderWay && peopleAmong(onPhone.roster) < 2) {
    setTimeout(playAlone, FIRST_VIEW_MS, 'Oyun sunucusu cevap vermedi');
  }

  return {
    ...listener,
    onView(view, events) {
      hasBegun = true;
      const { game } = getState();
      // The service had reported an error, and the match goes on.
      if (game?.matchOver && !view.matchOver) setState({ game: { ...game, phase: 'playing', matchOver: false } });
      listener.onView(view, events);
    },
    onStatus(status, info, isCalledOff) {
      // Though this phone may never have reached it.
      if (isCalledOff) hasBegun = true;
      if (status === 'error' && !hasBegun) {
        // The others may wait in the lobby.
        void getState()
          .returnToWaitingTable(tableId)
          .then((isBack) => isBack || playAlone(info || 'Oyun sunucusuna bağlanılamadı'));
        if (onPhone) return;
      }
      listener.onStatus(status, info);
      if (hasResults()) return;
      if (status === 'waiting') void followWait(store, tableId, hasBegun);
      if (status === 'error') closeMatch(store);
    },
    onRemoved(why) {
      hasBegun = true;
      listener.onRemoved?.(why);
      const { game } = getState();
      if (!game || hasResults()) return reactions.leaveTableVoice();
      // Without the record no way out gives up a seat that another window plays on.
      setState({ game: null });
      const playHere = () => {
        setState({ game: { ...game, players: [] } });
        connect();
        showTable('Game');
      };
      listener.onStatus('error', tellLostSeat(store, why, playHere));
    },
  };
}

/**
 * The service says that the table waits for players. It may mean those of the next match: then the last one has ended while
 * this phone had no line, and its player belongs into the lobby.
 */
async function followWait(store: Store, tableId: string, hasSeenMatch: boolean): Promise<void> {
  const isBack = await store.getState().returnToWaitingTable(tableId, hasSeenMatch);
  if (!isBack || !hasSeenMatch) return;
  AppAlert.alert('Maçın bitti', MISSED_END, undefined, { replaces: true });
  void refreshOwnRecord(store);
}

/**
 * The service knows no match at this table any more, so there is none that leaving could cost. Its people may wait in the
 * lobby again, and the way there, or out of the seat, begins at this record.
 */
function closeMatch(store: Store): void {
  const match = matchOf(store.getState());
  if (!match) return;
  store.setState({ game: { ...match, phase: 'finished', matchOver: true, players: [] } });
  // The stake has come back.
  void refreshOwnRecord(store);
}
