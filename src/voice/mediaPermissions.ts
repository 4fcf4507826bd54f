import { pointToSettings } from '../core/permissionHint';
import { androidLevel } from '../platform/deviceProfile';
import { type Permission, permissions } from '../platform/permissions';

type Asked = Extract<Permission, 'microphone' | 'camera'>;
type Context = 'call' | 'table';

const LABEL: Record<Asked, string> = { microphone: 'Mikrofon', camera: 'Kamera' };

const REASON = {
  call: 'Görüşmede karşı tarafın seni duyabilmesi için mikrofon iznine ihtiyaç var. Yalnız görüşme sırasında kullanılır.',
  table: 'Masada sesli konuşabilmen için mikrofon iznine ihtiyaç var. Yalnız sesli sohbet açıkken kullanılır.',
  camera: 'Görüntülü görüşmede karşı tarafın seni görebilmesi için kamera iznine ihtiyaç var.',
};
const USE = 'Uygulama yalnız görüşme sırasında kullanır.';
/** The first Android that lets voices reach a Bluetooth headset only with a right of its own. */
const HEADSET_ANDROID = 31;

async function ask(permission: Asked, message: string, byHand = true): Promise<boolean> {
  try {
    if (await permissions.check(permission)) return true;
    const answer = await permissions.request(permission, { title: `${LABEL[permission]} izni`, message });
    if (answer === 'never' && byHand) pointToSettings(LABEL[permission], USE);
    if (answer !== 'granted') return false;
    // Once, and whatever the answer: without it the phone's own speaker serves.
    if (permission === 'microphone' && androidLevel() >= HEADSET_ANDROID) {
      await permissions.request('headset').catch(() => undefined);
    }
    return true;
  } catch {
    return false;
  }
}

/** Whoever has refused for good is pointed to the phone's settings, but only where their own tap has led here. */
export async function ensureCallPermissions(video: boolean, context: Context = 'call', byHand = true) {
  const mic = await ask('microphone', REASON[context], byHand);
  return { mic, camera: mic && video && (await ask('camera', REASON.camera)) };
}

/** These two ask nothing of the player. */
export const hasCameraPermission = (): Promise<boolean> => permissions.check('camera').catch(() => false);
export const hasMicrophonePermission = (): Promise<boolean> => permissions.check('microphone').catch(() => false);
