/*
 * Draws the Batak table and turns the player's touches into game actions. Each new view comes in
 * as a prop, and its events are folded into a displayed state that may lag behind the view while a
 * card flies or a trick is swept up. The parts take facts such as the turn, the bids and the hand
 * from the view, but the trick and the trick counts from the displayed state. What the player may
 * do is worked out once from the view and handed to the parts. Bids, passes and the trump choice
 * go out through the hand's `send`, readiness for the next deal through the session service.
 */
import { memo, type ReactNode, useCallback, useMemo, useState } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { readyNextRound, useGameSession } from '../../core/service/gameSession';
import { Countdown } from '../../table/match/countdown';
import type { NamesAndAvatarsById } from '../../table/match/seatNames';
import { useShownItemTimeout, useStateFromEvents } from '../../table/match/tableEvents';
import { useStageSize } from '../../table/match/useStageSize';
import { useAppSafeArea } from '../../ui/insets';
import { useDecorReduced, useSystemReducedMotion } from '../../ui/reducedMotion';
import { useLatest } from '../../ui/useLatest';
import { PlayingCard } from '../cards/CardFace';
import { FlyingCard, TableLayer, useOnce } from '../cards/layers';
import type { Suit } from '../cards/suitsAndRanks';
import { BidBadge, BidChip, ScoreTable, TrumpBadge } from './Badges';
import { BatakDealEnd } from './DealEndSheet';
import { BatakOval } from './Felt';
import { type BatakGeometry, batakGeo, relSeat, SELECT_LIFT } from './geometry';
import { HandFan, ThrowButton, useHandDrag, useHandPlaces } from './Hand';
import { MySide } from './MySide';
import { BidBubble, StatusPill } from './Notices';
import { OppSeat } from './OppSeat';
import { BidPanel, TrumpPanel } from './Panels';
import { SEATS, teamOf } from './rules/cards';
import { batakTurnMs } from './rules/steps';
import { type BatakLegal, type BatakView, leadingSeat, legalFromView } from './rules/view';
import {
  advancePlayAnimation,
  applyViewToDisplay,
  buildPlayAnimation,
  type CardPlayAnimation,
  createTableDisplayState,
  getCardPlayStageMs,
  shownTrick,
  shownTrickCounts,
  sweptCardFlights,
  type TableDisplayState,
} from './scene';
import { EmptySlot, TrickCardView } from './TrickCards';
import {
  bidChipSubtitle,
  bidLabel,
  dealResultRows,
  dealResultText,
  knownTrump,
  lastBids,
  nameOf,
  scoreLines,
  statusLineContent,
  trumpBadgeSubtitle,
} from './tableTexts';
import { FLY_MS, SWEEP_FLIGHT_MS } from './timing';
import { type HandInteraction, useHand } from './useHand';

/** Height of the bar above the table, in points. Used to estimate the table's size until it has been measured. */
const FRAME_BAR_H = { lying: 46, upright: 50 };
/**
 * How long a notice stays on the table, in milliseconds, by its kind.
 */
const NOTICE_MS = { info: 2000, warn: 2200 };
const POP_MS = 600;

interface BatakTableProps {
  view: BatakView;
  roster: NamesAndAvatarsById;
}

/**
 * Owns the state that the parts share: the hand's interaction, the displayed state and the legal
 * moves. The parts get them as props from the same render, so they cannot disagree with each
 * other.
 */
