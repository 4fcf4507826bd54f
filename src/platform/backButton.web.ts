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
const CLEAR_MS = 150;

/**
 * Marks the history entries of the current navigator. Entries with another value belong to screens that no longer
 * exist.
 */
let visit: number;

/** In the order in which they were added. */
let listeners: (() => void)[] = [];
/** Number of overlay entries on top of the current screen's entry. */
let over: number;
/** The state and address that the navigator set for the current screen's entry. */
let screen: { state: { id?: string } | null; address?: string | URL | null } = { state: history.state };
let timer: ReturnType<typeof setTimeout>;
/** Whether the browser is going back over overlay entries that are no longer needed. */
let isClearing = false;
/** Whether the navigator opened a screen during that. The browser drops the entry of such a screen. */
let isLost = false;

const write = (how: 'push' | 'replace') => browser[how]({ ...screen.state, over, visit }, '', screen.address);

// The navigator knows only its own entries, so its calls are translated.
history.pushState = (state, _title, address) => {
  clearTimeout(timer);
  screen = { state, address };
  const how = over > 0 ? 'replace' : 'push';
  over = 0;
  write(how);
  isLost = isClearing;
  setTimeout(settle);
};
history.replaceState = (state, _title, address) => {
  screen = { state, address };
  write('replace');
};
history.go = (steps = 0) => {
  clearTimeout(timer);
  // The browser is already going back over the entries that are being cleared, so they don't count.
  const above = isClearing ? listeners.length : over;
  browser.go(steps < 0 ? steps - above : steps);
};

function onMove(event: PopStateEvent) {
  clearTimeout(timer);
  const { over: left = 0, ...state } = event.state ?? {};
  const isForgotten = state.visit !== visit;
  const isPress = !isClearing && (left < over || isForgotten);
  over = isForgotten ? 0 : left;
  if (isLost || isForgotten || state.id === screen.state?.id) {
    event.stopImmediatePropagation();
    write(isLost ? 'push' : 'replace');
    if (isPress) press();
  } else {
    screen = { state, address: window.location.href };
  }
  isClearing = false;
  isLost = false;
  setTimeout(settle);
}
window.addEventListener('popstate', onMove, { capture: true });

/**
 * Calls the topmost listener. Without one, the press hit the leftover entry of an overlay that has just closed, and is
 * meant for the screen.
 */
function press() {
  const top = listeners.at(-1);
  if (top) top();
  else browser.go(-1 - over);
}

function settle() {
  clearTimeout(timer);
  while (over < listeners.length) {
    over += 1;
    write('push');
  }
  if (over > listeners.length) timer = setTimeout(clear, CLEAR_MS);
}

function clear() {
  isClearing = true;
  browser.go(listeners.length - over);
}

/**
 * Call this when the navigator unmounts with all its screens. The current history entry, even an overlay's, becomes
 * that of the next screen, because the entries below lead nowhere now.
 */
export function resetHistory(): void {
  clearTimeout(timer);
  visit = Date.now();
  over = 0;
  write('replace');
  setTimeout(settle);
}

export function onBackButton(handler: () => void): () => void {
  listeners.push(handler);
  settle();
  return () => {
    listeners = listeners.filter((other) => other !== handler);
    settle();
  };
}

// A reloaded page can't use its old entries either.
resetHistory();
