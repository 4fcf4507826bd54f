import { StyleSheet, View } from 'react-native';
import Svg, { Line, Path } from 'react-native-svg';
import { ownPropertyOf } from '../../core/lookup';
import { useGameSession } from '../../core/service/gameSession';
import { Countdown } from '../../table/match/countdown';
import { briefName, nameWidthInEms, SEAT_NAME_MAX } from '../../table/match/seatNames';
import { TableText } from '../../table/match/tableText';
import { Avatar } from '../../ui/Avatar';
import { MultiTouchButton } from '../../ui/MultiTouchButton';
import { ArrowRightIcon, EyeIcon, PinIcon, RefreshIcon, SearchIcon } from '../social/icons';
import { LineText } from '../social/LineText';
import type { RingGeometry } from '../social/ringLayout';
import type { CasusView } from './rules/view';
import type { CentreMessageContent } from './useCasusMoves';
import { getSuggestedQuestion, getTableCentreTexts, nameOf } from './viewTexts';

const INDIGO = '#4F46E5';

interface PartProps {
  view: CasusView;
  scale: number;
}

interface CardProps extends PartProps {
  /** There is too little space for the whole card, so it leaves out some of its parts. */
  low: boolean;
  /** Width between the pictures at the sides, at scale 1. Infinite for a low card, whose width they don't limit. */
  room: number;
  /** The written message to show, if there is one */
  words?: CentreMessageContent;
}

/** Maximum widths of the question card, at scale 1 */
export const MAX_QUESTION_CARD_WIDTHS = { high: 156, low: 172 };
const NOTICE_W = 212;
/**
 * Maximum width of a notice with a written message. A long message fills the whole width, and a wider card could reach
 * the players' names at the sides.
 */
const MESSAGE_W = 190;
const MIN_W = 120;

interface TipProps {
  /** Number of suggested questions that the player has skipped */
  tip: number;
  onTip: () => void;
}

/** The card in the middle of the table. It is about the current question, or else about the current phase. */
export const CasusCenter = ({ tip, onTip, ...card }: CardProps & TipProps) => {
  const { phase, asker } = card.view;
  return phase === 'questions' && asker !== null ? (
    <Question {...card} asker={asker} tip={tip} onTip={onTip} />
  ) : (
    <Notice {...card} />
  );
};

function Question({ view, asker, scale: s, low, room, words, tip, onTip }: CardProps & TipProps & { asker: number }) {
  const { target, stepEnd, serverNow } = view;
  const isAnswer = words?.isAnswer && target !== null;
  const clock = (
    <>
      {stepEnd === null ? null : (
        <Countdown deadline={stepEnd} serverNow={serverNow} everyMs={500}>
          {(left) => <LineText size={10 * s} style={styles.time}>{`${Math.ceil((left ?? 0) / 1000)} sn`}</LineText>}
        </Countdown>
      )}
      {words ? (
        <View style={{ height: 20 * s }} />
      ) : (
        <MultiTouchButton
          accessibilityRole="button"
          accessibilityLabel="Başka soru öner"
          hitSlop={12}
          quick
          onPress={onTip}
          style={({ pressed }) => [
            styles.refresh,
            { width: 20 * s, height: 20 * s, borderRadius: 10 * s },
            pressed && styles.pressed,
          ]}
        >
          <RefreshIcon size={11 * s} />
        </MultiTouchButton>
      )}
    </>
  );
  const width = low ? MAX_QUESTION_CARD_WIDTHS.low : Math.max(MIN_W, Math.min(MAX_QUESTION_CARD_WIDTHS.high, room));
  const narrow = width < MAX_QUESTION_CARD_WIDTHS.high;
  const names = [asker, target].map((seat) => (seat === null ? CHOOSING_TEXT : shortName(view, seat)));
  const namesW = NAME_SIZE * names.reduce((sum, name) => sum + nameWidthInEms(name), 0);
  const maxNamesW = width - (low ? RESERVED_W.low : RESERVED_W.high);
  const facesW = target === null ? FACE_W : 2 * FACE_W;
  const faceless = low || narrow || MIN_SCALE_WITH_FACES * namesW > maxNamesW - facesW;
  // The names can be left out, because the header and the ring also show who asks whom.
  const nameless = MIN_SCALE_WITH_NAMES * namesW > maxNamesW;
  const size = {
    width: width * s,
    paddingHorizontal: 8 * s,
    paddingVertical: 6 * s,
    gap: 3 * s,
    borderRadius: 16 * s,
  };
  return (
    <View style={[styles.card, size]}>
      {nameless ? null : (
        <View style={[styles.row, styles.centred, { gap: 4 * s }]}>
          <Who view={view} seat={asker} scale={s} faceless={faceless} />
          <View>
            <ArrowRightIcon size={12 * s} />
          </View>
          {target === null ? (
            <LineText size={NAME_SIZE * s} style={styles.muted}>
              {CHOOSING_TEXT}
            </LineText>
          ) : (
            <Who view={view} seat={target} scale={s} faceless={faceless} />
          )}
          {low ? clock : null}
        </View>
      )}
      {low && !nameless ? null : (
        <View style={[styles.row, styles.centred, { gap: 4 * s }]}>
          {narrow ? null : (
            <LineText size={8.5 * s} style={styles.tag}>
              {words ? (isAnswer || target === null || !words.text.includes('?') ? 'YAZDI' : 'SORU') : 'SORU ÖNERİSİ'}
            </LineText>
          )}
          {clock}
        </View>
      )}
      <TableText
        size={11 * s}
        numberOfLines={narrow ? 3 : 2}
        style={[styles.tip, { lineHeight: 13.5 * s, minHeight: 27 * s }]}
      >
        {isAnswer ? `${shortName(view, target)}: ` : ''}
        {`“${words?.text ?? getSuggestedQuestion(view, tip)}”`}
      </TableText>
    </View>
  );
}