export const BatakTableView = memo(function BatakTableView({ view, roster }: BatakTableProps) {
  const insets = useAppSafeArea();
  const geo = useGeometry(view, insets);
  const reduced = useSystemReducedMotion();
  // `reduced` turns off movement such as dealing and sweeping, while `decor` controls ornaments
  // such as the pop of the trump badge.
  const decor = !useDecorReduced();

  // `useHand` needs a way to warn before the displayed state exists, and the displayed state in
  // turn needs values from the hand. Going through `useLatest` breaks this circle: `setShown`,
  // declared further down, is looked up only when a warning is raised, which must not happen
  // during this render. One full stop at the end of the text is dropped.
  const showWarning = useLatest((text: string) =>
    setShown((now) => ({ ...now, notice: { id: -Date.now(), kind: 'warn', text: text.replace(/\.$/, '') } })),
  );
  // Gives the hand a function that stays the same across renders, although the one behind the ref
  // changes.
  const warn = useCallback((text: string) => showWarning.current(text), [showWarning]);
  const hand = useHand(view, warn, geo.area.p(7));
  const { droppedId, pressedId, dragId, selectedId } = hand;
  // The displayed state starts from the first view and afterwards changes through events, so a
  // played card can be animated instead of just appearing in its new place.
  const [shown, setShown] = useStateFromEvents(view, createTableDisplayState, (before, events) =>
    applyViewToDisplay(before, events, view, {
      nameOf: (seat) => nameOf(view, roster, seat),
      // Only the hand knows which card the player has dropped on the table and which one is
      // raised. `droppedId` is a ref, so it is read at the moment the scene is built, not when
      // this component last rendered.
      sceneOf: (list, last) =>
        buildPlayAnimation(list, last, geo.area, { droppedId: droppedId.current, raisedId: pressedId, still: reduced }),
    }),
  );
  const { scene, notice } = shown;
  // Moves the animation on when the time of its current stage is up. If that yields another scene,
  // the new scene gets a time of its own, until no scene is left.
  useShownItemTimeout(scene, scene ? getCardPlayStageMs(scene) : 0, (done) =>
    setShown((now) => advancePlayAnimation(now, done)),
  );
  // Remove the notice only if it is still the one whose time ran out. If a warning has replaced it
  // in the meantime, the comparison fails and the warning stays.
  useShownItemTimeout(notice, notice ? NOTICE_MS[notice.kind] : 0, (done) =>
    setShown((now) => (now.notice === done ? { ...now, notice: null } : now)),
  );

  // Taken from the view and not from the displayed state, so the legal moves do not wait for a
  // running animation.
  const legal = useMemo(() => legalFromView(view), [view]);
  const playable = useMemo(() => new Set(legal.cards), [legal]);
  // Besides the hand, this controls the throw button, the marking of the player's empty slot and
  // the glow of the leading card.
  const mustPlay = legal.stage === 'play';
  const handProps = { view, geo: geo.area, hand, playable, mustPlay };
  // The fan and the drag must agree on where the cards lie, so the places are computed once and
  // given to both.
  const places = useHandPlaces(handProps);
  const drag = useHandDrag(handProps, places);
  const partProps = { view, roster, geo: geo.area, shown, legal, decor };
  // This is -1 when nothing is selected, and also when the selected card has left the hand. The
  // throw button is not drawn then.
  const selectedIndex = view.myHand.findIndex((card) => card.id === selectedId);

  // The layers are written from back to front: table, dragged card, notices, panels. The bottom
  // inset is padding on the outer view, so the inner view, whose size is measured, does not
  // include it. The result of a deal waits until no scene is left, so the last trick is swept up
  // before the result covers the table.
  return (
    <View style={[styles.fill, { paddingBottom: insets.bottom }]}>
      <View
        onLayout={geo.onLayout}
        // A touch beside the cards deselects the selected card. Ignore a second finger, because React Native calls this
        // function for it even if it touches a card.
        onStartShouldSetResponder={({ nativeEvent }) => selectedId !== null && nativeEvent.touches.length === 1}
        onResponderRelease={hand.clear}
        style={styles.fill}
      >
        <TableLayer name="table" testID="batak-layer-table">
          <BatakOval geo={geo.area} />
          <Badges {...partProps} />
          <Opponents {...partProps} />
          {view.stage === 'play' ? <Trick {...partProps} mustPlay={mustPlay} /> : <Chip {...partProps} />}
          <MySide {...partProps} />
          <HandFan {...handProps} places={places} dealKey={shown.dealKey} deals={!reduced} />
          {view.phase === 'playing' && view.myHand.length > 0 ? drag.table : null}
        </TableLayer>
        <TableLayer name="drag" testID="batak-layer-drag">
          {dragId ? drag.ghost : null}
          {selectedIndex >= 0 ? (
            <ThrowButton
              p={geo.area.p}
              slot={geo.area.handSlot(selectedIndex, view.myHand.length, SELECT_LIFT)}
              card={view.myHand[selectedIndex]}
              canThrow={mustPlay}
              onThrow={hand.throwCard}
            />
          ) : null}
        </TableLayer>
        <TableLayer name="notice" testID="batak-layer-notice">
          {view.phase === 'playing' && view.stage !== 'play' ? <Bubbles {...partProps} /> : null}
          <StatusLine {...partProps} />
          {scene ? <Flights geo={geo.area} scene={scene} mySeat={view.mySeat} dragId={dragId} still={reduced} /> : null}
        </TableLayer>
        <TableLayer name="panel" testID="batak-layer-panel">
          <Choices {...partProps} hand={hand} />
          {scene ? null : <DealEnd {...partProps} />}
        </TableLayer>
      </View>
    </View>
  );
});

