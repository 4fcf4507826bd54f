const player = new URLSearchParams(window.location.search).get('player');

/** `?player=2` in the address gives a window stores of its own, so that one browser can be two players. */
export const storedKey = (key: string): string => (player ? `player-${player}:${key}` : key);

const windows = new BroadcastChannel(storedKey('windows'));

/** Reaches the other windows that share this one's stores, where `onWindowWord` hears it. */
export const tellWindows = (word: string): void => windows.postMessage(word);
export const onWindowWord = (listener: (word: string) => void): void =>
  windows.addEventListener('message', ({ data }) => listener(String(data)));

const ANSWER_MS = 300;

/** Whether any of them answers the question with this word. */
export function askWindows(question: string, answer: string): Promise<boolean> {
  return new Promise((resolve) => {
    const end = (isAnswered: boolean) => {
      windows.removeEventListener('message', hear);
      resolve(isAnswered);
    };
    const hear = ({ data }: MessageEvent) => data === answer && end(true);
    windows.addEventListener('message', hear);
    setTimeout(() => end(false), ANSWER_MS);
    tellWindows(question);
  });
}

/** Does the work when no other window is at it. Pages that are neither on https nor on this machine share no stores. */
export const inOneWindow = <Result>(work: () => Promise<Result>): Promise<Result> =>
  'locks' in navigator ? navigator.locks.request(storedKey('work'), work) : work();
