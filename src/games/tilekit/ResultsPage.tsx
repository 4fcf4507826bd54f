/*
 * Builds the page that shows how a hand or a whole match ended. `ResultsPage` first strips the win
 * from its props if the match gains were refused, then asks `resultsLayout` for a page shape and a
 * winner size that suit the screen. It creates the parts once, as finished elements, and hands
 * them to one of three page components, which only decide where each part goes. The winner size
 * also decides whether the parts use their tight styles. The page keeps no result data itself: its
 * only state is whether a button is used up and whether the second confetti burst has begun.
 */
import { type ReactNode, useEffect, useState } from 'react';
import { Image, ScrollView, StatusBar, StyleSheet, useWindowDimensions, View } from 'react-native';
import Svg, { G, Path, Rect } from 'react-native-svg';
import type { User } from '../../core/store/records';
import type { MatchGains } from '../../core/store/tables/matchResults';
import { groupDigits } from '../../core/turkish';
import { AnimatedBalance } from '../../ui/AnimatedBalance';
import { AppGradient } from '../../ui/AppGradient';
import { Avatar } from '../../ui/Avatar';
import { Text } from '../../ui/boxedText';
import { AnimatedCoin } from '../../ui/Coin';
import { ConfettiBurst } from '../../ui/ConfettiBurst';
import { useEarlyTapCheck } from '../../ui/doubleTap';
import { FitText } from '../../ui/FitText';
import { useAppSafeArea } from '../../ui/insets';
import { MotionEnter, MotionPressable } from '../../ui/motion';
import { T } from '../../ui/tableTokens';
import { MatchProgressCard } from './MatchProgress';
import { FitBox, StampIn, WinFireworks, WinnerOrbit, WinRays } from './resultFit';
import { type ResultsLayoutData, resultsLayout } from './resultsLayout';

/**
 * Marks first place: it colours the ring around the winner, the name below it, and the place and
 * score of a leading row.
 */
const GOLD = '#EBC271';
/**
 * Metro resolves `require` for images at build time, so the path has to stay a plain string
 * literal.
 */
const TROPHY = require('../../assets/table/trophy.webp');

/**
 * `gender` may be left out, but `avatarUrl` must be given, so a face can come from data that has
 * less than a full user record.
 */
type Face = Pick<User, 'avatarUrl'> & Partial<Pick<User, 'gender'>>;

/**
 * `winner` decides which picture is drawn. If it is set, `tied` is ignored; if it is null, the
 * even mark appears, with the avatars from `tied` over its lower edge. An absent or empty `tied`
 * leaves the mark alone.
 */
export interface ResultsHeroData {
  /** Null if nobody won. */
  winner: Face | null;
  /** Players to show because they share first place. */
  tied?: (Face & { id: string })[];
  title: string;
  /**
   * Left out when the layout has no room for the winner's picture, so the title and subtitle must
   * make sense without it.
   */
  name: string;
  subtitle: string;
  /** How the hand ended. */
  finish?: string;
}

/**
 * One row of the ranking. The texts arrive formatted and the rows arrive in display order, because
 * the list neither sorts nor calculates.
 */
export interface ResultEntry {
  /**
   * Used as the React key, so it must be unique within the list.
   */
  seat: number;
  face: Face;
  name: string;
  /**
   * Sits in a column 24 wide, or 20 when compact, so it has room for only a few characters.
   */
  place: string;
  detail: string;
  score: string;
  /**
   * Turns the row gold. The list doesn't derive it from `place` or from the row's position, so
   * several rows may have it when players share first place.
   */
  first: boolean;
  /** Whether this score ended the match. */
  out?: boolean;
}

