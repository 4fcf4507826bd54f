/*
 * Renders a static card, an accent dot beside a title and a body, with no state, timer or button,
 * so whoever mounts it decides when it goes away.
 */
import { StyleSheet, Text, View } from 'react-native';
import { colors, radii, shadows, spacing } from './theme';

interface ApprovalNoticeProps {
  title?: string;
  body?: string;
}

/** Tells players that their new photo still has to be approved. */
export const ApprovalNotice = ({
  title = 'Admin onayına sunuldu',
  body = 'Fotoğrafın incelendikten sonra herkese görünecek. Onaylanınca bildirim alacaksın.',
}: ApprovalNoticeProps) => (
  <View style={styles.card}>
    <View style={styles.dot} />
    <View style={styles.texts}>
      <Text style={styles.title}>{title}</Text>
      <Text style={styles.body}>{body}</Text>
    </View>
  </View>
);

/**
 * The dot's top margin centres it on the title's first line: 6 + 9 / 2 = 10.5, about half the line
 * height of 20.
 */
const styles = StyleSheet.create({
  card: {
    flexDirection: 'row',
    gap: spacing.md,
    padding: spacing.lg,
    borderRadius: radii.lg,
    backgroundColor: colors.surface,
    ...shadows.soft,
  },
  dot: { width: 9, height: 9, marginTop: 6, borderRadius: 5, backgroundColor: colors.accent },
  texts: { flex: 1, gap: 3 },
  title: { color: colors.text, fontSize: 14.5, lineHeight: 20, fontWeight: '800' },
  body: { color: colors.textMuted, fontSize: 13, lineHeight: 18 },
});
