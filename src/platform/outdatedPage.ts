/** Does nothing, because a phone's app contains all of its code. */
export const reloadOutdatedPage = async (): Promise<void> => {};
