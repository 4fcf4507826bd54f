import type { View } from 'react-native';

/** A place in the window. */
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
 * Where a view stands. Nothing for one that isn't there, that has no size, or that doesn't answer in time: a phone may
 * forget to.
 */
export function frameOf(view: MaybeView, patienceMs: number): Promise<WindowFrame | null> {
  return new Promise((resolve) => {
    if (!view) {
      resolve(null);
      return;
    }
    const timer = setTimeout(() => resolve(null), patienceMs);
    view.measureInWindow((x, y, width, height) => {
      clearTimeout(timer);
      resolve(width > 0 && height > 0 ? { x, y, width, height } : null);
    });
  });
}

export async function middleOf(view: MaybeView, patienceMs: number): Promise<WindowPoint | null> {
  const frame = await frameOf(view, patienceMs);
  return frame && { x: frame.x + frame.width / 2, y: frame.y + frame.height / 2 };
}
