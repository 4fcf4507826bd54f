import { memo, useDeferredValue, useEffect, useRef, useState } from 'react';
import { ActivityIndicator, ScrollView, StyleSheet, useWindowDimensions, View } from 'react-native';
import { type GameSessionState, useGameSession } from '../../core/service/gameSession';
import { AnimatedBalance } from '../../ui/AnimatedBalance';
import { AppModal } from '../../ui/AppModal';
import { Avatar } from '../../ui/Avatar';
import { MAX_BOXED_TEXT_FONT_SCALE, Text } from '../../ui/boxedText';
import { AnimatedCoin } from '../../ui/Coin';
import { hasTwoColumns, isShortWindow } from '../../ui/column';
import { FitText } from '../../ui/FitText';
import { formatChips } from '../../ui/format';
import { MultiTouchButton } from '../../ui/MultiTouchButton';
import { useCanCoverScreen } from '../../ui/overlays';
import { useDecorReduced } from '../../ui/reducedMotion';
import { textColorOn } from '../../ui/textColorOn';
import { colors } from '../../ui/theme';
import { useReadOut } from '../../ui/useReadOut';
import { CallPill } from '../../voice/CallPill';
import { isCallFullScreen, isCallMinimized, useCallStore } from '../../voice/callStore';
import { END_HEADING_OVERLAP, EndHeading, FadeInLater, RenderLater, useSeatFaceLookup } from './EndHeading';
import { outcomeForSeat } from './scoreRows';
import { nameWidthInEms } from './seatNames';

export interface MatchEndRowData {
  /** Shown instead of the row's position in the list. */
  rank?: number | string;
  name: string;
  value: string;
  win?: boolean;
  /** The player's own row. */
  me?: boolean;
  /** Seats whose avatars are shown beside the name. */
  seats?: readonly number[];
}

interface MatchEndCardProps {
  /** Replaces the default heading, such as "Kazandın!". */
  title?: string;
  subtitle?: string;
  rows?: readonly MatchEndRowData[];
  /**
   * Whether players on the same side have separate rows. Then the rows get no medals, because nobody is ranked above
   * another player on the same side.
   */
  sides?: boolean;
  onLobby: () => void;
  onClose: () => void;
  /** The game's colour. */
  accent?: string;
}

const NAVY = colors.primaryDark;
const GREY = colors.textMuted;
const CORAL = colors.primary;

export function outcomeHeading(outcome: unknown, accent: string = CORAL) {
  if (outcome === 'win') return { ground: accent, text: 'Kazandın!' };
  if (outcome === 'draw') return { ground: GREY, text: 'Berabere' };
  return { ground: NAVY, text: 'Kaybettin' };
}

interface PayoutLine {
  text: string;
  color: string;
  /** Chips won. */
  prize?: number;
}

const prizeText = (chips: number) => `+${formatChips(chips)} çip`;

/** Describes what the player has won or lost, once the service has settled the match. */
export function payoutLine(outcome: unknown, { table }: NonNullable<GameSessionState['result']>): PayoutLine {
  if (!table) return { text: outcome === 'win' ? 'Ödülün hesabına geçti' : 'Maç kaydedildi', color: GREY };
  const payout = (table.payout || 0) + (table.extra || 0);
  if (payout > 0) return { text: prizeText(payout), color: '#16A34A', prize: payout };
  const refundText = outcome === 'draw' ? 'Masa ücretin iade edildi' : null;
  if (payout < 0) {
    // With `extra`, the player has paid these chips for pot cards, in addition to the stake. The number alone would
    // look like the whole cost of the match.
    const lossText = table.extra ? `Çanağa ${formatChips(-payout)} çip gitti` : `${formatChips(payout)} çip`;
    return { text: refundText ?? lossText, color: '#DC2626' };
  }
  return { text: refundText ?? 'Bu maçtan çip kazanmadın', color: NAVY };
}

/**
 * Covers the table after a match. Shows who has won and what the match has paid, and lets the player play again or
 * leave. If a window or sheet is open, for example the one for gifts, the card waits until it closes.
 */
