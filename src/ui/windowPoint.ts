import type { View } from 'react-native';

/** A position in the window. */
export interface WindowPoint {
  x: number;
  y: number;
}

interface WindowFrame extends WindowPoint {
  width: number;
  height: number;
}

type MaybeView = View | null | undefined;

/**
 * Returns a view's position and size in the window. Returns null if there is no view, if it has no size, or if no
 * measurement arrives within `timeoutMs`.
 */
export function measureFrameOf(view: MaybeView, timeoutMs: number): Promise<WindowFrame | null> {
  return new Promise((resolve) => {
    if (!view) {
      resolve(null);
      return;
    }
    const timer = setTimeout(() => resolve(null), timeoutMs);
    view.measureInWindow((x, y, width, height) => {
      clearTimeout(timer);
      resolve(width > 0 && height > 0 ? { x, y, width, height } : null);
    });
  });
}

export async function measureMiddleOf(view: MaybeView, timeoutMs: number): Promise<WindowPoint | null> {
  const frame = await measureFrameOf(view, timeoutMs);
  return frame && { x: frame.x + frame.width / 2, y: frame.y + frame.height / 2 };
}
