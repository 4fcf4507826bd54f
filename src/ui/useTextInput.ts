import { type RefObject, useRef, useState } from 'react';

type Writing = readonly [text: string, write: (newText: string) => void];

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
  const reported = useRef('');
  const sentLength = useRef(0);
  // Text that was restored to the field wasn't typed after the last message.
  if (text !== typed.current) sentLength.current = 0;
  typed.current = text;
  const updateText = (newText: string) => {
    typed.current = newText;
    write(newText);
  };
  const type = (newText: string) => {
    // Until the phone has emptied the field, the next message is typed after the one that has been sent.
    const isContinued = newText !== reported.current && newText.startsWith(reported.current);
    if (!isContinued) sentLength.current = 0;
    reported.current = newText;
    updateText(newText.slice(sentLength.current));
  };
  const clear = () => {
    const sentText = typed.current;
    reported.current = sentText;
    sentLength.current = sentText.length;
    setTimeout(() => {
      if (reported.current === sentText) sentLength.current = 0;
    }, CLEARING_MS);
    updateText('');
  };
  return { text, typed, type, clear };
}

/** Stores a field's text in `storedText`, where it outlives the field. */
export function useTextInRef(storedText: RefObject<string>): Writing {
  const [text, setText] = useState(storedText.current);
  const write = (newText: string) => {
    storedText.current = newText;
    setText(newText);
  };
  return [text, write];
}
