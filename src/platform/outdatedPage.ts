/** A phone's app contains all of its code, so nothing can be outdated. */
export const reloadOutdatedPage = async (): Promise<void> => {};
