/*
 * Checks that a button counts each tap once although it can learn of it in two ways: from its
 * gesture, and from the ordinary press that the platform may report earlier, later or not at all.
 * The first tests use the bare hook and call both ways by hand in different orders. The later ones
 * render the whole `MultiTouchButton` and call the handlers of its gesture and of its inner view.
 * `putDown` sets how many fingers the app believes are on the screen, which is shared by all
 * tests.
 */
import type { GestureResponderEvent } from 'react-native';
import {
  GestureDetector,
  type GestureStateManager,
  type GestureTouchEvent,
  PointerType,
} from 'react-native-gesture-handler';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { appTouchHandlers } from './fingers';
import { IGNORE_LONG_PRESS_PROPS, MultiTouchButton, useMultiTouchPress } from './MultiTouchButton';

/** Reports this many fingers on the screen to the view around the app. */
const putDown = (fingers: number) =>
  appTouchHandlers.onTouchStart({ nativeEvent: { touches: Array(fingers) } } as GestureResponderEvent);
// Starts each test with one finger, whatever count the test before it left behind.
beforeEach(() => putDown(1));

/** What Android reports to a button that has been tapped. */
const BUTTON_PRESS = { nativeEvent: { pageX: 5, pageY: 5 } } as GestureResponderEvent;
/**
 * The hook's latest result, stored on each render so that a test can call `press` and the gesture
 * handlers directly.
 */
let button!: ReturnType<typeof useMultiTouchPress>;
function Button({ onTap }: { onTap: () => void }) {
  button = useMultiTouchPress(onTap);
  return null;
}

/** Renders a button. `down` and `up` tell its gesture that a finger has touched it or has lifted. */
async function showButton(onTap: () => void, pointerType = PointerType.TOUCH) {
  let page!: ReactTestRenderer;
  await act(async () => {
    page = create(<Button onTap={onTap} />);
  });
  const touch = { changedTouches: [{ x: 5, y: 5 }], pointerType } as GestureTouchEvent;
  const { onTouchesDown, onTouchesUp } = button.gesture.handlers;
  return {
    // The state manager is empty for a touch and has just `end` for a lift, so a handler that
    // called anything else on it would fail the test.
    down: () => act(async () => onTouchesDown?.(touch, {} as GestureStateManager)),
    up: () => act(async () => onTouchesUp?.(touch, { end: () => {} } as GestureStateManager)),
    leave: () => act(async () => page.unmount()),
  };
}

test('a tap beside a resting finger counts once, no matter how long its handler takes', async () => {
  const { now } = performance;
  let busyMs = 0;
  // The clock jumps 500 ms with each call of `tap`, as if the handler had been slow. A duplicate
  // must be recognized even though that much time seems to have passed.
  performance.now = () => now() + busyMs;
  const tap = jest.fn(() => {
    busyMs += 500;
  });
  const { down, up, leave } = await showButton(tap);
  putDown(2);
  await down();
  await up();
  // If the tapping finger came down first, Android also reports the tap to the button itself.
  button.press(BUTTON_PRESS);
  expect(tap).toHaveBeenCalledTimes(1);
  // The button reports the next tap before the gesture does.
  await down();
  // The finger count changes between the touch and the lift. The press that follows counts as the
  // second tap, so the lift after it must add nothing.
  putDown(1);
  putDown(2);
  button.press(BUTTON_PRESS);
  await up();
  expect(tap).toHaveBeenCalledTimes(2);

  // `performance` is shared with the tests that follow, so the real clock has to return.
  performance.now = now;
  await leave();
});

test('a tap counts immediately, and only once, if another finger comes down before it ends', async () => {
  const tap = jest.fn();
  const { down, up, leave } = await showButton(tap);
  // The second finger comes down between touch and lift. Each tap has to count right at the lift,
  // without waiting for a press event.
  for (const times of [1, 2]) {
    await down();
    putDown(2);
    await up();
    expect(tap).toHaveBeenCalledTimes(times);
  }
  // Android reports the first tap to the button only now, when the other thumb lifts.
  button.press(BUTTON_PRESS);
  expect(tap).toHaveBeenCalledTimes(2);
  // The next tap may follow immediately.
  await down();
  putDown(1);
  button.press(BUTTON_PRESS);
  expect(tap).toHaveBeenCalledTimes(3);
  await leave();
});

