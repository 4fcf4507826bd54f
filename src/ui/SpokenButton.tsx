import { type ButtonProps, Pressable } from './Pressable';

/**
 * For screen readers and keys, over what fingers reach by a gesture of its own: it lets them through. So would `none`, but then
 * a phone's screen reader no longer finds it under the finger that explores the screen.
 */
export const SpokenButton = (props: ButtonProps) => (
  <Pressable accessibilityRole="button" pointerEvents="box-none" {...props} />
);
