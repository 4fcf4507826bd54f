/*
 * Draws the small picture of a table that appears on a card. Everything is laid out in a fixed
 * design area of 171 by 116 points, which is then shrunk as a whole if the card is narrower, so
 * all positions and sizes below are in design points. A drawing, if the game has one, lies at the
 * bottom. The look of the game then decides what goes on top: seats around a felt, or a row of
 * faces in a voice room. Both share the count and the lock badge.
 */
import { memo } from 'react';
import { type ImageSourcePropType, StyleSheet, View, type ViewStyle } from 'react-native';
import Animated, { css } from 'react-native-reanimated';
import Svg, { Path, Rect } from 'react-native-svg';
import { type GameKey, normalizeGameKey, normalizeOptions, seatCount, type TableOptions } from '../../core/catalog';
import type { Table, User } from '../../core/store/records';
import { Text } from '../../ui/boxedText';
import { Picture } from '../../ui/Picture';
import { useScreenActive } from '../../ui/reducedMotion';
import { MicGlyph } from '../gameGlyphs';
import { GAME_LOOK, type VoiceRoomLook } from '../gameLooks';
import { playerPhoto, seatedPlayers } from '../match/seatPictures';
import { isLockedTable } from './tableFilters';

/**
 * The x positions in `SPOTS` rely on this width: 85.5 is its middle. If it changes, they must
 * change too.
 */
export const VISUAL_DESIGN_W = 171;
const VISUAL_H = 116;

/** The drawing of each game's table or room. `RoomCard` has its own for 101 and Okey. */
const DRAWINGS: Record<GameKey, ImageSourcePropType | null> = {
  okey101: null,
  okey: null,
  renk: require('../../assets/table/card-renk.webp'),
  pisti: require('../../assets/table/card-pisti.webp'),
  batak: require('../../assets/table/card-batak.webp'),
  tavla: require('../../assets/table/card-tavla.webp'),
  gece: require('../../assets/table/card-gece.webp'),
  ciz: require('../../assets/table/card-ciz.webp'),
  casus: require('../../assets/table/card-casus.webp'),
};
/**
 * Replaces the usual drawing of `renk` when the table has the `canak` option.
 */
const RENK_WITH_POT: ImageSourcePropType = require('../../assets/table/card-renk-canak.webp');

interface NewTableVisualProps {
  table: Table;
  width: number;
  /** Animates the pulse of a voice room. */
  animate?: boolean;
}

/**
 * A small picture of a table of any game except 101 and Okey: a felt with its seats, or a voice room with its players.
 */
export const NewTableVisual = memo(function NewTableVisual({ table, width, animate = true }: NewTableVisualProps) {
  // The key is normalized first, because the look, the options and the drawing are all looked up
  // with it.
  const game = normalizeGameKey(table.gameType);
  const { felt, voice } = GAME_LOOK[game];
  const options = normalizeOptions(game, table.options);
  const drawing = game === 'renk' && options.canak ? RENK_WITH_POT : DRAWINGS[game];
  // The picture shrinks but never grows: on a card wider than 171 points it keeps its design size.
  const scale = Math.min(1, width / VISUAL_DESIGN_W);
  // Scaling works around the centre, so the shrunken picture would sit too far right in the
  // narrower box. At a width of 114 the scale is 2/3, the left edge moves in by 28.5, and
  // `translateX` is -171 × (1/3) / 2 = -28.5, which takes it back to 0. The translation must come
  // before the scale in the list, or it would be scaled as well. The height of the box stays 116,
  // so the picture remains centred vertically.
  const fitted = scale < 1 && {
    transform: [{ translateX: (-VISUAL_DESIGN_W * (1 - scale)) / 2 }, { scale }],
  };
  return (
    <View pointerEvents="none" style={[styles.box, { width }]}>
      <View style={[styles.design, fitted]}>
        {drawing ? <Picture source={drawing} style={styles.drawing} /> : null}
        {voice ? <VoiceRoom table={table} game={game} look={voice} options={options} animate={animate} /> : null}
        {felt ? <CardTable table={table} game={game} options={options} /> : null}
      </View>
    </View>
  );
});

interface SeatingProps {
  table: Table;
  game: GameKey;
  options: TableOptions;
}

// ---- A table

