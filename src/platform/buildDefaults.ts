/** Fallbacks for three of the build settings. They are empty because a phone can't guess any of them. */
export const defaultServiceAddress = '';
export const defaultGoogleClientId = '';
export const defaultFacebookAppId = '';
