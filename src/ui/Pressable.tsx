import type { ComponentProps } from 'react';
import { Pressable as AnyPressable } from 'react-native';
import { once } from './SecondTap';

export interface ButtonProps extends ComponentProps<typeof AnyPressable> {
  /** Each tap counts, also a hasty second one. */
  quick?: boolean;
}

/** The library's own, but of two hasty taps at one place only the first one counts. The app makes all its sounds itself. */
export const Pressable = ({ onPress, quick, ...props }: ButtonProps) => (
  <AnyPressable android_disableSound {...props} onPress={onPress && once(onPress, quick)} />
);
