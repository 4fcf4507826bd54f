/** What the build settings fall back to on a phone: nothing, since a phone can't guess where its service is. */
export const defaultServiceAddress = '';
export const defaultGoogleClientId = '';
export const defaultFacebookAppId = '';
