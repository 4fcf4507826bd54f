import { pointToSettings } from '../core/permissionHint';
import { type Permission, permissions } from '../platform/permissions';

type Asked = Exclude<Permission, 'notifications'>;
type Context = 'call' | 'table';

const LABEL: Record<Asked, string> = { microphone: 'Mikrofon', camera: 'Kamera' };

const REASON = {
  call: 'Görüşmede karşı tarafın seni duyabilmesi için mikrofon iznine ihtiyaç var. Yalnız görüşme sırasında kullanılır.',
  table: 'Masada sesli konuşabilmen için mikrofon iznine ihtiyaç var. Yalnız sesli sohbet açıkken kullanılır.',
  camera: 'Görüntülü görüşmede karşı tarafın seni görebilmesi için kamera iznine ihtiyaç var.',
};
const USE = 'Uygulama yalnız görüşme sırasında kullanır.';

async function ask(permission: Asked, message: string): Promise<boolean> {
  try {
    if (await permissions.check(permission)) return true;
    const answer = await permissions.request(permission, { title: `${LABEL[permission]} izni`, message });
    if (answer === 'never') pointToSettings(LABEL[permission], USE);
    return answer === 'granted';
  } catch {
    return false;
  }
}

export async function ensureCallPermissions(video: boolean, context: Context = 'call') {
  const mic = await ask('microphone', REASON[context]);
  return { mic, camera: mic && video && (await ask('camera', REASON.camera)) };
}

/** Asks nothing of the player. */
export const hasCameraPermission = (): Promise<boolean> => permissions.check('camera').catch(() => false);
