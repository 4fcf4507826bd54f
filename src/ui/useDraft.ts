import { useEffect, useRef, useState } from 'react';
import { isRecord } from '../core/lookup';
import { plainStore } from '../platform/plainStore';
import { useLatest } from './useLatest';
import { useScreenFocus } from './useScreenFocus';

const DRAFTS_KEY = '@pavra/drafts_v1';

/** What players have begun to write and not sent, by player and place. */
const drafts = new Map<string, string>();
const keyOf = (playerId: string, place: string) => `${playerId}|${place}`;

let reading: Promise<void> | undefined;

/** Brings in what was begun in an earlier run of the app. */
function readDrafts(): Promise<void> {
  reading ??= (async () => {
    const stored: unknown = JSON.parse((await plainStore.get(DRAFTS_KEY)) ?? 'null');
    for (const [key, words] of Object.entries(isRecord(stored) ? stored : {})) {
      if (!drafts.has(key)) drafts.set(key, String(words));
    }
  })().catch(() => undefined);
  return reading;
}

async function keepDrafts(): Promise<void> {
  await readDrafts();
  await plainStore.set(DRAFTS_KEY, JSON.stringify(Object.fromEntries(drafts))).catch(() => undefined);
}

/** With an account goes all that was begun in its name. */
export async function dropDraftsOf(playerId: string): Promise<void> {
  await readDrafts();
  for (const key of drafts.keys()) if (key.startsWith(keyOf(playerId, ''))) drafts.delete(key);
  await keepDrafts();
}

/**
 * For what is given up by whoever leaves the place, and only there again when the app was closed on it or a match has come
 * over it.
 */
export function useDraftUntilLeft(playerId: string, place: string, start: string): [string, (words: string) => void] {
  const draft = useDraft(playerId, place, start);
  const key = keyOf(playerId, place);
  const isInFront = useLatest(useScreenFocus(true));
  useEffect(
    () => () => {
      if (isInFront.current && drafts.delete(key)) void keepDrafts();
    },
    [key, isInFront],
  );
  return draft;
}

/** A text that is there again when its player comes back to the place, also after the app was closed. */
export function useDraft(playerId: string, place: string, start = ''): [string, (words: string) => void] {
  const key = keyOf(playerId, place);
  const [text, setText] = useState(() => drafts.get(key) ?? start);
  const isTouched = useRef(false);
  useEffect(() => {
    void readDrafts().then(() => {
      const begun = drafts.get(key);
      if (begun && !isTouched.current) setText(begun);
    });
  }, [key]);
  const write = (words: string) => {
    isTouched.current = true;
    setText(words);
    if (words) drafts.set(key, words);
    else drafts.delete(key);
    void keepDrafts();
  };
  return [text, write];
}
