import type { ReactNode } from 'react';
import { ScrollView, StyleSheet } from 'react-native';
import { spacing } from '../ui/theme';

/** A scrollable row of cards that reaches both edges of the column. */
export const ScrollableCardRow = ({ children }: { children: ReactNode }) => (
  <ScrollView horizontal showsHorizontalScrollIndicator={false} style={styles.row} contentContainerStyle={styles.inRow}>
    {children}
  </ScrollView>
);

const styles = StyleSheet.create({
  row: { marginHorizontal: -spacing.lg },
  inRow: { gap: 10, paddingHorizontal: spacing.lg },
});
