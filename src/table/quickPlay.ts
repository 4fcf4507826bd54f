import { AppAlert } from '../core/alert';
import { GAMES, type GameKey, gameStateOf, normalizeOptions, type TableOptions } from '../core/catalog';
import { getContent } from '../core/content';
import { CONTENT_DEFAULTS, NEW_GAME_STAKES } from '../core/contentDefaults';
import { useAppStore } from '../core/store';
import type { Table, User } from '../core/store/records';
import type { TableRequest } from '../core/store/storeTypes';
import { tableFailText } from '../core/store/tableActions';
import { isMatchRunning } from '../core/store/tableGame';
import { explainTableFail, takeSeat } from './guards';
import { refreshOpenTables } from './openTables';

/** The highest stake that is neither above the usual one nor above the balance; the first one for a poor player. */
export function defaultStake(
  game: GameKey,
  chips: number,
  steps: readonly number[] = NEW_GAME_STAKES,
  preferred?: number,
): number {
  const target = (preferred ?? CONTENT_DEFAULTS.stakes[game].default) || steps[0];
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

  const { stakes, default: preferred } = getContent().stakes[gameType];
  const stake = preferences.stake ?? defaultStake(gameType, user.chips, stakes, preferred || undefined);
  const options = normalizeOptions(gameType, preferences.options);
  await openTable({ stake, rounds: 1, mode: 'TEK', gameType, options }, navigation);
}
