// The browser's back button goes back by one history entry, so the navigator adds entries for its screens. Each back
// button listener, usually that of an open overlay, gets an entry on top of these. The button therefore closes the
// topmost overlay first.

const { history } = window;
const browser = {
  push: history.pushState.bind(history),
  replace: history.replaceState.bind(history),
  go: history.go.bind(history),
};

/**
 * Milliseconds until the history entry of a closed overlay is removed. Another screen may open as the overlay closes,
 * and then reuses the entry.
 */
const CLEAR_DELAY_MS = 150;

/**
 * Marks the history entries of the current navigator. Entries with another value belong to screens that no longer
 * exist.
 */
let visit: number;

/** The back button's listeners, in the order in which they were added. */
let listeners: (() => void)[] = [];
/** Number of overlay entries on top of the current screen's entry. */
let overlayCount: number;
/** The state and address that the navigator set for the current screen's entry. */
let screen: { state: { id?: string } | null; address?: string | URL | null } = { state: history.state };
let timer: ReturnType<typeof setTimeout>;
/** Whether the browser is going back over overlay entries that are no longer needed. */
let isClearing = false;
/**
 * Whether the navigator has opened a screen while `isClearing` was true. By going back, the browser then leaves the new
 * screen's entry, too, so it has to be added again.
 */
let isNewEntryLost = false;

const writeEntry = (how: 'push' | 'replace') =>
  browser[how]({ ...screen.state, over: overlayCount, visit }, '', screen.address);

// The navigator knows only its own history entries. The functions that it calls are replaced here, so that they take
// the overlays' entries into account.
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
  // To leave a screen, the browser also has to go back over the overlay entries above it. While `isClearing` is true,
  // it is already going back over the entries of closed overlays, so this adds only those of open overlays.
  const above = isClearing ? listeners.length : overlayCount;
  browser.go(steps < 0 ? steps - above : steps);
};

/**
 * Runs after each move to another history entry. Moves between a screen's entry and the entries of its overlays are
 * hidden from the navigator, which knows nothing of overlay entries.
 */
function onMove(event: PopStateEvent) {
  clearTimeout(timer);
  const { over: newOverlayCount = 0, ...state } = event.state ?? {};
  const isOldVisit = state.visit !== visit;
  const isPress = !isClearing && (newOverlayCount < overlayCount || isOldVisit);
  overlayCount = isOldVisit ? 0 : newOverlayCount;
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
 * Handles a press of the back button by calling the topmost listener. If there is no listener, the browser goes back
 * further, because the player hasn't seen any effect yet. The press has only removed the entry of an overlay that had
 * just closed, or reached the entry of a screen that no longer exists.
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
 * Call this when the navigator unmounts with all its screens. The history entries below the current one then lead
 * nowhere. The next screen takes over the current entry, even if that entry belonged to an overlay.
 */
export function resetBrowserHistory(): void {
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

// After a reload, the entries of the old page lead nowhere either.
resetBrowserHistory();
