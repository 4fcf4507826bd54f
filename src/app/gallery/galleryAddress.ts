/** Whether the gallery of widgets was requested. It has an address, which only a browser can open. */
export const isGalleryRequested: boolean = false;
export const galleryParams: Partial<Record<string, string>> = {};
