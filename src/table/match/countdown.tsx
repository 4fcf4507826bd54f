import { type ReactNode, useEffect, useReducer, useRef } from 'react';
import { clockOffset } from './serviceClock';

type Time = number | null | undefined;

/**
 * The milliseconds left until a time on the service's clock, counted down while the screen shows; null without a deadline.
 * `serverNow` is the service's time of the view that the deadline came with.
 */
export function useDeadline(deadline: Time, serverNow: Time, everyMs = 250): number | null {
  const clock = useRef({ offset: 0, from: null as Time });
  // A view that doesn't say the time leaves the clock as the one before set it.
  if (serverNow && serverNow !== clock.current.from) {
    clock.current = { offset: clockOffset(serverNow), from: serverNow };
  }

  const [, redraw] = useReducer((count: number) => count + 1, 0);
  const left = typeof deadline === 'number' ? Math.max(0, deadline - (Date.now() + clock.current.offset)) : null;
  useEffect(() => {
    if (!left) return;
    // For the moment in which the next part of the time is over: whole seconds are drawn once each.
    const timer = setTimeout(redraw, left % everyMs || everyMs);
    return () => clearTimeout(timer);
  });
  return left;
}

interface CountdownProps {
  deadline?: number | null;
  serverNow?: number | null;
  everyMs?: number;
  children: (left: number | null) => ReactNode;
}

/** Redraws only what shows the time, not the table around it. */
export const Countdown = ({ deadline, serverNow, everyMs, children }: CountdownProps) =>
  children(useDeadline(deadline, serverNow, everyMs));

/** Whole seconds, or minutes and seconds from a minute on: 59, 1:00 */
export function formatLeft(ms: number | null | undefined, alwaysMinutes = false): string {
  if (ms === null || ms === undefined) return '';
  const seconds = Math.ceil(ms / 1000);
  if (!alwaysMinutes && seconds < 60) return String(seconds);
  return `${Math.floor(seconds / 60)}:${String(seconds % 60).padStart(2, '0')}`;
}
