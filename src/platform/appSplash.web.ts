/** A page has no launch screen. */
export const AppSplash = { hold: () => undefined, hide: () => undefined };
