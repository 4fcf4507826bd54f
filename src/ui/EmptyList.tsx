import { type ReactNode, useEffect, useState } from 'react';
import { ActivityIndicator, type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { PrimaryButton } from './Buttons';
import { colors } from './theme';

interface EmptyListProps {
  title: string;
  hint: string;
  /** Can reduce the padding if the message has less space than a whole screen. */
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
}

/** A message in place of a list's rows. */
export const EmptyList = ({ title, hint, style, children }: EmptyListProps) => (
  <View style={[styles.empty, style]}>
    <Text style={styles.title}>{title}</Text>
    <Text style={styles.hint}>{hint}</Text>
    {children}
  </View>
);

interface LoadErrorWithRetryProps extends Pick<EmptyListProps, 'style'> {
  title?: string;
  onRetry: () => void;
}

/** A message with a retry button, in place of a list or page that hasn't loaded. */
export const LoadErrorWithRetry = ({ title = 'Liste yüklenemedi', onRetry, style }: LoadErrorWithRetryProps) => (
  <EmptyList title={title} hint="İnternet bağlantını kontrol edip tekrar dene." style={style}>
    <PrimaryButton title="Tekrar dene" variant="dark" onPress={onRetry} style={styles.retry} />
  </EmptyList>
);

/** Milliseconds until a retry button replaces the spinner. If the spinner stayed longer, the app would seem stuck. */
const TIMEOUT_MS = 10_000;

/**
 * Shows a spinner in place of a list or page that hasn't loaded yet. If that takes too long, a retry button appears
 * below the heading `title`.
 */
export function LoadingSpinnerWithRetry({ title, onRetry, style }: LoadErrorWithRetryProps) {
  const [isLate, setLate] = useState(false);
  useEffect(() => {
    if (isLate) return;
    const timer = setTimeout(() => setLate(true), TIMEOUT_MS);
    return () => clearTimeout(timer);
  }, [isLate]);
  const retry = () => {
    setLate(false);
    onRetry();
  };
  return isLate ? (
    <LoadErrorWithRetry title={title} onRetry={retry} style={style} />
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
