import { memo, useEffect, useState } from 'react';
import { FlatList, StyleSheet, Text, View } from 'react-native';
import { isRecord, ownPropertyOf } from '../core/lookup';
import { api } from '../core/service/api';
import { useAppStore } from '../core/store';
import { isBot, mapUser, type User } from '../core/store/records';
import { Avatar } from '../ui/Avatar';
import { ScalePress } from '../ui/Buttons';
import { PageHeader, type PageHeaderNavigationProp } from '../ui/PageHeader';
import { RankEmblem } from '../ui/Rank';
import { colors, radii, rankLabel, spacing } from '../ui/theme';
import { usePageColumnStyle } from './pageColumn';

type BlockedUser = Pick<User, 'id' | 'name' | 'city' | 'avatarUrl' | 'rank'>;

const placeholderUser = (id: string): BlockedUser => ({
  id,
  name: 'Kullanıcı',
  city: '',
  avatarUrl: '',
  rank: 'BRONZ',
});

/** Lists the players that the player has blocked, with a button to unblock each. */
export function BlockedUsersScreen({ navigation }: { navigation: PageHeaderNavigationProp }) {
  const unblock = useAppStore((state) => state.unblockUser);
  const blockedIds = useAppStore((state) => state.blockedUserIds);
  // The loaded players are kept here, because a row unmounts when it is scrolled far away. Otherwise it would request
  // its player again when it comes back.
  const [loadedUsers] = useState(() => new Map<string, User>());
  const column = usePageColumnStyle();
  return (
    <View style={styles.screen}>
      <PageHeader title="Engellenenler" navigation={navigation} />
      <FlatList
        data={blockedIds}
        keyExtractor={(id) => id}
        windowSize={5}
        contentContainerStyle={[column, styles.list]}
        renderItem={({ item }) => <BlockedCard id={item} loadedUsers={loadedUsers} onUnblock={unblock} />}
        ListEmptyComponent={
          <View style={styles.empty}>
            <Text style={styles.emptyTitle}>Engellenen yok</Text>
            <Text style={styles.emptyText}>
              Birini engellediğinde burada listelenir. İstediğin zaman engeli kaldırabilirsin.
            </Text>
          </View>
        }
      />
    </View>
  );
}

/**
 * Returns a blocked player. After a restart, the phone may know only their id, from which nobody can tell whom to
 * unblock. This hook then requests the player. Only the rows near the screen are rendered, so a list of hundreds
 * doesn't cause hundreds of requests at once.
 */
function useBlockedUser(id: string, loadedUsers: Map<string, User>): BlockedUser {
  const storedUser = useAppStore(({ users }) => users.find((user) => user.id === id));
  const [loadedUser, setLoadedUser] = useState(loadedUsers.get(id));
  const isUnknown = !storedUser && !loadedUser && !isBot({ id });
  useEffect(() => {
    if (!isUnknown) return;
    let isWanted = true;
    api.user(id).then(
      ({ user }) => {
        if (!isRecord(user)) return;
        loadedUsers.set(id, mapUser(user));
        if (isWanted) setLoadedUser(loadedUsers.get(id));
      },
      () => undefined,
    );
    return () => {
      isWanted = false;
    };
  }, [id, loadedUsers, isUnknown]);
  return storedUser ?? loadedUser ?? placeholderUser(id);
}

interface BlockedCardProps {
  id: string;
  /** Players that have been loaded from the service since the page was opened. */
  loadedUsers: Map<string, User>;
  onUnblock: (id: string) => void;
}

const BlockedCard = memo(function BlockedCard({ id, loadedUsers, onUnblock }: BlockedCardProps) {
  const { name, city, avatarUrl, rank } = useBlockedUser(id, loadedUsers);
  return (
    <View style={styles.card}>
      <Avatar uri={avatarUrl} size={44} />
      <RankEmblem rank={rank} size={28} />
      <View style={styles.words}>
        <Text numberOfLines={1} style={styles.name}>
          {name}
        </Text>
        <Text numberOfLines={1} style={styles.about}>
          {[city, ownPropertyOf<string>(rankLabel, rank) ?? rank].filter(Boolean).join(' · ')}
        </Text>
      </View>
      <ScalePress accessibilityLabel={`${name}: Kaldır`} hitSlop={6} onPress={() => onUnblock(id)} style={styles.free}>
        <Text style={styles.freeText}>Kaldır</Text>
      </ScalePress>
    </View>
  );
});

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: colors.bg },
  list: { gap: 10 },
  card: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    padding: spacing.md,
    borderRadius: radii.lg,
    backgroundColor: colors.surface,
  },
  words: { flex: 1, gap: 2 },
  name: { color: colors.text, fontSize: 15, fontWeight: '700' },
  about: { color: colors.textMuted, fontSize: 12.5 },
  free: { paddingVertical: 10, paddingHorizontal: 14, borderRadius: radii.pill, backgroundColor: colors.bgMint },
  freeText: { color: colors.primaryDark, fontSize: 13, fontWeight: '800' },
  empty: { alignItems: 'center', gap: spacing.sm, paddingTop: 72, paddingHorizontal: spacing.xl },
  emptyTitle: { color: colors.text, fontSize: 17, fontWeight: '800' },
  emptyText: { maxWidth: 300, color: colors.textMuted, fontSize: 14, lineHeight: 20, textAlign: 'center' },
});
