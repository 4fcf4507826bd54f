/** Fallbacks for the build settings. They are empty because a phone can't guess where its service is. */
export const defaultServiceAddress = '';
export const defaultGoogleClientId = '';
export const defaultFacebookAppId = '';
