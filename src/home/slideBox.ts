/** A slide: the drawing of a game on its podium. All its pieces are placed in this box. */
export const SLIDE_W = 240;
export const SLIDE_H = 218;

/** The parts of the box that the two pictures cover, over its whole width. */
export const SLIDE_ART = {
  drawing: { top: -18, height: 182 },
  podium: { top: 114, height: 108 },
};

/** The ring of slides, with the lights around it. */
export const CAROUSEL_H = 284;
