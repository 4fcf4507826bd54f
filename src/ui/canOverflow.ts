const MARGIN = -100;

/**
 * Styles for a view that may be wider than its parent. On Android, unlike in a browser, the view has space outside its
 * parent only if its margins are negative. The text and `maxWidth` of the view decide how much of that space it uses.
 */
export const CAN_OVERFLOW = {
  toBothSides: { marginHorizontal: MARGIN },
  toTheLeft: { marginLeft: MARGIN },
  toTheRight: { marginRight: MARGIN },
} as const;
