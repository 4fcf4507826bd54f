/*
 * Checks that the gesture and the button's own `press` together count a tap once, whichever of
 * them hears of it first. The tests play the phone: `putDown` sets how many fingers are known to
 * be down, the gesture's handlers are called by hand, and `press` or the responder props stand for
 * the button's report. The order of these steps decides who calls the tap handler, so it must not
 * be changed casually. The first tests drive the hook alone through `showButton`. The later ones
 * render `OtherThumbButton`, where `disabled`, long presses and hasty second taps matter too.
 */
import type { GestureResponderEvent } from 'react-native';
import {
  GestureDetector,
  type GestureStateManager,
  type GestureTouchEvent,
  PointerType,
} from 'react-native-gesture-handler';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { fingerWatch } from './fingers';
import { OtherThumbButton, THUMBS_REST_HERE, useOtherThumb } from './OtherThumb';

/** What the view around the table hears when so many fingers are down. */
const putDown = (fingers: number) =>
  fingerWatch.onTouchStart({ nativeEvent: { touches: Array(fingers) } } as GestureResponderEvent);
// The tests share the state in `fingers`, so without this a test that ended with two fingers down
// would make the next one start beside a thumb.
beforeEach(() => putDown(1));

/**
 * It has a place on the screen, so `press` takes it for a finger's and checks whether the gesture
 * has already counted it.
 */
const TOLD = { nativeEvent: { pageX: 5, pageY: 5 } } as GestureResponderEvent;
let button!: ReturnType<typeof useOtherThumb>;
/**
 * Hands the hook's result to the tests, which can then call `press` and the gesture's handlers in
 * any order. `button` is set by rendering, so `showButton` must come first.
 */
function Button({ onTap }: { onTap: () => void }) {
  button = useOtherThumb(onTap);
  return null;
}

/** A button on the screen, and a finger that comes down on it and leaves. */
async function showButton(onTap: () => void, pointerType = PointerType.TOUCH) {
  let page!: ReactTestRenderer;
  await act(async () => {
    page = create(<Button onTap={onTap} />);
  });
  // The finger lifts where it came down, so the distance is 0 and `SLIP` never discards these
  // taps.
  const touch = { changedTouches: [{ x: 5, y: 5 }], pointerType } as GestureTouchEvent;
  const { onTouchesDown, onTouchesUp } = button.gesture.handlers;
  return {
    down: () => act(async () => onTouchesDown?.(touch, {} as GestureStateManager)),
    up: () => act(async () => onTouchesUp?.(touch, { end: () => {} } as GestureStateManager)),
    leave: () => act(async () => page.unmount()),
  };
}

test('a tap beside a resting finger counts once, however long the phone is busy with it', async () => {
  const { now } = performance;
  let busyMs = 0;
  performance.now = () => now() + busyMs;
  const tap = jest.fn(() => {
    busyMs += 500;
  });
  const { down, up, leave } = await showButton(tap);
  putDown(2);
  await down();
  await up();
  // A phone may tell the button itself, too.
  button.press(TOLD);
  expect(tap).toHaveBeenCalledTimes(1);
  // Or the button first.
  await down();
  // This begins a new touch. `heardIn` still holds the previous one and `down` has cleared
  // `isHeard`, so this time `press` counts the tap.
  putDown(1);
  putDown(2);
  button.press(TOLD);
  // The time in `told` stays infinite until the timer in `press` fires. The 500 ms that the
  // handler takes therefore don't use up `UNSEEN_MS`, and `up` drops the tap.
  await up();
  expect(tap).toHaveBeenCalledTimes(2);

  performance.now = now;
  await leave();
});

test('a tap counts once and at once when the other thumb comes to rest during it', async () => {
  const tap = jest.fn();
  const { down, up, leave } = await showButton(tap);
  for (const times of [1, 2]) {
    await down();
    // The finger is no longer alone when it lifts, so `up` counts the tap without waiting for the
    // button.
    putDown(2);
    await up();
    expect(tap).toHaveBeenCalledTimes(times);
  }
  // Now that the thumb leaves, a phone tells the button of the first tap.
  button.press(TOLD);
  expect(tap).toHaveBeenCalledTimes(2);
  // The next tap may follow at once.
  await down();
  putDown(1);
  button.press(TOLD);
  expect(tap).toHaveBeenCalledTimes(3);
  await leave();
});

