/*
 * Draws the small pieces around the board, such as chips, pills, the score table, the roll button
 * and the status line, plus the backdrop behind the whole table. The components are driven by
 * their props and keep no game state, so callers count checkers, format times and choose texts
 * before they get here. Most sizes are design values multiplied by `k`, while the roll button
 * takes its final width and height. The looping ring and the moving dots depend on `decor`, so a
 * caller can switch off that movement without changing what the pieces say.
 */
import { LinearGradient } from 'expo-linear-gradient';
import { memo, useId, useMemo } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated from 'react-native-reanimated';
import Svg, { Defs, Ellipse, Path, RadialGradient, Rect, Stop, LinearGradient as SvgGradient } from 'react-native-svg';
import { briefRivalName, nameWidthInEms } from '../../table/match/seatNames';
import { TableText } from '../../table/match/tableText';
import { WaitDots } from '../../table/match/WaitDots';
import { Avatar } from '../../ui/Avatar';
import { bakedAnimation, LOOP_FOREVER_STYLE, outQuad } from '../../ui/bakedAnimation';
import { MultiTouchButton } from '../../ui/MultiTouchButton';
import { useReadOut } from '../../ui/useReadOut';
import { CheckerChip, DiceIcon, TV } from './pieces';

// `k` is the scale relative to the design.

export const PipChip = ({ k, pips, ivory }: { k: number; pips: number; ivory: boolean }) => (
  <View
    accessible
    accessibilityLabel={`Kalan yol ${pips}`}
    style={[styles.chip, { height: 22 * k, borderRadius: 11 * k, paddingHorizontal: 7 * k, gap: 4 * k }]}
  >
    <CheckerChip ivory={ivory} size={13 * k} />
    <TableText size={12 * k} style={styles.digits}>
      {pips}
    </TableText>
    <TableText size={9.5 * k} style={styles.amber}>
      kalan
    </TableText>
  </View>
);

interface StateChipProps {
  k: number;
  /**
   * The three counts belong to one player. Only one of them is shown, so the caller can pass them
   * all without choosing.
   */
  bar: number;
  home: number;
  off: number;
}

export function StateChip({ k, bar, home, off }: StateChipProps) {
  // The most urgent fact wins: checkers on the bar, then checkers already borne off, then those at
  // home. With `bar` 1 and `off` 3 the text is "1 kırık"; with `bar` 0 and `off` 3 it is "3
  // toplandı"; with both at 0 and `home` 5 it is "Evde 5". The alarm colours below test `bar` in
  // the same way, so text and colour must change together.
  const text = bar > 0 ? `${bar} kırık` : off > 0 ? `${off} toplandı` : `Evde ${home}`;
  return (
    <View
      style={[
        styles.chip,
        bar > 0 ? styles.alarm : styles.golden,
        { height: 20 * k, borderRadius: 10 * k, paddingHorizontal: 8 * k },
      ]}
    >
      <TableText size={10 * k} numberOfLines={1} style={bar > 0 ? styles.alarmText : styles.goldSoft}>
        {text}
      </TableText>
    </View>
  );
}

interface TurnPillProps {
  k: number;
  mine: boolean;
  /**
   * May hold one line break, which splits the text over two lines of the pill.
   */
  label: string;
  /**
   * Already formatted. An empty string leaves the clock out, and so does `mine` being false.
   */
  seconds: string;
  /** If set, the seconds are below the label, which may have two lines. */
  maxWidth?: number;
}

