/*
 * Drives a mounted `Rack` by calling its gesture's touch handlers directly and checks two results:
 * the callbacks that the table would hear, and the slots where the tiles are drawn. `openRack`
 * does the rendering and returns the touch functions, which all share one set of fingers and one
 * fake clock. The table's side is played by hand: the rack gets a new list only when a test calls
 * `answer` or passes `meanwhile` to `up`. Until then it keeps its own order next to an outdated
 * `tiles` prop, and several tests rely on that gap.
 */
import { createRef } from 'react';
import type { Gesture } from 'react-native-gesture-handler';
import { getByGestureTestId } from 'react-native-gesture-handler/jest-utils';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { ScreenReaderButton } from '../../ui/ScreenReaderButton';
import { Rack, type RackHandle, type RackProps } from './Rack';
import { useDragPosition } from './RackGhost';
import { indexToPosition } from './rackGeometry';
import type { Tile } from './rules/tiles';

// The clock stands still unless `settle` or `wait` advances it, so the tests decide exactly how
// long a press or a pause lasts.
jest.useFakeTimers();

type Slots = (Tile | null)[];

/** Tile A has the value 1, B the value 2. */
const tile = (id: string): Tile => ({ id, color: 'red', value: id.charCodeAt(0) - 64 });
/**
 * Each character fills one slot, and anything that isn't a word character leaves it empty: 'A-C'
 * puts A in slot 0 and C in slot 2. Each call creates new tile objects. The rack therefore sees a
 * changed list even if the ids are the same, except during a drag, when it compares ids.
 */
const rackOf = (letters: string): Slots =>
  Array.from({ length: 20 }, (_, slot) => (/\w/.test(letters[slot] ?? '') ? tile(letters[slot]) : null));

/** Width of a slot, in two rows of ten. */
const SLOT_WIDTH = 30.4;
/**
 * Slot 2 gives x = 8 + 2.5 * 30.4 = 84, and y = 35 in the upper row. The width comes from the 320
 * that the rack assumes until it is measured: (320 - 2 * 8) / 10 = 30.4.
 */
const middleOf = (slot: number) => ({ x: 8 + ((slot % 10) + 0.5) * SLOT_WIDTH, y: slot < 10 ? 35 : 88 });

/**
 * A point relative to the rack. `event` derives the window point from it.
 */
interface Finger {
  x: number;
  y: number;
}

/**
 * The drag values come from a hook, so they need a component around the rack to own them, as the
 * table does.
 */
const Table = (props: Omit<RackProps, 'drag'>) => <Rack {...props} drag={useDragPosition()} />;