test('a tap shorter than a frame counts once, though the phone tells of its touch only when the finger has left', async () => {
  const tap = jest.fn();
  const { down, up, leave } = await showButton(tap);
  for (const times of [1, 2]) {
    await down();
    await up();
    // The new touch arrives after `up` has counted the tap, so `heardIn` holds an older number.
    // Only `isHeard` keeps `press` from counting it again.
    putDown(1);
    button.press(TOLD);
    expect(tap).toHaveBeenCalledTimes(times);
  }
  await down();
  // Now the new touch arrives between `down` and `up`. The finger is alone in a newer touch than
  // `start` remembers, so `up` leaves the tap to `press`.
  putDown(1);
  await up();
  button.press(TOLD);
  expect(tap).toHaveBeenCalledTimes(3);
  await leave();
});

test.each([
  ['a phone’s screen reader', {}],
  ['a browser’s, or a key there', { pageX: 0, pageY: 0, detail: 0 }],
])('what a finger has tapped still answers to %s', async (_who, nativeEvent) => {
  const tap = jest.fn();
  const { down, up, leave } = await showButton(tap);
  await down();
  await up();
  // The gesture has counted the first tap, hence the start at 2. `isHeard` is still set, but an
  // event without a finger never gets as far as `hasLeft`.
  for (const times of [2, 3]) {
    button.press({ nativeEvent } as GestureResponderEvent);
    expect(tap).toHaveBeenCalledTimes(times);
  }
  await leave();
});

test('a key in a browser counts once, whether the button tells of it when the key comes down or when it has left', async () => {
  const tap = jest.fn();
  // For a key, `down` leaves `start` null and `up` returns early, so only `press` counts, in
  // either order.
  const { down, up, leave } = await showButton(tap, PointerType.KEY);
  const click = { nativeEvent: { pageX: 0, pageY: 0, detail: 0 } } as unknown as GestureResponderEvent;
  await down();
  button.press(click);
  await up();
  expect(tap).toHaveBeenCalledTimes(1);
  await down();
  await up();
  button.press(click);
  expect(tap).toHaveBeenCalledTimes(2);
  await leave();
});

test('a tap counts beside a thumb whose card or tile has gone from under it: a phone tells of no other finger then', async () => {
  const tap = jest.fn();
  const { down, up, leave } = await showButton(tap);
  await down();
  await up();
  // No `press` follows, so the tap would be lost if `up` left every lone finger to the button. It
  // counts because the touch is still the one that `start` remembers.
  expect(tap).toHaveBeenCalledTimes(1);
  await leave();
});

test('a finger that came down on a button before it could be tapped taps nothing there', async () => {
  const tap = jest.fn();
  let page!: ReactTestRenderer;
  await act(async () => {
    page = create(<OtherThumbButton disabled onPress={tap} />);
  });
  putDown(2);
  const { onTouchesDown, onTouchesUp } = page.root.findByType(GestureDetector).props.gesture.handlers;
  const lift = () => act(async () => onTouchesUp({ changedTouches: [{ x: 5, y: 5 }] }, { end: () => {} }));
  onTouchesDown({ changedTouches: [{ x: 5, y: 5 }] });
  // The button becomes enabled under the finger, but `start` was left null when it came down. The
  // handlers read earlier still work, since they reach the new `onPress` through a ref.
  await act(async () => page.update(<OtherThumbButton onPress={tap} />));
  await lift();
  expect(tap).not.toHaveBeenCalled();
  onTouchesDown({ changedTouches: [{ x: 5, y: 5 }] });
  await lift();
  expect(tap).toHaveBeenCalledTimes(1);
  await act(async () => page.unmount());
});

