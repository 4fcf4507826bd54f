/*
 * Shows the support conversation as a scrolling list with a field for writing below it. The
 * messages come in as props, while sending goes straight to the store. A press in Composer passes
 * through requireAuth to `send`, and the boolean that comes back tells Composer whether to clear
 * its field. The list jumps to its end whenever its content or its own size changes, and glides
 * there after a message is sent.
 */
import { memo, useRef } from 'react';
import { ActivityIndicator, FlatList, type ScrollView, StyleSheet, Text, TextInput, View } from 'react-native';
import { useAppStore } from '../core/store';
import { SUPPORT_USER_ID } from '../core/store/builtIns';
import { buzz } from '../core/store/prefs';
import type { ChatMessage } from '../core/store/records';
import { ScalePress } from '../ui/Buttons';
import { useAppSafeArea } from '../ui/insets';
import { KEEP_FIELD_FOCUS, KeyboardAvoider } from '../ui/keyboard';
import { colors, radii, spacing } from '../ui/theme';
import { useDraft } from '../ui/useDraft';
import { useTextInput } from '../ui/useTextInput';
import { formStyles } from './formStyles';
import { usePageColumnStyle } from './pageColumn';

interface SupportChatProps {
  /**
   * Shown in the given order, so the newest has to come last for the scroll to the end to reach
   * it.
   */
  messages: readonly ChatMessage[];
  /** Whether the messages have been loaded from the service. */
  isLoaded: boolean;
  /**
   * Gets the sending as an action, and its result decides whether the written text is cleared; on
   * false the player keeps it.
   */
  requireAuth: (action?: () => void) => boolean;
}

/** The conversation between the player and the support desk. */
export function SupportChat({ messages, isLoaded, requireAuth }: SupportChatProps) {
  const list = useRef<FlatList<ChatMessage>>(null);
  const column = usePageColumnStyle({ maxWidth: 688, below: 12 });
  // The list's own `scrollToEnd` stops at the last message and leaves out the space below. The pill that leads back to
  // a table would then cover that message.
  const scrollToEnd = (animated: boolean) =>
    (list.current?.getNativeScrollRef() as ScrollView | null)?.scrollToEnd({ animated });

  // Reads the store at the moment of sending instead of subscribing, so the chat doesn't render
  // again for these functions. The thread has to exist before a message can go into it, so without
  // one nothing is sent and there is no buzz.
  const send = (text: string) => {
    const { ensureThread, sendMessage } = useAppStore.getState();
    if (!ensureThread(SUPPORT_USER_ID)) return;
    sendMessage(SUPPORT_USER_ID, text);
    buzz(40);
    // The delay gives the new bubble time to be laid out, since an earlier scroll would stop at
    // the old end. The last argument is handed to scrollToEnd as `animated`.
    setTimeout(scrollToEnd, 80, true);
  };
  // A message with `shownAs` uses that as its key, so its bubble stays mounted even if the id
  // changes. "handled" lets a tap on something pressable in the list work while the keyboard is
  // open.
  return (
    <KeyboardAvoider style={styles.screen}>
      <FlatList
        ref={list}
        data={messages}
        keyExtractor={({ id, shownAs }) => shownAs ?? id}
        keyboardShouldPersistTaps="handled"
        onContentSizeChange={() => scrollToEnd(false)}
        onLayout={() => scrollToEnd(false)}
        contentContainerStyle={[column, styles.list]}
        renderItem={({ item }) => <Bubble message={item} />}
        ListEmptyComponent={
          isLoaded ? (
            <View style={styles.empty}>
              <Text style={styles.emptyTitle}>Henüz mesaj yok</Text>
              <Text style={styles.emptyText}>Yeni talep oluştur veya bekle.</Text>
            </View>
          ) : (
            <ActivityIndicator color={colors.primary} size="large" style={styles.empty} />
          )
        }
      />
      <Composer onSend={(text) => requireAuth(() => send(text))} />
    </KeyboardAvoider>
  );
}

/**
 * Memoised, so a new message doesn't render the older bubbles again as long as their message
 * objects stay the same. A changed message must therefore arrive as a new object.
 */
const Bubble = memo(function Bubble({ message }: { message: ChatMessage }) {
  // The player's own messages carry the literal 'me' as sender, not the user id.
  const isMine = message.senderId === 'me';
  return (
    <View style={[styles.bubble, isMine ? styles.mine : styles.theirs]}>
      <Text style={[styles.text, isMine && styles.onMine]}>{message.text}</Text>
      <Text style={[styles.about, isMine && styles.aboutMine]}>
        {`${isMine ? 'Sen' : 'Destek'} · ${timeOf(message.createdAt)}`}
      </Text>
    </View>
  );
});

