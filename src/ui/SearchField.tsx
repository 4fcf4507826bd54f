/*
 * Draws a search box with a magnifier, a text input and, while there is text, a round button that
 * empties it. It keeps no text itself: a change goes out through `onChange` and shows once the
 * parent passes it back as `value`.
 */
import { type StyleProp, StyleSheet, TextInput, View, type ViewStyle } from 'react-native';
import { ScalePress } from './Buttons';
import { LineIcon } from './LineIcon';
import { colors, shadows } from './theme';

interface SearchFieldProps {
  value: string;
  /**
   * Gets the whole new text, and an empty string from the clear button.
   */
  onChange: (text: string) => void;
  placeholder: string;
  /**
   * Comes after the field's own style, so it can override that.
   */
  style?: StyleProp<ViewStyle>;
}

/** Searches the list below it while the player types. */
export function SearchField({ value, onChange, placeholder, style }: SearchFieldProps) {
  return (
    <View style={[styles.field, style]}>
      <LineIcon
        size={18}
        color={colors.textMuted}
        d="M10.5 4 A6.5 6.5 0 1 0 10.5 17 A6.5 6.5 0 1 0 10.5 4 M15.4 15.4 L20 20"
      />
      <TextInput
        value={value}
        onChangeText={onChange}
        placeholder={placeholder}
        placeholderTextColor={colors.textLight}
        autoCorrect={false}
        returnKeyType="search"
        style={styles.input}
      />
      {value ? (
        <ScalePress accessibilityLabel="Aramayı temizle" hitSlop={10} onPress={() => onChange('')} style={styles.clear}>
          <LineIcon size={12} color="#FFFFFF" strokeWidth={3} d="M6 6 L18 18 M18 6 L6 18" />
        </ScalePress>
      ) : null}
    </View>
  );
}

/**
 * The clear button is drawn 20 wide, and its `hitSlop` of 10 on each side makes it 40 wide for a
 * finger.
 */
const styles = StyleSheet.create({
  field: {
    height: 48,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    paddingHorizontal: 14,
    borderRadius: 16,
    backgroundColor: colors.surface,
    ...shadows.soft,
  },
  input: { flex: 1, minWidth: 0, height: 48, padding: 0, color: colors.text, fontSize: 15 },
  clear: {
    width: 20,
    height: 20,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 10,
    backgroundColor: colors.textLight,
  },
});
