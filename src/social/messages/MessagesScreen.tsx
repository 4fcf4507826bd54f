/*
 * Shows the player's chats in one list, with the search field, a strip of online players and the
 * tab switch as its header. Search text and tab are local state; everything else comes from the
 * store, which polling refreshes while a signed-in player has the screen in focus. shownChats
 * derives the visible rows from both. Rows and strip are memoized, so the callbacks passed to them
 * have to keep their identity between renders. Opening a chat passes through requireAuth, and
 * deleting one needs a confirmation first.
 */
import { memo, useCallback, useMemo, useState } from 'react';
import { FlatList, ScrollView, StyleSheet, Text, View } from 'react-native';
import { AppAlert } from '../../core/alert';
import { messagePreview } from '../../core/messageText';
import { poll } from '../../core/service/polling';
import { useAppStore } from '../../core/store';
import { deleteChat, refreshChats } from '../../core/store/chats/chatList';
import type { ChatThread, User } from '../../core/store/records';
import { nameThatFits } from '../../table/match/seatNames';
import { Avatar, OnlineDot } from '../../ui/Avatar';
import { PrimaryButton, ScalePress } from '../../ui/Buttons';
import { column } from '../../ui/column';
import { LoadingSpinnerWithRetry } from '../../ui/EmptyList';
import { FitText } from '../../ui/FitText';
import type { HeaderNavigationProp } from '../../ui/HeaderActions';
import { useRequireAuth } from '../../ui/requireAuth';
import { SearchField } from '../../ui/SearchField';
import { useWhileFocused } from '../../ui/screenFocus';
import { TabBottomSpacer } from '../../ui/TabBottomSpacer';
import { TabHeader } from '../../ui/TabHeader';
import { colors, spacing } from '../../ui/theme';
import { VipBadge, VipFrame } from '../../ui/Vip';
import { ReadTicks } from '../kit/ReadTicks';
import { SwipeChatRow } from '../kit/SwipeChatRow';
import { TabSwitch } from '../kit/TabSwitch';
import { UnreadBadge } from '../kit/UnreadBadge';
import { useAutoPlayerListRefresh, usePlayersToMeet } from '../playersToMeet';
import { type ChatTabId, shownChats, timeOfDayText } from './chatFilter';

const POLL_MS = 4000;
const MAX_ONLINE = 10;
/**
 * Both the style of an entry in the strip and the shortening of its name use this width, and the
 * same goes for NAME_SIZE. Sharing the constants keeps the measured name in step with the drawn
 * one.
 */
const PLAYER_WIDTH = 62;
const NAME_SIZE = 12;

interface MessagesScreenProps {
  navigation: HeaderNavigationProp & {
    navigate(route: 'LoginSheet' | 'Keşfet'): void;
    navigate(route: 'UserProfile', params: { userId: string }): void;
    navigate(route: 'Chat', params: { threadId: string; userId: string }): void;
  };
}