interface ResultsPageProps {
  eyebrow: string;
  tableName: string;
  /** Whether this phone's player won. */
  won: boolean;
  hero: ResultsHeroData;
  /**
   * Passed to `Ranking` as it is. `column` is the heading above the scores, and `hint` is the line
   * below the last row.
   */
  list: { title: string; column: string; rows: ResultEntry[]; hint: string };
  /** Renders the tiles of the winning hand. */
  hand?: (compact: boolean) => ReactNode;
  /** Gains of the match; null before its end, or if there are none to show. */
  progress: MatchGains | null;
  chips: number;
  /**
   * If there is no `forward`, this is the only button and is drawn filled. Beside a `forward`
   * button it is only outlined, so that one action stands out.
   */
  leave: ResultAction;
  forward?: ResultAction;
}

/**
 * Returns what to show if the service refused the result of the match. The player may be in first place, but wins
 * nothing.
 */
const withoutPrize = ({ hero }: ResultsPageProps) => ({
  won: false,
  hero: { ...hero, title: 'MAÇ BİTTİ', subtitle: 'Bu maçtan çip kazanmadın.' },
  progress: null,
});

/** Shows the result of a hand, or of the whole match after its last hand. */
export function ResultsPage(props: ResultsPageProps) {
  const { eyebrow, tableName, list, hand, chips, leave, forward } = props;
  // Read these three from here and not from `props`. After a refusal `progress` becomes null as
  // well, which removes the gains card and also tells the layout below to keep no room for it. The
  // winner, the tied players and the name stay as they were.
  const { won, hero, progress } = props.progress?.refused ? withoutPrize(props) : props;
  const { width, height, fontScale } = useWindowDimensions();
  const insets = useAppSafeArea();
  // The layout needs to know what will be on the page before it can choose sizes: whether there
  // are tiles, whether nobody won, and whether there is a gains card. `hand` is tested for
  // undefined and not called yet, because its argument depends on the answer.
  const { shape, winner, handFirst } = resultsLayout(
    { width, height, bars: insets.top + insets.bottom, fontScale },
    { hand: hand !== undefined, even: hero.winner === null, gains: progress !== null },
  );
  // True only for the shape that doesn't scroll. The `wide` shape is for landscape too, but it has
  // room for normal buttons and the balance label.
  const landscape = shape === 'lying';
  // Any winner size below `full`, including `unseen`, means that height is scarce, so the tiles,
  // ranking and gains card shrink together with the winner.
  const tight = winner !== 'full';
  // The name needs a capital letter, or JSX would treat it as a built-in element. When the shape
  // changes, for example on rotation, React mounts a different component, so state inside the
  // parts starts anew. The fireworks and confetti are outside `Page` and carry on.
  const Page = PAGES[shape];

  return (
    <View style={styles.screen}>
      <StatusBar barStyle="light-content" />
      <AppGradient colors={['#253959', '#1B2A4A', '#111D35']} style={StyleSheet.absoluteFill} />
      {won ? <WinFireworks /> : null}
      <Page
        top={<TopLine eyebrow={eyebrow} tableName={tableName} />}
        hero={<Hero {...hero} won={won} size={winner} />}
        hand={hand?.(tight)}
        handFirst={handFirst}
        list={<Ranking {...list} compact={tight} />}
        gains={progress ? <MatchProgressCard progress={progress} compact={tight} /> : null}
        balance={<Balance chips={chips} compact={landscape} />}
        buttons={
          <>
            <ResultButton {...leave} compact={landscape} ghost={forward !== undefined} />
            {forward ? <ResultButton {...forward} compact={landscape} /> : null}
          </>
        }
        tight={tight}
      />
      {won ? <WinConfetti width={width} height={height} /> : null}
    </View>
  );
}

/**
 * The parts are ready-made elements, so a page can move or drop one without knowing its props. A
 * part that isn't wanted is null or undefined, and the pages test for that to rearrange the rest.
 * `handFirst` and `tight` matter only to `UprightPage`.
 */
interface PageProps extends Record<'top' | 'hero' | 'hand' | 'list' | 'gains' | 'balance' | 'buttons', ReactNode> {
  handFirst: boolean;
  tight: boolean;
}

