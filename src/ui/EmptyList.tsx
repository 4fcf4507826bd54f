import { type ReactNode, useEffect, useState } from 'react';
import { ActivityIndicator, type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { PrimaryButton } from './Buttons';
import { colors } from './theme';

interface EmptyListProps {
  title: string;
  hint: string;
  /** The room that it takes, where a whole screen is too much. */
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
}

/** What stands in place of a list's rows. */
export const EmptyList = ({ title, hint, style, children }: EmptyListProps) => (
  <View style={[styles.empty, style]}>
    <Text style={styles.title}>{title}</Text>
    <Text style={styles.hint}>{hint}</Text>
    {children}
  </View>
);

interface FailedListProps extends Pick<EmptyListProps, 'style'> {
  title?: string;
  onRetry: () => void;
}

/** For a list that did not come. */
export const FailedList = ({ title = 'Liste yüklenemedi', onRetry, style }: FailedListProps) => (
  <EmptyList title={title} hint="İnternet bağlantını kontrol edip tekrar dene." style={style}>
    <PrimaryButton title="Tekrar dene" variant="dark" onPress={onRetry} style={styles.retry} />
  </EmptyList>
);

/** After this long a spinner looks as if the app had forgotten its player. */
const PATIENCE_MS = 10_000;

/** Stands in place of a list, or of what `title` names, that is asked for again and again until it comes. */
export function ListToCome({ title, onRetry, style }: FailedListProps) {
  const [isLate, setLate] = useState(false);
  useEffect(() => {
    if (isLate) return;
    const timer = setTimeout(() => setLate(true), PATIENCE_MS);
    return () => clearTimeout(timer);
  }, [isLate]);
  const retry = () => {
    setLate(false);
    onRetry();
  };
  return isLate ? (
    <FailedList title={title} onRetry={retry} style={style} />
  ) : (
    <ActivityIndicator color={colors.primary} size="large" style={[styles.empty, style]} />
  );
}

const styles = StyleSheet.create({
  empty: { alignItems: 'center', gap: 6, paddingVertical: 48, paddingHorizontal: 24 },
  title: { color: colors.text, fontSize: 17, lineHeight: 23, fontWeight: '800', textAlign: 'center' },
  hint: { color: colors.textMuted, fontSize: 14, lineHeight: 20, textAlign: 'center' },
  retry: { marginTop: 10 },
});
