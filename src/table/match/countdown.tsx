import { type ReactNode, useEffect, useReducer, useRef } from 'react';
import { clockOffset } from './serviceClock';

type Time = number | null | undefined;

/**
 * Returns the milliseconds left until a time on the service's clock, and re-renders the component as they pass. Returns
 * null without a deadline. `serverNow` is the service's time in the view that contained the deadline.
 */
export function useDeadline(deadline: Time, serverNow: Time, everyMs = 250): number | null {
  const clock = useRef({ offset: 0, from: null as Time });
  // A view without the service's time leaves the offset as it was.
  if (serverNow && serverNow !== clock.current.from) {
    clock.current = { offset: clockOffset(serverNow), from: serverNow };
  }

  const [, redraw] = useReducer((count: number) => count + 1, 0);
  const left = typeof deadline === 'number' ? Math.max(0, deadline - (Date.now() + clock.current.offset)) : null;
  useEffect(() => {
    if (!left) return;
    // Redraw exactly when the current interval ends. If `everyMs` is 1000, each second then renders only once.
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

/** Re-renders only what shows the time, not the table around it. */
export const Countdown = ({ deadline, serverNow, everyMs, children }: CountdownProps) =>
  children(useDeadline(deadline, serverNow, everyMs));

/** Returns the time left as text, such as "59" or "1:00". With `alwaysMinutes`, 59 seconds become "0:59". */
export function formatLeft(ms: number | null | undefined, alwaysMinutes = false): string {
  if (ms === null || ms === undefined) return '';
  const seconds = Math.ceil(ms / 1000);
  if (!alwaysMinutes && seconds < 60) return String(seconds);
  return `${Math.floor(seconds / 60)}:${String(seconds % 60).padStart(2, '0')}`;
}