/** Renders a rack with two rows of ten slots, records its callbacks in `heard`, and returns functions that touch it. */
async function openRack(letters: string, overrides: Partial<RackProps> = {}) {
  const heard: string[] = [];
  const record =
    (name: string, result?: boolean) =>
    (...args: unknown[]) => {
      // Writes a call as one line. A ghost is reduced to the id of its tile and other arguments
      // become strings, so `onGhost(null)` gives 'ghost null' and a discard attempt gives
      // 'discard? A 184 535'.
      heard.push([name, ...args.map((arg) => (arg as { tile?: Tile })?.tile?.id ?? String(arg))].join(' '));
      return result as never;
    };
  // `overrides` are spread after these, so a callback that a test passes replaces the recorder and
  // leaves no line in `heard`. By default the table refuses every discard, which turns a drop into
  // a move within the rack.
  const callbacks = {
    onSelect: record('select'),
    onDoubleSelect: record('double'),
    onReorder: record('reorder'),
    onDiscardAttempt: record('discard?', false),
    onDragTile: record('drag'),
    onGhost: record('ghost'),
  };
  const ref = createRef<RackHandle>();
  const draw = (tiles: Slots) => (
    <Table ref={ref} cols={10} rows={2} tiles={tiles} selected={[]} {...callbacks} {...overrides} />
  );
  let page!: ReactTestRenderer;
  await act(async () => {
    page = create(draw(rackOf(letters)));
  });

  // Taken once, after the first render. A test can therefore still send touches after the rack has
  // unmounted.
  const { handlers } = getByGestureTestId('rack') as ReturnType<typeof Gesture.Manual>;
  // The gesture's state changes do nothing here, so `up` and `cancel` have to call `onFinalize`
  // themselves.
  const manager = { handlerTag: 0, begin: () => {}, activate: () => {}, end: () => {}, fail: () => {} };
  type Touches = Parameters<NonNullable<typeof handlers.onTouchesDown>>[0];
  // Has to be updated before `event` is called, which reads its size: a finger that goes down is
  // already counted, and one that is lifted no longer is.
  const fingers = new Set<number>();
  const event = ({ x, y }: Finger, id: number) => {
    // The rack's corner is taken to be at (100, 500) in the window. A drop in the middle of slot
    // 2, at (84, 35), is thus reported at (184, 535).
    const changedTouches = [{ id, x, y, absoluteX: x + 100, absoluteY: y + 500 }];
    return { changedTouches, numberOfTouches: fingers.size } as unknown as Touches;
  };
  // Lets the work that a touch has triggered finish. Each touch therefore takes 1 ms of the fake
  // time.
  const settle = () => act(async () => jest.advanceTimersByTimeAsync(1));
  return {
    heard,
    ref,
    wait: (ms: number) => act(async () => jest.advanceTimersByTimeAsync(ms)),
    answer: (tiles: Slots) => act(async () => page.update(draw(tiles))),
    close: () => act(async () => page.unmount()),
    down: async (at: Finger, id = 0) => {
      fingers.add(id);
      handlers.onTouchesDown?.(event(at, id), manager);
      await settle();
    },
    move: async (to: Finger, id = 0) => {
      handlers.onTouchesMove?.(event(to, id), manager);
      await settle();
    },
    /**
     * Lifts a finger. With `meanwhile`, React renders those tiles before the JS thread learns that the finger has left,
     * as on a busy phone.
     */
    up: async (at: Finger, id = 0, meanwhile?: Slots) => {
      fingers.delete(id);
      handlers.onTouchesUp?.(event(at, id), manager);
      if (meanwhile) act(() => page.update(draw(meanwhile)));
      // The gesture ends only with the last finger. While another one is still down, a drop has to
      // work without this call.
      if (fingers.size === 0) handlers.onFinalize?.({} as never, true);
      await settle();
    },
    cancel: async () => {
      fingers.clear();
      handlers.onTouchesCancelled?.(event({ x: 0, y: 0 }, 0), manager);
      handlers.onFinalize?.({} as never, false);
      await settle();
    },
    spoken: () => page.root.findAllByType(ScreenReaderButton).map(({ props }) => props),
    /** Returns the ids of the visible tiles, in the slots where they are drawn now. */
    shown: () => {
      const slots = Array.from({ length: 20 }, () => '-');
      for (const view of page.root.findAll((node) => String(node.props.testID).startsWith('rack-tile-'))) {
        // The search also finds the components around each native view, which carry the same test
        // ID. Only the native views have a string as their type.
        if (typeof view.type !== 'string') continue;
        const style = [view.props.jestAnimatedStyle?.value, view.props.jestInlineStyle].find((look) => look?.transform);
        const [{ translateX }, { translateY }] = style.transform;
        // Finds the slot from the drawn position, not from the tile's index, so that the tiles
        // that make room for a dragged one count as moved.
        const slot = slots.findIndex((_, index) => {
          const { x, y } = indexToPosition(index, SLOT_WIDTH, 53, 28, 39, 8, 10);
          return Math.abs(x - translateX) < 1 && Math.abs(y - translateY) < 1;
        });
        if (style.opacity > 0) slots[slot] = view.props.testID.slice('rack-tile-'.length);
      }
      // Drops only the gaps at the end. A gap before or between tiles stays visible, as in '-BC'.
      return slots.join('').replace(/-+$/, '');
    },
  };
}

test('moves a tile to the slot where it is dropped, and reports the move once', async () => {
  const rack = await openRack('ABC');
  await rack.down(middleOf(0));
  await rack.move({ x: middleOf(0).x + 3, y: middleOf(0).y });
  expect(rack.heard).toEqual([]);
  await rack.move(middleOf(2));
  expect(rack.heard).toEqual(['ghost A', 'drag A']);
  // B and C have moved up to slots 0 and 1. The gap for A is in slot 2, at the end, so it isn't in
  // the string.
  expect(rack.shown()).toBe('BC');
  await rack.up(middleOf(2));
  expect(rack.heard.slice(2)).toEqual(['drag null', 'discard? A 184 535', 'ghost null', 'reorder 0 2']);
  expect(rack.shown()).toBe('BCA');
});

