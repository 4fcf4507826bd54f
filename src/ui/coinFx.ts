import { NavigationContext } from '@react-navigation/native';
import { type RefObject, useContext, useEffect, useRef } from 'react';
import { Dimensions, type View } from 'react-native';
import { create } from 'zustand';
import { useAppStore } from '../core/store';
import { measureMiddleOf, type WindowPoint } from './windowPoint';

/**
 * Milliseconds after which a hold ends automatically, unless `hold` is called again. Without this limit, an outdated
 * balance would stay on the screen if a caller didn't release it.
 */
const MAX_HOLD_MS = 15_000;
/**
 * Milliseconds after which a flight ends, even if the component that draws it doesn't report that. That component may
 * be unmounted, or paused in a hidden window.
 */
const MAX_FLIGHT_MS = 3000;
/**
 * For this many milliseconds after the app starts and after a sign-in, coins don't fly just because the balance
 * increases. The app may still be loading the balance then, so an increase doesn't have to mean that the player has
 * won.
 */
const QUIET_MS = 6000;
/** Milliseconds after which a starting point set by `prime` expires. */
const PRIMED_MS = 5000;
/** Milliseconds to look for a balance to fly to. There may be none until the current screen has closed. */
const SEARCH_MS = 1400;
const RETRY_MS = 110;
/** Any larger increase can't be winnings. */
const MAX_RISE = 100_000_000_000;

/** A group of coins that fly to the balance. */
export interface CoinFlightData {
  id: number;
  from: WindowPoint;
  /** The middle of the balance. Null if no balance was found on the screen. */
  to: WindowPoint | null;
  amount: number;
  coins: number;
  targetId: number | null;
}

export interface CoinAmountLabelData {
  id: number;
  at: WindowPoint;
  amount: number;
}

interface CoinFx {
  /** The old balance, which headers show during a hold, and after a win until its coins land. Null otherwise. */
  frozen: number | null;
  /**
   * The balance from before the player won at a table. Set while the coins wait for the player to come back from the
   * table, and null otherwise.
   */
  beforeWin: number | null;
  flights: readonly CoinFlightData[];
  labels: readonly CoinAmountLabelData[];
}

const AT_REST: CoinFx = { frozen: null, beforeWin: null, flights: [], labels: [] };
export const useCoinFx = create<CoinFx>()(() => AT_REST);

interface CoinTarget {
  ref: RefObject<View | null>;
  /** Whether its screen is focused. */
  focused: boolean;
  /** Called when a coin lands on it. */
  bump: () => void;
}

const targets = new Map<number, CoinTarget & { order: number }>();
let lastId = 0;
let lastOrder = 0;

const now = () => performance.now();
let quietUntil = now() + QUIET_MS;
let suppressUntil = 0;
let primed: { from: WindowPoint; until: number } | null = null;
let holdTimer: ReturnType<typeof setTimeout> | undefined;
/** An object that is replaced when the player changes, so that coins of one player don't fly for the next. */
let session = {};

export const coinCount = (amount: number): number =>
  Math.min(16, Math.max(6, Math.round(5 + 1.6 * Math.log10(Math.max(10, amount)))));

/** Controls how the shown balance follows what the player wins. */
export const coinFx = {
  /**
   * Holds the shown balance while the app presents what the player has won. The hold ends automatically 15 seconds
   * after the last call.
   */
  hold(): void {
    if (useCoinFx.getState().frozen === null) useCoinFx.setState({ frozen: useAppStore.getState().user.chips });
    clearTimeout(holdTimer);
    holdTimer = setTimeout(() => coinFx.release(), MAX_HOLD_MS);
  },

  /** Ends the hold. If the player now has more chips than the balance shows, coins fly to it. */
  release(from?: WindowPoint): void {
    endHold();
    const { frozen } = useCoinFx.getState();
    if (frozen === null) return;
    const gain = useAppStore.getState().user.chips - frozen;
    if (gain > 0) void launch(gain, from);
    else useCoinFx.setState({ frozen: null });
  },

  /** Sets where the next coins start, if they are sent within `PRIMED_MS` and have no starting point of their own. */
  prime(from: WindowPoint): void {
    primed = { from, until: now() + PRIMED_MS };
  },

  /**
   * For `ms` milliseconds, coins don't fly just because the balance increases. `release` and `fly` still send them.
   * Another call sets a new end, even if that is sooner.
   */
  suppress(ms = 3000): void {
    suppressUntil = now() + ms;
  },

  /** Sends coins that are only decoration, without holding the shown balance. */
  fly(amount: number, from?: WindowPoint): void {
    void launch(amount, from);
  },
};

/** Returns the balance to show in a header. If coins fly for a win, that is the old balance until they land. */
export const useDisplayChips = (balance: number): number =>
  useCoinFx(({ frozen, beforeWin }) => frozen ?? beforeWin ?? balance);

async function launch(amount: number, from?: WindowPoint): Promise<void> {
  if (!(amount > 0)) return;
  const source = from ?? (primed && primed.until > now() ? primed.from : screenCenter());
  primed = null;
  const launchSession = session;
  const landing = await findLanding();
  if (launchSession !== session) return;
  lastId += 1;
  const id = lastId;
  const flight = { id, from: source, amount, coins: coinCount(amount), ...landing };
  useCoinFx.setState(({ flights, labels }) => ({
    flights: [...flights, flight],
    labels: [...labels, { id, at: source, amount }],
  }));
  setTimeout(() => {
    flightDone(id);
    labelDone(id);
  }, MAX_FLIGHT_MS);
}

