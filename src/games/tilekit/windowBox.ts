import type { RefObject } from 'react';
import type { View } from 'react-native';
import type { LayoutFrame } from './layout';

/** A view that is being taken down may never answer. */
const PATIENCE_MS = 300;

/** Where a view is in the window; null when it is not there, or has no size. Always answers. */
export const windowBox = (view: RefObject<View | null>): Promise<LayoutFrame | null> =>
  new Promise((resolve) => {
    if (!view.current) {
      resolve(null);
      return;
    }
    const late = setTimeout(resolve, PATIENCE_MS, null);
    view.current.measureInWindow((x, y, w, h) => {
      clearTimeout(late);
      resolve(w > 0 && h > 0 ? { x, y, w, h } : null);
    });
  });