/**
 * Computes the table's layout from the measured stage size. Before the first measurement, the size
 * is estimated by leaving out the insets and the bar: with insets of 24 and 16 in an upright
 * window, that is 24 + 50 + 16 = 90 points. A square window counts as upright.
 */
function useGeometry({ pairs }: BatakView, { top, bottom, left, right }: ReturnType<typeof useAppSafeArea>) {
  const window = useWindowDimensions();
  const barH = window.width > window.height ? FRAME_BAR_H.lying : FRAME_BAR_H.upright;
  const { w, h, onLayout } = useStageSize(top + barH + bottom);
  // The insets are passed as single numbers, so a new insets object with equal values does not
  // cause a new layout. A match in pairs is laid out for two sides, otherwise for every seat.
  const area = useMemo(() => batakGeo(w, h, { left, right }, pairs ? 2 : SEATS), [w, h, left, right, pairs]);
  return { area, onLayout };
}

/**
 * Props shared by the parts of the table. `view` is the latest state of the match and `shown` is
 * how much of it the player has seen so far. While a scene runs the two can differ, so choose
 * deliberately which one a part reads.
 */
export interface BatakTablePartProps extends BatakTableProps {
  geo: BatakGeometry;
  shown: TableDisplayState;
  legal: BatakLegal;
  decor: boolean;
}

function Badges({ view, roster, geo, shown, decor }: BatakTablePartProps) {
  const rows = useMemo(() => scoreLines(view, roster), [view, roster]);
  // Tied to the key in the displayed state, so the pop belongs to a change of that key and not to
  // an ordinary render.
  const pop = useOnce(shown.trumpKey, POP_MS, decor);
  // While nobody holds the bid, `bidder` is null and the badge shows a dash. A bid of 0 is left
  // blank instead of being written as a number.
  const { bidder, bid } = view;
  return (
    <>
      <ScoreTable geo={geo} round={view.round} deals={view.deals} rows={rows} />
      <TrumpBadge geo={geo} trump={knownTrump(view)} sub={trumpBadgeSubtitle(view)} pop={pop} />
      <BidBadge geo={geo} text={bidder === null ? '—' : nameOf(view, roster, bidder)} value={bid ? String(bid) : ''} />
    </>
  );
}

interface SideShiftProps {
  geo: BatakGeometry;
  legal: BatakLegal;
  /**
   * The seat as seen by the player: 0 is the player, 1 and 3 are the side seats, 2 is opposite.
   */
  rel: number;
  children: ReactNode;
}

/** Moves its children up if they belong to a side seat and the player's bid or trump panel needs the space. */
function SideShift({ geo, legal, rel, children }: SideShiftProps) {
  // Only odd values are side seats: 1 and 3 leave a remainder of 1 and move, while 0 and 2 stay
  // where they are.
  const isBesidePanel = rel % 2 === 1 && (legal.stage === 'bid' || legal.chooseTrump);
  // At rest the shift is 0 instead of missing, so the transition has a value to start from and to
  // return to.
  const shiftStyle = { transform: [{ translateY: isBesidePanel ? -geo.panel.rise : 0 }] };
  return (
    <Animated.View pointerEvents="box-none" style={[styles.sides, shiftStyle, SLIDES]}>
      {children}
    </Animated.View>
  );
}

/**
 * Reanimated runs this as a transition whenever the `transform` style changes, so no shared value
 * is needed. The duration is in milliseconds.
 */
const SLIDES = { transitionProperty: 'transform', transitionDuration: 220 } as const;

function Opponents({ view, roster, geo, shown, legal }: BatakTablePartProps) {
  const turnMs = batakTurnMs(useGameSession((session) => session.options));
  const { mySeat, phase, stage, turn, bidder, bid, pairs } = view;
  // Comes from the displayed state, so a trick is not added to its winner's count before it has
  // been swept up.
  const tricks = shownTrickCounts(shown);
  const bidsBySeat = lastBids(view.bids);
  return view.players.map((player, seat) => {
    const rel = relSeat(seat, mySeat) as 0 | 1 | 2 | 3;
    // The player's own seat is drawn by `MySide`.
    if (rel === 0) return null;
    const active = phase === 'playing' && turn === seat;
    // While bidding goes on, a seat shows what its player said last. Afterwards only the bidder's
    // seat shows a bid. The deadline goes to the active seat alone, so no other seat gets a
    // countdown. A player without a `connected` flag counts as connected.
    return (
      <SideShift key={seat} geo={geo} legal={legal} rel={rel}>
        <OppSeat
          geo={geo}
          rel={rel}
          id={player.id}
          name={nameOf(view, roster, seat)}
          avatarUrl={player.avatarUrl}
          connected={player.connected !== false}
          handCount={player.handCount}
          tricks={tricks[seat]}
          active={active}
          deadline={active ? view.deadline : undefined}
          serverNow={active ? view.serverNow : undefined}
          turnMs={turnMs}
          bid={bidder === seat && bid > 0 && stage !== 'bid' ? bid : null}
          said={stage === 'bid' ? bidLabel(bidsBySeat.get(seat)) : ''}
          partner={pairs && teamOf(seat) === teamOf(mySeat)}
          showTricks={stage === 'play'}
        />
      </SideShift>
    );
  });
}

