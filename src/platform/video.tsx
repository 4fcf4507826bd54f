import { requireOptionalNativeModule } from 'expo';
import { type ComponentType, useEffect, useRef } from 'react';
import { StyleSheet } from 'react-native';
import { onAppActive } from './appState';

export interface VideoPlayerProps {
  uri: string;
  paused: boolean;
  muted: boolean;
  /** Plays the video again whenever it ends. Phones call `onEnd` each time, but browsers don't. */
  repeat: boolean;
  /** Called whenever the video is ready to play: at the start, and again after each pause for loading. */
  onReady: () => void;
  /** Called several times a second with the played part, from 0 to 1. */
  onProgress: (fraction: number) => void;
  onEnd: () => void;
  onError: () => void;
}

const library = () => require('expo-video') as typeof import('expo-video');
const REPORT_SECONDS = 0.2;

/** A video that fills its parent, without controls. It pauses while the app is in the background. */
function PhoneVideo({ uri, paused, muted, repeat, ...events }: VideoPlayerProps) {
  const { useVideoPlayer, VideoView } = library();
  const player = useVideoPlayer(uri, (newPlayer) => {
    newPlayer.timeUpdateEventInterval = REPORT_SECONDS;
    newPlayer.staysActiveInBackground = false;
  });
  const latest = useRef(events);
  latest.current = events;

  useEffect(() => {
    const subscriptions = [
      player.addListener('statusChange', ({ status }) => {
        if (status === 'readyToPlay') latest.current.onReady();
        if (status === 'error') latest.current.onError();
      }),
      player.addListener('timeUpdate', ({ currentTime }) => {
        if (player.duration > 0) latest.current.onProgress(Math.min(1, currentTime / player.duration));
      }),
      player.addListener('playToEnd', () => latest.current.onEnd()),
    ];
    return () => {
      for (const subscription of subscriptions) subscription.remove();
    };
  }, [player]);
  useEffect(() => {
    player.loop = repeat;
    player.muted = muted;
  }, [player, repeat, muted]);
  useEffect(() => {
    if (paused) {
      player.pause();
      return;
    }
    player.play();
    // The library pauses the video when the app goes to the background, but never continues it.
    return onAppActive(() => player.play());
  }, [player, paused]);

  return (
    <VideoView
      player={player}
      nativeControls={false}
      contentFit="cover"
      // A texture view fades together with its screen.
      surfaceType="textureView"
      style={StyleSheet.absoluteFill}
    />
  );
}

/**
 * Returns the video component, or null if the app's build lacks the native module, without which expo-video would crash
 * the app.
 */
export const findVideoComponent = (): ComponentType<VideoPlayerProps> | null =>
  requireOptionalNativeModule('ExpoVideo') ? PhoneVideo : null;
