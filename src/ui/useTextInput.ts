import { type RefObject, useRef, useState } from 'react';

type Writing = readonly [text: string, write: (newText: string) => void];

/** A player who types within this many milliseconds after sending a message may still have its text in the field. */
const CLEARING_MS = 300;

/**
 * Manages the text of a field that is sent with a button. On a busy phone, the player may tap the button before React
 * has rendered everything that was typed. So send `typed`, which is complete, and not `text`, which may lack the end.
 *
 * The button may still look disabled at that moment, but it has to accept the tap. So disable it with `aria-disabled`
 * only, and put its background on a view inside: Android lets touches pass through a view that is marked as disabled,
 * but not through its children.
 */
export function useTextInput([text, write]: Writing) {
  const typed = useRef(text);
  /** The last text that the phone reported or the player sent. Its first `sentLength` characters have been sent. */
  const reported = useRef('');
  const sentLength = useRef(0);
  // If the text was restored to the field, for example because a message couldn't be sent, none of it counts as sent.
  if (text !== typed.current) sentLength.current = 0;
  typed.current = text;
  const updateText = (newText: string) => {
    typed.current = newText;
    write(newText);
  };
  const type = (newText: string) => {
    // The phone takes a moment to empty the field. Until then, it reports the sent message with the next one behind it.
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
