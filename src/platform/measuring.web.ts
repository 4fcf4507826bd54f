import { UIManager } from 'react-native';

/** Hears the place within the parent, the size, and the place on the page. */
type Listener = (x: number, y: number, width: number, height: number, left: number, top: number) => void;
interface Place {
  left: number;
  top: number;
}

/**
 * Left to itself, each `onLayout` of a browser looks for its element's place through all that lies around it, twice, and in a
 * timer of its own. Here all that have changed at one moment are measured together, and what several lie in is measured once.
 * As on a phone, nothing is told of what lies in a hidden screen.
 */
export function measureTogether() {
  let waiting: [HTMLElement, Listener][] = [];
  const measureAll = () => {
    const changed = waiting;
    waiting = [];
    const placeOf = placesNow();
    for (const [element, tell] of changed) {
      // Hidden or gone by now.
      if (element.getClientRects().length === 0) continue;
      const { left, top } = placeOf(element);
      // What only listens for gestures lies around the element too, but has no place.
      const parent = placeOf((element.offsetParent ?? element.parentElement) as HTMLElement);
      const { offsetWidth, offsetHeight } = element;
      // After all others are measured, since what hears of its size changes the page. An error stays with its listener.
      queueMicrotask(() => tell(left - parent.left, top - parent.top, offsetWidth, offsetHeight, left, top));
    }
  };
  const measure = (element: HTMLElement, tell: Listener) => {
    if (waiting.push([element, tell]) === 1) setTimeout(measureAll, 0);
  };
  Object.assign(UIManager, { measure });
}

/** Where elements are laid out on the page at this moment, whatever moves or scales them. */
function placesNow() {
  const known = new Map<HTMLElement, Place>();
  const placeOf = (element: HTMLElement): Place => {
    let place = known.get(element);
    if (!place) {
      const around = element.offsetParent as HTMLElement | null;
      const corner = around ? innerCorner(around) : { left: -window.scrollX, top: -window.scrollY };
      place = { left: corner.left + element.offsetLeft, top: corner.top + element.offsetTop };
      known.set(element, place);
    }
    return place;
  };
  /** Within the border, from where a scrolled element's content is counted. */
  const innerCorner = (element: HTMLElement): Place => {
    const { left, top } = placeOf(element);
    return {
      left: left + element.clientLeft - element.scrollLeft,
      top: top + element.clientTop - element.scrollTop,
    };
  };
  return placeOf;
}
