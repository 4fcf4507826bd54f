import { isOtherMatch } from '../../../core/store/currentGame';
import { plainStore } from '../../../platform/plainStore';
import type { SetupSeat } from '../../engine';
import { seededRng } from '../../random';
import { SEATS } from '../../tilekit/rules/deal';
import { checkOkeyState, newOkeyMatch, type OkeyMatch } from '../rules/match';

/** What is needed to resume a match hosted on this phone after the app has restarted. */
interface SavedMatch {
  match: OkeyMatch;
  startedAt: number;
  playId?: number;
}

/** Each player on this phone has their own saved match. */
const keyOf = (userId: string) => `okey_match_v1:${userId}`;

export function saveMatch(userId: string, kept: SavedMatch): void {
  void plainStore.set(keyOf(userId), JSON.stringify(kept));
}

export function deleteSavedMatch(userId: string): void {
  void plainStore.remove(keyOf(userId));
}

const ANYBODY: SetupSeat = { id: '', name: '', avatarUrl: null, isBot: false, level: 1, isVip: false };
const hasFieldsOf = (fresh: object, kept: object) => Object.keys(fresh).every((field) => field in kept);

/**
 * Whether a saved match can continue. An app update may have added fields to matches or seats, and without them nobody
 * could move.
 */
function isPlayable(match: OkeyMatch): boolean {
  const fresh = newOkeyMatch({ tableId: '', seats: Array(SEATS).fill(ANYBODY) }, seededRng(1));
  const isWhole = hasFieldsOf(fresh, match) && match.players.every((seat) => hasFieldsOf(fresh.players[0], seat));
  return isWhole && checkOkeyState(match).length === 0;
}

/** Loads the match that this player began at this table, unless the next one is running there by now. */
export async function loadSavedMatch(
  userId: string,
  at: { tableId: string; playId?: number },
): Promise<SavedMatch | null> {
  try {
    const kept: SavedMatch = JSON.parse((await plainStore.get(keyOf(userId))) ?? '');
    const isHere = kept.match.tableId === at.tableId && !isOtherMatch(kept, at);
    return isHere && isPlayable(kept.match) ? kept : null;
  } catch {
    // No match is saved, or it can't be read.
    return null;
  }
}
