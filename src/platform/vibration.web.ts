/** The browser refuses, with an error in its log, until the player has touched the page. */
export function vibrate(pattern: number[]): void {
  if (navigator.userActivation?.hasBeenActive) navigator.vibrate?.(pattern);
}
