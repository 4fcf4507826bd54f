import { StyleSheet, Text, View } from 'react-native';
import { Pressable } from './Pressable';
import { colors } from './theme';

interface SectionHeadProps {
  title: string;
  /** The text of a link to more of the same. Omit it if there isn't any more. */
  link?: string;
  onLink?: () => void;
}

/** The heading of a section on a scrolling screen. */
export const SectionHead = ({ title, link, onLink }: SectionHeadProps) => (
  <View style={styles.head}>
    <Text accessibilityRole="header" numberOfLines={1} style={styles.title}>
      {title}
    </Text>
    {link ? (
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={`${title}: ${link}`}
        hitSlop={14}
        onPress={onLink}
        style={({ pressed }) => pressed && styles.held}
      >
        <Text style={styles.link}>{link}</Text>
      </Pressable>
    ) : null}
  </View>
);

const styles = StyleSheet.create({
  head: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', gap: 12, marginBottom: 10 },
  title: { flexShrink: 1, color: colors.text, fontSize: 17, fontWeight: '800' },
  link: { color: colors.primary, fontSize: 13, fontWeight: '700' },
  held: { opacity: 0.6 },
});
