/*
 * Supplies scroll view props that allow scrolling only when the content is taller than the view.
 */
import { useState } from 'react';
import type { LayoutChangeEvent } from 'react-native';

/** A page that fits stands still. */
export function useScrollWhenNeeded() {
  const [room, setRoom] = useState(0);
  const [height, setHeight] = useState(0);
  // An excess of up to 1 doesn't count: 600.5 in 600 stays still.
  return {
    scrollEnabled: height > room + 1,
    bounces: false,
    overScrollMode: 'never',
    showsVerticalScrollIndicator: false,
    onLayout: ({ nativeEvent }: LayoutChangeEvent) => setRoom(nativeEvent.layout.height),
    onContentSizeChange: (_width: number, contentHeight: number) => setHeight(contentHeight),
  } as const;
}
