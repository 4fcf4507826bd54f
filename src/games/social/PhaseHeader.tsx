/*
 * Draws the header card of a phase: icon, tag, title, clock and a progress bar along the bottom
 * edge. It runs no timer of its own; the clock and the bar change when the parent passes a new
 * `leftMs`. Tone and `compact` together select the sizes, and `Clock` receives that choice, so the
 * card and its clock stay in proportion.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { TableText } from '../../table/match/tableText';
import { AppGradient } from '../../ui/AppGradient';
import { backAndForthAnimation } from '../../ui/bakedAnimation';
import { clamp01 } from '../../ui/easing';
import { formatSpokenTimeLeft } from '../../ui/format';
import { useDecorReduced } from '../../ui/reducedMotion';
import { ClockIcon } from './icons';
import { LineText } from './LineText';
import type { SocialTone } from './tones';

const URGENT_MS = 10_000;
const DIAGONAL = { start: { x: 0.1, y: 0 }, end: { x: 0.9, y: 1 } };
const HORIZONTAL = { start: { x: 0, y: 0 }, end: { x: 1, y: 0 } };

/**
 * Negative times count as 0, and any started second counts in full: 1 ms gives 1.
 */
const secondsOf = (ms: number) => Math.max(0, Math.ceil(ms / 1000));

/** Formats a time as "01:02". Rounds up, so "00:00" means that no time is left. */
export function clockText(ms: number | null | undefined): string {
  if (ms === null || ms === undefined) return '';
  const seconds = secondsOf(ms);
  // Minutes aren't split into hours: 61_000 ms gives "01:01", 3_600_000 ms gives "60:00".
  return [Math.floor(seconds / 60), seconds % 60].map((part) => String(part).padStart(2, '0')).join(':');
}

interface PhaseHeaderProps {
  tone: SocialTone;
  scale?: number;
  icon: ReactNode;
  iconColors: readonly string[];
  tag: string;
  title: string;
  /**
   * Appears only in the large header, which is dark and not compact.
   */
  hint?: string;
  /** Time left in the phase, or in a step of it; absent if there is no limit */
  leftMs?: number | null;
  /**
   * Without it, or at 0, there is no progress bar, which also avoids a division by zero. If only
   * `leftMs` is missing, the bar is drawn empty.
   */
  totalMs?: number | null;
  /** For the landscape layout */
  compact?: boolean;
  /** Leaves out the icon: the texts and the clock need the whole width. */
  narrow?: boolean;
}

/** Shows the table's current phase and the time left. */
export function PhaseHeader(props: PhaseHeaderProps) {
  const {
    tone,
    scale = 1,
    icon,
    iconColors,
    tag,
    title,
    hint,
    leftMs,
    totalMs,
    compact = false,
    narrow = false,
  } = props;
  // The dark full header is large and the light compact one small. The other two share the middle
  // sizes, so the icon measures 44, 34 or 28 at scale 1.
  const large = tone.dark && !compact;
  const small = !tone.dark && compact;
  const iconSize = (large ? 44 : small ? 28 : 34) * scale;
  /**
   * Whether the title is smaller and may take two lines. In the light header, it can say who asks whom, which may be
   * too long for one line.
   */
  const wraps = !tone.dark && title.length > (compact ? 11 : 22);
  // `wraps` requires the light tone and `large` the dark one, so they never hold together. In a
  // compact light header, 11 characters still get the big single line and 12 switch to the small
  // type.
  const titleSize = large ? 18 : wraps ? 11 : 15;
  const titleLine = large ? 21 : wraps ? 12 : 18;
  // The height is fixed, so the text has to fit. At scale 1, a wrapped light title needs 14 for
  // the tag, 2 × 12 for its lines and 5 for the margin: 43 of the 46 inside the borders. Check
  // this sum before enlarging any of them.
  const card = {
    height: (large ? 68 : tone.dark ? 54 : 48) * scale,
    borderRadius: (tone.dark ? 20 : 16) * scale,
    paddingHorizontal: (small ? 8 : 12) * scale,
    gap: (small ? 7 : 10) * scale,
    backgroundColor: tone.card,
    borderColor: tone.cardBorder,
    boxShadow: tone.dark ? '0 6px 16px rgba(0,0,0,0.35)' : '0 4px 12px rgba(27,42,74,0.08)',
  };
  // With 9000 of 90_000 ms left, the bar at the bottom takes 10% of the width. The card clips its
  // content, which keeps the bar within the rounded corners.
  return (
    <View style={[styles.card, card]}>
      {narrow ? null : (
        <AppGradient
          colors={iconColors}
          {...DIAGONAL}
          style={[styles.centred, { width: iconSize, height: iconSize, borderRadius: iconSize / 2 }]}
        >
          {icon}
        </AppGradient>
      )}
      {/* Two lines are higher than one, so they move up to stay clear of the progress bar. */}
      <View style={[styles.texts, wraps && { marginBottom: 5 * scale }]}>
        <LineText
          size={(tone.dark ? 10.5 : 10) * scale}
          adjustsFontSizeToFit
          style={[styles.tag, { color: tone.tag }, narrow && styles.dense]}
        >
          {tag}
        </LineText>
        <TableText
          size={titleSize * scale}
          numberOfLines={wraps ? 2 : 1}
          style={[styles.heavy, { color: tone.text, lineHeight: titleLine * scale }]}
        >
          {title}
        </TableText>
        {large && hint ? (
          <LineText size={11.5 * scale} adjustsFontSizeToFit style={[styles.hint, { color: tone.sub }]}>
            {hint}
          </LineText>
        ) : null}
      </View>
      {leftMs === null || leftMs === undefined ? null : (
        <Clock tone={tone} scale={scale} leftMs={leftMs} large={large} small={small} />
      )}
      {totalMs ? (
        <View style={[styles.track, { backgroundColor: tone.progressTrack }]}>
          <AppGradient
            colors={tone.progress}
            {...HORIZONTAL}
            style={[styles.progress, { width: `${100 * clamp01((leftMs ?? 0) / totalMs)}%` }]}
          />
        </View>
      ) : null}
    </View>
  );
}

