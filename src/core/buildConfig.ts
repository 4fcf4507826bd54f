import { defaultFacebookAppId, defaultGoogleClientId, defaultServiceAddress } from '../platform/buildDefaults';

const withoutSlash = (address: string) => address.replace(/\/+$/, '');

export const API_HOST = withoutSlash(process.env.EXPO_PUBLIC_API_BASE || defaultServiceAddress);

const SOCKET_HOST = API_HOST.replace(/^http/, 'ws');
export const WS_HOST = `${SOCKET_HOST}/ws`;
/** Online games: the matches that the service plays. Their messages begin with "og_". */
export const OG_URL = `${SOCKET_HOST}/ws/og`;

/** False closes the app to players: it asks nothing of the service and shows that it can't be reached. */
export const SERVER_AVAILABLE: boolean = true;
export const OKEY_MODE_ENABLED: boolean = true;

const SITE_HOST = withoutSlash(process.env.EXPO_PUBLIC_SITE_BASE || API_HOST);

export const LEGAL_URLS = {
  terms: `${SITE_HOST}/kullanim-sartlari/`,
  community: `${SITE_HOST}/topluluk-kurallari/`,
  privacy: `${SITE_HOST}/gizlilik/`,
  kvkk: `${SITE_HOST}/kvkk/`,
  childSafety: `${SITE_HOST}/cocuk-guvenligi/`,
  purchase: `${SITE_HOST}/satin-alma-kosullari/`,
  dataDeletion: `${SITE_HOST}/veri-silme/`,
  hub: `${SITE_HOST}/yasal/`,
};

/** Where a shared profile leads those who don't have the app. */
export const PROFILE_PAGE = `${SITE_HOST}/profile.html`;

/** Where builds that no store has installed learn of newer ones. It is read from an https address only. */
export const UPDATE_MANIFEST_URL = `${withoutSlash(process.env.EXPO_PUBLIC_UPDATE_BASE || SITE_HOST)}/app/android/latest.json`;

/** Empty means that the build offers no sign-in with this provider. */
export const GOOGLE_WEB_CLIENT_ID: string = process.env.EXPO_PUBLIC_GOOGLE_WEB_CLIENT_ID || defaultGoogleClientId;
export const FACEBOOK_APP_ID: string = process.env.EXPO_PUBLIC_FACEBOOK_APP_ID || defaultFacebookAppId;
