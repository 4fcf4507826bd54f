import { Dimensions, type View } from 'react-native';

/** `window.visualViewport`, which public/index.html hides from all other code. */
const partInSight = (window as { partInSight?: VisualViewport | null }).partInSight;

/** Minimum height of a keyboard. The browser's own bars, which also shrink the visible part of the page, are lower. */
const LOWEST_KEYBOARD = 120;

export function onKeyboard(listener: (top: number | undefined) => void): () => void {
  if (!partInSight) return () => undefined;
  const seen = partInSight;
  let told: number | undefined;
  const look = () => {
    const end = seen.offsetTop + seen.height;
    const top = seen.scale === 1 && Dimensions.get('window').height - end >= LOWEST_KEYBOARD ? end : undefined;
    if (top === told) return;
    told = top;
    listener(top);
  };
  look();
  seen.addEventListener('resize', look);
  return () => seen.removeEventListener('resize', look);
}

export function focusedField(): Pick<View, 'measureInWindow'> | null {
  const field = document.activeElement;
  if (!(field instanceof HTMLInputElement || field instanceof HTMLTextAreaElement)) return null;
  return {
    measureInWindow(tell) {
      const { x, y, width, height } = field.getBoundingClientRect();
      tell(x, y, width, height);
    },
  };
}