export function TurnPill({ k, mine, label, seconds, maxWidth }: TurnPillProps) {
  // Whether `maxWidth` is given decides the layout, not how large it is, so even 0 would stack the
  // seconds under the label.
  const isStacked = maxWidth !== undefined;
  // Without a line break `second` is undefined and the pill has one line. Anything after a second
  // line break is dropped, because only two parts are taken.
  const [first, second] = label.split('\n');
  // Shared by both lines of the label, which are separate texts and so shrink independently. At
  // `k` 1 a long line may go from size 11 down to 7.7, which is 70 percent.
  const text = { size: 11 * k, adjustsFontSizeToFit: true, minimumFontScale: 0.7, style: { letterSpacing: 0.3 * k } };
  // The row has a fixed height, but the stacked form has none, so that a second line can make the
  // pill taller. The seconds sit outside the pill in both forms.
  return (
    <View style={isStacked ? [styles.stacked, { maxWidth, gap: 2 * k }] : [styles.row, { height: 26 * k, gap: 8 * k }]}>
      <View
        style={[
          styles.turn,
          mine && styles.myTurn,
          {
            minHeight: 24 * k,
            borderRadius: 12 * k,
            paddingHorizontal: (isStacked ? 6 : 10) * k,
            paddingVertical: 2 * k,
          },
        ]}
      >
        <View style={[styles.row, styles.whole, { gap: 6 * k }]}>
          <View
            style={[{ width: 7 * k, height: 7 * k, borderRadius: 4 * k }, mine ? styles.goldDot : styles.paleDot]}
          />
          <View style={styles.shrinks}>
            <TableText {...text}>{first}</TableText>
          </View>
        </View>
        {second ? <TableText {...text}>{second}</TableText> : null}
      </View>
      {mine && seconds ? (
        <TableText size={17 * k} style={styles.digits}>
          {seconds}
        </TableText>
      ) : null}
    </View>
  );
}

interface RollButtonProps {
  onPress: () => void;
  /**
   * Also switches the gradient to dull browns and removes the ring.
   */
  disabled: boolean;
  /**
   * Both sizes are final. Unlike elsewhere here there is no `k`, so a caller that scales its
   * layout must multiply first.
   */
  height?: number;
  width?: number;
  decor: boolean;
}

export function RollButton({ onPress, disabled, height = 48, width = 150, decor }: RollButtonProps) {
  // Used for the outer box and for the gradient, so that the two coincide. Half the height as the
  // radius gives round ends. Icon and text follow the height too: at 48 they get sizes 19 and 16.
  const pillStyle = { width, height, borderRadius: height / 2 };
  // The outer box has an explicit size because the ring fills it absolutely. The ring comes before
  // the button, so it is painted behind it and shows only where it grows past the edge.
  return (
    <View style={pillStyle}>
      {decor && !disabled ? <Halo width={width} height={height} /> : null}
      <MultiTouchButton
        testID="tavla-roll"
        accessibilityRole="button"
        accessibilityLabel="Zar at"
        disabled={disabled}
        onPress={onPress}
        style={({ pressed }) => pressed && styles.pressed}
      >
        <LinearGradient
          colors={disabled ? ['#7A5A3A', '#5E4428'] : ['#FBBF24', '#C2660A']}
          style={[styles.roll, pillStyle]}
        >
          <DiceIcon size={Math.round(0.4 * height)} />
          <TableText size={Math.round(0.34 * height)}>Zar at</TableText>
        </LinearGradient>
      </MultiTouchButton>
    </View>
  );
}

/** A ring that repeatedly expands from the button and fades. */
function Halo({ width, height }: { width: number; height: number }) {
  // The memo keeps the same animation object across renders and builds a new one only when the
  // button changes size, because the scale factors below depend on it.
  const swelling = useMemo(
    () =>
      bakedAnimation(1700, (t) => {
        // Dividing by the width and the height makes the ring grow by the same number of pixels
        // along both axes. At 150 by 48 and full swell the factors are 166/150 and 64/48, so it
        // ends at 166 by 64, which is 8 pixels beyond each side. A single factor would stretch the
        // wide axis much further. Opacity falls from 0.7 to 0 over the same curve.
        const swell = outQuad(t);
        return {
          opacity: 0.7 * (1 - swell),
          transform: [{ scaleX: 1 + (16 / width) * swell }, { scaleY: 1 + (16 / height) * swell }],
        };
      }),
    [width, height],
  );
  return <Animated.View style={[styles.halo, { borderRadius: height / 2 + 4 }, swelling, LOOP_FOREVER_STYLE]} />;
}

interface ScoreRow {
  /**
   * The full name. The table shortens it for display if needed, but still reads it out in full.
   */
  name: string;
  score: number;
  me: boolean;
  /**
   * The colour of the checker beside the name. It is separate from `me`, which selects the
   * highlighted row and the name style.
   */
  ivory: boolean;
}

