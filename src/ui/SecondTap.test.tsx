/*
 * Checks which of several presses count when they follow each other closely. `Button` hands the
 * handler from `useOnce` to the tests, which feed it presses with chosen times and count the calls
 * of `pressed`. The last test asks `useOpeningTap` the same about a choice that has just appeared,
 * by moving the fake clock.
 */
import type { ReactElement } from 'react';
import type { GestureResponderEvent, PointerEvent } from 'react-native';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { fakeTap } from './fakeTap';
import { fingerWatch } from './fingers';
import type { ButtonProps } from './Pressable';
import { type OnPress, useOnce, useOpeningTap } from './SecondTap';

const pressed = jest.fn();
/**
 * Each render of `Button` replaces this, so a tap after `show` meets the state just rendered.
 */
let press!: OnPress;
function Button(props: ButtonProps) {
  press = useOnce(pressed, props)!;
  return null;
}

/**
 * The last tap outlives a test, because `SecondTap` keeps it in a module variable. A start one
 * hour later puts it far beyond every pause.
 */
let hour = 0;
let page!: ReactTestRenderer;
beforeEach(async () => {
  jest.useFakeTimers();
  pressed.mockClear();
  hour += 3_600_000;
  await act(async () => {
    page = create(<Button />);
  });
});
afterEach(() => act(async () => page.unmount()));

/** Renders the button that the next tap meets. */
const show = (button: ReactElement) => act(async () => page.update(button));

/**
 * `off` and `on` have no key, so React keeps one button with one id, and only its state changes.
 */
const off = <Button accessibilityLabel="Ses" aria-checked={false} />;
const on = <Button accessibilityLabel="Ses" aria-checked />;
/**
 * Only the words before the comma belong to the state, so both contents give `Hane 5`.
 */
const point = (content: string) => <Button accessibilityLabel={`Hane 5, ${content}`} />;
const saying = (text: string) => <Button>{text}</Button>;
/**
 * Another key mounts another button with a new id, although the label is the same.
 */
const back = (screen: string) => <Button key={screen} accessibilityLabel="Geri" />;

// A tap reads as start, end and an optional x, in milliseconds. The pause runs from one tap's end
// to the next one's start: 80 to 230 is 150, below 220, so the second is ignored. After a change
// the limit is 480: a start at 530 leaves 450 and is ignored, while 580 leaves 500 and counts.
test.each<[string, taps: string, found: ReactElement[], counted: number]>([
  ['two hasty taps on one button', '0-80 230-310', [off, off], 1],
  ['two taps that meet the same button', '0-165 405-570', [off, off], 2],
  ['two taps on a button of which only the details change', '0-80 330-410', [point('boş'), point('1 taşın')], 2],
  ['two taps of which the second meets a switch that is on by now', '0-80 530-610', [off, on], 1],
  ['two taps of which the second meets other words', '0-80 530-610', [saying('Aç'), saying('Kapat')], 1],
  ['two taps of which the second meets the back button of another screen', '0-80 530-610', [back('a'), back('b')], 1],
  ['two taps between which the player can see the switch move', '0-80 580-660', [off, on], 2],
  ['two taps in two places', '0-80 230-310-130', [off, on], 2],
  ['three hasty taps', '0-80 230-310 460-540', [off, on, on], 1],
  ['the next tap after one that was left out', '0-80 380-460 700-780', [off, on, on], 2],
])('%s', async (_situation, taps, found, counted) => {
  for (const [place, tap] of taps.split(' ').entries()) {
    const [cameAt, leftAt, x] = tap.split('-').map(Number);
    await show(found[place]);
    fakeTap(press, hour + cameAt, hour + leftAt, x);
    // Runs the zero timeout in which `isSecondTap` stores the button's state. Otherwise the next
    // tap would find an empty state and have to wait 480 ms even on an unchanged button.
    jest.advanceTimersByTime(1);
  }
  expect(pressed).toHaveBeenCalledTimes(counted);
});

test('a busy phone reports two taps before it shows what the first one did: the second is left out', () => {
  // The pause of 300 ms would do for an unchanged button, but no timer has run between the taps,
  // so the state isn't stored yet and 480 applies.
  for (const at of [0, 380]) fakeTap(press, hour + at, hour + at + 80);
  expect(pressed).toHaveBeenCalledTimes(1);
});

test('a mouse needs no longer for what has changed', async () => {
  const { onPointerDown } = fingerWatch;
  for (const [at, button] of [off, on].entries()) {
    const timeStamp = hour + 400 * at;
    await show(button);
    onPointerDown({ nativeEvent: { pointerType: 'mouse', timeStamp } } as unknown as PointerEvent);
    // The second press begins 300 ms after the first ended, which is enough for a mouse's 220 but
    // not for a finger's 480.
    press({ nativeEvent: { pageX: 5, pageY: 5, timeStamp: timeStamp + 100 } } as unknown as GestureResponderEvent);
  }
  expect(pressed).toHaveBeenCalledTimes(2);
});

test('every tap on a quick button counts, but none presses the button that takes its place', async () => {
  await show(<Button quick />);
  for (const at of [0, 150, 300]) fakeTap(press, hour + at, hour + at + 60);
  expect(pressed).toHaveBeenCalledTimes(3);
  await show(<Button key="b" />);
  // The last quick tap ended at 360, so 340 ms have passed, too few for a different button.
  fakeTap(press, hour + 700, hour + 760);
  expect(pressed).toHaveBeenCalledTimes(3);
});

test('keys and screen readers press as often as they like', () => {
  // Without `pageX` a press has no place, and the handler passes it on before it looks at times.
  for (const _time of [1, 2]) press({ nativeEvent: {} } as GestureResponderEvent);
  expect(pressed).toHaveBeenCalledTimes(2);
});

let belongsToOpening!: () => boolean;
function Choice({ about }: { about?: string }) {
  belongsToOpening = useOpeningTap(about);
  return null;
}

test('a choice that came up under the finger hears the next tap, not the second half of the one that brought it', async () => {
  const wait = (ms: number) => act(async () => jest.advanceTimersByTimeAsync(ms));
  await act(async () => page.update(<Choice />));
  await wait(250);
  expect(belongsToOpening()).toBe(true);
  await wait(250);
  expect(belongsToOpening()).toBe(false);
  // The same buttons mean something else now.
  await act(async () => page.update(<Choice about="vote" />));
  // The new `about` restarts the 480 ms, which had run out after 500.
  expect(belongsToOpening()).toBe(true);
});
