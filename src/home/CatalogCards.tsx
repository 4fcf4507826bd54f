/*
 * Draws the pieces of the game catalogue: the cards of the list, the wide banner for a new game,
 * the balance pill and the search icon. A card or banner looks up its colours in `STAGE_LOOK` and
 * its name in `GAMES` by the game's key, and hands that key back to the caller when pressed.
 * Movement comes from small pose functions that turn a progress value into a style, which
 * `AnimatedStagePiece` plays in a loop. The `lite` flag travels down from the card and the banner
 * and switches off the passing lights and the twinkling. The pill takes no data from its caller
 * and reads the signed-in state and the balance itself.
 */
import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import Svg, { Circle, Path } from 'react-native-svg';
import { GAMES, type GameKey, type GameState } from '../core/catalog';
import { useAppStore } from '../core/store';
import { AnimatedBalance } from '../ui/AnimatedBalance';
import { AnimatedStagePiece } from '../ui/AnimatedStagePiece';
import { Text } from '../ui/boxedText';
import { COIN_IMAGE } from '../ui/Coin';
import { useDisplayChips } from '../ui/coinFx';
import { lerp } from '../ui/cycle';
import { FitText } from '../ui/FitText';
import { formatBalance } from '../ui/format';
import { Picture } from '../ui/Picture';
import {
  abs,
  Glow,
  Grad,
  IconFlame,
  IconLock,
  IconMic,
  IconPeople,
  IconPlay,
  IconPlus,
  IconSmallChevron,
  IconStar,
  Loop,
  TwinkleSparkle,
} from '../ui/stageKit';
import { colors } from '../ui/theme';
import { useOwnUser } from '../ui/useOwnUser';
import { SlideArt } from './SlideArt';
import { StageButton } from './StageButton';
import {
  type GameBadgeKind,
  roomRange,
  rozetOf,
  STAGE_LOOK,
  seatedText,
  type TableAndPlayerCounts,
  tint,
} from './stageLook';

/**
 * Marks a game that isn't open: the colour of its badge, and both ends of the round button's
 * gradient, which makes that button look plain.
 */
const AMBER = '#B45309';
const GOLD = '#F5C542';

/** Timing of the floating artwork in milliseconds. No two cards move in step. */
const FLOAT: Partial<Record<GameKey, { period: number; delay: number }>> = {
  okey101: { period: 3400, delay: 0 },
  okey: { period: 3800, delay: 700 },
  renk: { period: 4100, delay: 1300 },
  pisti: { period: 3600, delay: 500 },
  batak: { period: 3900, delay: 900 },
  gece: { period: 4400, delay: 1000 },
  ciz: { period: 3700, delay: 2400 },
  casus: { period: 4000, delay: 3000 },
};

/** Positions of a card's two sparkles: x and y of each. */
const SPARKLES: Partial<Record<GameKey, readonly [number, number, number, number]>> = {
  okey101: [34, 46, 140, 30],
  okey: [76, 40, 140, 50],
  renk: [30, 44, 136, 28],
};

// ---- Passing lights

const badgeShinePose = (p: number) => {
  'worklet';
  // Up to p = 0.55 the streak goes from -24 to 96, so at p = 0.275 it is halfway, at 36. The rest
  // of the period separates one pass from the next. `translateX` stands before `rotate`, so the
  // streak travels level and not along its own tilted axis.
  return { transform: [{ translateX: lerp(-24, 96, p / 0.55) }, { rotate: '20deg' }] };
};
const bannerShinePose = (p: number) => {
  'worklet';
  // Uses the same share of the period for a longer path. The streak starts at left -40, so before
  // the tilt its left edge ends at 390.
  return { transform: [{ translateX: lerp(0, 430, p / 0.55) }, { rotate: '20deg' }] };
};
const ringPose = (p: number) => {
  'worklet';
  // Eases out: the ring grows fast at first and slows towards the end. At p = 0.5, `e` is already
  // 0.75, which gives a scale of 1.6 and an opacity of about 0.21. It starts at scale 0.7 and ends
  // at 1.9 with opacity 0, so the jump back to the start can't be seen.
  const e = 1 - (1 - p) ** 2;
  return { opacity: 0.85 * (1 - e), transform: [{ scale: 0.7 + 1.2 * e }] };
};