const CHOOSING_TEXT = 'seçiyor';
/** Font size of the names. This and the two widths below are sizes at scale 1. */
const NAME_SIZE = 11;
/** Width that the names lose to the arrow, the edges and, on a low card, the clock */
const RESERVED_W = { high: 36, low: 94 };
/** Width that a name loses to the face beside it */
const FACE_W = 21;
/** How far a name may shrink, as a fraction of its size */
const MIN_NAME_SCALE = 0.75;
/** If the names would have to shrink further than this, both names are left out. */
const MIN_SCALE_WITH_NAMES = 0.85;
/** If the names would have to shrink further than this beside the faces, the faces are left out. */
const MIN_SCALE_WITH_FACES = 0.92;

/** A name with more characters is replaced with its `firstName`, because two names share one line. */
const MAX_NAME_LENGTH = 8;
const shortName = (view: CasusView, seat: number) => briefName(nameOf(view, seat), MAX_NAME_LENGTH);
/** If there is too little space for both names, only names longer than this shrink. */
const MAX_SHORT_NAME_LENGTH = 5;

function Who({ view, seat, scale: s, faceless }: PartProps & { seat: number; faceless: boolean }) {
  const name = shortName(view, seat);
  return (
    <View style={[styles.row, name.length > MAX_SHORT_NAME_LENGTH && styles.who, { gap: 3 * s }]}>
      {faceless ? null : <Mini view={view} seat={seat} size={18 * s} />}
      <LineText size={NAME_SIZE * s} adjustsFontSizeToFit minimumFontScale={MIN_NAME_SCALE} style={styles.name}>
        {name}
      </LineText>
    </View>
  );
}

function Mini({ view, seat, size }: { view: CasusView; seat: number; size: number }) {
  const player = view.players[seat];
  const rosterEntry = useGameSession((session) => ownPropertyOf(session.roster, player?.id));
  return player ? (
    <Avatar uri={rosterEntry?.avatarUrl || player.avatarUrl} gender={rosterEntry?.gender} size={size} />
  ) : null;
}

function Notice({ view, scale: s, low, room, words }: CardProps) {
  // The title can be left out, because the header and the action bar also say what is going on.
  const isUntitled = low && words !== undefined;
  const width = isUntitled ? MAX_QUESTION_CARD_WIDTHS.low : words ? MESSAGE_W : NOTICE_W;
  const maxWidth = Math.max(MIN_W, Math.min(width, room)) * s;
  // A long name could widen a low card over the faces beside it.
  const players = view.players.map((player) => ({ ...player, name: briefName(player.name, SEAT_NAME_MAX) }));
  const { title, sub } = getTableCentreTexts({ ...view, players });
  return (
    <View
      style={[
        styles.card,
        styles.notice,
        { maxWidth, gap: 2 * s, paddingVertical: 8 * s, paddingHorizontal: 14 * s, borderRadius: 16 * s },
      ]}
    >
      {low || words ? null : <PhaseIcon phase={view.phase} size={26 * s} />}
      {isUntitled ? null : (
        <TableText size={14 * s} numberOfLines={2} style={styles.title}>
          {title}
        </TableText>
      )}
      {words ? (
        <TableText size={11 * s} numberOfLines={3} style={[styles.tip, { lineHeight: 13.5 * s }]}>
          {words.text}
        </TableText>
      ) : sub ? (
        <TableText size={11 * s} style={styles.muted}>
          {sub}
        </TableText>
      ) : null}
    </View>
  );
}

