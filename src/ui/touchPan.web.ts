interface ScrollView {
  getScrollableNode(): HTMLElement | null;
}

/**
 * Leaves downward pulls to the app while a list is at its top: the browser can then only scroll the list further down.
 * A browser that scrolls takes the finger away from every gesture.
 */
export function blockBrowserPull(list: unknown, atTop: boolean): void {
  const content = (list as ScrollView | null)?.getScrollableNode()?.firstElementChild;
  if (content instanceof HTMLElement) content.style.touchAction = atTop ? 'pan-down' : 'pan-y';
}

const stopPropagation = (event: Event) => event.stopPropagation();

/**
 * Hides the moves of a finger from the gestures around `view` once its own gesture has taken the touch. Those gestures
 * have no use for the moves, but would measure the page again for each of them while it is being rendered.
 */
export function hideMovesFromParents(view: unknown, isTaken: boolean): void {
  if (!(view instanceof HTMLElement)) return;
  if (isTaken) view.addEventListener('pointermove', stopPropagation);
  else view.removeEventListener('pointermove', stopPropagation);
}