interface ScoreTableProps {
  k: number;
  round: number;
  target: number;
  /**
   * Pass the same array while nothing has changed, because a new one defeats the memo on the
   * table.
   */
  rows: readonly ScoreRow[];
  /**
   * A final width, not multiplied by `k`.
   */
  width?: number;
}

/** Width that a row without a crown needs besides the name: edges, checker and score. */
const AROUND_NAME_WIDTH = 52;

export const ScoreTable = memo(function ScoreTable({ k, round, target, rows, width = 118 * k }: ScoreTableProps) {
  // Compared with each row's score to place the crown. At 3 to 3 both rows get one, and at 0 to 0
  // neither does, because a crown also needs a score above zero.
  const best = Math.max(...rows.map((row) => row.score));
  // Becomes part of the label of the whole table, which is a single accessible element, so a
  // screen reader gets one sentence instead of separate names and numbers.
  const scores = rows.map(({ name, score }) => `${name} ${score}`).join(', ');
  // At the default width and `k` 1 this leaves 118 - 52 = 66 for the name. A crown takes another
  // 15, its size of 11 and a gap of 4, and then the name has 51. Shrinking the text to 75 percent
  // brings 66 down to 49.5, so a name that just fits still has room beside a crown.
  const maxNameWidth = width - AROUND_NAME_WIDTH * k;
  // The factor 11 is the font size of the name below and must change with it. With 66 available, a
  // name 6 ems wide measures exactly 66 and stays whole, while one of 7 ems measures 77 and is
  // shortened.
  const shownName = (name: string) => (nameWidthInEms(name) * 11 * k > maxNameWidth ? briefRivalName(name, 0) : name);
  return (
    <View
      accessible
      accessibilityLabel={`Puan: ${scores}. El ${round}. Maç ${target} puana`}
      style={[styles.scores, { width, borderRadius: 14 * k, padding: 6 * k, gap: 2 * k }]}
    >
      <View style={[styles.row, styles.spread, { height: 17 * k, paddingHorizontal: 3 * k }]}>
        <TableText size={9.5 * k} style={[styles.gold, { letterSpacing: 1.2 * k }]}>
          PUAN
        </TableText>
        <View style={[styles.round, { borderRadius: 7 * k, paddingHorizontal: 6 * k }]}>
          <TableText size={9 * k}>{`El ${round}`}</TableText>
        </View>
      </View>
      {rows.map(({ name, score, me, ivory }, i) => (
        <View
          key={i}
          style={[
            styles.row,
            me && styles.myRow,
            { height: 19 * k, borderRadius: 6 * k, paddingHorizontal: 4 * k, gap: 4 * k },
          ]}
        >
          <CheckerChip ivory={ivory} size={11 * k} />
          <TableText
            size={11 * k}
            adjustsFontSizeToFit
            minimumFontScale={0.75}
            style={[styles.fills, me ? styles.myName : styles.name]}
          >
            {shownName(name)}
          </TableText>
          {score > 0 && score === best ? <Crown size={11 * k} /> : null}
          <TableText size={13 * k} style={styles.digits}>
            {score}
          </TableText>
        </View>
      ))}
      <View style={[styles.row, styles.middle, { height: 14 * k, gap: 4 * k }]}>
        <Svg width={10 * k} height={10 * k} viewBox="0 0 10 10">
          <Path d="M2 1V9.5M2 1.3H8.6L7 3.4L8.6 5.5H2" fill={TV.gold} stroke={TV.gold} strokeWidth={1.1} />
        </Svg>
        <TableText size={9 * k} adjustsFontSizeToFit style={[styles.goal, { letterSpacing: 0.9 * k }]}>
          {`MAÇ ${target} PUAN`}
        </TableText>
      </View>
    </View>
  );
});

/**
 * The path is drawn in a 12 by 12 box, so `size` alone scales it.
 */
const Crown = ({ size }: { size: number }) => (
  <Svg width={size} height={size} viewBox="0 0 12 12">
    <Path d="M1 3.4L3.6 5.8L6 2L8.4 5.8L11 3.4L10 9.8H2Z" fill={TV.gold} />
  </Svg>
);

/**
 * Screen readers read out `spokenText`. A waiting status has none, because the opponent's plays are announced as they
 * happen.
 */
