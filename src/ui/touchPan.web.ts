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
