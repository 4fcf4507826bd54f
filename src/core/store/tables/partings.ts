import { plainStore } from '../../../platform/plainStore';
import { isRecord } from '../../lookup';
import { api, type Leave, type PhoneMatch } from '../../service/api';
import { getAccessToken } from '../../service/http';
import { announceLeave } from '../../service/leaveNotice';
import { mayPassLater, refusalOf } from '../../service/refusal';
import { expectBalance, refreshOwnRecord } from '../lateAnswers';
import { mapUser } from '../records';
import { type Errand, type Parting, storeGuards } from '../storeGuards';
import type { Store } from '../storeTypes';
import { isServerTable, type TableGame } from '../tableGame';
import { bookResult, type MatchAnswer } from './matchResults';
import { isOpenElsewhere } from './openElsewhere';

const PARTINGS_KEY = '@pavra/partings_v1';
const FIRST_PAUSE_MS = 2000;
const LONGEST_PAUSE_MS = 30_000;
/** A dead line keeps nobody waiting for longer. */
const PATIENCE_MS = 4000;

let delivery: Promise<void> | null = null;
let pause = FIRST_PAUSE_MS;

function keep(): void {
  const partings = storeGuards.errands.map(
    ({ userId, tableId, result, gamesBefore, leave }): Parting => ({ userId, tableId, result, gamesBefore, leave }),
  );
  const written = partings.length
    ? plainStore.set(PARTINGS_KEY, JSON.stringify(partings))
    : plainStore.remove(PARTINGS_KEY);
  written.catch(() => undefined);
}

function drop(errand: Errand): void {
  storeGuards.errands = storeGuards.errands.filter((other) => other !== errand);
  keep();
}

/** More than one when several requests for the same seat got no answer. */
const errandsAt = ({ getState }: Store, tableId: string) =>
  storeGuards.errands.filter((errand) => errand.tableId === tableId && errand.userId === getState().user.id);

function addErrand(store: Store, tableId: string, news: Partial<Errand>): void {
  const [known] = errandsAt(store, tableId);
  if (known) Object.assign(known, news);
  else storeGuards.errands.push({ userId: store.getState().user.id, tableId, token: getAccessToken(), ...news });
  keep();
}

const leaveNow = (leave?: Partial<Leave>): Leave => ({ abandon: false, playId: 0, leftAt: Date.now(), ...leave });

/** The match at this table is over. Should the app end before its results are left, the next start gives the seat up. */
function noteResults(store: Store, { tableId, playId }: TableGame): void {
  if (!errandsAt(store, tableId).some(({ leave }) => leave))
    addErrand(store, tableId, { leave: leaveNow({ playId }), atResults: true });
}

/** Reports a match that was played on this phone. Resolves once the service has counted or refused it. */
export function reportMatch(store: Store, tableId: string, result: PhoneMatch): Promise<MatchAnswer> {
  return new Promise((counted) => {
    const { game } = store.getState();
    const playId = game?.tableId === tableId ? game.playId : undefined;
    addErrand(store, tableId, { result: { ...result, ...(playId && { playId }) }, gamesBefore: undefined, counted });
    void deliver(store);
  });
}

/** The service has still to hear how the last match at this table ended, so it takes it for one that runs. */
export const isReporting = (store: Store, tableId: string): boolean =>
  errandsAt(store, tableId).some(({ result }) => result !== undefined);

export const isLeaving = (store: Store, tableId: string): boolean => errandsAt(store, tableId).some(isDue);

export function giveUpSeat(store: Store, tableId: string, leave?: Partial<Leave>): void {
  addErrand(store, tableId, { leave: leaveNow(leave), atResults: false });
  void deliver(store);
}

/** Remembers who asks for a seat. Should they be gone when it is theirs, the answer gives it back in their name. */
export function seatTaker(store: Store): (tableId: string) => void {
  const taker = { userId: store.getState().user.id, token: getAccessToken() };
  return (tableId) => {
    storeGuards.errands.push({ ...taker, tableId, leave: leaveNow() });
    keep();
    void deliver(store);
  };
}

