import { AppAlert } from '../alert';
import { PersistedList } from './persistedList';
import type { User } from './records';
import { stillSignedInGuard } from './staleResponses';
import type { Store } from './storeTypes';

/** A photo that the player is choosing or uploading. */
interface Upload {
  userId: string;
  id: string;
  /** Addresses of the player's photos before the upload. */
  before: string[];
}

const uploads = new PersistedList<Upload>('@pavra/uploads_v1');
/** Ids of the uploads that this run of the app has started. The code that started them also handles their failure. */
const idsOfThisRun = new Set<string>();

const photosOf = ({ avatarUrl, pendingAvatar = '', photos, pendingPhotos = [] }: User) =>
  [avatarUrl, pendingAvatar, ...photos, ...pendingPhotos].filter((address) => address !== '');

/**
 * Call this before the player picks a photo, and again when the app uploads it to their profile. Call `end` once that
 * is over, whatever the result.
 */
export function trackPhotoUpload({ getState }: Store) {
  const { user } = getState();
  const upload: Upload = { userId: user.id, id: `${Date.now()}-${Math.random()}`, before: photosOf(user) };
  idsOfThisRun.add(upload.id);
  void uploads.change((all) => [...all, upload]);
  return {
    /** Whether the player has a photo that they didn't have before. */
    hasArrived: (currentUser: User) => hasNewPhoto(currentUser, upload),
    end: () => void uploads.change((all) => all.filter(({ id }) => id !== upload.id)),
  };
}

const hasNewPhoto = (user: User, { before }: Upload) => photosOf(user).some((address) => !before.includes(address));

/**
 * If the app ended while the player was picking or uploading a photo, tells them that it hasn't arrived, unless their
 * profile has a new photo. Android may end the app while the camera is open, for example. Call this once the player's
 * own record has been loaded.
 */
export async function explainLostUploads({ getState }: Store): Promise<void> {
  const isStillSignedIn = stillSignedInGuard();
  const left = (await uploads.of(getState().user.id)).filter(({ id }) => !idsOfThisRun.has(id));
  if (left.length === 0 || !isStillSignedIn()) return;
  void uploads.change((all) => all.filter(({ id }) => !left.some((one) => one.id === id)));
  if (left.some((upload) => !hasNewPhoto(getState().user, upload))) {
    AppAlert.alert('Yüklenemedi', 'Uygulama kapandığı için son fotoğrafın yüklenemedi. Tekrar dene.');
  }
}
