import { Dimensions, type View } from 'react-native';

/** The part of the page that can be seen; public/index.html keeps it from everybody else. */
const partInSight = (window as { partInSight?: VisualViewport | null }).partInSight;

/** What else takes room from a page, such as the browser's own bar, is lower than any keyboard. */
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