export function MatchEndCard(props: MatchEndCardProps) {
  const end = useGameSession((state) => state.end);
  const isBehindCall = useCallStore(isCallFullScreen);
  // Deferred, so React renders the card in small steps. The table's last scene may still be moving, and rendering the
  // card at once would interrupt it.
  const isDue = useDeferredValue(useCanCoverScreen(end !== null));
  return end && isDue && !isBehindCall ? <Card {...props} end={end} /> : null;
}

interface CardProps extends MatchEndCardProps {
  end: NonNullable<GameSessionState['end']>;
}

const Card = memo(function Card(props: CardProps) {
  const { end, title, subtitle, rows = [], sides = false, onLobby, onClose, accent = CORAL } = props;
  const window = useWindowDimensions();
  const { height, fontScale } = window;
  const inCall = useCallStore(isCallMinimized);
  const beside = hasTwoColumns(window);
  // On a low screen, the heading of a card with one column shows no avatars, because the ranking and the buttons need
  // the space.
  const isLow = !beside && isShortWindow(window);
  const hasButtonRow = beside || isLow;
  const maxHeight = height - (beside && !inCall ? 24 : 96);
  const heading = outcomeHeading(end.outcome, accent);
  return (
    <AppModal isUnexpected animationType="fade" onBack={onClose}>
      <View tabIndex={-1} style={styles.backdrop}>
        <View accessibilityViewIsModal style={[styles.card, beside && styles.wideCard, { maxHeight }]}>
          <EndHeading
            outcome={end.outcome}
            background={heading.ground}
            text={title ?? heading.text}
            subtitle={subtitle}
            seats={isLow ? [] : firstSeats(rows, end)}
            low={!beside && maxHeight < heightOf(rows.length, subtitle, fontScale)}
            beside={beside}
          />
          <View style={[styles.body, beside && styles.sideBody]}>
            <Payout outcome={end.outcome} />
            {/* The `key` remounts the ranking when the phone is rotated, so that it measures the new space. */}
            {rows.length > 0 ? (
              <FadeInLater after={240} style={styles.ranking}>
                <Ranking key={height} rows={rows} sides={sides} accent={accent} />
              </FadeInLater>
            ) : null}
            <View style={[styles.buttons, hasButtonRow && styles.buttonRow]}>
              <EndButton
                title="Tekrar oyna"
                background={accent}
                ink={textColorOn(accent)}
                low={hasButtonRow}
                onPress={onLobby}
              />
              <EndButton title="Çık" background="#EEF2F8" ink={NAVY} low={hasButtonRow} onPress={onClose} />
            </View>
          </View>
        </View>
        {inCall ? <CallPill inScreen /> : null}
      </View>
    </AppModal>
  );
});

/** Returns the seats that have won or that share a draw, those from the player's own row first. */
const firstSeats = (rows: readonly MatchEndRowData[], end: GameSessionState['end']) =>
  [...rows]
    .sort((a, b) => Number(b.me ?? false) - Number(a.me ?? false))
    .flatMap(({ win, seats = [] }) => seats.filter((seat) => win || outcomeForSeat(end, seat) === 'draw'));

const SAVING: PayoutLine = { text: 'Sonuç kaydediliyor…', color: GREY };

function Payout({ outcome }: { outcome: unknown }) {
  const result = useDeferredValue(useGameSession((state) => state.result));
  const { text, color, prize } = result ? payoutLine(outcome, result) : SAVING;
  useReadOut(text);
  return (
    <FadeInLater after={160} style={[styles.payout, prize !== undefined && styles.won]}>
      {result ? null : <ActivityIndicator color={GREY} size="small" />}
      {prize ? <AnimatedCoin size={28} /> : null}
      <View>
        {/* For a prize, this text is invisible: it reserves the width for the number that counts up in its place. */}
        <Text style={[styles.line, { color }, prize !== undefined && [styles.prize, styles.unseen]]}>{text}</Text>
        {prize ? <Prize chips={prize} color={color} /> : null}
      </View>
    </FadeInLater>
  );
}

/** Milliseconds before the prize starts to count up, because the card may still be fading in. */
const COUNT_AFTER_MS = 350;