/** The player sits at this table again. A result that is still under way is for the match before. */
export function stayAt(store: Store, tableId: string): void {
  for (const errand of errandsAt(store, tableId)) {
    errand.leave = undefined;
    if (errand.result) keep();
    else drop(errand);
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
export function followPartings(store: Store): void {
  store.subscribe(({ isAuthenticated, user, game }, previous) => {
    if (game?.matchOver && !previous.game?.matchOver && isServerTable(game.tableId)) noteResults(store, game);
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
  const unheard = new Set<Errand>();
  for (;;) {
    const errand = storeGuards.errands.find((one) => isDue(one) && !unheard.has(one) && tokenFor(store, one) !== null);
    if (!errand) break;
    if (!(await tell(store, errand))) unheard.add(errand);
  }
  if (unheard.size === 0) {
    pause = FIRST_PAUSE_MS;
    return;
  }
  storeGuards.retry = setTimeout(() => void deliver(store), pause);
  pause = Math.min(LONGEST_PAUSE_MS, 2 * pause);
}

const isDue = ({ result, leave, atResults }: Errand) => Boolean(result || (leave && !atResults));

/** Whatever an earlier run of the app has left here, its player is no longer at that table, unless another window is. */
async function restore({ getState }: Store): Promise<void> {
  const stored = await Promise.all(
    parse(await plainStore.get(PARTINGS_KEY).catch(() => null)).map(async (parting) => ({
      ...parting,
      token: null,
      atResults: await isOpenElsewhere(parting.tableId),
    })),
  );
  const { lobbyTable, game } = getState();
  const here = [lobbyTable?.id, game?.tableId, ...storeGuards.errands.map(({ tableId }) => tableId)];
  storeGuards.errands.unshift(...stored.filter(({ tableId }) => !here.includes(tableId)));
}

function parse(text: string | null): Parting[] {
  try {
    const stored: unknown = JSON.parse(text ?? '[]');
    const isParting = (one: unknown) =>
      isRecord(one) && typeof one.userId === 'string' && typeof one.tableId === 'string';
    return Array.isArray(stored) ? stored.filter(isParting) : [];
  } catch {
    return [];
  }
}

const tokenFor = ({ getState }: Store, { userId, token }: Errand): string | null =>
  (getState().user.id === userId ? getAccessToken() : null) ?? token;

/**
 * Whether the service has counted the match of this errand. The answer to its result may have got lost, and whoever doesn't
 * know a match by its name would count it twice.
 */
async function isCounted(errand: Errand, token: string): Promise<boolean> {
  const { user } = await api.me(token);
  if (!isRecord(user)) throw new Error('no record in the answer');
  const { gamesPlayed = 0 } = mapUser(user);
  if (errand.gamesBefore === undefined) {
    errand.gamesBefore = gamesPlayed;
    keep();
  }
  return gamesPlayed > errand.gamesBefore;
}

/** False when no answer came, or one that doesn't come from the service. */
async function tell(store: Store, errand: Errand): Promise<boolean> {
  const token = tokenFor(store, errand)!;
  const isHere = () => store.getState().user.id === errand.userId;
  const { result, leave, tableId } = errand;
  const takeBalance = expectBalance(store);
  try {
    if (result) {
      const answer = (await isCounted(errand, token)) ? { ok: true } : await api.reportGame(result, token);
      // Anybody can give an empty answer: the next attempt sees whether the match counts.
      if (answer.ok === undefined && answer.chips === undefined) return false;
      if (isHere()) takeBalance(answer.chips);
      if (isHere()) bookResult(store, { ok: true, ...answer, chips: null }, result.result);
      errand.counted?.({ ok: true, ...answer });
    } else {
      const { chips } = await api.leaveTable(tableId, { ...leave, token });
      if (isHere()) takeBalance(chips);
    }
  } catch (error) {
    if (refusalOf(error)?.status === 401 && token !== getAccessToken()) {
      // Nobody renews the token of a player who has signed out. Their next sign-in brings another one.
      errand.token = null;
      return true;
    }
    if (mayPassLater(error)) return false;
    errand.counted?.({ ok: false, refused: true });
    // The seat may have been given up on another phone, which has cost chips.
    if (result && isHere()) void refreshOwnRecord(store);
  }
  errand.result = undefined;
  if (!result) announceLeave(token, tableId);
  // A match that is left counts as lost.
  if (!result && leave?.playId && isHere()) void refreshOwnRecord(store);
  if (!result || !errand.leave) drop(errand);
  else keep();
  return true;
}