test('screen readers find the tiles in rack order, which a drag changes only when it ends', async () => {
  const rack = await openRack('ABC', { hotIds: ['C'], hotLabel: 'işlenir' });
  const names = () => rack.spoken().map(({ accessibilityLabel }) => accessibilityLabel);
  await rack.down(middleOf(0));
  await rack.move(middleOf(2));
  expect(names()).toEqual(['Kırmızı 1', 'Kırmızı 2', 'Kırmızı 3, işlenir']);
  await rack.up(middleOf(2));
  expect(names()).toEqual(['Kırmızı 2', 'Kırmızı 3, işlenir', 'Kırmızı 1']);
  rack.spoken()[0].onPress();
  expect(rack.heard.at(-1)).toBe('select B');
});

test("a drop outside the rack uses the last slot under the finger, and a drop on the tile's own slot changes nothing", async () => {
  const rack = await openRack('ABC');
  await rack.down(middleOf(0));
  await rack.move(middleOf(1));
  await rack.move({ x: 60, y: -200 });
  await rack.up({ x: 60, y: -200 });
  expect(rack.heard.at(-1)).toBe('reorder 0 1');

  // The table hasn't answered the first drop, so the rack shows its own order, BAC, and C is still
  // in slot 2.
  await rack.down(middleOf(2));
  await rack.move(middleOf(1));
  await rack.move(middleOf(2));
  await rack.up(middleOf(2));
  expect(rack.heard.at(-1)).toBe('ghost null');
  expect(rack.shown()).toBe('BAC');
});

test("doesn't put back a tile that the table accepts", async () => {
  const rack = await openRack('ABC', { onDiscardAttempt: () => true });
  await rack.down(middleOf(1));
  await rack.move({ x: 60, y: -80 });
  await rack.up({ x: 60, y: -80 });
  await rack.answer(rackOf('A-C'));
  expect(rack.shown()).toBe('A-C');
  // Longer than the two frames for which the ghost outlives an accepted drop. 'ghost null' is
  // heard only after them.
  await rack.wait(100);
  expect(rack.heard.filter((line) => line.startsWith('reorder'))).toEqual([]);
  expect(rack.heard.at(-1)).toBe('ghost null');
});

test('shows a tile again that the table accepts and then refuses', async () => {
  const rack = await openRack('ABC', { onDiscardAttempt: () => true });
  await rack.down(middleOf(1));
  await rack.move({ x: 60, y: -80 });
  await rack.up({ x: 60, y: -80 });
  // The table's list still contains B after the two frames, so the rack takes that list again.
  await rack.wait(100);
  expect(rack.shown()).toBe('ABC');
});

test('a drag continues while other tiles change, and ends when its own tile is gone', async () => {
  const rack = await openRack('ABCD');
  await rack.down(middleOf(0));
  await rack.move(middleOf(1));
  // Contains every tile of the rack, so the new order waits until the drag ends. The next list
  // lacks C and is applied at once, with the gap still in slot 1, under the finger.
  await rack.answer(rackOf('DCBA'));
  expect(rack.shown()).toBe('B-CD');
  // Time ran out and C was discarded.
  await rack.answer(rackOf('DBA'));
  expect(rack.shown()).toBe('D-B');
  expect(rack.heard).toEqual(['ghost A', 'drag A']);
  await rack.answer(rackOf('DB'));
  expect(rack.heard.slice(-2)).toEqual(['drag null', 'ghost null']);
  expect(rack.shown()).toBe('DB');
  const before = rack.heard.length;
  // The first finger is still down but holds nothing any more, so its movements must not start
  // another drag.
  await rack.move(middleOf(2));
  expect(rack.heard).toHaveLength(before);
  // While the first thumb is still down, the other one can drag a tile.
  await rack.down(middleOf(0), 1);
  await rack.move(middleOf(1), 1);
  await rack.up(middleOf(1), 1);
  expect(rack.shown()).toBe('BD');
  const after = rack.heard.length;
  await rack.up(middleOf(2));
  expect(rack.heard).toHaveLength(after);
});

test('on a busy phone, discards the tile that was held, whatever slot it is in by then', async () => {
  const rack = await openRack('ABCD', { onReorder: () => {} });
  await rack.down(middleOf(0));
  await rack.move({ x: 60, y: -80 });
  // Time ran out and C was discarded.
  await rack.up({ x: 60, y: -80 }, 0, rackOf('DBA'));
  expect(rack.heard.filter((line) => line.startsWith('discard?'))).toEqual(['discard? A 160 420']);
});

