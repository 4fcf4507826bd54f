import { focusedField } from './keyboard';

export function focusForScreenReader(view: unknown): void {
  // Don't take the focus from a text field, because the player may be typing.
  if (focusedField()) return;
  const element = view as HTMLElement;
  element.tabIndex = -1;
  element.style.outline = 'none';
  element.focus({ preventScroll: true });
}
