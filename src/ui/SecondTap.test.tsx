import { Text, View } from 'react-native';
import { getAnimatedStyle, ReducedMotionConfig, ReduceMotion } from 'react-native-reanimated';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { SecondTapGuard, secondTapWatch, useCatchSecondTap, useOpeningTap } from './SecondTap';

function Sheet() {
  useCatchSecondTap();
  return <Text>sheet</Text>;
}

/** A weak phone takes so long to build what has come to the front. */
let buildMs = 0;
function Work() {
  jest.advanceTimersByTime(buildMs);
  return null;
}

const screens = (front: string | null, sheet = false) => (
  <>
    <SecondTapGuard front={front}>
      <Text>{front}</Text>
    </SecondTapGuard>
    {sheet ? <Sheet /> : null}
    <Work key={front} />
  </>
);

let app: ReactTestRenderer;
const show = (front: string | null, sheet?: boolean) => act(async () => app.update(screens(front, sheet)));
const wait = (ms: number) => act(async () => jest.advanceTimersByTimeAsync(ms));

/** Whether a tap reaches the screens. */
function tap(): boolean {
  const views = app.root.findAllByType(View).map(({ props }) => props);
  for (const { onStartShouldSetResponderCapture: capture } of views) expect(capture?.() ?? false).toBe(false);
  return views.every(({ onStartShouldSetResponder: takes }) => !takes?.());
}

// One clock for all of them: a touch is remembered from one to the next.
beforeAll(() => void jest.useFakeTimers());
beforeEach(async () => {
  await act(async () => {
    app = create(screens('shop', true));
  });
  await wait(1000);
});
afterEach(() => act(async () => app.unmount()));

test.each<[string, front: string | null, sheet: boolean, waitMs: number, isHeard: boolean]>([
  ['the second of two taps on a way back', 'home', true, 150, false],
  ['a tap on something else soon after a way back', 'home', true, 350, true],
  ['the second of two taps that close a sheet', 'shop', false, 150, false],
  ['a tap on something else soon after a sheet', 'shop', false, 350, true],
  ['quick taps at a table', null, false, 50, true],
])('%s', async (_situation, front, sheet, waitMs, isHeard) => {
  expect(tap()).toBe(true);
  await show(front, sheet);
  await wait(waitMs);
  expect(tap()).toBe(isHeard);
});

test('a screen that goes without a touch takes none', async () => {
  expect(tap()).toBe(true);
  await wait(1000);
  await show('home', true);
  expect(tap()).toBe(true);
});

test('a screen that took long to build hears the first tap on it', async () => {
  expect(tap()).toBe(true);
  buildMs = 250;
  await show('home', true);
  buildMs = 0;
  await wait(100);
  expect(tap()).toBe(true);
});

test('the second tap is kept from the screen up to its end, and the next one counts', async () => {
  expect(tap()).toBe(true);
  await show('home', true);
  await wait(250);
  const [caught] = app.root.findAllByType(View).filter(({ props }) => props.onResponderGrant);
  act(() => caught.props.onResponderGrant());
  await wait(100);
  expect(tap()).toBe(false);
  await wait(110);
  expect(tap()).toBe(true);
});

test('the second tap is caught for as long on a phone whose animations are off', async () => {
  // The setting is meant for the whole app, so the library mentions it.
  jest.spyOn(console, 'warn').mockReturnValueOnce();
  let calm!: ReactTestRenderer;
  await act(async () => {
    calm = create(<ReducedMotionConfig mode={ReduceMotion.Always} />);
  });
  expect(tap()).toBe(true);
  await show('home', true);
  const [caught] = app.root.findAllByType(View).filter(({ props }) => props.onResponderGrant);
  const place = () => getAnimatedStyle(caught).transform;
  await wait(200);
  expect(place()).toEqual([{ translateX: 0 }]);
  act(() => caught.props.onResponderGrant());
  await wait(150);
  expect(place()).toEqual([{ translateX: 0 }]);
  await act(async () => calm.unmount());
});

let belongsToOpening!: () => boolean;
function Choice({ about }: { about?: string }) {
  belongsToOpening = useOpeningTap(about);
  return null;
}

test('a choice that came up under the finger hears the next tap, not the second half of the one that brought it', async () => {
  await act(async () => app.update(<Choice />));
  await wait(250);
  expect(belongsToOpening()).toBe(true);
  await wait(250);
  expect(belongsToOpening()).toBe(false);
  // The same buttons mean something else now.
  await act(async () => app.update(<Choice about="vote" />));
  expect(belongsToOpening()).toBe(true);
});

test('a button hears the second half of a double tap as such, however long the first one kept the phone busy', async () => {
  const isSecondTap = secondTapWatch();
  expect(isSecondTap()).toBe(false);
  const busy = jest.spyOn(performance, 'now').mockReturnValue(performance.now() + 500);
  expect(isSecondTap()).toBe(true);
  busy.mockRestore();
  await wait(400);
  expect(isSecondTap()).toBe(false);
});
