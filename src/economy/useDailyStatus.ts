import { useMemo } from 'react';
import { type DailyStreakStatus, dateKey, resolveDailyStatus } from '../core/dailyStreak';
import { poll } from '../core/service/polling';
import { useAppStore } from '../core/store';
import { refreshDailyStatus, rewardDay } from '../core/store/dailyStatus';
import { useAsTimePasses } from '../ui/useAsTimePasses';
import { useWhileInFront } from '../ui/useScreenFocus';

/** Whoever waits for midnight gets the gift soon after it, also when the phone's clock is a little fast. */
export const ASK_MS = 30_000;

/** Where the player stands with the daily reward, today. */
export function useDailyStatus(): DailyStreakStatus {
  const streak = useAppStore((state) => state.dailyStreak);
  const lastClaim = useAppStore((state) => state.lastClaimDate);
  const today = useAsTimePasses(() => dateKey(rewardDay()));
  // biome-ignore lint/correctness/useExhaustiveDependencies: a new day is asked for as well
  useWhileInFront(() => poll(() => refreshDailyStatus(useAppStore), ASK_MS).stop, [today]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the status is that of the day
  return useMemo(() => resolveDailyStatus(streak, lastClaim, rewardDay()), [streak, lastClaim, today]);
}
