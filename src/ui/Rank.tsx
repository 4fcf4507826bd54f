import { useState } from 'react';
import { Image, type ImageSourcePropType, StyleSheet, Text, View } from 'react-native';
import { useAppStore } from '../core/store';
import { upperTr } from '../core/turkish';
import { Picture } from './Picture';
import { useRankMeta } from './rankList';
import { rankTier } from './rankTones';

/** Lowest first. */
const SHIELDS: ImageSourcePropType[] = [
  require('../assets/ranks/bronz.webp'),
  require('../assets/ranks/gumus.webp'),
  require('../assets/ranks/altin.webp'),
  require('../assets/ranks/elmas.webp'),
  require('../assets/ranks/efsane.webp'),
];

interface RankEmblemProps {
  rank: string;
  size?: number;
  /** For ranks that the player has not reached. */
  locked?: boolean;
}

/** A rank's emblem: the service's picture when it has one, else a shield whose ornaments grow with the rank. */
export function RankEmblem({ rank, size = 32, locked = false }: RankEmblemProps) {
  const picture = useAppStore((state) => state.ranks.find((entry) => entry.code === rank)?.imageUrl);
  const [failed, setFailed] = useState<string>();
  const look = { width: size, height: size, opacity: locked ? 0.35 : 1 };
  if (!picture || picture === failed) return <Picture source={SHIELDS[rankTier(rank)]} style={look} />;
  return <Image source={{ uri: picture }} resizeMode="contain" onError={() => setFailed(picture)} style={look} />;
}

export function RankBadge({ rank }: { rank: string }) {
  const { label, color } = useRankMeta(rank);
  return (
    <View style={[styles.badge, { backgroundColor: color }]}>
      <RankEmblem rank={rank} size={24} />
      <Text style={styles.badgeText}>{upperTr(label)}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  badge: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 4,
    paddingVertical: 2,
    paddingLeft: 4,
    paddingRight: 10,
    borderRadius: 999,
  },
  badgeText: { color: '#FFFFFF', fontSize: 10, fontWeight: '800', letterSpacing: 0.3 },
});
