/** Browsers refuse to vibrate, and log an error, until the player has touched the page. */
export function vibrate(pattern: number[]): void {
  if (navigator.userActivation?.hasBeenActive) navigator.vibrate?.(pattern);
}
