import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import Animated from 'react-native-reanimated';
import { bakedAnimation } from './bakedAnimation';
import { useAmbientMotion } from './reducedMotion';

/**
 * Returns the movement of a light that crosses a surface in `passMs` and then stays away for `restMs`. Create it once,
 * outside of components.
 */
export const sheenAnimation = (passMs: number, restMs: number) =>
  ({
    ...bakedAnimation(
      passMs + restMs,
      (t) => {
        const p = Math.min(1, (t * (passMs + restMs)) / passMs);
        const progress = p < 0.5 ? 2 * p * p : 1 - 2 * (1 - p) ** 2;
        return {
          opacity: Math.min(1, progress / 0.2, (1 - progress) / 0.2),
          transform: [{ translateX: `${100 * progress}%` }],
        };
      },
      40,
    ),
    animationIterationCount: 'infinite',
  }) as const;

interface SheenProps {
  pace: ReturnType<typeof sheenAnimation>;
  /** The appearance of the light. */
  style: StyleProp<ViewStyle>;
}

/** A light that passes over a card or button, which has to clip it. It is rendered only while decoration may move. */
export const Sheen = ({ pace, style }: SheenProps) =>
  useAmbientMotion() ? (
    <Animated.View style={[styles.way, pace]}>
      <View style={[styles.light, style]} />
    </Animated.View>
  ) : null;

const styles = StyleSheet.create({
  way: { position: 'absolute', left: -60, right: 0, top: 0, bottom: 0, pointerEvents: 'none' },
  light: { position: 'absolute', left: 0, top: -40, bottom: -40, backgroundColor: '#FFFFFF' },
});
