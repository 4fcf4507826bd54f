import { useEffect, useRef, useState } from 'react';
import { draftOf, keepDraft, onGivenBack, readDrafts } from '../core/drafts';
import { useLatest } from './useLatest';
import { useScreenFocus } from './useScreenFocus';

/**
 * For what is given up by whoever leaves the place, and only there again when the app was closed on it or a match has come
 * over it.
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

/** A text that is there again when its player comes back to the place, also after the app was closed. */
export function useDraft(playerId: string, place: string, start = ''): [string, (words: string) => void] {
  const [text = start, setText] = useState(() => draftOf(playerId, place));
  const isTouched = useRef(false);
  useEffect(() => {
    const show = () => setText((shown) => draftOf(playerId, place) ?? shown);
    void readDrafts().then(() => isTouched.current || show());
    return onGivenBack(show);
  }, [playerId, place]);
  const write = (words: string) => {
    isTouched.current = true;
    setText(words);
    keepDraft(playerId, place, words);
  };
  return [text, write];
}
