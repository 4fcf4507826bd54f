import { type RefObject, useRef, useState } from 'react';

type Writing = readonly [text: string, write: (words: string) => void];

/** Milliseconds for which a field may still contain what was sent from it. */
const CLEARING_MS = 300;

/**
 * For a field whose text is sent. If the JS thread was busy, Android delivers everything typed by then in one go, and
 * React renders only after that. So the last rendered text may lack its end; `typed` has the field's current text.
 *
 * For the same reason, the send button has to accept taps while it is still rendered as disabled. Disable it with
 * `aria-disabled` only, and give it its background through a view inside: Android lets touches pass through a view that
 * is marked as disabled, but not through its children.
 */
export function useTextInput([text, write]: Writing) {
  const typed = useRef(text);
  /** The text that the phone's field last reported, and how many characters at its beginning have been sent. */
  const told = useRef('');
  const gone = useRef(0);
  // Text that was restored to the field wasn't typed after the last message.
  if (text !== typed.current) gone.current = 0;
  typed.current = text;
  const put = (words: string) => {
    typed.current = words;
    write(words);
  };
  const type = (words: string) => {
    // Until the phone's field is empty, the next message is typed after the last one.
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

/** Stores a field's text in `kept`, where it outlives the field. */
export function useTextInRef(kept: RefObject<string>): Writing {
  const [text, setText] = useState(kept.current);
  const write = (words: string) => {
    kept.current = words;
    setText(words);
  };
  return [text, write];
}
