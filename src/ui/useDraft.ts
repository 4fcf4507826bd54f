import { useEffect, useRef, useState } from 'react';
import { draftOf, keepDraft, onDraftRestored, readDrafts } from '../core/drafts';
import { useLatest } from './useLatest';
import { useScreenFocus } from './useScreenFocus';

/**
 * Like `useDraft`, but discards the text when the player leaves the page. It is restored only if the app was closed
 * there or a match covered the page.
 */
export function useDraftUntilLeft(playerId: string, place: string, start: string): [string, (words: string) => void] {
  const draft = useDraft(playerId, place, start);
  const isInFront = useLatest(useScreenFocus(true));
  useEffect(
    () => () => {
      if (isInFront.current) keepDraft(playerId, place, '');
    },
    [playerId, place, isInFront],
  );
  return draft;
}

/** Returns a text that is still there when its player comes back to the place, even after the app was closed. */
export function useDraft(playerId: string, place: string, start = ''): [string, (words: string) => void] {
  const [text = start, setText] = useState(() => draftOf(playerId, place));
  const isTouched = useRef(false);
  useEffect(() => {
    const show = () => setText((shown) => draftOf(playerId, place) ?? shown);
    void readDrafts().then(() => isTouched.current || show());
    return onDraftRestored(show);
  }, [playerId, place]);
  const write = (words: string) => {
    isTouched.current = true;
    setText(words);
    keepDraft(playerId, place, words);
  };
  return [text, write];
}
