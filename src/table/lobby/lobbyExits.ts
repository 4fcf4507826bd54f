import { StackActions } from '@react-navigation/native';
import { AppAlert, declineQuestions } from '../../core/alert';
import { type GameKey, isNewGame } from '../../core/catalog';
import { own } from '../../core/lookup';
import { isAt, navigationRef, showTable } from '../../core/navigation';
import { reactions } from '../../core/reactions';
import { closeReport } from '../../core/service/report';
import { type GameSound, playGameSfx } from '../../core/sounds';
import { useAppStore } from '../../core/store';
import type { Table } from '../../core/store/records';
import { tellPlayedElsewhere } from '../../core/store/tables/lostSeat';
import { isPlayedElsewhere, isSeenElsewhere } from '../../core/store/tables/openElsewhere';
import { wantsOnlineTable } from '../../core/store/tables/startGame';
import { isAppActive, isAppAway } from '../../platform/appState';
import { inOneWindow } from '../../platform/playerWindow';
import { callActions } from '../../voice/callActions';
import { lobbyLive } from '../lobbySession';
import { leaveLobbyScreen, rootStack, showOnly } from '../match/gameExit';
import { giveUpServerSeat } from '../ways/guards';

export const lobbyOnScreen = (): boolean => isAt('Lobby');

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

/** Opens the table in the lobby's place, or over whatever the player looks at. */
export function showGameScreen(): void {
  const stack = rootStack();
  if (!stack) return;
  const { key: target, routes } = stack;
  const lobby = routes.findIndex(({ name }) => name === 'Lobby');
  if (lobby === routes.length - 1) {
    navigationRef.dispatch({ ...StackActions.replace('Game'), target });
  } else if (lobby !== -1) {
    navigationRef.dispatch(showOnly(stack, [...routes.slice(0, lobby), { name: 'Game' }]));
  } else if (navigationRef.getCurrentRoute()?.name !== 'Game') {
    showTable('Game');
  }
}

/** Begins the match of this lobby, once. While the table isn't complete the lobby stays, for a later try. */
export function enterGame(isUnderWay = false): void {
  if (lobbyLive.entered) return;
  lobbyLive.entered = true;
  const { lobbyTable, lobbyReady, user } = useAppStore.getState();
  const hosted = !lobbyTable || isHosted(lobbyTable);
  const isReadyHere = lobbyLive.isReadyHere ?? own(lobbyReady, user.id);
  if (lobbyTable && isReadyHere === false) askWhereToPlay(lobbyTable, isUnderWay);
  else if (hosted) begin(isUnderWay);
  else void beginInOneWindow(lobbyTable, isUnderWay);
}

/**
 * The player has got ready, or begun, on another phone. A match that the service plays can go on here. One that the other phone
 * plays by itself can't: it would be dealt anew. All that is left then is to give the seat up, as that phone may be broken.
 */
function askWhereToPlay(table: Table, isUnderWay: boolean): void {
  const isHere = () => useAppStore.getState().lobbyTable?.id === table.id;
  const playHere = () => (isHosted(table) ? begin(isUnderWay) : void beginInOneWindow(table, isUnderWay));
  const getUp = () => {
    dropLobby();
    void giveUpServerSeat(table.id);
  };
  tellPlayedElsewhere([
    { text: 'Tamam', style: 'cancel', onPress: () => isHere() && dropLobby() },
    lobbyLive.isBegunElsewhere && !isHosted(table)
      ? { text: 'Masadan kalk', style: 'destructive', onPress: () => isHere() && getUp() }
      : { text: 'Burada oyna', onPress: () => isHere() && playHere() },
  ]);
}

/**
 * Two windows with the same lobby would each deal a match of their own, and the one that nobody plays could be the first to
 * end, and count. One at a time looks whether another has begun. The service sees to its matches itself.
 */
async function beginInOneWindow({ id }: Table, isUnderWay: boolean): Promise<void> {
  const isHere = () => useAppStore.getState().lobbyTable?.id === id;
  const isElsewhere = await inOneWindow(async () => {
    const isTaken = (await isPlayedElsewhere(id)) || (isAppAway() && (await isSeenElsewhere(id)));
    if (!isTaken && isHere()) begin(isUnderWay);
    return isTaken;
  });
  if (!isElsewhere || !isHere()) return;
  dropLobby();
  if (!isAppAway()) tellPlayedElsewhere();
}

/** The seat stays the player's, who is at it elsewhere. */
function dropLobby(): void {
  useAppStore.setState({ game: null, lobbyTable: null, lobbyReady: {} });
  leaveLobbyScreen();
}

/** Whether the service plays the match of this table. */
export const isHosted = ({ gameType, players }: Table): boolean =>
  isNewGame(gameType) || wantsOnlineTable(useAppStore.getState().appSettings, players);

function begin(isUnderWay: boolean): void {
  if (!useAppStore.getState().startGameFromLobby({ isUnderWay })) {
    lobbyLive.entered = false;
    return;
  }
  if (isAppActive()) playGameSfx(startSoundOf(useAppStore.getState().game?.gameType));
  // They belong to no screen and would hide the match.
  closeReport();
  declineQuestions();
  callActions.minimize(true);
  showGameScreen();
}

const ENDS = {
  closed: ['Masa kapandı', 'Bu masa kapanmış.'],
  taken: ['Yerin boşaldı', 'Uzun süre dönmediğin için masadaki yerini kaybettin.'],
  left: ['Masadan kalktın', 'Bu masadan başka bir pencerede ya da telefonda kalktın.'],
  parted: ['Masadan kalktın', 'Oturduğun masada engellediğin biri var. Diğer masalar sana açık.'],
} as const;
export type LobbyEnd = Exclude<keyof typeof ENDS, 'parted'>;

/** The service hides a table from the player as soon as somebody sits there whom they have blocked. */
function isHidden(): boolean {
  const { lobbyTable, blockedUserIds } = useAppStore.getState();
  return lobbyTable?.players.some(({ id }) => blockedUserIds.includes(id)) ?? false;
}

/** The table is gone, or only the player's seat there: says so, once, and takes the player out. */
export function closeLobby(why: LobbyEnd = 'closed'): void {
  if (lobbyLive.closedHandled) return;
  lobbyLive.closedHandled = true;
  const { lobbyTable } = useAppStore.getState();
  AppAlert.alert(...ENDS[why === 'closed' && isHidden() ? 'parted' : why]);
  // The lobby's own screen turns every way out into a small lobby for as long as there is a table.
  useAppStore.getState().leaveGame();
  leaveLobbyScreen();
  // The match may have begun with the player's stake and gone on without them.
  if (why === 'taken' && lobbyTable) reactions.matchMissed(lobbyTable.id);
}
