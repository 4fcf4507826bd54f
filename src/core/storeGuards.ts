/**
 * What the store's actions share without showing it to anyone: guards that keep a late timer or answer from touching a
 * newer state. One record for the whole app, beside the store; whoever replaces a value writes it here.
 */
export const storeGuards = {
  /** The bot turn now scheduled: the turn it belongs to and the token of its chain of timers. */
  botChain: null as { key: string; token: number } | null,
  /** Source of the tokens above; grows with each scheduled bot turn. */
  botToken: 0,
  /** The pending save of the 101 game played on this phone. */
  autosave: null as ReturnType<typeof setTimeout> | null,
  /** The last leave's talk with the service. It never fails. */
  pendingLeave: Promise.resolve() as Promise<unknown>,
  /** Counts the balances that an older leave answer must not overwrite. */
  balance: 0,
};

const LEAVE_WAIT_MS = 4000;

/** Lets the last leave reach the service before the next table is asked for, but never holds the player up for long. */
export function settleLeave(): Promise<void> {
  return new Promise((resolve) => {
    const timer = setTimeout(resolve, LEAVE_WAIT_MS);
    storeGuards.pendingLeave
      .catch(() => undefined)
      .then(() => {
        clearTimeout(timer);
        resolve();
      });
  });
}