/**
 * Both ends are white with zero alpha, so along the gradient the opacity changes but not the hue.
 */
const streakColors = (alpha: number) => ['rgba(255,255,255,0)', `rgba(255,255,255,${alpha})`, 'rgba(255,255,255,0)'];
/**
 * Built once when the module loads, so renders pass the same array to `Grad` and don't create a
 * new one.
 */
const BADGE_STREAK = streakColors(0.7);
const BANNER_STREAK = streakColors(0.22);

/**
 * The streak is 36 high and starts 8 above the badge, so it sticks out on both sides of a 20 high
 * badge and still covers it when tilted. The parent has to clip it with `overflow: 'hidden'`.
 * Callers give a positive delay, which is negated here; `BannerShine` passes a negative one
 * directly.
 */
export const BadgeShine = ({ delay, period = 3600 }: { delay: number; period?: number }) => (
  <AnimatedStagePiece look={badgeShinePose} period={period} delay={-delay} style={abs(0, -8, 10, 36)}>
    <Grad colors={BADGE_STREAK} deg={90} style={StyleSheet.absoluteFill} />
  </AnimatedStagePiece>
);

/**
 * On the 124 high banner this reaches from -30 to 160, which leaves room for the tilt at the top
 * and the bottom.
 */
const BannerShine = () => (
  <AnimatedStagePiece look={bannerShinePose} period={4200} delay={-1000} style={abs(-40, -30, 36, 190)}>
    <Grad colors={BANNER_STREAK} deg={90} style={StyleSheet.absoluteFill} />
  </AnimatedStagePiece>
);

interface RingProps {
  /**
   * Diameter before scaling. With `ringPose`, a ring of 40 grows from 28 to 76 across, so it needs
   * free space around it or a parent that doesn't clip.
   */
  size: number;
  color: string;
  period: number;
}

/** A ring that widens and fades, like a sound wave. */
export const Ring = ({ size, color, period }: RingProps) => (
  <AnimatedStagePiece
    look={ringPose}
    period={period}
    style={[abs(0, 0, size, size), { borderRadius: size / 2, borderWidth: 2, borderColor: color }]}
  />
);

// ---- A game's card

export interface GameCardProps {
  /**
   * Key into `STAGE_LOOK`, `GAMES`, `FLOAT` and `SPARKLES`. The last two may have no entry for it,
   * which `CardArt` allows for.
   */
  game: GameKey;
  /**
   * Any value except 'on' gives the card its locked look.
   */
  state: GameState;
  /** Null until the tables are loaded. */
  stats: TableAndPlayerCounts | null;
  /** The lowest and highest fee, formatted. */
  meta: string;
  /** Reduces the decoration that every card repeats: its sparkles stand still, and no light passes over its badge. */
  lite: boolean;
  /** Index within its section of the list. */
  index: number;
  /**
   * Gets the game's key, so a list can share one function among its cards. A new function on each
   * render would defeat the `memo` of `GameCard`.
   */
  onPress: (game: GameKey) => void;
}

/**
 * `memo` compares the props by identity, so a new `stats` object re-renders the card even if its
 * numbers are equal.
 */
