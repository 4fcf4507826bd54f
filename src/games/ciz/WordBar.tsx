/*
 * Shows a player the time left, the word or its mask, and the hint button, and provides the
 * matching announcements for screen readers. The bar first works out how much width the tiles may
 * take, lets `maskLayout` split the mask into lines, and then decides where the letter count fits.
 * When there is no mask, a status text takes the place of the tiles. The texts are derived from
 * the view by small helpers, some of which the bar and the read-out hook share, so what is seen
 * and what is heard agree. Asking for a hint is left to the caller.
 */
import { memo } from 'react';
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import Svg, { Circle } from 'react-native-svg';
import { upperTr } from '../../core/turkish';
import { useDeadline } from '../../table/match/countdown';
import { TableText } from '../../table/match/tableText';
import { formatSpokenTimeLeft } from '../../ui/format';
import { MultiTouchButton } from '../../ui/MultiTouchButton';
import { useReadOut } from '../../ui/useReadOut';
import { LineText } from '../social/LineText';
import { CizIcon } from './CizIcon';
import { maskLayout } from './layout';
import { CIZ_TABLE_COLORS, cizTableStyles } from './look';
import { CIZ_CHOOSE_MS, CIZ_REVEAL_MS } from './rules/match';
import type { CizView } from './rules/view';

/** Returns the full length of the phase in milliseconds. */
export function phaseTotal({ phase, drawMs }: Pick<CizView, 'phase' | 'drawMs'>): number {
  // Only the drawing phase has a length that comes from the view. `over` has length 0, so anyone
  // dividing by the result has to check for that first, as `CizTimer` does.
  return { choose: CIZ_CHOOSE_MS, draw: drawMs, reveal: CIZ_REVEAL_MS, over: 0 }[phase];
}

/**
 * Used for the drawing of the ring and also subtracted from the width available to the tiles.
 */
const RING_SIZE = 44;
/**
 * With a stroke of 4, the ring reaches 19 + 2 = 21 from the centre, which stays inside the half
 * size of 22.
 */
const RADIUS = 19;
/**
 * About 119.4. The arc is one dash of this length times the fraction, followed by a gap of the
 * full length, so the dash can't repeat on the circle. At half time the dash is about 59.7.
 */
const CIRCUMFERENCE = 2 * Math.PI * RADIUS;
/** Fraction of the drawing time below which the timer turns red */
const LATE_FRACTION = 0.25;

export const CizTimer = memo(function CizTimer({ view }: { view: CizView }) {
  const left = useDeadline(view.phaseEnd, view.serverNow);
  const total = phaseTotal(view);
  // No deadline or a phase of length 0 gives an empty ring instead of a division by zero. The cap
  // at 1 covers a remaining time that is longer than the phase.
  const fraction = left === null || total === 0 ? 0 : Math.min(1, left / total);
  // Rounded up, so 1 ms still shows as 1 and the number reaches 0 only when no time is left.
  const seconds = Math.ceil((left ?? 0) / 1000);
  // With 80,000 ms to draw, the fraction at 20,000 ms is exactly 0.25 and the timer isn't red yet;
  // at 19,999 ms it is. Other phases don't turn red.
  const isLate = view.phase === 'draw' && fraction < LATE_FRACTION;
  // The arc is left out at fraction 0, because a dash of length zero with round caps would still
  // paint a dot.
  return (
    <View
      accessible
      accessibilityLabel={left === null ? 'Süre yok' : formatSpokenTimeLeft(left)}
      style={[cizTableStyles.centred, styles.ring]}
    >
      <Svg width={RING_SIZE} height={RING_SIZE} style={styles.arc}>
        <Circle
          cx={RING_SIZE / 2}
          cy={RING_SIZE / 2}
          r={RADIUS}
          fill={CIZ_TABLE_COLORS.mist}
          stroke={CIZ_TABLE_COLORS.line}
          strokeWidth={4}
        />
        {fraction > 0 ? (
          <Circle
            cx={RING_SIZE / 2}
            cy={RING_SIZE / 2}
            r={RADIUS}
            fill="none"
            stroke={isLate ? CIZ_TABLE_COLORS.red : CIZ_TABLE_COLORS.teal}
            strokeWidth={4}
            strokeLinecap="round"
            strokeDasharray={[CIRCUMFERENCE * fraction, CIRCUMFERENCE]}
          />
        ) : null}
      </Svg>
      <TableText
        size={14}
        style={[
          cizTableStyles.heavy,
          cizTableStyles.digits,
          { color: isLate ? CIZ_TABLE_COLORS.red : CIZ_TABLE_COLORS.navy },
        ]}
      >
        {left === null ? '–' : `${seconds}`}
      </TableText>
    </View>
  );
});

