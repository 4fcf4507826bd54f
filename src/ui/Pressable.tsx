import type { ComponentProps, ElementType } from 'react';
import { Pressable as AnyPressable } from 'react-native';
import { useOnce } from './SecondTap';

export interface ButtonProps extends ComponentProps<typeof AnyPressable> {
  /** Every tap counts, even a hasty second one. */
  quick?: boolean;
  /** The component to press, if it is an animated one. */
  as?: ElementType;
}

/** React Native's own without its click sound. It ignores the second of two taps that mean one. */
export function Pressable({ as: Button = AnyPressable, ...button }: ButtonProps) {
  const { onPress, quick, ...props } = button;
  const press = useOnce(onPress, button);
  return <Button android_disableSound {...props} onPress={press} />;
}
