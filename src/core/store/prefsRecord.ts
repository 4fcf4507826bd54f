/**
 * Notification switches that the service stores for the account, so they apply on every phone. `push` and `msgNotif`
 * apply only to this phone.
 */
export const NOTIFY_PREFS = ['followNotif', 'profileViewNotif'] as const;
export type NotifyPref = (typeof NOTIFY_PREFS)[number];
/** Switches that hide details of the player from others. The service stores them for the account. */
export const PRIVACY_PREFS = ['hideAge', 'hideOnline'] as const;
export type PrivacyPref = (typeof PRIVACY_PREFS)[number];

/** Most of the app's settings on this phone. Those that aren't stored yet have the values in `DEFAULT_PREFS`. */
export interface AppPrefs extends Record<NotifyPref | PrivacyPref, boolean> {
  vibrate: boolean;
  sound: boolean;
  gameSound: boolean;
  music: boolean;
  push: boolean;
  msgNotif: boolean;
  /** Language of the translated texts: "tr", "de", "en", "ru" or "ar". Most texts are only in Turkish. */
  locale: string;
  /** Version of the onboarding that the player saw last. */
  onboardingSeen: string;
}

export const DEFAULT_PREFS: AppPrefs = {
  vibrate: true,
  sound: true,
  gameSound: true,
  music: true,
  push: true,
  msgNotif: true,
  followNotif: true,
  profileViewNotif: true,
  hideAge: false,
  hideOnline: false,
  locale: 'tr',
  onboardingSeen: '',
};