test('a thumb that has rested on the board for long taps nothing there when it leaves', async () => {
  jest.useFakeTimers();
  const tap = jest.fn();
  let page!: ReactTestRenderer;
  await act(async () => {
    page = create(<OtherThumbButton {...THUMBS_REST_HERE} onPress={tap} />);
  });
  // The host view's responder props lead to the button's own press handling, without the gesture.
  const [{ props }] = page.root.findAll((view) => typeof view.type === 'string' && view.props.onResponderGrant);
  const touch = { nativeEvent: { pageX: 5, pageY: 5 }, persist: () => {}, currentTarget: { measure: () => {} } };
  const touchFor = (ms: number) =>
    act(async () => {
      props.onResponderGrant(touch);
      jest.advanceTimersByTime(ms);
      props.onResponderRelease(touch);
      jest.advanceTimersByTime(1000);
    });
  // The empty `onLongPress` takes the touch at 1200 ms, so letting go after 3000 ms is no press,
  // while 400 ms is.
  await touchFor(3000);
  expect(tap).not.toHaveBeenCalled();
  await touchFor(400);
  expect(tap).toHaveBeenCalledTimes(1);

  // Beside another thumb only the gesture hears of it.
  const { onTouchesDown, onTouchesUp } = page.root.findByType(GestureDetector).props.gesture.handlers;
  const touchBesideFor = (ms: number) =>
    act(async () => {
      onTouchesDown({ changedTouches: [{ x: 5, y: 5 }] });
      jest.advanceTimersByTime(ms);
      onTouchesUp({ changedTouches: [{ x: 5, y: 5 }] }, { end: () => {} });
      jest.advanceTimersByTime(1000);
    });
  putDown(2);
  // Here `up` compares the times itself: 3000 ms is more than the `longest` of 1200 ms, 400 ms is
  // not. The fake timers also move `Date.now`, which both handlers read.
  await touchBesideFor(3000);
  expect(tap).toHaveBeenCalledTimes(1);
  await touchBesideFor(400);
  expect(tap).toHaveBeenCalledTimes(2);
  await act(async () => page.unmount());
  jest.useRealTimers();
});

test('a short tap beside a resting thumb is no long press, though the button learns of its end only when that thumb leaves', async () => {
  jest.useFakeTimers();
  const tap = jest.fn();
  const hold = jest.fn();
  let page!: ReactTestRenderer;
  await act(async () => {
    page = create(<OtherThumbButton delayLongPress={350} onPress={tap} onLongPress={hold} />);
  });
  const [{ props }] = page.root.findAll((view) => typeof view.type === 'string' && view.props.onResponderGrant);
  const { onTouchesDown, onTouchesUp } = page.root.findByType(GestureDetector).props.gesture.handlers;
  const grant = { nativeEvent: { pageX: 5, pageY: 5 }, persist: () => {}, currentTarget: { measure: () => {} } };
  putDown(2);
  await act(async () => {
    onTouchesDown({ changedTouches: [{ x: 5, y: 5 }] });
    // The button never gets a release, so its 350 ms run out within the 1000 ms below. `hasLeft`
    // is true by then, which keeps `hold` from being called.
    props.onResponderGrant(grant);
    onTouchesUp({ changedTouches: [{ x: 5, y: 5 }] }, { end: () => {} });
    jest.advanceTimersByTime(1000);
  });
  expect([tap, hold].map(({ mock }) => mock.calls.length)).toEqual([1, 0]);
  // Alone it is one.
  await act(async () => onTouchesDown({ changedTouches: [{ x: 5, y: 5 }] }));
  await act(async () => {
    // Coming down has cleared `isHeard`, but `heardIn` would still match without a new touch, and
    // the long press would be ignored.
    putDown(1);
    props.onResponderGrant(grant);
    jest.advanceTimersByTime(1000);
  });
  expect(hold).toHaveBeenCalledTimes(1);
  await act(async () => page.unmount());
  jest.useRealTimers();
});

test.each([
  ['beside a resting thumb', 2],
  ['of which a phone has told only the gesture so far', 1],
])('of two hasty taps %s only the first one counts', async (_which, fingers) => {
  const tap = jest.fn();
  let page!: ReactTestRenderer;
  await act(async () => {
    page = create(<OtherThumbButton onPress={tap} />);
  });
  putDown(fingers);
  const { onTouchesDown, onTouchesUp } = page.root.findByType(GestureDetector).props.gesture.handlers;
  const touch = { changedTouches: [{ x: 5, y: 5, absoluteX: 100 * fingers, absoluteY: 205 }] };
  /** A busy phone tells of all that has happened by then at once. */
  const tapAt = (...times: number[]) =>
    act(async () => {
      const date = jest.spyOn(Date, 'now');
      for (const at of times) {
        // Each handler reads `Date.now` once, so its value is queued just before the call: a
        // finger that comes down at 1000 lifts at 1060.
        date.mockReturnValueOnce(at);
        onTouchesDown(touch);
        date.mockReturnValueOnce(at + 60);
        onTouchesUp(touch, { end: () => {} });
      }
      date.mockRestore();
    });
  const now = Date.now();
  // Both taps arrive together, but their dates are 200 ms apart, and the second is dropped. The
  // next one is dated 500 ms after that and counts, although it arrives almost at once: the dates
  // matter, not the arrival.
  await tapAt(now - 900, now - 700);
  expect(tap).toHaveBeenCalledTimes(1);
  await tapAt(now - 200);
  expect(tap).toHaveBeenCalledTimes(2);
  await act(async () => page.unmount());
});