/** The page for a phone in landscape. It doesn't scroll, but is scaled down if it doesn't fit. */
function LyingPage({ top, hero, hand, list, gains, balance, buttons }: PageProps) {
  const insets = useAppSafeArea();
  // The column under the winner has room for one more part. If there are gains they go there and
  // the tiles move below the ranking; otherwise the tiles take that place. The side margins are at
  // least 16 and grow with a notch: an inset of 0 gives 16, an inset of 47 gives 57.
  return (
    <FitBox
      style={{
        flex: 1,
        marginTop: insets.top + 8,
        marginBottom: insets.bottom + 8,
        marginLeft: Math.max(16, insets.left + 10),
        marginRight: Math.max(16, insets.right + 10),
      }}
    >
      <View style={styles.compactPage}>
        {top}
        <View style={styles.compactColumns}>
          <View style={styles.compactHero}>
            {hero}
            {gains ?? hand}
          </View>
          <View style={styles.compactList}>
            {list}
            {gains ? hand : null}
            <View style={styles.compactFooter}>
              {balance}
              {buttons}
            </View>
          </View>
        </View>
      </View>
    </FitBox>
  );
}

/** The page for a tablet in landscape. It shows the winner beside the ranking. */
function WidePage({ top, hero, hand, list, gains, balance, buttons }: PageProps) {
  // Renamed because `top` already stands for the top line of the page.
  const { top: upper, bottom: lower } = useAppSafeArea();
  // The content style has `flexGrow: 1` and is centred, so a short page sits in the middle of the
  // screen and a longer one scrolls. The paddings come last in the array because they must
  // override `paddingBottom` from `styles.page`.
  return (
    <ScrollView
      showsVerticalScrollIndicator={false}
      contentContainerStyle={[styles.page, useSidePadding(), { paddingTop: upper + 18, paddingBottom: lower + 6 }]}
    >
      {top}
      <View style={styles.wideColumns}>
        <View style={[styles.heroColumn, styles.wideHero]}>
          {hero}
          {hand}
        </View>
        <View style={[styles.results, styles.grow]}>
          {list}
          {gains}
          {balance}
          <ButtonRow>{buttons}</ButtonRow>
        </View>
      </View>
    </ScrollView>
  );
}

/**
 * The page for upright screens: the content scrolls while the buttons stay fixed below it. The
 * balance appears exactly once. Without gains it scrolls at the end of the content; with gains the
 * content is longer, so the balance moves next to the buttons, where it stays in view. `handFirst`
 * likewise picks one of two places for the tiles: right under the winner, or after the ranking and
 * gains.
 */
function UprightPage({ top, hero, hand, handFirst, list, gains, balance, buttons, tight }: PageProps) {
  const insets = useAppSafeArea();
  // Shared by the scrolling part and the fixed part, so that their edges line up.
  const sides = useSidePadding();
  // False when not tight; React Native skips false entries in a style array.
  const tightStyle = tight && styles.tightColumn;
  // The scrolling part has no bottom inset, because the fixed part below it already keeps clear of
  // the bottom edge of the screen.
  return (
    <>
      <ScrollView
        showsVerticalScrollIndicator={false}
        contentContainerStyle={[
          styles.page,
          tight && styles.tightPage,
          sides,
          { paddingTop: insets.top + (tight ? 8 : 18) },
        ]}
      >
        {top}
        <View style={[styles.column, tightStyle]}>
          <View style={[styles.heroColumn, tightStyle]}>
            {hero}
            {handFirst ? hand : null}
          </View>
          <View style={[styles.results, tightStyle]}>
            {list}
            {gains}
            {!handFirst && hand}
            {gains === null && balance}
          </View>
        </View>
      </ScrollView>
      <View style={[styles.pinned, sides, { paddingBottom: insets.bottom + 16 }]}>
        {gains ? balance : null}
        <ButtonRow>{buttons}</ButtonRow>
      </View>
    </>
  );
}

/**
 * The keys are the shapes that `resultsLayout` can return, so a new shape needs a page here. The
 * components are created once, at module level; creating them during a render would remount the
 * whole page each time.
 */
const PAGES = { lying: LyingPage, wide: WidePage, upright: UprightPage };

