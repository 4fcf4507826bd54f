/*
 * Draws a bar with a back button and a centered title of one line, which it takes from the screen
 * along with the navigation. The bar's background reaches under the status bar, while the insets
 * keep its content clear of it and of the screen's sides.
 */
import { StyleSheet, Text, View } from 'react-native';
import { column } from '../../ui/column';
import { GameIcon } from '../../ui/GameIcon';
import { useAppSafeArea } from '../../ui/insets';
import { goBackOrToMain, type PageHeaderNavigationProp } from '../../ui/PageHeader';
import { Pressable } from '../../ui/Pressable';
import { colors } from '../../ui/theme';

/** The header of the notice list and of a single notice. */
export function NoticeHeader({ title, navigation }: { title: string; navigation: PageHeaderNavigationProp }) {
  const { top, left, right } = useAppSafeArea();
  // The empty view at the end is as wide as the back button, 36 points each. Without it, the title
  // would be centered in the remaining space and sit too far to the right.
  return (
    <View style={[styles.bar, { paddingTop: top + 8 }]}>
      <View style={[styles.row, { paddingLeft: left + 12, paddingRight: right + 12 }]}>
        <Pressable
          accessibilityRole="button"
          accessibilityLabel="Geri"
          hitSlop={10}
          onPress={() => goBackOrToMain(navigation)}
          style={({ pressed }) => [styles.side, pressed && styles.held]}
        >
          <GameIcon name="back" size={22} color={colors.primaryDark} strokeWidth={2.4} />
        </Pressable>
        <Text accessibilityRole="header" numberOfLines={1} style={styles.title}>
          {title}
        </Text>
        <View style={styles.side} />
      </View>
    </View>
  );
}

/**
 * “row” spreads the shared column style first, so its own direction and alignment win over any
 * values from there.
 */
const styles = StyleSheet.create({
  bar: {
    paddingBottom: 8,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: colors.border,
    backgroundColor: colors.surface,
  },
  row: { ...column, flexDirection: 'row', alignItems: 'center' },
  side: { width: 36, height: 36, alignItems: 'center', justifyContent: 'center' },
  held: { opacity: 0.55 },
  title: { flex: 1, color: colors.primaryDark, fontSize: 17, fontWeight: '800', textAlign: 'center' },
});
