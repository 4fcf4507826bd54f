/*
 * Draws the tavla table from the current view and lays over it what the view doesn't contain: a
 * checker in flight, notices, and the player's own unfinished move. The motion and notice hooks
 * run first, because the move hook needs their suppress, say and closeOpening. From the results,
 * the table derives which board to show, which to count, which dice lie on it and what the status
 * line says. Portrait and landscape share the board and differ only in the bands or columns around
 * it. The round-end card waits until no flight is left.
 */
import { memo, useCallback, useMemo, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { readyNextRound, useGameSession } from '../../core/service/gameSession';
import { Countdown } from '../../table/match/countdown';
import { useTopBarBottom } from '../../table/match/GameFrame';
import { briefRivalName, type NamesAndAvatarsById, seatFace, seatName } from '../../table/match/seatNames';
import { useStageSize } from '../../table/match/useStageSize';
import { useAppSafeArea } from '../../ui/insets';
import { useDecorReduced, useSystemReducedMotion } from '../../ui/reducedMotion';
import { tableLayout } from './layout';
import { useTavlaMoves } from './moves';
import { type TavlaEventNoticeState, useTavlaEventNotices } from './notices';
import { OpeningCard } from './OpeningCard';
import { LAYER } from './pieces';
import { boardOf, diceFaces, diceText, drop, lift, optimisticTavlaBoard } from './planning';
import { type RoundEndRowData, TavlaRoundEnd } from './RoundEnd';
import { useTavlaMotion } from './replay';
import { canRoll, countAt, type TavlaView } from './rules/view';
import { RollButton, type StatusLineContent, StatusPill } from './StatusWidgets';
import {
  absoluteStyleOf,
  OpponentBand,
  OpponentColumn,
  OwnPlayerBand,
  OwnPlayerColumn,
  type TavlaTablePartProps,
} from './TableSides';
import { HitFlash, type ShownDice, TavlaBoard } from './TavlaBoard';

const FIRST_DICE: readonly number[] = [6, 5];
/**
 * One shared empty array, so that the board gets an unchanged prop for as long as nothing can be
 * moved.
 */
const NONE: readonly never[] = [];

interface TavlaTableProps {
  view: TavlaView;
  roster: NamesAndAvatarsById;
  landscape: boolean;
}

export const TavlaTable = memo(function TavlaTable({ view, roster, landscape }: TavlaTableProps) {
  const insets = useAppSafeArea();
  const { w, h, onLayout } = useStageSize(useTopBarBottom());
  // Taken apart so that the layout depends on the numbers and isn't computed again merely because
  // the insets object is a new one.
  const { left, right, bottom } = insets;
  const layout = useMemo(
    () => tableLayout(w, h, landscape, { left, right, bottom }),
    [w, h, landscape, left, right, bottom],
  );
  // `lying` holds the landscape measurements and also serves as the switch: without it, the table
  // uses bands and the height of the portrait board.
  const { g, k, lying } = layout;
  const reduced = useSystemReducedMotion();
  const decor = !useDecorReduced();
  // Anything but 1 counts as seat 0, so `1 - mySeat` is always the other seat.
  const mySeat = view.mySeat === 1 ? 1 : 0;
  const opp = seatName(view, roster, 1 - mySeat);

  const events = useGameSession((session) => session.events);
  // Keeps the number of the events that were there at mount, since useState ignores its argument
  // afterwards. Dice may fall only for later events: a table opened at 7 shows the throw of 7 at
  // rest, and the first one that can tumble is that of 8.
  const [openedAt] = useState(events.seq);
  const motion = useTavlaMotion(view, reduced);
  const notices = useTavlaEventNotices(view, opp, events, reduced);
  const { suppress } = motion;
  const { say, closeOpening } = notices;
  const moves = useTavlaMoves(view, { say, closeOpening, suppress });
  const { busy, preview, dragged, active, myTurn } = moves;

  const playing = view.phase === 'playing';
  const isMyRoll = canRoll(view);
  // Keeps the same board object until a checker moves, so that the checkers don't re-render with every view.
  const boardKey = [view.points, view.bar, view.off].join('|');
  // biome-ignore lint/correctness/useExhaustiveDependencies: `boardKey` changes whenever the board does
  const live = useMemo(() => boardOf(view), [boardKey]);
  const flight = motion.flight;
  // The board to show instead of `live`, or null if there is nothing to change. The player's
  // previewed move comes first. Without one, a dragged checker is taken off its point, but not
  // during a flight.
  const display = useMemo(() => {
    if (preview) return optimisticTavlaBoard(preview, live, flight, mySeat);
    // If the player's time ran out, the dragged checker may have been played automatically.
    const isStillThere =
      dragged === 'bar' ? live.bar[mySeat] > 0 : dragged !== null && countAt(live, mySeat, dragged) > 0;
    // `isStillThere` is already false for null. The repeated check narrows the type of `dragged`
    // for lift.
    return !flight && dragged !== null && isStillThere ? lift(live, mySeat, dragged) : null;
  }, [preview, flight, live, dragged, mySeat]);
  // `live` already contains the moves that are still being animated. So count the board of the current flight instead.
  const counted = useMemo(
    () => (!preview && flight ? drop(flight.base, flight.seat, flight.to) : (preview ?? live)),
    [preview, flight, live],
  );

  const dice = useShownDice(view, notices.lostThrow, notices.falls && events.seq > openedAt);
  const ownDice = useOwnDice(view);
  const partProps: TavlaTablePartProps = { view, roster, k, counted, mySeat };

  // The notice can outlast the round, so the phase decides as well whether the card may be shown.
  const opening = playing ? notices.opening : null;
  // In landscape, the status is on the board, where it would cover part of the opening card.
  const status =
    lying && opening ? null : statusLineContent(partProps, notices, moves, lying ? briefRivalName(opp, 12) : opp);
  const edgeProps = {
    ...partProps,
    status: status ? <StatusPill {...status} k={lying ? 0.92 * k : k} decor={decor} /> : null,
    // A function, because the band or column around it chooses the size. While a move is busy, the
    // button stays in place but is disabled.
    rollButton: (width: number, height: number) =>
      isMyRoll ? <RollButton onPress={moves.roll} disabled={busy} width={width} height={height} decor={decor} /> : null,
  };

  // During a drag, `sources` is empty so that no other checker is offered, but `dragSources` has
  // to stay filled: useCheckerDrag sends a held checker home as soon as it has no sources left.
  return (
    <View onLayout={onLayout} style={styles.table}>
      {lying ? <OpponentColumn {...partProps} layout={lying} /> : <OpponentBand {...partProps} />}
      {/* The same element in both orientations, so rotating the phone neither throws the dice again nor drops
          a dragged checker. */}
      <View
        collapsable={false}
        style={[styles.board, lying ? absoluteStyleOf(lying.board) : { height: layout.boardH + 6 }]}
      >
        <View collapsable={false} style={{ width: g.w, height: g.h }}>
          <TavlaBoard
            g={g}
            mySeat={mySeat}
            board={live}
            display={display}
            flight={flight}
            onLanded={motion.land}
            sources={myTurn && !busy && dragged === null ? moves.sources : NONE}
            dragSources={myTurn && !busy ? moves.sources : NONE}
            selected={dragged === null ? active : null}
            targets={moves.targets}
            dice={dice}
            idleDice={isMyRoll && !busy ? ownDice : null}
            showSlots={playing}
            decor={decor}
            onPoint={moves.tapPoint}
            onBar={moves.tapBar}
            onOff={moves.tapOff}
            onRoll={moves.roll}
            drag={moves.drag}
          />
          <View style={[styles.over, LAYER.fx]}>
            {motion.hitAt ? <HitFlash g={g} at={motion.hitAt} mySeat={mySeat} /> : null}
            {opening ? (
              <OpeningCard
                key={opening.key}
                mine={opening.dice[mySeat]}
                theirs={opening.dice[1 - mySeat]}
                iStart={opening.starter === mySeat}
                ties={opening.ties}
                oppName={opp}
                decor={!reduced}
                onClose={closeOpening}
                width={Math.min(320, g.w - 28)}
              />
            ) : null}
          </View>
        </View>
      </View>
      {lying ? <OwnPlayerColumn {...edgeProps} layout={lying} /> : <OwnPlayerBand {...edgeProps} />}
      {/* Wait until the last checker has landed. */}
      {flight ? null : <RoundEnd {...partProps} width={Math.min(w - 24, 330 * k)} />}
    </View>
  );
});

/** Returns the dice on the board: those of the current turn or, for a moment, a throw that couldn't be played. */
function useShownDice(view: TavlaView, lostThrow: TavlaEventNoticeState['lostThrow'], roll: boolean): ShownDice | null {
  // The key identifies the throw by round and turn, for example "2:4", and leaves out the
  // remaining dice. Playing a die therefore changes `used` but not the key. The "lost" prefix
  // keeps the key of a lost throw from ever equaling that of a turn.
  return useMemo(() => {
    if (view.phase !== 'playing') return null;
    if (view.rolled) {
      const faces = diceFaces(view.dice, view.remaining);
      return { ...faces, navy: view.turn !== view.mySeat, key: `${view.round}:${view.turnSeq}`, roll };
    }
    // Reached only while the current turn has no throw yet, so new dice replace the lost ones at
    // once.
    if (!lostThrow) return null;
    // Only the values are taken from diceFaces, because nothing remains of a lost throw. None of
    // its dice was played, so each is marked as unused.
    const { values } = diceFaces(lostThrow.dice, NONE);
    return {
      values,
      used: values.map(() => false),
      navy: lostThrow.seat !== view.mySeat,
      key: `lost${lostThrow.key}`,
      roll,
    };
  }, [view, lostThrow, roll]);
}

/**
 * Returns the dice of the last turn in which the player could move, or `FIRST_DICE` if this table hasn't shown one yet.
 * The board shows them again before the player's next throw.
 */
function useOwnDice({ rolled, turn, mySeat, dice }: TavlaView) {
  const [own, setOwn] = useState(FIRST_DICE);
  // Compares the values, not the arrays. Once [3, 1] has replaced [6, 5], the next render finds
  // them equal, which ends the repeated rendering that setOwn causes below. The same throw in a
  // new array also keeps the old array, so the board's prop doesn't change.
  const isNew = rolled && turn === mySeat && dice.length === 2 && (dice[0] !== own[0] || dice[1] !== own[1]);
  // Setting state during render makes React run the component again right away, before its
  // children, so the outdated dice never reach the board.
  if (isNew) setOwn(dice);
  return own;
}

/**
 * The first case that fits wins, so the order matters: a toast covers everything, nothing else is
 * said outside play, and `busy` comes before the drag and selection hints.
 */
function statusLineContent(
  { view, roster }: TavlaTablePartProps,
  { toast, falls }: ReturnType<typeof useTavlaEventNotices>,
  { myTurn, busy, dragged, active }: ReturnType<typeof useTavlaMoves>,
  opp: string,
): StatusLineContent | null {
  if (toast) return { kind: toast.tone, text: toast.text, spokenText: toast.spokenText };
  if (view.phase !== 'playing') return null;
  if (!myTurn) {
    // While the dice fall, the text must not reveal them. With 6 and 5, it stays at "düşünüyor"
    // until they rest and then becomes "oynuyor · 6-5".
    const text = view.rolled && !falls ? `${opp} oynuyor · ${view.dice.join('-')}` : `${opp} düşünüyor`;
    return { kind: 'wait', ...seatFace(view, roster, view.turn), text };
  }
  // Announce nothing while the opponent's dice are still tumbling. If the opponent couldn't play them, a toast will say
  // so first.
  if (!view.rolled)
    return { kind: 'hint', left: 'Zara dokun ya da yukarı fırlat', spokenText: falls ? '' : 'Zara dokun' };
  if (busy) return { kind: 'hint', left: 'Oynanıyor…' };
  if (dragged !== null) return { kind: 'hint', left: 'Parlayan yere bırak' };
  // The bar is tested first, because it is also a non-null source and would otherwise get the
  // general hint.
  const left = active === 'bar' ? 'Kırık taşını içeri sok' : active !== null ? 'Gideceği yere dokun' : 'Taşını sürükle';
  // Held back until the dice rest, like the opponent's throw. It is also the spoken text, so what
  // gets announced is the remaining dice and not the hint about touch.
  const right = falls ? '' : diceText(view.remaining);
  return { kind: 'hint', left, right, spokenText: right };
}

function RoundEnd({ view, roster, k, mySeat, width }: TavlaTablePartProps & { width: number }) {
  const { round, result, matchOver } = view;
  // Stores the round and not just a flag, so that it expires by itself: after a press in round 2,
  // `readyRound === round` holds for round 2 and is false again in round 3.
  const [readyRound, setReadyRound] = useState<number | null>(null);
  const requestNextRound = useCallback(() => {
    setReadyRound(round);
    readyNextRound();
  }, [round]);
  // This return has to stay below the hooks, because React needs the same hooks in every render,
  // including those during play.
  if (view.phase === 'playing' || !result) return null;

  // The player's row comes first. If the player wins a mars worth 2 points, that row gets delta 2
  // and no mars mark, and the rival's gets delta 0 and the mark, because mars belongs to the
  // loser.
  const rows = [mySeat, 1 - mySeat].map((seat): RoundEndRowData => {
    const me = seat === mySeat;
    const won = seat === result.winner;
    return {
      key: String(seat),
      name: seatName(view, roster, seat),
      ...seatFace(view, roster, seat),
      sub: `${view.off[seat]} taş ${me ? 'topladın' : 'topladı'} · toplam ${view.players[seat]?.score ?? 0}`,
      delta: won ? result.points : 0,
      me,
      mars: result.mars && !won,
    };
  });
  // After the match, no next round follows, so there is no deadline to count down to. Seconds are
  // rounded up: 1200 ms show as 2, and 0 appears only when no time is left.
  return (
    <Countdown deadline={matchOver ? undefined : view.deadline} serverNow={view.serverNow} everyMs={1000}>
      {(left) => (
        <TavlaRoundEnd
          k={k}
          width={width}
          round={round}
          rows={rows}
          note={verdict(result, mySeat, seatName(view, roster, 1 - mySeat))}
          mars={result.mars}
          matchOver={matchOver}
          secondsLeft={left === null ? null : Math.ceil(left / 1000)}
          ready={readyRound === round}
          onNext={requestNextRound}
        />
      )}
    </Countdown>
  );
}

/**
 * For a mars, the sentence is about the loser, who collected nothing; otherwise it is about the
 * winner. The points in these texts are fixed, so they must be kept in step with `result.points`.
 */
function verdict({ mars, winner }: NonNullable<TavlaView['result']>, mySeat: number, opp: string): string {
  const won = winner === mySeat;
  if (mars) return `${won ? 'Rakip hiç' : 'Hiç'} taş ${won ? 'toplayamadı' : 'toplayamadın'} → mars, 2 puan`;
  return won ? 'Taşlarını ilk sen topladın → 1 puan' : `Taşlarını ilk ${opp} topladı → 1 puan`;
}

/**
 * `over` covers the whole board, so it has to ignore touches for taps and drags to reach the
 * checkers beneath it.
 */
const styles = StyleSheet.create({
  table: { flex: 1 },
  // Keeps a dragged checker above the bands or columns around the board.
  board: { zIndex: 1, alignItems: 'center', justifyContent: 'center' },
  over: { ...StyleSheet.absoluteFill, alignItems: 'center', justifyContent: 'center', pointerEvents: 'none' },
});