test('a tap shorter than a frame counts once, even if its touch is reported only after the finger has lifted', async () => {
  const tap = jest.fn();
  const { down, up, leave } = await showButton(tap);
  for (const times of [1, 2]) {
    await down();
    await up();
    putDown(1);
    button.press(BUTTON_PRESS);
    expect(tap).toHaveBeenCalledTimes(times);
  }
  // Here the finger count is reported between touch and lift rather than after the lift, and the
  // press still must not count again.
  await down();
  putDown(1);
  await up();
  button.press(BUTTON_PRESS);
  expect(tap).toHaveBeenCalledTimes(3);
  await leave();
});

test.each([
  ['a screen reader on a phone', {}],
  ['a screen reader or a key in a browser', { pageX: 0, pageY: 0, detail: 0 }],
])('a button that a finger has tapped still responds to %s', async (_who, nativeEvent) => {
  const tap = jest.fn();
  const { down, up, leave } = await showButton(tap);
  await down();
  await up();
  // Starts at 2 because the finger's tap was the first. These presses carry no real position, and
  // they must not be taken for late reports of that tap.
  for (const times of [2, 3]) {
    button.press({ nativeEvent } as GestureResponderEvent);
    expect(tap).toHaveBeenCalledTimes(times);
  }
  await leave();
});

