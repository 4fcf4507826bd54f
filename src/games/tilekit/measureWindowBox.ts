import type { RefObject } from 'react';
import type { View } from 'react-native';
import type { LayoutFrame } from './layout';

/** Maximum wait for a measurement. A view that is being unmounted may never respond. */
const TIMEOUT_MS = 300;

/** Resolves to a view's box in the window, or to null if the view isn't mounted, has no size or responds too late. */
export const measureWindowBox = (view: RefObject<View | null>): Promise<LayoutFrame | null> =>
  new Promise((resolve) => {
    if (!view.current) {
      resolve(null);
      return;
    }
    const timer = setTimeout(resolve, TIMEOUT_MS, null);
    view.current.measureInWindow((x, y, w, h) => {
      clearTimeout(timer);
      resolve(w > 0 && h > 0 ? { x, y, w, h } : null);
    });
  });
