const MARGIN = -100;

/**
 * Styles for a view that may be wider than its parent. Android gives the view space outside its parent only if its
 * margins are negative. How wide the view really becomes depends on its text and its `maxWidth`.
 */
export const WIDER_THAN_PARENT_STYLES = {
  toBothSides: { marginHorizontal: MARGIN },
  toTheLeft: { marginLeft: MARGIN },
  toTheRight: { marginRight: MARGIN },
} as const;
