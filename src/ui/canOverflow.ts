const MARGIN = -100;

/**
 * For a view that may be wider than its parent. A browser allows that, but on Android only negative margins make the
 * space. The view's text and `maxWidth` decide how much of it is used.
 */
export const CAN_OVERFLOW = {
  toBothSides: { marginHorizontal: MARGIN },
  toTheLeft: { marginLeft: MARGIN },
  toTheRight: { marginRight: MARGIN },
} as const;
