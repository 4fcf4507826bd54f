import { isNewGame, normalizeGameKey } from '../../catalog';
import { LOBBY } from '../../service/api';
import { leaveGameSession, stopGameSession, useGameSession } from '../../service/gameSession';
import { refreshOwnRecord, stillPlaying } from '../lateAnswers';
import type { Store } from '../storeTypes';
import { isMatchRunning, isServerTable } from '../tableGame';
import type { PhoneGames } from './phoneGame';
import { leaveSeat, settleLeave } from './unheard';

/** Stops whatever the player plays, wherever it runs. The record of the game stays for the caller to replace. */
export function stopPlaySession({ getState }: Store, games: PhoneGames): void {
  const { game } = getState();
  // The seat was lost, and only its last words are left.
  if (!game) stopGameSession();
  if (!isNewGame(game?.gameType)) games[normalizeGameKey(game?.gameType)]?.leave();
  // After the end there is no seat to give up any more.
  else if (!isMatchRunning(game) || useGameSession.getState().end) stopGameSession();
  else leaveGameSession();
}

/** A match can be left before the service has said what it has brought. */
async function learnGains(store: Store): Promise<void> {
  const isHere = stillPlaying();
  await settleLeave(store);
  if (isHere()) await refreshOwnRecord(store);
}

/** Leaves the table, whatever is played there. The player is free at once; the service is told in the background. */
export function leaveGame(store: Store, games: PhoneGames, abandon: boolean): void {
  const { lobbyTable, game, user } = store.getState();
  const tableId = lobbyTable?.id ?? game?.tableId ?? '';
  stopPlaySession(store, games);
  if (isServerTable(tableId))
    leaveSeat(store, tableId, { abandon, playId: game?.playId ?? (lobbyTable ? LOBBY : undefined) });
  if (game?.online && game.matchOver) void learnGains(store);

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
