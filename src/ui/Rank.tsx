import { useId, useState } from 'react';
import { Image, StyleSheet, Text, View } from 'react-native';
import Svg, { Circle, Defs, G, LinearGradient, Path, Rect, Stop } from 'react-native-svg';
import { useAppStore } from '../core/store';
import { upperTr } from '../core/turkish';
import { rankTier, rankTones, useRankMeta } from './rank';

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
  const opacity = locked ? 0.35 : 1;
  if (!picture || picture === failed) return <Shield rank={rank} size={size} opacity={opacity} />;
  return (
    <Image
      source={{ uri: picture }}
      resizeMode="contain"
      onError={() => setFailed(picture)}
      style={{ width: size, height: size, opacity }}
    />
  );
}

function star(top: number, radius: number): string {
  const points = Array.from({ length: 10 }, (_, corner) => {
    const reach = corner % 2 === 0 ? radius : radius * 0.44;
    const angle = (Math.PI * corner) / 5;
    return `${(50 + reach * Math.sin(angle)).toFixed(2)} ${(top + radius - reach * Math.cos(angle)).toFixed(2)}`;
  });
  return `M${points.join(' L')} Z`;
}

const SHIELD = 'M50 13 L79 25 V52 C79 70 65 82 50 90 C35 82 21 70 21 52 V25 Z';
const FACE = 'M50 21 L72 30 V52 C72 66 61.5 76 50 83 C38.5 76 28 66 28 52 V30 Z';
/** Three feathers, the longest behind: their tips step down towards the shield. */
const FEATHERS = [
  'M27 79 C10 74 1 60 2 45 C2.6 35 7 28 13 23 C13 34 18 46 27 60 Z',
  'M27 79 C15 74 7.5 62 8 50 C8.4 42.5 12 38 17 34.5 C16.6 44 20 54 27 66 Z',
  'M27 79 C19 75 13 66 13.4 56.5 C13.7 51 16.4 48 20 45.5 C19.8 54 22 62 27 71 Z',
];
const BLADE = 'M30 46 L3 18 L9.5 31 L1.5 28.5 L6 42 L20 60 Z';
const CREST = 'M31 22 L28 7 L42 15 L50 2 L58 15 L72 7 L69 22 Z';
const CROWN = 'M34 40 L43 47 L50 33 L57 47 L66 40 L62 60 H38 Z';
const CROWN_POINTS = [
  [34, 39],
  [50, 32],
  [66, 39],
];
const GEM = 'M50 31 L67 42 L50 65 L33 42 Z';
const GEM_LIGHT = 'M33 42 L50 31 L67 42 Z M50 31 L43 42 L50 65 L57 42 Z';
/** The right half of what is drawn in pairs. */
const MIRRORED = 'matrix(-1 0 0 1 100 0)';

function Shield({ rank, size, opacity }: { rank: string; size: number; opacity: number }) {
  // Every emblem needs gradients of its own: names are shared by the whole page.
  const id = useId();
  const tier = rankTier(rank);
  const { light, mid, dark } = rankTones(rank);
  const metal = `url(#${id}metal)`;
  return (
    <View aria-hidden style={[styles.emblem, { opacity }]}>
      <Svg width={size} height={size} viewBox="0 0 100 100">
        <Defs>
          <LinearGradient id={`${id}metal`} x1="0" y1="0" x2="1" y2="1">
            <Stop offset={0} stopColor={light} />
            <Stop offset={0.4} stopColor={mid} />
            <Stop offset={0.6} stopColor={light} />
            <Stop offset={1} stopColor={dark} />
          </LinearGradient>
          <LinearGradient id={`${id}face`} x1="0" y1="0" x2="0" y2="1">
            <Stop offset={0} stopColor="#30476C" />
            <Stop offset={1} stopColor="#101C35" />
          </LinearGradient>
        </Defs>
        {tier === 4 && <Pair paths={[BLADE]} fill={metal} edge={dark} />}
        {tier >= 1 && <Pair paths={FEATHERS} fill={metal} edge={dark} />}
        {tier === 4 && <Path d={CREST} fill={metal} stroke={dark} strokeWidth={1} strokeLinejoin="round" />}
        <Path d={SHIELD} fill={metal} stroke={dark} strokeWidth={2} strokeLinejoin="round" />
        <Path d={FACE} fill={`url(#${id}face)`} stroke={light} strokeWidth={1} strokeLinejoin="round" />
        {tier === 0 && <Path d={star(32, 17.8)} fill={metal} />}
        {tier === 1 && <Path d={star(30, 21)} fill={metal} />}
        {(tier === 2 || tier === 4) && (
          <>
            <Path d={CROWN} fill={metal} />
            <Rect x={38} y={63} width={24} height={4} rx={1} fill={metal} />
            {CROWN_POINTS.map(([x, y]) => (
              <Circle key={x} cx={x} cy={y} r={2} fill={light} />
            ))}
          </>
        )}
        {tier === 3 && (
          <>
            <Path d={GEM} fill={mid} stroke={light} strokeWidth={1.5} strokeLinejoin="round" />
            <Path d={GEM_LIGHT} fill={light} fillOpacity={0.7} />
          </>
        )}
        <Path d="M29 29 L47 21" stroke="#FFFFFF" strokeOpacity={0.65} strokeWidth={2} strokeLinecap="round" />
        <Circle cx={50} cy={74} r={2} fill={light} />
      </Svg>
    </View>
  );
}

function Pair({ paths, fill, edge }: { paths: string[]; fill: string; edge: string }) {
  const left = paths.map((d) => (
    <Path key={d} d={d} fill={fill} stroke={edge} strokeWidth={1} strokeLinejoin="round" />
  ));
  return (
    <>
      {left}
      <G transform={MIRRORED}>{left}</G>
    </>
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
  emblem: { pointerEvents: 'none' },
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