/**
 * Keeps content at least 20 from the sides and 12 from a notch. An inset of 0 gives 20, and one of
 * 47 gives 59. It calls a hook, so call it unconditionally.
 */
function useSidePadding() {
  const { left, right } = useAppSafeArea();
  return { paddingLeft: Math.max(20, left + 12), paddingRight: Math.max(20, right + 12) };
}

/**
 * The entrance indexes run down the page: the winner has 0 and 2, the rows of the ranking start at
 * 3, and the buttons have 8. That stays above the last row for up to five rows, which use 3 to 7.
 */
const ButtonRow = ({ children }: { children: ReactNode }) => (
  <MotionEnter index={8} style={styles.buttons}>
    {children}
  </MotionEnter>
);

const TopLine = ({ eyebrow, tableName }: Pick<ResultsPageProps, 'eyebrow' | 'tableName'>) => (
  <View style={styles.top}>
    <View style={styles.topDot} />
    <Text style={styles.eyebrow}>{eyebrow}</Text>
    <Text numberOfLines={1} style={styles.table}>
      {tableName}
    </Text>
  </View>
);

/**
 * In the compact form it shares a line with the buttons, so it drops the label and takes the width
 * they leave. Otherwise the label fills the line and pushes the amount to the right edge.
 */
const Balance = ({ chips, compact }: { chips: number; compact: boolean }) => (
  <View style={[styles.balance, compact && styles.grow]}>
    <AnimatedCoin size={compact ? 20 : 26} />
    {compact ? null : <Text style={styles.balanceLabel}>Çip bakiyen</Text>}
    <AnimatedBalance
      value={chips}
      format={groupDigits}
      numberOfLines={1}
      adjustsFontSizeToFit
      style={styles.balanceText}
    />
  </View>
);

interface HeroProps extends ResultsHeroData {
  won: boolean;
  /**
   * Can be `unseen`, for which there is no entry in `SIZES`. `Hero` has to rule it out before it
   * passes the size on.
   */
  size: ResultsLayoutData['winner'];
}

/**
 * Shows the outcome in up to three steps: the picture, the title, then the texts. At size `unseen`
 * the picture, the name and `finish` are all left out, and only the title and subtitle remain. The
 * title is stamped in after 320 for a win and after 200 otherwise.
 */
function Hero({ winner, tied, title, name, subtitle, finish, won, size }: HeroProps) {
  const compact = size !== 'full';
  return (
    <View style={[styles.hero, compact && styles.tightHero]}>
      {size === 'unseen' ? null : (
        <MotionEnter index={0} zoom>
          {winner ? <Winner face={winner} size={size} /> : <NoWinner tied={tied} size={size} />}
        </MotionEnter>
      )}
      <StampIn delay={won ? 320 : 200}>
        <Text accessibilityRole="header" style={[styles.title, compact && styles.tightTitle]}>
          {title}
        </Text>
      </StampIn>
      <MotionEnter index={2} style={styles.copy}>
        {size === 'unseen' ? null : (
          <FitText minimumFontScale={0.7} style={styles.name}>
            {name}
          </FitText>
        )}
        <Text numberOfLines={compact ? 2 : undefined} style={styles.subtitle}>
          {subtitle}
        </Text>
        {finish && size !== 'unseen' ? (
          <View style={styles.finish}>
            <Text style={styles.finishText}>{finish}</Text>
          </View>
        ) : null}
      </MotionEnter>
    </View>
  );
}

/**
 * Separate from `SIZES` because it serves as the type of every entry and as the base of `least`.
 * `orbit` is a scale factor; the other values are lengths.
 */
const TINY = { well: 72, mark: 46, tied: 22, face: 44, halo: 64, rays: 120, orbit: 0.5 };
/**
 * These names are also keys of `styles`, where each one sets the fixed box around the picture. A
 * new size therefore needs an entry in `SIZES` and a style with the same name.
 */
type FaceSize = Exclude<ResultsLayoutData['winner'], 'unseen'>;
/**
 * The boxes can be smaller than what is drawn in them: at `full` the rays are 250 across in a box
 * of 180 by 160. They spill over without pushing the title down, because they are positioned
 * absolutely.
 */
