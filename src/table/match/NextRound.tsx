import { LinearGradient } from 'expo-linear-gradient';
import { StyleSheet, View } from 'react-native';
import { MultiTouchButton } from '../../ui/MultiTouchButton';
import { TableText } from './tableText';

interface NextRoundProps {
  /** Converts a length of the table's design to points. */
  p(u: number): number;
  /** The button's label while the player waits for the others: as shown, and for a screen reader. */
  waiting: { text: string; spokenText: string };
  ramp: readonly [string, string];
  dullRamp: readonly [string, string];
  /** Colour of the text that replaces the button after the last round. */
  ink: string;
  matchOver: boolean;
  secondsLeft?: number | null;
  /** Whether the player has asked for the next round. */
  ready: boolean;
  onNext: () => void;
}

/** The bottom of a round's result, with the button for the next round. The next round also starts automatically. */
export function NextRound(props: NextRoundProps) {
  const { p, waiting, ramp, dullRamp, ink, matchOver, secondsLeft, ready, onNext } = props;
  if (matchOver) {
    return (
      <TableText size={p(16)} style={[styles.centred, { color: ink }]}>
        Maç bitti
      </TableText>
    );
  }
  const height = Math.max(48, p(50));
  return (
    <View style={{ gap: p(8) }}>
      <MultiTouchButton
        accessibilityRole="button"
        accessibilityLabel={ready ? waiting.spokenText : 'Sonraki el'}
        aria-disabled={ready}
        disabled={ready}
        onPress={onNext}
        style={({ pressed }) => pressed && styles.pressed}
      >
        <LinearGradient colors={ready ? dullRamp : ramp} style={[styles.button, { height, borderRadius: height / 2 }]}>
          <TableText size={p(16)}>{ready ? waiting.text : 'Sonraki el'}</TableText>
        </LinearGradient>
      </MultiTouchButton>
      {secondsLeft && secondsLeft > 0 ? (
        <TableText size={p(11)} style={[styles.centred, styles.muted]}>
          {`${secondsLeft} sn sonra yeni el kendiliğinden başlar`}
        </TableText>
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