/** Returns a time as "09:05", or an empty string if it is invalid. */
function timeOf(moment: string): string {
  const time = new Date(moment);
  // The check on `moment` also covers a null at run time, which Date would take as the start of
  // 1970 and show as a real time.
  if (!moment || Number.isNaN(time.getTime())) return '';
  // Uses the device's time zone, and padStart turns 7 into "07".
  return [time.getHours(), time.getMinutes()].map((part) => String(part).padStart(2, '0')).join(':');
}

function Composer({ onSend }: { onSend: (text: string) => boolean }) {
  const { bottom, left, right } = useAppSafeArea();
  const me = useAppStore(({ user }) => user.id);
  // The draft is tied to both the player and the support thread, so another account on the same
  // device asks for a different draft.
  const { text, typed, type, clear } = useTextInput(useDraft(me, SUPPORT_USER_ID));
  // Spaces and line breaks alone count as empty, which matches the trimming in `submit`.
  const isEmpty = !text.trim();
  // Takes the text from the ref at the moment of the press, not from the last render. The button
  // is merely marked with aria-disabled, so an empty message has to be stopped here too. The field
  // is cleared after `onSend` returns true, so a refused message isn't lost.
  const submit = () => {
    const message = typed.current.trim();
    if (message && onSend(message)) clear();
  };
  return (
    <View
      style={[
        styles.bar,
        { paddingBottom: bottom + 10, paddingLeft: left + spacing.md, paddingRight: right + spacing.md },
      ]}
    >
      <View style={styles.composer}>
        <TextInput
          accessibilityLabel="Mesaj"
          value={text}
          onChangeText={type}
          maxLength={1200}
          multiline
          placeholder="Ek bilgi veya yanıtını yaz…"
          placeholderTextColor={colors.textLight}
          style={[formStyles.field, styles.field]}
        />
        <View {...KEEP_FIELD_FOCUS}>
          <ScalePress accessibilityLabel="Gönder" aria-disabled={isEmpty} onPress={submit}>
            <View style={[styles.send, isEmpty && styles.off]}>
              <Text style={styles.sendText}>Gönder</Text>
            </View>
          </ScalePress>
        </View>
      </View>
    </View>
  );
}

/**
 * `flexGrow` on the list's content lets the empty state fill the height and sit in the middle. The
 * field grows with its text up to 120: four lines take 4 × 20 plus 22 of padding, which is 102,
 * and a fifth would need 122, so longer text scrolls inside it.
 */
const styles = StyleSheet.create({
  screen: { flex: 1 },
  list: { flexGrow: 1, gap: 10 },
  bubble: { maxWidth: '84%', gap: 4, paddingVertical: 10, paddingHorizontal: 14, borderRadius: 18 },
  mine: { alignSelf: 'flex-end', borderBottomRightRadius: 6, backgroundColor: '#C9422F' },
  theirs: { alignSelf: 'flex-start', borderBottomLeftRadius: 6, backgroundColor: colors.surface },
  text: { color: colors.text, fontSize: 15, lineHeight: 21 },
  onMine: { color: '#FFFFFF' },
  about: { color: colors.textMuted, fontSize: 11, fontWeight: '600' },
  aboutMine: { color: 'rgba(255, 255, 255, 0.85)', textAlign: 'right' },
  empty: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: 6 },
  emptyTitle: { color: colors.text, fontSize: 17, fontWeight: '800' },
  emptyText: { color: colors.textMuted, fontSize: 14 },
  bar: { paddingTop: 10, borderTopWidth: 1, borderTopColor: colors.border, backgroundColor: colors.surface },
  composer: {
    alignSelf: 'center',
    width: '100%',
    maxWidth: 720,
    flexDirection: 'row',
    alignItems: 'flex-end',
    gap: spacing.sm,
  },
  field: { flex: 1, minHeight: 44, maxHeight: 120, paddingTop: 11, paddingBottom: 11, lineHeight: 20 },
  send: {
    minHeight: 46,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 18,
    borderRadius: radii.md,
    backgroundColor: colors.primary,
  },
  off: { opacity: 0.45 },
  sendText: { color: '#FFFFFF', fontSize: 15, fontWeight: '800' },
});
