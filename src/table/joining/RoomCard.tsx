/*
 * Draws one open table as a card of fixed height, with a picture of the table on the left and its
 * name, badges, details, stake and join button on the right. The normalised game key decides the
 * variant: newer games get their own drawing and a line of options, while 101 and Okey get a felt
 * with up to four seats and a badge for the mode. The same helper functions feed the visible texts
 * and the spoken label, so the two stay in step. Pressing the button only hands the table to the
 * caller, which decides whether the player can join.
 */
import { ActivityIndicator, StyleSheet, useWindowDimensions, View } from 'react-native';
import { GAMES, isNewGame, normalizeGameKey } from '../../core/catalog';
import type { Table } from '../../core/store/records';
import { upperTr } from '../../core/turkish';
import { LockGlyph } from '../../ui/Avatar';
import { ScalePress } from '../../ui/Buttons';
import { Text } from '../../ui/boxedText';
import { COIN_IMAGE } from '../../ui/Coin';
import { formatChips } from '../../ui/format';
import { GradientFill } from '../../ui/GradientFill';
import { Picture } from '../../ui/Picture';
import { RankEmblem } from '../../ui/Rank';
import { useRankMeta } from '../../ui/rankList';
import { textColorOn } from '../../ui/textColorOn';
import { colors, shadows } from '../../ui/theme';
import { GAME_LOOK, newGameLine } from '../gameLooks';
import { playerPhoto } from '../match/seatPictures';
import { okeyFormatShort } from './okeyModes';
import { NewTableVisual, VISUAL_DESIGN_W } from './tableCardArt';
import { isLockedTable, isWaitingWithFreeSeat } from './tableFilters';

/**
 * The list of tables computes its spacers and row positions from this number instead of measuring
 * the cards, so the card must really have this height.
 */
export const ROOM_CARD_H = 118;

const FELT = require('../../assets/table/card-table.webp');

type GradientColors = readonly [string, string];
const BLUE: GradientColors = ['#3C80DF', '#2466CB'];
const RED: GradientColors = ['#D52C3B', '#B71F2D'];
const PURPLE: GradientColors = ['#7B4FD0', '#5E36B3'];

export interface RoomCardProps {
  item: Table;
  /**
   * Also called for a table that is full or has started. The button then turns grey and reads
   * "Dolu" but can still be pressed, so the caller has to handle that case.
   */
  onJoin: (table: Table) => void;
  /** Animates the drawing of a voice game. */
  animate: boolean;
  /** Whether the player is joining this table. */
  busy: boolean;
}

/** An open table in the list. */
export function RoomCard({ item, onJoin, animate, busy }: RoomCardProps) {
  // The raw `gameType` has to be normalised before it can serve as a key of `GAMES` and
  // `GAME_LOOK`.
  const game = normalizeGameKey(item.gameType);
  const { voice, name: gameName } = GAMES[game];
  const { label: rank } = useRankMeta(item.rankTier);
  const isLocked = isLockedTable(item);
  const isFree = isWaitingWithFreeSeat(item);
  // The picture takes about half of the width that is left after 42 units are subtracted. On a
  // screen 390 wide, (390 - 42) * 0.49 is 170.52, which rounds to 171. Wide screens stop at
  // `VISUAL_DESIGN_W`.
  const artWidth = Math.min(VISUAL_DESIGN_W, Math.round((useWindowDimensions().width - 42) * 0.49));
  // The parts are joined with commas to form the card's spoken label. `modeName` is empty for
  // newer games, and `filter(Boolean)` drops such parts so that no stray comma remains.
  const spokenParts = [
    item.name,
    gameName,
    modeName(item),
    rank,
    metaLine(item),
    isFree ? `${item.players.length}/${item.maxPlayers} oyuncu` : 'dolu',
    `${formatChips(item.stake)} çip`,
  ];
  return (
    <View accessible accessibilityLabel={spokenParts.filter(Boolean).join(', ')} style={styles.card}>
      <View style={[styles.art, { width: artWidth }]}>
        {isNewGame(game) ? (
          <NewTableVisual table={item} width={artWidth} animate={animate} />
        ) : (
          <TableVisual table={item} width={artWidth} />
        )}
      </View>
      <View style={styles.liveDot} />
      <View style={styles.side}>
        <Text numberOfLines={1} style={styles.name}>
          {item.name}
        </Text>
        <View style={styles.badges}>
          <Badge text={GAME_LOOK[game].badge} colors={GAME_LOOK[game].badgeBg} ink={GAME_LOOK[game].badgeText} />
          <TierBadge rank={item.rankTier} />
          <ModeBadge table={item} />
        </View>
        <Text numberOfLines={1} style={styles.meta}>
          {metaLine(item)}
        </Text>
        <View style={styles.foot}>
          <View style={styles.fee}>
            <View style={styles.stake}>
              <Picture source={COIN_IMAGE} style={styles.coin} />
              <Text style={styles.stakeText}>{formatChips(item.stake)}</Text>
            </View>
            <Text numberOfLines={1} style={styles.feeLabel}>
              {voice ? 'Giriş Ücreti' : 'Masa Ücreti'}
            </Text>
          </View>
          <ScalePress
            activeScale={0.9}
            hitSlop={8}
            accessibilityLabel={`${item.name} masasına katıl (${gameName}${isLocked ? ', şifreli' : ''})`}
            aria-busy={busy}
            onPress={() => onJoin(item)}
            style={[styles.join, !isFree && styles.joinFull]}
          >
            {busy ? (
              <ActivityIndicator size="small" color="#FFFFFF" />
            ) : (
              <Text style={styles.joinText}>{isFree ? 'Katıl' : 'Dolu'}</Text>
            )}
          </ScalePress>
        </View>
      </View>
    </View>
  );
}

