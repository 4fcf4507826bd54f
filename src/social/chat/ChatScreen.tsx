import { type ReactNode, type RefObject, useCallback, useEffect, useRef, useState } from 'react';
import { ActivityIndicator, Keyboard, StyleSheet, Text, View } from 'react-native';
import Animated, { cancelAnimation, useAnimatedStyle, useSharedValue } from 'react-native-reanimated';
import { openAccountLink, useGuestGate } from '../../account/guestGate';
import { AppAlert } from '../../core/alert';
import { GUEST_CALL_TEXT, GUEST_GIFT_TEXT, isSupportPeer } from '../../core/guestTexts';
import { isLocalMessage } from '../../core/localMessages';
import type { RootStackParamList } from '../../core/routes';
import { poll } from '../../core/service/polling';
import { openReport } from '../../core/service/report';
import { useAppStore } from '../../core/store';
import { refreshChats } from '../../core/store/chats/chatList';
import type { ChatMessage, ChatThread, User } from '../../core/store/records';
import { isAppActive } from '../../platform/appState';
import { column } from '../../ui/column';
import { useAppSafeArea } from '../../ui/insets';
import { useHasGamePill } from '../../ui/pillInset';
import { useDecorReduced } from '../../ui/reducedMotion';
import { useWhileFocused } from '../../ui/screenFocus';
import { withSpring } from '../../ui/spring';
import { colors, spacing } from '../../ui/theme';
import { type CallNavigation, useStartCall } from '../../voice/startCall';
import { BlockUserSheet } from './BlockUserSheet';
import { ChatBackButton, ChatHeader } from './ChatHeader';
import { PhotoViewer } from './ChatPhoto';
import { ChipCostFloat } from './ChipCostFloat';
import { ClosedChatFooter } from './ClosedChatFooter';
import { Composer } from './Composer';
import { EmptyChat } from './EmptyChat';
import { GiftHero } from './GiftHero';
import { GiftPicker } from './GiftPicker';
import { useKeyboardLift } from './keyboardLift';
import { MessageList, type MessageListHandle } from './MessageList';
import { BUBBLE_GAP, BUBBLE_GEOMETRY, MessageRow } from './MessageRow';
import { areGiftsEnabled, type ChatSendingNavigation, chatFee, useChatSending } from './sending';
import { type BubbleGeometry, useChatFx } from './useChatFx';

interface ChatNavigation extends ChatSendingNavigation, CallNavigation {
  navigate(route: 'LoginSheet', params: { reason: 'link'; message?: string }): void;
  navigate(route: 'Shop', params?: { section: 'subs' }): void;
  navigate(route: 'UserProfile', params: { userId: string }): void;
  navigate(route: 'Main'): void;
  setParams(params: RootStackParamList['Chat']): void;
  canGoBack(): boolean;
  goBack(): void;
  isFocused(): boolean;
}

interface ChatScreenProps {
  navigation: ChatNavigation;
  route: { params?: RootStackParamList['Chat'] };
}

const POLL_MS = 2500;
/** Milliseconds to wait before scrolling to the newest message. By then, a message just sent is in the list. */
const SCROLL_MS = 80;
const MENU_OUT_MS = 200;
/** With less height than this above the keyboard, the header is hidden to make space for the messages. */
const MIN_HEIGHT_WITH_HEADER = 280;
/** Leaves space at the end of the list for the floating button that returns to the player's match or lobby. */
const GEOMETRY_WITH_PILL = { ...BUBBLE_GEOMETRY, below: BUBBLE_GEOMETRY.below + 60 };

const FOOTER_SPRING = { stiffness: 260, damping: 30, mass: 0.8, overshootClamping: true };

const NO_MESSAGES: ChatMessage[] = [];

/**
 * The chat with another player or the support desk. If the route changes to another chat, the conversation is mounted
 * again.
 */
export function ChatScreen({ navigation, route }: ChatScreenProps) {
  const { threadId = '', userId = '', draft } = route.params ?? {};
  const [thread, isSearching] = useThread(threadId, userId);
  const back = () => (navigation.canGoBack() ? navigation.goBack() : navigation.navigate('Main'));

  const id = thread?.id;
  const peerId = thread?.user.id;
  useEffect(() => {
    // Keep the ids in the route up to date, because notices and toasts recognize the open chat by them.
    if (id && peerId && (id !== threadId || peerId !== userId)) navigation.setParams({ threadId: id, userId: peerId });
  }, [id, peerId, threadId, userId, navigation]);

  if (!thread) return <NoThread isSearching={isSearching} onBack={back} />;
  return <Conversation key={thread.user.id} thread={thread} draft={draft} navigation={navigation} onBack={back} />;
}