export type StatusLineContent = { spokenText?: string } & (
  | { kind: 'hint'; left: string; right?: string }
  | { kind: 'wait'; uri?: string | null; gender?: string | null; text: string }
  | { kind: 'warn' | 'info'; text: string }
);

/**
 * An intersection with the union, so that checking `kind` still tells TypeScript which other
 * fields exist.
 */
type StatusPillProps = StatusLineContent & { k: number; decor: boolean };

/** The status line: what to do, who is being waited for, or what has just happened. */
export const StatusPill = memo(function StatusPill(status: StatusPillProps) {
  // Only the common props are taken out. The rest is read through `status`, because the checks on
  // `status.kind` narrow that object.
  const { k, decor } = status;
  // Must stay above the returns for the different kinds. Hooks have to run in the same order on
  // each render, and the kind may change between renders.
  useReadOut(status.spokenText);
  // The frame for all kinds. It comes first in each style array, so the colours and shadow of a
  // kind override it: `warn` and `info` replace the shadow. The height is a minimum, so text that
  // wraps makes the pill taller.
  const shape = [
    styles.status,
    { minHeight: 28 * k, borderRadius: 14 * k, paddingHorizontal: 13 * k, paddingVertical: 4 * k, gap: 7 * k },
  ];
  const size = 11.5 * k;
  // The left text is held to one line and may shrink, so a long hint is cut there and the right
  // part stays readable. The divider appears only together with the right part.
  if (status.kind === 'hint') {
    return (
      <View style={[shape, styles.dark]}>
        <TableText size={size} numberOfLines={1} style={styles.shrinks}>
          {status.left}
        </TableText>
        {status.right ? (
          <>
            <View style={[styles.divider, { height: 12 * k }]} />
            <TableText size={size} style={[styles.gold, styles.heavy]}>
              {status.right}
            </TableText>
          </>
        ) : null}
      </View>
    );
  }
  // The text may take two lines here. With `decor` off the dots are still drawn but told not to
  // move.
  if (status.kind === 'wait') {
    return (
      <View style={[shape, styles.dark]}>
        <Avatar uri={status.uri} gender={status.gender} size={20 * k} />
        <TableText size={size} numberOfLines={2} style={styles.shrinks}>
          {status.text}
        </TableText>
        <WaitDots size={4 * k} color={TV.goldSoft} moves={decor} />
      </View>
    );
  }
  if (status.kind === 'warn') {
    return (
      <View style={[shape, styles.warn]}>
        <TableText size={size} style={styles.warnText}>
          {status.text}
        </TableText>
      </View>
    );
  }
  // Reached by `info`, the one kind left. A new kind that has a `text` would also end up here
  // unless it gets a branch of its own.
  return (
    <View style={styles.whole}>
      <LinearGradient colors={['#FDE68A', '#F0A92B']} style={[shape, styles.info]}>
        <TableText size={size} style={styles.infoText}>
          {status.text}
        </TableText>
      </LinearGradient>
    </View>
  );
});

export const TavlaBackdrop = memo(function TavlaBackdrop() {
  // The prefix keeps gradient ids unique when more than one backdrop is mounted, since ids in a
  // web page are shared by the whole document. `useId` may return punctuation such as colons,
  // which is removed so that the id works inside `url(#...)`: ":r1:" gives "r1wood".
  const id = useId().replace(/\W/g, '');
  // Browsers don't support radial gradients with two radii. So each radial gradient here is a circle, which the SVG
  // stretches to the size of the shape that it fills.
  return (
    <View style={styles.backdrop}>
      <Svg width="100%" height="100%">
        <Defs>
          <SvgGradient id={`${id}wood`} x1="0" y1="0" x2="0" y2="1">
            <Stop offset={0} stopColor="#4A2C15" />
            <Stop offset={0.5} stopColor="#3B2412" />
            <Stop offset={1} stopColor="#27160A" />
          </SvgGradient>
          <RadialGradient id={`${id}light`} cx="50%" cy="50%" r="50%">
            <Stop offset={0} stopColor="#F59E0B" stopOpacity={0.34} />
            <Stop offset={0.6} stopColor="#F59E0B" stopOpacity={0.1} />
            <Stop offset={1} stopColor="#F59E0B" stopOpacity={0} />
          </RadialGradient>
          <RadialGradient id={`${id}shade`} cx="50%" cy="50%" r="50%">
            <Stop offset={0.55} stopColor="#120802" stopOpacity={0} />
            <Stop offset={1} stopColor="#120802" stopOpacity={0.6} />
          </RadialGradient>
        </Defs>
        <Rect width="100%" height="100%" fill={`url(#${id}wood)`} />
        <Ellipse cx="50%" cy="46%" rx="72%" ry="38%" fill={`url(#${id}light)`} />
        <Rect x="-22%" y="-22%" width="144%" height="144%" fill={`url(#${id}shade)`} />
      </Svg>
    </View>
  );
});