function PhaseIcon({ phase, size }: { phase: CasusView['phase']; size: number }) {
  if (phase === 'card') return <EyeIcon size={size} color={INDIGO} />;
  if (phase === 'lastChance') return <PinIcon size={size} color="#DB2777" />;
  return <SearchIcon size={size} color={INDIGO} handle="#F59E0B" />;
}

interface AskArrowProps {
  ring: RingGeometry;
  from: number;
  to: number;
}

/** An arrow from the asker to the player who was asked */
export function AskArrow({ ring: { w, h, avatar, seatW, seatH, points }, from, to }: AskArrowProps) {
  const [a, b] = [points[from], points[to]];
  if (!a || !b) return null;
  const length = Math.hypot(b.x - a.x, b.y - a.y);
  const [ux, uy] = [(b.x - a.x) / length, (b.y - a.y) / length];
  const at = (distance: number, aside = 0) => ({
    x: a.x + ux * distance - uy * aside,
    y: a.y + uy * distance + ux * aside,
  });
  /**
   * Returns how far the arrow has to stay away from the centre of a player's picture, so that it doesn't touch the
   * picture. If the arrow passes below the picture, it must not touch the texts there either.
   */
  const clearance = (down: number) =>
    Math.max(avatar / 2 + 6, down > 0 ? Math.min((seatH - avatar / 2) / down, seatW / 2 / Math.abs(ux)) : 0);
  const startDistance = clearance(uy);
  const tipDistance = length - clearance(-uy);
  if (tipDistance - startDistance < 12) return null;
  const [start, neck, end] = [at(startDistance), at(tipDistance - 12), at(tipDistance)];
  const [left, right] = [at(tipDistance - 12, 6), at(tipDistance - 12, -6)];
  return (
    <Svg width={w} height={h} style={styles.arrow}>
      <Line
        x1={start.x}
        y1={start.y}
        x2={end.x}
        y2={end.y}
        stroke={INDIGO}
        strokeOpacity={0.2}
        strokeWidth={7}
        strokeLinecap="round"
      />
      <Line
        x1={start.x}
        y1={start.y}
        x2={neck.x}
        y2={neck.y}
        stroke={INDIGO}
        strokeWidth={2.2}
        strokeDasharray={[6, 6]}
        strokeLinecap="round"
      />
      <Path d={`M${end.x} ${end.y}L${left.x} ${left.y}L${right.x} ${right.y}Z`} fill={INDIGO} />
    </Svg>
  );
}

const styles = StyleSheet.create({
  card: {
    borderWidth: 1,
    borderColor: '#C7D2FE',
    backgroundColor: '#FFFFFF',
    boxShadow: '0 6px 16px rgba(67,56,202,0.16)',
  },
  notice: { alignItems: 'center' },
  row: { flexDirection: 'row', alignItems: 'center' },
  centred: { justifyContent: 'center' },
  who: { flexShrink: 1, minWidth: 0 },
  name: { flexShrink: 1, color: '#1B2A4A', fontWeight: '900' },
  muted: { color: '#64748B', fontWeight: '700', textAlign: 'center' },
  tag: { flex: 1, color: INDIGO, fontWeight: '900', letterSpacing: 0.8 },
  time: { flexShrink: 0, color: '#312E81', fontWeight: '900', fontVariant: ['tabular-nums'] },
  refresh: { alignItems: 'center', justifyContent: 'center', backgroundColor: '#EEF2FF' },
  tip: { color: '#334155', fontStyle: 'italic', fontWeight: '700', textAlign: 'center' },
  title: { color: '#1B2A4A', fontWeight: '900', textAlign: 'center' },
  arrow: { position: 'absolute', left: 0, top: 0, pointerEvents: 'none' },
  pressed: { opacity: 0.6 },
});
