/*
 * Lays out a row of three parts: the back button, a title that takes the remaining width, and
 * either the caller's second button or an empty box. The row adds the safe area to its own
 * padding, so a page that uses it needn't leave room for the status bar.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { Text } from '../../ui/boxedText';
import { column } from '../../ui/column';
import { GameIcon } from '../../ui/GameIcon';
import { HeaderRoundButton } from '../../ui/HeaderActions';
import { useAppSafeArea } from '../../ui/insets';
import { colors } from '../../ui/theme';

interface CentredHeaderProps {
  title: string;
  onBack: () => void;
  /** A second button, opposite the back button. */
  children?: ReactNode;
}

/** A page header with a round back button and a centred title. */
export function CentredHeader({ title, onBack, children }: CentredHeaderProps) {
  const { top, left, right } = useAppSafeArea();
  return (
    <View style={[styles.head, { paddingTop: top + 6, paddingLeft: left + 16, paddingRight: right + 16 }]}>
      <HeaderRoundButton accessibilityLabel="Geri" onPress={onBack}>
        <GameIcon name="back" size={20} color={colors.primaryDark} strokeWidth={2.4} />
      </HeaderRoundButton>
      <Text accessibilityRole="header" numberOfLines={1} style={styles.title}>
        {title}
      </Text>
      {children ?? <View style={styles.nothing} />}
    </View>
  );
}

/**
 * `nothing` balances the back button, since the title is centred between its neighbours and not on
 * the page. It appears if `children` is null or undefined; a child of `false` would leave that
 * side empty and shift the title.
 */
const styles = StyleSheet.create({
  head: { ...column, flexDirection: 'row', alignItems: 'center', gap: 12, paddingBottom: 8 },
  title: { flex: 1, color: colors.primaryDark, fontSize: 17, lineHeight: 23, fontWeight: '800', textAlign: 'center' },
  nothing: { width: 36 },
});
