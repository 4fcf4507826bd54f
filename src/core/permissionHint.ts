import { openAppSettings } from '../platform/links';
import { AppAlert } from './alert';

/** Once a player has refused a permission for good, the phone asks no more and only its settings help. */
export function pointToSettings(permission: string, use = ''): void {
  AppAlert.alert(
    `${permission} izni kapalı`,
    `${permission} iznini telefonun ayarlarından açman gerekiyor. ${use}`.trim(),
    [
      { text: 'Vazgeç', style: 'cancel' },
      { text: 'Ayarları aç', onPress: () => void openAppSettings().catch(() => undefined) },
    ],
  );
}
