interface ScrollView {
  getScrollableNode(): HTMLElement | null;
}

/**
 * Leaves downward pulls to the app while a list is at its top, and lets the browser scroll only the other way. A
 * browser that scrolls takes the finger away from every gesture.
 */
export function blockBrowserPull(list: unknown, atTop: boolean): void {
  const content = (list as ScrollView | null)?.getScrollableNode()?.firstElementChild;
  if (content instanceof HTMLElement) content.style.touchAction = atTop ? 'pan-down' : 'pan-y';
}

const stop = (event: Event) => event.stopPropagation();

/**
 * Hides the moves of a finger from the gestures around `view` once its own gesture has taken the touch. They would only
 * measure the page again for each move, while it is being rendered.
 */
export function hideMovesFromParents(view: unknown, kept: boolean): void {
  if (!(view instanceof HTMLElement)) return;
  if (kept) view.addEventListener('pointermove', stop);
  else view.removeEventListener('pointermove', stop);
}
