import { AppAlert } from '../core/alert';
import { GAMES, type GameKey, gameStateOf, isNewGame, normalizeOptions, type TableOptions } from '../core/catalog';
import { getContent } from '../core/content';
import { useAppStore } from '../core/store';
import type { Table, User } from '../core/store/records';
import type { TableRequest } from '../core/store/storeTypes';
import { tableFailText } from '../core/store/tableActions';
import { isMatchRunning } from '../core/store/tableGame';
import { explainTableFail, takeSeat } from './guards';
import { refreshOpenTables } from './openTables';

/** The stakes of the server-run games, as long as the service names none. */
export const NEW_GAME_STAKES: readonly number[] = [
  500, 1000, 2000, 3000, 5000, 10_000, 25_000, 50_000, 100_000, 250_000, 500_000, 1_000_000,
];

const NEW_GAME_DEFAULT_STAKE: Partial<Record<GameKey, number>> = {
  renk: 10_000,
  pisti: 5000,
  batak: 10_000,
  tavla: 5000,
  gece: 5000,
  ciz: 2000,
  casus: 3000,
};

/** The highest stake that is neither above the usual one nor above the balance; the first one for a poor player. */
export function defaultStake(
  game: GameKey,
  chips: number,
  steps: readonly number[] = NEW_GAME_STAKES,
  preferred?: number,
): number {
  const target = preferred ?? NEW_GAME_DEFAULT_STAKE[game] ?? steps[0];
  return steps.findLast((step) => step <= target && step <= chips) ?? steps[0];
}

export interface LobbyNavigation {
  navigate(route: 'Lobby'): void;
}

/** False, after telling the player so, when the game can't be played yet. */
export function isGameOpen(game: GameKey): boolean {
  if (gameStateOf(useAppStore.getState().appSettings, game) === 'on') return true;
  AppAlert.alert('Çok yakında', `${GAMES[game].name} çok yakında açılıyor.`);
  return false;
}

/** Whether the quick play has ended with this table: in its lobby, or with the dialog about the player's other table. */
export async function joinedOrExplained(table: Table, navigation: LobbyNavigation): Promise<boolean> {
  const joined = await useAppStore.getState().joinTable(table.id);
  if (joined.ok) navigation.navigate('Lobby');
  return joined.ok || explainTableFail(joined);
}

export async function openTable(request: TableRequest, navigation: LobbyNavigation): Promise<void> {
  const opened = await useAppStore.getState().createTable(request);
  if (opened.ok) navigation.navigate('Lobby');
  else if (!explainTableFail(opened)) {
    AppAlert.alert(opened.reason === 'chips' ? 'Çip yetmiyor' : 'Masa açılmadı', tableFailText(opened.reason));
  }
}

/** The fullest table of the game with a seat that the player can pay for, then the cheapest, then the first. */
function pickTable(tables: readonly Table[], gameType: GameKey, user: User): Table | undefined {
  const fitting = tables.filter(
    (table) =>
      table.gameType === gameType &&
      table.status === 'waiting' &&
      !table.isPrivate &&
      table.players.length < table.maxPlayers &&
      (table.stake <= 0 || table.stake <= user.chips) &&
      !table.players.some(({ id }) => id === user.id),
  );
  return fitting.sort((a, b) => b.players.length - a.players.length || a.stake - b.stake)[0];
}

interface Preferences {
  stake?: number;
  options?: TableOptions;
}

/** Seats the player at an open table of a server-run game, or opens one. */
export const quickPlayGame = (
  gameType: GameKey,
  navigation: LobbyNavigation,
  preferences: Preferences = {},
): Promise<void> => takeSeat((isHere) => quickPlay(gameType, navigation, preferences, isHere));

async function quickPlay(
  gameType: GameKey,
  navigation: LobbyNavigation,
  preferences: Preferences,
  isHere: () => boolean,
): Promise<void> {
  if (!isGameOpen(gameType)) return;
  const { game, lobbyTable, user } = useAppStore.getState();
  if (isMatchRunning(game)) {
    AppAlert.alert('Oyundasın', 'Önce oynadığın masayı bitir ya da masadan ayrıl.');
    return;
  }
  if (lobbyTable) {
    navigation.navigate('Lobby');
    return;
  }
  const table = pickTable((await refreshOpenTables()) ?? [], gameType, user);
  if (!isHere()) return;
  if (table && (await joinedOrExplained(table, navigation))) return;

  const content = isNewGame(gameType) ? getContent().stakes[gameType] : undefined;
  const steps = content?.stakes.length ? content.stakes : NEW_GAME_STAKES;
  const stake = preferences.stake ?? defaultStake(gameType, user.chips, steps, content?.default || undefined);
  const options = normalizeOptions(gameType, preferences.options);
  await openTable({ stake, rounds: 1, mode: 'TEK', gameType, options }, navigation);
}
