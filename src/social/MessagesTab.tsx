/*
 * Lists the chat threads from the app store and opens the chat screen for the one that is tapped.
 * The tab reads the threads and passes each to a memoised row together with a shared open
 * callback; the row calls it with its thread's id. Threads appear in the order the store holds
 * them, as nothing is sorted here, and a short text is shown when there are none.
 */
import { memo, useCallback } from 'react';
import { FlatList, StyleSheet, Text, View } from 'react-native';
import type { ChatThread } from '../core/records';
import { useAppStore } from '../core/store';
import { Avatar } from '../ui/Avatar';
import { ScalePress } from '../ui/Buttons';
import type { HeaderNavigation } from '../ui/HeaderActions';
import { TAB_BAR_CONTENT_INSET } from '../ui/insets';
import { TabHeader } from '../ui/TabHeader';
import { colors, radii, spacing } from '../ui/theme';

interface MessagesTabProps {
  navigation: HeaderNavigation & { navigate(route: 'Chat', params: { threadId: string }): void };
}

/** The player's chats. */
export function MessagesTab({ navigation }: MessagesTabProps) {
  const threads = useAppStore((state) => state.threads);
  // Depends on navigation alone, so the rows receive the same function between renders and their
  // memo can take effect.
  const open = useCallback((threadId: string) => navigation.navigate('Chat', { threadId }), [navigation]);
  return (
    <View style={styles.screen}>
      <TabHeader title="Mesajlar" navigation={navigation} />
      <FlatList
        data={threads}
        keyExtractor={(thread) => thread.id}
        renderItem={({ item }) => <ThreadRow thread={item} onOpen={open} />}
        contentContainerStyle={styles.list}
        ListEmptyComponent={<Text style={styles.empty}>Henüz mesajın yok.</Text>}
      />
    </View>
  );
}

/**
 * Skips rendering while thread and onOpen are the same references. A new message or unread count
 * must therefore come with a new thread object.
 */
const ThreadRow = memo(function ThreadRow({
  thread,
  onOpen,
}: {
  thread: ChatThread;
  onOpen: (threadId: string) => void;
}) {
  // An unread count of 0 hides the badge, 99 shows "99" and 100 shows "99+". The comparison with 0
  // matters: a bare 0 in front of && would be rendered as text outside a Text element, which React
  // Native rejects.
  const { id, user, lastMessage, lastMine, unread } = thread;
  return (
    <ScalePress activeScale={0.97} onPress={() => onOpen(id)} style={styles.row}>
      <Avatar uri={user.avatarUrl} gender={user.gender} size={50} online={user.online} />
      <View style={styles.flexible}>
        <Text numberOfLines={1} style={styles.name}>
          {user.name}
        </Text>
        <Text numberOfLines={1} style={[styles.last, unread > 0 && styles.unread]}>
          {`${lastMine ? 'Sen: ' : ''}${lastMessage}`}
        </Text>
      </View>
      {unread > 0 && (
        <View style={styles.count}>
          <Text style={styles.countText}>{unread > 99 ? '99+' : String(unread)}</Text>
        </View>
      )}
    </ScalePress>
  );
});

/**
 * The badge is at least as wide as it is high, so a single digit sits in a round shape, and its
 * padding lets it widen for "99+".
 */
const styles = StyleSheet.create({
  screen: { flex: 1 },
  flexible: { flex: 1 },
  list: { paddingHorizontal: spacing.lg, paddingBottom: TAB_BAR_CONTENT_INSET },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.md,
    paddingVertical: spacing.md,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: colors.border,
  },
  name: { color: colors.text, fontSize: 15, fontWeight: '700' },
  last: { color: colors.textMuted, fontSize: 13, lineHeight: 19 },
  unread: { color: colors.text, fontWeight: '600' },
  count: {
    minWidth: 22,
    height: 22,
    paddingHorizontal: 6,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radii.pill,
    backgroundColor: colors.primary,
  },
  countText: { color: '#FFFFFF', fontSize: 11, fontWeight: '800' },
  empty: { padding: spacing.xxl, color: colors.textMuted, textAlign: 'center' },
});
