import { AppAlert } from '../../core/alert';
import { GAMES, type GameKey, gameStateOf, normalizeOptions, type TableOptions } from '../../core/catalog';
import { getContent } from '../../core/content';
import { CONTENT_DEFAULTS, NEW_GAME_STAKES } from '../../core/contentDefaults';
import { showTable } from '../../core/navigation';
import { useAppStore } from '../../core/store';
import { isInMatch } from '../../core/store/currentGame';
import type { Table, User } from '../../core/store/records';
import type { NewTableRequest } from '../../core/store/storeTypes';
import { explainSeatRefusal } from '../../core/store/tables/tooFewChips';
import { refreshOpenTables } from './refreshOpenTables';
import { explainTableFail, runSeatAttempt } from './seatAttempt';

/**
 * Returns the highest stake that exceeds neither the balance nor `preferred`, which defaults to the game's usual stake.
 * If there is none, returns the first stake.
 */
export function defaultStake(
  game: GameKey,
  chips: number,
  steps: readonly number[] = NEW_GAME_STAKES,
  preferred?: number,
): number {
  const target = (preferred ?? CONTENT_DEFAULTS.stakes[game].default) || steps[0];
  return steps.findLast((step) => step <= target && step <= chips) ?? steps[0];
}

/** Whether a game can be played yet. If not, tells the player so. */
export function ensureGameAvailable(game: GameKey): boolean {
  if (gameStateOf(useAppStore.getState().appSettings, game) === 'on') return true;
  AppAlert.alert('Çok yakında', `${GAMES[game].name} çok yakında açılıyor.`);
  return false;
}

interface SeatWish {
  game: GameKey;
  /** Tells the player that another match of theirs is still running. */
  tellPlaying: () => void;
  /** Chooses an open table to join. The list is null if it couldn't be loaded. */
  pick: (openTables: Table[] | null, user: User) => Table | null | undefined;
  /** Returns the request for a new table. Called only if the player gets no seat at an open table. */
  open: (user: User) => NewTableRequest;
}

/** Takes the player to a lobby: the one where they already sit, that of an open table, or that of a new one. */
export const joinOrCreateTable = (wish: SeatWish, toLobby = () => showTable('Lobby')): Promise<void> =>
  runSeatAttempt(async (isStillSignedIn) => {
    if (!ensureGameAvailable(wish.game)) return;
    const state = useAppStore.getState();
    const { joinTable, createTable } = state;
    if (isInMatch(state)) return wish.tellPlaying();
    if (state.lobbyTable) return toLobby();

    const openTables = await refreshOpenTables();
    if (!isStillSignedIn()) return;
    const { user } = useAppStore.getState();
    const table = wish.pick(openTables, user);
    const joined = table && (await joinTable(table.id));
    if (joined?.ok) return toLobby();
    // Stop if `explainTableFail` has dealt with the refusal. After any other refusal, for example because somebody else
    // has just taken the last seat, open a new table without telling the player.
    if (joined && explainTableFail(joined)) return;

    const request = wish.open(user);
    const opened = await createTable(request);
    if (opened.ok) return toLobby();
    if (!explainTableFail(opened)) await explainSeatRefusal(useAppStore, 'Masa açılmadı', opened.reason, request.stake);
  });

/**
 * Returns a table of the game that the player can join and pay for: the one with the most players or, if several have
 * equally many, the cheapest of them.
 */
function pickTable(tables: readonly Table[], gameType: GameKey, user: User): Table | undefined {
  const joinable = tables.filter(
    (table) =>
      table.gameType === gameType &&
      table.status === 'waiting' &&
      !table.isPrivate &&
      table.players.length < table.maxPlayers &&
      (table.stake <= 0 || table.stake <= user.chips) &&
      !table.players.some(({ id }) => id === user.id),
  );
  return joinable.sort((a, b) => b.players.length - a.players.length || a.stake - b.stake)[0];
}

interface Preferences {
  stake?: number;
  options?: TableOptions;
}

/** Runs `joinOrCreateTable` for a game that the service always hosts. */
export const quickPlayGame = (game: GameKey, { stake, options }: Preferences = {}): Promise<void> =>
  joinOrCreateTable({
    game,
    tellPlaying: () => AppAlert.alert('Oyundasın', 'Önce oynadığın masayı bitir ya da masadan ayrıl.'),
    pick: (openTables, user) => pickTable(openTables ?? [], game, user),
    open({ chips }) {
      const { stakes, default: preferred } = getContent().stakes[game];
      return {
        stake: stake ?? defaultStake(game, chips, stakes, preferred || undefined),
        rounds: 1,
        mode: 'TEK',
        gameType: game,
        options: normalizeOptions(game, options),
      };
    },
  });
