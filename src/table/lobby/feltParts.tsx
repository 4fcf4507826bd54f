/*
 * Supplies the shared pieces from which the lobby's table drawings are built: glows, the oval
 * ring, sparks, card backs, tags and player counters. Pieces that position themselves, such as the
 * ring and the counters, use the coordinates of one drawing of fixed size; others take their place
 * from the caller's style. Colours come from the caller or the felt's palette, apart from a few
 * fixed ones. Tags and captions disappear in small scenes, while the counters stay. Nothing here
 * keeps state: counts arrive as props and are turned into text, bars and accessibility labels.
 */
import type { ReactNode } from 'react';
import { Image, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import Svg, { Ellipse } from 'react-native-svg';
import { AppGradient } from '../../ui/AppGradient';
import { FlagIcon, PeopleIcon, SparkIcon } from './lobbyIcons';
import { abs, type LobbyFelt } from './lobbyLooks';
import { FlowEllipse, Pulse } from './lobbyMotion';
import { HideInSmallLobbyScene, Radial, SceneText } from './sceneParts';

/** Width and height of the drawing of a table in the lobby. Positions in the drawing use the same units. */
export const FELT_W = 366;
/**
 * The ring takes half of each measure as its centre, 183 and 169, so changing either one moves it.
 */
export const FELT_H = 338;

export const FELT_GOLD_COLOR = '#FFD35E';
const LIGHT_GREEN = '#6EE7B7';

/** U+FE0E makes the suits render as text instead of emoji. */
export const SUIT_SIGNS = { spade: '♠\uFE0E', heart: '♥\uFE0E', diamond: '♦\uFE0E', club: '♣\uFE0E' };
export const DARK_SUIT_COLOR = '#1F2937';
export const RED_SUIT_COLOR = '#D32F2F';

const LOGO = require('../../assets/brand/logo.webp');

interface GlowOvalProps {
  w: number;
  h: number;
  color: string;
  /** Colour just over halfway to the edge. */
  mid?: string;
  style?: StyleProp<ViewStyle>;
}

/**
 * The colour runs from the centre to the same colour with 0 at the edge. `mid` adds a stop at
 * 0.55; without it, an empty array is spread and two stops remain. `as const` keeps that stop a
 * tuple, since it would otherwise widen to an array of mixed strings and numbers.
 */
export const GlowOval = ({ w, h, color, mid, style }: GlowOvalProps) => (
  <View style={[styles.through, { width: w, height: h }, style]}>
    <Radial stops={[[0, color], ...(mid ? ([[0.55, mid]] as const) : []), [1, color, 0]]} />
  </View>
);

/**
 * `rx` and `ry` measure the filled inner ellipse. The band and the dots lie outside it, so the
 * drawing is larger than these radii.
 */
interface OvalRingProps {
  rx: number;
  ry: number;
  fill: string;
  edge: string;
  band: string;
  dots: string;
  duration?: number;
  reverse?: boolean;
}

/** The oval in the middle of the felt, with dots that run around it. */
export function OvalRing({ rx, ry, fill, edge, band, dots, duration, reverse }: OvalRingProps) {
  // The band's middle line runs 8 outside the inner ellipse, and the centre leaves 16. With `rx`
  // 100, the 13 wide stroke reaches from 101.5 to 114.5, which fits in the 116 between centre and
  // edge. A wider stroke could be cut off by the canvas.
  const outer = { cx: rx + 16, cy: ry + 16, rx: rx + 8, ry: ry + 8 };
  const size = { width: 2 * outer.cx, height: 2 * outer.cy };
  // Puts the ellipses' centre on the middle of the felt. With radii 100 and 60, the canvas is 232
  // by 152 and starts at 67, 93. Both canvases share this position, and the second lies on top so
  // that the dots run over the band.
  const position = abs(FELT_W / 2 - outer.cx, FELT_H / 2 - outer.cy);
  return (
    <>
      <Svg {...size} style={position}>
        <Ellipse {...outer} fill="none" stroke={band} strokeWidth={13} />
        <Ellipse cx={outer.cx} cy={outer.cy} rx={rx} ry={ry} fill={fill} stroke={edge} />
      </Svg>
      <Svg {...size} style={position}>
        <FlowEllipse {...outer} stroke={dots} duration={duration} reverse={reverse} />
      </Svg>
    </>
  );
}

/**
 * The order of the positions matters: the first gets the largest spark, the second the white one
 * and the third the game's colour.
 */
interface SparklesProps {
  /** The game's own colour, for the third spark. */
  pale: string;
  /** Top left corner of each spark. */
  at: readonly (readonly [x: number, y: number])[];
}

/**
 * `at` may hold three positions at most, because each index must find its entry in `sparks`. Fewer
 * simply leave out the later sparks. The different durations and delays keep them from pulsing in
 * step.
 */
export function Sparkles({ pale, at }: SparklesProps) {
  const sparks = [
    { size: 12, duration: 1700, delay: 0, color: '#FFE08A' },
    { size: 9, duration: 2100, delay: 700, color: '#FFFFFF' },
    { size: 10, duration: 1900, delay: 1200, color: pale },
  ];
  return at.map(([x, y], index) => {
    // `timing` is what remains, `duration` and `delay`, and goes to the animation. `size` also
    // serves as the key, so the sizes have to stay different from one another.
    const { size, color, ...timing } = sparks[index];
    return (
      <Pulse key={size} {...timing} from={0.15} scaleFrom={0.5} scaleTo={1.15} style={abs(x, y)}>
        <SparkIcon size={size} color={color} />
      </Pulse>
    );
  });
}

/**
 * `logo` is the side of the square that holds the logo. It doesn't follow from `w`, so a caller
 * who resizes the card has to adjust it as well.
 */
interface CardBackProps {
  w: number;
  h: number;
  logo: number;
  glow: string;
  style?: StyleProp<ViewStyle>;
}

/**
 * Corners and the pale border scale with the width. A card 63 wide gets a radius of 9, a border of
 * 3.5 and an inner radius of 6.3. The glow comes before the logo so that it lies behind it.
 */
export const CardBack = ({ w, h, logo, glow, style }: CardBackProps) => (
  <View style={[styles.card, { width: w, height: h, borderRadius: w / 7, padding: w / 18 }, style]}>
    <AppGradient colors={['#22335A', '#0F1A33']} style={[styles.face, { borderRadius: w / 10 }]}>
      <GlowOval w={w} h={0.8 * h} color={glow} style={styles.cardGlow} />
      <Image source={LOGO} resizeMode="contain" style={{ width: logo, height: logo }} />
    </AppGradient>
  </View>
);

/** The edges of the cards under the top one. */
export const DeckEdges = ({ w, h }: { w: number; h: number }) =>
  [4, 2].map((drop) => (
    <View key={drop} style={[styles.deckEdge, abs(drop / 2, drop, w, h), { borderRadius: w / 7 }]} />
  ));

/**
 * Without `edge`, the border is transparent but still takes up its width, so tags with and without
 * an edge have the same size.
 */
interface TagProps {
  text: string;
  color: string;
  background: string;
  edge?: string;
  icon?: ReactNode;
  style?: StyleProp<ViewStyle>;
}

/** A small pill with a text and an optional icon. */
const Tag = ({ text, color, background, edge = 'transparent', icon, style }: TagProps) => (
  <View style={[styles.tag, { backgroundColor: background, borderColor: edge }, style]}>
    {icon}
    <SceneText numberOfLines={1} style={[styles.tagText, { color }]}>
      {text}
    </SceneText>
  </View>
);

/** A tag on the drawing. Small drawings leave it out. */
export const LobbySceneTag = (tag: TagProps) => (
  <HideInSmallLobbyScene>
    <Tag {...tag} />
  </HideInSmallLobbyScene>
);

/** A short sentence, on a background that dims the ring's dots behind the text. */
export const LobbySceneCaption = ({ text, color, background }: Pick<TagProps, 'text' | 'color' | 'background'>) => (
  <HideInSmallLobbyScene>
    <SceneText style={[styles.caption, { color, backgroundColor: background }]}>{text}</SceneText>
  </HideInSmallLobbyScene>
);

/** The match's target or format, at the top right. Longer text extends to the left. */
export const MatchGoalBadge = ({ felt, text, label }: { felt: LobbyFelt; text: string; label?: string }) => (
  <View accessible={label !== undefined} accessibilityLabel={label} style={styles.goal}>
    <LobbySceneTag
      text={text}
      color={FELT_GOLD_COLOR}
      background={felt.shade}
      edge="rgba(255,211,94,0.35)"
      icon={<FlagIcon size={11} color={FELT_GOLD_COLOR} />}
    />
  </View>
);

/**
 * `filled` is the number of taken seats out of `n`.
 */
interface CountProps {
  felt: LobbyFelt;
  filled: number;
  n: number;
  edge: string;
}

const FilledText = ({ filled, n, size = 12 }: { filled: number; n: number; size?: number }) => (
  <SceneText style={[styles.filled, { fontSize: size }]}>
    {filled}/{n}
  </SceneText>
);

const PLAYERS_TEXT = 'OYUNCU';

/**
 * `accessible` makes the pill a single element for screen readers, which read the label instead of
 * the icon, the fraction and the capitals separately.
 */
export const FillPill = ({ felt, filled, n, edge }: CountProps) => (
  <View
    accessible
    accessibilityLabel={`${filled} / ${n} oyuncu`}
    style={[styles.tag, styles.fillPill, { backgroundColor: felt.shade, borderColor: edge }]}
  >
    <PeopleIcon size={14} color={felt.pale} />
    <FilledText filled={filled} n={n} size={13} />
    <SceneText style={[styles.players, { color: felt.pale }]}>{PLAYERS_TEXT}</SceneText>
  </View>
);

/**
 * `ready` is counted against `filled`, not against `n`.
 */
interface ReadyCountProps extends CountProps {
  ready: number;
}

/**
 * Shared by the box and the pill, so that both are read out alike. With 3 of 4 seats taken and 2
 * ready, it gives “3 / 4 oyuncu, 2 hazır”.
 */
const readyLabel = ({ filled, n, ready }: { filled: number; n: number; ready: number }) =>
  `${filled} / ${n} oyuncu, ${ready} hazır`;

/**
 * The total is the number of seated players. In the same example this shows 2/3, next to 3/4 for
 * the seats, so a table can be fully ready before it is full.
 */
const ReadyText = ({ filled, ready }: { filled: number; ready: number }) => (
  <SceneText style={styles.ready}>
    {ready}/{filled} hazır
  </SceneText>
);

/**
 * Draws one bar for each of the `n` seats and colours the first `filled` of them: with 3 of 4, the
 * last bar is just an outline. The bars show how many seats are taken, not which. `background`
 * falls back to a value from `felt`, so `felt` has to be destructured before it.
 */
export function PlayerCountBox({
  felt,
  filled,
  n,
  ready,
  edge,
  background = felt.shade,
}: ReadyCountProps & { background?: string }) {
  return (
    <View
      accessible
      accessibilityLabel={readyLabel({ filled, n, ready })}
      style={[styles.countBox, { backgroundColor: background, borderColor: edge }]}
    >
      <View style={styles.countRow}>
        <SceneText style={[styles.players, { color: felt.pale }]}>{PLAYERS_TEXT}</SceneText>
        <FilledText filled={filled} n={n} size={13} />
      </View>
      <View style={styles.countRow}>
        <View style={styles.bars}>
          {Array.from({ length: n }, (_, index) => (
            <View
              key={index}
              style={[styles.bar, { borderColor: felt.pale }, index < filled && { backgroundColor: felt.pale }]}
            />
          ))}
        </View>
        <ReadyText filled={filled} ready={ready} />
      </View>
    </View>
  );
}

/**
 * The outer row spans the whole width of the drawing and centres the pill, whatever the length of
 * its text. Only the pill is accessible, not the row.
 */
export const PlayerCountPill = ({ felt, filled, n, ready, edge }: ReadyCountProps) => (
  <View style={styles.countPillRow}>
    <View
      accessible
      accessibilityLabel={readyLabel({ filled, n, ready })}
      style={[styles.tag, styles.countPill, { backgroundColor: felt.shade, borderColor: edge }]}
    >
      <PeopleIcon size={13} color={felt.pale} />
      <FilledText filled={filled} n={n} />
      <View style={styles.divider} />
      <ReadyText filled={filled} ready={ready} />
    </View>
  </View>
);

/**
 * `fillPill` and `countPill` are listed after `tag` where they are used, because later styles win:
 * they replace its height, gap and radius, and `countPill` also its `alignSelf`, which would push
 * the pill to the left. Tabular digits keep the counters from changing width when a number
 * changes. The caption needs `overflow: 'hidden'` for its background to follow the rounded corners
 * on iOS.
 */
const styles = StyleSheet.create({
  through: { pointerEvents: 'none' },
  card: { backgroundColor: '#FFF8EA', boxShadow: '0 3px 6px rgba(0,0,0,0.35)' },
  face: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1,
    borderColor: 'rgba(245,197,66,0.75)',
  },
  cardGlow: { position: 'absolute', top: '8%' },
  deckEdge: { backgroundColor: '#E9DFC9', borderWidth: 0.5, borderColor: '#B9AC8F' },
  tag: {
    height: 20,
    flexDirection: 'row',
    alignItems: 'center',
    alignSelf: 'flex-start',
    gap: 4,
    paddingHorizontal: 8,
    borderRadius: 10,
    borderWidth: 1,
  },
  tagText: { fontSize: 9.5, fontWeight: '900', letterSpacing: 0.4 },
  caption: {
    overflow: 'hidden',
    paddingHorizontal: 7,
    paddingVertical: 2,
    borderRadius: 8,
    fontSize: 9,
    lineHeight: 12,
    fontWeight: '800',
  },
  goal: { position: 'absolute', top: 14, right: 14 },
  fillPill: { position: 'absolute', left: 14, bottom: 16, height: 24, gap: 5, borderRadius: 12 },
  filled: { color: '#FFFFFF', fontWeight: '900', fontVariant: ['tabular-nums'] },
  players: { fontSize: 8.5, fontWeight: '900', letterSpacing: 0.8 },
  ready: { color: LIGHT_GREEN, fontSize: 9, fontWeight: '800', fontVariant: ['tabular-nums'] },
  countBox: {
    position: 'absolute',
    left: 14,
    bottom: 14,
    minWidth: 124,
    gap: 4,
    paddingHorizontal: 9,
    paddingVertical: 6,
    borderRadius: 12,
    borderWidth: 1,
  },
  countRow: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', gap: 6 },
  bars: { flexDirection: 'row', gap: 3 },
  bar: { width: 10, height: 5, borderRadius: 2.5, borderWidth: 1 },
  countPillRow: { position: 'absolute', left: 0, right: 0, top: 218, alignItems: 'center' },
  countPill: { height: 22, alignSelf: 'center', gap: 5, borderRadius: 11 },
  divider: { width: 1, height: 10, backgroundColor: 'rgba(255,255,255,0.25)' },
});
