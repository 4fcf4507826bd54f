/*
 * Draws a row of three dots that hop in turn, or rest at a fixed opacity when `moves` is false.
 */
import { StyleSheet, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { backAndForthAnimation } from '../../ui/bakedAnimation';

interface WaitDotsProps {
  size: number;
  color: string;
  moves: boolean;
}

/**
 * The delays stagger the dots, so they don't rise together. The percentages refer to the dot's own
 * height, so a dot of size 8 rises by 4.
 */
const HOPS = [0, 200, 400].map((delay) =>
  backAndForthAnimation(
    { opacity: 0.25, transform: [{ translateY: '0%' }] },
    { opacity: 1, transform: [{ translateY: '-50%' }] },
    600,
    delay,
  ),
);

/** Shown during another player's turn. */
export const WaitDots = ({ size, color, moves }: WaitDotsProps) => (
  <View style={[styles.row, { gap: 0.75 * size }]}>
    {HOPS.map((hop, i) => (
      <Animated.View
        key={i}
        style={[
          { width: size, height: size, borderRadius: size / 2, backgroundColor: color },
          moves ? hop : styles.still,
        ]}
      />
    ))}
  </View>
);

const styles = StyleSheet.create({ row: { flexDirection: 'row' }, still: { opacity: 0.7 } });
