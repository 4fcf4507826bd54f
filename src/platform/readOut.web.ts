import { isAppAway } from './appState';

/** Milliseconds until an announced text is removed, which is long enough for screen readers to notice it. */
const REMOVE_DELAY_MS = 1000;

// The live region exists before its texts, because some screen readers ignore text that is added together with its
// region.
const region = document.createElement('div');
region.setAttribute('aria-live', 'polite');
Object.assign(region.style, { position: 'absolute', width: '1px', height: '1px', overflow: 'hidden' });
document.body.prepend(region);

export function readOut(text: string): void {
  if (isAppAway()) return;
  const line = document.createElement('div');
  line.textContent = text;
  region.append(line);
  setTimeout(() => line.remove(), REMOVE_DELAY_MS);
}