function Trick({ view, roster, geo, shown, mustPlay, decor }: BatakTablePartProps & { mustPlay: boolean }) {
  const { mySeat, trump, phase, turn } = view;
  // The displayed trick can still hold cards that the view has already cleared, which keeps them
  // on the table until they are swept up.
  const trick = shownTrick(shown);
  const leader = leadingSeat({ trick, trump });
  // A single card has not beaten anything yet. It gets the label for opening the trick, not the
  // one for leading it.
  const isContested = trick.length > 1;
  // From the moment the last card has landed until the scene ends, empty places stay blank, so
  // that they do not invite a card for the next trick.
  const isTrickOver = shown.scene !== null && shown.scene.stage !== 'fly';
  const slots = view.players.map((_, seat) => {
    const rel = relSeat(seat, mySeat);
    // For a seat that has not played, this is -1, and `trick[-1]` below is undefined.
    const order = trick.findIndex((entry) => entry.seat === seat);
    const playedEntry = trick[order];
    if (!playedEntry) {
      if (isTrickOver) return null;
      return (
        <EmptySlot
          key={seat}
          p={geo.pt}
          pose={geo.trick(rel)}
          mine={rel === 0 && mustPlay}
          waiting={rel !== 0 && phase === 'playing' && turn === seat}
          decor={decor}
        />
      );
    }
    const leading = isContested && leader === seat;
    // `SEATS` is above every index in the trick, so the leading card lies on top. A card counts as
    // a cut only if it is a trump in a trick opened with another suit: with hearts as trump, a
    // heart on a spade is a cut, a heart on a heart is not.
    return (
      <TrickCardView
        key={seat}
        p={geo.pt}
        pose={geo.trick(rel)}
        card={playedEntry.card}
        label={leading ? 'ÖNDE' : trick[0].seat === seat ? 'AÇTI' : null}
        leading={leading}
        // Later cards cover earlier ones, and the winning card is on top.
        order={leading ? SEATS : order}
        cut={playedEntry.card.suit === trump && trick[0].card.suit !== trump}
        glow={leading && mustPlay}
        decor={decor}
        who={seat === view.mySeat ? 'Sen attın' : `${nameOf(view, roster, seat)} attı`}
      />
    );
  });
  // `collapsable={false}` keeps React Native from flattening this view away. Without a view of
  // their own, the cards' `zIndex` values would compete with the rest of the table.
  return (
    <View collapsable={false} style={styles.trick}>
      {slots}
    </View>
  );
}

/** The chip in the middle of the table while another player bids or chooses the trump. */
function Chip({ view, roster, geo, legal }: BatakTablePartProps) {
  // On the player's own turn a panel is shown instead of the chip.
  if (view.phase !== 'playing' || legal.myTurn) return null;
  return <BidChip geo={geo} value={view.bid} sub={bidChipSubtitle(view, roster)} />;
}

function Bubbles({ view, geo, legal }: BatakTablePartProps) {
  const bids = [...lastBids(view.bids).values()];
  // Both the value and the seat must match for the highlight. If seat 1 holds the bid with 6, only
  // the 6 of seat 1 is marked, and a pass, being null, never is.
  return bids.map(({ seat, value }) => {
    const rel = relSeat(seat, view.mySeat);
    return (
      <SideShift key={seat} geo={geo} legal={legal} rel={rel}>
        <BidBubble p={geo.p} place={geo.bubbles[rel]} value={value} high={value === view.bid && seat === view.bidder} />
      </SideShift>
    );
  });
}

function StatusLine({ roster, geo, shown, legal, decor }: BatakTablePartProps) {
  const status = useMemo(() => statusLineContent(shown, roster, legal), [shown, roster, legal]);
  return <StatusPill geo={geo} status={status} decor={decor} />;
}

interface FlightsProps {
  geo: BatakGeometry;
  scene: CardPlayAnimation;
  mySeat: number;
  dragId: string | null;
  still: boolean;
}

