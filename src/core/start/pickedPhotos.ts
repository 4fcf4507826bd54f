import { dropPickedFiles } from '../../platform/photoPickers';
import { unsentMessages } from '../store/chats/unsent';

/**
 * Every photo that was picked stays on the phone as a file, for whoever has it next, too. Call it when nobody is picking one:
 * at the start, and when a player leaves.
 */
export async function clearPickedPhotos(): Promise<void> {
  const unsent = await unsentMessages.all();
  if (unsent.some(({ photo }) => photo)) return;
  try {
    dropPickedFiles();
  } catch {
    // The next start tries again.
  }
}
