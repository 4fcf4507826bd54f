import { resolveAvatarUrl } from '../../core/avatarAddress';
import {
  GAMES,
  type GameKey,
  isNewGame,
  normalizeGameKey,
  type OptionChoice,
  type TableOptions,
} from '../../core/catalog';
import { api, type TableSettings } from '../../core/service/api';
import { refusalOf } from '../../core/service/refusal';
import { useAppStore } from '../../core/store';
import { mapTable, type Table } from '../../core/store/records';
import { explainTooFewChips } from '../../core/store/tables/tooFewChips';
import { formatChips } from '../../ui/format';
import { newGameLine } from '../gameLooks';
import {
  alertInLobby,
  appendFeed,
  feedId,
  lobbyLive,
  refetchTableAfterFailure,
  useLobbySession,
} from '../lobbySession';
import { okeyFormatLabel } from './okeyModes';

export type TableSettingsRequest = TableSettings & { gameType: GameKey };

export type TableSettingsFailure =
  'not_host' | 'locked' | 'game_type_locked' | 'players_chips' | 'chips' | 'password' | 'error';

export type SaveTableSettingsResult = { ok: true } | { ok: false; reason: TableSettingsFailure; message: string };

const refuse = (reason: TableSettingsFailure, message: string): SaveTableSettingsResult => ({
  ok: false,
  reason,
  message,
});

/** Tells the player why the settings weren't saved. The dialog closes when the lobby ends. */
export async function showTableSettingsError(
  { reason, message }: Extract<SaveTableSettingsResult, { ok: false }>,
  stake: number,
  lowest: number,
): Promise<void> {
  if (reason === 'chips') await explainTooFewChips(useAppStore, stake, { lowest, signal: lobbyLive.end.signal });
  else alertInLobby('Masa düzenlenemedi', message);
}

/** Saves the owner's changes to the table where they are waiting. */
export async function saveTableSettings(request: TableSettingsRequest): Promise<SaveTableSettingsResult> {
  const { lobbyTable: tableBefore } = useAppStore.getState();
  if (!tableBefore) return refuse('error', 'Masa bulunamadı.');
  const tableId = tableBefore.id;
  const { gameType, options, stake, rounds, mode, name, isPrivate, password } = request;
  let table: Table;
  try {
    const answer = await api.updateTable(tableId, {
      gameType,
      ...(isNewGame(gameType) && { options: options ?? {} }),
      stake,
      rounds,
      mode: gameType === 'okey' ? 'TEK' : mode,
      name,
      isPrivate,
      ...(isPrivate && password && { password }),
    });
    table = mapTable(answer.table);
  } catch (error) {
    table = mapTable(await refetchTableAfterFailure(error, tableId));
    // Only the owner can change these settings. If they differ now, the request has probably worked, and only its
    // response was lost.
    if (!table.id || settingsSig(table) === settingsSig(tableBefore)) return refusedBy(error);
  }
  applyTableSettings(table);
  if (isPrivate && password) {
    useAppStore.setState(({ lobbyTable }) => ({
      lobbyTable: lobbyTable?.id === tableId ? { ...lobbyTable, password } : lobbyTable,
    }));
  }
  // Add the change to the feed on the owner's phone, unless they have left the lobby by now.
  if (useLobbySession.getState().tableId === tableId) {
    lobbyLive.settingsSig = settingsSig(table);
    const text = `Masa ayarlarını değiştirdin: ${settingsLine(table)}`;
    const entry = { id: feedId('settings'), avatarUrl: resolveAvatarUrl(useAppStore.getState().user), text };
    useLobbySession.setState(({ feed }) => ({ feed: appendFeed(feed, [entry]) }));
  }
  return { ok: true };
}

