import { permissions } from '../platform/permissions';
import { type PhotoSource, type PickedFile, photoPickers } from '../platform/photoPickers';
import { AppAlert } from './alert';
import { toStringOrDefault } from './lookup';
import { explainDeniedPermission } from './permissionHint';
import { addFileScheme, type PhotoUploadResponse, type PickedPhoto } from './service/http';
import { refusalOf } from './service/refusal';
import { useAppStore } from './store';
import { checkFailedChange, profileResponseReceiver } from './store/ownProfile';
import { trackPhotoUpload } from './store/uploads';

export interface PhotoPickerOptions {
  /** Asks for a round portrait. Not every picker lets the player crop one. */
  circle?: boolean;
  title?: string;
  /** Maximum width and height in pixels. */
  maxSize?: number;
}

const SOURCES: { source: PhotoSource; text: string; closed: string }[] = [
  { source: 'gallery', text: 'Galeri', closed: 'Galeri açılamadı. Tekrar dene.' },
  { source: 'camera', text: 'Kamera', closed: 'Kamera açılamadı. Tekrar dene.' },
];

/** Lets the player choose a photo. Resolves to null if they end up with none, and never rejects. */
export function pickProfilePhoto({
  circle,
  title,
  maxSize = 1600,
}: PhotoPickerOptions = {}): Promise<PickedPhoto | null> {
  return new Promise((resolve) => {
    const cancel = () => resolve(null);
    const pick = async ({ source, closed }: (typeof SOURCES)[number]) => {
      // Phones may end the app while their camera is open, and the photo is lost. The next start then tells the player.
      const upload = trackPhotoUpload(useAppStore);
      try {
        resolve(await pickFrom(source, circle === true, maxSize));
      } catch {
        AppAlert.alert('Fotoğraf', closed);
        cancel();
      } finally {
        upload.end();
      }
    };
    AppAlert.alert(
      title || 'Fotoğraf seç',
      'Kaynak seç',
      [
        ...SOURCES.map((from) => ({ text: from.text, onPress: () => void pick(from) })),
        { text: 'İptal', style: 'cancel', onPress: cancel },
      ],
      { onDismiss: cancel },
    );
  });
}

async function pickFrom(source: PhotoSource, circle: boolean, maxSize: number): Promise<PickedPhoto | null> {
  // Ask for the permission here. A picker reports a refusal like any other error, so the player would be told that the
  // camera couldn't be opened.
  const answer = source === 'camera' ? await permissions.request('camera') : 'granted';
  if (answer === 'never') explainDeniedPermission('Kamera');
  if (answer !== 'granted') return null;
  let failure: unknown;
  for (const open of photoPickers) {
    try {
      const file = await open(source, circle, maxSize);
      return file && normalizePicked(file);
    } catch (error) {
      if (isCancel(error)) return null;
      failure ??= error;
    }
  }
  throw failure;
}

function isCancel(error: unknown): boolean {
  const { code, message } = (error ?? {}) as { code?: unknown; message?: unknown };
  return code === 'E_PICKER_CANCELLED' || toStringOrDefault(message || code).includes('cancelled');
}

const ENDINGS = ['png', 'webp', 'gif'];

/** Gives a picked file a type and an extension that match. Null if it has no address. */
export function normalizePicked(file: PickedFile): PickedPhoto | null {
  const path = file.path || file.uri;
  if (!path) return null;
  const mime = (file.mime || file.type || '').toLowerCase();
  const ending = ENDINGS.find((one) => mime.includes(one));
  const name = (file.fileName || `photo_${Date.now()}`).replace(/\.[^.]*$/, '');
  return { uri: addFileScheme(path), type: `image/${ending ?? 'jpeg'}`, fileName: `${name}.${ending ?? 'jpg'}` };
}

/** Returns the text for a player whose upload failed. `code` is the service's error code. */
export function uploadErrorMessage(code?: string, status?: number): string {
  switch (code) {
    case 'gallery_full':
      return 'Galeri dolu (en fazla 24 fotoğraf).';
    case 'invalid_image':
      return 'Sadece JPG/PNG/WebP yükleyebilirsin.';
    case 'file_too_large':
      return 'Fotoğraf çok büyük. Daha küçük bir foto dene.';
    case 'avatar_required':
    case 'photo_required':
      return 'Dosya gönderilemedi. Tekrar dene.';
  }
  if (code === 'unauthorized' || status === 401) return 'Oturum süresi dolmuş. Yeniden giriş yap.';
  if (code === 'upload_failed') return 'Sunucu yüklemeyi kabul etmedi. Tekrar dene.';
  return 'Fotoğraf yüklenemedi. Tekrar dene.';
}

/**
 * Uploads a picked photo, applies the response to the profile and returns it. If the upload fails, tells the player and
 * returns null. An upload can take two minutes. If the player has signed out by then, only returns null.
 */
export async function uploadPhoto(
  send: (photo: PickedPhoto) => Promise<PhotoUploadResponse>,
  photo: PickedPhoto,
): Promise<PhotoUploadResponse | null> {
  const { applyResponse, isStillSignedIn } = profileResponseReceiver();
  const upload = trackPhotoUpload(useAppStore);
  try {
    // Unless the service refused the photo, it may have arrived even though the upload failed. Check that first, or the
    // player would be asked to send it again.
    const answer = await send(photo).catch((error) => checkFailedChange(error, upload.hasArrived));
    return applyResponse(answer) ? answer : null;
  } catch (error) {
    if (!isStillSignedIn()) return null;
    const refusal = refusalOf(error);
    AppAlert.alert('Yüklenemedi', uploadErrorMessage(refusal?.text, refusal?.status));
    return null;
  } finally {
    upload.end();
  }
}
