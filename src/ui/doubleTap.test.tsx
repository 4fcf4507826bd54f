/*
 * Plays taps with exact times and positions against the handler from `useSingleTap`, and counts
 * how many get through to `pressed`. A test renders the button that a tap is meant to hit, then
 * calls the handler captured in that render. The time between taps runs from the finger's lift to
 * the next touch, so it is shorter than the distance between their starts. The last test checks
 * `useEarlyTapCheck` by the fake clock instead.
 */
import type { ReactElement } from 'react';
import type { GestureResponderEvent, PointerEvent } from 'react-native';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { type OnPress, useEarlyTapCheck, useSingleTap } from './doubleTap';
import { appTouchHandlers } from './fingers';
import type { AppPressableProps } from './Pressable';
import { simulateTap } from './simulateTap';

const pressed = jest.fn();
/**
 * Replaced in each render, so a tap after `show` goes to the handler of the button that is there
 * now.
 */
let press!: OnPress;
function Button(props: AppPressableProps) {
  press = useSingleTap(pressed, props)!;
  return null;
}

let startAt = 0;
let page!: ReactTestRenderer;
beforeEach(async () => {
  jest.useFakeTimers();
  pressed.mockClear();
  // The last tap is kept in a module variable that outlives a test. An hour's distance keeps it
  // from making the next test's first tap look hasty.
  startAt += 3_600_000;
  await act(async () => {
    page = create(<Button />);
  });
});
afterEach(() => act(async () => page.unmount()));

/** Renders the button that the next tap hits. */
const show = (button: ReactElement) => act(async () => page.update(button));

/**
 * `off` and `on` have no key, so React keeps the same button and id, and only the state differs.
 * Below, another key makes a new button with a new id.
 */
const off = <Button accessibilityLabel="Ses" aria-checked={false} />;
const on = <Button accessibilityLabel="Ses" aria-checked />;
const point = (content: string, place = 5) => <Button key={place} accessibilityLabel={`Hane ${place}, ${content}`} />;
const saying = (text: string) => <Button>{text}</Button>;
const back = (screen: string) => <Button key={screen} accessibilityLabel="Geri" />;

// Each tap is written as the milliseconds at which the finger comes down and lifts, and its x position if that isn't
// 100.
test.each<[string, taps: string, found: ReactElement[], counted: number]>([
  ['counts two quick taps on one button once', '0-80 230-310', [off, off], 1],
  ['counts two slower taps on one button twice', '0-165 405-570', [off, off], 2],
  [
    "counts both taps if only the details in the button's label change",
    '0-80 330-410',
    [point('boş'), point('1 taşın')],
    2,
  ],
  ['ignores the second tap if it hits a switch that has just turned on', '0-80 530-610', [off, on], 1],
  [
    'ignores the second tap if it hits a button whose text has just changed',
    '0-80 530-610',
    [saying('Aç'), saying('Kapat')],
    1,
  ],
  ['ignores the second tap if it hits the back button of another screen', '0-80 530-610', [back('a'), back('b')], 1],
  ['counts both taps if the player has had time to see the switch move', '0-80 580-660', [off, on], 2],
  ['counts both taps if they are in different places', '0-80 230-310-130', [off, on], 2],
  ['counts both taps on neighbouring points in Tavla', '0-80 380-460-118', [point('1 taşın'), point('boş', 6)], 2],
  ['counts three quick taps once', '0-80 230-310 460-540', [off, on, on], 1],
  ['counts the next tap after an ignored one', '0-80 380-460 700-780', [off, on, on], 2],
])('%s', async (_situation, taps, found, counted) => {
  // For example, '0-80 530-610' leaves 450 ms between the taps, less than the 480 that a changed
  // button needs, while a second tap at 580 leaves 500 and counts.
  for (const [index, tap] of taps.split(' ').entries()) {
    const [cameAt, leftAt, x] = tap.split('-').map(Number);
    await show(found[index]);
    simulateTap(press, startAt + cameAt, startAt + leftAt, x);
    // Runs the timer that records the button's state. Otherwise, an unchanged button would seem
    // changed, and a second tap after 240 ms would be ignored.
    jest.advanceTimersByTime(1);
  }
  expect(pressed).toHaveBeenCalledTimes(counted);
});

test('ignores the second tap if a busy phone reports it before showing the effect of the first one', () => {
  // The gap of 300 ms would be enough for an unchanged button. But no timer runs between these
  // taps, so the first one's state is still unrecorded and the limit is 480.
  for (const at of [0, 380]) simulateTap(press, startAt + at, startAt + at + 80);
  expect(pressed).toHaveBeenCalledTimes(1);
});

test('counts a second mouse click after the short pause, even if the button has changed', async () => {
  const { onPointerDown } = appTouchHandlers;
  for (const [at, button] of [off, on].entries()) {
    const timeStamp = startAt + 400 * at;
    await show(button);
    // Tells the touch tracking that a mouse is in use. The gap is 300 ms, and for a mouse 220 are
    // enough even if the state differs.
    onPointerDown({ nativeEvent: { pointerType: 'mouse', timeStamp } } as unknown as PointerEvent);
    press({ nativeEvent: { pageX: 5, pageY: 5, timeStamp: timeStamp + 100 } } as unknown as GestureResponderEvent);
  }
  expect(pressed).toHaveBeenCalledTimes(2);
});

test('counts every tap on a quick button, but ignores the next one if another button has replaced it', async () => {
  await show(<Button quick />);
  for (const at of [0, 150, 300]) simulateTap(press, startAt + at, startAt + at + 60);
  expect(pressed).toHaveBeenCalledTimes(3);
  await show(<Button key="b" />);
  // Quick taps are recorded without a button id, so this button counts as a different one. It
  // comes 340 ms after the last lift, which is less than 480.
  simulateTap(press, startAt + 700, startAt + 760);
  expect(pressed).toHaveBeenCalledTimes(3);
});

test('counts every press by a key or a screen reader', () => {
  // Without `pageX`, a press skips the double tap check and isn't recorded as the last tap.
  for (const _time of [1, 2]) press({ nativeEvent: {} } as GestureResponderEvent);
  expect(pressed).toHaveBeenCalledTimes(2);
});

let belongsToOpening!: () => boolean;
function Choice({ about }: { about?: string }) {
  belongsToOpening = useEarlyTapCheck(about);
  return null;
}

test('a choice that opens under the finger ignores the rest of a double tap and then accepts taps', async () => {
  const wait = (ms: number) => act(async () => jest.advanceTimersByTimeAsync(ms));
  await act(async () => page.update(<Choice />));
  await wait(250);
  expect(belongsToOpening()).toBe(true);
  await wait(250);
  expect(belongsToOpening()).toBe(false);
  // The same buttons now have a different meaning.
  await act(async () => page.update(<Choice about="vote" />));
  // A new `about` restarts the wait, although the component stays mounted.
  expect(belongsToOpening()).toBe(true);
});
