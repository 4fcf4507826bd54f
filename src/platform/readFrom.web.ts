import { focusedField } from './keyboard';

export function readFrom(view: unknown): void {
  // Whoever has begun to write meanwhile stays there.
  if (focusedField()) return;
  const element = view as HTMLElement;
  element.tabIndex = -1;
  element.style.outline = 'none';
  element.focus({ preventScroll: true });
}