/** The “Mesajlar” tab: who is online, and the player's chats. */
export function MessagesScreen({ navigation }: MessagesScreenProps) {
  const threads = useAppStore((state) => state.threads);
  // Matters when no row is visible: true shows the hint with the button to “Keşfet”, false a
  // spinner with a retry.
  const hasChats = useAppStore((state) => state.hasChats);
  const blocked = useAppStore((state) => state.blockedUserIds);
  const [search, setSearch] = useState('');
  const [tab, setTab] = useState<ChatTabId>('all');
  // Typing, switching tabs, blocking somebody and a change of the chats each cause a new filter
  // run. Other renders reuse the same array, so the list gets no new data.
  const shown = useMemo(() => shownChats(threads, blocked, tab, search), [threads, blocked, tab, search]);
  useChatPolling();
  useAutoPlayerListRefresh();

  const requireAuth = useRequireAuth(navigation);
  // Stays the same function while navigation and requireAuth do. Otherwise the memo of ChatRow
  // would be useless, because each letter typed in the search field renders this screen again.
  const open = useCallback(
    ({ id, user, messages }: ChatThread) =>
      requireAuth(() => {
        // Messages are requested here if the phone has none for this chat yet. The request isn't
        // awaited, so the chat opens at once and the messages may arrive later.
        if (messages.length === 0) void useAppStore.getState().loadThreadMessages(id);
        navigation.navigate('Chat', { threadId: id, userId: user.id });
      }),
    [navigation, requireAuth],
  );
  // Kept stable for the memo of OnlineStrip.
  const openPlayer = useCallback((userId: string) => navigation.navigate('UserProfile', { userId }), [navigation]);

  return (
    <View style={styles.screen}>
      <TabHeader title="Sohbetler" subtitle="Masadan mesaja" navigation={navigation} />
      <FlatList
        data={shown}
        keyExtractor={rowKey}
        renderItem={({ item }) => <ChatRow thread={item} onOpen={open} />}
        keyboardShouldPersistTaps="handled"
        keyboardDismissMode="on-drag"
        contentContainerStyle={styles.list}
        ListHeaderComponent={
          <View style={styles.head}>
            <SearchField value={search} onChange={setSearch} placeholder="İsim veya mesaj ara" style={styles.search} />
            <OnlineStrip onOpen={openPlayer} />
            <TabSwitch tabs={TABS} value={tab} color="#142C53" onChange={setTab} style={styles.tabs} />
          </View>
        }
        ListEmptyComponent={
          hasChats ? (
            <NoChats onMeet={() => navigation.navigate('Keşfet')} />
          ) : (
            <LoadingSpinnerWithRetry onRetry={loadChats} />
          )
        }
        ListFooterComponent={TabBottomSpacer}
      />
    </View>
  );
}

/**
 * Defined outside the component, so it is the same function on every render. It discards the
 * promise, since the retry button has no use for it.
 */
const loadChats = () => void refreshChats(useAppStore);

/**
 * Returns the key of a row: the peer's id, because a chat that was created on this phone later gets another id from the
 * service.
 */
const rowKey = ({ user }: ChatThread) => user.id;

/**
 * Ties polling to both focus and sign-in. The dependency on isSignedIn makes the effect run again
 * when the player signs in or out while the screen is open.
 */
function useChatPolling() {
  const isSignedIn = useAppStore((state) => state.isAuthenticated);
  useWhileFocused(() => {
    // The returned stop function is the cleanup that ends this round of polling; without it, each
    // return to the screen could add another one. It is passed on without its object, so it must
    // work without “this”. A signed-out player gets neither polling nor cleanup.
    if (isSignedIn) return poll(() => refreshChats(useAppStore), POLL_MS).stop;
  }, [isSignedIn]);
}

/**
 * The memo spares the strip a render for each letter typed in the search field above it. The strip
 * reads its data from the store itself and gets just a callback from the screen.
 */
const OnlineStrip = memo(function OnlineStrip({ onOpen }: { onOpen: (userId: string) => void }) {
  const users = usePlayersToMeet();
  // Where a chat and the list of players disagree on who is online, the chat counts, because chats are polled more
  // often.
  const chats = useAppStore(({ threads }) => threads.map(({ user }) => `${user.online ? '+' : '-'}${user.id}`).join());
  // The chats' states arrive as one string, such as "-Can,+Ece". Strings compare by value, so a
  // poll that replaces the threads but changes nobody's state doesn't cause another run. The
  // separator means that ids must not contain a comma.
  const onlinePlayers = useMemo(() => {
    const statuses = chats.split(',');
    // With "-Can,+Ece", Can is left out even if the list calls him online, and Ece is kept even if
    // it calls her offline. A player without a chat has neither entry, so the list's own value
    // decides. Without chats, the split gives one empty entry, which matches nobody.
    const isOnline = ({ id, online }: User) => statuses.includes(`+${id}`) || (online && !statuses.includes(`-${id}`));
    // Filtering comes before the cut, so offline players don't use up any of the ten places.
    return users.filter(isOnline).slice(0, MAX_ONLINE);
  }, [users, chats]);
  // Crowns extend beyond their avatars and need more space.
  const hasCrowns = onlinePlayers.some(({ isVip }) => isVip);
  // With a crown, the height grows from 92 to 102 and the top padding from 0 to 10. The entries
  // therefore keep the same 92 points of room below the padding.
  return (
    <ScrollView
      horizontal
      showsHorizontalScrollIndicator={false}
      keyboardShouldPersistTaps="handled"
      style={[styles.strip, hasCrowns && styles.higher]}
      contentContainerStyle={[styles.stripContent, hasCrowns && styles.crowned]}
    >
      {onlinePlayers.map((user) => (
        <OnlinePlayer key={user.id} user={user} onOpen={onOpen} />
      ))}
    </ScrollView>
  );
});

