import { type RefObject, useRef, useState } from 'react';

type Writing = readonly [text: string, write: (words: string) => void];

/** For so long a field may still hold what was sent from it. */
const CLEARING_MS = 300;

/**
 * For a field whose words are sent. A phone hands over all that was typed since the script was last free in one go, and React
 * draws only after that: the text that was drawn last may lack its end. `typed` is what stands in the field by now.
 *
 * So the button that sends may be tapped while it is still drawn as off. It is told so by `aria-disabled` alone, and filled by a
 * view of its own: a phone lets fingers through what is told as off, but not through what lies in it.
 */
export function useTyped([text, write]: Writing) {
  const typed = useRef(text);
  /** What the phone's field has told last, and how many letters at its beginning are sent. */
  const told = useRef('');
  const gone = useRef(0);
  // What came back into the field was not typed behind the last line.
  if (text !== typed.current) gone.current = 0;
  typed.current = text;
  const put = (words: string) => {
    typed.current = words;
    write(words);
  };
  const type = (words: string) => {
    // Until the phone's field is empty, the next line is typed behind the last one.
    const isBehind = words !== told.current && words.startsWith(told.current);
    if (!isBehind) gone.current = 0;
    told.current = words;
    put(words.slice(gone.current));
  };
  const clear = () => {
    const line = typed.current;
    told.current = line;
    gone.current = line.length;
    setTimeout(() => {
      if (told.current === line) gone.current = 0;
    }, CLEARING_MS);
    put('');
  };
  return { text, typed, type, clear };
}

/** A text that outlives its field in `kept`. */
export function useKept(kept: RefObject<string>): Writing {
  const [text, setText] = useState(kept.current);
  const write = (words: string) => {
    kept.current = words;
    setText(words);
  };
  return [text, write];
}