const SPOTS = {
  top: { x: 85.5, y: 17, color: '#75C6E4' },
  left: { x: 23, y: 58, color: '#24AFA9' },
  right: { x: 148, y: 58, color: '#37CD87' },
  bottom: { x: 85.5, y: 99, color: '#FFC31E' },
};

/**
 * The entry at index `n - 1` holds the spots for `n` seats. The order within an entry is the order
 * of the seats, so with two seats, seat 1 is at the bottom, but with four it is on the left.
 */
const SPOTS_BY_COUNT = [
  [SPOTS.top],
  [SPOTS.top, SPOTS.bottom],
  [SPOTS.top, SPOTS.left, SPOTS.right],
  [SPOTS.top, SPOTS.left, SPOTS.right, SPOTS.bottom],
];

function CardTable({ table, game, options }: SeatingProps) {
  // The limits keep the index into `SPOTS_BY_COUNT` between 0 and 3. A `maxPlayers` of 0 falls
  // back to the seat count for the game and its options, and a table for 6 would be drawn with 4
  // seats.
  const seats = Math.min(4, Math.max(1, table.maxPlayers || seatCount(game, options)));
  // Players are looked up by seat and not by their order in the list, so an empty seat can lie
  // between two taken ones.
  const players = seatedPlayers(table.players, seats, table.seatOf);
  return (
    <>
      {SPOTS_BY_COUNT[seats - 1].map((spot, seat) => (
        <Seat key={spot.color} spot={spot} player={players[seat]} tableId={table.id} seat={seat} />
      ))}
      <CountBadge text={`${table.players.length}/${seats}`} />
      {isLockedTable(table) ? <LockBadge style={styles.lockLeft} /> : null}
    </>
  );
}

interface SeatProps {
  spot: (typeof SPOTS)['top'];
  player: User | null;
  tableId: string;
  seat: number;
}

function Seat({ spot, player, tableId, seat }: SeatProps) {
  // Spots are centres, while `left` and `top` are edges, so half of the 28-point seat is taken
  // off. The left spot at x 23 starts at 9. Keep the 14 in step with the size in `styles.seat`.
  const position = { left: spot.x - 14, top: spot.y - 14 };
  if (!player) {
    return (
      <View style={[styles.seat, styles.emptySeat, position]}>
        <Text style={styles.plus}>+</Text>
      </View>
    );
  }
  // The photo is 23 points wide in a circle of 28, which leaves a ring of 2.5 points in the colour
  // of the spot.
  return (
    <View style={[styles.seat, position, { backgroundColor: spot.color }]}>
      <Picture source={playerPhoto(tableId, player, seat)} style={styles.seatPicture} />
    </View>
  );
}

// ---- A voice room

function VoiceRoom({ table, game, options, look, animate }: SeatingProps & { look: VoiceRoomLook; animate: boolean }) {
  // At most four faces fit, and the rest become a number: with 6 players the row shows 4 faces and
  // "+2". The count badge still shows all 6.
  const faces = table.players.slice(0, 4);
  const more = table.players.length - faces.length;
  // The order and `zIndex` decide what covers what. The pulse comes before the faces and lies
  // behind them, and the faces get 4, 3, 2 and 1, so each one overlaps the next. An empty room has
  // no pulse, as there is no face for it to surround.
  return (
    <>
      <View style={[styles.tag, { backgroundColor: look.tag }]}>
        <MicGlyph size={9} />
        <Text style={styles.tagText}>SESLİ</Text>
      </View>
      <CountBadge text={`${table.players.length}/${table.maxPlayers || seatCount(game, options)}`} />
      <View style={styles.faces}>
        {animate && faces.length > 0 ? <TalkPulse /> : null}
        {faces.map((player, index) => (
          <Picture
            key={player.id}
            source={playerPhoto(table.id, player, index)}
            style={[styles.face, { borderColor: look.avatarEdge, zIndex: 4 - index }, index > 0 && styles.overlapped]}
          />
        ))}
        {more > 0 ? (
          <View style={[styles.more, { backgroundColor: look.moreBg }]}>
            <Text style={[styles.moreText, { color: look.moreText }]}>+{more}</Text>
          </View>
        ) : null}
      </View>
      {isLockedTable(table) ? <LockBadge style={styles.lockRight} /> : null}
    </>
  );
}

