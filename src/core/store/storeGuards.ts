import { NewestAnswer } from '../newestAnswer';
import type { Leave, PhoneMatch } from '../service/api';
import type { MatchAnswer } from './tables/matchResults';

/**
 * What the service has still to hear of a table: how a match has ended, or that its player has left. It stays on the phone
 * until the service has answered. A lost result would cost the pot, a lost leave keep its player from every other table.
 */
export interface Unheard {
  userId: string;
  tableId: string;
  /** Of a match that was played on this phone. Only a seated player is paid, so it goes out before the leave. */
  result?: PhoneMatch;
  /** How many matches the service had counted before it was told of that one. */
  gamesBefore?: number;
  /** Absent when the player stays for another match. */
  leave?: Leave;
  /** Of a player who has signed out by the time that the service hears of it. Never stored. */
  token?: string | null;
  /** The player still looks at the results, and may want a rematch. */
  atResults?: boolean;
  counted?: (answer: MatchAnswer) => void;
}

/**
 * What the store's actions share without showing it to anyone: guards that keep a late timer or answer from touching a
 * newer state. One record for the whole app, beside the store; an action that replaces a value writes it here.
 */
export const storeGuards = {
  /** The bot turn now scheduled: the turn it belongs to and the token of its chain of timers. */
  botChain: null as { key: string; token: number } | null,
  /** Source of the tokens above; grows with each scheduled bot turn. */
  botToken: 0,
  /** The turn at a tile table that was last looked at. It outlives the screen: leaving it for a moment wins no time. */
  turnBegun: null as { key: string; startedAt: number } | null,
  /** The pending save of the 101 game played on this phone. */
  autosave: null as ReturnType<typeof setTimeout> | null,
  /** Counts the balances that an older leave answer must not overwrite. */
  balance: 0,
  /** Counts how often somebody has signed in or out. */
  signIns: 0,
  /** What several places ask the service for, and the player changes meanwhile. */
  me: new NewestAnswer(),
  blocks: new NewestAnswer(),
  tables: new NewestAnswer(),
  threads: new NewestAnswer(),
  notices: new NewestAnswer(),
  daily: new NewestAnswer(),
  /** The sign-in in which a daily reward is being claimed right now. */
  claimingIn: null as number | null,
  unheard: [] as Unheard[],
  /** Brings in what the last run of the app has left unheard. */
  restored: null as Promise<void> | null,
  /** Tries again what the service has not heard. */
  retry: undefined as ReturnType<typeof setTimeout> | undefined,
};

/** Tells after a wait whether nobody has signed in or out since. */
export function sameSignIn(): () => boolean {
  const { signIns } = storeGuards;
  return () => storeGuards.signIns === signIns;
}
