/*
 * Shows either the player's followers or the players they follow, depending on a route parameter,
 * and reloads the list by polling while the screen has focus. A hook owns the requests and returns
 * the records, a loading flag and a way to start over; the screen turns these into rows, an empty
 * hint, a retry view or a spinner. The records arrive unchecked, so the code converts their values
 * where it uses them.
 */
import { memo, useCallback, useReducer, useState } from 'react';
import { ActivityIndicator, FlatList, StyleSheet, Text, View } from 'react-native';
import { resolveAvatarUrl } from '../../core/avatarAddress';
import { parseRecords, toStringOrDefault, type UncheckedRecord } from '../../core/lookup';
import { api } from '../../core/service/api';
import { poll } from '../../core/service/polling';
import { sameData } from '../../core/store/sameData';
import { Avatar } from '../../ui/Avatar';
import { ScalePress } from '../../ui/Buttons';
import { column } from '../../ui/column';
import { EmptyList, LoadErrorWithRetry } from '../../ui/EmptyList';
import { PageHeader, type PageHeaderNavigationProp } from '../../ui/PageHeader';
import { useBottomInset } from '../../ui/pillInset';
import { useWhileFocused } from '../../ui/screenFocus';
import { colors, spacing } from '../../ui/theme';
import { cacheProfilePreview } from '../kit/cachedProfilePreview';

type Kind = 'followers' | 'following';

/**
 * Milliseconds between polls. While the list is open, players in it may delete their accounts or block this player.
 * Polling removes them from the list.
 */
const POLL_MS = 60_000;

const TEXTS: Record<Kind, { title: string; none: string; hint: string }> = {
  followers: {
    title: 'Takipçiler',
    none: 'Henüz takipçin yok',
    hint: 'Biri seni takip edince burada görünür.',
  },
  following: {
    title: 'Takip',
    none: 'Henüz kimseyi takip etmiyorsun',
    hint: 'Bir profilde Takip Et dediğinde burada listelenir.',
  },
};

interface FollowListScreenProps {
  navigation: PageHeaderNavigationProp & { navigate(route: 'UserProfile', params: { userId: string }): void };
  route: { params?: { kind?: string } };
}

/** Lists the player's followers, or the players whom the player follows. */
export function FollowListScreen({ navigation, route }: FollowListScreenProps) {
  // A missing or unknown value falls back to `following`, so the lookup in `TEXTS` can't miss:
  // `friends` gives `following`.
  const kind = route.params?.kind === 'followers' ? 'followers' : 'following';
  const { title, none, hint } = TEXTS[kind];
  const { users, isLoading, ask } = useFollows(kind);
  const end = useBottomInset();
  // Keeps the same function while `navigation` is the same, or the memoized rows would render
  // again on each change of the loading flag.
  const open = useCallback(
    (user: UncheckedRecord) => {
      cacheProfilePreview(user);
      navigation.navigate('UserProfile', { userId: String(user.id) });
    },
    [navigation],
  );
  return (
    <View style={styles.screen}>
      <PageHeader title={title} navigation={navigation} />
      <View style={styles.grow}>
        <FlatList
          data={users}
          keyExtractor={({ id }) => String(id)}
          // Hidden instead of unmounted, to keep the scroll position when the player returns from a profile.
          style={isLoading && styles.hidden}
          contentContainerStyle={[styles.list, { paddingBottom: end + 32 }]}
          renderItem={({ item }) => <FollowRow user={item} onPress={open} />}
          ListEmptyComponent={users ? <EmptyList title={none} hint={hint} /> : <LoadErrorWithRetry onRetry={ask} />}
        />
        {isLoading ? <ActivityIndicator color={colors.primary} size="large" style={styles.spinner} /> : null}
      </View>
    </View>
  );
}

/**
 * Keeps the list up to date while the screen is focused. `ask` requests a new list at once. If a request fails, the
 * last list stays. `users` is null if no list has loaded.
 */
function useFollows(kind: Kind) {
  // The number itself has no meaning. Each `ask` raises it by one, and the change restarts the
  // effect below.
  const [attempt, ask] = useReducer((times: number) => times + 1, 0);
  const [loaded, setLoaded] = useState<{ kind: Kind; users: UncheckedRecord[] } | null>(null);
  // Starts as true, because `users` is still null on the first render and the list would otherwise
  // show the load error.
  const [isLoading, setLoading] = useState(true);
  // biome-ignore lint/correctness/useExhaustiveDependencies(attempt): each attempt reloads the list
  useWhileFocused(() => {
    // Set at each start but not at each poll, so the refreshes every 60 seconds show no spinner.
    setLoading(true);
    return poll(async (isWanted) => {
      // A failure becomes null instead of an exception, so the code below still runs and turns the
      // spinner off.
      const answer = await api.follows(kind).catch(() => null);
      // The screen may have lost focus or changed `kind` during the request; a late answer must
      // not overwrite newer state.
      if (!isWanted()) return;
      const users = parseRecords(answer?.users) ?? [];
      // If the poll brings equal data, returning `before` keeps the old object, so React has no
      // new state to render and the rows keep their records.
      if (answer) setLoaded((before) => (sameData({ kind, users }, before) ? before : { kind, users }));
      setLoading(false);
    }, POLL_MS).stop;
  }, [kind, attempt]);
  // After a change of `kind`, the old list doesn't count: with followers loaded and `following`
  // asked for, this returns null until the new list arrives.
  return { users: loaded?.kind === kind ? loaded.users : null, isLoading, ask };
}

const FollowRow = memo(function FollowRow({
  user,
  onPress,
}: {
  user: UncheckedRecord;
  onPress: (user: UncheckedRecord) => void;
}) {
  const { id, gender, city, age } = user;
  const avatarUrl = resolveAvatarUrl({
    id: toStringOrDefault(id),
    avatarUrl: toStringOrDefault(user.avatarUrl),
    gender: toStringOrDefault(gender, 'F'),
  });
  // Joins the parts that exist: city `İzmir` and age 27 give `İzmir · 27`, age 0 gives `İzmir`,
  // and with neither the string is empty and the line is left out.
  const about = [toStringOrDefault(city), Number(age) > 0 ? age : ''].filter(Boolean).join(' · ');
  return (
    <ScalePress
      activeScale={0.98}
      accessibilityLabel={toStringOrDefault(user.name)}
      onPress={() => onPress(user)}
      style={styles.row}
    >
      <Avatar uri={avatarUrl} size={46} />
      <View style={styles.grow}>
        <Text numberOfLines={1} style={styles.name}>
          {toStringOrDefault(user.name)}
        </Text>
        {about ? (
          <Text numberOfLines={1} style={styles.about}>
            {about}
          </Text>
        ) : null}
      </View>
      <Text style={styles.more}>›</Text>
    </ScalePress>
  );
});

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: colors.bg },
  grow: { flex: 1 },
  spinner: { position: 'absolute', top: 40, alignSelf: 'center' },
  hidden: { opacity: 0 },
  list: { ...column, gap: 8, padding: spacing.lg },
  row: {
    minHeight: 66,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingHorizontal: 14,
    borderRadius: 18,
    backgroundColor: colors.surface,
  },
  name: { color: colors.text, fontSize: 15.5, lineHeight: 21, fontWeight: '700' },
  about: { color: colors.textMuted, fontSize: 13, lineHeight: 18 },
  more: { color: colors.textLight, fontSize: 22, lineHeight: 26 },
});
