import { plainStore } from '../../../platform/plainStore';
import { isRecord } from '../../lookup';
import { api, type Leave, LOBBY, type PhoneMatch } from '../../service/api';
import { getAccessToken } from '../../service/http';
import { announceLeave } from '../../service/leaveNotice';
import { mayPassLater, refusalOf } from '../../service/refusal';
import { expectBalance, refreshOwnRecord } from '../lateAnswers';
import { mapUser } from '../records';
import { storeGuards, type Unheard } from '../storeGuards';
import type { Store } from '../storeTypes';
import { isMatchRunning, isServerTable, type TableGame } from '../tableGame';
import { bookResult, type MatchAnswer } from './matchResults';
import { isOpenElsewhere } from './openElsewhere';

const UNHEARD_KEY = '@pavra/partings_v1';
const FIRST_PAUSE_MS = 2000;
const LONGEST_PAUSE_MS = 30_000;
/** A dead line keeps nobody waiting for longer. */
const PATIENCE_MS = 4000;

let delivery: Promise<void> | null = null;
let pause = FIRST_PAUSE_MS;

function keep(): void {
  const kept = storeGuards.unheard.map(({ token, atResults, counted, ...one }) => one);
  void (kept.length ? plainStore.set(UNHEARD_KEY, JSON.stringify(kept)) : plainStore.remove(UNHEARD_KEY));
}

function drop(heard: Unheard): void {
  storeGuards.unheard = storeGuards.unheard.filter((one) => one !== heard);
  keep();
}

/** More than one when several requests for the same seat got no answer. */
const unheardAt = ({ getState }: Store, tableId: string) =>
  storeGuards.unheard.filter((one) => one.tableId === tableId && one.userId === getState().user.id);

function note(store: Store, tableId: string, news: Partial<Unheard>): void {
  const [known] = unheardAt(store, tableId);
  if (known) Object.assign(known, news);
  else storeGuards.unheard.push({ userId: store.getState().user.id, tableId, token: getAccessToken(), ...news });
  keep();
}

const leaveNow = (leave: Leave): Leave => ({ ...leave, leftAt: Date.now() });

/** The match at this table is over. Should the app end before its player leaves the results, its next start does. */
function noteResults(store: Store, { tableId, playId }: TableGame): void {
  if (!unheardAt(store, tableId).some(({ leave }) => leave))
    note(store, tableId, { leave: leaveNow({ playId }), atResults: true });
}

/** Reports a match that was played on this phone. Resolves once the service has counted or refused it. */
export function reportMatch(store: Store, tableId: string, result: PhoneMatch): Promise<MatchAnswer> {
  return new Promise((counted) => {
    const { game } = store.getState();
    const playId = game?.tableId === tableId ? game.playId : undefined;
    note(store, tableId, { result: { ...result, ...(playId && { playId }) }, gamesBefore: undefined, counted });
    void deliver(store);
  });
}

/** The service has still to hear how the last match at this table ended, so it takes it for one that runs. */
export const isReporting = (store: Store, tableId: string): boolean =>
  unheardAt(store, tableId).some(({ result }) => result !== undefined);

export const isLeaving = (store: Store, tableId: string): boolean => unheardAt(store, tableId).some(isDue);

/**
 * The player is free at once. On a dead line the service hears of it later; it changes nothing there if they have gone on at
 * the table with another phone since.
 */
export function leaveSeat(store: Store, tableId: string, leave: Leave): void {
  note(store, tableId, { leave: leaveNow(leave), atResults: false });
  void deliver(store);
}

/** Gives back, in the name of who has asked for it, a seat that they can't use any more when it is theirs. */
export function seatTaker(store: Store): (tableId: string) => void {
  const taker = { userId: store.getState().user.id, token: getAccessToken() };
  return (tableId) => {
    storeGuards.unheard.push({ ...taker, tableId, leave: leaveNow({ playId: LOBBY }) });
    keep();
    void deliver(store);
  };
}

/** The player sits at this table again, or their match goes on. A result that is still under way is for the match before. */
export function stayAt(store: Store, tableId: string): void {
  for (const one of unheardAt(store, tableId)) {
    one.leave = undefined;
    if (one.result) keep();
    else drop(one);
  }
}

/** Lets the last leave reach the service before the next table is asked for, but never holds the player up for long. */
export function settleLeave(store: Store): Promise<void> {
  return new Promise((resolve) => {
    const timer = setTimeout(resolve, PATIENCE_MS);
    void deliver(store).then(() => {
      clearTimeout(timer);
      resolve();
    });
  });
}