/**
 * A VIP's dot is a sibling after the frame, so it is drawn on top of it; for other players, Avatar
 * draws the dot itself. The plain ring is 58 wide with a border of 2 on each side, which leaves 54
 * for the avatar of 52, a gap of 1 all around.
 */
function OnlinePlayer({ user, onOpen }: { user: User; onOpen: (userId: string) => void }) {
  const { id, name, avatarUrl, gender, isVip } = user;
  return (
    <ScalePress accessibilityLabel={`${name}, çevrimiçi`} onPress={() => onOpen(id)} style={styles.player}>
      {isVip ? (
        <View>
          <VipFrame size={52} ring={3} crownSize={24} crownLift={0.4} animated={false}>
            <Avatar uri={avatarUrl} gender={gender} size={52} />
          </VipFrame>
          <OnlineDot online of={52} />
        </View>
      ) : (
        <View style={styles.ring}>
          <Avatar uri={avatarUrl} gender={gender} size={52} online />
        </View>
      )}
      <FitText style={styles.playerName}>{nameThatFits(name, PLAYER_WIDTH, NAME_SIZE)}</FitText>
    </ScalePress>
  );
}

/**
 * The ids are passed to shownChats as they are, so a new tab also needs a condition there.
 */
const TABS: readonly { id: ChatTabId; label: string }[] = [
  { id: 'all', label: 'Tümü' },
  { id: 'unread', label: 'Okunmamış' },
];

/**
 * Deletion hangs on the “Sil” button alone; “Vazgeç” has no handler and changes nothing. The
 * dialog keeps the thread that the row had when it was swiped, even if a poll replaces it in the
 * meantime.
 */
function confirmDelete(thread: ChatThread) {
  AppAlert.alert('Sohbeti sil', `${thread.user.name} ile olan sohbet silinsin mi?`, [
    { text: 'Vazgeç', style: 'cancel' },
    { text: 'Sil', style: 'destructive', onPress: () => void deleteChat(useAppStore, thread) },
  ]);
}

/**
 * Renders again when it gets another thread object or callback. Changes to a chat must therefore
 * create a new thread; one that is modified in place would leave the old row on the screen.
 */
const ChatRow = memo(function ChatRow({
  thread,
  onOpen,
}: {
  thread: ChatThread;
  onOpen: (thread: ChatThread) => void;
}) {
  const { user, lastMessage, lastMine, lastSeen, unread, updatedAt, messages } = thread;
  // Undefined for a chat whose messages haven't been loaded, in which case the row relies on the
  // thread's own fields.
  const newest = messages.at(-1);
  /**
   * The message that the row shows, if the service hasn't confirmed it yet. The preview needs its type, because it may
   * not recognize the local address of a photo.
   */
  const waiting = newest?.waits && newest.text === lastMessage ? newest : undefined;
  // While a photo with the text "blob:1" waits and lastMessage is the same, the preview gets the
  // type “image” and the ticks stay hidden, because nothing is confirmed yet. Once the peer's
  // “teşekkürler” is the last message, the texts differ, so the preview uses the reply alone. An
  // empty lastMessage shows “Yeni sohbet” instead.
  return (
    <SwipeChatRow onPress={() => onOpen(thread)} onDelete={() => confirmDelete(thread)}>
      <View style={styles.row}>
        <Face user={user} />
        <View style={styles.words}>
          <View style={styles.line}>
            <Text numberOfLines={1} style={styles.name}>
              {user.name}
            </Text>
            {user.isVip ? <VipBadge size="xs" /> : null}
            <Text style={styles.time}>{timeOfDayText(updatedAt)}</Text>
          </View>
          <View style={styles.line}>
            {lastMine && !waiting ? <ReadTicks seen={lastSeen} /> : null}
            <Text numberOfLines={1} style={[styles.last, unread > 0 && styles.new]}>
              {lastMessage ? messagePreview(lastMessage, waiting?.type) : 'Yeni sohbet'}
            </Text>
            {unread > 0 ? <UnreadBadge count={unread} style={styles.badge} textStyle={styles.count} /> : null}
          </View>
        </View>
      </View>
    </SwipeChatRow>
  );
});

