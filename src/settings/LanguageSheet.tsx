/*
 * Offers the available languages in a bottom sheet and saves the one that is pressed. The current
 * language comes in as a property and marks its row; the sheet keeps no choice of its own. Saving
 * goes to the app preferences, and the owner of the sheet is told to close it.
 */
import { StyleSheet, Text, View } from 'react-native';
import { buzz, saveAppPrefs } from '../core/store/prefs';
import { LOCALES, t } from '../core/texts';
import { BottomSheet } from '../ui/BottomSheet';
import { Pressable } from '../ui/Pressable';
import { colors, radii, spacing } from '../ui/theme';

export function LanguageSheet({ locale, onClose }: { locale: string; onClose: () => void }) {
  // The sheet closes without waiting for the preference to be saved. Pressing the current language
  // takes the same path, so it is saved again and the sheet closes.
  const choose = (code: string) => {
    void saveAppPrefs({ locale: code });
    onClose();
    buzz(30);
  };
  // The heading is in the current language, not the one being pressed. The pressed style comes
  // last in each row, so a chosen row keeps its background and fades as well while it is held.
  return (
    <BottomSheet onClose={onClose}>
      <Text accessibilityRole="header" style={styles.title}>
        {t('chooseLanguage', locale)}
      </Text>
      {LOCALES.map(({ code, flag, label, hint }) => (
        <Pressable
          key={code}
          accessibilityRole="radio"
          accessibilityLabel={label}
          aria-checked={code === locale}
          onPress={() => choose(code)}
          style={({ pressed }) => [styles.row, code === locale && styles.chosen, pressed && styles.held]}
        >
          <Text style={styles.flag}>{flag}</Text>
          <View style={styles.words}>
            <Text style={styles.label}>{label}</Text>
            <Text style={styles.hint}>{hint}</Text>
          </View>
          {code === locale && <Text style={styles.tick}>✓</Text>}
        </Pressable>
      ))}
    </BottomSheet>
  );
}

const styles = StyleSheet.create({
  title: { marginBottom: spacing.sm, color: colors.text, fontSize: 18, fontWeight: '800' },
  row: {
    minHeight: 56,
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.md,
    paddingHorizontal: spacing.md,
    borderRadius: radii.md,
  },
  chosen: { backgroundColor: colors.chipFree },
  held: { opacity: 0.6 },
  flag: { fontSize: 24 },
  words: { flex: 1 },
  // By default, a browser would align the Arabic label on the right.
  label: { color: colors.text, fontSize: 15, fontWeight: '700', textAlign: 'left', writingDirection: 'ltr' },
  hint: { color: colors.textMuted, fontSize: 12.5 },
  tick: { color: colors.primary, fontSize: 18, fontWeight: '900' },
});
