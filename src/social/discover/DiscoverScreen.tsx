/*
 * Shows the players to meet in a two-column list with tabs, a search and several ways to refresh.
 * Guests get a page that asks them to link their account, and a switched-off feature gets a plain
 * message. Otherwise the loaded players pass through `findDiscoverPlayers` with the chosen tab and
 * search, and the result drives the cards, the count and the empty states. The tab and the search
 * live in this screen's state, while the players and the refresh state come from shared hooks.
 * Taps on cards lead to a profile, a chat or the VIP prompt.
 */
import { type ReactNode, type RefObject, useCallback, useMemo, useState } from 'react';
import { type AccessibilityActionEvent, type FlatList, StyleSheet, Text, View } from 'react-native';
import { GestureDetector } from 'react-native-gesture-handler';
import Animated from 'react-native-reanimated';
import { type AccountLinkNavigation, openAccountLink, useGuestGate } from '../../account/guestGate';
import { GUEST_DISCOVER_TEXT, GUEST_MESSAGE_TEXT } from '../../core/guestTexts';
import { useAppStore } from '../../core/store';
import type { User } from '../../core/store/records';
import { PrimaryButton, ScalePress } from '../../ui/Buttons';
import { column } from '../../ui/column';
import { LoadErrorWithRetry } from '../../ui/EmptyList';
import { FitText } from '../../ui/FitText';
import { type HeaderNavigationProp, ScreenHeaderRight } from '../../ui/HeaderActions';
import { useAppSafeArea } from '../../ui/insets';
import { DiscoverLoading, useDiscoverPull } from '../../ui/pullToRefresh';
import { useDecorReduced } from '../../ui/reducedMotion';
import { useRequireAuth } from '../../ui/requireAuth';
import { SearchField } from '../../ui/SearchField';
import { useWhileFocused, useWhileUncovered } from '../../ui/screenFocus';
import { TabBottomSpacer } from '../../ui/TabBottomSpacer';
import { colors, spacing } from '../../ui/theme';
import { TabSwitch } from '../kit/TabSwitch';
import { useAutoPlayerListRefresh, useDiscoverRefresh, usePlayersToMeet } from '../playersToMeet';
import { DiscoverCard } from './DiscoverCard';
import { DiscoverSkeleton } from './DiscoverSkeleton';
import { DISCOVER_TABS, type DiscoverTabId, findDiscoverPlayers } from './discoverList';
import { promptVipLocked, useViewerVip, type VipShopNavigation } from './vipLock';

interface DiscoverScreenProps {
  navigation: HeaderNavigationProp &
    AccountLinkNavigation &
    VipShopNavigation & {
      navigate(route: 'LoginSheet'): void;
      navigate(route: 'UserProfile', params: { userId: string }): void;
      navigate(route: 'Chat', params: { threadId: string; userId: string }): void;
    };
}

/** The “Keşfet” tab, which shows other players to meet. */
export function DiscoverScreen({ navigation }: DiscoverScreenProps) {
  const isGuest = useAppStore((state) => state.user.isGuest);
  // Both flags must be on. If either is off, the tab shows only the message that the feature is
  // closed.
  const isOn = useAppStore(
    ({ isFeatureEnabled }) => isFeatureEnabled('discover_enabled', true) && isFeatureEnabled('discover.enabled', true),
  );
  // Guests are checked first, so they see the request to link an account even if the feature is
  // off. The store hooks stay above this return, because React needs the same hooks in the same
  // order on each render.
  if (isGuest) {
    return (
      <MessagePage text={GUEST_DISCOVER_TEXT}>
        <PrimaryButton
          title="Hesabını bağla"
          variant="dark"
          onPress={() => openAccountLink(navigation, GUEST_DISCOVER_TEXT)}
        />
      </MessagePage>
    );
  }
  return isOn ? <Players navigation={navigation} /> : <MessagePage text="Bu özellik şu an kapalı." />;
}

function MessagePage({ text, children }: { text: string; children?: ReactNode }) {
  const { top } = useAppSafeArea();
  return (
    <View style={[styles.still, { paddingTop: top + 8 }]}>
      <Text style={styles.stillSign}>🧭</Text>
      <Text accessibilityRole="header" style={styles.title}>
        Keşfet
      </Text>
      <Text style={styles.stillText}>{text}</Text>
      {children}
    </View>
  );
}

/**
 * A component of its own, so that its loading and refresh hooks don't run for guests or while the
 * feature is off.
 */
