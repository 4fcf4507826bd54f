const MARGIN = -100;

/**
 * Styles for a view that may be wider than its parent. Without negative margins, the view's text would have to fit into
 * the parent's width. How wide the view really becomes depends on its content and its `maxWidth`.
 */
export const WIDER_THAN_PARENT_STYLES = {
  toBothSides: { marginHorizontal: MARGIN },
  toTheLeft: { marginLeft: MARGIN },
  toTheRight: { marginRight: MARGIN },
} as const;
