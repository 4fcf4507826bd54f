/*
 * Shows the users held in the app store as a scrolling list, with a way to open a profile and,
 * when calling is possible, to start a voice or video call. The tab component reads the store and
 * creates the two actions, then hands them to memoised rows which know nothing about navigation. A
 * tap on the player area passes the user's id to the profile route, while a call button passes the
 * whole user and the kind of call. If there are no users, a short text takes the place of the
 * rows.
 */
import { memo, useCallback } from 'react';
import { FlatList, StyleSheet, Text, View } from 'react-native';
import type { User } from '../core/records';
import { useAppStore } from '../core/store';
import { Avatar } from '../ui/Avatar';
import { ScalePress } from '../ui/Buttons';
import type { HeaderNavigation } from '../ui/HeaderActions';
import { TAB_BAR_CONTENT_INSET } from '../ui/insets';
import { RankEmblem } from '../ui/Rank';
import { TabHeader } from '../ui/TabHeader';
import { colors, radii, shadows, spacing } from '../ui/theme';
import { VipFrame } from '../ui/Vip';
import { CallIcon } from '../voice/callIcons';
import { type CallNavigation, useStartCall } from '../voice/startCall';

interface DiscoverTabProps {
  /**
   * The intersection lets one object serve the header, the call hook and the profile route, so
   * whoever renders this tab must supply a navigator that satisfies all three.
   */
  navigation: HeaderNavigation & CallNavigation & { navigate(route: 'UserProfile', params: { userId: string }): void };
}

/** The players who can be met. */
export function DiscoverTab({ navigation }: DiscoverTabProps) {
  const users = useAppStore((state) => state.users);
  // Keeps the same function while navigation stays the same. A new function on each render would
  // defeat the memo on PlayerRow.
  const open = useCallback((userId: string) => navigation.navigate('UserProfile', { userId }), [navigation]);
  // While ready is falsy, the rows get undefined instead of start and leave out their call
  // buttons, so a call can't be requested too early.
  const { start, ready } = useStartCall(navigation);
  return (
    <View style={styles.screen}>
      <TabHeader title="Keşfet" navigation={navigation} />
      <FlatList
        data={users}
        keyExtractor={(user) => user.id}
        renderItem={({ item }) => <PlayerRow user={item} onOpen={open} onCall={ready ? start : undefined} />}
        contentContainerStyle={styles.list}
        ListEmptyComponent={<Text style={styles.empty}>Şu an görünen oyuncu yok. Biraz sonra tekrar bak.</Text>}
      />
    </View>
  );
}

/**
 * Without "as const", kind and icon would widen to plain strings and lose the exact values that
 * type checking relies on.
 */
const CALLS = [
  { kind: 'voice', icon: 'phone', label: 'Sesli ara' },
  { kind: 'video', icon: 'cam', label: 'Görüntülü ara' },
] as const;

interface PlayerRowProps {
  user: User;
  onOpen: (userId: string) => void;
  /**
   * The type is taken from the hook, so a change to the signature of start shows up here as a type
   * error.
   */
  onCall?: ReturnType<typeof useStartCall>['start'];
}

/**
 * The memo compares props by reference, so a changed user has to arrive as a new object; one
 * mutated in place would leave the old row on screen.
 */
const PlayerRow = memo(function PlayerRow({ user, onOpen, onCall }: PlayerRowProps) {
  // Age and city are joined after falsy values are dropped: 27 and 'İzmir' give "27 · İzmir",
  // while an age of 0 leaves "İzmir" without a stray separator.
  const { id, name, age, city, avatarUrl, gender, rank, online, isVip } = user;
  return (
    <View style={styles.row}>
      <ScalePress activeScale={0.97} accessibilityLabel={name} onPress={() => onOpen(id)} style={styles.player}>
        {isVip ? (
          <VipFrame size={46} ring={2} animated={false}>
            <Avatar uri={avatarUrl} gender={gender} size={46} />
          </VipFrame>
        ) : (
          <Avatar uri={avatarUrl} gender={gender} size={50} online={online} />
        )}
        <View style={styles.flexible}>
          <View style={styles.nameRow}>
            <Text numberOfLines={1} style={styles.name}>
              {name}
            </Text>
            <RankEmblem rank={rank} size={20} />
          </View>
          <Text numberOfLines={1} style={styles.muted}>
            {[age, city].filter(Boolean).join(' · ')}
          </Text>
        </View>
      </ScalePress>
      {onCall
        ? CALLS.map(({ kind, icon, label }) => (
            <ScalePress
              key={kind}
              accessibilityLabel={`${name}: ${label}`}
              hitSlop={4}
              style={styles.call}
              onPress={() => void onCall(user, kind)}
            >
              <CallIcon name={icon} size={19} color={colors.primaryDark} />
            </ScalePress>
          ))
        : null}
    </View>
  );
});

const styles = StyleSheet.create({
  screen: { flex: 1 },
  flexible: { flex: 1 },
  list: {
    gap: spacing.sm,
    paddingHorizontal: spacing.lg,
    paddingTop: spacing.xs,
    paddingBottom: TAB_BAR_CONTENT_INSET,
  },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.sm,
    padding: spacing.md,
    borderRadius: radii.lg,
    backgroundColor: colors.surface,
    ...shadows.soft,
  },
  player: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: spacing.md },
  nameRow: { flexDirection: 'row', alignItems: 'center', gap: 5 },
  name: { flexShrink: 1, color: colors.text, fontSize: 15, fontWeight: '700' },
  call: {
    width: 38,
    height: 38,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 19,
    backgroundColor: colors.bgMint,
  },
  muted: { color: colors.textMuted, fontSize: 13, lineHeight: 18 },
  empty: { padding: spacing.xxl, color: colors.textMuted, textAlign: 'center' },
});
