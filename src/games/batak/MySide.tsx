/*
 * Draws the player's own seat: the avatar with its turn progress, the turn label, the number of
 * cards, the contract mark and the tricks taken. `MySide` works out the values on each render and
 * passes them to `TurnPill` and `MyTricks`, which only lay them out. Trick counts come from the
 * displayed state of the table and not from the view, while turn, bid and hand come from the view.
 * One deadline feeds two countdowns, one for the avatar and one for the seconds.
 */
import { StyleSheet, View } from 'react-native';
import { useGameSession } from '../../core/service/gameSession';
import { Countdown, formatLeft } from '../../table/match/countdown';
import { SeatAvatar } from '../../table/match/SeatAvatar';
import type { NamesAndAvatarsById } from '../../table/match/seatNames';
import { TableText } from '../../table/match/tableText';
import type { BatakGeometry } from './geometry';
import { BATAK_BORDER_COLOR, CAPSULE_FILL, centredContentStyle, DIM_TEXT, GOLD, PALE_GOLD } from './look';
import { ContractHolderMark, TricksIcon } from './OppSeat';
import { partnerOf } from './rules/cards';
import { batakTurnMs } from './rules/steps';
import type { BatakView } from './rules/view';
import { shownTrickCounts, type TableDisplayState } from './scene';
import { getTurnLabel } from './tableTexts';

interface MySideProps {
  view: BatakView;
  roster: NamesAndAvatarsById;
  geo: BatakGeometry;
  shown: TableDisplayState;
}

/** Shows what is around the player's hand, such as their avatar, the turn label and the tricks they have taken. */
export function MySide({ view, roster, geo, shown }: MySideProps) {
  const { mySeat, phase, turn, stage, bidder, bid } = view;
  const { p, me, meBox } = geo;
  // The full length of a turn under this session's options; the avatar's progress is measured
  // against it.
  const turnMs = batakTurnMs(useGameSession((session) => session.options));
  // False during the bidding even if it is the player's turn to bid, because the phase must be
  // `playing`.
  const myTurn = phase === 'playing' && turn === mySeat;
  // Without a deadline, neither countdown has anything to count, so another player's time is not
  // shown at this seat.
  const deadline = myTurn ? view.deadline : undefined;
  const player = view.players[mySeat];
  // Set only for the seat that won the bidding, and only in the play stage. If seat 2 holds a bid
  // of 7, seat 2 gets 7 here and the other seats get null, including the partner.
  const contract = bidder === mySeat && bid > 0 && stage === 'play' ? bid : null;
  const trickCounts = shownTrickCounts(shown);
  // `view.teamTricks` only tells whether there are teams. The sum is made from the displayed
  // counts, so it agrees with the player's own count next to it: 3 own tricks and 2 of the partner
  // give 5.
  const teamTricks = view.teamTricks ? trickCounts[mySeat] + trickCounts[partnerOf(mySeat)] : null;
  // In portrait, the trick count is in the same row as the turn label. Limit the label's width, so that a long name
  // doesn't reach the count.
  const maxWidth = stage !== 'play' ? 310 : teamTricks === null ? 184 : 136;
  // The first countdown moves the avatar's progress: with 15000 ms left of a 30000 ms turn, it
  // gets 0.5. The second one is set to update once a second, which is enough for a text in
  // seconds.
  return (
    <>
      <View style={[styles.seat, { left: meBox.x, top: meBox.y, width: meBox.w }]}>
        <Countdown deadline={deadline} serverNow={view.serverNow}>
          {(left) => (
            <SeatAvatar
              id={player?.id ?? ''}
              avatarUrl={player?.avatarUrl}
              size={p(40)}
              active={myTurn}
              progress={left === null ? undefined : left / turnMs}
              isMe
            />
          )}
        </Countdown>
      </View>
      <Countdown deadline={deadline} serverNow={view.serverNow} everyMs={1000}>
        {(left) => (
          <TurnPill
            geo={geo}
            mine={myTurn}
            label={getTurnLabel(view, roster)}
            seconds={formatLeft(left)}
            maxW={geo.turn.maxW ?? p(maxWidth)}
          />
        )}
      </Countdown>
      <View
        style={[
          styles.count,
          { left: me.x + p(11), top: me.y + p(12), height: p(18), minWidth: p(18), borderRadius: p(9) },
        ]}
      >
        <TableText size={p(11)} style={styles.digits}>
          {view.myHand.length}
        </TableText>
      </View>
      {contract === null ? null : (
        <View style={[styles.seat, { left: me.x - p(30), top: me.y + p(8) }]}>
          <ContractHolderMark p={p} />
        </View>
      )}
      {stage === 'play' ? (
        <MyTricks geo={geo} taken={trickCounts[mySeat] ?? 0} contract={contract} team={teamTricks} />
      ) : null}
    </>
  );
}

interface TurnPillProps {
  geo: BatakGeometry;
  mine: boolean;
  label: string;
  /** Time left in the player's own turn. */
  seconds: string;
  /**
   * The geometry's own limit if it has one. Otherwise `MySide` picks it: 310 before the play
   * stage, 184 when everybody plays alone and 136 with a partner, each passed through `p`.
   */
  maxW: number;
}

/** In landscape, a longer turn label is split into two lines. On one line, it would be too small to read. */
const MAX_ONE_LINE_LENGTH = 15;

/**
 * Draws the label in a pill, with the remaining seconds beside it, or below it in a column layout.
 * If `seconds` is empty, only the pill is drawn.
 */
