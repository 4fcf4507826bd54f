import { useState } from 'react';
import type { LayoutChangeEvent } from 'react-native';

/** Returns the props of a scroll view that can't be scrolled if its content fits. */
export function useOverflowScrollProps() {
  const [visibleHeight, setVisibleHeight] = useState(0);
  const [height, setHeight] = useState(0);
  return {
    scrollEnabled: height > visibleHeight + 1,
    bounces: false,
    overScrollMode: 'never',
    showsVerticalScrollIndicator: false,
    onLayout: ({ nativeEvent }: LayoutChangeEvent) => setVisibleHeight(nativeEvent.layout.height),
    onContentSizeChange: (_width: number, contentHeight: number) => setHeight(contentHeight),
  } as const;
}
