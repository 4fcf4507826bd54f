/*
 * Places each player's avatar, scores, chips and turn pill around the board, as bands above and
 * below it in portrait and as columns beside it in landscape. The exported components decide only
 * position and size, and hand their shared props on to memoized parts that work out the values.
 * Those parts take names, scores, turn and deadline from `view`, but count pips and checkers on
 * the separate `counted` board. The status line and the roll button come from the caller, so the
 * same ones fit either orientation.
 */
import { memo, type ReactNode, useMemo } from 'react';
import { StyleSheet, View } from 'react-native';
import { useGameSession } from '../../core/service/gameSession';
import { upperTr, withLocative } from '../../core/turkish';
import { Countdown, formatLeft } from '../../table/match/countdown';
import { SeatAvatar } from '../../table/match/SeatAvatar';
import { briefRivalName, type NamesAndAvatarsById, SEAT_NAME_MAX, seatName } from '../../table/match/seatNames';
import { useAppSafeArea } from '../../ui/insets';
import type { Box } from './geometry';
import { BAND_HEIGHTS, type tavlaLandscapeLayout } from './layout';
import { LAYER } from './pieces';
import type { TavlaBoard } from './planning';
import { turnSecOf } from './rules/match';
import { homeCount, pipCount, type TavlaView } from './rules/view';
import { PipChip, ScoreTable, StateChip, TurnPill } from './StatusWidgets';

export interface TavlaTablePartProps {
  view: TavlaView;
  roster: NamesAndAvatarsById;
  /** Scale of everything around the board. */
  k: number;
  /** The board on which pips and checkers are counted. */
  counted: TavlaBoard;
  /**
   * Limited to 0 and 1, so that `1 - mySeat` is the other player's seat.
   */
  mySeat: 0 | 1;
}

interface EdgeProps extends TavlaTablePartProps {
  status: ReactNode;
  /**
   * A function rather than a ready element, because the size depends on the orientation: 128 by 46
   * times `k` in portrait, and the box from the layout in landscape.
   */
  rollButton(width: number, height: number): ReactNode;
}

/**
 * Portrait only; the columns take the avatar size from their layout. Rounded to whole pixels: `k`
 * 1.3 gives 54.6, so 55.
 */
const avatarSize = (k: number) => Math.round(42 * k);

/** In portrait, the other player is above the board. */
export function OpponentBand(parts: TavlaTablePartProps) {
  const { k, mySeat } = parts;
  // Only the seat is in the normal flow, centred. Scores and chips are positioned absolutely in
  // the corners, so their width never pushes the avatar off centre, but they could overlap it if
  // they grew.
  return (
    <View style={{ height: BAND_HEIGHTS.top * k }}>
      <View style={styles.topSeat}>
        <Seat {...parts} seat={1 - mySeat} size={avatarSize(k)} />
      </View>
      <View style={styles.topScores}>
        <Scores {...parts} />
      </View>
      <View style={[styles.topChips, { top: 10 * k, gap: 5 * k }]}>
        <Chips {...parts} seat={1 - mySeat} />
      </View>
    </View>
  );
}

/** In portrait, the status line and then the player are below the board. */
export function OwnPlayerBand({ status, rollButton, ...parts }: EdgeProps) {
  const { k, mySeat } = parts;
  // Added to the band's height and also to its padding, so the content keeps its full scaled
  // height. With an inset of 34 the band is 34 taller and the bottom 34 stay empty.
  const { bottom } = useAppSafeArea();
  return (
    <>
      <View style={[styles.middle, styles.statusBand, { height: BAND_HEIGHTS.status * k }]}>{status}</View>
      <View style={[styles.bottom, { height: BAND_HEIGHTS.bottom * k + bottom, paddingBottom: bottom, gap: 10 * k }]}>
        <Seat {...parts} seat={mySeat} size={avatarSize(k)} />
        <View style={[styles.mySide, { gap: 5 * k }]}>
          <Turn {...parts} />
          <View style={[styles.row, { gap: 5 * k }]}>
            <Chips {...parts} seat={mySeat} />
          </View>
        </View>
        {rollButton(Math.round(128 * k), Math.round(46 * k))}
      </View>
    </>
  );
}

type LandscapeLayout = ReturnType<typeof tavlaLandscapeLayout>;

/**
 * The constant assertion keeps `position` as the literal "absolute", which the style types
 * require, instead of widening it to a string.
 */
export const absoluteStyleOf = ({ x, y, w, h }: Box) =>
  ({ position: 'absolute', left: x, top: y, width: w, height: h }) as const;

/** In landscape, the other player is to the left of the board. */
export function OpponentColumn({ layout, ...parts }: TavlaTablePartProps & { layout: LandscapeLayout }) {
  const { k, mySeat } = parts;
  // The score table gets the width of this box as it is, because the layout has already scaled it.
  const { left, avatar } = layout;
  return (
    <View style={[styles.middle, absoluteStyleOf(left), { gap: 8 * k }]}>
      <Scores {...parts} width={left.w} />
      <Seat {...parts} seat={1 - mySeat} size={avatar} />
      <View style={[styles.columnChips, { gap: 5 * k }]}>
        <Chips {...parts} seat={1 - mySeat} />
      </View>
    </View>
  );
}

