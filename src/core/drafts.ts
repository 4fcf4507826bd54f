import { unencryptedStore } from '../platform/unencryptedStore';
import { isRecord } from './lookup';

const DRAFTS_KEY = '@pavra/drafts_v1';

/** Input that has to survive a restart, such as unsent text, by player and field. */
const drafts = new Map<string, string>();
const keyOf = (playerId: string, field: string) => `${playerId}|${field}`;

/** Text that was returned to a field after it failed to send. Removed once the draft no longer begins with it. */
const restored = new Map<string, string>();

const listeners = new Set<() => void>();

let reading: Promise<void> | undefined;

/** Loads the drafts saved by an earlier run of the app. */
export function loadDrafts(): Promise<void> {
  reading ??= (async () => {
    const stored: unknown = JSON.parse((await unencryptedStore.get(DRAFTS_KEY)) ?? 'null');
    for (const [key, text] of Object.entries(isRecord(stored) ? stored : {})) {
      if (!drafts.has(key)) drafts.set(key, String(text));
    }
  })().catch(() => undefined);
  return reading;
}

async function saveDrafts(): Promise<void> {
  await loadDrafts();
  await unencryptedStore.set(DRAFTS_KEY, JSON.stringify(Object.fromEntries(drafts)));
}

export const draftOf = (playerId: string, field: string): string | undefined => drafts.get(keyOf(playerId, field));

export function keepDraft(playerId: string, field: string, text: string): void {
  const key = keyOf(playerId, field);
  if (!text.startsWith(restored.get(key) ?? '')) restored.delete(key);
  if (text) drafts.set(key, text);
  else if (!drafts.delete(key)) return;
  void saveDrafts();
}

const joinTexts = (...texts: string[]) => texts.filter(Boolean).join(' ');

/**
 * Puts the text of an unsent message back into its text field. The text goes before anything that the player has typed
 * there. If this run of the app has already put other texts back, the new one goes after them, unless the player has
 * changed them.
 */
export async function addToDraft(playerId: string, field: string, text: string): Promise<void> {
  await loadDrafts();
  const key = keyOf(playerId, field);
  const currentDraft = drafts.get(key) ?? '';
  const earlier = restored.get(key) ?? '';
  const returned = joinTexts(earlier, text);
  restored.set(key, returned);
  keepDraft(playerId, field, joinTexts(returned, currentDraft.slice(earlier.length).trimStart()));
  for (const listener of listeners) listener();
}

/** Calls `listener` whenever text is returned to a draft, until the returned function is called. */
export function onAddedToDraft(listener: () => void): () => void {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

/** Deletes all drafts of a player whose account is deleted. */
export async function dropDraftsOf(playerId: string): Promise<void> {
  await loadDrafts();
  for (const key of drafts.keys()) if (key.startsWith(keyOf(playerId, ''))) drafts.delete(key);
  await saveDrafts();
}
