/*
 * Draws the player's way through the ranks in two forms: a compact ladder, and a full journey with
 * a hero card and one step per rank. Both look up the position of the player's rank code in the
 * rank list and compare the other positions with it to tell which ranks have been reached. The
 * journey computes the position and the percent text once and passes them down, so the hero card
 * and the steps agree. The components keep no state of their own.
 */
import { StyleSheet, Text, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { ownPropertyOf } from '../../core/lookup';
import { backAndForthAnimation } from '../../ui/bakedAnimation';
import { FitText } from '../../ui/FitText';
import { RankEmblem } from '../../ui/Rank';
import { type RankMeta, useRankList } from '../../ui/rankList';
import { useScreenActive } from '../../ui/reducedMotion';
import { colors, shadows, spacing } from '../../ui/theme';
import { GrowBar } from '../GrowBar';

/**
 * Colour of the links and lines that belong to ranks the player hasn't reached.
 */
const GREY = '#D5DCE8';

/**
 * Built once and shared by all halos. The first frame has the same opacity as the `glow` style,
 * 0.425, so a halo doesn't jump in brightness when the pulse is switched on.
 */
const PULSE = backAndForthAnimation(
  { opacity: 0.425, transform: [{ scale: 1 }] },
  { opacity: 0.6, transform: [{ scale: 1.1 }] },
  1500,
);

/** A halo that pulses while its screen is focused, unless decorative motion is off. */
function Glow({ color, size }: { color: string; size: number }) {
  const active = useScreenActive();
  // A radius of half the size makes the square a circle: size 132 gives a radius of 66. `glow`
  // positions it absolutely, so it takes up no room beside the emblem it surrounds.
  const disc = { width: size, height: size, borderRadius: size / 2, backgroundColor: color };
  return <Animated.View style={[styles.glow, disc, active && PULSE]} />;
}

/**
 * Only the lower end is limited: 0 becomes 0.04, while 0.5 stays 0.5. Callers have to keep `value`
 * at 1 or below.
 */
const Bar = ({ value, color, delay }: { value: number; color: string; delay?: number }) => (
  // Even an empty bar shows a sliver. The key mounts a new bar for each new value, so it grows from zero.
  <GrowBar key={value} value={Math.max(0.04, value)} colors={[color, '#FFD35E']} delay={delay} style={styles.bar} />
);

/** All ranks in one row. The ones above the player's own are pale. */
export function RankLadder({ current, size = 26 }: { current: string; size?: number }) {
  const ranks = useRankList();
  // `findIndex` returns -1 for a code that isn't in the list. Raising that to 0 shows such a
  // player on the first rank instead of marking every rank as locked.
  const at = Math.max(
    0,
    ranks.findIndex(({ code }) => code === current),
  );
  // The frame is 12 wider than the emblem, and its radius is half of that width. Size 26 gives a
  // 38 by 38 frame with a radius of 19.
  const round = { width: size + 12, height: size + 12, borderRadius: size / 2 + 6 };
  // Each rung but the first begins with a link to the one before it, and those rungs share the
  // spare width equally. With `at` 2 in a list of five, the links at 1 and 2 take the colour of
  // the rank they lead to, and those at 3 and 4 are grey.
  return (
    <View style={styles.ladder}>
      {ranks.map(({ code, color }, index) => (
        <View key={code} style={[styles.rung, index > 0 && styles.flexible]}>
          {index > 0 ? <View style={[styles.link, { backgroundColor: index <= at ? color : GREY }]} /> : null}
          <View style={[styles.round, round, index === at && { borderColor: color }]}>
            <RankEmblem rank={code} size={size} locked={index > at} />
          </View>
        </View>
      ))}
    </View>
  );
}

interface RankJourneyProps {
  /**
   * A rank code, matched against the `code` of each entry in the rank list.
   */
  rank: string;
  /** Progress to the next rank, from 0 to 1. */
  progress: number;
  gamesPlayed: number;
  /**
   * Already a percentage: it is printed as it is, while `progress` is multiplied by 100 first.
   */
  winRate: number;
  /** Short texts about the ranks, by the rank's code. */
  notes: Readonly<Record<string, string>>;
}

/** The player's progress through the ranks. */
export function RankJourney({ rank, progress, gamesPlayed, winRate, notes }: RankJourneyProps) {
  const ranks = useRankList();
  // The same fallback as in the ladder, so both mark the same rank. It also keeps the index from
  // being negative, which the lookup of `current` relies on.
  const at = Math.max(
    0,
    ranks.findIndex(({ code }) => code === rank),
  );
  const current = ranks[at];
  // Undefined on the highest rank. The hero card then shows a closing message in place of the bar.
  const next = ranks[at + 1];
  // Turkish puts the percent sign before the number, so 0.426 becomes “%43”.
  const percent = `%${Math.round(progress * 100)}`;
  // `isLast` compares the entry's own `index` with the length of the list, so those indexes must
  // count from 0 in list order. `at` is a position in the same list, and the steps compare the two
  // directly.
  return (
    <View style={styles.journey}>
      <View style={styles.hero}>
        <View style={styles.emblem}>
          <Glow color={current.color} size={132} />
          <RankEmblem rank={rank} size={104} />
        </View>
        <Text style={styles.kicker}>ŞU ANKİ RÜTBEN</Text>
        <Text accessibilityRole="header" style={styles.rank}>
          {current.label || rank}
        </Text>
        <Text style={styles.muted}>{`${gamesPlayed} oyun · %${winRate} galibiyet`}</Text>
        {next ? (
          <View style={styles.wide}>
            <View style={styles.between}>
              <Text style={styles.next}>{`Sonraki: ${next.label}`}</Text>
              <Text style={styles.percent}>{percent}</Text>
            </View>
            <Bar value={progress} color={current.color} />
          </View>
        ) : (
          <Text style={styles.next}>Zirvedesin! 👑</Text>
        )}
        <RankLadder current={rank} size={30} />
      </View>
      <Text accessibilityRole="header" style={styles.section}>
        Rütbe yolu
      </Text>
      <View>
        {ranks.map((meta) => (
          <Step
            key={meta.code}
            meta={meta}
            at={at}
            isLast={meta.index === ranks.length - 1}
            note={ownPropertyOf(notes, meta.code)}
            progress={progress}
            percent={percent}
          />
        ))}
      </View>
    </View>
  );
}

interface StepProps {
  meta: RankMeta;
  /** Index of the player's own rank. */
  at: number;
  isLast: boolean;
  /**
   * Shown on passed and locked ranks; the current rank has a fixed text instead.
   */
  note?: string;
  /**
   * Affects the current rank's step only, though every step receives it.
   */
  progress: number;
  percent: string;
}

function Step({ meta: { code, label, color, index }, at, isLast, note, progress, percent }: StepProps) {
  // Exactly one of these three flags is true, because they compare the same two numbers. With `at`
  // 2 in a list of five, steps 0 and 1 are passed, 2 is current, and 3 and 4 are locked.
  const isCurrent = index === at;
  const isPassed = index < at;
  const locked = index > at;
  // The order matters: being current wins over the note, and the note wins over the general texts.
  // An empty note counts as missing because of `||`.
  const text = isCurrent ? 'Şu anda bu rütbedesin' : note || (isPassed ? 'Geride bıraktın' : 'Kazandıkça açılır');
  // The line below a stop belongs to that stop, so it has the rank's colour once the rank is
  // reached, and the last step has none. It stretches to the full height of the row, including the
  // card's bottom margin, and so meets the next stop. The bar is left out at full progress, which
  // covers a player on the highest rank.
  return (
    <View style={styles.step}>
      <View style={styles.rail}>
        <View style={styles.stop}>
          {isCurrent ? <Glow color={color} size={82} /> : null}
          <View style={[styles.circle, locked && styles.pale, isCurrent && { borderColor: color }]}>
            <RankEmblem rank={code} size={50} locked={locked} />
          </View>
          {isPassed ? <Text style={[styles.badge, { backgroundColor: color }]}>✓</Text> : null}
          {locked ? <Text style={[styles.badge, styles.lock]}>🔒</Text> : null}
        </View>
        {isLast ? null : <View style={[styles.line, { backgroundColor: locked ? GREY : color }]} />}
      </View>
      <View style={[styles.card, isCurrent && [styles.currentCard, { borderColor: color }]]}>
        <View style={styles.between}>
          <Text style={[styles.number, { color: locked ? colors.textLight : color }]}>{`RÜTBE ${index + 1}`}</Text>
          {isCurrent ? <Text style={[styles.you, { backgroundColor: color }]}>SEN</Text> : null}
          {isPassed ? <Text style={[styles.done, { color }]}>Tamamlandı</Text> : null}
        </View>
        <Text style={[styles.label, locked && styles.paleText]}>{label}</Text>
        <Text style={styles.muted}>{text}</Text>
        {isCurrent && progress < 1 ? (
          <View style={styles.barRow}>
            <View style={styles.flexible}>
              <Bar value={progress} color={color} delay={250} />
            </View>
            <FitText style={styles.percent}>{percent}</FitText>
          </View>
        ) : null}
      </View>
    </View>
  );
}

/**
 * `round` and `card` have transparent borders so that colouring the border of the current rank
 * doesn't change any sizes. `badge` and `you` are texts with a background, and need `overflow:
 * 'hidden'` for their rounded corners to show on iOS. `tabular-nums` gives all digits the same
 * width.
 */
const styles = StyleSheet.create({
  flexible: { flex: 1 },
  journey: { gap: spacing.lg },
  hero: {
    alignItems: 'center',
    gap: 4,
    padding: spacing.lg,
    borderRadius: 26,
    backgroundColor: colors.surface,
    ...shadows.soft,
  },
  emblem: { width: 150, height: 150, alignItems: 'center', justifyContent: 'center' },
  glow: { position: 'absolute', opacity: 0.425, pointerEvents: 'none' },
  kicker: { color: colors.textMuted, fontSize: 11, lineHeight: 15, fontWeight: '800', letterSpacing: 1 },
  rank: { color: colors.text, fontSize: 26, lineHeight: 33, fontWeight: '900' },
  muted: { color: colors.textMuted, fontSize: 13, lineHeight: 18 },
  wide: { alignSelf: 'stretch', gap: 6, marginTop: spacing.md },
  between: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', gap: 8 },
  next: { color: colors.text, fontSize: 13.5, lineHeight: 19, fontWeight: '700' },
  percent: { color: colors.text, fontSize: 13.5, lineHeight: 19, fontWeight: '800', fontVariant: ['tabular-nums'] },
  bar: { height: 9, backgroundColor: '#E9EDF4' },
  ladder: { alignSelf: 'stretch', flexDirection: 'row', marginTop: spacing.lg },
  rung: { flexDirection: 'row', alignItems: 'center' },
  link: { flex: 1, height: 3 },
  round: {
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 2,
    borderColor: 'transparent',
    backgroundColor: colors.bgMint,
  },
  section: { color: colors.text, fontSize: 18, lineHeight: 24, fontWeight: '800' },
  step: { flexDirection: 'row', gap: spacing.md },
  rail: { width: 72, alignItems: 'center' },
  stop: { width: 72, height: 72, alignItems: 'center', justifyContent: 'center' },
  circle: {
    width: 68,
    height: 68,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 34,
    borderWidth: 3,
    borderColor: '#FFFFFF',
    backgroundColor: '#FFFFFF',
  },
  pale: { backgroundColor: '#EEF1F7' },
  badge: {
    position: 'absolute',
    right: 0,
    bottom: 0,
    width: 24,
    height: 24,
    borderRadius: 12,
    borderWidth: 2,
    borderColor: '#FFFFFF',
    overflow: 'hidden',
    color: '#FFFFFF',
    fontSize: 12,
    lineHeight: 20,
    fontWeight: '900',
    textAlign: 'center',
  },
  lock: { fontSize: 10, backgroundColor: colors.border },
  line: { flex: 1, width: 3, minHeight: 14, borderRadius: 2 },
  card: {
    flex: 1,
    marginBottom: spacing.md,
    padding: 14,
    borderRadius: 20,
    borderWidth: 1.5,
    borderColor: 'transparent',
    backgroundColor: colors.surface,
    ...shadows.soft,
  },
  currentCard: shadows.card,
  number: { fontSize: 11, lineHeight: 18, fontWeight: '800', letterSpacing: 0.6 },
  you: {
    paddingHorizontal: 8,
    borderRadius: 9,
    overflow: 'hidden',
    color: '#FFFFFF',
    fontSize: 10,
    lineHeight: 18,
    fontWeight: '900',
  },
  done: { fontSize: 11.5, lineHeight: 18, fontWeight: '700' },
  label: { color: colors.text, fontSize: 17, lineHeight: 23, fontWeight: '800' },
  paleText: { color: colors.textLight },
  barRow: { flexDirection: 'row', alignItems: 'center', gap: 10, marginTop: 8 },
});
