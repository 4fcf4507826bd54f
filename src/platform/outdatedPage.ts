/** On a phone all code is part of the app. */
export const reloadOutdatedPage = async (): Promise<void> => {};
