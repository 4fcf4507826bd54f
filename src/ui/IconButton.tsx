/*
 * Puts an icon or custom content into a round `MultiTouchButton` with the colors of the table.
 * Size sets the circle and the icon together, and the label is required because the button shows
 * no text of its own.
 */
import type { ReactNode } from 'react';
import { StyleSheet } from 'react-native';
import { GameIcon, type GameIconName } from './GameIcon';
import { MultiTouchButton } from './MultiTouchButton';
import { memoWithStableCallbacks } from './memoWithStableCallbacks';
import { T } from './tableTokens';

export interface IconButtonProps {
  icon?: GameIconName;
  onPress?: () => void;
  onLongPress?: () => void;
  size?: number;
  /** Dims the button. It still responds to taps. */
  off?: boolean;
  label: string;
  /** Replaces the icon. */
  children?: ReactNode;
}

/** A round button at a table. */
export const IconButton = memoWithStableCallbacks(function IconButton(props: IconButtonProps) {
  const { icon, onPress, onLongPress, size = 34, off = false, label, children } = props;
  // Half the size as radius gives a circle: 34 wide, radius 17.
  const round = { width: size, height: size, borderRadius: size / 2 };
  // Without a long press handler no delay is passed either. Children that are null or undefined
  // fall back to the icon, whose size follows the button: 0.52 * 34 = 17.68, drawn at 18.
  return (
    <MultiTouchButton
      accessibilityRole="button"
      accessibilityLabel={label}
      hitSlop={6}
      delayLongPress={onLongPress && 350}
      onPress={onPress}
      onLongPress={onLongPress}
      style={({ pressed }) => [styles.icon, round, off && styles.off, pressed && styles.pressed]}
    >
      {children ?? (icon ? <GameIcon name={icon} size={Math.round(0.52 * size)} color={T.text} /> : null)}
    </MultiTouchButton>
  );
});

const styles = StyleSheet.create({
  icon: {
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: T.panel,
    borderWidth: StyleSheet.hairlineWidth,
    borderColor: T.panelBorder,
  },
  off: { opacity: 0.45 },
  pressed: { opacity: 0.75 },
});
