import { isOtherMatch } from '../../../core/store/currentGame';
import { unencryptedStore } from '../../../platform/unencryptedStore';
import type { SetupSeat } from '../../engine';
import { seededRng } from '../../random';
import { SEATS } from '../../tilekit/rules/deal';
import { checkOkeyState, newOkeyMatch, type OkeyMatch } from '../rules/match';

/** What is needed to resume a match hosted on this phone. */
interface SavedMatch {
  match: OkeyMatch;
  startedAt: number;
  playId?: number;
}

/** Each player on this phone has their own saved match. */
const keyOf = (userId: string) => `okey_match_v1:${userId}`;

export function saveMatch(userId: string, savedMatch: SavedMatch): void {
  void unencryptedStore.set(keyOf(userId), JSON.stringify(savedMatch));
}

export function deleteSavedMatch(userId: string): void {
  void unencryptedStore.remove(keyOf(userId));
}

const ANYBODY: SetupSeat = { id: '', name: '', avatarUrl: null, isBot: false, level: 1, isVip: false };
const hasFieldsOf = (model: object, stored: object) => Object.keys(model).every((field) => field in stored);

/**
 * Whether a saved match can continue. An app update may have added fields to matches or seats. If the saved match
 * lacks them, the rules may fail.
 */
function isPlayable(match: OkeyMatch): boolean {
  const newMatch = newOkeyMatch({ tableId: '', seats: Array(SEATS).fill(ANYBODY) }, seededRng(1));
  const isComplete =
    hasFieldsOf(newMatch, match) && match.players.every((seat) => hasFieldsOf(newMatch.players[0], seat));
  return isComplete && checkOkeyState(match).length === 0;
}

/**
 * Loads the match that this player began at this table. Returns null if there is none that can continue, or if the
 * `playId` shows that the table has begun another match since then.
 */
export async function loadSavedMatch(
  userId: string,
  current: { tableId: string; playId?: number },
): Promise<SavedMatch | null> {
  try {
    const storedMatch: SavedMatch = JSON.parse((await unencryptedStore.get(keyOf(userId))) ?? '');
    const isSameMatch = storedMatch.match.tableId === current.tableId && !isOtherMatch(storedMatch, current);
    return isSameMatch && isPlayable(storedMatch.match) ? storedMatch : null;
  } catch {
    // No match is saved, or it can't be read.
    return null;
  }
}
