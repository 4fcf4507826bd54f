/** Whether to show the gallery of widgets. Phones never do, because only a browser can open the gallery's address. */
export const isGalleryRequested: boolean = false;
export const galleryParams: Partial<Record<string, string>> = {};
