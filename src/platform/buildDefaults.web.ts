/** The local service serves the page itself, and its account chooser needs no registration anywhere. */
export const defaultServiceAddress = window.location.origin;
export const defaultGoogleClientId = 'local-google';
export const defaultFacebookAppId = 'local-facebook';