function TurnPill({ geo: { p, turn }, mine, label, seconds, maxW }: TurnPillProps) {
  const hasTwoLines = turn.column && label.length > MAX_ONE_LINE_LENGTH;
  // Splits at the last space, so the final word gets its own line: "Waiting for Ayla" has 16
  // characters and becomes "Waiting for" and "Ayla". A long label without a space stays in one
  // piece.
  const lines = hasTwoLines ? label.split(/ (?=\S+$)/) : [label];
  // Later entries in a style array win, so the entry for two lines must come last to replace the
  // wider padding and gap.
  return (
    <View style={[styles.turn, turn.column ? styles.column : styles.row, { left: turn.x, top: turn.y, gap: p(6) }]}>
      <View
        style={[
          styles.pill,
          mine && styles.myTurn,
          { minHeight: p(24), borderRadius: p(12), paddingHorizontal: p(10), gap: p(6), maxWidth: maxW },
          hasTwoLines && { paddingVertical: p(2), paddingHorizontal: p(7), gap: p(4) },
        ]}
      >
        <View style={[mine ? styles.liveDot : styles.dot, { width: p(7), height: p(7), borderRadius: p(4) }]} />
        <View style={styles.shrinks}>
          {lines.map((line) => (
            <TableText key={line} size={p(11)} numberOfLines={1} adjustsFontSizeToFit style={mine && styles.pale}>
              {line}
            </TableText>
          ))}
        </View>
      </View>
      {seconds ? (
        <TableText size={p(17)} style={[styles.digits, turn.column && { marginLeft: p(10) }]}>
          {seconds}
        </TableText>
      ) : null}
    </View>
  );
}

interface MyTricksProps {
  geo: BatakGeometry;
  taken: number;
  /** The player's own contract; null if another player has it, even the partner. */
  contract: number | null;
  /** Tricks taken by both partners; null if everybody plays alone. */
  team: number | null;
}

/**
 * Lays out the trick count either as a narrow box with stacked texts or as a single row, as the
 * geometry asks. Both variants share the label, the count and the spoken text.
 */
function MyTricks({ geo: { p, myTricks }, taken, contract, team }: MyTricksProps) {
  const { right, top, bottom, column, w } = myTricks;
  // With 3 tricks taken, this is "3 / 7 el" for a contract of 7, and "3 el" without a contract.
  const count = contract === null ? `${taken} el` : `${taken} / ${contract} el`;
  // Both layouts are a single `accessible` element, so a screen reader speaks this sentence
  // instead of the separate short texts.
  const spokenText = `Aldığın el: ${taken}${contract === null ? '' : `, ihalen ${contract}`}`;
  const label = (
    <View style={[styles.row, { gap: p(4) }]}>
      <TricksIcon size={p(12)} />
      {/* If the partners' tricks are in the same row, a small phone may have no space for this text. */}
      {column || team === null ? (
        <TableText size={p(10.5)} style={styles.muted}>
          Aldığın
        </TableText>
      ) : null}
    </View>
  );
  // A function, because the box shows the count larger than the row does. The pale colour marks a
  // count that is measured against a contract.
  const countText = (size: number) => (
    <TableText size={size} style={[styles.digits, contract !== null && styles.pale]}>
      {count}
    </TableText>
  );
  // The box is anchored at the bottom and has a fixed width, so an added team line makes it grow
  // upwards.
  if (column) {
    return (
      <View
        accessible
        accessibilityLabel={spokenText}
        style={[styles.box, { right, bottom, width: w, borderRadius: p(12), paddingVertical: p(5) }]}
      >
        {label}
        {countText(p(16))}
        {team === null ? null : <TableText size={p(10.5)} style={styles.muted}>{`takım ${team}`}</TableText>}
      </View>
    );
  }
  // Anchored on the right without a fixed width, so a longer count or the team's total extends the
  // pill to the left.
  return (
    <View
      accessible
      accessibilityLabel={spokenText}
      style={[styles.pill, styles.tricks, { right, top, height: p(24), borderRadius: p(12), paddingHorizontal: p(9) }]}
    >
      {label}
      <View style={{ width: p(5) }} />
      {countText(p(12))}
      {team === null ? null : <TableText size={p(10.5)} style={styles.muted}>{` · takım ${team}`}</TableText>}
    </View>
  );
}

/**
 * `tabular-nums` gives all digits the same width, so the seconds and counts don't shift as they
 * change. `shrinks` lets the label give way inside the pill's maximum width.
 */
const styles = StyleSheet.create({
  seat: { position: 'absolute', alignItems: 'center' },
  count: {
    position: 'absolute',
    ...centredContentStyle,
    backgroundColor: '#3B1D6E',
    borderWidth: 1.5,
    borderColor: '#C4B5FD',
    pointerEvents: 'none',
  },
  digits: { fontWeight: '900', fontVariant: ['tabular-nums'] },
  shrinks: { flexShrink: 1 },
  pale: { color: PALE_GOLD },
  muted: { color: DIM_TEXT, fontWeight: '700' },
  row: { flexDirection: 'row', alignItems: 'center' },
  column: { alignItems: 'flex-start' },
  turn: { position: 'absolute' },
  pill: {
    flexDirection: 'row',
    alignItems: 'center',
    backgroundColor: CAPSULE_FILL,
    borderWidth: 1,
    borderColor: BATAK_BORDER_COLOR,
  },
  myTurn: { borderColor: GOLD },
  dot: { backgroundColor: '#A78BFA' },
  liveDot: { backgroundColor: GOLD, boxShadow: '0px 0px 8px #F5C542' },
  tricks: { position: 'absolute' },
  box: {
    position: 'absolute',
    ...centredContentStyle,
    backgroundColor: CAPSULE_FILL,
    borderWidth: 1,
    borderColor: BATAK_BORDER_COLOR,
  },
});
