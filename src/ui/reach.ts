const FAR = -100;

/**
 * For what may be wider than the view it stands in: a browser lets it, a phone only where side margins below zero give it
 * room. How much of that it takes is up to its words and its `maxWidth`.
 */
export const REACHES = {
  toBothSides: { marginHorizontal: FAR },
  toTheLeft: { marginLeft: FAR },
  toTheRight: { marginRight: FAR },
} as const;
