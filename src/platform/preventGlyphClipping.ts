/** Phones don't clip any glyphs. */
export function preventGlyphClipping() {}
