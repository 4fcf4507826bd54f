/** For a page, the window is the whole display. */
export const getScreenHeight = (): number => window.innerHeight;
