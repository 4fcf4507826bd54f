/** What the player has chosen on this phone. A switch that is missing counts as on. */
export interface AppPrefs {
  vibrate: boolean;
  sound: boolean;
  gameSound: boolean;
  music: boolean;
  push: boolean;
  msgNotif: boolean;
  followNotif: boolean;
  profileViewNotif: boolean;
  hideAge: boolean;
  hideOnline: boolean;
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
