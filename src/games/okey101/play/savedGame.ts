import { showTable } from '../../../core/navigation';
import { api } from '../../../core/service/api';
import { refusalOf } from '../../../core/service/refusal';
import { isMatchRunning, isOtherMatch, isServerTable, type SavedGameInfo } from '../../../core/store/currentGame';
import { internalStoreState } from '../../../core/store/internalStoreState';
import { mapTable } from '../../../core/store/records';
import type { Store, StoreState } from '../../../core/store/storeTypes';
import { handleLostSeat } from '../../../core/store/tables/lostSeat';
import { leaveSeat } from '../../../core/store/tables/pendingReports';
import { onWindowMessage, tellWindows } from '../../../platform/browserWindows';
import type { ArrangeMode } from '../../tilekit/rules/tiles';
import { saveRack } from '../../tilekit/savedRack';
import { type ArrangedRack, arrangeRack, moveRackTile } from '../rules/rack';
import { isMatchOver } from '../rules/results';
import { isHandRunning, withSeatChanges } from './moves';
import { recallPending } from './opening';
import { createClosedMatchConnectionState, type GameRecord, get101Game } from './record';
import { clearGameSnapshot, isSavedGameOld, readGameSnapshot, snapshotMeta, writeGameSnapshot } from './snapshot';
import { dealNextRound, resetBotChain, scheduleBotTurn } from './turns';

const SAVE_DELAY_MS = 300;
const AFTER_RESUME_MS = 800;

/** Sorts the player's rack. This is allowed during anyone's turn, in local and online games. */
export function sortMyRack({ getState, setState }: Store, mode: ArrangeMode): ArrangedRack | null {
  const game = get101Game(getState());
  if (!isHandRunning(game)) return null;
  const arrangement = arrangeRack(game.players[0].rack, game.okeyTile, mode);
  setState({ game: withSeatChanges(game, 0, { rack: arrangement.rack }) });
  return arrangement;
}

export function reorderMyRack({ getState, setState }: Store, from: number, to: number): void {
  const game = get101Game(getState());
  if (!isHandRunning(game)) return;
  const { rack } = game.players[0];
  const movedRack = moveRackTile(rack, from, to);
  if (movedRack !== rack) setState({ game: withSeatChanges(game, 0, { rack: movedRack }) });
}

/**
 * Saves the match on the phone when it changes. A deal or a draw from the stock is saved at once, because the player
 * may already have seen the tiles. Other changes are saved shortly after the last one of a burst, and the end of the
 * match deletes the save. If the service hosts the match, only the order of the rack is saved. Set up once, with the
 * store.
 */
export function installOkey101Autosave(store: Store): void {
  store.subscribe((state, previous) => {
    if (state.game === previous.game) return;
    cancelGameSave();
    const game = get101Game(state);
    if (!game) return;
    const isOver = isMatchOver(game);
    if (game.online) saveRack(game.players[0].rack);
    else if (game.stock !== get101Game(previous)?.stock && !isOver) void saveOkey101(state);
    // If the match is over, `saveOkey101` deletes the save. Run it in a timer even then, so that the match's result is
    // stored first.
    else internalStoreState.autosaveTimer = setTimeout(() => void saveOkey101(state), isOver ? 0 : SAVE_DELAY_MS);
  });
}

export function cancelGameSave(): void {
  if (internalStoreState.autosaveTimer) clearTimeout(internalStoreState.autosaveTimer);
  internalStoreState.autosaveTimer = null;
}

/** Whether this 101 match exists only on this phone, so that it would be lost if the app closed without saving it. */
export const isLocalMatch = (game: GameRecord | null): game is GameRecord => game !== null && !game.online;

export async function saveOkey101(state: StoreState): Promise<void> {
  const game = get101Game(state);
  if (!isLocalMatch(game)) return;
  await (isMatchOver(game) ? clearGameSnapshot(state.user.id) : writeGameSnapshot(state.user.id, game));
}

