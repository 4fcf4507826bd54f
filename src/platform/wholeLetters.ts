/** A phone draws every letter whole. */
export function keepLettersWhole() {}
