import { AppAlert } from '../../alert';
import { appCallbacks } from '../../appCallbacks';
import { showTable } from '../../navigation';
import type { MatchConnectionListener } from '../../service/onlineConnection';
import { activeMatchOf, countHumanPlayers } from '../currentGame';
import type { User } from '../records';
import { refreshOwnUser } from '../staleResponses';
import type { Store } from '../storeTypes';
import { handleLostSeat } from './lostSeat';

/**
 * Time that the service has to show a new match against bots. After that, the phone plays the match itself, if it can
 * play that game.
 */
const FIRST_VIEW_TIMEOUT_MS = 12_000;
const MISSED_END_TEXT = 'Sen yokken maçın bitti. Masan yeni maç için bekliyor.';

interface FollowedMatch {
  tableId: string;
  /** Connects to the match. Also used when the player takes it back from another window or phone. */
  connect(): void;
  /** Whether the results of the match are open. Messages from the service must not close them. */
  hasResults(): boolean;
  /** Only for games that a phone can play itself. `play` does nothing once the player has left. */
  onPhone?: { play(reason: string): void; roster: readonly User[]; isUnderWay: boolean };
}

/**
 * Returns a listener that handles the service's messages in the same way for every game. Depending on the message, it
 * returns the player to the lobby, starts the match on this phone, or closes it, for example because the player has
 * lost the seat. The game's own `listener` handles what concerns only that game.
 */
export function createMatchListener<View extends { matchOver: boolean }>(
  store: Store,
  { tableId, connect, hasResults, onPhone }: FollowedMatch,
  listener: MatchConnectionListener<View>,
): MatchConnectionListener<View> {
  const { getState, setState } = store;
  /** Whether the phone must no longer start the match by itself, usually because it has begun on the service. */
  let hasBegun = false;

  const playAlone = (reason: string) => {
    if (!hasBegun) onPhone?.play(reason);
  };
  // If the service doesn't respond, only a new match against bots moves to the phone. With other people, the match goes
  // on at the service, and a slow connection must not cost this player the seat.
  if (onPhone && !onPhone.isUnderWay && countHumanPlayers(onPhone.roster) < 2) {
    setTimeout(playAlone, FIRST_VIEW_TIMEOUT_MS, 'Oyun sunucusu cevap vermedi');
  }

  return {
    ...listener,
    onView(view, events) {
      hasBegun = true;
      const { game } = getState();
      // The service had reported an error, but the match goes on.
      if (game?.matchOver && !view.matchOver) setState({ game: { ...game, phase: 'playing', matchOver: false } });
      listener.onView(view, events);
    },
    onStatus(status, info, isCalledOff) {
      // For this player, the match is over without a result, and the service has refunded the stake. So the phone must
      // not start the match by itself, even if it never received a view of it.
      if (isCalledOff) hasBegun = true;
      if (status === 'error' && !hasBegun) {
        // The others may be waiting in the lobby. If so, return there instead of playing alone.
        void getState()
          .returnToWaitingTable(tableId)
          .then((isBack) => isBack || playAlone(info || 'Oyun sunucusuna bağlanılamadı'));
        if (onPhone) return;
      }
      listener.onStatus(status, info);
      if (hasResults()) return;
      if (status === 'waiting') void handleWaiting(store, tableId, hasBegun);
      if (status === 'error') closeMatch(store);
    },
    onRemoved(why) {
      hasBegun = true;
      listener.onRemoved?.(why);
      const { game } = getState();
      if (!game || hasResults()) return appCallbacks.leaveTableVoice();
      // Remove `game` from the store. Otherwise, leaving the screen would give up the seat, and another window may be
      // playing on it.
      setState({ game: null });
      const playHere = () => {
        setState({ game: { ...game, players: [] } });
        connect();
        showTable('Game');
      };
      listener.onStatus('error', handleLostSeat(store, why, playHere));
    },
  };
}

/**
 * Call this when the service reports that it is waiting for players. Returns the player to the lobby if the table is
 * waiting for its next match. If the last match had begun, a dialog tells them that it has ended.
 */
async function handleWaiting(store: Store, tableId: string, hasSeenMatch: boolean): Promise<void> {
  const isBack = await store.getState().returnToWaitingTable(tableId, hasSeenMatch);
  if (!isBack || !hasSeenMatch) return;
  AppAlert.alert('Maçın bitti', MISSED_END_TEXT, undefined, { replaces: true });
  void refreshOwnUser(store);
}

/**
 * Marks the match as over after an error, which usually means that the service no longer has it. `game` stays in the
 * store, because the player still needs it to return to the lobby, where the others may be waiting, or to give up the
 * seat.
 */
function closeMatch(store: Store): void {
  const match = activeMatchOf(store.getState());
  if (!match) return;
  store.setState({ game: { ...match, phase: 'finished', matchOver: true, players: [] } });
  // The service may have refunded the stake.
  void refreshOwnUser(store);
}
