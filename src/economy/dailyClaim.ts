import { useCallback, useEffect, useRef, useState } from 'react';
import type { View } from 'react-native';
import { dailyRewards, resolveDailyStatus } from '../core/dailyStreak';
import { playUiSfx } from '../core/sounds';
import { useAppStore } from '../core/store';
import { serviceToday } from '../core/store/dailyStatus';
import { internalStoreState } from '../core/store/internalStoreState';
import { buzz } from '../core/store/prefs';
import type { StoreState } from '../core/store/storeTypes';
import { coinFx } from '../ui/coinFx';
import { useDecorReduced } from '../ui/reducedMotion';
import { useGoBackAfterExitAnimation } from '../ui/useGoBackAfterExitAnimation';
import { measureMiddleOf, type WindowPoint } from '../ui/windowPoint';

export interface DailyRewardNavigation {
  goBack(): void;
  replace(route: 'LoginSheet'): void;
}

interface WonDay {
  day: number;
  amount: number;
  /** `lastClaimDate` and `chips` have the values from before the claim. */
  lastClaimDate: string;
  chips: number;
}

/**
 * The phases of a claim: "idle" before it, "opening" while the chest shakes, "booking" until the service has booked the
 * prize, and "won" once the prize is shown.
 */
type ClaimPhase = 'idle' | 'opening' | 'booking' | 'won';

const SHAKE_MS = 600;
const LEAVE_MS = 190;
const HOLD_RENEWAL_MS = 10_000;
/** Maximum milliseconds to wait for the chest's position, which the phone may never report. */
const MEASURE_TIMEOUT_MS = 140;

/**
 * Returns why there is no prize to show, or null if there is one. "unbooked" means that the service hasn't confirmed
 * the claim. "taken" means that it has, but the balance hasn't changed. The player may have claimed the prize on
 * another phone before, or this phone's date may be ahead of the service's.
 */
function lossOf(won: WonDay, { lastClaimDate, user }: StoreState) {
  if (lastClaimDate === won.lastClaimDate) return 'unbooked';
  return user.chips === won.chips ? 'taken' : null;
}

/** Controls the claim of a daily prize, from the player's tap until the coins fly to the balance. */
export function useDailyClaim(navigation: DailyRewardNavigation) {
  const reduced = useDecorReduced();
  const chest = useRef<View>(null);
  const [phase, setPhase] = useState<ClaimPhase>('idle');
  const [won, setWon] = useState<WonDay | null>(null);
  /**
   * The balance before a claim that seemed to fail, otherwise null. If only the responses were lost, the service has
   * booked the prize, and the balance may rise before the player claims again. The next claim compares the balance with
   * this value, so it still counts the prize as won.
   */
  const [chipsBefore, setChipsBefore] = useState<number | null>(null);
  const { hold, release } = useHeldBalance(phase !== 'idle');
  const { leaving, leave } = useGoBackAfterExitAnimation(navigation, reduced ? 0 : LEAVE_MS);
  const isCollected = useRef(false);

  const claim = () => {
    const before = useAppStore.getState();
    if (phase !== 'idle' || leaving) return;
    if (!before.isAuthenticated) {
      navigation.replace('LoginSheet');
      return;
    }
    // Read the current state, since a second tap can arrive before the first one is rendered.
    const { claimedToday, activeDay } = resolveDailyStatus(before.dailyStreak, before.lastClaimDate, serviceToday());
    if (claimedToday) return;
    hold();
    const amount = before.claimDailyBonus();
    if (amount === 0) {
      release();
      return;
    }
    setChipsBefore(null);
    setWon({ day: activeDay, amount, lastClaimDate: before.lastClaimDate, chips: chipsBefore ?? before.user.chips });
    setPhase('opening');
    buzz(16);
    playUiSfx('whoosh', { volume: 0.45 });
  };

  useEffect(() => {
    if (phase !== 'opening') return;
    const timer = setTimeout(() => setPhase((now) => (now === 'opening' ? 'booking' : now)), reduced ? 0 : SHAKE_MS);
    return () => clearTimeout(timer);
  }, [phase, reduced]);

  // Don't show a prize before the service has booked it. The claim may still fail, or the player may already have
  // collected today's prize.
  const isBooked = useAppStore(() => internalStoreState.claimingIn !== internalStoreState.signIns);
  const loss = useAppStore((state) => (won && isBooked && phase !== 'won' ? lossOf(won, state) : null));
  useEffect(() => {
    if (phase !== 'booking' || !isBooked || loss) return;
    // Show the day that the service has paid. On a slow start, the phone didn't know the streak yet and expected day 1.
    const paid = dailyRewards()[useAppStore.getState().dailyStreak - 1];
    if (paid) setWon((expected) => expected && { ...expected, day: paid.day, amount: paid.chips });
    setPhase('won');
  }, [phase, isBooked, loss]);
  useEffect(() => {
    if (!won || !loss) return;
    release();
    setChipsBefore(loss === 'unbooked' ? won.chips : null);
    setWon(null);
    setPhase('idle');
  }, [won, loss, release]);

  const collect = async () => {
    if (isCollected.current) return;
    isCollected.current = true;
    release((await measureMiddleOf(chest.current, MEASURE_TIMEOUT_MS)) ?? undefined);
    leave();
  };
  const close = () => {
    if (phase === 'won') void collect();
    else if (phase !== 'opening') leave();
  };
  return { chest, phase, won, failed: chipsBefore !== null, leaving, claim, collect, close };
}

/** Returns functions that hold the shown balance and release it. Closing the screen also releases it. */
function useHeldBalance(isChestOpen: boolean) {
  const isHeld = useRef(false);
  const hold = useCallback(() => {
    isHeld.current = true;
    coinFx.hold();
  }, []);
  const release = useCallback((from?: WindowPoint) => {
    if (!isHeld.current) return;
    isHeld.current = false;
    coinFx.release(from);
  }, []);
  useEffect(() => {
    if (!isChestOpen) return;
    // `coinFx` ends a hold after 15 seconds. Renew it, because a slow connection or a player who looks away may take
    // longer.
    const timer = setInterval(() => isHeld.current && coinFx.hold(), HOLD_RENEWAL_MS);
    return () => clearInterval(timer);
  }, [isChestOpen]);
  useEffect(() => () => release(), [release]);
  return { hold, release };
}
