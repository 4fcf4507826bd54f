import type { ReactNode } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import { playUiSfx } from '../core/sounds';
import { type AppPressableProps, Pressable } from '../ui/Pressable';

interface StageButtonProps extends Omit<AppPressableProps, 'style' | 'children'> {
  style?: StyleProp<ViewStyle>;
  /** Opacity while pressed. */
  heldOpacity?: number;
  heldScale?: number;
  children?: ReactNode;
}

/**
 * A button for the stage, the list of games and the guides. A press changes its style without an animation, because the
 * stage has about a dozen such buttons.
 */
export const StageButton = ({ style, heldOpacity = 0.85, heldScale = 0.95, ...rest }: StageButtonProps) => (
  <Pressable
    accessibilityRole="button"
    onPressIn={playTap}
    {...rest}
    style={({ pressed }) => [style, pressed && { opacity: heldOpacity, transform: [{ scale: heldScale }] }]}
  />
);

const playTap = () => playUiSfx('tap', { vary: true });