/** Returns the table's city, followed by its options. In 101 and Okey, its status follows instead. */
function metaLine({ city, gameType, options, status }: Table): string {
  const game = normalizeGameKey(gameType);
  // A missing city or an empty option line is dropped together with its separator.
  if (isNewGame(game)) return [city, newGameLine(game, options, false)].filter(Boolean).join(' • ');
  // Only "waiting" counts as waiting for players. Whatever other status the table has is shown as
  // being in play.
  return `${city} • ${status === 'waiting' ? 'oyuncu bekliyor' : 'oyunda'}`;
}

/** Returns the mode of a 101 or Okey table. Empty for other games, whose options are in `metaLine`. */
function modeName({ gameType, rounds, mode }: Table): string {
  // An empty result also hides the mode badge, because `ModeBadge` renders nothing without a name.
  const game = normalizeGameKey(gameType);
  if (isNewGame(game)) return '';
  // The mode of an Okey table follows from its number of rounds, not from `mode`.
  if (game === 'okey') return okeyFormatShort(rounds);
  // For 101, a `mode` other than "ESLI" is shown as "Tekli", including a missing one.
  return mode === 'ESLI' ? 'Eşli' : 'Tekli';
}

/**
 * The keys are the display names that `modeName` returns, so a change of wording there must be
 * repeated here. A name that isn't listed gets `PURPLE`.
 */
const MODE_COLORS: Partial<Record<string, GradientColors>> = { Tekli: BLUE, Eşli: RED };

function ModeBadge({ table }: { table: Table }) {
  // The colour is looked up with the name as `modeName` returns it. The upper-case text on the
  // badge wouldn't match the keys of `MODE_COLORS`.
  const name = modeName(table);
  return name ? <Badge text={upperTr(name)} colors={MODE_COLORS[name] ?? PURPLE} /> : null;
}

interface BadgeProps {
  text: string;
  colors: GradientColors;
  ink?: string;
}

/**
 * The `colors` prop is renamed to `gradient` because it would otherwise hide the theme's `colors`
 * inside this component.
 */
const Badge = ({ text, colors: gradient, ink = '#FFFFFF' }: BadgeProps) => (
  <GradientFill colors={gradient} style={styles.badge}>
    <Text numberOfLines={1} style={[styles.badgeText, { color: ink }]}>
      {text}
    </Text>
  </GradientFill>
);

function TierBadge({ rank }: { rank: string }) {
  // The background is the rank's own colour, so the text colour is derived from it instead of
  // being fixed.
  const { label, color } = useRankMeta(rank);
  return (
    <View style={[styles.badge, styles.tier, { backgroundColor: color }]}>
      <View style={styles.emblem}>
        <RankEmblem rank={rank} size={23} />
      </View>
      <Text numberOfLines={1} style={[styles.badgeText, { color: textColorOn(color) }]}>
        {label}
      </Text>
    </View>
  );
}

/**
 * The index is the seat. The colours also serve as React keys of the seats, so they must differ
 * from each other, and there must be one for each entry of `CORNERS`.
 */
const RING_COLORS = ['#75C6E4', '#24AFA9', '#37CD87', '#FFC31E'];
/** Centres of the four seats: top left, top right, bottom left, bottom right. */
const CORNERS = [
  [46, 26],
  [164, 26],
  [46, 91],
  [164, 91],
];
/**
 * Diameter of a seat at full scale, in the same units as `CORNERS`.
 */
const RING_SIZE = 41;