function Prize({ chips, color }: { chips: number; color: string }) {
  const reduced = useDecorReduced();
  const [shown, setShown] = useState(reduced ? chips : 0);
  useEffect(() => {
    const timer = setTimeout(setShown, COUNT_AFTER_MS, chips);
    return () => clearTimeout(timer);
  }, [chips]);
  // The number counts up in large steps, such as 100,000 for a prize of "1M". With smaller steps, numbers as long as
  // "987.7K" would appear before the short "1M".
  const step = Math.max(1, 10 ** (Math.floor(Math.log10(chips)) - 1));
  return (
    <AnimatedBalance
      aria-hidden
      value={shown}
      format={(count) => prizeText(count === chips ? count : count - (count % step))}
      style={[styles.line, styles.prize, styles.counting, { color }]}
    />
  );
}

/** Gold, silver and bronze. */
export const MEDAL_COLORS = ['#F5C542', '#CBD5E1', '#CD8A55'];

const ROW_HEIGHT = 38;
const ROW_GAP = 2;
const LIST_PADDING = 6;

/**
 * The width of the subtitle is its `nameWidthInEms` times this factor. The factor is smaller than the subtitle's font
 * size of 14, because `nameWidthInEms` is for bolder text, which is wider.
 */
const SUBTITLE_WIDTH_FACTOR = 12;

/** Returns the approximate height of a card with one column and a large avatar. */
function heightOf(rows: number, subtitle: string | undefined, fontScale: number) {
  const textScale = Math.min(fontScale, MAX_BOXED_TEXT_FONT_SCALE);
  const lines = subtitle ? Math.ceil((nameWidthInEms(subtitle) * SUBTITLE_WIDTH_FACTOR * textScale) / 300) : 0;
  return 330 + textScale * (34 + 18 * lines) + rows * (ROW_HEIGHT + ROW_GAP);
}

/** Returns the largest height up to `maxHeight` that ends in the middle of a row, to show that the list continues. */
function peekHeight(maxHeight: number) {
  const edge = LIST_PADDING + ROW_HEIGHT / 2;
  return edge + Math.floor((maxHeight - edge) / (ROW_HEIGHT + ROW_GAP)) * (ROW_HEIGHT + ROW_GAP);
}

interface RankingProps {
  rows: readonly MatchEndRowData[];
  sides: boolean;
  accent: string;
}

function Ranking(props: RankingProps) {
  const [maxHeight, setMaxHeight] = useState<number>();
  const fullHeight = 2 * LIST_PADDING + props.rows.length * (ROW_HEIGHT + ROW_GAP) - ROW_GAP;
  const list = useRef<ScrollView>(null);
  const measure = (availableHeight: number) => {
    setMaxHeight(availableHeight < fullHeight ? peekHeight(availableHeight) : undefined);
    // Scroll down until the player's own row is visible. If more rows follow, part of the next one shows that the list
    // continues.
    const index = props.rows.findIndex(({ me }) => me);
    list.current?.scrollTo({
      y: LIST_PADDING + (index + 1) * (ROW_HEIGHT + ROW_GAP) + ROW_HEIGHT / 3 - availableHeight,
      animated: false,
    });
  };
  return (
    <ScrollView
      ref={list}
      bounces={false}
      onLayout={({ nativeEvent }) => measure(Math.round(nativeEvent.layout.height))}
      style={[styles.rows, { maxHeight }]}
      contentContainerStyle={[styles.rowList, { minHeight: fullHeight }]}
    >
      <RenderLater after={60}>
        <Rows {...props} />
      </RenderLater>
    </ScrollView>
  );
}

const Rows = memo(function Rows({ rows, sides, accent }: RankingProps) {
  const faceOf = useSeatFaceLookup();
  return rows.map(({ rank, name, value, win = false, me = false, seats = [] }, index) => (
    <View key={index} style={[styles.row, me && styles.myRow]}>
      <RankBadge
        rank={rank ?? index + 1}
        medal={sides ? undefined : MEDAL_COLORS[win ? 0 : Number(rank ?? index + 1) - 1]}
      />
      {seats.length > 0 ? (
        <View style={styles.faces}>
          {seats.map((seat, at) => (
            <Avatar key={seat} {...faceOf(seat)} size={28} style={at > 0 && styles.behind} />
          ))}
        </View>
      ) : null}
      <FitText minimumFontScale={0.75} style={[styles.name, win && { color: accent }]}>
        {name}
      </FitText>
      <Text style={styles.value}>{value}</Text>
    </View>
  ));
});

