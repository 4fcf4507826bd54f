import { explainDeniedPermission } from '../core/permissionHint';
import { getAndroidApiLevel } from '../platform/deviceProfile';
import { type Permission, permissions } from '../platform/permissions';

type MediaPermission = Extract<Permission, 'microphone' | 'camera'>;
type Context = 'call' | 'table';

const LABEL: Record<MediaPermission, string> = { microphone: 'Mikrofon', camera: 'Kamera' };

const REASON = {
  call: 'Görüşmede karşı tarafın seni duyabilmesi için mikrofon iznine ihtiyaç var. Yalnız görüşme sırasında kullanılır.',
  table: 'Masada sesli konuşabilmen için mikrofon iznine ihtiyaç var. Yalnız sesli sohbet açıkken kullanılır.',
  camera: 'Görüntülü görüşmede karşı tarafın seni görebilmesi için kamera iznine ihtiyaç var.',
};
const USE_TEXT = 'Uygulama yalnız görüşme sırasında kullanır.';
/** From this API level on, sending voices to a Bluetooth headset needs a permission of its own. */
const HEADSET_API_LEVEL = 31;

async function requestPermission(permission: MediaPermission, message: string, byHand = true): Promise<boolean> {
  try {
    if (await permissions.check(permission)) return true;
    const answer = await permissions.request(permission, { title: `${LABEL[permission]} izni`, message });
    if (answer === 'never' && byHand) explainDeniedPermission(LABEL[permission], USE_TEXT);
    if (answer !== 'granted') return false;
    // The response doesn't matter: without this permission, the player can talk, but not through a Bluetooth headset.
    if (permission === 'microphone' && getAndroidApiLevel() >= HEADSET_API_LEVEL) {
      await permissions.request('headset').catch(() => undefined);
    }
    return true;
  } catch {
    return false;
  }
}

/**
 * Requests the microphone and, for video, the camera. Players who have permanently refused the microphone are pointed
 * to the phone's settings, but only if their own tap has led here (`byHand`).
 */
export async function ensureCallPermissions(video: boolean, context: Context = 'call', byHand = true) {
  const mic = await requestPermission('microphone', REASON[context], byHand);
  return { mic, camera: mic && video && (await requestPermission('camera', REASON.camera)) };
}

/** These two functions check a permission without asking the player. */
export const hasCameraPermission = (): Promise<boolean> => permissions.check('camera').catch(() => false);
export const hasMicrophonePermission = (): Promise<boolean> => permissions.check('microphone').catch(() => false);
