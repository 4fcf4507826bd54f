/*
 * Stands in for the composer with a row of two texts and a link, whose wording depends on one
 * flag.
 */
import { StyleSheet, Text, View } from 'react-native';
import { Pressable } from '../../ui/Pressable';
import { colors } from '../../ui/theme';

interface ClosedChatFooterProps {
  /** Whether the peer is blocked. Otherwise the player is a guest. */
  isBlocked: boolean;
  /**
   * Gets no argument and serves both cases, so the parent has to choose between unblocking and
   * signing in by the same condition that it passes as isBlocked.
   */
  onPress: () => void;
}

/** Explains why the player can't write here, and offers to change that. */
export const ClosedChatFooter = ({ isBlocked, onPress }: ClosedChatFooterProps) => (
  <View style={styles.row}>
    <View style={styles.texts}>
      <Text style={styles.title}>{isBlocked ? 'Bu kişiyi engelledin' : 'Misafir hesapla mesaj gönderilemez'}</Text>
      <Text style={styles.text}>
        {isBlocked ? 'Mesaj ve hediye kapalı.' : 'Google ya da Facebook ile giriş yap; çip ve seviyen korunur.'}
      </Text>
    </View>
    <Pressable accessibilityRole="button" hitSlop={10} onPress={onPress} style={styles.way}>
      <Text style={styles.link}>{isBlocked ? 'Engeli kaldır' : 'Giriş yap'}</Text>
    </Pressable>
  </View>
);

/**
 * The minimum height of 40 equals that of the field and round buttons in Composer, so this row is
 * no lower than they are.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 12, minHeight: 40 },
  texts: { flex: 1 },
  title: { color: colors.text, fontSize: 14, fontWeight: '800' },
  text: { marginTop: 2, color: colors.textMuted, fontSize: 12, lineHeight: 16 },
  way: { minHeight: 40, justifyContent: 'center' },
  link: { color: colors.primary, fontSize: 14, fontWeight: '800' },
});
