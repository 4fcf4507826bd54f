/*
 * Draws the row at the top of a tab: the title block or its replacement on the left,
 * `ScreenHeaderRight` on the right. The row pads itself by the safe area's top inset, so a screen
 * that uses it shouldn't add that inset again.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { Text } from './boxedText';
import { column } from './column';
import { FitText } from './FitText';
import { type HeaderNavigationProp, ScreenHeaderRight } from './HeaderActions';
import { useAppSafeArea } from './insets';
import { colors, spacing } from './theme';

interface TabHeaderProps {
  /**
   * Required even with `children`, though neither it nor the subtitle is shown then.
   */
  title: string;
  /**
   * An empty string counts as no subtitle and takes up no line.
   */
  subtitle?: string;
  navigation: HeaderNavigationProp;
  /** Replaces the title. */
  children?: ReactNode;
}

/** The header of a tab, with its title, the balance and the notification bell. */
export function TabHeader({ title, subtitle, navigation, children }: TabHeaderProps) {
  const { top } = useAppSafeArea();
  return (
    <View style={[styles.header, { paddingTop: top + spacing.md }]}>
      {children ?? (
        <View style={styles.titles}>
          <FitText accessibilityRole="header" style={styles.title}>
            {title}
          </FitText>
          {subtitle ? (
            <Text numberOfLines={1} style={styles.subtitle}>
              {subtitle}
            </Text>
          ) : null}
        </View>
      )}
      <ScreenHeaderRight navigation={navigation} />
    </View>
  );
}

/**
 * `flexShrink` on `titles` makes a long title give way instead of pushing the actions off the row.
 */
const styles = StyleSheet.create({
  header: {
    ...column,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: spacing.md,
    paddingHorizontal: spacing.lg,
    paddingBottom: spacing.md,
  },
  titles: { flexShrink: 1 },
  subtitle: { color: colors.textMuted, fontSize: 13, lineHeight: 18 },
  title: { color: colors.text, fontSize: 24, fontWeight: '800' },
});