export const GameCard = memo(function GameCard(props: GameCardProps) {
  const { game, state, stats, meta, lite, index, onPress } = props;
  const look = STAGE_LOOK[game];
  const { name, voice } = GAMES[game];
  // Decides the lock, the colour of the round button and the colour of the dot. It doesn't block
  // presses: a locked card still calls `onPress`, and the caller decides what happens then.
  const open = state === 'on';
  // A voice game shows how many people fit in a room where the other games show their fees, so
  // `meta` goes unused for it.
  const info = voice ? `Oda: ${roomRange(game)}` : meta;
  // `stats` is handed on even while it is null, so the wording during loading is up to
  // `seatedText`. The same text is shown on the card and read out in its label.
  const status = seatedText(stats, state);
  // In the label, `filter(Boolean)` removes the `false` that `voice && …` leaves for a game
  // without voice, so no empty part is read out. The badge's light gets a delay of 200 + 400 *
  // index, which is 1000 for the third card, so the lights cross the cards one after another.
  return (
    <StageButton
      accessibilityLabel={[name, voice && 'sesli oyun', status].filter(Boolean).join(', ')}
      onPress={() => onPress(game)}
      heldOpacity={0.92}
      heldScale={0.97}
      style={[styles.card, { borderColor: tint(look, 0.22), boxShadow: `0 5px 12px ${tint(look, 0.16)}` }]}
    >
      <CardArt game={game} locked={!open} lite={lite} />
      <View style={styles.badgePlace}>
        <CardBadge game={game} state={state} lite={lite} delay={200 + 400 * index} />
      </View>
      {voice ? (
        <View style={[styles.voice, { borderColor: tint(look, 0.4) }]}>
          <Loop kind="pulse" period={2000}>
            <IconMic size={11} color={look.renk} />
          </Loop>
          <Text style={[styles.voiceText, { color: look.renk }]}>Sesli</Text>
        </View>
      ) : null}
      <View style={styles.nameRow}>
        <FitText minimumFontScale={0.8} style={styles.name}>
          {name}
        </FitText>
        <Grad colors={open ? [look.renk, look.vurgu] : [AMBER, AMBER]} deg={135} style={styles.go}>
          {!open ? <IconLock size={14} /> : voice ? <IconMic size={14} /> : <IconPlay size={13} />}
        </Grad>
      </View>
      <View style={styles.people}>
        <View style={[styles.dot, { backgroundColor: open ? '#34D399' : '#FCD34D' }]} />
        <Text numberOfLines={1} style={styles.status}>
          {status}
        </Text>
      </View>
      <View style={styles.meta}>
        {voice ? <IconPeople size={14} color={look.renk} /> : <Picture source={COIN_IMAGE} whole style={styles.coin} />}
        <FitText minimumFontScale={0.8} style={styles.metaText}>
          {info}
        </FitText>
      </View>
    </StageButton>
  );
});

interface CardArtProps {
  game: GameKey;
  locked: boolean;
  lite: boolean;
}

/**
 * Stacks the layers from back to front: tinted background, two glows, the floor ellipse, the
 * drawing, then the sparkles. The order of the elements alone decides what covers what.
 */
function CardArt({ game, locked, lite }: CardArtProps) {
  const look = STAGE_LOOK[game];
  // A game without an entry, such as `tavla`, is drawn without a `Loop` and doesn't float.
  const float = FLOAT[game];
  // The fallback puts the sparkles at (32, 44) and (138, 32).
  const [x1, y1, x2, y2] = SPARKLES[game] ?? [32, 44, 138, 32];
  // Created once and placed in either branch below, so the floating and the resting version can't
  // differ.
  const drawing = <SlideArt game={game} locked={locked} />;
  return (
    <Grad colors={[tint(look, 0.16), tint(look, 0.05)]} style={styles.art}>
      <Glow left={-10} top={-50} width={200} height={110} color={look.renk} opacity={0.2} />
      <Glow left={-4} top={24} width={186} height={124} color={look.renk} opacity={0.34} />
      <View style={[styles.floor, { borderColor: tint(look, 0.45) }]}>
        <Glow left={0} top={0} width={126} height={22} color={look.renk} opacity={0.45} />
      </View>
      <View style={styles.drawing}>
        {float ? (
          <Loop kind="float" {...float} style={StyleSheet.absoluteFill}>
            {drawing}
          </Loop>
        ) : (
          drawing
        )}
      </View>
      <TwinkleSparkle left={x1} top={y1} size={10} color={GOLD} period={2400} active={!lite} />
      <TwinkleSparkle left={x2} top={y2} size={8} color={GOLD} period={3000} delay={1100} active={!lite} />
    </Grad>
  );
}