function screenCenter(): WindowPoint {
  const { width, height } = Dimensions.get('window');
  return { x: width / 2, y: 0.46 * height };
}

async function findLanding(): Promise<Pick<CoinFlightData, 'to' | 'targetId'>> {
  const giveUpAt = now() + SEARCH_MS;
  while (true) {
    const [targetId, target] = activeTarget() ?? [null, null];
    const to = await measureMiddleOf(target?.ref.current, giveUpAt - now());
    if (to) return { to, targetId };
    if (now() >= giveUpAt) return { to: null, targetId: null };
    await new Promise((resolve) => setTimeout(resolve, RETRY_MS));
  }
}

/** Returns where coins land now: the balance on the focused screen, or the latest one if there are several. */
function activeTarget() {
  const inFront = [...targets].filter(([, { focused }]) => focused);
  return inFront.sort(([, a], [, b]) => b.order - a.order).at(0);
}

const endHold = () => {
  clearTimeout(holdTimer);
  holdTimer = undefined;
};

/** Shows the real balance again, unless the shown one is on hold. */
function thaw() {
  if (holdTimer === undefined) useCoinFx.setState({ frozen: null });
}

/** Called when a coin of the flight lands. `first` is true for the first one. */
export function flightArrived({ id, targetId }: CoinFlightData, first: boolean): void {
  if (targetId !== null) targets.get(targetId)?.bump();
  if (first && useCoinFx.getState().flights.every((other) => other.id === id)) thaw();
}

export function flightDone(id: number): void {
  const { flights } = useCoinFx.getState();
  const rest = flights.filter((flight) => flight.id !== id);
  if (rest.length === flights.length) return;
  useCoinFx.setState({ flights: rest });
  if (rest.length === 0) thaw();
}

export function labelDone(id: number): void {
  const { labels } = useCoinFx.getState();
  if (labels.some((label) => label.id === id)) {
    useCoinFx.setState({ labels: labels.filter((label) => label.id !== id) });
  }
}

/**
 * Watches the balance. When it increases, coins usually fly to it. While `isBlocked` returns true, they wait until
 * `animateWinnings` is called. Returns a function that stops watching.
 */
export function watchChipChanges(isBlocked: () => boolean): () => void {
  return useAppStore.subscribe(({ isAuthenticated, user }, previous) => {
    if (isAuthenticated !== previous.isAuthenticated || user.id !== previous.user.id) {
      quietUntil = now() + QUIET_MS;
      session = {};
      endHold();
      useCoinFx.setState(AT_REST);
      return;
    }
    const rise = user.chips - previous.user.chips;
    // The player has spent chips, for example on the next stake. So the coins that have been waiting since a win at a
    // table no longer fly.
    if (rise < 0) useCoinFx.setState({ beforeWin: null });
    if (!isAuthenticated || !(rise > 0) || rise > MAX_RISE) return;
    const { frozen, beforeWin } = useCoinFx.getState();
    if (frozen !== null || now() < Math.max(quietUntil, suppressUntil)) return;
    if (isBlocked()) useCoinFx.setState({ beforeWin: beforeWin ?? previous.user.chips });
    else flyFrom(previous.user.chips);
  });
}

/**
 * Sends the coins that have been waiting since the player won at a table, if there are any. Call this when the player
 * comes back from the table.
 */
export function animateWinnings(): void {
  const { frozen, beforeWin } = useCoinFx.getState();
  if (frozen === null && beforeWin !== null) flyFrom(beforeWin);
  useCoinFx.setState({ beforeWin: null });
}

function flyFrom(balance: number) {
  useCoinFx.setState({ frozen: balance });
  void launch(useAppStore.getState().user.chips - balance);
}

export function registerTarget(target: CoinTarget): number {
  lastId += 1;
  targets.set(lastId, { ...target, order: target.focused ? nextOrder() : 0 });
  return lastId;
}

export function setTargetFocused(id: number, focused: boolean): void {
  const target = targets.get(id);
  if (!target) return;
  target.focused = focused;
  if (focused) target.order = nextOrder();
}

export const unregisterTarget = (id: number): boolean => targets.delete(id);

function nextOrder(): number {
  lastOrder += 1;
  return lastOrder;
}

const ignore = () => {};

/** Marks a view as a place where coins land. */
export function useCoinTargetRef(bump: () => void = ignore): RefObject<View | null> {
  const ref = useRef<View>(null);
  const navigation = useContext(NavigationContext);
  useEffect(() => {
    const id = registerTarget({ ref, focused: navigation?.isFocused() ?? true, bump });
    const stops = [
      navigation?.addListener('focus', () => setTargetFocused(id, true)),
      navigation?.addListener('blur', () => setTargetFocused(id, false)),
    ];
    return () => {
      for (const stop of stops) stop?.();
      unregisterTarget(id);
    };
  }, [navigation, bump]);
  return ref;
}