function Players({ navigation }: DiscoverScreenProps) {
  const reduced = useDecorReduced();
  const { top } = useAppSafeArea();
  const users = usePlayersToMeet();
  const viewerIsVip = useViewerVip();
  const [tab, setTab] = useState<DiscoverTabId>('NORMAL');
  const [search, setSearch] = useState('');
  // Sorting and folding text for the whole list is repeated only if the players, the tab or the
  // search change, not when a refresh merely changes the loading state.
  const shown = useMemo(() => findDiscoverPlayers(users, tab, search), [users, tab, search]);
  const { requesting, busy, error, refresh } = useDiscoverRefresh();
  // Looks at all loaded players, not at the shown ones. A search without matches must show the
  // "nobody found" text, not the page for a failed load.
  const isEmpty = users.length === 0;
  const { onTouchStart } = useAutoPlayerListRefresh({ isLongList: true });
  // False while somebody is shown. Otherwise it holds the reason, which is a dependency of the two
  // hooks below. Going from an empty tab to a search without matches changes 'list' to 'search'.
  // Typing more letters that match nobody leaves it at 'search', so the dependency doesn't change
  // with each letter.
  const emptyReason = shown.length === 0 && (search.trim() === '' ? 'list' : 'search');
  // If no players are shown, reload the list. The app's first request for it may have failed or may still be running.
  // Or the list may be too old to contain the friend that the player searches for. `useWhileUncovered` runs this even
  // before the player opens this tab.
  const refreshIfEmpty = () => {
    if (emptyReason) void refresh();
  };
  useWhileUncovered(refreshIfEmpty, [emptyReason, refresh]);
  useWhileFocused(refreshIfEmpty, [emptyReason, refresh]);
  const loading = requesting || busy;
  const pull = useDiscoverPull(loading, reduced, refresh);
  // The cast gives access to `scrollToOffset`, which `selectTab` needs.
  const list = pull.list as RefObject<FlatList | null>;
  const cardActions = useCardActions(navigation);

  const selectTab = (id: DiscoverTabId) => {
    if (id === tab) return;
    setTab(id);
    // The new tab has other players, so the old scroll position means nothing there. The jump
    // isn't animated, and the search text is kept.
    list.current?.scrollToOffset({ offset: 0, animated: false });
  };
  // Applies to the whole tab. Cards of hidden VIP members are locked in the other tabs too,
  // whatever this value is.
  const isBlurred = tab === 'SECKIN' && !viewerIsVip;
  // The header is passed as an element. An inline component would have a new type on each render,
  // so the search field would be mounted again and lose the keyboard. The tab is part of each key,
  // so a player who is in two tabs gets a fresh card after a switch. A failed load shows a
  // tappable line if there are loaded players, and the retry view if there are none. While a
  // request runs and nobody is shown, the skeleton replaces both empty views.
  return (
    <GestureDetector gesture={pull.gesture}>
      <Animated.FlatList
        ref={pull.list}
        data={shown}
        numColumns={2}
        keyExtractor={(user: User) => `${tab}:${user.id}`}
        renderItem={({ item }: { item: User }) => <DiscoverCard user={item} blur={isBlurred} {...cardActions} />}
        initialNumToRender={6}
        windowSize={7}
        removeClippedSubviews={false}
        bounces={false}
        overScrollMode="never"
        showsVerticalScrollIndicator={false}
        scrollEventThrottle={16}
        onScroll={pull.onScroll}
        onTouchStart={onTouchStart}
        keyboardShouldPersistTaps="handled"
        columnWrapperStyle={styles.pair}
        contentContainerStyle={[styles.content, { paddingTop: top + 8 }]}
        accessibilityActions={REFRESH_ACTION}
        onAccessibilityAction={({ nativeEvent }: AccessibilityActionEvent) => {
          // Gives screen reader users a refresh that doesn't need the pull gesture.
          if (nativeEvent.actionName === 'refresh') void refresh();
        }}
        ListHeaderComponent={
          <View>
            <Head navigation={navigation} />
            <SearchField
              value={search}
              onChange={setSearch}
              placeholder="İsim, ID veya şehir ara"
              style={styles.search}
            />
            <TabSwitch
              tabs={DISCOVER_TABS}
              value={tab}
              color={colors.primary}
              onChange={selectTab}
              style={styles.tabs}
            />
            <Text style={styles.section}>
              {DISCOVER_TABS.find(({ id }) => id === tab)!.label} <Text style={styles.count}>{shown.length}</Text>
            </Text>
            {isBlurred ? <Text style={styles.note}>Seçkin profillerin fotoğrafı bulanık.</Text> : null}
            {error && !isEmpty ? (
              <ScalePress onPress={refresh} style={styles.error}>
                <Text style={styles.errorText}>{error}</Text>
              </ScalePress>
            ) : null}
            <DiscoverLoading loading={loading} pullValue={pull.distance} touchX={pull.touchX} />
            {requesting && shown.length === 0 ? <DiscoverSkeleton /> : null}
          </View>
        }
        ListEmptyComponent={requesting ? null : error && isEmpty ? <LoadErrorWithRetry onRetry={refresh} /> : <Empty />}
        ListFooterComponent={TabBottomSpacer}
      />
    </GestureDetector>
  );
}

