export const galleryAsked: boolean = /[#?&]gallery\b/.test(window.location.href);
/** The parameters that follow it in the address, such as /#gallery&game=renk */
export const galleryParams: Partial<Record<string, string>> = Object.fromEntries(
  new URLSearchParams(window.location.hash.slice(1)),
);
