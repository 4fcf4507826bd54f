/*
 * Draws the given tabs in equal widths and marks the one whose id equals `value`. It keeps no
 * state: a press just reports an id, and the selection moves when the parent passes a new `value`.
 */
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { ScalePress } from '../../ui/Buttons';
import { FitText } from '../../ui/FitText';
import { colors } from '../../ui/theme';

interface TabSwitchProps<Id extends string> {
  /**
   * Shown in this order. The ids must differ, as they also serve as React keys.
   */
  tabs: readonly { id: Id; label: string }[];
  /**
   * If no tab has this id, none is marked as selected.
   */
  value: Id;
  /** Background colour of the selected tab. */
  color: string;
  /**
   * Also called when the selected tab is pressed again, so it should tolerate an unchanged id.
   */
  onChange: (id: Id) => void;
  style: StyleProp<ViewStyle>;
}

/** A row of tabs that select a part of a list. */
export const TabSwitch = <Id extends string>({ tabs, value, color, onChange, style }: TabSwitchProps<Id>) => (
  <View accessibilityRole="tablist" style={[styles.tabs, style]}>
    {tabs.map(({ id, label }) => (
      <ScalePress
        key={id}
        accessibilityRole="tab"
        aria-selected={id === value}
        hitSlop={4}
        onPress={() => onChange(id)}
        style={[styles.tab, id === value && { backgroundColor: color }]}
      >
        <FitText minimumFontScale={0.8} style={[styles.text, id === value && styles.chosen]}>
          {label}
        </FitText>
      </ScalePress>
    ))}
  </View>
);

const styles = StyleSheet.create({
  tabs: { flexDirection: 'row', gap: 4, padding: 4, borderRadius: 16, backgroundColor: '#E6EAF2' },
  tab: { flex: 1, height: 36, alignItems: 'center', justifyContent: 'center', paddingHorizontal: 4, borderRadius: 12 },
  text: { color: colors.textMuted, fontSize: 13, fontWeight: '700' },
  chosen: { color: '#FFFFFF' },
});