/**
 * The name must match the one compared in `onAccessibilityAction`, or the action does nothing.
 */
const REFRESH_ACTION = [{ name: 'refresh', label: 'Profilleri yenile' }];

/** Returns what happens when a card or its button is tapped. */
function useCardActions(navigation: DiscoverScreenProps['navigation']) {
  const requireAuth = useRequireAuth(navigation);
  const guestGate = useGuestGate(navigation);
  // These callbacks are memoized because `DiscoverCard` is. A new function on each render would
  // draw all mounted cards again with each letter typed into the search.
  const onPress = useCallback(({ id }: User) => navigation.navigate('UserProfile', { userId: id }), [navigation]);
  const onLocked = useCallback(() => promptVipLocked(navigation), [navigation]);
  const onMessage = useCallback(
    ({ id }: User) => {
      // The thread is created in here, not before the checks, so a player who is stopped by one of
      // them leaves no empty thread behind. `getState` reads the store at that moment, without
      // making the list render on its changes.
      const write = () =>
        navigation.navigate('Chat', { threadId: useAppStore.getState().ensureThread(id), userId: id });
      // The sign-in check wraps the guest check, so `guestGate` is reached only through
      // `requireAuth`.
      requireAuth(() => guestGate(write, GUEST_MESSAGE_TEXT));
    },
    [navigation, requireAuth, guestGate],
  );
  return { onPress, onMessage, onLocked };
}

function Head({ navigation }: { navigation: HeaderNavigationProp }) {
  return (
    <View style={styles.head}>
      <View style={styles.titles}>
        <FitText accessibilityRole="header" style={styles.title}>
          Keşfet
        </FitText>
        <FitText minimumFontScale={0.8} style={styles.subtitle}>
          Yeni insanlarla tanış
        </FitText>
      </View>
      <ScreenHeaderRight navigation={navigation} />
    </View>
  );
}

/**
 * Used for a search without matches and for an empty tab alike, so the text suggests both
 * remedies.
 */
const Empty = () => (
  <View style={styles.empty}>
    <Text style={styles.stillSign}>🔎</Text>
    <Text style={styles.emptyTitle}>Kimse bulunamadı</Text>
    <Text style={styles.stillText}>Sekmeyi değiştir veya aramayı temizle</Text>
  </View>
);

/**
 * `pair` must agree with the margin and the gap from which `useDiscoverCardSize` derives the
 * width. The negative margin of `note` pulls it towards the section title: 10 - 6 leaves 4 points
 * between them.
 */
const styles = StyleSheet.create({
  still: {
    ...column,
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    gap: spacing.md,
    padding: spacing.xxxl,
  },
  stillSign: { fontSize: 40, lineHeight: 50 },
  stillText: { color: colors.textMuted, fontSize: 14, lineHeight: 21, textAlign: 'center' },
  content: { ...column, flexGrow: 1 },
  pair: { gap: 12, paddingHorizontal: 20, paddingBottom: 12 },
  head: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: spacing.md,
    paddingHorizontal: 20,
  },
  titles: { flexShrink: 1 },
  title: { color: colors.text, fontSize: 26, lineHeight: 33, fontWeight: '800' },
  subtitle: { color: colors.textMuted, fontSize: 13, lineHeight: 18 },
  search: { marginTop: 14, marginHorizontal: 20 },
  tabs: { marginTop: 12, marginHorizontal: 20 },
  section: {
    marginTop: 16,
    marginBottom: 10,
    marginHorizontal: 20,
    color: colors.text,
    fontSize: 17,
    lineHeight: 22,
    fontWeight: '800',
  },
  count: { color: colors.textLight, fontWeight: '700' },
  note: {
    marginTop: -6,
    marginBottom: 10,
    marginHorizontal: 20,
    color: colors.textMuted,
    fontSize: 12.5,
    lineHeight: 17,
  },
  error: { marginHorizontal: 20, marginBottom: 10, padding: 12, borderRadius: 12, backgroundColor: '#FCEDEA' },
  errorText: { color: '#A8483C', fontSize: 13, lineHeight: 18, fontWeight: '600' },
  empty: { alignItems: 'center', gap: 6, padding: spacing.xxxl },
  emptyTitle: { color: colors.text, fontSize: 16, fontWeight: '800' },
});
