import { useState } from 'react';
import { ActivityIndicator, ScrollView, StyleSheet, useWindowDimensions, View } from 'react-native';
import { type GameSessionState, useGameSession } from '../../core/service/gameSession';
import { Text } from '../../ui/boxedText';
import { useOnceFree } from '../../ui/busy';
import { FitText } from '../../ui/FitText';
import { formatChips } from '../../ui/format';
import { OtherThumbButton } from '../../ui/OtherThumb';
import { OverWindow } from '../../ui/OverWindow';
import { CallPill } from '../../voice/CallPill';
import { isLargeCall, isSmallCall, useCallStore } from '../../voice/callStore';

export interface MatchEndRow {
  /** Shown instead of the row's place. */
  rank?: number | string;
  name: string;
  value: string;
  win?: boolean;
  /** The player's own row. */
  me?: boolean;
}

interface MatchEndCardProps {
  /** In place of "won" or "lost". */
  title?: string;
  subtitle?: string;
  rows?: readonly MatchEndRow[];
  onLobby: () => void;
  onClose: () => void;
  /** The game's colour. */
  accent?: string;
}

const NAVY = '#1B2A4A';
const GREY = '#64748B';
const CORAL = '#E85D4C';

export function headingOf(outcome: unknown, accent = CORAL) {
  if (outcome === 'win') return { ground: accent, text: 'Kazandın!' };
  if (outcome === 'draw') return { ground: GREY, text: 'Berabere' };
  return { ground: NAVY, text: 'Kaybettin' };
}

/** What the match brought the player, once the service has settled it. */
export function payoutLine(outcome: unknown, { table }: NonNullable<GameSessionState['result']>) {
  if (!table) return { text: outcome === 'win' ? 'Ödülün hesabına geçti' : 'Maç kaydedildi', color: GREY };
  const payout = (table.payout || 0) + (table.extra || 0);
  if (payout > 0) return { text: `+${formatChips(payout)} çip`, color: '#16A34A' };
  const refunded = outcome === 'draw' ? 'Masa ücretin iade edildi' : null;
  if (payout < 0) return { text: refunded ?? `${formatChips(payout)} çip`, color: '#DC2626' };
  return { text: refunded ?? 'Bu maçtan çip kazanmadın', color: NAVY };
}

/**
 * Lies over a table whose match has ended: who won, what it paid, and the ways on. Whoever is choosing a gift or reporting
 * somebody finishes that first.
 */
export function MatchEndCard({ title, subtitle, rows, onLobby, onClose, accent = CORAL }: MatchEndCardProps) {
  const { width, height } = useWindowDimensions();
  const end = useGameSession((state) => state.end);
  const inCall = useCallStore(isSmallCall);
  const isBehindCall = useCallStore(isLargeCall);
  const isDue = useOnceFree(end !== null);
  if (!end || !isDue || isBehindCall) return null;

  const landscape = width > height;
  const margins = landscape && !inCall ? 24 : 96;
  const heading = headingOf(end.outcome, accent);
  return (
    <OverWindow animationType="fade" onBack={onClose}>
      <View tabIndex={-1} style={styles.backdrop}>
        <View
          accessibilityViewIsModal
          style={[styles.card, landscape && styles.wideCard, { maxHeight: height - margins }]}
        >
          <View style={[styles.heading, landscape && styles.sideHeading, { backgroundColor: heading.ground }]}>
            <Text accessibilityRole="header" style={styles.title}>
              {title ?? heading.text}
            </Text>
            {subtitle ? <Text style={styles.subtitle}>{subtitle}</Text> : null}
          </View>
          <View style={[styles.body, landscape && styles.sideBody]}>
            <Payout outcome={end.outcome} />
            {/* A turned phone has another room for it. */}
            {rows?.length ? <Ranking key={height} rows={rows} accent={accent} /> : null}
            <View style={[styles.buttons, landscape && styles.buttonRow]}>
              <EndButton title="Tekrar oyna" ground={accent} ink="#FFFFFF" low={landscape} onPress={onLobby} />
              <EndButton title="Çık" ground="#EEF2F8" ink={NAVY} low={landscape} onPress={onClose} />
            </View>
          </View>
        </View>
        {inCall ? <CallPill inScreen /> : null}
      </View>
    </OverWindow>
  );
}

function Payout({ outcome }: { outcome: unknown }) {
  const result = useGameSession((state) => state.result);
  if (!result) {
    return (
      <View style={styles.payout}>
        <ActivityIndicator color={GREY} size="small" />
        <Text style={styles.saving}>Sonuç kaydediliyor…</Text>
      </View>
    );
  }
  const { text, color } = payoutLine(outcome, result);
  return (
    <View style={styles.payout}>
      <Text accessibilityLiveRegion="polite" style={[result.table ? styles.chips : styles.saving, { color }]}>
        {text}
      </Text>
    </View>
  );
}

