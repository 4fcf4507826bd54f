/**
 * Checks the address once, on loading: `?gallery=1` counts, `?gallery2` doesn't.
 */
export const galleryAsked: boolean = /[#?&]gallery\b/.test(window.location.href);
