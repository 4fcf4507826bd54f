// biome-ignore lint/correctness/useReactNativePlatformComponents: the browser has a file of its own
import { type Permission as AndroidPermission, PermissionsAndroid } from 'react-native';

export type Permission = 'microphone' | 'headset' | 'camera' | 'notifications';
/** "never" means that the phone won't ask again, or that the player closed its first dialog without an answer. */
export type PermissionAnswer = 'granted' | 'denied' | 'never';

const ANDROID_PERMISSIONS: Record<Permission, AndroidPermission> = {
  microphone: 'android.permission.RECORD_AUDIO',
  headset: 'android.permission.BLUETOOTH_CONNECT',
  camera: 'android.permission.CAMERA',
  notifications: 'android.permission.POST_NOTIFICATIONS',
};

export const permissions = {
  check: (permission: Permission): Promise<boolean> => PermissionsAndroid.check(ANDROID_PERMISSIONS[permission]),
  /** `reason` is shown before the phone's own dialog if the player has refused once. */
  async request(permission: Permission, reason?: { title: string; message: string }): Promise<PermissionAnswer> {
    const answer = await PermissionsAndroid.request(
      ANDROID_PERMISSIONS[permission],
      reason && { ...reason, buttonPositive: 'Tamam' },
    );
    if (answer === 'never_ask_again') return 'never';
    return answer === 'granted' ? 'granted' : 'denied';
  },
};
