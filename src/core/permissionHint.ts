import { openAppSettings } from '../platform/links';
import { AppAlert } from './alert';

/**
 * Points the player to the phone's settings. Use this for a permission that was denied for good, because the phone no
 * longer asks for it.
 */
export function explainDeniedPermission(permission: string, use = ''): void {
  AppAlert.alert(
    `${permission} izni kapalı`,
    `${permission} iznini telefonun ayarlarından açman gerekiyor. ${use}`.trim(),
    [
      { text: 'Vazgeç', style: 'cancel' },
      { text: 'Ayarları aç', onPress: () => void openAppSettings().catch(() => undefined) },
    ],
  );
}
