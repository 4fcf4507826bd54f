import { StyleSheet, View, type ViewProps } from 'react-native';
import { useKeyboardOverlap } from '../../ui/keyboard';

/**
 * Lies over the table and holds the count of a round. Who is writing to the table then sees its foot above the keyboard: what
 * the round brought, and the way on.
 */
export function RoundEndLayer({ style, children }: Pick<ViewProps, 'style' | 'children'>) {
  const { ref, onLayout, overlap } = useKeyboardOverlap();
  // A count that is too high for what is left must not cover the frame's buttons.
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