function refusedBy(error: unknown): SaveTableSettingsResult {
  const { text: message = '', code } = refusalOf(error) ?? {};
  if (code === 'forbidden' || message === 'not_host') {
    return refuse('not_host', 'Masayı yalnız masayı açan düzenleyebilir.');
  }
  if (message === 'table_locked') {
    return refuse('locked', 'Geri sayım başladı ya da oyun açıldı; masa artık düzenlenemez.');
  }
  // These codes come with a sentence for the player.
  if (code === 'game_type_locked' || code === 'players_chips') return refuse(code, message);
  if (code === 'seats_locked' || code === 'game_closed') return refuse('error', message);
  if (code === 'chips' || message === 'insufficient_chips') {
    return refuse('chips', 'Bu masa ücreti için çipin yetmiyor.');
  }
  if (message === 'password_min_4') return refuse('password', 'Özel oda için en az 4 karakter şifre gir.');
  return refuse('error', 'Masa ayarları kaydedilemedi. Bağlantını kontrol edip tekrar dene.');
}

/**
 * Applies changed settings of the current lobby's table to the store. A match in play keeps those that it began with.
 */
export function applyTableSettings(table: Table): void {
  const { lobbyTable, tables, game } = useAppStore.getState();
  if (lobbyTable?.id !== table.id || settingsSig(lobbyTable) === settingsSig(table)) return;
  const { name, stake, mode, rounds, gameType, options, maxPlayers, isPrivate, hasPassword } = table;
  const settings = { name, stake, mode, rounds, gameType, options, maxPlayers, isPrivate, hasPassword };
  const isWaiting = game?.tableId === table.id && game.phase === 'lobby';
  useAppStore.setState({
    lobbyTable: { ...lobbyTable, ...settings },
    tables: tables.map((listed) => (listed.id === table.id ? { ...listed, ...settings } : listed)),
    ...(isWaiting && {
      game: {
        ...game,
        gameType,
        stake,
        mode,
        tableName: name,
        pot: stake * Math.max(1, maxPlayers || 4),
        maxRounds: Math.max(1, Number(rounds) || 1),
      },
    }),
  });
}

/**
 * Returns a text that identifies a table's settings. Two states of a table have the same text only if their settings
 * are the same, apart from the password.
 */
export const settingsSig = (table: Table): string =>
  [
    table.gameType || 'okey101',
    table.stake,
    table.mode,
    table.rounds,
    table.name,
    table.isPrivate ? '1' : '0',
    table.hasPassword ? '1' : '0',
    table.options && JSON.stringify(table.options),
    table.maxPlayers,
  ]
    .map((value) => value ?? '')
    .join('|');

/** Describes a table's settings in one line: "101 Okey · 5K · 3 el · Eşli". */
export function settingsLine({ gameType, options, stake, rounds, mode }: Table): string {
  if (isNewGame(gameType)) return `${newGameLine(normalizeGameKey(gameType), options)} · ${formatChips(stake)}`;
  if (gameType === 'okey') return `Okey · ${formatChips(stake)} · ${okeyFormatLabel(rounds ?? 20)}`;
  return `101 Okey · ${formatChips(stake)} · ${rounds ?? 1} el · ${mode === 'ESLI' ? 'Eşli' : 'Tekli'}`;
}

/** Returns a note on a choice that needs a larger table, e.g. "7+ kişide". Undefined if the table is large enough. */
export const choiceMinPlayersText = (
  { minPlayers = 0 }: OptionChoice,
  { players }: TableOptions,
): string | undefined => (players < minPlayers ? `${minPlayers}+ kişide` : undefined);

/**
 * Returns the options after the player has changed one of them. Resets choices that the table has become too small for.
 */
export function withTableOption(game: GameKey, options: TableOptions, key: string, value: number): TableOptions {
  const next = { ...options, [key]: value };
  for (const option of GAMES[game].options) {
    const chosen = option.choices.find((choice) => choice.value === next[option.key]);
    if (chosen && choiceMinPlayersText(chosen, next)) next[option.key] = option.default;
  }
  return next;
}
