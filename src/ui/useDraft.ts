import { useEffect, useRef, useState } from 'react';
import { draftOf, keepDraft, loadDrafts, onAddedToDraft } from '../core/drafts';
import { useIsScreenFocused } from './screenFocus';
import { useLatest } from './useLatest';

/**
 * Like `useDraft`, but discards the text when the player leaves the page. The text is restored only if the app was
 * closed on that page, or if the page closed while another screen, such as a match, covered it.
 */
export function useDraftUntilLeft(playerId: string, field: string, start: string): [string, (newText: string) => void] {
  const draft = useDraft(playerId, field, start);
  const isInFront = useLatest(useIsScreenFocused(true));
  useEffect(
    () => () => {
      if (isInFront.current) keepDraft(playerId, field, '');
    },
    [playerId, field, isInFront],
  );
  return draft;
}

/**
 * Returns the text of a field and a function that changes it. Unless it is empty, the text is still there when its
 * player comes back to the field, even after the app was closed.
 */
export function useDraft(playerId: string, field: string, start = ''): [string, (newText: string) => void] {
  const [text = start, setText] = useState(() => draftOf(playerId, field));
  const isTouched = useRef(false);
  useEffect(() => {
    const show = () => setText((shown) => draftOf(playerId, field) ?? shown);
    void loadDrafts().then(() => isTouched.current || show());
    return onAddedToDraft(show);
  }, [playerId, field]);
  const write = (newText: string) => {
    isTouched.current = true;
    setText(newText);
    keepDraft(playerId, field, newText);
  };
  return [text, write];
}
