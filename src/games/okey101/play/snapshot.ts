import { isRecord } from '../../../core/lookup';
import type { SavedGameInfo } from '../../../core/store/currentGame';
import { isServerTable } from '../../../core/store/currentGame';
import { readPlayerStorage } from '../../../core/store/playerStorage';
import { unencryptedStore } from '../../../platform/unencryptedStore';
import { DECK_SIZE, TILE_DECK_COLOR_ORDER } from '../../tilekit/rules/tiles';
import { isMatchOver } from '../rules/results';
import type { GameRecord } from './record';

const SAVED_GAME = 'okey_saved_game_v1';
/**
 * Returns the storage key of a player's saved game. Each player has their own key, so the next player on this phone
 * can't delete a match that somebody else has paid for.
 */
export const savedGameKey = (userId: string) => `${SAVED_GAME}:${userId}`;

const VERSION = 1;
const DAY_MS = 86_400_000;

export interface SavedGame {
  version: number;
  savedAt: number;
  userId: string;
  game: GameRecord;
}

/**
 * Saves the game, so that the player can resume it later. Ignores an invalid game, which would replace a valid save.
 */
export async function writeGameSnapshot(userId: string, game: GameRecord): Promise<void> {
  if (!isValidGame(game)) return;
  const saved: SavedGame = { version: VERSION, savedAt: Date.now(), userId, game };
  await unencryptedStore.set(savedGameKey(userId), JSON.stringify(saved));
}

/** Returns this user's saved match, or null. Deletes a save that is invalid or too old, or whose match is over. */
export async function readGameSnapshot(userId: string): Promise<SavedGame | null> {
  const text = await readPlayerStorage(SAVED_GAME, userId).catch(() => null);
  if (text === null) return null;
  const saved = parse(text);
  if (isPlayable(saved)) return saved.userId === userId ? saved : null;
  await clearGameSnapshot(userId);
  return null;
}

export async function clearGameSnapshot(userId: string): Promise<void> {
  await unencryptedStore.remove(savedGameKey(userId));
}

export const snapshotMeta = ({ game, savedAt }: SavedGame): SavedGameInfo => ({
  tableId: game.tableId,
  tableName: game.tableName || '101 Okey',
  round: game.round,
  maxRounds: game.maxRounds,
  savedAt,
  stake: game.stake || 0,
  mode: game.mode,
});

function parse(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return null;
  }
}

/**
 * Whether the save is at least a day old. A save with a date in the future counts as new, because the phone's clock may
 * be years behind. That can happen if the battery ran out and the phone has no network yet.
 */
export const isSavedGameOld = ({ savedAt }: Pick<SavedGame, 'savedAt'>): boolean => Date.now() - savedAt >= DAY_MS;

function isPlayable(saved: unknown): saved is SavedGame {
  if (!isRecord(saved) || saved.version !== VERSION || typeof saved.savedAt !== 'number') return false;
  if (!isValidGame(saved.game) || isMatchOver(saved.game)) return false;
  // The service says whether a match at one of its tables can still be resumed, so the save's date doesn't matter here.
  return isServerTable(saved.game.tableId) || !isSavedGameOld({ savedAt: saved.savedAt });
}

function isValidGame(game: unknown): game is GameRecord {
  return (
    isRecord(game) &&
    typeof game.tableId === 'string' &&
    game.tableId !== '' &&
    (game.phase === 'playing' || game.phase === 'finished') &&
    Array.isArray(game.players) &&
    game.players.length === 4 &&
    game.players.every(
      (player) => isRecord(player?.user) && typeof player.user.id === 'string' && typeof player.score === 'number',
    ) &&
    [0, 1, 2, 3].includes(game.turnIndex as number) &&
    Array.isArray(game.tableMelds) &&
    Array.isArray(game.pendingMelds) &&
    isRecord(game.okeyTile) &&
    isValidTile({ ...game.okeyTile, isFalseOkey: false }) &&
    Number(game.round) >= 1 &&
    Number(game.maxRounds) >= 1 &&
    typeof (game.discardDrawTileId ?? '') === 'string' &&
    tilesConserved(game as unknown as GameRecord)
  );
}

interface StoredTile {
  id: string;
  color: string;
  value: number;
  isFalseOkey?: boolean;
}

function isValidTile(tile: unknown): tile is StoredTile {
  if (!isRecord(tile) || typeof tile.id !== 'string') return false;
  const value = tile.value as number;
  return (
    (TILE_DECK_COLOR_ORDER as readonly unknown[]).includes(tile.color) &&
    Number.isInteger(value) &&
    value >= 0 &&
    value <= 13 &&
    (value === 0) === Boolean(tile.isFalseOkey)
  );
}

/** Whether the game contains each of the 106 tiles exactly once. */
export function tilesConserved(game: GameRecord): boolean {
  const places: unknown[] = [
    [game.indicator],
    game.stock,
    game.discard,
    ...game.players.map((player) => (Array.isArray(player.rack) ? player.rack.filter(Boolean) : null)),
    ...[...game.tableMelds, ...game.pendingMelds].map((meld) => meld?.tiles),
  ];
  if (!places.every(Array.isArray)) return false;
  const tiles: unknown[] = places.flat();
  if (tiles.length !== DECK_SIZE || !tiles.every(isValidTile)) return false;

  const faces = new Map<string, number>();
  for (const tile of tiles) {
    const face = tile.isFalseOkey ? 'false okey' : `${tile.color} ${tile.value}`;
    faces.set(face, (faces.get(face) ?? 0) + 1);
  }
  return (
    new Set(tiles.map((tile) => tile.id)).size === DECK_SIZE && [...faces.values()].every((copies) => copies === 2)
  );
}