interface CizWordBarProps {
  view: CizView;
  /**
   * Outer width of the bar, including its padding.
   */
  width: number;
  drawerName: string;
  /**
   * False dims and disables the button but doesn't remove it. `hintBusy` disables it too, but
   * shows a spinner instead of dimming it.
   */
  canHint: boolean;
  /** The request for a letter is in flight. */
  hintBusy: boolean;
  onHint: () => void;
}

/**
 * `PADDING`, `PART_GAP` and `HINT_W` are used both in the styles and in the calculation of
 * `maxWidth`. Hard-coding one of them in a style would let the tiles be laid out for a width they
 * don't have.
 */
const PADDING = 7;
const PART_GAP = 10;
const HINT_W = 76;

/** The timer, the word as far as the viewer may read it, and the hint button */
export const CizWordBar = memo(function CizWordBar(props: CizWordBarProps) {
  const { view, width, drawerName, canHint, hintBusy, onHint } = props;
  const { phase, isDrawer, word, mask, letters, hintUsed } = view;
  // Undefined if the viewer has no entry in `players`. Such a viewer gets no hint button, though
  // its space is still reserved.
  const me = view.players[view.me];
  const showsHint = phase === 'draw' && !isDrawer && me !== undefined && !me.guessed && !me.left;
  // The hint button's space stays reserved after the player has found the word. Otherwise the letter tiles could grow
  // and, in portrait, move the canvas below.
  const maxWidth = width - 2 * PADDING - RING_SIZE - 2 * PART_GAP - (isDrawer ? 0 : HINT_W + 8);

  // `lines` is nested three deep: lines, then the words in a line, then the characters of a word.
  // At a bar width of 360, `maxWidth` is 360 - 14 - 44 - 20 = 282 for the drawer and 84 less, 198,
  // for everyone else.
  const { tile, gap, lines } = maskLayout(mask, maxWidth);
  // The count goes beside the tiles only if they form a single line with room to spare. Otherwise
  // it moves into the label above, and only while the word is still hidden from the viewer.
  const isCountBeside = lines.length === 1 && lineWidth(lines[0], tile, gap) + COUNT_W <= maxWidth;
  const isCountAbove = !isCountBeside && letters > 0 && word === null && mask.length > 0;
  return (
    <View style={[cizTableStyles.card, styles.bar]}>
      <CizTimer view={view} />
      <View style={styles.middle}>
        <LineText size={10} style={[styles.label, me?.guessed && phase === 'draw' && styles.found]}>
          {labelOf(view)}
          {isCountAbove ? ` · ${letters} HARF` : ''}
        </LineText>
        {mask.length > 0 ? (
          <View
            accessible
            accessibilityLabel={[describeWord(view), ...(word === null ? openLetters(mask) : [])].join(', ')}
            style={styles.lines}
          >
            {lines.map((line, i) => (
              <View key={i} style={[cizTableStyles.row, { gap }]}>
                {line.map((letterTiles, j) => (
                  <View key={j} style={[cizTableStyles.row, { gap, marginLeft: j > 0 ? tile / 2 + gap : 0 }]}>
                    {letterTiles.map((char, k) => (
                      <Tile key={k} char={char} size={tile} known={word !== null} />
                    ))}
                  </View>
                ))}
                {isCountBeside && letters > 0 ? (
                  <LineText size={11} style={styles.count}>
                    ({letters} harf)
                  </LineText>
                ) : null}
              </View>
            ))}
          </View>
        ) : (
          <LineText size={14} adjustsFontSizeToFit minimumFontScale={0.75} style={styles.news}>
            {statusText(view, drawerName)}
          </LineText>
        )}
      </View>
      {showsHint ? (
        <MultiTouchButton
          accessibilityRole="button"
          accessibilityLabel={hintUsed ? 'İpucunu kullandın' : 'İpucu: bir harf aç'}
          accessibilityHint="Kendine bir harf açar; bu çizimde alacağın puan yarıya iner"
          aria-disabled={!canHint}
          disabled={!canHint || hintBusy}
          onPress={onHint}
          style={({ pressed }) => [
            cizTableStyles.centred,
            styles.hint,
            !canHint && styles.spent,
            pressed && cizTableStyles.pressed,
          ]}
        >
          {hintBusy ? (
            <ActivityIndicator size="small" color={CIZ_TABLE_COLORS.gold} />
          ) : (
            <CizIcon name="bulb" size={17} color={CIZ_TABLE_COLORS.gold} />
          )}
          <View>
            <TableText size={12.5} style={styles.hintText}>
              {hintUsed ? 'Alındı' : 'İpucu'}
            </TableText>
            <TableText size={10} style={styles.hintText}>
              ½ puan
            </TableText>
          </View>
        </MultiTouchButton>
      ) : null}
    </View>
  );
});

