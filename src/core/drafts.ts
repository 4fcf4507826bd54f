import { plainStore } from '../platform/plainStore';
import { isRecord } from './lookup';

const DRAFTS_KEY = '@pavra/drafts_v1';

/** What players have begun to write and not sent, by player and place. */
const drafts = new Map<string, string>();
const keyOf = (playerId: string, place: string) => `${playerId}|${place}`;

/** What has come back to each field and still stands at its beginning. */
const givenBack = new Map<string, string>();

const fields = new Set<() => void>();

let reading: Promise<void> | undefined;

/** Brings in what was begun in an earlier run of the app. */
export function readDrafts(): Promise<void> {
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
  await plainStore.set(DRAFTS_KEY, JSON.stringify(Object.fromEntries(drafts)));
}

export const draftOf = (playerId: string, place: string): string | undefined => drafts.get(keyOf(playerId, place));

export function keepDraft(playerId: string, place: string, words: string): void {
  const key = keyOf(playerId, place);
  if (!words.startsWith(givenBack.get(key) ?? '')) givenBack.delete(key);
  if (words) drafts.set(key, words);
  else if (!drafts.delete(key)) return;
  void keepDrafts();
}

const joined = (...words: string[]) => words.filter(Boolean).join(' ');

/** What could not be sent after all stands in its field again, in its order, before what has been begun there since. */
export async function giveBack(playerId: string, place: string, words: string): Promise<void> {
  await readDrafts();
  const key = keyOf(playerId, place);
  const held = drafts.get(key) ?? '';
  const earlier = givenBack.get(key) ?? '';
  const back = joined(earlier, words);
  givenBack.set(key, back);
  keepDraft(playerId, place, joined(back, held.slice(earlier.length).trimStart()));
  for (const show of fields) show();
}

/** Told when something has been given back to some field. */
export function onGivenBack(show: () => void): () => void {
  fields.add(show);
  return () => void fields.delete(show);
}

/** With an account goes all that was begun in its name. */
export async function dropDraftsOf(playerId: string): Promise<void> {
  await readDrafts();
  for (const key of drafts.keys()) if (key.startsWith(keyOf(playerId, ''))) drafts.delete(key);
  await keepDrafts();
}