/**
 * The dot follows the avatar in both variants, so it lies above a VIP frame too.
 */
const Face = ({ user: { avatarUrl, gender, online, isVip } }: { user: User }) => (
  <View style={styles.face}>
    {isVip ? (
      <VipFrame size={54} ring={2} crownSize={22} animated={false}>
        <Avatar uri={avatarUrl} gender={gender} size={54} />
      </VipFrame>
    ) : (
      <Avatar uri={avatarUrl} gender={gender} size={54} />
    )}
    <OnlineDot online={online} of={54} />
  </View>
);

const NoChats = ({ onMeet }: { onMeet: () => void }) => (
  <View style={styles.empty}>
    <View style={styles.bubble}>
      <Text style={styles.bubbleSign}>💬</Text>
    </View>
    <Text style={styles.emptyTitle}>Henüz sohbet yok</Text>
    <Text style={styles.emptyText}>Keşfet’ten birine yaz veya masada tanış.</Text>
    <PrimaryButton title="Keşfet’e git" variant="dark" onPress={onMeet} style={styles.meet} />
  </View>
);

/**
 * Where a base style is combined with a conditional one, the conditional one comes later in the
 * array and wins: “higher” replaces the height of “strip”, and “new” the color of “last”. In
 * “crowned”, paddingLeft takes precedence over the paddingHorizontal of “stripContent” on that
 * side. The automatic left margin of “time” pushes it to the right edge, while a long name shrinks
 * to make room. Radii of round shapes are half their size, such as 29 for 58, and have to change
 * with it.
 */
const styles = StyleSheet.create({
  screen: { flex: 1 },
  list: { ...column, paddingTop: 4 },
  head: { marginBottom: 12 },
  search: { marginHorizontal: spacing.lg },
  strip: { height: 92, flexGrow: 0, marginTop: 14 },
  higher: { height: 102 },
  stripContent: { gap: 12, paddingHorizontal: spacing.lg },
  crowned: { paddingTop: 10, paddingLeft: spacing.lg + 5 },
  player: { width: PLAYER_WIDTH, alignItems: 'center', gap: 5 },
  ring: {
    width: 58,
    height: 58,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 29,
    borderWidth: 2,
    borderColor: '#75C6E4',
    backgroundColor: '#FFFFFF',
  },
  playerName: { color: colors.text, fontSize: NAME_SIZE, fontWeight: '600' },
  tabs: { marginTop: 4, marginHorizontal: spacing.lg },
  row: { flexDirection: 'row', alignItems: 'center', gap: 12, paddingVertical: 10, paddingHorizontal: 12 },
  // Has the same size with and without a VIP frame, to align all names.
  face: { width: 58, height: 58, alignItems: 'center', justifyContent: 'center' },
  words: { flex: 1, gap: 4 },
  line: { minHeight: 22, flexDirection: 'row', alignItems: 'center', gap: 6 },
  name: { flexShrink: 1, color: colors.text, fontSize: 15.5, fontWeight: '800' },
  time: { marginLeft: 'auto', color: colors.textMuted, fontSize: 12, fontVariant: ['tabular-nums'] },
  last: { flex: 1, color: colors.textMuted, fontSize: 13.5 },
  new: { color: colors.primary, fontWeight: '700' },
  badge: {
    minWidth: 22,
    height: 22,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 6,
    borderRadius: 11,
    backgroundColor: '#FF4A47',
  },
  count: { color: '#FFFFFF', fontSize: 11.5, fontWeight: '800' },
  empty: { alignItems: 'center', gap: 6, paddingVertical: spacing.xxl, paddingHorizontal: spacing.xxxl },
  bubble: {
    width: 72,
    height: 72,
    alignItems: 'center',
    justifyContent: 'center',
    marginBottom: 6,
    borderRadius: 36,
    backgroundColor: '#E6EAF2',
  },
  bubbleSign: { fontSize: 32, lineHeight: 40 },
  emptyTitle: { color: colors.text, fontSize: 17, fontWeight: '800' },
  emptyText: { color: colors.textMuted, fontSize: 14, lineHeight: 20, textAlign: 'center' },
  meet: { marginTop: 10, paddingHorizontal: 26 },
});
