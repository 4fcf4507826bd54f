/*
 * Passes on the window's size without comparing it with a safe area frame.
 */
import { useWindowDimensions } from 'react-native';

export const useScreenSize = (): { width: number; height: number } => useWindowDimensions();
