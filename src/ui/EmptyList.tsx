import { type ReactNode, useEffect, useState } from 'react';
import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';
import { PrimaryButton } from './Buttons';
import { colors } from './theme';

interface EmptyListProps {
  title: string;
  hint: string;
  children?: ReactNode;
}

/** What stands in place of a list's rows. */
export const EmptyList = ({ title, hint, children }: EmptyListProps) => (
  <View style={styles.empty}>
    <Text style={styles.title}>{title}</Text>
    <Text style={styles.hint}>{hint}</Text>
    {children}
  </View>
);

/** For a list that did not come. */
export const FailedList = ({ onRetry }: { onRetry: () => void }) => (
  <EmptyList title="Liste yüklenemedi" hint="İnternet bağlantını kontrol edip tekrar dene.">
    <PrimaryButton title="Tekrar dene" variant="dark" onPress={onRetry} style={styles.retry} />
  </EmptyList>
);

/** After this long a spinner looks as if the app had forgotten its player. */
const PATIENCE_MS = 10_000;

/** Stands in place of a list that is asked for again and again until it comes. */
export function ListToCome({ onRetry }: { onRetry: () => void }) {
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
    <FailedList onRetry={retry} />
  ) : (
    <ActivityIndicator color={colors.primary} size="large" style={styles.empty} />
  );
}

const styles = StyleSheet.create({
  empty: { alignItems: 'center', gap: 6, paddingVertical: 48, paddingHorizontal: 24 },
  title: { color: colors.text, fontSize: 17, lineHeight: 23, fontWeight: '800', textAlign: 'center' },
  hint: { color: colors.textMuted, fontSize: 14, lineHeight: 20, textAlign: 'center' },
  retry: { marginTop: 10 },
});