/**
 * `delay` is used for the passing light alone; a locked or `lite` badge ignores it.
 */
interface CardBadgeProps {
  game: GameKey;
  state: GameState;
  lite: boolean;
  delay: number;
}

function CardBadge({ game, state, lite, delay }: CardBadgeProps) {
  const rozet = rozetOf(game, state);
  // The other corner already shows that this is a voice game, so say here that it is new.
  const label: GameBadgeKind = rozet === 'SESLİ' ? 'YENİ' : rozet;
  // The popular badge has its own branch because it needs a gradient and dark text. The other
  // badges have a plain background and white text.
  if (label === 'POPÜLER') {
    return (
      <Grad colors={[GOLD, '#F5A524']} deg={135} style={styles.badge}>
        <IconFlame size={10} color="#3B2A06" />
        <Text style={[styles.badgeText, styles.onGold]}>{label}</Text>
        {lite ? null : <BadgeShine delay={delay} />}
      </Grad>
    );
  }
  // A locked badge gets the amber colour and the lock, and no light passes over it, even without
  // `lite`.
  const isLocked = label === 'YAKINDA';
  return (
    <View style={[styles.badge, { backgroundColor: isLocked ? AMBER : STAGE_LOOK[game].renk }]}>
      {isLocked ? <IconLock size={10} /> : <IconStar size={9} />}
      <Text style={styles.badgeText}>{label}</Text>
      {isLocked || lite ? null : <BadgeShine delay={delay} period={3200} />}
    </View>
  );
}

// ---- Banner for a new game

interface FeaturedProps {
  game: GameKey;
  lite: boolean;
  onPress: (game: GameKey) => void;
}

/** Darkens a `#rrggbb` colour to the given fraction of its brightness. */
function shade(color: string, fraction: number): string {
  // The slices at 1, 3 and 5 cut out the red, green and blue digits, so the colour needs its `#`
  // and six hex digits. `#F5C542` at 0.5 gives 245, 197 and 66 halved and rounded: `rgb(123, 99,
  // 33)`. A channel that can't be parsed is NaN, which `|| 0` turns into 0.
  const channels = [1, 3, 5].map((at) => Math.round((Number.parseInt(color.slice(at, at + 2), 16) || 0) * fraction));
  return `rgb(${channels.join(', ')})`;
}

/**
 * The background is one hue in three strengths, from 0.24 to 0.94 of the game's colour, made by
 * `shade`. With `lite`, the passing light is left out and the sparkle stands still, but the
 * drawing goes on floating.
 */
export const Featured = memo(function Featured({ game, lite, onPress }: FeaturedProps) {
  const look = STAGE_LOOK[game];
  const { name } = GAMES[game];
  return (
    <StageButton
      accessibilityLabel={`Yeni oyun: ${name}, tanıtım`}
      onPress={() => onPress(game)}
      heldOpacity={0.92}
      heldScale={0.97}
      style={[styles.featured, { borderColor: tint(look, 0.38), boxShadow: `0 6px 16px ${tint(look, 0.3)}` }]}
    >
      <Grad
        colors={[0.24, 0.52, 0.94].map((fraction) => shade(look.renk, fraction))}
        locations={[0, 0.52, 1]}
        deg={110}
        style={StyleSheet.absoluteFill}
      />
      <Glow left={150} top={-40} width={240} height={210} color={look.vurgu} opacity={0.45} />
      {lite ? null : <BannerShine />}
      <View style={styles.featuredArt}>
        <Loop kind="float" period={3800} delay={800}>
          <View style={styles.featuredDrawing}>
            <SlideArt game={game} />
          </View>
        </Loop>
      </View>
      <TwinkleSparkle left={190} top={16} size={12} color={GOLD} period={2600} active={!lite} />
      <View style={styles.featuredWords}>
        <View style={styles.newChip}>
          <IconStar size={9} color="#FDE68A" />
          <Text style={styles.newText}>YENİ OYUN</Text>
        </View>
        <FitText minimumFontScale={0.7} style={[styles.featuredName, { textShadowColor: tint(look, 0.7) }]}>
          {name}
        </FitText>
        <Text numberOfLines={2} style={styles.featuredText}>
          {look.aciklama}
        </Text>
      </View>
      <View style={styles.featuredGo}>
        <IconSmallChevron size={16} color={look.renk} width={2.8} />
      </View>
    </StageButton>
  );
});

