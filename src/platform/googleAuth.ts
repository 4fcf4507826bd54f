const library = () =>
  require('@react-native-google-signin/google-signin') as typeof import('@react-native-google-signin/google-signin');

export type GoogleSignInAnswer = { success: true; idToken: string | null } | { success: false };
export type GoogleSignInTrouble = 'cancelled' | 'in progress' | 'other';

export const googleAuth = {
  configure: (webClientId: string): void => library().GoogleSignin.configure({ webClientId }),
  /** Lets the phone offer to update Google Play services, and rejects if they are unavailable. */
  async checkPlayServices(): Promise<void> {
    await library()
      .GoogleSignin.hasPlayServices({ showPlayServicesUpdateDialog: true })
      .catch((error: { code?: string }) => {
        // Callers look for the code in the error's message, where the library doesn't put it.
        throw Object.assign(new Error(error.code ?? 'PLAY_SERVICES_NOT_AVAILABLE'), { code: error.code });
      });
  },
  async signIn(): Promise<GoogleSignInAnswer> {
    const answer = await library().GoogleSignin.signIn();
    return answer.type === 'success' ? { success: true, idToken: answer.data.idToken } : { success: false };
  },
  async signOut(): Promise<void> {
    await library().GoogleSignin.signOut();
  },
  troubleOf(error: unknown): GoogleSignInTrouble {
    const { statusCodes } = library();
    const code = (error as { code?: unknown } | null)?.code;
    if (code === statusCodes.SIGN_IN_CANCELLED) return 'cancelled';
    return code === statusCodes.IN_PROGRESS ? 'in progress' : 'other';
  },
};