/** Takes up what an earlier run of the app could not say, as soon as its player is signed in. Set up once, with the store. */
export function tellUnheard(store: Store): void {
  store.subscribe(({ isAuthenticated, user, game }, previous) => {
    if (game?.matchOver && !previous.game?.matchOver && isServerTable(game.tableId)) noteResults(store, game);
    // An error had closed it.
    if (previous.game?.matchOver && previous.game.tableId === game?.tableId && isMatchRunning(game))
      stayAt(store, game.tableId);
    if (isAuthenticated && !(previous.isAuthenticated && previous.user.id === user.id)) void deliver(store);
  });
}

/** Tells the service now, and again and again until it has answered. */
function deliver(store: Store): Promise<void> {
  clearTimeout(storeGuards.retry);
  delivery ??= deliverAll(store).finally(() => {
    delivery = null;
  });
  return delivery;
}

async function deliverAll(store: Store): Promise<void> {
  storeGuards.restored ??= restore(store);
  await storeGuards.restored;
  const tried = new Set<Unheard>();
  for (;;) {
    const next = storeGuards.unheard.find((one) => isDue(one) && !tried.has(one) && tokenFor(store, one));
    if (!next) break;
    if (!(await tell(store, next))) tried.add(next);
  }
  if (tried.size === 0) {
    pause = FIRST_PAUSE_MS;
    return;
  }
  storeGuards.retry = setTimeout(() => void deliver(store), pause);
  pause = Math.min(LONGEST_PAUSE_MS, 2 * pause);
}

const isDue = ({ result, leave, atResults }: Unheard) => Boolean(result || (leave && !atResults));

/** Whatever an earlier run of the app has left here, its player is no longer at that table, unless another window is. */
async function restore({ getState }: Store): Promise<void> {
  const stored = await Promise.all(
    parse(await plainStore.get(UNHEARD_KEY).catch(() => null)).map(async (one) => ({
      ...one,
      atResults: await isOpenElsewhere(one.tableId),
    })),
  );
  const { lobbyTable, game } = getState();
  const here = [lobbyTable?.id, game?.tableId, ...storeGuards.unheard.map(({ tableId }) => tableId)];
  storeGuards.unheard.unshift(...stored.filter(({ tableId }) => !here.includes(tableId)));
}

function parse(text: string | null): Unheard[] {
  try {
    const stored: unknown = JSON.parse(text ?? '[]');
    const isUnheard = (one: unknown) =>
      isRecord(one) && typeof one.userId === 'string' && typeof one.tableId === 'string';
    return Array.isArray(stored) ? stored.filter(isUnheard) : [];
  } catch {
    return [];
  }
}

const tokenFor = ({ getState }: Store, { userId, token }: Unheard) =>
  (getState().user.id === userId && getAccessToken()) || token;

/**
 * Whether the service is known to have counted the match of this result. The answer may have got lost, and a service that
 * knows no match by its name would count it twice; one that does answers whole again.
 */
async function isCounted(unheard: Unheard, token: string): Promise<boolean> {
  if (unheard.result?.playId) return false;
  const { user } = await api.me(token);
  if (!isRecord(user)) throw new Error('no record in the answer');
  const { gamesPlayed = 0 } = mapUser(user);
  if (unheard.gamesBefore === undefined) {
    unheard.gamesBefore = gamesPlayed;
    keep();
  }
  return gamesPlayed > unheard.gamesBefore;
}

/** False when no answer came, or one that doesn't come from the service. */
async function tell(store: Store, unheard: Unheard): Promise<boolean> {
  const token = tokenFor(store, unheard)!;
  const isHere = () => store.getState().user.id === unheard.userId;
  const { result, leave, tableId } = unheard;
  const takeBalance = expectBalance(store);
  try {
    if (result) {
      const answer = (await isCounted(unheard, token)) ? { ok: true } : await api.reportGame(result, token);
      if (isHere()) takeBalance(answer.chips);
      if (isHere()) bookResult(store, { ok: true, ...answer, chips: null }, result.result);
      unheard.counted?.({ ok: true, ...answer });
    } else {
      const { chips } = await api.leaveTable(tableId, { ...leave, token });
      if (isHere()) takeBalance(chips);
    }
  } catch (error) {
    if (refusalOf(error)?.status === 401 && token !== getAccessToken()) {
      // Nobody renews the token of a player who has signed out. Their next sign-in brings another one.
      unheard.token = undefined;
      return true;
    }
    if (mayPassLater(error)) return false;
    unheard.counted?.({ ok: false, refused: true });
    // The seat may have been given up on another phone, which has cost chips.
    if (result && isHere()) void refreshOwnRecord(store);
  }
  unheard.result = undefined;
  if (!result) announceLeave(token, tableId);
  // A match that is left counts as lost.
  if (!result && leave?.playId && isHere()) void refreshOwnRecord(store);
  if (!result || !unheard.leave) drop(unheard);
  else keep();
  return true;
}
