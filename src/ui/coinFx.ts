import { NavigationContext } from '@react-navigation/native';
import { type RefObject, useContext, useEffect, useRef } from 'react';
import { Dimensions, type View } from 'react-native';
import { create } from 'zustand';
import { useAppStore } from '../core/store';
import { middleOf, type WindowPoint } from './windowPoint';

/** Nothing that went wrong may keep an old balance on the screen for longer. */
const LONGEST_HOLD_MS = 15_000;
/** Whoever draws a flight may be gone, or stand still in a window that nobody looks at. */
const LONGEST_FLIGHT_MS = 3000;
/** After a start and a sign-in the balance only becomes known. */
const QUIET_MS = 6000;
const PRIMED_MS = 5000;
/** A screen that closes gives its place to one whose balance can be flown to. */
const SEARCH_MS = 1400;
const LOOK_AGAIN_MS = 110;
/** More than anybody can win. */
const LARGEST_RISE = 100_000_000_000;

/** Coins on their way from where they were won to the balance. */
export interface CoinFlight {
  id: number;
  from: WindowPoint;
  /** Nothing when no balance is on the screen. */
  to: WindowPoint | null;
  amount: number;
  coins: number;
  targetId: number | null;
}

export interface CoinLabel {
  id: number;
  at: WindowPoint;
  amount: number;
}

interface CoinFx {
  /** What the balances show until the coins have landed; nothing while they show what the player has. */
  frozen: number | null;
  /** The balance before what was won at a table: its coins fly once the player is back. */
  beforeWin: number | null;
  flights: readonly CoinFlight[];
  labels: readonly CoinLabel[];
}

const AT_REST: CoinFx = { frozen: null, beforeWin: null, flights: [], labels: [] };
export const useCoinFx = create<CoinFx>()(() => AT_REST);

interface CoinTarget {
  ref: RefObject<View | null>;
  /** Its screen is in front. */
  focused: boolean;
  /** A coin has landed on it. */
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
/** Changes with the player: what was on its way for one must not fly for the next. */
let season = {};

export const coinCount = (amount: number): number =>
  Math.min(16, Math.max(6, Math.round(5 + 1.6 * Math.log10(Math.max(10, amount)))));

/** How the balance on the screen follows what the player wins. */
export const coinFx = {
  /** Keeps the shown balance still while the player is shown what they have won. Ends by itself if nobody releases it. */
  hold(): void {
    if (useCoinFx.getState().frozen === null) useCoinFx.setState({ frozen: useAppStore.getState().user.chips });
    clearTimeout(holdTimer);
    holdTimer = setTimeout(() => coinFx.release(), LONGEST_HOLD_MS);
  },

  /** Flies what was won meanwhile to the balance. */
  release(from?: WindowPoint): void {
    endHold();
    const { frozen } = useCoinFx.getState();
    if (frozen === null) return;
    const gain = useAppStore.getState().user.chips - frozen;
    if (gain > 0) void launch(gain, from);
    else useCoinFx.setState({ frozen: null });
  },

  /** Says where the next coins come from that don't know it themselves. */
  prime(from: WindowPoint): void {
    primed = { from, until: now() + PRIMED_MS };
  },

  /** For a time the balance changes without coins. A later call counts, also when its time is shorter. */
  suppress(ms = 3000): void {
    suppressUntil = now() + ms;
  },

  /** Coins that only decorate: the balance doesn't wait for them. */
  fly(amount: number, from?: WindowPoint): void {
    void launch(amount, from);
  },
};

/** The balance to show in a header: the one from before, until the coins have landed. */
export const useDisplayChips = (balance: number): number =>
  useCoinFx(({ frozen, beforeWin }) => frozen ?? beforeWin ?? balance);

async function launch(amount: number, from?: WindowPoint): Promise<void> {
  if (!(amount > 0)) return;
  const source = from ?? (primed && primed.until > now() ? primed.from : screenCenter());
  primed = null;
  const begun = season;
  const landing = await findLanding();
  if (begun !== season) return;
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
  }, LONGEST_FLIGHT_MS);
}

function screenCenter(): WindowPoint {
  const { width, height } = Dimensions.get('window');
  return { x: width / 2, y: 0.46 * height };
}

async function findLanding(): Promise<Pick<CoinFlight, 'to' | 'targetId'>> {
  const giveUpAt = now() + SEARCH_MS;
  while (true) {
    const [targetId, target] = activeTarget() ?? [null, null];
    const to = await middleOf(target?.ref.current, giveUpAt - now());
    if (to) return { to, targetId };
    if (now() >= giveUpAt) return { to: null, targetId: null };
    await new Promise((resolve) => setTimeout(resolve, LOOK_AGAIN_MS));
  }
}

/** The balance of the screen that came to the front last. */
function activeTarget() {
  const inFront = [...targets].filter(([, { focused }]) => focused);
  return inFront.sort(([, a], [, b]) => b.order - a.order).at(0);
}

const endHold = () => {
  clearTimeout(holdTimer);
  holdTimer = undefined;
};

/** The first coin of the last flight has landed: the balance may count up. */
function thaw() {
  if (holdTimer === undefined) useCoinFx.setState({ frozen: null });
}

/** A coin of the flight has landed. */
export function flightArrived({ id, targetId }: CoinFlight, first: boolean): void {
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

/** Lets coins fly whenever the player has more chips than before. Gives what ends it. */
export function watchChipChanges(isBlocked: () => boolean): () => void {
  return useAppStore.subscribe(({ isAuthenticated, user }, former) => {
    if (isAuthenticated !== former.isAuthenticated || user.id !== former.user.id) {
      quietUntil = now() + QUIET_MS;
      season = {};
      endHold();
      useCoinFx.setState(AT_REST);
      return;
    }
    const rise = user.chips - former.user.chips;
    // The stake of the next match.
    if (rise < 0) useCoinFx.setState({ beforeWin: null });
    if (!isAuthenticated || !(rise > 0) || rise > LARGEST_RISE) return;
    const { frozen, beforeWin } = useCoinFx.getState();
    if (frozen !== null || now() < Math.max(quietUntil, suppressUntil)) return;
    if (isBlocked()) useCoinFx.setState({ beforeWin: beforeWin ?? former.user.chips });
    else flyFrom(former.user.chips);
  });
}

/** Call it when the player comes back from a table: what was won there flies to the balance now. */
export function bringWinnings(): void {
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

/** Marks a view as a place where coins land. It has to be a real one: `collapsable={false}`. */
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