const SIZES: Record<FaceSize, typeof TINY> = {
  full: { well: 112, mark: 70, tied: 30, face: 92, halo: 130, rays: 250, orbit: 1 },
  compact: { well: 72, mark: 46, tied: 22, face: 58, halo: 86, rays: 160, orbit: 0.66 },
  tiny: TINY,
  least: { ...TINY, well: 40, mark: 26 },
};

function NoWinner({ tied = [], size }: { tied?: ResultsHeroData['tied']; size: FaceSize }) {
  // `tied` is renamed here because the prop of that name holds the players, while this is the size
  // of their avatars.
  const { well, mark, tied: face } = SIZES[size];
  // Each avatar after the first is pulled 8 to the left, so three of size 30 take 30 + 22 + 22 =
  // 74. Their row is positioned absolutely and so doesn't change the height of the box.
  return (
    <View style={[styles.centred, styles[size]]}>
      <View style={[styles.centred, styles.well, { width: well, height: well, borderRadius: well / 2 }]}>
        <EvenMark size={mark} />
      </View>
      {tied.length > 0 ? (
        <View style={styles.tied}>
          {tied.map(({ id, avatarUrl, gender }, index) => (
            <Avatar
              key={id}
              uri={avatarUrl}
              gender={gender}
              size={face}
              style={index > 0 ? styles.overlapping : null}
            />
          ))}
        </View>
      ) : null}
    </View>
  );
}

function Winner({ face, size }: { face: Face; size: FaceSize }) {
  const { face: avatarSize, halo, rays, orbit } = SIZES[size];
  // For an avatar of 92 this is 33.12, rounded to 33, and the trophy starts at (92 - 33) / 2 =
  // 29.5 to be centred under the face. Sizes 58 and 44 give 21 and 16.
  const trophy = Math.round(0.36 * avatarSize);
  // Later children are drawn over earlier ones, so the order matters: rays, orbit, halo, sparks,
  // then the ring with the face. Only the ring takes part in the layout; the others are positioned
  // absolutely behind it.
  return (
    <View style={[styles.centred, styles[size]]}>
      <View style={[styles.centred, styles.behind]}>
        <WinRays size={rays} />
      </View>
      <View style={[styles.centred, styles.behind, { transform: [{ scale: orbit }] }]}>
        <WinnerOrbit />
      </View>
      <View style={[styles.halo, { width: halo, height: halo, borderRadius: halo / 2 }]} />
      {size === 'full'
        ? SPARKS.map(({ color, ...at }) => (
            <View key={color + at.left} style={[styles.spark, at, { backgroundColor: color }]} />
          ))
        : null}
      <View style={[styles.ring, { borderRadius: avatarSize }]}>
        <Avatar uri={face.avatarUrl} gender={face.gender} size={avatarSize} />
        <Image
          source={TROPHY}
          style={[styles.trophy, { width: trophy, height: trophy, left: (avatarSize - trophy) / 2 }]}
        />
      </View>
    </View>
  );
}

/**
 * The offsets are measured in the 180 by 160 box of size `full`, so the sparks are drawn at that
 * size only. Colour and `left` together form the React key and must differ between entries.
 */
const SPARKS = [
  { left: 26, top: 34, color: '#FFD35E' },
  { left: 146, top: 26, color: '#F07A69' },
  { left: 152, top: 112, color: '#FFE9A8' },
];

/** Two tiles above an equals sign, for a hand or match that nobody won. */
export const EvenMark = ({ size = 70 }: { size?: number }) => (
  <Svg width={size} height={(size * 62) / 70} viewBox="0 0 46 40">
    <G fill="#F6EBD6">
      <Rect x={6} y={2} width={16} height={24} rx={3} transform="rotate(-8 14 14)" />
      <Rect x={24} y={2} width={16} height={24} rx={3} transform="rotate(8 32 14)" />
    </G>
    <Path d="M17 32h12M17 37h12" stroke="#C9D6EA" strokeWidth={2.4} strokeLinecap="round" />
  </Svg>
);

