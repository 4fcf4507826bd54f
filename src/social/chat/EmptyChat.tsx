/*
 * Fills the space of the message list with one of three views: a loading text, a blank area, or
 * the peer's profile with ready-made first messages. The checks run in that order, so isUntouched
 * has no effect until isReady is true. A tap on a starter hands its complete text to the parent,
 * and nothing is sent or stored here.
 */
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import type { User } from '../../core/store/records';
import { Avatar } from '../../ui/Avatar';
import { ScalePress } from '../../ui/Buttons';
import { EARLY_TAP_MS } from '../../ui/doubleTap';
import { formatChips } from '../../ui/format';
import { TapShield } from '../../ui/TapShield';
import { colors, shadows, spacing } from '../../ui/theme';

/**
 * The id serves as the React key. The message joins the other two fields with a space, so the
 * first entry sends "👋 Selam".
 */
export const CHAT_STARTERS = [
  { id: 's1', emoji: '👋', text: 'Selam' },
  { id: 's2', emoji: '😊', text: 'Merhaba' },
  { id: 's3', emoji: '💬', text: 'Nasılsın?' },
  { id: 's4', emoji: '🪑', text: 'Masaya gelir misin?' },
  { id: 's5', emoji: '🎲', text: 'İyi oyunlar' },
  { id: 's6', emoji: '✨', text: 'Tanıştığımıza memnun oldum' },
] as const;

interface EmptyChatProps {
  peer: User;
  isReady: boolean;
  /** Whether the chat seems to be empty after the first request for its messages, even if that has failed. */
  isUntouched: boolean;
  /**
   * If false, the avatar and the name remain, but the hint, the fee and the starters are left out.
   */
  canWrite: boolean;
  /**
   * Zero hides the line about the price.
   */
  messageFee: number;
  onStart: (text: string) => void;
}

/** Replaces the message list while there are no messages. */
export function EmptyChat({ peer, isReady, isUntouched, canWrite, messageFee, onStart }: EmptyChatProps) {
  if (!isReady) {
    return (
      <View style={styles.waiting}>
        <Text style={styles.hint}>Mesajlar yükleniyor</Text>
      </View>
    );
  }
  // Loading is over, but the chat doesn't count as untouched, so no starters are offered. The
  // blank view still takes up the space of the list.
  if (!isUntouched) return <View style={styles.waiting} />;
  // With "handled", a tap on a starter counts at once while the keyboard is open, instead of being
  // used up to close it.
  return (
    <ScrollView keyboardShouldPersistTaps="handled" style={styles.scroll} contentContainerStyle={styles.content}>
      <Avatar uri={peer.avatarUrl} gender={peer.gender} size={64} online={peer.online} />
      <Text style={styles.name}>{peer.name}</Text>
      {canWrite ? (
        <>
          <Text style={styles.hint}>Sohbete hazır bir mesajla başla</Text>
          {messageFee > 0 ? <Text style={styles.fee}>Her mesaj {formatChips(messageFee)} çip</Text> : null}
          <View style={styles.cards}>
            {CHAT_STARTERS.map(({ id, emoji, text }) => (
              <ScalePress key={id} activeScale={0.94} onPress={() => onStart(`${emoji} ${text}`)} style={styles.card}>
                <Text style={styles.emoji}>{emoji}</Text>
                <Text numberOfLines={2} style={styles.text}>
                  {text}
                </Text>
              </ScalePress>
            ))}
            {/* On a slow connection, these messages appear late. The player may still be tapping to open the chat. */}
            <TapShield pauseMs={EARLY_TAP_MS} />
          </View>
        </>
      ) : null}
    </ScrollView>
  );
}

/**
 * Two cards take 96.8% of a row, and space-between turns the remaining 3.2% into the gap, about 13
 * at the full width of 420. A third card doesn't fit, so six starters form three rows.
 */
const styles = StyleSheet.create({
  waiting: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  scroll: { flex: 1 },
  content: { flexGrow: 1, alignItems: 'center', justifyContent: 'center', padding: spacing.lg },
  name: { marginTop: 10, color: colors.text, fontSize: 18, fontWeight: '800', textAlign: 'center' },
  hint: { marginTop: 4, color: colors.textMuted, fontSize: 14 },
  fee: { marginTop: 4, color: colors.text, fontSize: 14, fontWeight: '700' },
  cards: {
    width: '100%',
    maxWidth: 420,
    flexDirection: 'row',
    flexWrap: 'wrap',
    justifyContent: 'space-between',
    rowGap: 10,
    marginTop: spacing.lg,
  },
  card: {
    width: '48.4%',
    minHeight: 84,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 6,
    padding: 10,
    borderRadius: 16,
    backgroundColor: colors.surface,
    ...shadows.soft,
  },
  emoji: { fontSize: 24 },
  text: { color: colors.text, fontSize: 13, lineHeight: 17, fontWeight: '700', textAlign: 'center' },
});
