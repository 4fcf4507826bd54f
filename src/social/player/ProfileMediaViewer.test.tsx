/*
 * Tests the viewer inside a small owner that holds the index, as a screen would. Fake timers drive
 * the five seconds of a photo, and the tests call the image's and the video's callbacks
 * themselves, since nothing really loads or plays. After a photo is shown, `load` has to run
 * before its time counts.
 */
import { useState } from 'react';
import { Image, Text } from 'react-native';
import { getAnimatedStyle } from 'react-native-reanimated';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import type { VideoPlayerProps } from '../../platform/video';
import { simulateTap } from '../../ui/simulateTap';
import { CALL_IDLE, useCallStore } from '../../voice/callStore';
import { type MediaItem, ProfileMediaViewer } from './ProfileMediaViewer';

/**
 * Jest moves `jest.mock` above the imports and lets its factory use outer variables only if their
 * names start with `mock`. The inner function reads this one later, when an item is mounted.
 */
const mockVideo = (_props: VideoPlayerProps) => null;
jest.mock('../../platform/video', () => ({ findVideoComponent: () => mockVideo }));

const photo = (uri: string): MediaItem => ({ type: 'photo', uri });
const video = (uri: string): MediaItem => ({ type: 'video', uri });

let viewer: ReactTestRenderer;
let index: number | null;
let open: (to: number | null) => void;
/**
 * Copies its state to the outer variables on each render, so that a test can read the index and
 * reopen the viewer without remounting it.
 */
function Owner({ items }: { items: MediaItem[] }) {
  const [shown, setShown] = useState<number | null>(0);
  index = shown;
  open = setShown;
  return <ProfileMediaViewer items={items} index={shown} onIndex={setShown} onClose={() => setShown(null)} />;
}
const show = (...items: MediaItem[]) =>
  act(() => {
    viewer = create(<Owner items={items} />);
  });
const wait = (ms: number) => act(() => void jest.advanceTimersByTime(ms));
const load = () => act(() => viewer.root.findByType(Image).props.onLoad());
const playing = () => viewer.root.findByType(mockVideo).props as VideoPlayerProps;
/**
 * Several nested elements can carry the same label and handler. The last match is the innermost of
 * them.
 */
const button = (label: string) =>
  viewer.root.findAll(({ props }) => props.accessibilityLabel === label && props.onPress).at(-1)!.props;
const press = (label: string) => act(() => button(label).onPress());

beforeEach(() => jest.useFakeTimers());
afterEach(() => act(() => viewer.unmount()));

test('each photo stays for five seconds, not counting the time while it loads or is paused, even if the next one is the same photo', () => {
  show(photo('a'), photo('a'));
  wait(9000);
  expect(index).toBe(0);
  load();
  wait(3000);
  press('Durdur');
  wait(9000);
  press('Devam et');
  // 3000 + 1900 ms make 49 ticks, or a progress of 0.98. The next 200 ms add the 50th tick and one
  // to spare for rounding.
  wait(1900);
  expect(index).toBe(0);
  wait(200);
  expect(index).toBe(1);
  wait(9000);
  expect(index).toBe(1);
  load();
  wait(5100);
  expect(index).toBeNull();
});

test('a second tap on “Sonraki” soon after the first one reaches the next photo', () => {
  show(photo('a'), photo('b'), photo('c'));
  act(() => simulateTap(button('Sonraki').onPress));
  expect(index).toBe(1);
  wait(250);
  const cover = viewer.root.findAll(({ props }) => props?.onResponderRelease).at(-1);
  const [{ translateX }] = getAnimatedStyle(cover as never).transform as { translateX: number }[];
  expect(translateX).toBeLessThan(0);
});

test('a photo that fails to load shows an error and waits for the player', () => {
  show(photo('a'), photo('b'));
  // The failed photo has no running timer, so the index is still 0 after nine seconds. Going back
  // from index 0 stays there too.
  act(() => viewer.root.findByType(Image).props.onError());
  wait(9000);
  expect([index, viewer.root.findByType(Text).props.children]).toEqual([0, 'Fotoğraf açılamadı.']);
  press('Önceki');
  expect(index).toBe(0);
  press('Sonraki');
  expect(index).toBe(1);
});

test('a muted video is followed by the next one, also muted, and a single video repeats', () => {
  show(video('a'), video('b'));
  press('Sesi kapat');
  expect(playing()).toMatchObject({ uri: 'a', muted: true, repeat: false });
  act(() => playing().onEnd());
  expect(playing()).toMatchObject({ uri: 'b', muted: true });
  act(() => playing().onEnd());
  expect(index).toBeNull();
  // The viewer stayed mounted while it was closed, so it still knows that the sound is off.
  act(() => open(0));
  expect(playing().muted).toBe(true);
  act(() => viewer.unmount());

  show(video('a'));
  expect(playing().repeat).toBe(true);
  act(() => playing().onEnd());
  expect(index).toBe(0);
});

test('a video pauses while a call covers it, and continues afterwards unless the player had paused it', () => {
  show(video('a'));
  const pausedDuringAndAfterCall = () =>
    [{ phase: 'incoming' as const }, CALL_IDLE].map((call) => {
      act(() => useCallStore.setState(call));
      return playing().paused;
    });
  expect(pausedDuringAndAfterCall()).toEqual([true, false]);
  press('Durdur');
  expect(pausedDuringAndAfterCall()).toEqual([true, true]);
});
