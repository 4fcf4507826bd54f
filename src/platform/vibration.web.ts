/** Browsers refuse to vibrate, and log an error, until the player has touched the page. */
export function vibrate(pattern: number[]): void {
  // A browser's patterns begin with a pulse, so leave out the pause before the first one.
  if (navigator.userActivation?.hasBeenActive) navigator.vibrate?.(pattern.slice(1));
}
