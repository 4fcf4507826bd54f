// The browser's back button goes back by one history entry, and the navigator adds one entry per screen. On top of
// these, each back button listener gets an entry of its own, so the button reaches the topmost overlay first.

const { history } = window;
const browser = {
  push: history.pushState.bind(history),
  replace: history.replaceState.bind(history),
  go: history.go.bind(history),
};

/**
 * Delay before the entry of a closed overlay is removed. Closing it may open another screen, which then reuses the
 * entry.
 */
const CLEAR_DELAY_MS = 150;

/**
 * Marks the history entries of the current navigator. Entries with another value belong to screens that no longer
 * exist.
 */
let visit: number;

/** In the order in which they were added. */
let listeners: (() => void)[] = [];
/** Number of overlay entries on top of the current screen's entry. */
let overlayCount: number;
/** The state and address that the navigator set for the current screen's entry. */
let screen: { state: { id?: string } | null; address?: string | URL | null } = { state: history.state };
let timer: ReturnType<typeof setTimeout>;
/** Whether the browser is going back over overlay entries that are no longer needed. */
let isClearing = false;
/** Whether the navigator opened a screen during that. The browser drops the entry of such a screen. */
let isNewEntryLost = false;

const writeEntry = (how: 'push' | 'replace') =>
  browser[how]({ ...screen.state, over: overlayCount, visit }, '', screen.address);

// The navigator knows only its own entries, so its calls are translated.
history.pushState = (state, _title, address) => {
  clearTimeout(timer);
  screen = { state, address };
  const how = overlayCount > 0 ? 'replace' : 'push';
  overlayCount = 0;
  writeEntry(how);
  isNewEntryLost = isClearing;
  setTimeout(syncEntries);
};
history.replaceState = (state, _title, address) => {
  screen = { state, address };
  writeEntry('replace');
};
history.go = (steps = 0) => {
  clearTimeout(timer);
  // The browser is already going back over the entries that are being cleared, so they don't count.
  const above = isClearing ? listeners.length : overlayCount;
  browser.go(steps < 0 ? steps - above : steps);
};

function onMove(event: PopStateEvent) {
  clearTimeout(timer);
  const { over: left = 0, ...state } = event.state ?? {};
  const isOldVisit = state.visit !== visit;
  const isPress = !isClearing && (left < overlayCount || isOldVisit);
  overlayCount = isOldVisit ? 0 : left;
  if (isNewEntryLost || isOldVisit || state.id === screen.state?.id) {
    event.stopImmediatePropagation();
    writeEntry(isNewEntryLost ? 'push' : 'replace');
    if (isPress) handlePress();
  } else {
    screen = { state, address: window.location.href };
  }
  isClearing = false;
  isNewEntryLost = false;
  setTimeout(syncEntries);
}
window.addEventListener('popstate', onMove, { capture: true });

/**
 * Calls the topmost listener. Without one, the press hit the leftover entry of an overlay that has just closed, and is
 * meant for the screen.
 */
function handlePress() {
  const top = listeners.at(-1);
  if (top) top();
  else browser.go(-1 - overlayCount);
}

function syncEntries() {
  clearTimeout(timer);
  while (overlayCount < listeners.length) {
    overlayCount += 1;
    writeEntry('push');
  }
  if (overlayCount > listeners.length) timer = setTimeout(removeOverlayEntries, CLEAR_DELAY_MS);
}

function removeOverlayEntries() {
  isClearing = true;
  browser.go(listeners.length - overlayCount);
}

/**
 * Call this when the navigator unmounts with all its screens. The current history entry, even an overlay's, becomes
 * that of the next screen, because the entries below lead nowhere now.
 */
export function resetHistory(): void {
  clearTimeout(timer);
  visit = Date.now();
  overlayCount = 0;
  writeEntry('replace');
  setTimeout(syncEntries);
}

export function onBackButton(handler: () => void): () => void {
  listeners.push(handler);
  syncEntries();
  return () => {
    listeners = listeners.filter((other) => other !== handler);
    syncEntries();
  };
}

// A reloaded page can't use its old entries either.
resetHistory();
