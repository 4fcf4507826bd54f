/** The service keeps these switches for the account, so that they hold on every phone. They say what it tells the player. */
export const NOTIFY_PREFS = ['followNotif', 'profileViewNotif'] as const;
export type NotifyPref = (typeof NOTIFY_PREFS)[number];
/** It keeps these too. They say what it tells others of the player. */
export const PRIVACY_PREFS = ['hideAge', 'hideOnline'] as const;
export type PrivacyPref = (typeof PRIVACY_PREFS)[number];

/** What the player has chosen on this phone. A switch that is missing counts as on. */
export interface AppPrefs extends Record<NotifyPref | PrivacyPref, boolean> {
  vibrate: boolean;
  sound: boolean;
  gameSound: boolean;
  music: boolean;
  push: boolean;
  msgNotif: boolean;
  /** Language of the texts: "tr", "de", "en", "ru" or "ar". */
  locale: string;
  /** The onboarding version that the player last went through. */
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