/**
 * Draws the cards in motion. In the `fly` stage that is one card on its way to its place in the
 * trick, in the `sweep` stage the whole trick on its way to the winner. The scene's id is part of
 * the keys, so a new scene mounts new cards that start from the beginning.
 */
function Flights({ geo, scene, mySeat, dragId, still }: FlightsProps) {
  const { stage, fly, full, winner } = scene;
  // A card that the player has dropped on the table may still be drawn there by `useHandDrag`. It needs no flight then.
  if (stage === 'fly' && fly.card.id !== dragId) {
    return (
      <FlyingCard
        key={`fly${scene.id}`}
        from={fly.from}
        to={geo.trick(relSeat(fly.seat, mySeat))}
        duration={FLY_MS}
        lift={fly.hops ? geo.p(14) : 0}
      >
        <PlayingCard variant="batak" card={fly.card} width={geo.trickW} shadow="strong" />
      </FlyingCard>
    );
  }
  // Also reached in the `fly` stage when the played card is the one being dragged, and then
  // nothing is drawn. With reduced motion the trick disappears without a flight.
  if (stage !== 'sweep' || !full || winner === null || still) return null;
  return sweptCardFlights(geo, full, winner, mySeat).map(({ card, seat, ...flight }) => (
    <FlyingCard key={`sweep${scene.id}:${seat}`} {...flight} duration={SWEEP_FLIGHT_MS}>
      <PlayingCard variant="batak" card={card} width={geo.trickW} shadow="small" />
    </FlyingCard>
  ));
}

/** Shows the panel for bidding or for choosing the trump while it is the player's turn to do so. */
function Choices({ view, roster, geo, legal, hand }: BatakTablePartProps & { hand: HandInteraction }) {
  // Shared with the hand, so the panels are disabled while any action sent through it is under
  // way.
  const { send, sending } = hand;
  const bid = useCallback((value: number) => void send({ type: 'bid', value }), [send]);
  const pass = useCallback(() => void send({ type: 'pass' }), [send]);
  const chooseTrump = useCallback((suit: Suit) => void send({ type: 'trump', suit }), [send]);
  const name = view.bidder === null ? null : nameOf(view, roster, view.bidder);
  // Null until someone has bid, so the panel never gets a name without a bid.
  const current = useMemo(() => (name && view.bid > 0 ? { name, bid: view.bid } : null), [name, view.bid]);
  if (legal.stage === 'bid') {
    return (
      <BidPanel
        geo={geo}
        values={legal.bids}
        canPass={legal.canPass}
        current={current}
        disabled={sending}
        onBid={bid}
        onPass={pass}
      />
    );
  }
  return legal.chooseTrump ? <TrumpPanel geo={geo} bid={view.bid} disabled={sending} onPick={chooseTrump} /> : null;
}

function DealEnd({ view, roster, geo }: BatakTablePartProps) {
  const { round, dealResult: result, phase } = view;
  // Stores the number of the round and not a yes or no, so it expires by itself: after the player
  // is ready in round 3, the comparison in round 4 is 3 === 4, and the button is available again.
  const [readyRound, setReadyRound] = useState<number | null>(null);
  const markReady = useCallback(() => {
    setReadyRound(round);
    readyNextRound();
  }, [round]);
  const content = useMemo(
    () => result && { rows: dealResultRows(view, roster, result), note: dealResultText(view, roster, result) },
    [view, roster, result],
  );
  // Once the service announces the end of the match, the card with the match's result replaces this one.
  const isSettled = useGameSession((session) => session.end !== null);
  // This return has to stay below the hooks, because React needs them to run in the same order on
  // each render.
  if (phase !== 'finished' || !result || !content || isSettled) return null;
  // The time left is in milliseconds and is rounded up: 1200 shows as 2 and 800 as 1, so 0 appears
  // only once the time is up.
  return (
    <Countdown deadline={view.deadline} serverNow={view.serverNow} everyMs={1000}>
      {(left) => (
        <BatakDealEnd
          layout={geo.dealEnd}
          summary={result}
          bidderName={nameOf(view, roster, result.bidder)}
          {...content}
          deals={view.deals}
          matchOver={view.matchOver}
          secondsLeft={left === null ? null : Math.ceil(left / 1000)}
          ready={readyRound === round}
          onNext={markReady}
        />
      )}
    </Countdown>
  );
}

/**
 * `box-none` lets touches that miss the cards reach whatever lies below the trick.
 */
const styles = StyleSheet.create({
  fill: { flex: 1 },
  sides: StyleSheet.absoluteFill,
  // The `zIndex` of each card counts only within this view.
  trick: { ...StyleSheet.absoluteFill, zIndex: 0, pointerEvents: 'box-none' },
});
