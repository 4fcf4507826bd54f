let account: string | null = null;

/** Accounts are fictional in the browser; only the local service accepts their tokens. */
export const facebookAuth = {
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
