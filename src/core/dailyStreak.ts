import { getContent } from './content';

export interface DailyRewardDay {
  /** Counted from 1. */
  day: number;
  chips: number;
  milestone?: true;
  /** The last day of the cycle. */
  mega?: true;
}

export interface DailyStreakStatus {
  /** The day that can be claimed now, or the one claimed today. */
  activeDay: number;
  /** Days completed in this cycle. */
  completed: number;
  claimedToday: boolean;
  /** A streak ended because a day was missed. */
  streakBroken: boolean;
  /** The last day of the cycle was claimed today or yesterday. */
  cycleComplete: boolean;
  reward: DailyRewardDay;
}

const DAY_MS = 86_400_000;

export function dailyRewards(): DailyRewardDay[] {
  const { rewards, milestones } = getContent().daily;
  return rewards.map((chips, index) => ({
    day: index + 1,
    chips,
    ...(milestones.includes(index + 1) && { milestone: true }),
    ...(index === rewards.length - 1 && { mega: true }),
  }));
}

/** Returns the reward for the day after the active one. After the last day, the cycle starts again. */
export function nextDailyReward({ activeDay }: DailyStreakStatus): DailyRewardDay {
  const rewards = dailyRewards();
  return rewards[activeDay] ?? rewards[0];
}

/** Formats a date in the phone's time zone: YYYY-MM-DD. */
export function dateKey(date = new Date()): string {
  const twoDigits = (part: number) => String(part).padStart(2, '0');
  return `${date.getFullYear()}-${twoDigits(date.getMonth() + 1)}-${twoDigits(date.getDate())}`;
}

export function daysBetween(from: string, to: string): number {
  // In UTC, every day has 24 hours, even if daylight saving time changes the phone's clock.
  const midnight = (key: string) => {
    const [year, month, day] = key.split('-').map(Number);
    return Date.UTC(year, (month || 1) - 1, day || 1);
  };
  return Math.round((midnight(to) - midnight(from)) / DAY_MS);
}

/** Returns the status after `streak` claimed days of a cycle, the last of them on `lastClaimDate` (empty if never). */
export function resolveDailyStatus(streak: number, lastClaimDate: string, now = new Date()): DailyStreakStatus {
  const rewards = dailyRewards();
  const length = rewards.length;
  const days = Math.min(length, Math.max(0, streak));
  const gap = lastClaimDate ? daysBetween(lastClaimDate, dateKey(now)) : Number.NaN;
  const status = (activeDay: number, completed: number, more: Partial<DailyStreakStatus> = {}): DailyStreakStatus => ({
    activeDay,
    completed,
    claimedToday: false,
    streakBroken: false,
    cycleComplete: false,
    reward: rewards[activeDay - 1],
    ...more,
  });

  if (gap <= 0) {
    const day = Math.max(1, days);
    return status(day, day, { claimedToday: true, cycleComplete: day === length });
  }
  if (gap === 1) return days === length ? status(1, 0, { cycleComplete: true }) : status(days + 1, days);
  return status(1, 0, { streakBroken: Boolean(lastClaimDate) && days > 0 });
}
