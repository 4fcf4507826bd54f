import { Dimensions, type View } from 'react-native';

/**
 * The browser's `window.visualViewport`, which shrinks when the keyboard opens. public/index.html renames it to
 * `partInSight`, because React Native Web would mistake it for the whole window.
 */
const visualViewport = (window as { partInSight?: VisualViewport | null }).partInSight;

/** Minimum height of a keyboard. The browser's own bars, which also shrink the visible part of the page, are lower. */
const MIN_KEYBOARD_HEIGHT = 120;

export function onKeyboardTopChange(listener: (top: number | undefined) => void): () => void {
  if (!visualViewport) return () => undefined;
  const viewport = visualViewport;
  let reportedTop: number | undefined;
  const reportChange = () => {
    const bottom = viewport.offsetTop + viewport.height;
    const top =
      viewport.scale === 1 && Dimensions.get('window').height - bottom >= MIN_KEYBOARD_HEIGHT ? bottom : undefined;
    if (top === reportedTop) return;
    reportedTop = top;
    listener(top);
  };
  reportChange();
  viewport.addEventListener('resize', reportChange);
  return () => viewport.removeEventListener('resize', reportChange);
}

export function focusedField(): Pick<View, 'measureInWindow'> | null {
  const field = document.activeElement;
  if (!(field instanceof HTMLInputElement || field instanceof HTMLTextAreaElement)) return null;
  return {
    measureInWindow(callback) {
      const { x, y, width, height } = field.getBoundingClientRect();
      callback(x, y, width, height);
    },
  };
}
