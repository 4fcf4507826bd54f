/*
 * Shows who has opened the player's profile, and hides their identity when the report says the
 * player isn't VIP. A hook polls the service while the screen is focused and hands over the last
 * report, a failure flag and a function that starts the poll again. Without a report the screen
 * shows a spinner or a retry panel; with one it shows a summary above the rows. The rows share one
 * press handler, which leads to the visitor's profile or, for a hidden visitor, to the shop.
 */
import { memo, useCallback, useReducer, useState } from 'react';
import { ActivityIndicator, FlatList, StyleSheet, Text, View } from 'react-native';
import { agoText } from '../../core/agoText';
import { poll } from '../../core/service/polling';
import { type ProfileViewer, socialApi, type ViewersReport } from '../../core/service/socialApi';
import { AppGradient } from '../../ui/AppGradient';
import { BlurredAvatar, LockGlyph } from '../../ui/Avatar';
import { ScalePress } from '../../ui/Buttons';
import { column } from '../../ui/column';
import { EmptyList, LoadErrorWithRetry } from '../../ui/EmptyList';
import { FitText } from '../../ui/FitText';
import { useAppSafeArea } from '../../ui/insets';
import { PageHeader, type PageHeaderNavigationProp } from '../../ui/PageHeader';
import { useBottomInset } from '../../ui/pillInset';
import { useWhileFocused } from '../../ui/screenFocus';
import { colors, spacing } from '../../ui/theme';
import { VipBadge } from '../../ui/Vip';
import { cacheProfilePreview } from '../kit/cachedProfilePreview';
import { EyeGlyph, markViewersSeen, PROFILE_VIEWERS_POLL_MS } from './viewers';

interface ProfileViewersScreenProps {
  /**
   * The overloads tie each route to its own params, so a mismatched pair doesn't compile.
   */
  navigation: PageHeaderNavigationProp & {
    navigate(route: 'UserProfile', params: { userId: string }): void;
    navigate(route: 'Shop', params: { section: 'subs' }): void;
  };
}

/**
 * Kept at module level so that each render passes the same start and end objects.
 */
const DIAGONAL = { start: { x: 0, y: 0 }, end: { x: 1, y: 1 } };
const HORIZONTAL = { start: { x: 0, y: 0 }, end: { x: 1, y: 0 } };

/** The players who visited the profile. Only VIP members see who they are. */
export function ProfileViewersScreen({ navigation }: ProfileViewersScreenProps) {
  const { report, hasFailed, ask } = useViewers();
  const { bottom } = useAppSafeArea();
  const end = useBottomInset();
  // Empty before the first report and also when a report has no `viewers`, so the code below needs
  // no further checks.
  const viewers = report?.viewers ?? [];
  // Unlocked until a report says otherwise: with no report, `isVip` is undefined, `?? true` makes
  // it true, and the lock is false. This keeps the offer from flashing while the first report
  // loads.
  const isLocked = !(report?.isVip ?? true);
  const openVip = useCallback(() => navigation.navigate('Shop', { section: 'subs' }), [navigation]);
  // Keeps its identity while the lock and the navigation stay the same. The memoized rows can then
  // skip a render that brings no new list, such as the one after a failed poll.
  const open = useCallback(
    (viewer: ProfileViewer) => {
      // The profile route needs an id, so a visitor without one leads to the shop even in an
      // unlocked list. This is the same condition that hides a row, so looks and behaviour agree.
      if (isLocked || !viewer.id) return openVip();
      // Stored before navigating, so that the preview is in place by the time the profile opens.
      cacheProfilePreview(viewer);
      navigation.navigate('UserProfile', { userId: viewer.id });
    },
    [isLocked, navigation, openVip],
  );
  // The report is checked before the failure flag, so a failed poll never replaces a list that has
  // already loaded. Keys include the index because ids can be missing: two such visitors get
  // `undefined-0` and `undefined-1`. In a locked list the bottom padding grows from 32 to 120,
  // since the offer lies over the end of the list and would cover the last rows.
  return (
    <View style={styles.screen}>
      <PageHeader title="Profiline bakanlar" navigation={navigation} />
      {report ? (
        <FlatList
          data={viewers}
          keyExtractor={({ id }, index) => `${id}-${index}`}
          contentContainerStyle={[styles.list, { paddingBottom: end + (isLocked ? 120 : 32) }]}
          ListHeaderComponent={<Summary report={report} />}
          renderItem={({ item }) => <ViewerRow viewer={item} isHidden={isLocked || !item.id} onPress={open} />}
          ListEmptyComponent={
            <EmptyList
              title="Henüz kimse bakmadı"
              hint="Profil fotoğrafı ve galeri ekleyip masalarda oynadıkça daha çok kişi seni görür."
            />
          }
        />
      ) : hasFailed ? (
        <LoadErrorWithRetry onRetry={ask} />
      ) : (
        <ActivityIndicator color={colors.primary} size="large" style={styles.spinner} />
      )}
      {isLocked && viewers.length > 0 ? (
        <View style={[styles.offer, { paddingBottom: bottom + 12 }]}>
          <ScalePress onPress={openVip} style={styles.offerWidth}>
            <AppGradient colors={['#FFE8A0', '#F2BC42', '#D18E24']} {...HORIZONTAL} style={styles.offerButton}>
              <Text style={styles.offerTitle}>Kimlerin baktığını gör</Text>
              <FitText minimumFontScale={0.8} style={styles.offerText}>
                VIP ol, isimleri ve fotoğrafları aç, hemen mesaj at
              </FitText>
            </AppGradient>
          </ScalePress>
        </View>
      ) : null}
    </View>
  );
}

