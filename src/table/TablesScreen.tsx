/*
 * Shows the store's tables as a scrolling list below a header, with a short text when there are
 * none. The list is drawn again when the store gets another `tables` value; nothing here loads or
 * sorts them. The rows only display a table and don't react to a tap.
 */
import { FlatList, StyleSheet, Text, View } from 'react-native';
import { GAMES } from '../core/catalog';
import type { Table } from '../core/records';
import { useAppStore } from '../core/store';
import { formatChips } from '../ui/format';
import type { HeaderNavigation } from '../ui/HeaderActions';
import { TAB_BAR_CONTENT_INSET } from '../ui/insets';
import { TabHeader } from '../ui/TabHeader';
import { colors, radii, spacing } from '../ui/theme';

/** The open tables. */
export function TablesScreen({ navigation }: { navigation: HeaderNavigation }) {
  const tables = useAppStore((state) => state.tables);
  return (
    <View style={styles.screen}>
      <TabHeader title="Masalar" navigation={navigation} />
      <FlatList
        data={tables}
        keyExtractor={(table) => table.id}
        renderItem={({ item }) => <TableRow table={item} />}
        contentContainerStyle={styles.list}
        ListEmptyComponent={<Text style={styles.empty}>Şu an açık masa yok.</Text>}
      />
    </View>
  );
}

/**
 * With two of four seats taken, the row ends in "2/4". `gameType` must be a key of `GAMES`, since
 * the name is read from its entry without a fallback.
 */
const TableRow = ({ table }: { table: Table }) => (
  <View style={styles.row}>
    <View style={styles.flexible}>
      <Text numberOfLines={1} style={styles.name}>
        {table.name}
      </Text>
      <Text style={styles.muted}>
        {GAMES[table.gameType].name} · {formatChips(table.stake)}
      </Text>
    </View>
    <Text style={styles.muted}>
      {table.players.length}/{table.maxPlayers}
    </Text>
  </View>
);

/**
 * `flexible` gives the text column the width that the player count leaves, so a long name is cut
 * to one line instead of pushing the count out.
 */
const styles = StyleSheet.create({
  screen: { flex: 1 },
  flexible: { flex: 1 },
  list: { gap: spacing.sm, paddingHorizontal: spacing.lg, paddingBottom: TAB_BAR_CONTENT_INSET },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    padding: 14,
    borderRadius: radii.lg,
    backgroundColor: colors.surface,
  },
  name: { color: colors.text, fontSize: 15, fontWeight: '700' },
  muted: { color: colors.textMuted, fontSize: 13, lineHeight: 18 },
  empty: { padding: spacing.xxl, color: colors.textMuted, textAlign: 'center' },
});
