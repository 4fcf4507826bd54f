import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { Text } from './boxedText';
import { column } from './column';
import { FitText } from './FitText';
import { useAppSafeArea } from './insets';
import { Pressable } from './Pressable';
import { colors, spacing } from './theme';

export interface PageHeaderNavigationProp {
  canGoBack(): boolean;
  goBack(): void;
  navigate(route: 'Main'): void;
}

interface PageHeaderProps {
  title: string;
  subtitle?: string;
  navigation: PageHeaderNavigationProp;
  /** The label of the back button, for pages in another language. */
  back?: string;
  /** Shown on the right, opposite the back button. */
  children?: ReactNode;
}

/** Goes back to the previous screen, or to the main screen if there is none. */
export const goBackOrToMain = (navigation: PageHeaderNavigationProp): void =>
  navigation.canGoBack() ? navigation.goBack() : navigation.navigate('Main');

/** The header of a page with text, choices or a list: a back button, the title, and space for one action. */
export function PageHeader({ title, subtitle, navigation, back = '‹ Geri', children }: PageHeaderProps) {
  const { top, left, right } = useAppSafeArea();
  return (
    <View style={[styles.header, { paddingTop: top + 6, paddingLeft: left + 6, paddingRight: right + 6 }]}>
      <View style={styles.side}>
        <HeaderTextButton title={back} onPress={() => goBackOrToMain(navigation)} />
      </View>
      <View style={styles.titles}>
        <FitText accessibilityRole="header" minimumFontScale={0.8} style={styles.title}>
          {title}
        </FitText>
        {subtitle ? (
          <Text numberOfLines={1} style={styles.subtitle}>
            {subtitle}
          </Text>
        ) : null}
      </View>
      <View style={[styles.side, styles.end]}>{children}</View>
    </View>
  );
}

interface HeaderTextButtonProps {
  title: string;
  onPress: () => void;
  disabled?: boolean;
  label?: string;
  /** Replaces the title while the action runs. */
  children?: ReactNode;
}

/** A text button in a page header. */
export const HeaderTextButton = ({ title, onPress, disabled = false, label, children }: HeaderTextButtonProps) => (
  <Pressable
    accessibilityRole="button"
    accessibilityLabel={label ?? title.replace('‹ ', '')}
    disabled={disabled}
    hitSlop={6}
    onPress={onPress}
    style={({ pressed }) => [styles.action, pressed && styles.held, disabled && styles.off]}
  >
    {children ?? (
      <Text numberOfLines={1} style={styles.actionText}>
        {title}
      </Text>
    )}
  </Pressable>
);

const styles = StyleSheet.create({
  header: { ...column, flexDirection: 'row', alignItems: 'center', gap: spacing.xs, paddingBottom: 6 },
  // Both sides grow equally, which keeps the title centred whatever they contain.
  side: { flexGrow: 1, flexShrink: 0, flexBasis: 84, alignItems: 'flex-start' },
  end: { alignItems: 'flex-end' },
  titles: { flexShrink: 1, alignItems: 'center' },
  subtitle: { color: colors.textMuted, fontSize: 12, fontWeight: '600' },
  title: { color: colors.text, fontSize: 18, fontWeight: '800', textAlign: 'center' },
  action: { minHeight: 44, justifyContent: 'center', paddingHorizontal: 10 },
  actionText: { color: colors.primary, fontSize: 16, fontWeight: '700' },
  held: { opacity: 0.55 },
  off: { opacity: 0.45 },
});