test('a drop moves the held tile even if the rack was sorted during the drag', async () => {
  const rack = await openRack('ABCD');
  await rack.down(middleOf(0));
  await rack.move(middleOf(1));
  // The rack keeps ABCD until the drop, but the table already counts A in slot 3. The move has to
  // be reported with the table's index, hence 'reorder 3 1'.
  await rack.answer(rackOf('DCBA'));
  await rack.up(middleOf(1));
  expect(rack.heard.at(-1)).toBe('reorder 3 1');
});

test('a tile that arrives during a drag appears when the drag ends, however it ends', async () => {
  const rack = await openRack('ABC');
  await rack.down(middleOf(0));
  await rack.move(middleOf(1));
  // Back on its own slot, so the drop moves nothing and reports nothing. D must appear all the
  // same.
  await rack.move(middleOf(0));
  await rack.answer(rackOf('ABCD'));
  expect(rack.shown()).toBe('-BC');
  await rack.up(middleOf(0));
  expect(rack.shown()).toBe('ABCD');

  await rack.down(middleOf(0));
  await rack.move(middleOf(1));
  await rack.answer(rackOf('ABCDE'));
  await rack.cancel();
  expect(rack.shown()).toBe('ABCDE');
});

test('a single tap selects, a double tap acts, and quick taps on two tiles select both', async () => {
  const rack = await openRack('ABC');
  const tap = async (slot: number, ms = 60) => {
    await rack.down(middleOf(slot));
    await rack.wait(ms);
    await rack.up(middleOf(slot));
  };
  await tap(0);
  expect(rack.heard).toEqual([]);
  await rack.wait(400);
  // `splice(0)` also empties the list, so each part of this test starts with no lines.
  expect(rack.heard.splice(0)).toEqual(['select A']);

  await tap(1);
  await rack.wait(100);
  await tap(1);
  await rack.wait(400);
  expect(rack.heard.splice(0)).toEqual(['double B']);

  await tap(0);
  await rack.wait(60);
  await tap(2);
  await rack.wait(400);
  expect(rack.heard.splice(0)).toEqual(['select A', 'select C']);

  // The second tap is too late for a double tap, but so early that it is ignored. Nobody deselects a tile before seeing
  // that it is selected.
  await tap(1);
  await rack.wait(320);
  await tap(1);
  await rack.wait(400);
  expect(rack.heard.splice(0)).toEqual(['select B']);

  // A slow press can't start a double tap, so it selects at once.
  await tap(1, 600);
  expect(rack.heard.splice(0)).toEqual(['select B']);
});

// The name also steers the test: 'cancelled' ends the second touch with `cancel` instead of `up`.
// The number is how far the finger moves sideways, and 6 stays within slot 0.
test.each([
  ['held for long', 0],
  ['held for long by a trembling finger', 6],
  ['cancelled', 0],
])('a tap selects its tile if the next touch is %s, and a later tap is a single one too', async (next, distance) => {
  const rack = await openRack('ABC');
  const { x, y } = middleOf(0);
  const taps = () => rack.heard.splice(0).filter((line) => /select|double/.test(line));
  await rack.down({ x, y });
  await rack.up({ x, y });
  await rack.wait(100);
  await rack.down({ x, y });
  await rack.move({ x: x + distance, y });
  await rack.wait(1300);
  if (next === 'cancelled') await rack.cancel();
  else await rack.up({ x, y });
  await rack.wait(500);
  expect(taps()).toEqual(['select A']);

  // If the first tap were still remembered, this one would count as the second half of a double
  // tap.
  await rack.down({ x, y });
  await rack.up({ x, y });
  await rack.wait(500);
  expect(taps()).toEqual(['select A']);
});

test.each([
  ['quick', 0],
  ['slow', 500],
])('a tap right before a %s drag of the same tile does not select it', async (_, ms) => {
  const rack = await openRack('ABC');
  await rack.down(middleOf(0));
  await rack.up(middleOf(0));
  await rack.wait(50);
  await rack.down(middleOf(0));
  await rack.move(middleOf(2));
  // The pause falls in the middle of the drag. In the slow case it outlasts the wait for a second
  // tap, and the earlier tap must still not select the tile.
  await rack.wait(ms);
  await rack.up(middleOf(2));
  await rack.wait(500);
  expect(rack.heard.filter((line) => /select|double|reorder/.test(line))).toEqual(['reorder 0 2']);
});

