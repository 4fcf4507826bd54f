interface ScrollView {
  getScrollableNode(): HTMLElement | null;
}

/**
 * A browser that scrolls takes the finger away from every gesture. At its top a list leaves the downward pull to the app
 * and scrolls only the other way.
 */
export function leavePullToApp(list: unknown, atTop: boolean): void {
  const content = (list as ScrollView | null)?.getScrollableNode()?.firstElementChild;
  if (content instanceof HTMLElement) content.style.touchAction = atTop ? 'pan-down' : 'pan-y';
}

const stop = (event: Event) => event.stopPropagation();

/**
 * Keeps the steps of a finger from the gestures around `view` once its own has taken the touch. They would only measure
 * the page again at each of them, while it is being drawn.
 */
export function keepTouch(view: unknown, kept: boolean): void {
  if (!(view instanceof HTMLElement)) return;
  if (kept) view.addEventListener('pointermove', stop);
  else view.removeEventListener('pointermove', stop);
}
