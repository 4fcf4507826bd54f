import type { Gesture } from 'react-native-gesture-handler';
import { getByGestureTestId } from 'react-native-gesture-handler/jest-utils';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { useCardDrag } from './cardDrag';

const ROOM = { x: 0, y: 0, w: 100, h: 100 };
const events: string[] = [];
let drag!: ReturnType<typeof useCardDrag>;

/** As on the real tables, there is nothing to touch once the hand is empty. */
function Table({ cards }: { cards: number }) {
  const slots = Array.from({ length: cards }, () => ({ ...ROOM, rotate: 0 }));
  drag = useCardDrag({
    testID: 'hand',
    area: ROOM,
    edges: slots.map(() => 0).concat(100),
    slots,
    zone: ROOM,
    target: { ...ROOM, rotate: 0 },
    canDrag: true,
    renderGhost: () => ({ card: 'as' }),
    onTap: () => {},
    onDragStart: () => events.push('taken'),
    onDrop: () => true,
    onDragEnd: () => events.push('let go'),
  });
  return cards > 0 ? drag.table : null;
}

test('a drag ends with the hand when the clock throws the last card from under the finger', async () => {
  let page!: ReactTestRenderer;
  await act(async () => {
    page = create(<Table cards={1} />);
  });
  const pan = getByGestureTestId('hand') as ReturnType<typeof Gesture.Pan>;
  const finger = { x: 50, y: 50, velocityX: 0 } as never;
  await act(async () => {
    pan.handlers.onBegin?.(finger);
    pan.handlers.onStart?.(finger);
  });
  expect([events.splice(0), drag.ghost === null]).toEqual([['taken'], false]);
  await act(async () => page.update(<Table cards={0} />));
  expect([events, drag.ghost === null]).toEqual([['let go'], true]);
  await act(async () => page.unmount());
});