test('a trembling finger taps or double-taps its tile, and moves it only if it reaches another slot', async () => {
  const rack = await openRack('ABC');
  const tap = async (slot: number, distance: number) => {
    const { x, y } = middleOf(slot);
    await rack.down({ x, y });
    await rack.move({ x: x + distance, y });
    await rack.up({ x: x + distance, y });
  };
  const events = () => rack.heard.splice(0).filter((line) => /select|double|reorder/.test(line));
  // Slot 1 reaches from 38.4 to 68.8 and its middle is 53.6. A movement of 12 ends at 65.6, inside
  // the slot, while -15.5 ends at 38.1, just inside slot 0.
  await tap(1, 12);
  await rack.wait(500);
  expect(events()).toEqual(['select B']);
  await tap(1, 12);
  await tap(1, -12);
  await rack.wait(300);
  expect(events()).toEqual(['double B']);
  // This movement just reaches the neighbouring slot.
  await tap(1, -15.5);
  await rack.wait(300);
  expect(events()).toEqual(['reorder 1 0']);
  await rack.close();
});

test('a second finger neither moves nor drops the dragged tile', async () => {
  const rack = await openRack('ABC');
  await rack.down(middleOf(0));
  await rack.move(middleOf(1));
  await rack.down(middleOf(2), 1);
  await rack.move(middleOf(9), 1);
  await rack.up(middleOf(9), 1);
  expect(rack.shown()).toBe('B-C');
  await rack.up(middleOf(1));
  expect(rack.shown()).toBe('BAC');
});

test.each([
  ['a tile', 2],
  ['an empty slot', 14],
])("a thumb resting on %s doesn't keep other tiles from being moved", async (_, slot) => {
  const rack = await openRack('ABC');
  await rack.down(middleOf(slot), 1);
  // Far too long for a tap, so lifting this finger later must not select anything.
  await rack.wait(2000);
  await rack.down(middleOf(0));
  await rack.move(middleOf(1));
  expect(rack.shown()).toBe('B-C');
  await rack.up(middleOf(1));
  await rack.up(middleOf(slot), 1);
  await rack.wait(400);
  expect(rack.shown()).toBe('BAC');
  expect(rack.heard.join()).not.toContain('select');
});

test.each([
  ['two tiles at the same time select both', 2, ['select A', 'select C']],
  ['one tile at the same time select it once', 0, ['select A']],
])('two fingers that tap %s', async (_, slot, expected) => {
  const rack = await openRack('ABC');
  await rack.down(middleOf(0));
  await rack.down(middleOf(slot), 1);
  await rack.up(middleOf(0));
  await rack.up(middleOf(slot), 1);
  await rack.wait(400);
  expect(rack.heard).toEqual(expected);
});

test('a tap selects its tile even if the rack is sorted right after it', async () => {
  const rack = await openRack('ABC');
  await rack.down(middleOf(0));
  await rack.up(middleOf(0));
  // Moves A from slot 0 to slot 2 while its tap still waits for a second one. The tap has to
  // remember the tile, not the slot.
  await rack.answer(rackOf('CBA'));
  await rack.wait(400);
  expect(rack.heard).toEqual(['select A']);
});

test('a rack that unmounts during a drag removes its ghost', async () => {
  const rack = await openRack('ABC');
  await rack.down(middleOf(0));
  await rack.move(middleOf(1));
  await rack.close();
  expect(rack.heard.slice(-2)).toEqual(['drag null', 'ghost null']);
});

test('a drag that starts as the rack unmounts leaves no ghost', async () => {
  const rack = await openRack('ABC');
  await rack.down(middleOf(0));
  await rack.close();
  // The rack has emptied its order by now, so the drag finds no tile and ends at once. That's why
  // neither 'ghost A' nor 'drag A' is heard.
  await rack.move(middleOf(1));
  expect(rack.heard).toEqual(['drag null', 'ghost null']);
});

test('a tile in flight is invisible but keeps its slot', async () => {
  const rack = await openRack('ABC', { flyingTileId: 'B' });
  expect(rack.shown()).toBe('A-C');
  // B isn't drawn, but a finger on its slot still picks it up, and A makes room for it.
  await rack.down(middleOf(1));
  await rack.move(middleOf(0));
  expect(rack.shown()).toBe('-AC');
});
