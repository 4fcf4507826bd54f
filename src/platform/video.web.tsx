/*
 * Plays a video in the browser through a plain `<video>` element, taking the same props as the
 * phone's component. Attributes and events of the element carry most of them, while an effect
 * turns `paused` into calls of `play` and `pause`.
 */
import { type ComponentType, type CSSProperties, useEffect, useRef } from 'react';
import type { VideoPlayerProps } from './video';

const FILL: CSSProperties = { position: 'absolute', width: '100%', height: '100%', objectFit: 'cover' };

function PageVideo({ uri, paused, muted, repeat, onReady, onProgress, onEnd, onError }: VideoPlayerProps) {
  const video = useRef<HTMLVideoElement>(null);
  useEffect(() => {
    if (paused) video.current?.pause();
    // The promise rejects if the element is removed before playback starts.
    else video.current?.play().catch(() => undefined);
  }, [paused]);
  // Until the metadata is loaded, `duration` is NaN, so the comparison fails and no progress is
  // reported.
  return (
    <video
      ref={video}
      src={uri}
      muted={muted}
      loop={repeat}
      playsInline
      onCanPlay={onReady}
      onTimeUpdate={({ currentTarget: { currentTime, duration } }) =>
        duration > 0 && onProgress(currentTime / duration)
      }
      onEnded={onEnd}
      onError={onError}
      style={FILL}
    />
  );
}

export const findVideoComponent = (): ComponentType<VideoPlayerProps> | null => PageVideo;