/**
 * Each round grows the circle from 26 to 39 points while it fades out. It has become fully
 * transparent by the end, so the jump back to the start of the next round isn't seen as a
 * shrinking circle.
 */
const PULSE_ANIMATION = {
  animationName: css.keyframes<ViewStyle>({
    from: { opacity: 0.8, transform: [{ scale: 1 }] },
    to: { opacity: 0, transform: [{ scale: 1.5 }] },
  }),
  animationDuration: 1600,
  animationIterationCount: 'infinite',
  animationTimingFunction: 'ease-out',
} as const;

/**
 * A pulse behind the first player's picture, which marks a room where people can talk. A list has many of these, so
 * they are CSS animations, which don't use the JS thread.
 */
function TalkPulse() {
  // While the screen isn't active the view is removed altogether, so no endless animation is left
  // running there.
  const active = useScreenActive();
  return active ? <Animated.View style={[styles.pulse, PULSE_ANIMATION]} /> : null;
}

// ---- Shared by tables and voice rooms

function CountBadge({ text }: { text: string }) {
  return (
    <View style={styles.count}>
      <Text style={styles.countText}>{text}</Text>
    </View>
  );
}

/**
 * The caller passes the corner. A table puts the lock at the bottom left, but in a voice room the
 * faces are there, so it goes to the bottom right.
 */
function LockBadge({ style }: { style: ViewStyle }) {
  return (
    <View style={[styles.lock, style]}>
      <Svg width={11} height={11} viewBox="0 0 24 24" fill="none">
        <Rect x={4} y={10} width={16} height={12} rx={3} fill="#E6EDF5" />
        <Path d="M7.5 10V7a4.5 4.5 0 0 1 9 0v3" stroke="#E6EDF5" strokeWidth={3} />
      </Svg>
    </View>
  );
}

/**
 * Some sizes here depend on each other. `box` cuts off whatever reaches past the card. `pulse` has
 * the same size as `face` and starts at the left edge of the row, so it sits exactly behind the
 * first face. The round shapes use a radius of half their size, so change both together.
 */
const styles = StyleSheet.create({
  box: { height: VISUAL_H, overflow: 'hidden' },
  drawing: { position: 'absolute', width: VISUAL_DESIGN_W, height: VISUAL_H },
  design: { width: VISUAL_DESIGN_W, height: VISUAL_H },
  seat: {
    position: 'absolute',
    width: 28,
    height: 28,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 14,
  },
  seatPicture: { width: 23, height: 23, borderRadius: 12 },
  emptySeat: {
    borderWidth: 1.5,
    borderStyle: 'dashed',
    borderColor: '#CBD5E1',
    backgroundColor: 'rgba(255,255,255,0.86)',
  },
  plus: { color: '#94A3B8', fontSize: 15, lineHeight: 17, fontWeight: '700' },
  count: {
    position: 'absolute',
    top: 6,
    right: 6,
    paddingHorizontal: 7,
    paddingVertical: 3,
    borderRadius: 9,
    backgroundColor: 'rgba(11,18,36,0.72)',
  },
  countText: { color: '#FFFFFF', fontSize: 10, fontWeight: '800' },
  tag: {
    position: 'absolute',
    top: 10,
    left: 10,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 3,
    paddingHorizontal: 6,
    paddingVertical: 3,
    borderRadius: 9,
  },
  tagText: { color: '#FFFFFF', fontSize: 9, fontWeight: '900' },
  faces: { position: 'absolute', left: 11, bottom: 10, flexDirection: 'row', alignItems: 'center' },
  face: { width: 26, height: 26, borderRadius: 13, borderWidth: 2 },
  overlapped: { marginLeft: -7 },
  pulse: {
    position: 'absolute',
    left: 0,
    width: 26,
    height: 26,
    borderRadius: 13,
    backgroundColor: 'rgba(52, 211, 153, 0.8)',
  },
  more: { marginLeft: 4, paddingHorizontal: 6, paddingVertical: 3, borderRadius: 9 },
  moreText: { fontSize: 10, fontWeight: '900' },
  lock: {
    position: 'absolute',
    width: 22,
    height: 22,
    borderRadius: 11,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: '#273349',
  },
  lockLeft: { left: 6, bottom: 6 },
  lockRight: { right: 10, bottom: 10 },
});
