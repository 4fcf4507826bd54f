const player = new URLSearchParams(window.location.search).get('player');

/** `?player=2` in the address gives a window stores of its own, so that one browser can be two players. */
export const storedKey = (key: string): string => (player ? `player-${player}:${key}` : key);

const windows = new BroadcastChannel(storedKey('windows'));

/** Reaches the other windows that share this one's stores, where `onWindowWord` hears it. */
export const tellWindows = (word: string): void => windows.postMessage(word);
export const onWindowWord = (listener: (word: string) => void): void =>
  windows.addEventListener('message', ({ data }) => listener(String(data)));