/** Whether the chat has messages, none of which has loaded yet. */
const hasOnlyUnloaded = ({ messages, lastMessage }: ChatThread) => messages.length === 0 && lastMessage !== '';

/**
 * Returns the chat that the route names. If there is none, `isSearching` tells whether the app is still looking for it.
 * If an open chat leaves the store, it stays on the screen, unless it has messages and none of them has loaded. A chat
 * with a blocked player always stays.
 */
function useThread(threadId: string, userId: string): [thread: ChatThread | undefined, isSearching: boolean] {
  const matchesRoute = useCallback(
    (thread: ChatThread) => thread.id === threadId || thread.user.id === userId,
    [threadId, userId],
  );
  const found = useAppStore(
    ({ threads }) => threads.find(({ id }) => id === threadId) ?? threads.find(({ user }) => user.id === userId),
  );
  const last = useRef<ChatThread>(undefined);
  if (found) last.current = found;
  const lastThread = last.current && matchesRoute(last.current) ? last.current : undefined;
  const isBlocked = useAppStore(
    ({ blockedUserIds }) => lastThread !== undefined && blockedUserIds.includes(lastThread.user.id),
  );
  const isLost = found === undefined && !isBlocked;
  const thread = found ?? (isLost && lastThread && hasOnlyUnloaded(lastThread) ? undefined : lastThread);

  const keptId = useRef('');
  useEffect(
    () => () => {
      if (keptId.current) dropKeptThread(keptId.current);
    },
    [],
  );
  const [missing, setMissing] = useState('');
  const search = `${threadId}|${userId}`;
  useEffect(() => {
    const { isAuthenticated, ensureThread } = useAppStore.getState();
    if (!isLost || !isAuthenticated) return;
    const before = last.current && matchesRoute(last.current) ? last.current : undefined;
    if (before && !hasOnlyUnloaded(before)) {
      keptId.current = before.id;
      keepThread(before);
      return;
    }
    if (!before && userId && ensureThread(userId)) return;
    let isWanted = true;
    // Reload the list of chats before calling this one missing. A notice may refer to a chat that this phone hasn't
    // loaded yet.
    void (threadId ? refreshChats(useAppStore) : Promise.resolve()).then(() => {
      if (isWanted) setMissing(search);
    });
    return () => {
      isWanted = false;
    };
  }, [isLost, threadId, userId, search, matchesRoute]);
  return [thread, missing !== search];
}

function NoThread({ isSearching, onBack }: { isSearching: boolean; onBack: () => void }) {
  const { top } = useAppSafeArea();
  return (
    <View style={[styles.screen, { paddingTop: top }]}>
      <View style={styles.back}>
        <ChatBackButton onPress={onBack} />
      </View>
      {isSearching ? <ActivityIndicator color={colors.accent} /> : <Text style={styles.none}>Sohbet bulunamadı</Text>}
    </View>
  );
}

interface ConversationProps {
  thread: ChatThread;
  draft?: string;
  navigation: ChatNavigation;
  onBack: () => void;
}

