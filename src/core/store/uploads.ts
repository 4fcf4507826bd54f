import { AppAlert } from '../alert';
import { KeptList } from './keptList';
import { stillPlaying } from './lateAnswers';
import type { User } from './records';
import type { Store } from './storeTypes';

/** A photo of the player's that is on its way. */
interface Upload {
  userId: string;
  id: string;
  /** The player's photos until then. */
  before: string[];
}

const uploads = new KeptList<Upload>('@pavra/uploads_v1');
/** Those of this run of the app get their answer where they were sent. */
const ofThisRun = new Set<string>();

const photosOf = ({ avatarUrl, pendingAvatar = '', photos, pendingPhotos = [] }: User) =>
  [avatarUrl, pendingAvatar, ...photos, ...pendingPhotos].filter((address) => address !== '');

/** Call it as a photo is chosen, and as it goes out; `end` once its player has an answer. */
export function beginUpload({ getState }: Store) {
  const { user } = getState();
  const upload: Upload = { userId: user.id, id: `${Date.now()}-${Math.random()}`, before: photosOf(user) };
  ofThisRun.add(upload.id);
  void uploads.change((all) => [...all, upload]);
  return {
    /** Whether the player has a photo that they didn't have before. */
    hasArrived: (now: User) => isNew(now, upload),
    end: () => void uploads.change((all) => all.filter(({ id }) => id !== upload.id)),
  };
}

const isNew = (user: User, { before }: Upload) => photosOf(user).some((address) => !before.includes(address));

/**
 * Whoever closed the app on a photo, or had it ended behind the camera, would believe that it arrived. Call it once the
 * player's own record is known.
 */
export async function tellOfLostUploads({ getState }: Store): Promise<void> {
  const isHere = stillPlaying();
  const left = (await uploads.of(getState().user.id)).filter(({ id }) => !ofThisRun.has(id));
  if (left.length === 0 || !isHere()) return;
  void uploads.change((all) => all.filter(({ id }) => !left.some((one) => one.id === id)));
  if (left.some((upload) => !isNew(getState().user, upload))) {
    AppAlert.alert('Yüklenemedi', 'Uygulama kapandığı için son fotoğrafın yüklenemedi. Tekrar dene.');
  }
}
