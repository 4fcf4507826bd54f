import { useContext } from 'react';
import { useWindowDimensions } from 'react-native';
import { SafeAreaFrameContext } from 'react-native-safe-area-context';

/**
 * Returns the size of the area that the app draws in. Before Android 15, the window size may exclude the system bars,
 * although the app is drawn behind them too. While the phone rotates, window and frame briefly disagree about the
 * orientation; then the window size counts.
 */
export function useScreenSize(): { width: number; height: number } {
  const { width, height } = useWindowDimensions();
  const frame = useContext(SafeAreaFrameContext);
  if (!frame || frame.width > frame.height !== width > height) return { width, height };
  return { width: Math.max(width, frame.width), height: Math.max(height, frame.height) };
}
