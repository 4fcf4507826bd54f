interface ScrollView {
  getScrollableNode(): HTMLElement | null;
}

/**
 * While a list is at its top, keeps the browser from reacting when the player pulls the list down. The app's own
 * gesture then receives the pull and refreshes the list. If the browser reacted, the gesture would lose the finger. The
 * browser still scrolls when the finger moves up.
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
