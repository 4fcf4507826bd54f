/** Size of a slide: a game's artwork on its podium. Its parts are positioned relative to this box. */
export const SLIDE_W = 240;
export const SLIDE_H = 218;

/** Vertical positions of a slide's two images. Both are as wide as the slide. */
export const SLIDE_ART_LAYOUT = {
  drawing: { top: -18, height: 182 },
  podium: { top: 114, height: 108 },
};

/** Height of the ring of slides, with the lights around it. */
export const CAROUSEL_H = 284;
