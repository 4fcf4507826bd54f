import { UIManager } from 'react-native';

/** Receives the position within the parent, the size, and the position in the window. */
type Listener = (x: number, y: number, width: number, height: number, left: number, top: number) => void;
interface Position {
  left: number;
  top: number;
}

/**
 * Replaces React Native Web's function for measuring views. The original uses a timer for every changed view, and each
 * time goes through all of the view's ancestors twice. This version measures all views that changed at the same time
 * together, and shared ancestors only once. It reports nothing for views without a layout, such as a hidden tab's.
 */
export function installBatchViewMeasuring() {
  let waiting: [HTMLElement, Listener][] = [];
  const measureAll = () => {
    const changed = waiting;
    waiting = [];
    const positionOf = createPositionReader();
    for (const [element, listener] of changed) {
      // The element has been hidden or removed by now.
      if (element.getClientRects().length === 0) continue;
      const { left, top } = positionOf(element);
      // Use `offsetParent` if there is one: `parentElement` may be a gesture detector's wrapper, which has no box of
      // its own.
      const parent = positionOf((element.offsetParent ?? element.parentElement) as HTMLElement);
      const { offsetWidth, offsetHeight } = element;
      // Listeners can change the page, so they run in microtasks, after all elements have been measured. This also
      // keeps a listener's error from stopping the others.
      queueMicrotask(() => listener(left - parent.left, top - parent.top, offsetWidth, offsetHeight, left, top));
    }
  };
  const measure = (element: HTMLElement, listener: Listener) => {
    if (waiting.push([element, listener]) === 1) setTimeout(measureAll, 0);
  };
  Object.assign(UIManager, { measure });
}

/**
 * Returns a function that returns an element's layout position in the window, without transforms. It measures each
 * element only once.
 */
function createPositionReader() {
  const positions = new Map<HTMLElement, Position>();
  const positionOf = (element: HTMLElement): Position => {
    let position = positions.get(element);
    if (!position) {
      const container = element.offsetParent as HTMLElement | null;
      const corner = container ? innerCorner(container) : { left: -window.scrollX, top: -window.scrollY };
      position = { left: corner.left + element.offsetLeft, top: corner.top + element.offsetTop };
      positions.set(element, position);
    }
    return position;
  };
  /**
   * Returns the point from which the positions of an element's children are measured: the corner inside its border,
   * moved by the scroll offset.
   */
  const innerCorner = (element: HTMLElement): Position => {
    const { left, top } = positionOf(element);
    return {
      left: left + element.clientLeft - element.scrollLeft,
      top: top + element.clientTop - element.scrollTop,
    };
  };
  return positionOf;
}
