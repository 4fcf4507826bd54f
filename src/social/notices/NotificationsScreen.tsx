/*
 * Draws the notices held in the app store as an animated list and lets the player open one, mark
 * all as read or clear the list. The screen keeps no copy of its own: the refresh on opening, the
 * read marks and the clearing are all functions that receive the store, and the screen follows the
 * store's state. A tap on a row goes through one shared handler, which marks the notice as read
 * and then decides where it leads. If reduced motion is on, rows enter, move and leave without
 * animation.
 */
import { memo, useCallback, useEffect } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import Animated, { FadeInRight, FadeOutLeft, LinearTransition } from 'react-native-reanimated';
import { AppAlert } from '../../core/alert';
import { openNotice } from '../../core/start/openNotice';
import { useAppStore } from '../../core/store';
import { clearNotices, markAllNoticesRead, markNoticeRead, refreshNotices } from '../../core/store/noticeList';
import type { Notice } from '../../core/store/records';
import { AppLogo, ScalePress } from '../../ui/Buttons';
import { column } from '../../ui/column';
import { LoadingSpinnerWithRetry } from '../../ui/EmptyList';
import { useAppSafeArea } from '../../ui/insets';
import { LineIcon } from '../../ui/LineIcon';
import type { PageHeaderNavigationProp } from '../../ui/PageHeader';
import { useBottomInset } from '../../ui/pillInset';
import { useDecorReduced } from '../../ui/reducedMotion';
import { applySpringToAnimation } from '../../ui/spring';
import { colors, spacing } from '../../ui/theme';
import { TRASH_PATH } from '../kit/SwipeChatRow';
import { NoticeAgeText } from './NoticeAgeText';
import { NoticeHeader } from './NoticeHeader';
import { NoticePicture, noticeName } from './NoticePicture';

interface NotificationsScreenProps {
  /**
   * Besides what the page header needs, the screen uses only the route to the detail page, which
   * receives the whole notice rather than its id.
   */
  navigation: PageHeaderNavigationProp & { navigate(route: 'NotificationDetail', params: { item: Notice }): void };
}

/**
 * Delay that each row adds to the one before it: row 0 starts at once, row 3 after 135 ms and row
 * 10 after 450 ms.
 */
const STAGGER_MS = 45;
/**
 * Index of the last row with an entrance, not a count. As the check is "index > LAST_STAGGERED",
 * rows 0 to 10 are animated, which makes eleven.
 */
const LAST_STAGGERED = 10;
const LEAVE = FadeOutLeft.duration(180);
/**
 * Moves the remaining rows to their new places when the list changes. Like LEAVE, it is built once
 * for the module, so that a render doesn't create a new animation.
 */
const MOVE = applySpringToAnimation(LinearTransition, { stiffness: 100, damping: 18 });

/** The player's notices, such as new followers, gifts and invitations. */
export function NotificationsScreen({ navigation }: NotificationsScreenProps) {
  const notices = useAppStore((state) => state.notifications);
  // Tells an empty list apart from one that hasn't arrived. With no rows, a true value shows the
  // text for an empty list, and a false one shows the spinner, whose retry runs the same refresh
  // as the effect below.
  const hasNotices = useAppStore((state) => state.hasNotices);
  const reduced = useDecorReduced();
  const { left, right } = useAppSafeArea();
  const end = useBottomInset();
  // The empty dependency list makes this run when the screen mounts, not on each render. Further
  // refreshes come from the retry.
  useEffect(refresh, []);
  // Keeps the same function between renders while the navigation object stays the same. A new
  // function each time would defeat the memo around NoticeRow and render every mounted row again.
  const open = useCallback(
    (notice: Notice) => {
      void markNoticeRead(useAppStore, notice.id);
      // openNotice is asked first, and its result tells whether it took care of the notice. The
      // detail page is only the fallback, so a notice must not lead to both.
      if (!openNotice(notice)) navigation.navigate('NotificationDetail', { item: notice });
    },
    [navigation],
  );
  return (
    <View style={styles.screen}>
      <NoticeHeader title="Bildirimler" navigation={navigation} />
      {notices.length > 0 ? <Tools hasNew={notices.some(({ read }) => !read)} /> : null}
      <Animated.FlatList
        data={notices}
        keyExtractor={({ id }) => id}
        itemLayoutAnimation={reduced ? undefined : MOVE}
        renderItem={({ item, index }) => <NoticeRow notice={item} index={index} still={reduced} onOpen={open} />}
        contentContainerStyle={[
          styles.list,
          { paddingLeft: left + spacing.lg, paddingRight: right + spacing.lg, paddingBottom: end + spacing.xl },
        ]}
        ListEmptyComponent={hasNotices ? <NoNotices /> : <LoadingSpinnerWithRetry onRetry={refresh} />}
      />
    </View>
  );
}

/**
 * The void matters: an effect may return only a cleanup function or nothing, so the promise from
 * refreshNotices must not be passed on to useEffect.
 */
const refresh = () => void refreshNotices(useAppStore);