test('a key press in a browser counts once, whether the button reports it before or after the key is released', async () => {
  const tap = jest.fn();
  const { down, up, leave } = await showButton(tap, PointerType.KEY);
  // The same event as the browser case above, where it counts as a new press. Here the gesture
  // reports the same key, so the two belong together and count once.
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

test('a tap counts even if Android reports no touch, because the card or tile under the other thumb was removed', async () => {
  const tap = jest.fn();
  const { down, up, leave } = await showButton(tap);
  await down();
  await up();
  expect(tap).toHaveBeenCalledTimes(1);
  await leave();
});

test("a touch that began while the button was disabled doesn't press it", async () => {
  const tap = jest.fn();
  let page!: ReactTestRenderer;
  await act(async () => {
    page = create(<MultiTouchButton disabled onPress={tap} />);
  });
  putDown(2);
  // These handlers come from the first render and are used again after the update. They therefore
  // have to respect the current `disabled` value, and a touch that began too early has to stay
  // ignored until the next one.
  const { onTouchesDown, onTouchesUp } = page.root.findByType(GestureDetector).props.gesture.handlers;
  const lift = () => act(async () => onTouchesUp({ changedTouches: [{ x: 5, y: 5 }] }, { end: () => {} }));
  onTouchesDown({ changedTouches: [{ x: 5, y: 5 }] });
  await act(async () => page.update(<MultiTouchButton onPress={tap} />));
  await lift();
  expect(tap).not.toHaveBeenCalled();
  onTouchesDown({ changedTouches: [{ x: 5, y: 5 }] });
  await lift();
  expect(tap).toHaveBeenCalledTimes(1);
  await act(async () => page.unmount());
});

test("a thumb that has rested on the board for long doesn't tap when it lifts", async () => {
  jest.useFakeTimers();
  const tap = jest.fn();
  let page!: ReactTestRenderer;
  await act(async () => {
    page = create(<MultiTouchButton {...IGNORE_LONG_PRESS_PROPS} onPress={tap} />);
  });
  // Finds the native view that receives ordinary touches. The string type leaves out the
  // components around it, which may carry the same props.
  const [{ props }] = page.root.findAll((view) => typeof view.type === 'string' && view.props.onResponderGrant);
  const touch = { nativeEvent: { pageX: 5, pageY: 5 }, persist: () => {}, currentTarget: { measure: () => {} } };
  const touchFor = (ms: number) =>
    act(async () => {
      props.onResponderGrant(touch);
      jest.advanceTimersByTime(ms);
      props.onResponderRelease(touch);
      // Lets timers left over from the release run out, so that they can't affect the next touch.
      jest.advanceTimersByTime(1000);
    });
  // A touch of 3000 ms must not count and one of 400 ms must, so the limit in
  // `IGNORE_LONG_PRESS_PROPS` has to lie between them. The same pair is repeated below through the
  // gesture.
  await touchFor(3000);
  expect(tap).not.toHaveBeenCalled();
  await touchFor(400);
  expect(tap).toHaveBeenCalledTimes(1);

  // Beside another thumb, only the gesture receives the touch.
  const { onTouchesDown, onTouchesUp } = page.root.findByType(GestureDetector).props.gesture.handlers;
  const touchBesideFor = (ms: number) =>
    act(async () => {
      onTouchesDown({ changedTouches: [{ x: 5, y: 5 }] });
      jest.advanceTimersByTime(ms);
      onTouchesUp({ changedTouches: [{ x: 5, y: 5 }] }, { end: () => {} });
      jest.advanceTimersByTime(1000);
    });
  putDown(2);
  await touchBesideFor(3000);
  expect(tap).toHaveBeenCalledTimes(1);
  await touchBesideFor(400);
  expect(tap).toHaveBeenCalledTimes(2);
  await act(async () => page.unmount());
  // Fake timers would otherwise stay on for the following tests.
  jest.useRealTimers();
});

test("a short tap beside a resting thumb isn't a long press, even if the button learns of its end only when that thumb lifts", async () => {
  jest.useFakeTimers();
  const tap = jest.fn();
  const hold = jest.fn();
  let page!: ReactTestRenderer;
  await act(async () => {
    page = create(<MultiTouchButton delayLongPress={350} onPress={tap} onLongPress={hold} />);
  });
  const [{ props }] = page.root.findAll((view) => typeof view.type === 'string' && view.props.onResponderGrant);
  const { onTouchesDown, onTouchesUp } = page.root.findByType(GestureDetector).props.gesture.handlers;
  const grant = { nativeEvent: { pageX: 5, pageY: 5 }, persist: () => {}, currentTarget: { measure: () => {} } };
  putDown(2);
  await act(async () => {
    onTouchesDown({ changedTouches: [{ x: 5, y: 5 }] });
    // The inner view is told of the touch but never of its release. Its long press would come due
    // during the 1000 ms, well past the delay of 350, unless the lift seen by the gesture prevents
    // it.
    props.onResponderGrant(grant);
    onTouchesUp({ changedTouches: [{ x: 5, y: 5 }] }, { end: () => {} });
    jest.advanceTimersByTime(1000);
  });
  expect([tap, hold].map(({ mock }) => mock.calls.length)).toEqual([1, 0]);
  // If the finger stays down, the touch is a long press.
  await act(async () => onTouchesDown({ changedTouches: [{ x: 5, y: 5 }] }));
  await act(async () => {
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
  ['that Android has reported only to the gesture so far', 1],
])('counts a double tap %s once', async (_which, fingers) => {
  const tap = jest.fn();
  let page!: ReactTestRenderer;
  await act(async () => {
    page = create(<MultiTouchButton onPress={tap} />);
  });
  putDown(fingers);
  const { onTouchesDown, onTouchesUp } = page.root.findByType(GestureDetector).props.gesture.handlers;
  // The two cases tap at different places, 200 and 100 units across.
  const touch = { changedTouches: [{ x: 5, y: 5, absoluteX: 100 * fingers, absoluteY: 205 }] };
  /** Delivers all these taps at once, as a busy phone does. */
  const tapAt = (...times: number[]) =>
    act(async () => {
      const date = jest.spyOn(Date, 'now');
      for (const at of times) {
        // Queues one clock reading for the touch and one 60 ms later for the lift. The handlers
        // run back to back, so the real clock would show almost no time between the taps.
        date.mockReturnValueOnce(at);
        onTouchesDown(touch);
        date.mockReturnValueOnce(at + 60);
        onTouchesUp(touch, { end: () => {} });
      }
      date.mockRestore();
    });
  const now = Date.now();
  // Two touches 200 ms apart count as one tap. The next begins 500 ms after the second and counts
  // again, so the times at which the taps were made decide, not the moment they are delivered.
  await tapAt(now - 900, now - 700);
  expect(tap).toHaveBeenCalledTimes(1);
  await tapAt(now - 200);
  expect(tap).toHaveBeenCalledTimes(2);
  await act(async () => page.unmount());
});