function Conversation({ thread, draft, navigation, onBack }: ConversationProps) {
  const { user: peer, messages } = thread;
  const isSupport = isSupportPeer(peer.id);
  const isBlocked = useAppStore(({ blockedUserIds }) => blockedUserIds.includes(peer.id));
  const isGuest = useAppStore(({ user }) => Boolean(user.isGuest)) && !isSupport;
  const me = useAppStore(({ user }) => user.id);
  const chips = useAppStore(({ user }) => user.chips);
  const photoFee = useAppStore((state) => (isSupport ? 0 : chatFee(state, 'chip_fee_image')));
  const messageFee = useAppStore((state) => (isSupport ? 0 : chatFee(state, 'chip_fee_message')));
  const hasGifts = useAppStore(areGiftsEnabled) && !isSupport;
  const insets = useAppSafeArea();
  const [photo, setPhoto] = useState<string | null>(null);
  const [isChoosingGift, setChoosingGift] = useState(false);
  const [isBlocking, setBlocking] = useState(false);

  const list = useRef<MessageListHandle>(null);
  const scrollToNewest = useCallback(() => {
    setTimeout(() => list.current?.scrollToNewest(), SCROLL_MS);
  }, []);
  const { lift, isOpen, room, onRootHeight } = useKeyboardLift(scrollToNewest);
  const geometry = useHasGamePill() && !isOpen ? GEOMETRY_WITH_PILL : BUBBLE_GEOMETRY;

  const { isReady, isLoaded } = useMessagePolling(thread);
  const reduced = useDecorReduced();
  const fx = useChatFx({
    messages: messages.length > 0 ? messages : NO_MESSAGES,
    ready: isLoaded,
    reduced,
    scope: thread.id,
    peerName: peer.name,
    geometry,
  });

  const closeGifts = useCallback(() => setChoosingGift(false), []);
  const { launchGift, measureRoot } = fx;
  const { send, sendPhoto, sendGift } = useChatSending({
    peerId: peer.id,
    navigation,
    onSent: scrollToNewest,
    launchGift,
    closeGifts,
  });

  const guestGate = useGuestGate(navigation);
  const openGifts = () =>
    guestGate(() => {
      measureRoot();
      Keyboard.dismiss();
      setChoosingGift(true);
    }, GUEST_GIFT_TEXT);
  const { start } = useStartCall(navigation);
  const call = (kind: 'voice' | 'video') => {
    if (isSupport) AppAlert.alert('Arama', 'Destek sohbetinde arama yok.');
    else {
      const id = thread.id.startsWith('a:') ? `bot:${thread.id.slice(2)}` : peer.id;
      guestGate(() => void start({ id, name: peer.name, avatarUrl: peer.avatarUrl }, kind), GUEST_CALL_TEXT);
    }
  };
  const openShop = () => {
    closeGifts();
    navigation.navigate('Shop');
  };

  return (
    <View
      ref={fx.rootRef}
      collapsable={false}
      onLayout={({ nativeEvent }) => onRootHeight(nativeEvent.layout.height)}
      style={styles.screen}
    >
      {isOpen && room < MIN_HEIGHT_WITH_HEADER ? (
        <View style={{ height: insets.top }} />
      ) : (
        <ChatHeader
          peer={peer}
          isBlocked={isBlocked}
          hasGifts={hasGifts}
          hasMenu={!isSupport && !peer.id.startsWith('staff:')}
          onBack={onBack}
          onProfile={() => navigation.navigate('UserProfile', { userId: peer.id })}
          onCall={call}
          onGifts={openGifts}
          onReport={() => setTimeout(() => openReport(peer, 'chat'), MENU_OUT_MS)}
          onBlock={() => setBlocking(true)}
        />
      )}
      {messages.length > 0 ? (
        <Messages list={list} thread={thread} fx={fx} geometry={geometry} onPhoto={setPhoto} />
      ) : (
        <EmptyChat
          peer={peer}
          // If there is a `lastMessage`, the chat has messages. Even if a request for them fails, they count as loading
          // until a response arrives.
          isReady={isReady && (isLoaded || !thread.lastMessage)}
          isUntouched={isReady && !thread.lastMessage}
          canWrite={!isGuest && !isBlocked}
          messageFee={messageFee}
          onStart={send}
        />
      )}
      <Footer lift={lift} isOpen={isOpen}>
        <ChipCostFloat shot={fx.cost} />
        {isBlocked || isGuest ? (
          <ClosedChatFooter
            isBlocked={isBlocked}
            onPress={() => (isBlocked ? setBlocking(true) : openAccountLink(navigation))}
          />
        ) : (
          <Composer
            playerId={me}
            peerId={peer.id}
            draft={draft}
            isUntouched={isReady && messages.length === 0 && !thread.lastMessage}
            photoFee={photoFee}
            messageFee={messageFee}
            hasGifts={hasGifts}
            onPhoto={sendPhoto}
            onGifts={openGifts}
            onSend={send}
          />
        )}
      </Footer>
      <GiftHero shot={fx.hero} target={fx.heroTarget} onLand={fx.letHeroGo} onDone={fx.endHero} />
      <GiftPicker
        visible={isChoosingGift && !isBlocked}
        chips={chips}
        onClose={closeGifts}
        onPick={sendGift}
        onShop={openShop}
      />
      <PhotoViewer uri={photo} onClose={() => setPhoto(null)} />
      <BlockUserSheet
        visible={isBlocking}
        user={peer}
        onClose={() => setBlocking(false)}
        onDone={(isNowBlocked) => {
          // The player may have moved on to another screen by now.
          if (isNowBlocked && navigation.isFocused()) onBack();
        }}
      />
    </View>
  );
}

/** Puts an open chat back into the list after it was removed, for example by a block that has ended. */
function keepThread(thread: ChatThread) {
  useAppStore.setState(({ threads }) => ({
    threads: threads.some(({ user }) => user.id === thread.user.id)
      ? threads
      : [{ ...thread, keepLocal: true }, ...threads],
  }));
}

