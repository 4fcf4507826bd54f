/** Whether to show the gallery of widgets. Always false here, because only a browser can open the gallery's address. */
export const isDevGalleryRequested: boolean = false;
export const devGalleryParams: Partial<Record<string, string>> = {};
