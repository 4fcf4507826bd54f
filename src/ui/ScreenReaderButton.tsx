import { type AppPressableProps, Pressable } from './Pressable';

/**
 * A button for screen readers and keys, in a place where fingers use a gesture instead. It lets touches through to the
 * gesture. With `pointerEvents="none"` it would do so too, but a phone's screen reader couldn't find the button by
 * touch.
 */
export const ScreenReaderButton = (props: AppPressableProps) => (
  <Pressable accessibilityRole="button" pointerEvents="box-none" {...props} />
);