const ROW = 38;
const ROW_GAP = 2;
const LIST_PAD = 6;

/** The largest height up to `room` that ends in the middle of a row, so that a cut list shows that it goes on. */
function peekHeight(room: number) {
  const edge = LIST_PAD + ROW / 2;
  return edge + Math.floor((room - edge) / (ROW + ROW_GAP)) * (ROW + ROW_GAP);
}

function Ranking({ rows, accent }: { rows: readonly MatchEndRow[]; accent: string }) {
  const [room, setRoom] = useState(Infinity);
  const isCut = room < 2 * LIST_PAD + rows.length * (ROW + ROW_GAP) - ROW_GAP;
  return (
    <ScrollView
      bounces={false}
      onLayout={({ nativeEvent }) => setRoom(Math.round(nativeEvent.layout.height))}
      style={[styles.rows, isCut && { maxHeight: peekHeight(room) }]}
      contentContainerStyle={styles.rowList}
    >
      {rows.map(({ rank, name, value, win = false, me = false }, place) => (
        <View key={place} style={[styles.row, me && styles.myRow]}>
          <Text style={styles.rank}>{rank ?? place + 1}</Text>
          <FitText minimumFontScale={0.75} style={[styles.name, win && { color: accent }]}>
            {name}
          </FitText>
          <Text style={styles.value}>{value}</Text>
        </View>
      ))}
    </ScrollView>
  );
}

interface EndButtonProps {
  title: string;
  ground: string;
  ink: string;
  low: boolean;
  onPress: () => void;
}

const EndButton = ({ title, ground, ink, low, onPress }: EndButtonProps) => (
  <OtherThumbButton
    touchAction="manipulation"
    accessibilityRole="button"
    onPress={onPress}
    style={({ pressed }) => [
      styles.button,
      low && styles.lowButton,
      { backgroundColor: ground },
      pressed && styles.pressed,
    ]}
  >
    <Text style={[styles.buttonText, { color: ink }]}>{title}</Text>
  </OtherThumbButton>
);

const styles = StyleSheet.create({
  backdrop: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    padding: 12,
    backgroundColor: 'rgba(18,28,51,0.6)',
  },
  card: {
    width: '100%',
    maxWidth: 380,
    overflow: 'hidden',
    borderWidth: 0,
    borderRadius: 24,
    backgroundColor: '#FFFFFF',
  },
  wideCard: { flexDirection: 'row', maxWidth: 640 },
  heading: { alignItems: 'center', gap: 4, paddingVertical: 22, paddingHorizontal: 18 },
  sideHeading: { width: 220, justifyContent: 'center' },
  title: { color: '#FFFFFF', fontSize: 26, fontWeight: '900', textAlign: 'center' },
  subtitle: { color: 'rgba(255,255,255,0.86)', fontSize: 14, fontWeight: '600', textAlign: 'center' },
  body: { flexShrink: 1, gap: 14, padding: 18 },
  sideBody: { flex: 1, gap: 10, padding: 14 },
  payout: { minHeight: 28, flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: 8 },
  saving: { color: GREY, fontSize: 14, fontWeight: '600', textAlign: 'center' },
  chips: { fontSize: 20, fontWeight: '900', textAlign: 'center' },
  rows: { flexGrow: 0, flexShrink: 1, borderRadius: 16, backgroundColor: '#F3F5F9' },
  rowList: { padding: LIST_PAD, gap: ROW_GAP },
  row: { minHeight: ROW, flexDirection: 'row', alignItems: 'center', gap: 10, paddingHorizontal: 10, borderRadius: 12 },
  myRow: { backgroundColor: '#FFFFFF' },
  rank: { minWidth: 18, color: GREY, fontSize: 13, fontWeight: '800', textAlign: 'center' },
  name: { flex: 1, color: NAVY, fontSize: 15, fontWeight: '700' },
  value: { color: NAVY, fontSize: 14, fontWeight: '800', fontVariant: ['tabular-nums'] },
  buttons: { gap: 8 },
  buttonRow: { flexDirection: 'row' },
  button: { height: 50, alignItems: 'center', justifyContent: 'center', borderRadius: 16 },
  lowButton: { flex: 1, height: 46 },
  pressed: { opacity: 0.85 },
  buttonText: { fontSize: 16, fontWeight: '800' },
});
