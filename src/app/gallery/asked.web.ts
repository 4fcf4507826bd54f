export const galleryAsked: boolean = /[#?&]gallery\b/.test(window.location.href);
/** What stands behind it in the address: /#gallery&game=renk */
export const galleryParams: Partial<Record<string, string>> = Object.fromEntries(
  new URLSearchParams(window.location.hash.slice(1)),
);