/** Formats points with a plus or minus sign, except for 0. */
export const formatSigned = (points: number): string => (points > 0 ? `+${points}` : String(points));

/**
 * Whether the score is a word. In Normal Okey, a table that plays only one hand shows a word instead of points, and it
 * can be as long as a name.
 */
const isWord = (score: string) => /\p{L}/u.test(score);

/**
 * Lists the players in the order given. The styles of the score build on each other: a word gets a
 * smaller font, first place turns gold, and `out` comes last, so its colour wins if a row is both
 * `first` and `out`. Row `i` enters with index `3 + i`, after the winner.
 */
function Ranking({ title, column, rows, hint, compact }: ResultsPageProps['list'] & { compact: boolean }) {
  return (
    <View style={[styles.list, compact && styles.tightList]}>
      <View style={styles.listHead}>
        <Text style={styles.listTitle}>{title}</Text>
        <Text style={styles.listColumn}>{column}</Text>
      </View>
      {rows.map(({ seat, face, name, place, detail, score, first, out }, i) => (
        <MotionEnter
          key={seat}
          index={3 + i}
          style={[styles.row, compact && styles.tightRow, first && styles.firstRow]}
        >
          <Text style={[styles.place, compact && styles.tightPlace, first && styles.gold]}>{place}</Text>
          <Avatar uri={face.avatarUrl} gender={face.gender} size={compact ? 30 : 44} />
          <View style={styles.grow}>
            <FitText minimumFontScale={0.7} style={styles.rowName}>
              {name}
            </FitText>
            <Text numberOfLines={compact ? 1 : 2} style={styles.rowDetail}>
              {detail}
            </Text>
          </View>
          <Text style={[styles.score, isWord(score) && styles.outcome, first && styles.gold, out && styles.out]}>
            {score}
          </Text>
        </MotionEnter>
      ))}
      <Text style={styles.listHint}>{hint}</Text>
    </View>
  );
}

/**
 * Describes one button. The texts fall back on each other, from `short` to `shown` to `label`, so
 * `label` alone is enough.
 */
export interface ResultAction {
  label: string;
  /** Text on the button, if it differs from `label`, which is for screen readers. */
  shown?: string;
  /** Text where there is little space. */
  short?: string;
  /** Countdown inside the label. */
  counter?: ReactNode;
  /** Returns true if another press would do nothing more. The button is then disabled. */
  onPress: () => unknown;
}

/** Returns the action that leaves the table. Once the match is over, the label names the main menu instead. */
export const leaveButtonProps = (matchOver: boolean, onPress: () => void): ResultAction =>
  matchOver
    ? { label: 'Ana Menü', onPress }
    : { label: 'Masadan ayrıl', shown: 'Masadan Ayrıl', short: 'Ayrıl', onPress };

/**
 * Draws one action and lets it run until its handler reports that it is finished. A filled button
 * grows to fill the row and has an arrow, while a ghost button is only as wide as its text. In the
 * compact form neither grows.
 */
function ResultButton(props: ResultAction & { compact: boolean; ghost?: boolean }) {
  // Each default uses the name before it, so the order matters. With only the label 'Ana Menü',
  // all three texts are 'Ana Menü'.
  const { label, shown = label, short = shown, counter, compact, ghost = false, onPress } = props;
  const { width } = useWindowDimensions();
  // A screen 375 wide shows 'Ayrıl', and one 390 wide shows 'Masadan Ayrıl'. Screen readers get
  // `label` in both cases.
  const text = compact || width < 380 ? short : shown;
  // Set only if `onPress` returns exactly true. A handler that returns nothing or a promise leaves
  // the button enabled. Once set, it lasts until the button is unmounted, because a disabled
  // button can't be pressed again.
  const [done, setDone] = useState(false);
  // Checked before `onPress`: if it reports an early tap, the press is dropped and `done` stays
  // unchanged.
  const isEarlyTap = useEarlyTapCheck();
  return (
    <MotionPressable
      accessibilityRole="button"
      accessibilityLabel={label}
      aria-disabled={done}
      disabled={done}
      style={[
        styles.button,
        compact ? styles.tightButton : !ghost && styles.grow,
        ghost ? styles.ghost : styles.filled,
        done && styles.done,
      ]}
      onPress={() => isEarlyTap() || setDone(onPress() === true)}
    >
      <Text style={[styles.buttonText, compact && styles.tightButtonText, ghost && styles.ghostText]}>
        {text}
        {counter}
      </Text>
      {ghost ? null : <Text style={[styles.buttonText, styles.arrow]}>›</Text>}
    </MotionPressable>
  );
}

