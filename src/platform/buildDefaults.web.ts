/**
 * Fallbacks for three of the build settings. The local service serves the page itself, and its accounts need no
 * registered ids.
 */
export const defaultServiceAddress = window.location.origin;
export const defaultGoogleClientId = 'local-google';
export const defaultFacebookAppId = 'local-facebook';