/** In landscape, the player is to the right of the board. The status line is on the board itself. */
export function OwnPlayerColumn({ layout, status, rollButton, ...parts }: EdgeProps & { layout: LandscapeLayout }) {
  const { k, mySeat } = parts;
  // The column starts at `contentTop` and ends where the roll area begins: with 40 and 300 it is
  // 260 high. The roll area is positioned separately, so whether `rollButton` returns anything
  // does not move the avatar, the chips or the turn pill.
  const { right, contentTop, avatar, roll } = layout;
  // The status line lies over the board, so it ignores touches and leaves them to the board
  // underneath.
  return (
    <>
      {/* Leaves space for the roll button, so that nothing shifts under the player's finger when it appears. */}
      <View
        style={[styles.fromTop, absoluteStyleOf({ ...right, y: contentTop, h: roll.y - contentTop }), { gap: 8 * k }]}
      >
        <Seat {...parts} seat={mySeat} size={avatar} />
        <View style={[styles.columnChips, { gap: 5 * k }]}>
          <Chips {...parts} seat={mySeat} />
        </View>
        <Turn {...parts} maxWidth={right.w} />
      </View>
      <View style={[styles.letsThrough, absoluteStyleOf(roll)]}>{rollButton(roll.w, roll.h)}</View>
      <View style={[styles.middle, styles.noTouch, LAYER.fx, absoluteStyleOf(layout.status)]}>{status}</View>
    </>
  );
}

const Seat = memo(function Seat({ view, seat, size }: TavlaTablePartProps & { seat: number; size: number }) {
  // The length of a turn in milliseconds, the unit of `left`. With turns of 30 seconds and 15000
  // left, progress is 0.5.
  const turnMs = turnSecOf(useGameSession((session) => session.options)) * 1000;
  // May be missing. The avatar then gets an empty id and counts as connected, because only an
  // explicit `false` marks a player as disconnected.
  const player = view.players[seat];
  // Only the seat on turn gets a deadline, and only during play, so the two avatars never count
  // down together.
  const onTurn = view.phase === 'playing' && view.turn === seat;
  return (
    <Countdown deadline={onTurn ? view.deadline : undefined} serverNow={view.serverNow}>
      {(left) => (
        <SeatAvatar
          id={player?.id ?? ''}
          name={player?.name}
          avatarUrl={player?.avatarUrl}
          size={size}
          active={onTurn}
          progress={left === null ? undefined : left / turnMs}
          connected={player?.connected !== false}
          isMe={seat === view.mySeat}
        />
      )}
    </Countdown>
  );
});

const Chips = memo(function Chips({ k, counted, mySeat, seat }: TavlaTablePartProps & { seat: number }) {
  // The colour depends on whose screen this is, not on the seat number: the viewer's checkers are
  // ivory in either seat.
  return (
    <>
      <PipChip k={k} pips={pipCount(counted, seat)} ivory={seat === mySeat} />
      <StateChip k={k} bar={counted.bar[seat]} home={homeCount(counted, seat)} off={counted.off[seat]} />
    </>
  );
});

const Scores = memo(function Scores({ view, roster, k, mySeat, width }: TavlaTablePartProps & { width?: number }) {
  const opp = seatName(view, roster, 1 - mySeat);
  // The order must match the names on the left: the other player first, then the viewer. With
  // `mySeat` 1 the seats are read as 0, 1. A missing player scores 0.
  const [theirs, mine] = [1 - mySeat, mySeat].map((seat) => view.players[seat]?.score ?? 0);
  // `view` can change without a change of name or score. Keeping the array in that case lets the
  // memoized table skip the render.
  const rows = useMemo(
    () => [
      { name: opp, score: theirs, me: false, ivory: false },
      { name: 'Sen', score: mine, me: true, ivory: true },
    ],
    [opp, theirs, mine],
  );
  // In portrait `width` is undefined, which makes the table fall back to its own default.
  return <ScoreTable k={k} round={view.round} target={view.target} rows={rows} width={width} />;
});

const Turn = memo(function Turn({ view, roster, k, mySeat, maxWidth }: TavlaTablePartProps & { maxWidth?: number }) {
  const playing = view.phase === 'playing';
  // Between rounds nobody is on turn, whatever `view.turn` still says.
  const mine = playing && view.turn === mySeat;
  // A column may be too narrow for a name on the same line.
  const separator = maxWidth === undefined ? ' ' : '\n';
  // Upper-casing comes last, after the case ending has been added, and follows Turkish rules,
  // where i becomes İ. The line break survives it, and the turn pill splits the label there.
  const theirs = upperTr(
    `Sıra${separator}${withLocative(briefRivalName(seatName(view, roster, 1 - mySeat), SEAT_NAME_MAX))}`,
  );
  const label = mine ? 'SIRA SENDE' : playing ? theirs : 'EL BİTTİ';
  // Only the viewer's own turn gets a deadline here, as the pill shows seconds for no one else.
  // Whole seconds are enough for text, hence the interval.
  return (
    <Countdown deadline={mine ? view.deadline : undefined} serverNow={view.serverNow} everyMs={1000}>
      {(left) => <TurnPill k={k} mine={mine} label={label} seconds={formatLeft(left)} maxWidth={maxWidth} />}
    </Countdown>
  );
});

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center' },
  topSeat: { alignItems: 'center' },
  topScores: { position: 'absolute', left: 8, top: 2 },
  topChips: { position: 'absolute', right: 10, alignItems: 'flex-end' },
  middle: { alignItems: 'center', justifyContent: 'center' },
  fromTop: { alignItems: 'center' },
  letsThrough: { pointerEvents: 'box-none' },
  statusBand: { paddingHorizontal: 12 },
  bottom: { flexDirection: 'row', alignItems: 'center', paddingHorizontal: 10 },
  mySide: { flex: 1, alignItems: 'flex-start' },
  noTouch: { pointerEvents: 'none' },
  columnChips: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', justifyContent: 'center' },
});
