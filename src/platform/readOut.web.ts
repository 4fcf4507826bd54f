import { isAppAway } from './appState';

/** Long enough for every screen reader to notice it. */
const KEPT_MS = 1000;

// It is there before its words are: what comes together with them is not read out everywhere.
const region = document.createElement('div');
region.setAttribute('aria-live', 'polite');
Object.assign(region.style, { position: 'absolute', width: '1px', height: '1px', overflow: 'hidden' });
document.body.prepend(region);

export function readOut(words: string): void {
  if (isAppAway()) return;
  const line = document.createElement('div');
  line.textContent = words;
  region.append(line);
  setTimeout(() => line.remove(), KEPT_MS);
}