/**
 * Keeps the list of visitors up to date while the screen is focused. `ask` requests a new list at once. The last list
 * stays until a new one has loaded.
 */
function useViewers() {
  // The number itself is never shown. Raising it changes the dependency below, which stops the
  // running poll and starts a new one. The reducer ignores its action, so `ask` can be used
  // directly as a press handler.
  const [attempt, ask] = useReducer((times: number) => times + 1, 0);
  const [report, setReport] = useState<ViewersReport>();
  // Describes the latest answer only, so it can be true while an older report is still on screen.
  const [hasFailed, setFailed] = useState(false);
  // biome-ignore lint/correctness/useExhaustiveDependencies(attempt): each attempt reloads the list
  useWhileFocused(() => {
    // Clears the failure at once, so the retry panel gives way to the spinner while the new
    // attempt runs.
    setFailed(false);
    return poll(async (isWanted) => {
      // A rejected request becomes null, so failure is handled as a plain value below and doesn't
      // reject the poll's callback.
      const answer = await socialApi.viewers().catch(() => null);
      // The answer can arrive after this poll was stopped by a blur or a retry. Dropping it keeps
      // a late answer from overwriting newer state.
      if (!isWanted()) return;
      setFailed(!answer);
      // Leaves `report` alone, and doesn't mark visitors as seen when no list arrived.
      if (!answer) return;
      setReport(answer);
      // Runs on each successful poll, so visitors who arrive while the list is open are marked
      // too. Nothing waits for the result.
      void markViewersSeen();
    }, PROFILE_VIEWERS_POLL_MS).stop;
  }, [attempt]);
  return { report, hasFailed, ask };
}

/**
 * Counts missing from the report are shown as 0.
 */
const Summary = ({ report: { total = 0, days = 0, today = 0 } }: { report: ViewersReport }) => (
  <AppGradient colors={['#2A1748', '#5B2A86', '#B83280']} {...DIAGONAL} style={styles.summary}>
    <View style={styles.eye}>
      <EyeGlyph size={22} />
    </View>
    <View style={styles.grow}>
      <Text style={styles.total}>{total}</Text>
      <Text style={styles.window}>{`kişi son ${days} günde profiline baktı`}</Text>
    </View>
    <View style={styles.today}>
      <Text style={styles.todayCount}>{today}</Text>
      <Text style={styles.todayText}>bugün</Text>
    </View>
  </AppGradient>
);

interface ViewerRowProps {
  viewer: ProfileViewer;
  /**
   * True when the whole list is locked or this visitor has no id.
   */
  isHidden: boolean;
  onPress: (viewer: ProfileViewer) => void;
}

/**
 * `onPress` takes the viewer as an argument, so all rows can share one function. A separate
 * closure for each row would be a new prop every time and defeat `memo`.
 */
