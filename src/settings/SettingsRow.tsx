/*
 * Builds the cards and rows that the settings pages are made of. SettingsSection wraps its
 * children one by one and draws a line above each but the first; Children.toArray drops null and
 * false beforehand, so a row left out by a condition leaves no stray line. Row lays out icon,
 * words and right side, and SwitchRow is a Row whose right side is a Toggle.
 */
import { Children, type ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Pressable } from '../ui/Pressable';
import { Toggle } from '../ui/Toggle';
import { colors, radii, spacing } from '../ui/theme';
import { type SettingsIconName, SIcon } from './SIcon';

/** A card of rows, usually with a title above it. */
export const SettingsSection = ({ title, children }: { title?: string; children: ReactNode }) => (
  <View style={styles.section}>
    {title ? (
      <Text accessibilityRole="header" style={styles.sectionTitle}>
        {title}
      </Text>
    ) : null}
    <View style={styles.card}>
      {Children.toArray(children).map((row, index) => (
        <View key={index} style={index > 0 && styles.divided}>
          {row}
        </View>
      ))}
    </View>
  </View>
);

interface RowProps {
  label: string;
  hint?: string;
  icon?: SettingsIconName;
  /** The row's value or switch. Without it, a row that can be pressed shows an arrow. */
  right?: ReactNode;
  /** The value as text, for a screen reader. */
  spokenText?: string;
  /**
   * Decides what the row is: with it a button, without it a plain view that shows no arrow and
   * ignores `spokenText`.
   */
  onPress?: () => void;
  danger?: boolean;
}

/**
 * An undefined colour lets SIcon use its own default. The right side falls back to the arrow just
 * for null or undefined, so a caller can pass an empty string to have neither.
 */
export function Row({ label, hint, icon, right, spokenText, onPress, danger = false }: RowProps) {
  const content = (
    <>
      {icon ? (
        <View style={[styles.icon, danger && styles.dangerIcon]}>
          <SIcon name={icon} color={danger ? colors.danger : undefined} />
        </View>
      ) : null}
      <View style={styles.words}>
        <Text style={[styles.label, danger && styles.danger]}>{label}</Text>
        {hint ? <Text style={styles.hint}>{hint}</Text> : null}
      </View>
      {right ?? (onPress ? <Text style={styles.arrow}>›</Text> : null)}
    </>
  );
  if (!onPress) return <View style={styles.row}>{content}</View>;
  // The label given here stands for the whole row in a screen reader, so the value has to be added
  // to it: "Animasyonlar" with the spoken text "Otomatik" becomes "Animasyonlar, Otomatik".
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={spokenText ? `${label}, ${spokenText}` : label}
      onPress={onPress}
      style={({ pressed }) => [styles.row, pressed && styles.held]}
    >
      {content}
    </Pressable>
  );
}

interface SwitchRowProps extends Pick<RowProps, 'label' | 'hint' | 'icon'> {
  value: boolean;
  onChange: (value: boolean) => void;
}

/**
 * Passes no `onPress`, so the row stays a plain view and the Toggle alone takes the press. The
 * Toggle gets the label too, since a screen reader would otherwise meet a switch without a name.
 */
export const SwitchRow = ({ value, onChange, ...row }: SwitchRowProps) => (
  <Row {...row} right={<Toggle accessibilityLabel={row.label} value={value} onChange={onChange} />} />
);

const styles = StyleSheet.create({
  section: { gap: spacing.sm },
  // Without `textAlign`, a browser would align Arabic text on the right.
  sectionTitle: {
    marginLeft: 6,
    color: colors.textMuted,
    fontSize: 12,
    fontWeight: '800',
    letterSpacing: 0.8,
    textAlign: 'left',
  },
  card: { overflow: 'hidden', borderWidth: 0, borderRadius: radii.xl, backgroundColor: colors.surface },
  divided: { borderTopWidth: 1, borderTopColor: '#EEF1F6' },
  row: {
    minHeight: 56,
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.md,
    paddingVertical: 10,
    paddingHorizontal: 14,
  },
  held: { backgroundColor: '#F5F7FB' },
  icon: {
    width: 34,
    height: 34,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 10,
    backgroundColor: colors.bgMint,
  },
  dangerIcon: { backgroundColor: '#FEECEC' },
  words: { flex: 1, gap: 2 },
  label: { color: colors.text, fontSize: 15, fontWeight: '700', textAlign: 'left' },
  danger: { color: '#C62F2F' },
  hint: { color: colors.textMuted, fontSize: 12.5, lineHeight: 17, textAlign: 'left' },
  arrow: { color: colors.textLight, fontSize: 22, lineHeight: 26 },
});
