import { StyleSheet, View, type ViewProps } from 'react-native';
import { useKeyboardOverlap } from '../../ui/keyboard';

/**
 * Covers the table and contains the result of a round. While the player types a message, the bottom of the result stays
 * visible above the keyboard: what the round brought, and the button for the next one.
 */
export function RoundEndLayer({ style, children }: Pick<ViewProps, 'style' | 'children'>) {
  const { ref, onLayout, overlap } = useKeyboardOverlap();
  // A result can be taller than the space above the keyboard. Clip it, so it doesn't cover the frame's buttons.
  const aboveKeyboard = { justifyContent: 'flex-end', paddingBottom: overlap + 8, overflow: 'hidden' } as const;
  return (
    <View ref={ref} collapsable={false} onLayout={onLayout} style={[styles.over, style, overlap > 0 && aboveKeyboard]}>
      {children}
    </View>
  );
}

const styles = StyleSheet.create({
  over: { ...StyleSheet.absoluteFill, alignItems: 'center', justifyContent: 'center' },
});
