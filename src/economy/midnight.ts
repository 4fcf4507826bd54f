import { useEffect, useState } from 'react';
import { dateKey } from '../core/dailyStreak';
import { useAppStore } from '../core/store';
import { refreshDailyStatus, secsUntilNewDay } from '../core/store/dailyStatus';
import { onAppActive } from '../platform/appState';
import { useWhileFocused } from '../ui/screenFocus';

/** Returns the whole seconds until the phone's next calendar day; at midnight itself, a full day. */
export function secsUntilMidnight(now = new Date()): number {
  const midnight = new Date(now);
  midnight.setHours(24, 0, 0, 0);
  return Math.max(0, Math.ceil((midnight.getTime() - now.getTime()) / 1000));
}

/** Formats seconds as 5:03:09, or as 59:59 below an hour. */
export function formatClock(seconds: number): string {
  const whole = Math.max(0, Math.floor(seconds));
  const twoDigits = (part: number) => String(part).padStart(2, '0');
  const hours = Math.floor(whole / 3600);
  const rest = `${twoDigits(Math.floor((whole % 3600) / 60))}:${twoDigits(whole % 60)}`;
  return hours > 0 ? `${hours}:${rest}` : rest;
}

/**
 * Returns the seconds until the service's day ends or, if the service hasn't reported that yet, the phone's own day.
 * The two differ if the phone is in another time zone or its clock is wrong.
 */
const secsUntilReward = () => secsUntilNewDay() ?? secsUntilMidnight();

/** Returns the seconds until the next day's reward. It counts down while `active` is true and the screen is focused. */
export function useMidnightCountdown(active: boolean): number {
  const [seconds, setSeconds] = useState(secsUntilReward);
  useWhileFocused(() => {
    if (!active) return;
    const tick = () => {
      const left = secsUntilReward();
      setSeconds(left);
      // The service's new day has begun. Reload the status, which offers the next reward.
      if (left === 0) void refreshDailyStatus(useAppStore);
    };
    tick();
    const timer = setInterval(tick, 1000);
    return () => clearInterval(timer);
  }, [active]);
  return seconds;
}

/**
 * Returns the phone's current date and re-renders when it changes. The app often stays open overnight, and the next day
 * brings new tasks and a new spin of the wheel.
 */
export function useToday(): string {
  const [today, setToday] = useState(() => dateKey());
  useEffect(() => {
    let timer: ReturnType<typeof setTimeout>;
    const update = () => {
      setToday(dateKey());
      clearTimeout(timer);
      timer = setTimeout(update, secsUntilMidnight() * 1000);
    };
    update();
    // Timers don't run while the phone sleeps.
    const unsubscribe = onAppActive(update);
    return () => {
      clearTimeout(timer);
      unsubscribe();
    };
  }, []);
  return today;
}