const ViewerRow = memo(function ViewerRow({ viewer, isHidden, onPress }: ViewerRowProps) {
  const { name, age, city, gender, avatarUrl, online, isVip, ago, views } = viewer;
  // Parts that don't apply are empty strings, which are filtered out before joining, so no stray
  // separator appears. Three views from İzmir give the time, “3 kez baktı” and “İzmir”; a single
  // view leaves out the count, and a hidden row leaves out the city.
  const about = [agoText(ago ?? 0), views > 1 ? `${views} kez baktı` : '', isHidden ? '' : city];
  // A hidden row must not reveal the name anywhere, so the accessibility label is replaced along
  // with the visible text. The online state and the VIP badge are withheld too, and the avatar is
  // blurred.
  return (
    <ScalePress
      activeScale={0.98}
      accessibilityLabel={isHidden ? 'Gizli ziyaretçi' : (name ?? '')}
      onPress={() => onPress(viewer)}
      style={styles.row}
    >
      <BlurredAvatar
        uri={avatarUrl}
        gender={gender}
        size={52}
        radius={18}
        blur={isHidden}
        online={!isHidden && online}
      />
      <View style={styles.grow}>
        <View style={styles.nameLine}>
          <Text numberOfLines={1} style={[styles.name, isHidden && styles.hiddenName]}>
            {isHidden ? '***' : `${name}${age ? `, ${age}` : ''}`}
          </Text>
          {isVip && !isHidden ? <VipBadge size="sm" /> : null}
        </View>
        <Text numberOfLines={1} style={styles.about}>
          {about.filter(Boolean).join(' · ')}
        </Text>
      </View>
      {isHidden ? (
        <View style={styles.lock}>
          <LockGlyph size={12} color="#8A5A12" />
        </View>
      ) : (
        <Text style={styles.more}>›</Text>
      )}
    </ScalePress>
  );
});

/**
 * `flexShrink` on `name` lets a long name be cut short while the VIP badge beside it stays
 * visible.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: colors.bg },
  grow: { flex: 1 },
  spinner: { marginTop: 40 },
  list: { ...column, gap: 8, padding: spacing.lg },
  summary: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 14,
    marginBottom: 8,
    padding: spacing.lg,
    borderRadius: 22,
  },
  eye: {
    width: 46,
    height: 46,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 16,
    backgroundColor: 'rgba(255,255,255,0.16)',
  },
  total: { color: '#FFFFFF', fontSize: 28, lineHeight: 34, fontWeight: '900' },
  window: { color: 'rgba(255,255,255,0.82)', fontSize: 12.5, lineHeight: 17 },
  today: {
    minWidth: 58,
    alignItems: 'center',
    paddingVertical: 8,
    paddingHorizontal: 10,
    borderRadius: 16,
    backgroundColor: 'rgba(255,255,255,0.16)',
  },
  todayCount: { color: '#FFFFFF', fontSize: 18, lineHeight: 23, fontWeight: '800' },
  todayText: { color: 'rgba(255,255,255,0.82)', fontSize: 11, lineHeight: 15 },
  row: {
    minHeight: 72,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingVertical: 10,
    paddingHorizontal: 12,
    borderRadius: 20,
    backgroundColor: colors.surface,
  },
  nameLine: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  name: { flexShrink: 1, color: colors.text, fontSize: 15.5, lineHeight: 21, fontWeight: '700' },
  hiddenName: { color: '#475569', letterSpacing: 1 },
  about: { color: colors.textMuted, fontSize: 12.5, lineHeight: 17 },
  lock: {
    width: 30,
    height: 30,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 15,
    backgroundColor: '#FDF1D6',
  },
  more: { color: colors.textLight, fontSize: 22, lineHeight: 26 },
  offer: {
    position: 'absolute',
    left: 0,
    right: 0,
    bottom: 0,
    alignItems: 'center',
    paddingTop: 12,
    paddingHorizontal: spacing.lg,
    backgroundColor: 'rgba(243,245,249,0.96)',
  },
  offerWidth: { width: '100%', maxWidth: 560 },
  offerButton: { alignItems: 'center', paddingVertical: 11, paddingHorizontal: 16, borderRadius: 18 },
  offerTitle: { color: '#4A2A05', fontSize: 16, lineHeight: 21, fontWeight: '900' },
  offerText: { color: '#6B4310', fontSize: 12, lineHeight: 16, fontWeight: '600' },
});
