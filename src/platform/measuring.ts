/** A phone measures all views of a picture at once. */
export function measureTogether() {}