/** Width of "(12 harf)" beside the tiles */
const COUNT_W = 58;

/**
 * Must match the spacing in the bar: a new word is set off by `tile / 2 + gap` on top of the row's
 * own gap. Words of 3 and 2 letters with tile 20 and gap 2 give 5 * 22 + 12 = 122. That includes
 * one gap after the last tile, the one in front of the count.
 */
const lineWidth = (line: readonly string[][], tile: number, gap: number) =>
  line.flat().length * (tile + gap) + (line.length - 1) * (tile / 2 + gap);

/** Describes the word, as in "10 harfli kelime, 6 + 4", or names it if the viewer knows it. */
function describeWord({ word, mask, letters }: CizView): string {
  if (word !== null) return `Kelime: ${word}`;
  // The mask holds a space between words. Opened letters replace underscores one for one, so the
  // part lengths don't change during a drawing. Spreading a part counts whole characters instead
  // of UTF-16 units.
  const words = mask.join('').split(' ');
  const gap = words.length > 1 ? `, ${words.map((part) => [...part].length).join(' + ')}` : '';
  return `${letters} harfli kelime${gap}`;
}

/**
 * Spaces are removed before numbering, so positions run on across words: in `_ _`, space, `a`, the
 * open letter is announced as the third.
 */
const openLetters = (mask: readonly string[]) =>
  mask.filter((char) => char !== ' ').flatMap((char, i) => (char === '_' ? [] : `${i + 1}. harf ${upperTr(char)}`));

/**
 * Reads out who is picking a word, then the number of its letters and each letter that opens. The drawer hears the word
 * itself. Not part of the word bar, because the bar can be hidden while the keyboard is open.
 */
export function useWordReadOut(view: CizView, drawerName: string): void {
  const { phase, isDrawer, word, mask } = view;
  // For a guesser who already knows the word this is false, not a text. The text names the number
  // of letters but not the open ones, so a newly opened letter changes only the second read-out
  // below.
  const drawText = isDrawer ? describeWord(view) : word === null && `${drawerName} çiziyor, ${describeWord(view)}`;
  useReadOut(phase === 'draw' ? drawText : phase === 'choose' && statusText(view, drawerName));
  // Repeats the letters that opened earlier: players guess from all of them together.
  useReadOut(word === null && openLetters(mask).join(', '));
}

