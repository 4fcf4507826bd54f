import { StyleSheet, Text, View } from 'react-native';
import { Pressable } from './Pressable';
import { colors } from './theme';

interface SectionHeadProps {
  title: string;
  /** What leads to more of the same; absent when there is nothing more. */
  link?: string;
  onLink?: () => void;
}

/** The title over a part of a scrolling screen. */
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
