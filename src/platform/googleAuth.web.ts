/*
 * Signs in without Google: the address picked in `accountChooser` becomes the token, and the other
 * operations are idle.
 */
import type { GoogleSignInAnswer, GoogleSignInTrouble } from './googleAuth';

export type { GoogleSignInAnswer, GoogleSignInTrouble };

/** Accounts are fictional in the browser; only the local service accepts their tokens. */
export const googleAuth = {
  configure: (_webClientId: string): void => undefined,
  checkPlayServices: async (): Promise<void> => undefined,
  async signIn(): Promise<GoogleSignInAnswer> {
    const { chooseAccount } = await import('./accountChooser');
    const email = await chooseAccount('Google');
    return email ? { success: true, idToken: `local-google:${email}` } : { success: false };
  },
  signOut: async (): Promise<void> => undefined,
  troubleOf: (_error: unknown): GoogleSignInTrouble => 'other',
};