// ---- Header

/** Shows the balance. Unlike the balance in `StageHeader`, this one is no target for flying coins. */
export function ChipPill({ onPress }: { onPress: () => void }) {
  // The hooks run whether or not someone is signed in, because React needs them in the same order
  // on each render. The flag is applied later, in the markup.
  const signedIn = useAppStore((state) => state.isAuthenticated);
  const chips = useOwnUser((user) => user.chips);
  // The pill shows this value, while its accessibility label reads out `chips` itself. Signed out,
  // a dash takes the place of the number and the label names the shop.
  const shown = useDisplayChips(chips);
  return (
    <StageButton
      accessibilityLabel={signedIn ? `${formatBalance(chips)} çip, çip al` : 'Mağaza'}
      onPress={onPress}
      heldOpacity={0.88}
      heldScale={0.97}
    >
      <Grad colors={['#10264C', '#071936']} style={styles.pill}>
        <Picture source={COIN_IMAGE} whole style={styles.pillCoin} />
        {signedIn ? <AnimatedBalance value={shown} style={styles.pillText} /> : <Text style={styles.pillText}>—</Text>}
        <Grad colors={[colors.primary, '#F2874A']} deg={135} style={styles.plus}>
          <IconPlus />
        </Grad>
      </Grad>
    </StageButton>
  );
}

/**
 * Drawn on a 24 unit grid and shown at 18, so a stroke of 2.4 comes out 1.8 wide. The handle
 * starts at (16, 16), about 7.8 from the circle's centre. That is inside the circle's stroke,
 * which reaches 8.2, so the two parts join without a gap.
 */
export const SearchIcon = () => (
  <Svg width={18} height={18} viewBox="0 0 24 24" fill="none">
    <Circle cx={10.5} cy={10.5} r={7} stroke={colors.textLight} strokeWidth={2.4} />
    <Path d="M16 16l5 5" stroke={colors.textLight} strokeWidth={2.6} strokeLinecap="round" />
  </Svg>
);

/**
 * Several sizes depend on each other. The card's radius of 22 less its border of 1 gives the
 * artwork's 21. `drawing` shrinks from 240 by 160 to about 139 by 93 around its bottom edge, which
 * stays at -56 + 160 = 104, on the floor that spans 90 to 114. `featuredDrawing` shrinks around
 * its top left corner to about 149 by 99, the size of `featuredArt`. Change a scale together with
 * the box it has to fit.
 */
