import { dropPickedFiles } from '../../platform/photoPickers';
import { unsentMessages } from '../store/chats/unsent';

/**
 * Deletes the photos that the pickers have left in the app's folders. They would otherwise stay on the phone for its
 * next player. Keeps all of them while a chat still has an unsent photo. Call this when nobody can be picking a photo:
 * at launch, and when a player leaves.
 */
export async function clearPickedPhotos(): Promise<void> {
  const unsent = await unsentMessages.all();
  if (unsent.some(({ photo }) => photo)) return;
  try {
    dropPickedFiles();
  } catch {
    // The next call tries again.
  }
}