interface ClockProps {
  tone: SocialTone;
  scale: number;
  leftMs: number;
  large: boolean;
  small: boolean;
}

/**
 * The dark tone shows bare digits, with a caption if large; the light tone puts them in a glowing
 * pill.
 */
function Clock({ tone, scale, leftMs, large, small }: ClockProps) {
  // Inclusive, so the colours change as soon as the clock reads "00:10".
  const urgent = leftMs <= URGENT_MS;
  // Spread on the outer view of either variant, so a screen reader gets one spoken phrase instead
  // of separate digits and caption.
  const spokenProps = { accessible: true, accessibilityLabel: formatSpokenTimeLeft(leftMs) };
  if (tone.dark) {
    return (
      <View {...spokenProps} style={styles.digits}>
        <TableText
          size={(large ? 28 : 22) * scale}
          style={[styles.time, { color: urgent ? '#FB7185' : tone.timer, lineHeight: (large ? 30 : 24) * scale }]}
        >
          {clockText(leftMs)}
        </TableText>
        {large ? (
          <TableText size={9.5 * scale} style={[styles.hint, { color: tone.sub }]}>
            kalan süre
          </TableText>
        ) : null}
      </View>
    );
  }
  const pill = {
    height: (small ? 28 : 36) * scale,
    borderRadius: 12 * scale,
    paddingHorizontal: (small ? 7 : 10) * scale,
    gap: 5 * scale,
    backgroundColor: urgent ? '#FEF2F2' : tone.timerBg,
    borderColor: urgent ? '#FCA5A5' : tone.timerBorder,
  };
  // `Glow` comes first to be painted behind the icon and the digits. It needs the pill's own
  // radius to match its corners.
  return (
    <View {...spokenProps} style={[styles.pill, pill]}>
      <Glow radius={12 * scale} />
      {small ? null : <ClockIcon size={15 * scale} color={urgent ? '#DC2626' : '#4F46E5'} />}
      <TableText size={(small ? 14 : 20) * scale} style={[styles.time, { color: urgent ? '#DC2626' : tone.timer }]}>
        {clockText(leftMs)}
      </TableText>
    </View>
  );
}

/**
 * Built once at module level, so a render with a new time reuses the same animation object.
 */
const GLOW = backAndForthAnimation({ opacity: 0 }, { opacity: 1 }, 1000);

/**
 * The hook runs on every render, before the choice, so the order of hooks stays the same.
 */
const Glow = ({ radius }: { radius: number }) =>
  useDecorReduced() ? null : <Animated.View style={[styles.glow, { borderRadius: radius }, GLOW]} />;

/**
 * `tabular-nums` gives digits equal width, so the clock doesn't shift as it counts. `track` is
 * positioned absolutely and takes no space in the row. `minWidth: 0` lets long texts shrink
 * instead of pushing the clock out.
 */
const styles = StyleSheet.create({
  card: { flexDirection: 'row', alignItems: 'center', overflow: 'hidden', borderWidth: 1 },
  centred: { alignItems: 'center', justifyContent: 'center' },
  texts: { flex: 1, minWidth: 0 },
  tag: { fontWeight: '900', letterSpacing: 1.2 },
  dense: { letterSpacing: 0.3 },
  heavy: { fontWeight: '900' },
  hint: { fontWeight: '600' },
  digits: { alignItems: 'flex-end' },
  time: { fontWeight: '900', fontVariant: ['tabular-nums'] },
  pill: { flexDirection: 'row', alignItems: 'center', borderWidth: 1 },
  glow: { ...StyleSheet.absoluteFill, backgroundColor: 'rgba(99,102,241,0.18)' },
  track: { position: 'absolute', left: 0, right: 0, bottom: 0, height: 3 },
  progress: { height: 3, borderTopRightRadius: 2, borderBottomRightRadius: 2 },
});
