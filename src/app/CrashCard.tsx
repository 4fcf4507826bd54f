/*
 * Draws a centred card that says something went wrong and offers a single button. The component
 * keeps no state and repairs nothing itself: a press only calls `onGoOn`, so whoever renders the
 * card has to take it away and bring the app back.
 */
import { Pressable, StyleSheet, Text, View } from 'react-native';

/**
 * Replaces the app after an error, until the player continues. It uses none of the app's other code, not even the
 * theme, because that could fail as well.
 */
export const CrashCard = ({ onGoOn }: { onGoOn: () => void }) => (
  <View style={styles.backdrop} accessibilityViewIsModal aria-modal>
    <View style={styles.panel}>
      <Text style={styles.symbol}>🃏</Text>
      <Text style={styles.title}>Bir sorun oldu</Text>
      <Text style={styles.text}>
        Uygulama beklenmedik bir hatayla karşılaştı. Devam edersen kaldığın yerden sürer; masan ve bakiyen korunur.
      </Text>
      <Pressable
        accessibilityRole="button"
        style={({ pressed }) => [styles.button, pressed && styles.pressed]}
        onPress={onGoOn}
      >
        <Text style={styles.buttonText}>Devam et</Text>
      </Pressable>
    </View>
  </View>
);

/**
 * The colours and sizes are written out here, so a change of the theme has to be repeated by hand.
 * The panel fills narrow screens: at a width of 360, the backdrop's padding of 24 on both sides
 * leaves it 312.
 */
const styles = StyleSheet.create({
  backdrop: { flex: 1, alignItems: 'center', justifyContent: 'center', padding: 24, backgroundColor: '#121C33' },
  panel: {
    width: '100%',
    maxWidth: 380,
    alignItems: 'center',
    gap: 12,
    padding: 24,
    borderRadius: 20,
    backgroundColor: '#1B2A4A',
  },
  symbol: { fontSize: 44 },
  title: { fontSize: 20, fontWeight: '800', color: '#FFFFFF' },
  text: { fontSize: 15, lineHeight: 22, textAlign: 'center', color: '#CBD5E1' },
  button: {
    alignSelf: 'stretch',
    alignItems: 'center',
    marginTop: 8,
    paddingVertical: 14,
    borderRadius: 14,
    backgroundColor: '#F5A524',
  },
  pressed: { opacity: 0.82 },
  buttonText: { fontSize: 16, fontWeight: '800', color: '#121C33' },
});
