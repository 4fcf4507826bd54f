import { isNewGame, normalizeGameKey } from '../../catalog';
import { PLAY_ID_WITHOUT_MATCH } from '../../service/api';
import { leaveGameSession, stopGameSession, useGameSession } from '../../service/gameSession';
import { isMatchRunning, isServerTable } from '../currentGame';
import { refreshOwnUser, stillSignedInGuard } from '../staleResponses';
import type { Store } from '../storeTypes';
import { leaveSeat, settleLeave } from './pendingReports';
import type { PhoneMatchActionsByGame } from './phoneGame';

/** Ends a match on this phone, or leaves the one on the service. The caller replaces the store's `game`. */
export function stopPlaySession({ getState }: Store, games: PhoneMatchActionsByGame): void {
  const { game } = getState();
  // Without a `game`, clear the session. It may still contain the text that told the player that they have lost the
  // seat.
  if (!game) stopGameSession();
  if (!isNewGame(game?.gameType)) games[normalizeGameKey(game?.gameType)]?.leave();
  // Before and after the match, there is no seat in it to give up.
  else if (!isMatchRunning(game) || useGameSession.getState().end) stopGameSession();
  else leaveGameSession();
}

/** Reloads the player's record, because they may have left before the service reported the match's gains. */
async function refreshGains(store: Store): Promise<void> {
  const isStillSignedIn = stillSignedInGuard();
  await settleLeave(store);
  if (isStillSignedIn()) await refreshOwnUser(store);
}

/** Leaves the table, whatever is played there. The service is notified in the background. */
export function leaveGame(store: Store, games: PhoneMatchActionsByGame, abandon: boolean): void {
  const { lobbyTable, game, user } = store.getState();
  const tableId = lobbyTable?.id ?? game?.tableId ?? '';
  stopPlaySession(store, games);
  if (isServerTable(tableId))
    leaveSeat(store, tableId, { abandon, playId: game?.playId ?? (lobbyTable ? PLAY_ID_WITHOUT_MATCH : undefined) });
  if (game?.online && game.matchOver) void refreshGains(store);

  store.setState(({ tables }) => ({
    game: null,
    lobbyTable: null,
    lobbyReady: {},
    tables: tables
      .map((table) =>
        table.id === tableId
          ? { ...table, status: 'waiting' as const, players: table.players.filter(({ id }) => id !== user.id) }
          : table,
      )
      .filter((table) => table.id !== tableId || table.players.length > 0),
  }));
}
