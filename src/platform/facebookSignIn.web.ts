let account: string | null = null;

/** The browser's accounts are made up; only the local service takes their tokens. */
export const facebookSignIn = {
  initialise: (_appId: string): void => undefined,
  logOut(): void {
    account = null;
  },
  async logIn(_permissions: string[]): Promise<boolean> {
    const { chooseAccount } = await import('./accountChooser');
    account = await chooseAccount('Facebook');
    return account !== null;
  },
  accessToken: async (): Promise<string | null> => (account ? `local-facebook:${account}` : null),
};