/**
 * Removes a chat that `keepThread` has put back, unless it contains a message that the service may not have yet. If the
 * service still lists the chat, the next poll brings it back.
 */
function dropKeptThread(threadId: string) {
  useAppStore.setState(({ threads }) => ({
    threads: threads.filter(
      ({ id, keepLocal, messages }) => id !== threadId || !keepLocal || messages.some(isLocalMessage),
    ),
  }));
}

/**
 * Polls for messages while the chat is focused. It must not do so at other times, because loading messages shows the
 * other player that they were read.
 */
function useMessagePolling({ id, messages }: ChatThread) {
  const [loadedId, setLoadedId] = useState(messages.length > 0 ? id : '');
  const [isReady, setReady] = useState(messages.length > 0);
  useWhileFocused(() => {
    const { stop } = poll(async (isWanted) => {
      if (!isAppActive()) return;
      const hasLoaded = await useAppStore.getState().loadThreadMessages(id);
      if (!isWanted()) return;
      setReady(true);
      if (hasLoaded) setLoadedId(id);
    }, POLL_MS);
    return stop;
  }, [id]);
  return { isReady, isLoaded: loadedId === id };
}

interface MessagesProps {
  list: RefObject<MessageListHandle | null>;
  thread: ChatThread;
  fx: ReturnType<typeof useChatFx>;
  geometry: BubbleGeometry;
  onPhoto: (address: string) => void;
}

function Messages({ list, thread, fx, geometry, onPhoto }: MessagesProps) {
  const { user: peer, messages } = thread;
  const { version, enterOf, isHeld, entered, trackBubble, onListLayout, onListScroll } = fx;
  const insets = useAppSafeArea();
  // Rows depend only on the peer's id and name. The rest of the peer's record may change with any poll, which would
  // re-render up to a thousand rows.
  const { id: peerId, name: peerName } = peer;
  const latest = useRef(peer);
  latest.current = peer;
  const offer = useCallback((message: ChatMessage) => offerReport(latest.current, message), []);
  const report = isSupportPeer(peerId) ? undefined : offer;
  const renderMessage = useCallback(
    (message: ChatMessage) => (
      <MessageRow
        message={message}
        peerName={peerName}
        enter={enterOf(message)}
        held={isHeld(message)}
        onEntered={entered}
        onGiftLayout={trackBubble}
        onPhoto={onPhoto}
        onReport={report}
      />
    ),
    [peerName, report, enterOf, isHeld, entered, trackBubble, onPhoto],
  );
  const { listPad, below } = geometry;
  return (
    <MessageList
      handle={list}
      messages={messages}
      renderMessage={renderMessage}
      version={version}
      padding={{
        top: listPad,
        right: listPad + insets.right,
        bottom: below - BUBBLE_GAP,
        left: listPad + insets.left,
      }}
      onLayout={onListLayout}
      onScroll={onListScroll}
    />
  );
}

function offerReport(peer: User, { id }: ChatMessage) {
  AppAlert.alert('Mesaj', undefined, [
    { text: 'Vazgeç', style: 'cancel' },
    { text: 'Şikayet et', style: 'destructive', onPress: () => openReport(peer, 'message', { refId: id }) },
  ]);
}

function Footer({ lift, isOpen, children }: { lift: number; isOpen: boolean; children: ReactNode }) {
  const insets = useAppSafeArea();
  const reduced = useDecorReduced();
  const below = isOpen ? 8 : Math.max(insets.bottom, 22) + 8;
  const margin = useSharedValue(lift);
  const padding = useSharedValue(below);
  useEffect(() => {
    margin.value = reduced ? lift : withSpring(lift, FOOTER_SPRING);
    padding.value = reduced ? below : withSpring(below, FOOTER_SPRING);
    return () => {
      cancelAnimation(margin);
      cancelAnimation(padding);
    };
  }, [lift, below, reduced, margin, padding]);
  const footerStyle = useAnimatedStyle(() => ({ marginBottom: margin.value, paddingBottom: padding.value }));
  return (
    <Animated.View style={[styles.footer, footerStyle]}>
      <View style={[styles.line, { paddingLeft: insets.left + spacing.md, paddingRight: insets.right + spacing.md }]}>
        {children}
      </View>
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: colors.bg },
  back: { ...column, alignItems: 'flex-start', paddingVertical: 6, paddingLeft: 4 },
  none: { color: colors.textMuted, fontSize: 15, textAlign: 'center' },
  footer: { borderTopWidth: 1, borderColor: colors.border, backgroundColor: colors.surface },
  line: { ...column, paddingTop: 8 },
});
