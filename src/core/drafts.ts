import { plainStore } from '../platform/plainStore';
import { isRecord } from './lookup';

const DRAFTS_KEY = '@pavra/drafts_v1';

/** Text that players have typed but not sent, by player and text field. */
const drafts = new Map<string, string>();
const keyOf = (playerId: string, place: string) => `${playerId}|${place}`;

/** Text returned to each field that is still at its beginning. */
const restored = new Map<string, string>();

const fields = new Set<() => void>();

let reading: Promise<void> | undefined;

/** Loads the drafts saved by an earlier run of the app. */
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
  if (!words.startsWith(restored.get(key) ?? '')) restored.delete(key);
  if (words) drafts.set(key, words);
  else if (!drafts.delete(key)) return;
  void keepDrafts();
}

const joined = (...words: string[]) => words.filter(Boolean).join(' ');

/**
 * Puts a message that failed to send back into its draft, after those returned earlier and ahead of anything typed
 * since.
 */
export async function restoreDraft(playerId: string, place: string, words: string): Promise<void> {
  await readDrafts();
  const key = keyOf(playerId, place);
  const held = drafts.get(key) ?? '';
  const earlier = restored.get(key) ?? '';
  const back = joined(earlier, words);
  restored.set(key, back);
  keepDraft(playerId, place, joined(back, held.slice(earlier.length).trimStart()));
  for (const show of fields) show();
}

/** Calls `show` whenever text is returned to a draft, until the returned function is called. */
export function onDraftRestored(show: () => void): () => void {
  fields.add(show);
  return () => void fields.delete(show);
}

/** Deletes all drafts of a player whose account is deleted. */
export async function dropDraftsOf(playerId: string): Promise<void> {
  await readDrafts();
  for (const key of drafts.keys()) if (key.startsWith(keyOf(playerId, ''))) drafts.delete(key);
  await keepDrafts();
}
