/*
 * Renders a game's rules in a bottom sheet: a title, a scrolling list of sections with bulleted
 * items, and a button. The parent owns the visibility: the sheet and the button are both given
 * `onClose`, and the sheet goes away once the parent passes `visible` as false.
 */
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { BottomSheet } from '../../ui/BottomSheet';
import { MultiTouchButton } from '../../ui/MultiTouchButton';
import { colors } from '../../ui/theme';

export interface RuleGroupData {
  /**
   * Also the React key of the section, so the titles within one game's rules have to differ.
   */
  title: string;
  /**
   * Each text is its own React key, so a group must not contain the same text twice.
   */
  items: readonly string[];
}

interface RulesModalProps {
  visible: boolean;
  title: string;
  rules: readonly RuleGroupData[];
  onClose: () => void;
}

/** Shows a game's rules during a match. */
export function RulesModal({ visible, title, rules, onClose }: RulesModalProps) {
  // Unmounts the sheet instead of hiding it, so the list starts at the top when it is opened
  // again.
  if (!visible) return null;
  return (
    <BottomSheet onClose={onClose}>
      <Text accessibilityRole="header" style={styles.title}>
        {title}
      </Text>
      <ScrollView style={styles.list} contentContainerStyle={styles.content}>
        {rules.map((section) => (
          <View key={section.title} style={styles.section}>
            <Text accessibilityRole="header" style={styles.sectionTitle}>
              {section.title}
            </Text>
            {section.items.map((item) => (
              <View key={item} style={styles.item}>
                <View style={styles.bullet} />
                <Text style={styles.text}>{item}</Text>
              </View>
            ))}
          </View>
        ))}
      </ScrollView>
      <MultiTouchButton
        accessibilityRole="button"
        onPress={onClose}
        style={({ pressed }) => [styles.button, pressed && styles.pressed]}
      >
        <Text style={styles.buttonText}>Tamam</Text>
      </MultiTouchButton>
    </BottomSheet>
  );
}

/**
 * The list can shrink but not grow: short rules give a low sheet, and long ones scroll between the
 * title and the button.
 */
const styles = StyleSheet.create({
  title: { color: colors.primaryDark, fontSize: 19, fontWeight: '800', marginBottom: 12 },
  list: { flexGrow: 0, flexShrink: 1, maxHeight: 520 },
  content: { gap: 16, paddingBottom: 8 },
  section: { gap: 8 },
  sectionTitle: { color: colors.primary, fontSize: 15, fontWeight: '800' },
  item: { flexDirection: 'row', gap: 10 },
  bullet: { width: 6, height: 6, marginTop: 8, borderRadius: 3, backgroundColor: '#CBD5E1' },
  text: { flex: 1, color: '#334155', fontSize: 14, lineHeight: 21 },
  button: {
    height: 48,
    alignItems: 'center',
    justifyContent: 'center',
    marginTop: 12,
    borderRadius: 16,
    backgroundColor: colors.primaryDark,
  },
  pressed: { opacity: 0.85 },
  buttonText: { color: '#FFFFFF', fontSize: 16, fontWeight: '800' },
});
