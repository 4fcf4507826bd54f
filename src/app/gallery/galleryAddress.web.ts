export const isDevGalleryRequested: boolean = /[#?&]gallery\b/.test(window.location.href);
/** The parameters in the gallery's address, such as `game` in /#gallery&game=renk */
export const devGalleryParams: Partial<Record<string, string>> = Object.fromEntries(
  new URLSearchParams(window.location.hash.slice(1)),
);
