import { StackActions } from '@react-navigation/native';
import { AppAlert, cancelOpenAlerts } from '../../core/alert';
import { appCallbacks } from '../../core/appCallbacks';
import { type GameKey, isNewGame } from '../../core/catalog';
import { ownPropertyOf } from '../../core/lookup';
import {
  getRootStackState,
  isScreenFocused,
  leaveLobbyScreen,
  navigationRef,
  resetStackAction,
  showTable,
} from '../../core/navigation';
import { closeReport } from '../../core/service/report';
import { type GameSound, playGameSfx } from '../../core/sounds';
import { useAppStore } from '../../core/store';
import type { Table } from '../../core/store/records';
import { stillSignedInGuard } from '../../core/store/staleResponses';
import { explainPlayedElsewhere } from '../../core/store/tables/lostSeat';
import { isTablePlayedInOtherWindow, isTableVisibleInOtherWindow } from '../../core/store/tables/openInOtherWindow';
import { wantsOnlineTable } from '../../core/store/tables/startGame';
import { isAppActive, isAppAway } from '../../platform/appState';
import { withCrossWindowLock } from '../../platform/browserWindows';
import { callActions } from '../../voice/callActions';
import { giveUpServerSeat, waitForSeatAttempt } from '../joining/seatAttempt';
import { lobbyLive } from '../lobbySession';

export const lobbyOnScreen = (): boolean => isScreenFocused('Lobby');

const START_SOUNDS: Record<GameKey, GameSound> = {
  okey101: 'start',
  okey: 'start',
  pisti: 'cardStart',
  batak: 'cardStart',
  renk: 'cardStart',
  tavla: 'start',
  gece: 'startChime',
  ciz: 'startChime',
  casus: 'startChime',
};

export const startSoundOf = (game: GameKey | null | undefined): GameSound => (game && START_SOUNDS[game]) || 'start';

/**
 * Opens the game screen in place of the lobby screen and everything above it. If the lobby screen isn't open, opens the
 * game in the same way as `showTable`.
 */
export function showGameScreen(): void {
  const stack = getRootStackState();
  if (!stack) return;
  const { key: target, routes } = stack;
  const lobbyIndex = routes.findIndex(({ name }) => name === 'Lobby');
  if (lobbyIndex === routes.length - 1) {
    navigationRef.dispatch({ ...StackActions.replace('Game'), target });
  } else if (lobbyIndex !== -1) {
    navigationRef.dispatch(resetStackAction(stack, [...routes.slice(0, lobbyIndex), { name: 'Game' }]));
  } else if (navigationRef.getCurrentRoute()?.name !== 'Game') {
    showTable('Game');
  }
}

/**
 * Starts this lobby's match. If the player seems to have got ready for it in another window or on another phone, first
 * asks where to play. Further calls do nothing, unless the match couldn't start, for example because players were
 * missing.
 */
export function enterGame(isUnderWay = false): void {
  if (lobbyLive.entered) return;
  lobbyLive.entered = true;
  const { lobbyTable, lobbyReady, user } = useAppStore.getState();
  const isHosted = !lobbyTable || isMatchRunByService(lobbyTable);
  const isReadyHere = lobbyLive.isReadyHere ?? ownPropertyOf(lobbyReady, user.id);
  if (lobbyTable && isReadyHere === false) askWhereToPlay(lobbyTable, isUnderWay);
  else if (isHosted) startMatch(isUnderWay);
  else void startMatchInOneWindow(lobbyTable, isUnderWay);
}

/**
 * Tells the player that their match is open in another window or on another phone, and offers to play here instead.
 * There is one exception: a match that runs on the other phone, and not on the service, can't continue here, because
 * this phone would deal it again. For such a match, the dialog offers to give up the seat, in case the other phone is
 * broken.
 */
function askWhereToPlay(table: Table, isUnderWay: boolean): void {
  const isSameTable = () => useAppStore.getState().lobbyTable?.id === table.id;
  const playHere = () =>
    isMatchRunByService(table) ? startMatch(isUnderWay) : void startMatchInOneWindow(table, isUnderWay);
  const giveUpSeat = () => {
    dropLobby();
    void giveUpServerSeat(table.id);
  };
  explainPlayedElsewhere([
    { text: 'Tamam', style: 'cancel', onPress: () => isSameTable() && dropLobby() },
    lobbyLive.isBegunElsewhere && !isMatchRunByService(table)
      ? { text: 'Masadan kalk', style: 'destructive', onPress: () => isSameTable() && giveUpSeat() }
      : { text: 'Burada oyna', onPress: () => isSameTable() && playHere() },
  ]);
}

