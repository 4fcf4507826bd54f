/*
 * Fills the screen with a clock, a heading and a short text that say this section is coming, above
 * a button that leads away. It has no state of its own; it needs just the safe area and a
 * navigation object.
 */
import { StyleSheet, Text, View } from 'react-native';
import Svg, { Circle, Path } from 'react-native-svg';
import { PrimaryButton } from './Buttons';
import { useAppSafeArea } from './insets';
import { colors, spacing } from './theme';

interface LaterScreenProps {
  navigation: { canGoBack(): boolean; goBack(): void; navigate(route: 'Main'): void };
}

/** Stands where a part of the app is still being built. */
export function LaterScreen({ navigation }: LaterScreenProps) {
  const insets = useAppSafeArea();
  // Without a screen to go back to, for example when this one is the first in the history, the
  // button opens `Main`, so the player isn't stuck here.
  const leave = () => (navigation.canGoBack() ? navigation.goBack() : navigation.navigate('Main'));
  return (
    <View style={[styles.screen, { paddingTop: insets.top, paddingBottom: insets.bottom + spacing.xxl }]}>
      <View style={styles.middle}>
        <Svg width={84} height={84} viewBox="0 0 84 84" fill="none">
          <Circle cx={42} cy={42} r={40} fill={colors.primarySoft} />
          <Circle cx={42} cy={42} r={19} stroke={colors.primary} strokeWidth={4} />
          <Path
            d="M42 31 V42.5 L49.5 47"
            stroke={colors.primary}
            strokeWidth={4}
            strokeLinecap="round"
            strokeLinejoin="round"
          />
        </Svg>
        <Text accessibilityRole="header" style={styles.title}>
          Yakında burada
        </Text>
        <Text style={styles.text}>Bu bölüm hazırlanıyor. Açıldığında buradan gireceksin.</Text>
      </View>
      <PrimaryButton title="Geri dön" variant="dark" onPress={leave} />
    </View>
  );
}

/**
 * The middle part takes all free height, which centers the message and pushes the button to the
 * bottom. The insets are added where the screen is rendered because they depend on the device.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, paddingHorizontal: spacing.xxl, backgroundColor: colors.bg },
  middle: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: spacing.md },
  title: { marginTop: spacing.sm, color: colors.text, fontSize: 20, fontWeight: '800', textAlign: 'center' },
  text: { maxWidth: 280, color: colors.textMuted, fontSize: 14, lineHeight: 20, textAlign: 'center' },
});
