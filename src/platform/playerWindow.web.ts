const player = new URLSearchParams(window.location.search).get('player');

/** `?player=2` in the address gives a window stores of its own, so that one browser can be two players. */
export const storedKey = (key: string): string => (player ? `player-${player}:${key}` : key);