/**
 * Fires one burst from the left and, 650 ms later, one from the right and slightly higher. On a
 * screen of 400 by 800 they start at (88, 240) and (312, 208).
 */
function WinConfetti({ width, height }: { width: number; height: number }) {
  const [hasSecondBurst, setHasSecondBurst] = useState(false);
  useEffect(() => {
    const timer = setTimeout(() => setHasSecondBurst(true), 650);
    // Without this, leaving the page within 650 ms would let the timer set state on an unmounted
    // component.
    return () => clearTimeout(timer);
  }, []);
  // This layer lies over the entire page, so it must ignore touches or the buttons beneath it
  // couldn't be pressed.
  return (
    <View style={[StyleSheet.absoluteFill, styles.untouched]}>
      <ConfettiBurst burstKey="win-l" count={28} spread={0.9} origin={{ x: 0.22 * width, y: 0.3 * height }} />
      {hasSecondBurst ? (
        <ConfettiBurst burstKey="win-r" count={28} spread={0.9} origin={{ x: 0.78 * width, y: 0.26 * height }} />
      ) : null}
    </View>
  );
}

/**
 * The tight styles hold only what differs, so they have to follow their base style in a style
 * array. `full`, `compact`, `tiny` and `least` are looked up by size name, so a search for
 * `styles.tiny` finds no use.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: '#111D35' },
  untouched: { pointerEvents: 'none' },
  grow: { flex: 1 },
  page: {
    flexGrow: 1,
    justifyContent: 'center',
    width: '100%',
    maxWidth: 880,
    alignSelf: 'center',
    gap: 18,
    paddingBottom: 6,
  },
  tightPage: { gap: 8 },
  column: { gap: 24 },
  tightColumn: { gap: 10 },
  wideColumns: { flexDirection: 'row', alignItems: 'center', gap: 32 },
  heroColumn: { gap: 16 },
  wideHero: { flex: 0.9 },
  results: { gap: 16 },
  buttons: { flexDirection: 'row', gap: 10 },
  // The buttons are below the scrolling page. If they were on it, the player would have to scroll to them on a small
  // phone. The shadow makes the page fade out above them.
  pinned: { gap: 8, paddingTop: 12, boxShadow: '0 -10px 14px rgba(17,29,53,0.85)' },
  compactPage: { width: '100%', maxWidth: 900, alignSelf: 'center', gap: 8 },
  compactColumns: { flexDirection: 'row', gap: 18 },
  compactHero: { flex: 0.85, gap: 8 },
  compactList: { flex: 1.15, gap: 8 },
  compactFooter: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  top: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  topDot: { width: 7, height: 7, borderRadius: 4, backgroundColor: T.coral },
  eyebrow: { color: '#FFFFFF', fontSize: 12, fontWeight: '900', letterSpacing: 1.4 },
  table: { flex: 1, color: 'rgba(255,255,255,0.6)', fontSize: 12, textAlign: 'right' },
  hero: { alignItems: 'center', gap: 6 },
  tightHero: { gap: 2 },
  centred: { alignItems: 'center', justifyContent: 'center' },
  full: { width: 180, height: 160 },
  compact: { width: 128, height: 100 },
  tiny: { width: 104, height: 72 },
  least: { width: 104, height: 40 },
  behind: { ...StyleSheet.absoluteFill, overflow: 'visible' },
  well: { borderWidth: 2, borderColor: 'rgba(201,214,234,0.4)', backgroundColor: 'rgba(201,214,234,0.1)' },
  tied: { position: 'absolute', bottom: 4, flexDirection: 'row' },
  overlapping: { marginLeft: -8 },
  halo: { position: 'absolute', backgroundColor: 'rgba(235,194,113,0.16)' },
  spark: { position: 'absolute', width: 7, height: 7, borderRadius: 4 },
  ring: { borderWidth: 3, borderColor: GOLD },
  trophy: { position: 'absolute', bottom: -12, resizeMode: 'contain' },
  title: { color: '#FFFFFF', fontSize: 36, fontWeight: '900', letterSpacing: 1 },
  tightTitle: { fontSize: 24 },
  copy: { alignSelf: 'stretch', alignItems: 'center', gap: 4 },
  name: { color: GOLD, fontSize: 18, fontWeight: '800', textAlign: 'center' },
  subtitle: { color: 'rgba(255,255,255,0.74)', fontSize: 14, lineHeight: 20, textAlign: 'center' },
  finish: {
    marginTop: 4,
    paddingHorizontal: 12,
    paddingVertical: 4,
    borderRadius: 12,
    backgroundColor: 'rgba(232,93,76,0.22)',
  },
  finishText: { color: '#FFB4A8', fontSize: 12, fontWeight: '700', textAlign: 'center' },
  list: {
    gap: 6,
    padding: 14,
    borderRadius: 20,
    borderWidth: 1,
    borderColor: 'rgba(255,255,255,0.08)',
    backgroundColor: 'rgba(255,255,255,0.05)',
  },
  tightList: { gap: 2, padding: 8 },
  listHead: { flexDirection: 'row', justifyContent: 'space-between', alignItems: 'center', marginBottom: 4 },
  listTitle: { color: '#FFFFFF', fontSize: 15, fontWeight: '800' },
  listColumn: { color: 'rgba(255,255,255,0.55)', fontSize: 10, fontWeight: '800', letterSpacing: 0.8 },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    padding: 8,
    borderRadius: 14,
    borderWidth: 1,
    borderColor: 'transparent',
  },
  tightRow: { gap: 7, padding: 4 },
  firstRow: { borderColor: 'rgba(235,194,113,0.45)', backgroundColor: 'rgba(235,194,113,0.12)' },
  place: { width: 24, color: 'rgba(255,255,255,0.5)', fontSize: 13, fontWeight: '900' },
  tightPlace: { width: 20 },
  gold: { color: GOLD },
  out: { color: '#FF9384' },
  rowName: { color: '#FFFFFF', fontSize: 15, fontWeight: '700' },
  rowDetail: { color: 'rgba(255,255,255,0.56)', fontSize: 12 },
  score: { color: '#FFFFFF', fontSize: 18, fontWeight: '900', fontVariant: ['tabular-nums'] },
  outcome: { fontSize: 15 },
  listHint: { color: 'rgba(255,255,255,0.5)', fontSize: 11, textAlign: 'center' },
  balance: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  balanceLabel: { flex: 1, color: 'rgba(255,255,255,0.7)', fontSize: 14 },
  balanceText: { color: '#FFFFFF', fontSize: 18, fontWeight: '900', fontVariant: ['tabular-nums'] },
  button: {
    height: 50,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 8,
    paddingHorizontal: 18,
    borderRadius: 16,
  },
  tightButton: { height: 40, paddingHorizontal: 14, borderRadius: 12 },
  filled: { backgroundColor: T.coral },
  ghost: { borderWidth: 1, borderColor: 'rgba(255,255,255,0.28)' },
  done: { opacity: 0.5 },
  buttonText: { color: '#FFFFFF', fontSize: 15, fontWeight: '800' },
  tightButtonText: { fontSize: 13 },
  ghostText: { color: 'rgba(255,255,255,0.86)' },
  arrow: { fontSize: 20, lineHeight: 22 },
});