const RankBadge = ({ rank, medal }: { rank: number | string; medal?: string }) => (
  <View style={[styles.place, medal !== undefined && { backgroundColor: medal }]}>
    <Text style={[styles.rank, medal !== undefined && styles.onMedal]}>{rank}</Text>
  </View>
);

interface EndButtonProps {
  title: string;
  background: string;
  ink: string;
  low: boolean;
  onPress: () => void;
}

const EndButton = ({ title, background, ink, low, onPress }: EndButtonProps) => (
  <MultiTouchButton
    touchAction="manipulation"
    accessibilityRole="button"
    onPress={onPress}
    style={({ pressed }) => [
      styles.button,
      low && styles.lowButton,
      { backgroundColor: background },
      pressed && styles.pressed,
    ]}
  >
    <Text style={[styles.buttonText, { color: ink }]}>{title}</Text>
  </MultiTouchButton>
);

const styles = StyleSheet.create({
  backdrop: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    padding: 12,
    backgroundColor: 'rgba(18,28,51,0.6)',
  },
  card: { width: '100%', maxWidth: 380 },
  wideCard: { flexDirection: 'row', maxWidth: 640 },
  body: {
    flexShrink: 1,
    gap: 12,
    marginTop: -END_HEADING_OVERLAP,
    padding: 16,
    paddingTop: 12,
    borderRadius: 24,
    backgroundColor: '#FFFFFF',
  },
  sideBody: { flex: 1, gap: 10, marginTop: 0, marginLeft: -END_HEADING_OVERLAP, padding: 14 },
  payout: { minHeight: 36, flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: 8 },
  won: { alignSelf: 'center', paddingLeft: 5, paddingRight: 20, borderRadius: 999, backgroundColor: '#FFF6DC' },
  line: { fontSize: 16, lineHeight: 22, fontWeight: '600', textAlign: 'center' },
  prize: { fontSize: 24, lineHeight: 30, fontWeight: '900', fontVariant: ['tabular-nums'] },
  // While counting, the number may be longer than the prize, such as "900K" before "1M", so it gets more width.
  // `AnimatedBalance` also enlarges the number for a moment. The number then grows to the right, so that it doesn't
  // cover the coin on its left.
  counting: { position: 'absolute', width: '150%', maxWidth: '150%', textAlign: 'left', transformOrigin: 'left' },
  unseen: { color: 'transparent' },
  ranking: { flexShrink: 1 },
  rows: { flexGrow: 0, flexShrink: 1, borderRadius: 16, backgroundColor: colors.bg },
  rowList: { padding: LIST_PADDING, gap: ROW_GAP },
  row: {
    minHeight: ROW_HEIGHT,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    paddingHorizontal: 8,
    borderRadius: 12,
  },
  myRow: { backgroundColor: '#FFFFFF', boxShadow: '0 2px 6px rgba(27,42,74,0.12)' },
  place: { minWidth: 22, height: 22, alignItems: 'center', justifyContent: 'center', borderRadius: 11 },
  rank: { color: GREY, fontSize: 13, fontWeight: '800', textAlign: 'center' },
  onMedal: { color: NAVY, fontWeight: '900' },
  faces: { flexDirection: 'row' },
  behind: { marginLeft: -10 },
  name: { flex: 1, color: NAVY, fontSize: 15, fontWeight: '700' },
  value: { color: NAVY, fontSize: 14, fontWeight: '800', fontVariant: ['tabular-nums'] },
  buttons: { gap: 8 },
  buttonRow: { flexDirection: 'row' },
  button: { height: 50, alignItems: 'center', justifyContent: 'center', borderRadius: 16 },
  lowButton: { flex: 1, height: 46 },
  pressed: { opacity: 0.85 },
  buttonText: { fontSize: 16, fontWeight: '800' },
});