export async function resumeSavedGame(
  store: Store,
  isWanted: (saved: GameRecord) => boolean = () => true,
): Promise<boolean> {
  const userId = store.getState().user.id;
  const saved = await readGameSnapshot(userId);
  const { user, game: current } = store.getState();
  // While the save was being read, the player may have signed out or started another game.
  if (!saved || user.id !== userId || isMatchRunning(current) || !isWanted(saved.game)) return false;

  const recalled = recallPending(saved.game);
  const game = {
    ...withSeatChanges(recalled, 0, { user }),
    turnSeq: saved.game.turnSeq ?? 0,
    lastDiscardBySeat: [0, 1, 2, 3].map((seat) => saved.game.lastDiscardBySeat?.[seat] ?? null),
  };
  resetBotChain();
  cancelGameSave();
  tellWindows(messagesAbout(userId, game.tableId).takenUp);
  store.setState({ game, lobbyTable: null, lobbyReady: {} });
  if (game.phase === 'finished') return dealNextRound(store);
  if (game.turnIndex !== 0) scheduleBotTurn(store, AFTER_RESUME_MS);
  return true;
}

/** The messages that one player's windows send each other about a match. */
const messagesAbout = (userId: string, tableId: string) => {
  const match = `${userId} at ${tableId}`;
  return {
    takenUp: `taken up: ${match}`,
    givenUp: `given up: ${match}`,
  };
};

/**
 * Ends the match in this window when another window resumes it, gives it up or learns that it is over. If both windows
 * played on, they would overwrite each other's save, and only the first result would count. Set up once, with the
 * store.
 */
export function installMatchYieldToOtherWindow(store: Store): void {
  onWindowMessage((message) => {
    const game = get101Game(store.getState());
    if (!isLocalMatch(game) || !isMatchRunning(game)) return;
    const { takenUp, givenUp } = messagesAbout(store.getState().user.id, game.tableId);
    if (message !== takenUp && message !== givenUp) return;
    resetBotChain();
    store.setState({ game: null });
    const info = handleLostSeat(store, message === takenUp ? 'elsewhere' : 'left', async () => {
      const isResumed = await resumeSavedGame(store);
      store.setState({ online: isResumed ? null : createClosedMatchConnectionState('Bu maç bitti.') });
      showTable('Game');
    });
    store.setState({ online: createClosedMatchConnectionState(info) });
  });
}

/** Returns the details of the saved match if the player can resume it, otherwise null. */
export async function loadSavedGame({ getState }: Store): Promise<SavedGameInfo | null> {
  const userId = getState().user.id;
  const saved = await readGameSnapshot(userId);
  if (!saved) return null;
  const isOver = await isOverAtService(saved.game, userId);
  if (isOver) await forgetSavedGame(userId, saved.game.tableId);
  // If the service doesn't say whether the match is over, offer it only if it isn't old. The seat of an old match may
  // have been given away.
  return (isOver ?? isSavedGameOld(saved)) ? null : snapshotMeta(saved);
}

/**
 * Whether the saved match is over for the player, for example because the seat was given up or the match ended on
 * another phone. Such a match would pay nothing, and its table may already be playing the next one. Undefined if the
 * service doesn't say.
 */
async function isOverAtService(game: GameRecord, userId: string): Promise<boolean | undefined> {
  if (!isServerTable(game.tableId)) return false;
  try {
    const { table: record } = await api.table(game.tableId);
    if (!record) return undefined;
    const table = mapTable(record);
    return table.status !== 'playing' || isOtherMatch(game, table) || !table.players.some(({ id }) => id === userId);
  } catch (error) {
    return refusalOf(error)?.says('not_found') || undefined;
  }
}

async function forgetSavedGame(userId: string, tableId: string): Promise<void> {
  await clearGameSnapshot(userId);
  tellWindows(messagesAbout(userId, tableId).givenUp);
}

/** Deletes the saved match and gives up its seat. While the player has that seat, no other table accepts them. */
export async function discardSavedGame(store: Store): Promise<void> {
  cancelGameSave();
  const userId = store.getState().user.id;
  const saved = await readGameSnapshot(userId);
  if (!saved) return;
  const { tableId, playId } = saved.game;
  // Give up the seat before deleting the save. A player who returned to the seat without the save would be dealt the
  // same match again.
  if (isServerTable(tableId)) leaveSeat(store, tableId, { playId });
  await forgetSavedGame(userId, tableId);
}
