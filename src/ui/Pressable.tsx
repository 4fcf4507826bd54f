import type { ComponentProps, ElementType } from 'react';
import { Pressable as AnyPressable } from 'react-native';
import { useSingleTap } from './doubleTap';

export interface AppPressableProps extends ComponentProps<typeof AnyPressable> {
  /** Counts every tap, even the second one of a double tap. */
  quick?: boolean;
  /** The component to render, if the button is animated. */
  as?: ElementType;
}

/** React Native's `Pressable` without its click sound. It ignores the second tap of an accidental double tap. */
export function Pressable({ as: Button = AnyPressable, ...button }: AppPressableProps) {
  const { onPress, quick, ...props } = button;
  const press = useSingleTap(onPress, button);
  return <Button android_disableSound {...props} onPress={press} />;
}
