/** For a page, the display ends at the edge of its window. */
export const screenHeight = (): number => window.innerHeight;
