/** Milliseconds by which the service's clock is ahead of the phone's, which may be wrong by hours. */
let aheadMs = 0;

/**
 * Sets the clock difference from the `Date` header of a response. Browsers hide that header if the service has another
 * origin.
 */
export function noteServiceTime(sentAt: string | null | undefined): void {
  const time = Date.parse(sentAt ?? '');
  if (!Number.isNaN(time)) aheadMs = time - Date.now();
}

/**
 * Returns the current time by the service's clock, which dates its records. Before the first `Date` header arrives,
 * returns the phone's time.
 */
export const serviceTime = (): number => Date.now() + aheadMs;
