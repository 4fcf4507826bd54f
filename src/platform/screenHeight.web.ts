/** For a page, the window is the whole display. */
export const screenHeight = (): number => window.innerHeight;