/**
 * Nothing is cleared until the player confirms. The cancel button has no handler, so it leaves the
 * list as it is.
 */
const confirmClear = () =>
  AppAlert.alert('Bildirimleri temizle', 'Listedeki bildirimler silinsin mi?', [
    { text: 'Vazgeç', style: 'cancel' },
    { text: 'Temizle', style: 'destructive', onPress: () => void clearNotices(useAppStore) },
  ]);

/**
 * The row spreads its children to both ends. When there is nothing unread, an empty View takes the
 * place of the first button, because a single child would move to the left and the clear button
 * would jump.
 */
const Tools = ({ hasNew }: { hasNew: boolean }) => (
  <View style={styles.tools}>
    {hasNew ? (
      <ScalePress hitSlop={6} onPress={() => void markAllNoticesRead(useAppStore)} style={styles.tool}>
        <LineIcon size={16} color={colors.primaryDark} strokeWidth={2.4} d="M5 12.5 L10 17.5 L19 7" />
        <Text style={styles.toolText}>Tümünü oku</Text>
      </ScalePress>
    ) : (
      <View />
    )}
    <ScalePress hitSlop={6} onPress={confirmClear} style={styles.tool}>
      <LineIcon size={16} color={colors.textMuted} strokeWidth={1.8} d={TRASH_PATH} />
      <Text style={[styles.toolText, styles.quiet]}>Temizle</Text>
    </ScalePress>
  </View>
);

interface NoticeRowProps {
  notice: Notice;
  index: number;
  still: boolean;
  onOpen: (notice: Notice) => void;
}

/**
 * The memo skips rows whose four props are unchanged. A notice added at the top changes the index
 * of the rows below it, so those do render again.
 */
const NoticeRow = memo(function NoticeRow({ notice, index, still, onOpen }: NoticeRowProps) {
  const { read, body, title, createdAt } = notice;
  // Animate only the first rows. The others may not be rendered until the player scrolls to them, and an entrance
  // animation would leave them empty at first.
  const entrance = still || index > LAST_STAGGERED ? undefined : entranceOf(index);
  return (
    <Animated.View entering={entrance} exiting={still ? undefined : LEAVE}>
      <ScalePress activeScale={0.97} onPress={() => onOpen(notice)} style={styles.row}>
        <View>
          <NoticePicture notice={notice} size={52} logo={36} />
          {read ? null : <View style={styles.dot} />}
        </View>
        <View style={styles.words}>
          <View style={styles.head}>
            <Text numberOfLines={1} style={[styles.name, !read && styles.newName]}>
              {noticeName(notice)}
            </Text>
            <NoticeAgeText time={createdAt} style={styles.when} />
          </View>
          <Text numberOfLines={2} style={[styles.body, !read && styles.newBody]}>
            {body || title}
          </Text>
        </View>
      </ScalePress>
    </Animated.View>
  );
});

const entranceOf = (index: number) =>
  applySpringToAnimation(FadeInRight.delay(index * STAGGER_MS), { stiffness: 100, damping: 16 });

const NoNotices = () => (
  <View style={styles.empty}>
    <AppLogo width={72} />
    <Text style={styles.emptyTitle}>Henüz bildirim yok</Text>
    <Text style={styles.emptyText}>Yeni bir mesaj veya duyuru gelince burada görünecek.</Text>
  </View>
);

/**
 * The unread dot is 12 wide including a border of 2 in the page's background colour. That leaves 8
 * of visible colour and makes the dot look cut out of the picture.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: colors.bg },
  tools: {
    ...column,
    flexDirection: 'row',
    justifyContent: 'space-between',
    paddingHorizontal: spacing.lg,
    paddingVertical: 4,
  },
  tool: { minHeight: 36, flexDirection: 'row', alignItems: 'center', gap: 6 },
  toolText: { color: colors.primaryDark, fontSize: 14, fontWeight: '700' },
  quiet: { color: colors.textMuted },
  list: { ...column, paddingTop: 4 },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingVertical: 12,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: colors.border,
  },
  dot: {
    position: 'absolute',
    right: 0,
    bottom: 0,
    width: 12,
    height: 12,
    borderRadius: 6,
    borderWidth: 2,
    borderColor: colors.bg,
    backgroundColor: colors.primary,
  },
  words: { flex: 1, gap: 2 },
  head: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  name: { flex: 1, color: colors.text, fontSize: 15, fontWeight: '600' },
  newName: { fontWeight: '800' },
  body: { color: colors.textMuted, fontSize: 13.5, lineHeight: 19 },
  newBody: { color: colors.text },
  when: { color: colors.textMuted, fontSize: 12 },
  empty: { alignItems: 'center', gap: 8, paddingVertical: 72, paddingHorizontal: spacing.xl },
  emptyTitle: { marginTop: 8, color: colors.text, fontSize: 17, fontWeight: '800' },
  emptyText: { color: colors.textMuted, fontSize: 14, lineHeight: 20, textAlign: 'center' },
});
