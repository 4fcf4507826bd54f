import { StyleSheet, Text, View } from 'react-native';
import { colors } from '../../ui/theme';

interface EmptyListProps {
  title?: string;
  hint?: string;
}

/** What stands in place of a list's rows; without texts of its own, that the list did not come. */
export const EmptyList = ({
  title = 'Liste yüklenemedi',
  hint = 'İnternet bağlantını kontrol edip tekrar dene.',
}: EmptyListProps) => (
  <View style={styles.empty}>
    <Text style={styles.title}>{title}</Text>
    <Text style={styles.hint}>{hint}</Text>
  </View>
);

const styles = StyleSheet.create({
  empty: { alignItems: 'center', gap: 6, paddingVertical: 48, paddingHorizontal: 24 },
  title: { color: colors.text, fontSize: 17, lineHeight: 23, fontWeight: '800', textAlign: 'center' },
  hint: { color: colors.textMuted, fontSize: 14, lineHeight: 20, textAlign: 'center' },
});
