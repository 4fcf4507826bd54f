import { useMemo } from 'react';
import { type DailyStreakStatus, dateKey, resolveDailyStatus } from '../core/dailyStreak';
import { poll } from '../core/service/polling';
import { useAppStore } from '../core/store';
import { refreshDailyStatus, serviceToday } from '../core/store/dailyStatus';
import { useWhileFocused } from '../ui/screenFocus';
import { useTimeDependentValue } from '../ui/useTimeDependentValue';

/**
 * Milliseconds between polls for what changes once a day, such as the daily reward. Short enough that a player who
 * waits for the next one soon gets it, even if the phone's clock is slightly fast.
 */
export const DAILY_STATUS_POLL_MS = 30_000;

/** Returns the player's streak and whether today's reward is claimed. */
export function useDailyStatus(): DailyStreakStatus {
  const streak = useAppStore((state) => state.dailyStreak);
  const lastClaim = useAppStore((state) => state.lastClaimDate);
  const today = useTimeDependentValue(() => dateKey(serviceToday()));
  // biome-ignore lint/correctness/useExhaustiveDependencies: poll again on a new day
  useWhileFocused(() => poll(() => refreshDailyStatus(useAppStore), DAILY_STATUS_POLL_MS).stop, [today]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: the status depends on the day
  return useMemo(() => resolveDailyStatus(streak, lastClaim, serviceToday()), [streak, lastClaim, today]);
}
