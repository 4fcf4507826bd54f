/** Whether to show the gallery of widgets. Phones never do, because only a browser can open the gallery's address. */
export const isDevGalleryRequested: boolean = false;
export const devGalleryParams: Partial<Record<string, string>> = {};
