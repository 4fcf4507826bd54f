import { Linking } from 'react-native';

/** Fails when no app on the phone can show the page. */
export async function openWebPage(address: string): Promise<void> {
  await Linking.openURL(address);
}

export async function openAppSettings(): Promise<void> {
  await Linking.openSettings();
}

/** The page of the phone's settings where this app's notifications are allowed. */
export async function openNotificationSettings(packageName: string): Promise<void> {
  await Linking.sendIntent('android.settings.APP_NOTIFICATION_SETTINGS', [
    { key: 'android.provider.extra.APP_PACKAGE', value: packageName },
  ]);
}
