/*
 * Draws the small picture of a table for a list: a felt with up to four seats, or a voice room
 * with a row of faces. NewTableVisual looks up the game's look and options, then hands them to
 * CardTable, VoiceRoom or both, depending on which looks the game has. Both paint their ground
 * with GroundFill, put the game's motif from ART on it and lay badges and photos over the SVG as
 * ordinary views. Coordinates are in a fixed space of 171 by 116, which is shrunk as a whole for
 * narrower cards, so positions in the drawings and in the styles must agree.
 */
import { memo, type ReactElement } from 'react';
import { StyleSheet, Text, View, type ViewStyle } from 'react-native';
import Animated, { css } from 'react-native-reanimated';
import Svg, {
  Defs,
  Ellipse,
  G,
  LinearGradient,
  Path,
  RadialGradient,
  Rect,
  Stop,
  Text as SvgText,
} from 'react-native-svg';
import { type GameKey, normalizeGameKey, normalizeOptions, seatCount, type TableOptions } from '../../core/catalog';
import type { Table, User } from '../../core/store/records';
import { Picture } from '../../ui/Picture';
import { useScreenActive } from '../../ui/perf';
import { dot, MicGlyph } from '../gameGlyphs';
import { type FeltLook, GAME_LOOK, type RoomLook } from '../gameLooks';
import { playerPhoto, seatedPlayers } from '../match/seatPictures';
import { isLockedTable } from './tableFilters';

export const VISUAL_DESIGN_W = 171;
/**
 * The outer box keeps this height at any width. At scale 0.8 the drawing is 92.8 high and stays
 * centred, with 11.6 free above and below.
 */
const VISUAL_H = 116;

interface NewTableVisualProps {
  table: Table;
  width: number;
  /** Lets the room's talk pulse run. */
  animate?: boolean;
}

/** A small picture of a table of the server-run games: a felt with its seats, or a room with its people. */
export const NewTableVisual = memo(function NewTableVisual({ table, width, animate = true }: NewTableVisualProps) {
  // memo compares props shallowly, so a table that was changed in place would keep its old
  // picture; a change has to arrive as a new object.
  const game = normalizeGameKey(table.gameType);
  const { felt, voice } = GAME_LOOK[game];
  const options = normalizeOptions(game, table.options);
  // Capped at 1, so a wide card never enlarges the drawing: a width of 342 still gives 1, and
  // 136.8 gives 0.8.
  const scale = Math.min(1, width / VISUAL_DESIGN_W);
  // Scaling works from the centre and would pull the left edge inwards, so the drawing is moved
  // back by half of the lost width. At scale 0.8 that is 171 × 0.2 / 2 = 17.1 to the left. The
  // translation comes first in the list so that it isn't scaled itself.
  const fitted = scale < 1 && {
    transform: [{ translateX: (-VISUAL_DESIGN_W * (1 - scale)) / 2 }, { scale }],
  };
  // Touches pass through the picture to whatever holds it.
  return (
    <View pointerEvents="none" style={[styles.box, { width }]}>
      <View style={[styles.design, fitted]}>
        {voice ? <VoiceRoom table={table} game={game} look={voice} options={options} animate={animate} /> : null}
        {felt ? <CardTable table={table} game={game} look={felt} options={options} /> : null}
      </View>
    </View>
  );
});

interface DrawingProps<Look> {
  table: Table;
  game: GameKey;
  look: Look;
  options: TableOptions;
}

// ---- A card table

const SPOTS = {
  top: { x: 85.5, y: 17, color: '#75C6E4' },
  left: { x: 23, y: 58, color: '#24AFA9' },
  right: { x: 148, y: 58, color: '#37CD87' },
  bottom: { x: 85.5, y: 99, color: '#FFC31E' },
};

/**
 * Row n - 1 belongs to a table of n seats, and the place within a row is the seat's index, so
 * reordering a row would move players to other sides. The spots are centres on the edges of the
 * felt: its top is y 17 and its bottom 17 + 82 = 99.
 */
const SPOTS_BY_COUNT = [
  [SPOTS.top],
  [SPOTS.top, SPOTS.bottom],
  [SPOTS.top, SPOTS.left, SPOTS.right],
  [SPOTS.top, SPOTS.left, SPOTS.right, SPOTS.bottom],
];

