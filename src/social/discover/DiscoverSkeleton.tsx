/*
 * Draws four grey cards, enough for two rows, in the place where the players will appear. They
 * take their size from the same hook as the real cards, so the layout doesn't jump when these
 * arrive. A band of light crosses each card if ambient motion is allowed.
 */
import { StyleSheet, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { AppGradient } from '../../ui/AppGradient';
import { bakedAnimation } from '../../ui/bakedAnimation';
import { useAmbientMotion } from '../../ui/reducedMotion';
import { useDiscoverCardSize } from './DiscoverCard';

/**
 * The band moves by its own width: -100% at t = 0, 0% at t = 0.5 and 100% at t = 1. At both ends
 * it is outside the card, which clips it, so the restart of the loop can't be seen.
 */
const SHINE = {
  ...bakedAnimation(4800, (t) => ({ transform: [{ translateX: `${200 * t - 100}%` }] }), 1),
  animationIterationCount: 'infinite',
} as const;

/** Placeholder cards while the players are loading. */
export function DiscoverSkeleton() {
  const size = useDiscoverCardSize();
  const moves = useAmbientMotion();
  return (
    <View accessible accessibilityLabel="Profiller yükleniyor" style={styles.grid}>
      {[0, 1, 2, 3].map((card) => (
        <View key={card} style={[styles.card, size]}>
          <View style={styles.photo} />
          <View style={[styles.bar, { width: '66%' }]} />
          <View style={[styles.bar, { width: '43%' }]} />
          <View style={styles.button} />
          {moves ? (
            <Animated.View style={[StyleSheet.absoluteFill, SHINE]}>
              <AppGradient
                colors={['#FFFFFF00', '#FFFFFFA0', '#FFFFFF00']}
                start={{ x: 0, y: 0 }}
                end={{ x: 1, y: 0 }}
                style={StyleSheet.absoluteFill}
              />
            </Animated.View>
          ) : null}
        </View>
      ))}
    </View>
  );
}

/**
 * The grid ignores touches. Its gap and padding must match the card size, or the second card
 * wraps.
 */
const styles = StyleSheet.create({
  grid: { flexDirection: 'row', flexWrap: 'wrap', gap: 12, paddingHorizontal: 20, pointerEvents: 'none' },
  card: { overflow: 'hidden', borderWidth: 0, borderRadius: 24, backgroundColor: '#E9EDF4' },
  photo: { height: '61%', backgroundColor: '#DCE2EC' },
  bar: { height: 12, marginTop: 10, marginLeft: 12, borderRadius: 6, backgroundColor: '#D5DCE8' },
  button: {
    position: 'absolute',
    left: 10,
    right: 10,
    bottom: 10,
    height: 36,
    borderRadius: 15,
    backgroundColor: '#D5DCE8',
  },
});
