/*
 * Checks that the phone's video component plays again when the app becomes active, but stays
 * paused while its `paused` prop is set. A fake player records only whether it is playing, and the
 * test itself calls the app state listeners that the component's code has registered.
 */
import { AppState, type AppStateStatus } from 'react-native';
import { act, create, type ReactTestRenderer } from 'react-test-renderer';
import { findVideoComponent, type VideoPlayerProps } from './video';

/**
 * Jest lets a mock factory refer to an outer variable only if its name begins with `mock`.
 */
const mockPlayer = {
  isPlaying: false,
  play: () => {
    mockPlayer.isPlaying = true;
  },
  pause: () => {
    mockPlayer.isPlaying = false;
  },
  addListener: () => ({ remove: () => {} }),
};
jest.mock('expo', () => ({ requireOptionalNativeModule: () => ({}) }));
jest.mock('expo-video', () => ({ useVideoPlayer: () => mockPlayer, VideoView: () => null }));

const listeners = new Set<(state: AppStateStatus) => void>();
jest.spyOn(AppState, 'addEventListener').mockImplementation((_event, listener) => {
  listeners.add(listener);
  return { remove: () => listeners.delete(listener) } as never;
});

test('a video continues when the player returns to the app, unless they had paused it', () => {
  const Video = findVideoComponent()!;
  const draw = (paused: boolean) => <Video {...({ uri: 'a', paused } as VideoPlayerProps)} />;
  const leaveAndReturn = () => {
    // On Android, the library does this.
    mockPlayer.pause();
    for (const state of ['background', 'active'] as const) for (const listener of listeners) listener(state);
  };
  let video!: ReactTestRenderer;
  act(() => {
    video = create(draw(false));
  });
  leaveAndReturn();
  expect(mockPlayer.isPlaying).toBe(true);
  // With `paused` set, the effect pauses the player and returns before asking for a callback on
  // the next return to the app.
  act(() => video.update(draw(true)));
  leaveAndReturn();
  expect(mockPlayer.isPlaying).toBe(false);
  act(() => video.unmount());
});
