/*
 * Shows one of two cards on a gradient, chosen by `checking`: a spinner, or the error with a
 * button to try again. The component has no state and contacts nothing itself. A press calls
 * `onRetry`, and the spinner appears once the parent passes `checking` as true. The button is gone
 * then, so a second check can't be started from here.
 */
import { ActivityIndicator, ScrollView, StatusBar, StyleSheet, Text, View } from 'react-native';
import Svg, { Circle, Path, Rect } from 'react-native-svg';
import { AppGradient } from '../ui/AppGradient';
import { AppLogo, ScalePress } from '../ui/Buttons';
import { useAppSafeArea } from '../ui/insets';
import { colors, radii, spacing } from '../ui/theme';

interface ServerUnavailableScreenProps {
  /** Whether the app is contacting the service right now. */
  checking: boolean;
  /**
   * Called for each press of the button, which exists only while `checking` is false.
   */
  onRetry: () => void;
}

/** Replaces all screens if the service is closed to players when the app starts, or if this build has no service. */
export function ServerUnavailableScreen({ checking, onRetry }: ServerUnavailableScreenProps) {
  // The gradient runs beneath the translucent status bar, so the content has to keep clear of it:
  // with a top inset of 44, the logo starts at 92.
  const insets = useAppSafeArea();
  return (
    <AppGradient colors={['#15233F', '#0E1830', '#0A1224']} style={styles.page}>
      <StatusBar translucent backgroundColor="transparent" barStyle="light-content" />
      <ScrollView
        contentContainerStyle={[styles.column, { paddingTop: insets.top + 48, paddingBottom: insets.bottom + 28 }]}
      >
        <AppLogo width={132} />
        <View style={styles.card}>
          {checking ? (
            <>
              <ActivityIndicator size="large" color={colors.accent} />
              <Text style={styles.title}>Sunucuya bağlanılıyor</Text>
              <Text style={styles.line}>Oturum sunucusu doğrulanıyor…</Text>
            </>
          ) : (
            <>
              <ServerOff />
              <Text style={styles.title}>Sunucuya bağlanılamadı</Text>
              <View style={styles.code}>
                <Text style={styles.codeText}>HATA 21</Text>
              </View>
              <Text style={styles.line}>
                Oturum sunucusuna ulaşılamıyor. İnternet bağlantınızı kontrol edip tekrar deneyin.
              </Text>
              <ScalePress onPress={onRetry} style={styles.button}>
                <Text style={styles.buttonText}>Tekrar Dene</Text>
              </ScalePress>
            </>
          )}
        </View>
      </ScrollView>
    </AppGradient>
  );
}

const RED = '#EF4444';

/**
 * Later shapes cover earlier ones, so the order matters. The wide dark line cuts a gap into the
 * boxes before the narrow red one is drawn in it; widths of 6.5 and 2.4 leave about 2 units of
 * dark on either side. Each dot sits at half the height of its box, as in 17 + 9.5 / 2 = 21.75,
 * and has to move with it.
 */
const ServerOff = () => (
  <Svg width={56} height={56} viewBox="0 0 56 56" fill="none">
    <Circle cx={28} cy={28} r={27} fill={RED} fillOpacity={0.14} />
    <Rect x={16} y={17} width={24} height={9.5} rx={3} stroke={RED} strokeWidth={2.4} />
    <Rect x={16} y={29.5} width={24} height={9.5} rx={3} stroke={RED} strokeWidth={2.4} />
    <Circle cx={21.4} cy={21.75} r={1.5} fill={RED} />
    <Circle cx={21.4} cy={34.25} r={1.5} fill={RED} />
    <Path d="M14 42 L42 14" stroke="#33213B" strokeWidth={6.5} strokeLinecap="round" />
    <Path d="M14 42 L42 14" stroke={RED} strokeWidth={2.4} strokeLinecap="round" />
  </Svg>
);

/**
 * The border and the fill of `code` repeat `RED` as 239, 68, 68 with less opacity, so a new red
 * has to be entered there as well.
 */
const styles = StyleSheet.create({
  page: { flex: 1 },
  column: { alignItems: 'center', paddingHorizontal: spacing.xxl },
  card: {
    width: '100%',
    maxWidth: 360,
    alignItems: 'center',
    gap: spacing.md,
    marginTop: 40,
    padding: spacing.xxl,
    borderRadius: radii.xxl,
    borderWidth: 1,
    borderColor: 'rgba(255, 255, 255, 0.1)',
    backgroundColor: 'rgba(255, 255, 255, 0.06)',
  },
  title: { color: '#FFFFFF', fontSize: 20, fontWeight: '800', textAlign: 'center' },
  line: { color: '#B4C0D6', fontSize: 14, lineHeight: 20, textAlign: 'center' },
  code: {
    paddingVertical: 5,
    paddingHorizontal: 14,
    borderRadius: radii.pill,
    borderWidth: 1,
    borderColor: 'rgba(239, 68, 68, 0.45)',
    backgroundColor: 'rgba(239, 68, 68, 0.14)',
  },
  codeText: { color: '#FCA5A5', fontSize: 13, fontWeight: '700', letterSpacing: 2.5 },
  button: {
    minWidth: 180,
    alignItems: 'center',
    marginTop: spacing.xs,
    paddingVertical: 14,
    paddingHorizontal: spacing.xxl,
    borderRadius: radii.lg,
    backgroundColor: colors.primary,
  },
  buttonText: { color: '#FFFFFF', fontSize: 16, fontWeight: '800' },
});
