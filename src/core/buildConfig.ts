import { defaultFacebookAppId, defaultGoogleClientId, defaultServiceAddress } from '../platform/buildDefaults';

const withoutSlash = (address: string) => address.replace(/\/+$/, '');

export const API_HOST = withoutSlash(process.env.EXPO_PUBLIC_API_BASE || defaultServiceAddress);

const SOCKET_HOST = API_HOST.replace(/^http/, 'ws');
export const WS_HOST = `${SOCKET_HOST}/ws`;
/** WebSocket for the matches that the service runs. Its message types begin with "og_". */
export const OG_URL = `${SOCKET_HOST}/ws/og`;

/** If false, the app loads no data at launch and shows the same screen as during maintenance. */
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

/** Page that the link to a shared profile opens. */
export const PROFILE_PAGE_URL = `${SITE_HOST}/profile.html`;

/** Address where builds that update themselves look for a newer version. They do so only if it begins with https. */
export const UPDATE_MANIFEST_URL = `${withoutSlash(process.env.EXPO_PUBLIC_UPDATE_BASE || SITE_HOST)}/app/android/latest.json`;

/** If an id is empty, signing in with that provider isn't possible. The button then only shows a message. */
export const GOOGLE_WEB_CLIENT_ID: string = process.env.EXPO_PUBLIC_GOOGLE_WEB_CLIENT_ID || defaultGoogleClientId;
export const FACEBOOK_APP_ID: string = process.env.EXPO_PUBLIC_FACEBOOK_APP_ID || defaultFacebookAppId;
