/** The lowest and highest possible difference between the service's clock and the phone's, in milliseconds. */
export interface ClockSkewRange {
  lo: number;
  hi: number;
}

const SERVICE_TIME = /^(\d{4}-\d\d-\d\d)[ T](\d\d:\d\d:\d\d)(?:\.(\d+))?$/;

/**
 * Parses a time from the service and returns it in milliseconds since 1970. The text is in UTC without a zone, such as
 * "2025-03-09 20:15:30" or "2025-03-09 20:15:30.25". Returns null if it isn't such a time. Converts the text first to a
 * format that every JavaScript engine can parse.
 */
export function parseServiceTime(text: unknown): number | null {
  const parts = SERVICE_TIME.exec(String(text ?? ''));
  if (!parts) return null;
  const [, date, time, fraction = ''] = parts;
  const ms = Date.parse(`${date}T${time}.${fraction.slice(0, 3).padEnd(3, '0')}Z`);
  return Number.isNaN(ms) ? null : ms;
}

/**
 * Narrows the range with the time in one more response, which the service wrote between `sentAt` and `receivedAt`. If
 * that time doesn't fit the range at all, one of the clocks has changed, and only this response counts.
 */
export function narrowClock(
  clock: ClockSkewRange | null,
  serverNow: unknown,
  sentAt: number,
  receivedAt: number,
): ClockSkewRange | null {
  const now = parseServiceTime(serverNow);
  if (now === null || receivedAt < sentAt) return clock;
  const resolution = /\.\d/.test(String(serverNow)) ? 1 : 1000;
  const sample = { lo: now - receivedAt, hi: now + resolution - sentAt };
  if (!clock) return sample;
  const overlap = { lo: Math.max(clock.lo, sample.lo), hi: Math.min(clock.hi, sample.hi) };
  return overlap.lo <= overlap.hi ? overlap : sample;
}

export const clockSkew = ({ lo, hi }: ClockSkewRange): number => (lo + hi) / 2;
