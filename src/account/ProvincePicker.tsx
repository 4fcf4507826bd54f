/*
 * Lets the player choose a province from a searchable list in a full-screen modal. The field keeps
 * only whether the modal is open; the chosen province belongs to the parent, which passes it in as
 * `value` and learns of a new one through `onChange`. A tap on a row goes through `pick`, which
 * reports the name and closes the list. Closing the list in another way leaves the value as it
 * was.
 */
import { useMemo, useState } from 'react';
import { FlatList, type StyleProp, StyleSheet, Text, TextInput, View, type ViewStyle } from 'react-native';
import { AppModal } from '../ui/AppModal';
import { column } from '../ui/column';
import { useAppSafeArea } from '../ui/insets';
import { KeyboardAvoider } from '../ui/keyboard';
import { Pressable } from '../ui/Pressable';
import { colors, spacing } from '../ui/theme';
import { gateStyles } from './gateStyles';
import { findProvinces } from './provinces';

interface CityPickerFieldProps {
  /**
   * An empty string means that nothing is chosen yet, and the placeholder is shown.
   */
  value: string;
  onChange: (city: string) => void;
  placeholder?: string;
  style?: StyleProp<ViewStyle>;
}

/** Shows the chosen province and opens a searchable list of all of them. */
export function CityPickerField({ value, onChange, placeholder = 'İl seç', style }: CityPickerFieldProps) {
  // Also decides whether `ProvinceList` is mounted at all. Each opening therefore mounts a new
  // list with an empty search.
  const [open, setOpen] = useState(false);

  // Reports the choice before closing. Tapping the province that is already chosen calls
  // `onChange` too, with the same name.
  function pick(city: string) {
    onChange(city);
    setOpen(false);
  }

  // The label tells a screen reader what the value stands for: with `Konya` chosen it reads `İl:
  // Konya`, and with nothing chosen it reads the placeholder.
  return (
    <>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={value ? `İl: ${value}` : placeholder}
        style={[gateStyles.field, styles.field, style]}
        onPress={() => setOpen(true)}
      >
        <Text style={[styles.value, !value && styles.placeholder]}>{value || placeholder}</Text>
        <Text style={styles.arrow}>▼</Text>
      </Pressable>
      <AppModal visible={open} transparent={false} animationType="slide" onBack={() => setOpen(false)}>
        {open ? <ProvinceList chosen={value} onPick={pick} onClose={() => setOpen(false)} /> : null}
      </AppModal>
    </>
  );
}

interface ProvinceListProps {
  /**
   * Compared with the rows by exact match, so a value in another spelling, such as `izmir` for
   * `İzmir`, marks no row.
   */
  chosen: string;
  onPick: (city: string) => void;
  onClose: () => void;
}

function ProvinceList({ chosen, onPick, onClose }: ProvinceListProps) {
  const insets = useAppSafeArea();
  const [search, setSearch] = useState('');
  // Filters again only when the search text changes, not when the insets or the chosen province
  // do.
  const found = useMemo(() => findProvinces(search), [search]);

  // The names serve as list keys, so `findProvinces` must not return one twice.
  // `keyboardShouldPersistTaps` lets the first tap on a row pick it while the keyboard is open; by
  // default that tap would only close the keyboard. The header and search field stay outside the
  // list, so they don't scroll away.
  return (
    <KeyboardAvoider style={[styles.list, { paddingTop: insets.top }]}>
      <View style={column}>
        <View style={styles.header}>
          <Text style={styles.title}>İl seç</Text>
          <Pressable accessibilityRole="button" hitSlop={12} onPress={onClose}>
            <Text style={gateStyles.link}>Kapat</Text>
          </Pressable>
        </View>
        <TextInput
          style={[gateStyles.field, styles.search]}
          placeholder="Ara…"
          placeholderTextColor={colors.textLight}
          autoCorrect={false}
          value={search}
          onChangeText={setSearch}
        />
      </View>
      <FlatList
        data={found}
        keyExtractor={(name) => name}
        initialNumToRender={20}
        keyboardShouldPersistTaps="handled"
        contentContainerStyle={[column, { paddingBottom: insets.bottom + spacing.lg }]}
        ListEmptyComponent={<Text style={[gateStyles.lead, styles.empty]}>Bu adda bir il yok.</Text>}
        renderItem={({ item }) => (
          <Pressable
            accessibilityRole="radio"
            aria-checked={item === chosen}
            style={({ pressed }) => [styles.row, (pressed || item === chosen) && styles.rowChosen]}
            onPress={() => onPick(item)}
          >
            <Text style={[styles.rowText, item === chosen && gateStyles.link]}>{item}</Text>
          </Pressable>
        )}
      />
    </KeyboardAvoider>
  );
}

/**
 * `rowChosen` marks both the chosen row and a row being pressed. `value` can shrink, so a long
 * name or a large font doesn't push the arrow out of the field.
 */
const styles = StyleSheet.create({
  field: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  value: { flexShrink: 1, color: colors.text, fontSize: 16 },
  placeholder: { color: colors.textLight },
  arrow: { color: colors.textMuted, fontSize: 12 },
  list: { flex: 1, backgroundColor: colors.bg },
  header: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', padding: spacing.lg },
  title: { color: colors.text, fontSize: 20, fontWeight: '800' },
  search: { marginHorizontal: spacing.lg, marginBottom: spacing.sm },
  row: { paddingHorizontal: spacing.xl, paddingVertical: 14, borderBottomWidth: 1, borderBottomColor: colors.border },
  rowChosen: { backgroundColor: colors.chipFree },
  rowText: { color: colors.text, fontSize: 16 },
  empty: { padding: spacing.xxl },
});
