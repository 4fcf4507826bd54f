import { LinearGradient } from 'expo-linear-gradient';
import { StyleSheet, View } from 'react-native';
import { OtherThumbButton } from '../../ui/OtherThumb';
import { Text } from './tableText';

interface NextRoundProps {
  /** A length of the table's design in points. */
  p(u: number): number;
  /** Whom the player waits for after pressing: in sight, and as a screen reader says it. */
  waiting: { text: string; spoken: string };
  ramp: readonly [string, string];
  dullRamp: readonly [string, string];
  /** Of the words that stand in place of the button after the last round. */
  ink: string;
  matchOver: boolean;
  secondsLeft?: number | null;
  /** The player has asked for the next round. */
  ready: boolean;
  onNext: () => void;
}

/** The foot of a round's count: on to the next one, which also begins by itself. */
export function NextRound(props: NextRoundProps) {
  const { p, waiting, ramp, dullRamp, ink, matchOver, secondsLeft, ready, onNext } = props;
  if (matchOver) {
    return (
      <Text size={p(16)} style={[styles.centred, { color: ink }]}>
        Maç bitti
      </Text>
    );
  }
  const height = Math.max(48, p(50));
  return (
    <View style={{ gap: p(8) }}>
      <OtherThumbButton
        accessibilityRole="button"
        accessibilityLabel={ready ? waiting.spoken : 'Sonraki el'}
        aria-disabled={ready}
        disabled={ready}
        onPress={onNext}
        style={({ pressed }) => pressed && styles.pressed}
      >
        <LinearGradient colors={ready ? dullRamp : ramp} style={[styles.button, { height, borderRadius: height / 2 }]}>
          <Text size={p(16)}>{ready ? waiting.text : 'Sonraki el'}</Text>
        </LinearGradient>
      </OtherThumbButton>
      {secondsLeft && secondsLeft > 0 ? (
        <Text size={p(11)} style={[styles.centred, styles.muted]}>
          {`${secondsLeft} sn sonra yeni el kendiliğinden başlar`}
        </Text>
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({
  centred: { textAlign: 'center' },
  muted: { color: 'rgba(255, 255, 255, 0.72)', fontWeight: '600' },
  button: { alignItems: 'center', justifyContent: 'center' },
  pressed: { opacity: 0.85, transform: [{ scale: 0.98 }] },
});
