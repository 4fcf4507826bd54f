import { type RefObject, useRef, useState } from 'react';

type Writing = readonly [text: string, write: (words: string) => void];

/** For so long a field may still hold what was sent from it. */
const CLEARING_MS = 300;

/**
 * For a field whose words are sent. A phone hands over all that was typed since the script was last free in one go, and React
 * draws only after that: the text that was drawn last may lack its end. `typed` is what stands in the field by now.
 */
export function useTyped([text, write]: Writing) {
  const typed = useRef(text);
  const sent = useRef('');
  // What came back into the field was not typed behind the last line.
  if (text !== typed.current) sent.current = '';
  typed.current = text;
  const put = (words: string) => {
    typed.current = words;
    write(words);
  };
  const type = (words: string) => {
    // Typed behind the last line before the field was empty: it begins the next one.
    const isBehind = words !== sent.current && words.startsWith(sent.current);
    if (!isBehind) sent.current = '';
    put(words.slice(sent.current.length));
  };
  const clear = () => {
    sent.current = typed.current;
    setTimeout(() => {
      sent.current = '';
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