/**
 * Starts a match that the service doesn't host, unless another browser window has already begun it. A window in the
 * background doesn't start the match either if the player is looking at the table in another window. If two windows
 * each dealt a match, the result of the one that nobody plays could count. `withCrossWindowLock` lets only one window
 * check at a time.
 */
async function startMatchInOneWindow({ id }: Table, isUnderWay: boolean): Promise<void> {
  const isSameTable = () => useAppStore.getState().lobbyTable?.id === id;
  const isElsewhere = await withCrossWindowLock(async () => {
    const isTaken = (await isTablePlayedInOtherWindow(id)) || (isAppAway() && (await isTableVisibleInOtherWindow(id)));
    if (!isTaken && isSameTable()) startMatch(isUnderWay);
    return isTaken;
  });
  if (!isElsewhere || !isSameTable()) return;
  dropLobby();
  if (!isAppAway()) explainPlayedElsewhere();
}

/** Closes the lobby without giving up the seat, because the player may be using it elsewhere. */
function dropLobby(): void {
  useAppStore.setState({ game: null, lobbyTable: null, lobbyReady: {} });
  leaveLobbyScreen();
}

/** Whether the service hosts this table's match. */
export const isMatchRunByService = ({ gameType, players }: Table): boolean =>
  isNewGame(gameType) || wantsOnlineTable(useAppStore.getState().appSettings, players);

function startMatch(isUnderWay: boolean): void {
  if (!useAppStore.getState().startGameFromLobby({ isUnderWay })) {
    lobbyLive.entered = false;
    return;
  }
  if (isAppActive()) playGameSfx(startSoundOf(useAppStore.getState().game?.gameType));
  // The report sheet, dialogs and calls belong to no screen, so they would cover the match.
  closeReport();
  cancelOpenAlerts();
  callActions.minimize(true);
  showGameScreen();
}

const END_TEXTS = {
  closed: ['Masa kapandı', 'Bu masa kapanmış.'],
  taken: ['Yerin boşaldı', 'Uzun süre dönmediğin için masadaki yerini kaybettin.'],
  left: ['Masadan kalktın', 'Bu masadan başka bir pencerede ya da telefonda kalktın.'],
  parted: ['Masadan kalktın', 'Oturduğun masada engellediğin biri var. Diğer masalar sana açık.'],
} as const;
export type LobbyEndReason = Exclude<keyof typeof END_TEXTS, 'parted'>;

/**
 * Whether the player has blocked somebody at the table. If so, the service hides the table from the player once they
 * have no seat there.
 */
function hasBlockedPlayer(): boolean {
  const { lobbyTable, blockedUserIds } = useAppStore.getState();
  return lobbyTable?.players.some(({ id }) => blockedUserIds.includes(id)) ?? false;
}

/**
 * Tells the player why their lobby has closed. If the player is just joining another table, first waits for the result.
 * If they have got a seat there, shows nothing, because the message would seem to be about the new lobby.
 */
async function explainEnd(end: keyof typeof END_TEXTS): Promise<void> {
  const isStillSignedIn = stillSignedInGuard();
  await waitForSeatAttempt();
  if (isStillSignedIn() && !useAppStore.getState().lobbyTable) AppAlert.alert(...END_TEXTS[end]);
}

/** Closes the lobby because the table, or the player's seat there, is gone. Tells the player why, but only once. */
export function closeEndedLobby(why: LobbyEndReason = 'closed'): void {
  if (lobbyLive.closedHandled) return;
  lobbyLive.closedHandled = true;
  const { lobbyTable } = useAppStore.getState();
  void explainEnd(why === 'closed' && hasBlockedPlayer() ? 'parted' : why);
  // Clear the table first. As long as there is a table, the lobby screen minimizes instead of closing.
  useAppStore.getState().leaveGame();
  leaveLobbyScreen();
  // A match may have begun with the player's stake and continued without them. If so, tell them what has happened.
  if (why === 'taken' && lobbyTable) appCallbacks.matchMissed(lobbyTable.id);
}