function CardTable({ table, game, look, options }: DrawingProps<FeltLook>) {
  // A maxPlayers of 0 or none falls back to the game's own seat count. The limits 1 to 4 keep the
  // lookup in SPOTS_BY_COUNT inside its four rows: 6 becomes 4, and the count badge then shows 4
  // too.
  const seats = Math.min(4, Math.max(1, table.maxPlayers || seatCount(game, options)));
  const players = seatedPlayers(table.players, seats, table.seatOf);
  // Later siblings cover earlier ones: the plain felt view lies underneath, one unit inside the
  // drawn felt on each side, so the finished SVG hides it. Seats and badges come after the SVG to
  // stay on top.
  return (
    <>
      <View style={[styles.felt, { backgroundColor: look.base[1] }]} />
      <Svg width={VISUAL_DESIGN_W} height={VISUAL_H} style={StyleSheet.absoluteFill}>
        <GroundFill
          id={`felt-${game}-${table.id}`}
          look={look}
          x={23}
          y={17}
          width={125}
          height={82}
          radius={26}
          slanted
        >
          <Rect
            x={29}
            y={23}
            width={113}
            height={70}
            rx={21}
            fill="none"
            stroke={look.line}
            strokeWidth={1}
            strokeDasharray="3 2.5"
          />
        </GroundFill>
        {ART[game]?.(options)}
      </Svg>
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
  // The spot is the seat's centre and the seat is 28 wide, so half of that is taken off. The top
  // seat starts at 85.5 - 14 = 71.5 and 17 - 14 = 3.
  const place = { left: spot.x - 14, top: spot.y - 14 };
  if (!player) {
    return (
      <View style={[styles.seat, styles.emptySeat, place]}>
        <Text style={styles.plus}>+</Text>
      </View>
    );
  }
  // The photo is 23 wide in a circle of 28, which leaves a ring of 2.5 in the spot's colour.
  return (
    <View style={[styles.seat, place, { backgroundColor: spot.color }]}>
      <Picture source={playerPhoto(tableId, player, seat)} style={styles.seatPicture} />
    </View>
  );
}

/**
 * `x` and `y` are the card's centre and `turn` is in degrees, clockwise when positive.
 */
interface CardProps {
  x: number;
  y: number;
  turn?: number;
  fill?: string;
  sign?: string;
  ink?: string;
  edge?: string;
}

function Card({ x, y, turn = 0, fill = '#FFFFFF', sign, ink = '#121826', edge = '#00000026' }: CardProps) {
  // The card is drawn around the origin, turned there and then moved, so it turns about its own
  // centre. With the two transforms swapped it would swing around the corner of the drawing. A
  // sign such as "7♣" counts as two characters and gets the smaller size 10 to fit the width of
  // 18.
  return (
    <G transform={`translate(${x} ${y}) rotate(${turn})`}>
      <Rect x={-9} y={-13} width={18} height={26} rx={3} fill={fill} stroke={edge} strokeWidth={1} />
      {sign ? (
        <SvgText
          y={4.4}
          fontSize={sign.length > 1 ? 10 : 13}
          fontFamily="sans-serif"
          fontWeight="900"
          fill={ink}
          textAnchor="middle"
        >
          {sign}
        </SvgText>
      ) : null}
    </G>
  );
}

/**
 * Ink for the signs with hearts and diamonds; the others keep the card's dark default.
 */
const RED = '#DC2626';

/** What lies on the table, or stands in the room. */
const ART: Record<GameKey, ((options: TableOptions) => ReactElement) | null> = {
  // RoomCard draws these two.
  okey101: null,
  okey: null,
  // The disc and the digit share the centre of the last card, 93 and 59, but stand outside its
  // transform, so the digit stays upright on the turned card. The bowl is added only when the
  // option `canak` is set.
  renk: ({ canak }) => (
    <>
      <Card x={69} y={59} turn={-18} fill="#1F1630" edge="#F0ABFC" />
      <Path d={dot(69, 59, 4.5)} fill="none" stroke="#F0ABFC" strokeWidth={1.6} />
      <Card x={81} y={57} turn={-2} fill="#2563EB" edge="#FFFFFF" />
      <Card x={93} y={59} turn={14} fill="#EF4444" edge="#FFFFFF" />
      <Path d={dot(93, 59, 6.2)} fill="#FFFFFF" />
      <SvgText x={93} y={63} fontSize={11} fontFamily="sans-serif" fontWeight="900" fill="#EF4444" textAnchor="middle">
        7
      </SvgText>
      {canak ? (
        <G transform="translate(117 62)">
          <Path
            d={`${dot(-4, -6, 3.4)}${dot(4, -6, 3.4)}${dot(0, -8.4, 3.4)}`}
            fill="#FFE08A"
            stroke="#B7791F"
            strokeWidth={0.8}
          />
          <Path d="M-9-5H9C9 3 5 7 0 7S-9 3-9-5Z" fill="#F5B53E" stroke="#B7791F" strokeWidth={0.8} />
        </G>
      ) : null}
    </>
  ),
  // The cross isn't part of a Card: it runs from 57, 50 to 69, 66, so its middle is 63, 58, the
  // centre of the second card. Whoever moves that card has to move the cross too.
  pisti: () => (
    <>
      <Card x={60} y={59} turn={-4} fill="#0B7A57" edge="#FFFFFF" />
      <Card x={63} y={58} fill="#12976D" edge="#FFFFFF" />
      <Path d="M57 50l12 16M69 50L57 66" stroke="#FFFFFF88" strokeWidth={1.4} />
      <Card x={90} y={59} turn={-12} sign="7♣" />
      <Card x={108} y={58} turn={12} sign="J♥" ink={RED} />
    </>
  ),
  // The four cards lie around 85.5, 59: 15 above and below, 19.5 to either side. The side cards
  // are turned by 90 degrees, so their signs lie sideways as well.
  batak: () => (
    <>
      <Card x={85.5} y={44} sign="A♠" />
      <Card x={66} y={59} turn={-90} sign="K♥" ink={RED} />
      <Card x={105} y={59} turn={90} sign="Q♦" ink={RED} />
      <Card x={85.5} y={74} sign="J♠" />
    </>
  ),
  tavla: () => (
    <>
      <Path d={dot(58, 46, 8)} fill="#F8F1E4" stroke="#C9A86A" strokeWidth={2} />
      <Path d={dot(113, 72, 8)} fill="#1F1712" stroke="#F5C542" strokeWidth={2} />
      <Die x={78} y={56} turn={-12} pips={[-3.4, 3.4]} />
      <Die x={96} y={61} turn={14} pips={[-3.8, 0, 3.8]} />
    </>
  ),
  // The skyline is made of relative steps that end at x 135, y 78, level with its start at x 36,
  // so closing the path gives a flat base. It stops above the row of faces, which begins at 116 -
  // 10 - 26 = 80. The windows come later in order to show on the dark houses.
  gece: () => (
    <>
      <Path d="M92 17a13 13 0 1 0 9.4 18.4A11 11 0 0 1 92 17Z" fill="#FFE9C7" />
      <Path d={`${dot(64, 24, 1.6)}${dot(112, 22, 1.3)}${dot(72, 38, 1)}`} fill="#FFE9C7" />
      <Path d="M36 78V62l13-10 13 10v-6l11-9 12 9v8l12-10 13 10v-4l11-8 14 11v15Z" fill="#12081F" />
      <Path d="M46 65h5v6h-5ZM70 60h5v6h-5ZM95 64h5v6h-5ZM119 63h5v6h-5Z" fill="#FFC65C" />
    </>
  ),
  // The pale tip reuses three corners of the orange pen, 106, 64 and 111, 69 and 104, 71, and is
  // painted over it. The two paths have to be moved together.
  ciz: () => (
    <>
      <Rect x={52} y={16} width={68} height={54} rx={7} fill="#FFFFFF" stroke="#0D9488" strokeWidth={2} />
      <Path
        d="M70 45c0-9 6-14 14-14s14 5 14 14-6 13-14 13-14-4-14-13ZM71 38l-1-11 9 5M97 38l1-11-9 5"
        fill="none"
        stroke="#0D9488"
        strokeWidth={2.4}
        strokeLinecap="round"
        strokeLinejoin="round"
      />
      <Path d={`${dot(79, 44, 1.9)}${dot(89, 44, 1.9)}`} fill="#0D9488" />
      <Path d="M60 62c4-4 6 2 10-1" fill="none" stroke="#F97316" strokeWidth={2.2} strokeLinecap="round" />
      <Path d="M126 44l5 5-20 20-7 2 2-7Z" fill="#F97316" />
      <Path d="M106 64l5 5-7 2Z" fill="#FFE3C2" />
    </>
  ),
  // The card tilts about 80, 44, its own centre: 58 + 44 / 2 and 16 + 56 / 2. The lens stands
  // outside that group, so it isn't tilted, and its half-transparent fill lets the card show
  // through.
  casus: () => (
    <>
      <G transform="rotate(-6 80 44)">
        <Rect x={58} y={16} width={44} height={56} rx={6} fill="#FFFFFF" stroke="#C7D2FE" strokeWidth={1.5} />
        <Path d="M66 25h28" stroke="#C7D2FE" strokeWidth={3} strokeLinecap="round" />
        <SvgText
          x={80}
          y={62}
          fontSize={34}
          fontFamily="sans-serif"
          fontWeight="900"
          fill="#4F46E5"
          textAnchor="middle"
        >
          ?
        </SvgText>
      </G>
      <Path d={dot(108, 56, 10)} fill="#FFFFFFAA" stroke="#4F46E5" strokeWidth={4} />
      <Path d="M116 64l9 9" stroke="#4F46E5" strokeWidth={5.5} strokeLinecap="round" />
    </>
  ),
};

/**
 * Each pip uses one number for both x and y, so pips can lie on one diagonal only: two numbers
 * give a two, and three with a 0 among them give a three. The outermost, at 3.8 with radius 1.6,
 * reaches 5.4 of the 7.5 to the edge.
 */
function Die({ x, y, turn, pips }: { x: number; y: number; turn: number; pips: number[] }) {
  return (
    <G transform={`translate(${x} ${y}) rotate(${turn})`}>
      <Rect x={-7.5} y={-7.5} width={15} height={15} rx={3.4} fill="#FFFFFF" stroke="#00000026" />
      <Path d={pips.map((at) => dot(at, at, 1.6)).join('')} fill="#3B2412" />
    </G>
  );
}

// ---- A room to talk in

function VoiceRoom({ table, game, look, options, animate }: DrawingProps<RoomLook> & { animate: boolean }) {
  // The first four players get a face and the rest are only counted: seven players give four faces
  // and "+3", while four or fewer give no extra badge.
  const faces = table.players.slice(0, 4);
  const more = table.players.length - faces.length;
  // Unlike the card table, the count badge here shows the number of places without a limit of
  // four. In the row of faces, the falling zIndex puts each face over the next one, which is
  // pulled 7 to the left; four faces take 26 + 3 × 19 = 83. The pulse sits at the left end, behind
  // the first face, and is left out of an empty room.
  return (
    <>
      <Svg width={VISUAL_DESIGN_W} height={VISUAL_H} style={StyleSheet.absoluteFill}>
        <GroundFill
          id={`room-${game}-${table.id}`}
          look={look}
          x={4}
          y={4}
          width={163}
          height={108}
          radius={18}
          slanted={game !== 'gece'}
        >
          {game === 'ciz' ? <Path d={GRID} fill="#0D9488" opacity={0.14} /> : null}
        </GroundFill>
        {ART[game]?.(options)}
      </Svg>
      <View style={[styles.tag, { backgroundColor: look.tag }]}>
        <MicGlyph size={9} />
        <Text style={styles.tagText}>SESLİ</Text>
      </View>
      <CountBadge text={`${table.players.length}/${table.maxPlayers || seatCount(game, options)}`} />
      <View style={styles.faces}>
        {animate && faces.length > 0 ? <TalkPulse /> : null}
        {faces.map((player, place) => (
          <Picture
            key={player.id}
            source={playerPhoto(table.id, player, place)}
            style={[styles.face, { borderColor: look.avatarEdge, zIndex: 4 - place }, place > 0 && styles.overlapped]}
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
 * Fifteen columns and ten rows of dots, 10 apart, joined into one path that is built once, so the
 * drawing holds one element instead of 150. Place 16 is column 1, row 1, at 24, 24; the last dot
 * is at 154, 104, still inside the ground.
 */
const GRID = Array.from({ length: 150 }, (_, place) =>
  dot(14 + 10 * (place % 15), 14 + 10 * Math.floor(place / 15), 0.9),
).join('');

/**
 * The keyframes are made once and shared by every pulse. A round grows from 26 to 39 wide while it
 * fades out; with the colour's own 0.8, it starts at an opacity of about 0.64.
 */
const TALK = {
  animationName: css.keyframes<ViewStyle>({
    from: { opacity: 0.8, transform: [{ scale: 1 }] },
    to: { opacity: 0, transform: [{ scale: 1.5 }] },
  }),
  animationDuration: 1600,
  animationIterationCount: 'infinite',
  animationTimingFunction: 'ease-out',
} as const;

/** Somebody speaks. There are many of these in a list, so they need no script to move. */
function TalkPulse() {
  // The hook is called here and not in NewTableVisual, so a change of the screen's state redraws
  // just the pulse. An inactive screen removes the view, and the animation begins anew when it
  // comes back.
  const active = useScreenActive();
  return active ? <Animated.View style={[styles.pulse, TALK]} /> : null;
}

// ---- What both share

interface GroundFillProps {
  /**
   * Prefix for the ids of the three gradients. In a browser, url(#…) is looked up in the whole
   * page, so two drawings with the same id could take each other's colours; callers therefore
   * build it from the game and the table's id.
   */
  id: string;
  look: FeltLook | RoomLook;
  x: number;
  y: number;
  width: number;
  height: number;
  radius: number;
  slanted: boolean;
  /**
   * Painted above the ground's shade and below its rim. It isn't clipped, so it has to stay inside
   * the shape by itself.
   */
  children?: React.ReactNode;
}

/** The ground with its gradient, the glow on it, the shade along its top and its rim. */
function GroundFill({ id, look, x, y, width, height, radius, slanted, children }: GroundFillProps) {
  // The values are fractions of the shape, so the fallback puts the glow in the middle. The glow
  // has faded out at 0.7 of its radius: on the felt that is 0.7 × 0.7 × 125 = 61.25 from the
  // centre, just short of the edge at 62.5.
  const glow = 'glowAt' in look && look.glowAt ? look.glowAt : { x: 0.5, y: 0.5, rx: 0.7, ry: 0.6 };
  const shape = { x, y, width, height, rx: radius };
  // A transparent `line` also serves as the switch for a flat look: no shadow below, no shade
  // along the top, and a thinner rim.
  const shaded = look.line !== 'transparent';
  // The order is the layering. The shadow is centred on the lower edge and comes first, so the
  // base covers its upper half and only the lower 5 units show. The rim comes last, over the
  // children.
  return (
    <>
      <Defs>
        <LinearGradient id={`${id}-base`} x1="0" y1="0" x2={slanted ? '0.35' : '0'} y2="1">
          <Stop offset="0" stopColor={look.base[0]} />
          <Stop offset="1" stopColor={look.base[1]} />
        </LinearGradient>
        <RadialGradient id={`${id}-glow`} cx={glow.x} cy={glow.y} rx={glow.rx} ry={glow.ry} fx={glow.x} fy={glow.y}>
          <Stop offset="0" stopColor={look.glow} stopOpacity={look.glowOpacity} />
          <Stop offset="0.7" stopColor={look.glow} stopOpacity={0} />
        </RadialGradient>
        <LinearGradient id={`${id}-shade`} x1="0" y1="0" x2="0" y2="1">
          <Stop offset="0" stopColor="#000000" stopOpacity={0.35} />
          <Stop offset="0.3" stopColor="#000000" stopOpacity={0} />
        </LinearGradient>
      </Defs>
      {shaded ? (
        <Ellipse cx={x + width / 2} cy={y + height} rx={width / 2.4} ry={5} fill="#0B1224" opacity={0.16} />
      ) : null}
      <Rect {...shape} fill={`url(#${id}-base)`} />
      {look.glowOpacity > 0 ? <Rect {...shape} fill={`url(#${id}-glow)`} /> : null}
      {shaded ? <Rect {...shape} fill={`url(#${id}-shade)`} /> : null}
      {children}
      <Rect {...shape} fill="none" stroke={look.edge} strokeWidth={shaded ? 2 : 1.2} />
    </>
  );
}

function CountBadge({ text }: { text: string }) {
  return (
    <View style={styles.count}>
      <Text style={styles.countText}>{text}</Text>
    </View>
  );
}

/**
 * The circle and the icon follow `size`: at 22 the radius is 11 and the icon 11 wide. The badge is
 * positioned absolutely, and `style` comes last, so a caller can set its corner or override the
 * rest.
 */
export function LockBadge({ size = 22, style }: { size?: number; style?: React.ComponentProps<typeof View>['style'] }) {
  return (
    <View style={[styles.lock, { width: size, height: size, borderRadius: size / 2 }, style]}>
      <Svg width={size / 2} height={size / 2} viewBox="0 0 24 24" fill="none">
        <Rect x={4} y={10} width={16} height={12} rx={3} fill="#E6EDF5" />
        <Path d="M7.5 10V7a4.5 4.5 0 0 1 9 0v3" stroke="#E6EDF5" strokeWidth={3} />
      </Svg>
    </View>
  );
}

/**
 * Offsets inside the drawing are in its own units and shrink with it; the box around it takes its
 * width from the props and cuts off what sticks out.
 */
const styles = StyleSheet.create({
  box: { height: VISUAL_H, overflow: 'hidden' },
  design: { width: VISUAL_DESIGN_W, height: VISUAL_H },
  // Shows while the drawing above it is still being made.
  felt: { position: 'absolute', left: 24, top: 18, width: 123, height: 80, borderRadius: 25 },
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
  lock: { position: 'absolute', alignItems: 'center', justifyContent: 'center', backgroundColor: '#273349' },
  lockLeft: { left: 6, bottom: 6 },
  lockRight: { right: 10, bottom: 10 },
});