const GOLD_LINE = 'rgba(252, 211, 77, 0.28)';

/**
 * Holds what does not depend on `k`; scaled sizes are set inline. In `digits`, tabular numerals
 * give each digit the same width, so a running clock or a changing count does not make its
 * neighbours jitter.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  spread: { justifyContent: 'space-between' },
  middle: { justifyContent: 'center' },
  fills: { flex: 1 },
  shrinks: { flexShrink: 1 },
  digits: { fontWeight: '900', fontVariant: ['tabular-nums'] },
  gold: { color: TV.gold },
  goldSoft: { color: TV.goldSoft },
  heavy: { fontWeight: '900' },
  amber: { color: '#F6D9A6', fontWeight: '600' },
  chip: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1,
    borderColor: GOLD_LINE,
    backgroundColor: 'rgba(20, 10, 3, 0.62)',
  },
  golden: { borderColor: 'rgba(252, 211, 77, 0.42)', backgroundColor: 'rgba(252, 211, 77, 0.14)' },
  alarm: { borderColor: '#FDA4AF', backgroundColor: 'rgba(225, 29, 72, 0.34)' },
  alarmText: { color: '#FFD9DE' },
  stacked: { alignItems: 'center' },
  whole: { maxWidth: '100%' },
  turn: {
    maxWidth: '100%',
    alignItems: 'center',
    justifyContent: 'center',
    flexShrink: 1,
    borderWidth: 1,
    borderColor: 'rgba(255, 247, 234, 0.3)',
    backgroundColor: 'rgba(217, 119, 6, 0.2)',
  },
  myTurn: { borderColor: TV.gold, backgroundColor: 'rgba(252, 211, 77, 0.24)' },
  goldDot: { backgroundColor: TV.gold },
  paleDot: { backgroundColor: 'rgba(255, 247, 234, 0.6)' },
  roll: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 8,
    boxShadow: '0px 5px 12px rgba(0, 0, 0, 0.4)',
  },
  pressed: { opacity: 0.88, transform: [{ scale: 0.97 }] },
  halo: { ...StyleSheet.absoluteFill, borderWidth: 3, borderColor: '#FBBF24', pointerEvents: 'none' },
  scores: { borderWidth: 1, borderColor: GOLD_LINE, backgroundColor: 'rgba(20, 10, 3, 0.62)' },
  round: { backgroundColor: 'rgba(217, 119, 6, 0.75)' },
  myRow: { backgroundColor: 'rgba(252, 211, 77, 0.14)' },
  goal: { flexShrink: 1, color: TV.goldSoft },
  name: { fontWeight: '600' },
  myName: { color: TV.goldSoft, fontWeight: '900' },
  status: {
    maxWidth: '100%',
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    boxShadow: '0px 4px 12px rgba(0, 0, 0, 0.4)',
  },
  dark: { borderWidth: 1, borderColor: GOLD_LINE, backgroundColor: 'rgba(26, 13, 4, 0.94)' },
  divider: { width: 1, backgroundColor: 'rgba(252, 211, 77, 0.45)' },
  warn: {
    borderWidth: 1,
    borderColor: '#F87171',
    backgroundColor: '#FEE2E2',
    boxShadow: '0px 0px 14px rgba(248, 113, 113, 0.55)',
  },
  warnText: { color: '#8F1D1D', textAlign: 'center' },
  info: { boxShadow: '0px 0px 14px rgba(252, 211, 77, 0.5)' },
  infoText: { color: '#4A2A08', textAlign: 'center' },
  backdrop: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
});
