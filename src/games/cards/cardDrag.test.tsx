import type { Gesture } from 'react-native-gesture-handler';
import { getByGestureTestId } from 'react-native-gesture-handler/jest-utils';
import { getAnimatedStyle } from 'react-native-reanimated';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { useCardDrag } from './cardDrag';

const ROOM = { x: 0, y: 0, w: 100, h: 100 };
const events: string[] = [];
let drag!: ReturnType<typeof useCardDrag>;
beforeEach(() => void events.splice(0));

/** As on the real tables, there is nothing to touch once the hand is empty. */
function Table({ cards, top = 0, carries = true }: { cards: number; top?: number; carries?: boolean }) {
  const slots = Array.from({ length: cards }, () => ({ ...ROOM, rotate: 0 }));
  drag = useCardDrag({
    testID: 'hand',
    area: { ...ROOM, y: top },
    edges: slots.map(() => 0).concat(100),
    slots,
    zone: ROOM,
    target: { ...ROOM, rotate: 0 },
    canDrag: true,
    carries,
    renderGhost: () => ({ card: 'as' }),
    onTap: () => {},
    onDragStart: () => events.push('taken'),
    onDrop: () => true,
    onDragEnd: () => events.push('let go'),
  });
  return cards > 0 ? drag.table : null;
}

const glow = (page: ReactTestRenderer) =>
  getAnimatedStyle(page.root.findAll(({ props }) => props.testID === 'hand-zone').at(-1) as never).opacity;

const hand = () => getByGestureTestId('hand') as ReturnType<typeof Gesture.Pan>;
const touch = (y: number) => ({ x: 50, y, velocityX: 0 }) as never;

test('a drag ends with the hand when the clock throws the last card from under the finger', async () => {
  let page!: ReactTestRenderer;
  await act(async () => {
    page = create(<Table cards={1} />);
  });
  await act(async () => {
    hand().handlers.onBegin?.(touch(50));
    hand().handlers.onStart?.(touch(50));
  });
  expect([events.splice(0), drag.ghost === null]).toEqual([['taken'], false]);
  await act(async () => page.update(<Table cards={0} />));
  expect([events, drag.ghost === null]).toEqual([['let go'], true]);
  await act(async () => page.unmount());
});

test('the pile glows for a card only as long as the finger has it, and the next touch takes another one', async () => {
  let page!: ReactTestRenderer;
  const take = async () => {
    hand().handlers.onBegin?.(touch(50));
    hand().handlers.onStart?.(touch(50));
  };
  await act(async () => {
    page = create(<Table cards={2} />);
  });
  await act(take);
  expect([events.splice(0), glow(page)]).toEqual([['taken'], 0.45]);
  await act(async () => page.update(<Table cards={1} carries={false} />));
  await act(async () => hand().handlers.onUpdate?.(touch(60)));
  expect([events.splice(0), glow(page), drag.ghost === null]).toEqual([['let go'], 0, true]);
  await act(async () => hand().handlers.onEnd?.(touch(60), true));
  await act(take);
  expect([events.splice(0), glow(page)]).toEqual([['taken'], 0.45]);
  await act(async () => page.unmount());
});

test('a card stays under the finger when the phone is turned and the hand gets another place', async () => {
  let page!: ReactTestRenderer;
  await act(async () => {
    page = create(<Table cards={1} top={500} />);
  });
  await act(async () => {
    hand().handlers.onBegin?.(touch(50));
    hand().handlers.onStart?.(touch(50));
    hand().handlers.onUpdate?.(touch(-150));
  });
  const carried = () => (drag.ghost!.props as { y: { value: number } }).y.value;
  const before = carried();
  await act(async () => page.update(<Table cards={1} top={200} />));
  await act(async () => hand().handlers.onUpdate?.(touch(150)));
  expect(carried()).toBe(before);
  await act(async () => page.unmount());
});