/** The drawing of a 101 or Okey table with its players. */
function TableVisual({ table, width }: { table: Table; width: number }) {
  const { id, players, maxPlayers } = table;
  // The drawing is laid out for a width of 170 and shrinks on narrower cards but never grows. A
  // width of 136 gives a scale of 0.8, which makes a ring 41 * 0.8 = 32.8 wide.
  const scale = Math.min(1, width / 170);
  // There are only four corners and four ring colours, so a larger table is drawn, and counted in
  // the middle, with four seats.
  const seats = Math.min(maxPlayers, 4);
  const ringSize = RING_SIZE * scale;
  // The border is rounded to whole units and stays at least 2 thick: scale 1 gives 3, and scale
  // 0.8 gives 2.
  const edge = Math.max(2, Math.round(2.5 * scale));
  // Converts a point of the layout into a position inside the card, moving it 16 units to the left
  // before scaling. At full scale, the ring around the centre (46, 26) starts at x = 25.5 and y =
  // 5.5, so it's placed at left 9.5 and top 5.5.
  const positionOf = (x: number, y: number) => ({ left: (x - 16) * scale, top: y * scale });
  return (
    <View style={[styles.table, { height: 116 * scale }]}>
      <Picture
        whole
        source={FELT}
        style={[styles.piece, positionOf(22, 13), { width: 166 * scale, height: 92 * scale }]}
      />
      {CORNERS.slice(0, seats).map(([x, y], seat) => {
        // Seats fill in the order of `players`. A seat without a player stays an empty ring, and a
        // photo is made smaller by the border on both sides, for example 41 - 2 * 3 = 35.
        const player = players[seat];
        return (
          <View
            key={RING_COLORS[seat]}
            style={[
              styles.piece,
              styles.seat,
              positionOf(x - RING_SIZE / 2, y - RING_SIZE / 2),
              {
                width: ringSize,
                height: ringSize,
                borderRadius: ringSize / 2,
                borderWidth: edge,
                borderColor: RING_COLORS[seat],
              },
            ]}
          >
            {player ? (
              <Picture
                source={playerPhoto(id, player, seat)}
                style={{ width: ringSize - 2 * edge, height: ringSize - 2 * edge }}
              />
            ) : null}
          </View>
        );
      })}
      <View style={[styles.piece, styles.middle, positionOf(22, 13), { width: 166 * scale, height: 92 * scale }]}>
        <Text style={styles.count}>
          {players.length}/{seats}
        </Text>
      </View>
      {isLockedTable(table) ? (
        <View style={[styles.piece, styles.lock, positionOf(94, 88)]}>
          <LockGlyph size={12} />
        </View>
      ) : null}
    </View>
  );
}

/**
 * `tier` comes after `badge` in the style array, so it overrides the left padding and the
 * shrinking: the rank badge keeps its width while the other badges give way. The padding of 23
 * leaves room for the emblem, which is positioned absolutely and takes no space itself. Its top of
 * -2.5 centres 23 units on a badge 18 high, since (18 - 23) / 2 = -2.5.
 */
const styles = StyleSheet.create({
  card: {
    height: ROOM_CARD_H,
    flexDirection: 'row',
    borderRadius: 20,
    backgroundColor: '#FFFFFF',
    ...shadows.soft,
  },
  art: { height: ROOM_CARD_H, justifyContent: 'center' },
  liveDot: {
    position: 'absolute',
    left: 6,
    top: 6,
    width: 12,
    height: 12,
    borderRadius: 6,
    borderWidth: 2,
    borderColor: '#FFFFFF',
    backgroundColor: '#22C55E',
    pointerEvents: 'none',
  },
  side: { flex: 1, justifyContent: 'space-between', paddingVertical: 10, paddingRight: 9, paddingLeft: 4 },
  name: { color: colors.text, fontSize: 15, lineHeight: 19, fontWeight: '800' },
  badges: { flexDirection: 'row', alignItems: 'center', gap: 3 },
  badge: { height: 18, justifyContent: 'center', paddingHorizontal: 5, borderRadius: 9, flexShrink: 1 },
  badgeText: { fontSize: 8.8, letterSpacing: -0.15, fontWeight: '800' },
  tier: { flexDirection: 'row', alignItems: 'center', paddingLeft: 23, flexShrink: 0 },
  emblem: { position: 'absolute', left: -1, top: -2.5 },
  meta: { color: colors.textMuted, fontSize: 11, lineHeight: 15 },
  foot: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  fee: { flex: 1 },
  stake: { flexDirection: 'row', alignItems: 'center', gap: 4 },
  coin: { width: 12, height: 12 },
  stakeText: { color: colors.text, fontSize: 13, fontWeight: '800', fontVariant: ['tabular-nums'] },
  feeLabel: { color: colors.textMuted, fontSize: 9, lineHeight: 12 },
  join: {
    width: 78,
    height: 29,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 15,
    backgroundColor: '#EE4B45',
  },
  joinFull: { backgroundColor: '#A3AFC2' },
  joinText: { color: '#FFFFFF', fontSize: 12.5, fontWeight: '800' },
  table: { overflow: 'hidden', borderWidth: 0, pointerEvents: 'none' },
  piece: { position: 'absolute' },
  seat: { overflow: 'hidden', backgroundColor: '#E8EDF4' },
  middle: { alignItems: 'center', justifyContent: 'center' },
  count: {
    paddingHorizontal: 8,
    paddingVertical: 3,
    borderRadius: 9,
    overflow: 'hidden',
    color: '#FFFFFF',
    fontSize: 11,
    fontWeight: '800',
    backgroundColor: 'rgba(11,18,36,0.66)',
  },
  lock: {
    width: 22,
    height: 22,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 11,
    backgroundColor: '#273349',
  },
});
