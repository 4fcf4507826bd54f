// A browser's back button goes back by one entry of the history, where the navigator has one for each screen. Over these,
// each listener gets an entry of its own, so that the button reaches what lies on top first.

const { history } = window;
const browser = {
  push: history.pushState.bind(history),
  replace: history.replaceState.bind(history),
  go: history.go.bind(history),
};

/** A window that closes may lead to another screen, which then takes over its entry. */
const CLEAR_MS = 150;

/** Tells the entries of the screens that are open from those whose screens the navigator has forgotten. */
let visit: number;

/** The newest last. */
let listeners: (() => void)[] = [];
/** How many entries lie over that of the screen. */
let over: number;
/** What the navigator wants the screen's entry to say. */
let screen: { state: { id?: string } | null; address?: string | URL | null } = { state: history.state };
let timer: ReturnType<typeof setTimeout>;
/** On the way back from entries that nobody needs any more. */
let isClearing = false;
/** The navigator has opened a screen meanwhile, which the browser forgets. */
let isLost = false;

const write = (how: 'push' | 'replace') => browser[how]({ ...screen.state, over, visit }, '', screen.address);

// The navigator knows only of its own entries.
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
  // Entries that are being cleared are behind already.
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

/** What has closed a moment ago may have left its entry: then the press is meant for the screen. */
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
 * Call it when the navigator is gone, with all its screens. The entry where the page stands, be it a window's, becomes that of
 * the next screen: those below lead to nothing any more.
 */
export function forgetScreens(): void {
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

// A page that is loaded anew begins like this too.
forgetScreens();
