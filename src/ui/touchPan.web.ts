interface ScrollView {
  getScrollableNode(): HTMLElement | null;
}

/**
 * While a list is at its top, leaves downward pulls to the app, which refreshes the list. The browser then handles only
 * the opposite direction. As soon as a browser scrolls, no gesture receives the finger any more.
 */
export function blockBrowserPull(list: unknown, atTop: boolean): void {
  const content = (list as ScrollView | null)?.getScrollableNode()?.firstElementChild;
  if (content instanceof HTMLElement) content.style.touchAction = atTop ? 'pan-down' : 'pan-y';
}

const stopPropagation = (event: Event) => event.stopPropagation();

/**
 * If `isTaken` is true, hides the moves of a finger on `view` from the gestures of the views around it. Call this when
 * the gesture of `view` has taken the touch. The other gestures don't need the moves any more, but would measure the
 * page again for each one.
 */
export function hideTouchMovesFromParents(view: unknown, isTaken: boolean): void {
  if (!(view instanceof HTMLElement)) return;
  if (isTaken) view.addEventListener('pointermove', stopPropagation);
  else view.removeEventListener('pointermove', stopPropagation);
}