/**
 * The order matters: the drawer is checked first, and "BİLDİN!" applies only during the drawing,
 * so at the reveal everyone gets the same label. The last label also covers the choosing phase,
 * for the drawer too.
 */
function labelOf({ phase, isDrawer, players, me }: CizView): string {
  if (phase === 'draw' && isDrawer) return 'KELİMEN';
  if (phase === 'draw' && players[me]?.guessed) return 'BİLDİN!';
  if (phase === 'reveal') return 'KELİME BUYDU';
  return phase === 'over' ? 'OYUN BİTTİ' : 'GİZLİ KELİME';
}

function statusText({ phase, isDrawer }: CizView, drawerName: string): string {
  if (phase === 'choose') return isDrawer ? 'Çizeceğin kelimeyi seç' : `${drawerName} kelime seçiyor…`;
  // The waiting text covers a drawing or reveal phase for which the view has no mask.
  return phase === 'over' ? 'Sonuçlar hazır' : 'Bekleniyor…';
}

/**
 * All props are plain values, so `memo` redraws a tile only when its own letter, size or state
 * changes, not whenever the view does. An underscore leaves the tile empty.
 */
const Tile = memo(function Tile({ char, size, known }: { char: string; size: number; known: boolean }) {
  const box = { width: size, height: size + 2, borderBottomWidth: size < 16 ? 2 : 3 };
  // A tile of 20 gets font size 13 (13.2 rounded) and line height 17 (16.9 rounded up), which fits
  // into the 19 left of its height of 22 after the bottom border of 3.
  const fontSize = Math.round(0.66 * size);
  return (
    <View style={[cizTableStyles.centred, styles.tile, box, known && styles.known]}>
      {char === '_' ? null : (
        <TableText
          size={fontSize}
          style={[cizTableStyles.heavy, { color: CIZ_TABLE_COLORS.navy, lineHeight: Math.ceil(1.3 * fontSize) }]}
        >
          {upperTr(char)}
        </TableText>
      )}
    </View>
  );
});

/**
 * `arc` is positioned absolutely so that the seconds are centred over the ring instead of being
 * placed after it. `known` has to follow `tile` in the style list, because it overrides the same
 * two colours.
 */
const styles = StyleSheet.create({
  bar: {
    minHeight: 54,
    flexDirection: 'row',
    alignItems: 'center',
    gap: PART_GAP,
    paddingHorizontal: PADDING,
    paddingVertical: 4,
  },
  ring: { width: RING_SIZE, height: RING_SIZE },
  // The arc starts at twelve o'clock.
  arc: { position: 'absolute', transform: [{ rotate: '-90deg' }] },
  middle: { flex: 1, gap: 3 },
  label: { color: CIZ_TABLE_COLORS.teal, letterSpacing: 0.5 },
  found: { color: CIZ_TABLE_COLORS.green },
  lines: { gap: 3 },
  count: { marginLeft: 2, color: CIZ_TABLE_COLORS.grey },
  news: { color: CIZ_TABLE_COLORS.navy },
  tile: { borderRadius: 4, borderColor: CIZ_TABLE_COLORS.faint, backgroundColor: CIZ_TABLE_COLORS.ground },
  known: { borderColor: CIZ_TABLE_COLORS.teal, backgroundColor: CIZ_TABLE_COLORS.pale },
  hint: {
    minWidth: HINT_W,
    height: 44,
    flexDirection: 'row',
    gap: 4,
    paddingHorizontal: 8,
    borderRadius: 13,
    borderWidth: 1,
    borderColor: '#FCD34D',
    backgroundColor: '#FEF3C7',
  },
  spent: { opacity: 0.5 },
  hintText: { color: CIZ_TABLE_COLORS.gold },
});
