export function readFrom(view: unknown): void {
  const element = view as HTMLElement;
  element.tabIndex = -1;
  element.style.outline = 'none';
  element.focus({ preventScroll: true });
}
