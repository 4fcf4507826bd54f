import { useContext } from 'react';
import { useWindowDimensions } from 'react-native';
import { SafeAreaFrameContext } from 'react-native-safe-area-context';

/**
 * The room that the app draws in. Before Android 15 the size of the window leaves out the system's own bars, though the app
 * lies below them too. While the phone turns, the two don't fit together for a moment: then the window counts.
 */
export function useScreenSize(): { width: number; height: number } {
  const { width, height } = useWindowDimensions();
  const frame = useContext(SafeAreaFrameContext);
  if (!frame || frame.width > frame.height !== width > height) return { width, height };
  return { width: Math.max(width, frame.width), height: Math.max(height, frame.height) };
}
