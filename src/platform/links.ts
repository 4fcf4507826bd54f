import { Linking } from 'react-native';

/** Rejects if no app on the phone can open the page. */
export async function openWebPage(address: string): Promise<void> {
  await Linking.openURL(address);
}

export async function openAppSettings(): Promise<void> {
  await Linking.openSettings();
}

/** Opens the phone's notification settings for this app. */
export async function openNotificationSettings(packageName: string): Promise<void> {
  await Linking.sendIntent('android.settings.APP_NOTIFICATION_SETTINGS', [
    { key: 'android.provider.extra.APP_PACKAGE', value: packageName },
  ]);
}
