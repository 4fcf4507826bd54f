/*
 * Shows a player's rank as an emblem alone, or as a coloured pill with the emblem and the rank's
 * name. The emblem looks for the rank's code in the store and draws the picture found there, or a
 * bundled shield without one. The pill takes its label and colour from `useRankMeta` and contains
 * a small emblem.
 */
import { useState } from 'react';
import { Image, type ImageSourcePropType, StyleSheet, Text, View } from 'react-native';
import type { League } from '../core/contentDefaults';
import { ownPropertyOf } from '../core/lookup';
import { useAppStore } from '../core/store';
import { upperTr } from '../core/turkish';
import { Picture } from './Picture';
import { useRankMeta } from './rankList';

/** Drawn by `scripts/art/ranks.ts`. */
const SHIELDS: Record<League, ImageSourcePropType> = {
  BRONZ: require('../assets/ranks/bronz.webp'),
  GUMUS: require('../assets/ranks/gumus.webp'),
  ALTIN: require('../assets/ranks/altin.webp'),
  ELMAS: require('../assets/ranks/elmas.webp'),
  EFSANE: require('../assets/ranks/efsane.webp'),
};

interface RankEmblemProps {
  rank: string;
  size?: number;
  /** For ranks that the player hasn't reached. */
  locked?: boolean;
}

/** A rank's emblem: the service's picture, or a built-in shield if there is none or it fails to load. */
export function RankEmblem({ rank, size = 32, locked = false }: RankEmblemProps) {
  // The selector returns a string or undefined, which stays equal from one store update to the
  // next as long as the address does.
  const picture = useAppStore((state) => state.ranks.find((entry) => entry.code === rank)?.imageUrl);
  // Keeps the address that failed instead of a flag. If `a.webp` fails and the store later names
  // `b.webp`, the two differ, so the new picture gets its chance.
  const [failedPicture, setFailedPicture] = useState<string>();
  const imageStyle = { width: size, height: size, opacity: locked ? 0.35 : 1 };
  // An empty address counts as no picture. `rank` may be any string, and one without a shield gets
  // the one of `BRONZ`.
  if (!picture || picture === failedPicture)
    return <Picture source={ownPropertyOf(SHIELDS, rank) ?? SHIELDS.BRONZ} style={imageStyle} />;
  return (
    <Image
      source={{ uri: picture }}
      resizeMode="contain"
      onError={() => setFailedPicture(picture)}
      style={imageStyle}
    />
  );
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