const styles = StyleSheet.create({
  card: { height: 220, borderRadius: 22, borderWidth: 1, backgroundColor: '#FFFFFF' },
  art: { height: 119, borderTopLeftRadius: 21, borderTopRightRadius: 21 },
  floor: {
    position: 'absolute',
    left: '50%',
    top: 90,
    width: 128,
    height: 24,
    marginLeft: -64,
    overflow: 'hidden',
    borderRadius: 12,
    borderWidth: 1,
  },
  drawing: {
    position: 'absolute',
    left: '50%',
    top: -56,
    width: 240,
    height: 160,
    marginLeft: -120,
    transform: [{ scale: 0.58 }],
    transformOrigin: '50% 100%',
  },
  badgePlace: { position: 'absolute', left: 10, top: 10 },
  badge: {
    height: 20,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 4,
    paddingHorizontal: 8,
    overflow: 'hidden',
    borderRadius: 10,
    borderWidth: 1,
    borderColor: 'rgba(255,255,255,0.45)',
  },
  badgeText: { color: '#FFFFFF', fontSize: 9.5, fontWeight: '800', letterSpacing: 1 },
  onGold: { color: '#3B2A06' },
  voice: {
    position: 'absolute',
    right: 10,
    top: 10,
    height: 20,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 3,
    paddingHorizontal: 7,
    borderRadius: 10,
    borderWidth: 1,
    backgroundColor: 'rgba(255,255,255,0.92)',
  },
  voiceText: { fontSize: 10, fontWeight: '800' },
  nameRow: { flexDirection: 'row', alignItems: 'center', gap: 8, marginTop: 8, paddingHorizontal: 11 },
  name: { flex: 1, color: colors.text, fontSize: 16, fontWeight: '800' },
  go: { width: 30, height: 30, alignItems: 'center', justifyContent: 'center', borderRadius: 15 },
  people: { flexDirection: 'row', alignItems: 'center', gap: 6, paddingHorizontal: 11 },
  dot: { width: 6, height: 6, borderRadius: 3 },
  status: { flexShrink: 1, color: '#475569', fontSize: 11.5, fontWeight: '600' },
  meta: {
    height: 24,
    flexDirection: 'row',
    alignItems: 'center',
    alignSelf: 'flex-start',
    gap: 5,
    marginTop: 8,
    marginHorizontal: 10,
    paddingHorizontal: 8,
    borderRadius: 12,
    backgroundColor: '#F1F5F9',
  },
  coin: { width: 14, height: 14 },
  metaText: { flexShrink: 1, color: '#334155', fontSize: 10.5, fontWeight: '700' },
  featured: { height: 124, marginTop: 16, overflow: 'hidden', borderRadius: 24, borderWidth: 1 },
  featuredArt: { position: 'absolute', right: 13, top: 6, width: 149, height: 99 },
  featuredDrawing: { width: 240, height: 160, transform: [{ scale: 0.62 }], transformOrigin: '0% 0%' },
  featuredWords: { position: 'absolute', left: 16, top: 14, right: 160, maxWidth: 176 },
  newChip: {
    height: 20,
    flexDirection: 'row',
    alignItems: 'center',
    alignSelf: 'flex-start',
    gap: 4,
    paddingHorizontal: 8,
    borderRadius: 10,
    backgroundColor: 'rgba(255,255,255,0.18)',
  },
  newText: { color: '#FDE68A', fontSize: 9.5, fontWeight: '800', letterSpacing: 1 },
  featuredName: {
    marginTop: 4,
    color: '#FFFFFF',
    fontSize: 24,
    lineHeight: 30,
    fontWeight: '900',
    textShadowOffset: { width: 0, height: 2 },
    textShadowRadius: 10,
  },
  featuredText: { marginTop: 2, color: 'rgba(255,255,255,0.8)', fontSize: 12, lineHeight: 16 },
  featuredGo: {
    position: 'absolute',
    right: 12,
    bottom: 12,
    width: 30,
    height: 30,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 15,
    backgroundColor: '#FFFFFF',
  },
  pill: { height: 38, flexDirection: 'row', alignItems: 'center', gap: 6, paddingHorizontal: 6, borderRadius: 19 },
  pillCoin: { width: 24, height: 24 },
  pillText: { color: '#FFFFFF', fontSize: 14, fontWeight: '800', fontVariant: ['tabular-nums'] },
  plus: { width: 28, height: 28, alignItems: 'center', justifyContent: 'center', borderRadius: 14 },
});
