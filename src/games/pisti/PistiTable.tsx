/*
 * Draws the pişti table from one player's view and turns touches on that player's hand into plays.
 * The view and the stage size come first: the size gives the geometry `g`, which the floor, seats,
 * hand, drag and animations share so that their positions agree. Events pass through
 * `useTableEventDisplay`, and its result `shown` keeps the pile, the taken stacks and the deals in
 * step with the running animation, while scores and texts come straight from the view. `raised`,
 * the drag slots and the card tags are matched to the sorted hand by index, so they must follow
 * its order.
 */
import { memo, useCallback, useMemo, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { readyNextRound, useGameSession } from '../../core/service/gameSession';
import { Countdown, formatLeft } from '../../table/match/countdown';
import { useTopBarBottom } from '../../table/match/GameFrame';
import { SeatAvatar } from '../../table/match/SeatAvatar';
import {
  briefRivalName,
  type NamesAndAvatarsById,
  SEAT_NAME_MAX,
  seatFace,
  seatName,
} from '../../table/match/seatNames';
import type { GameEventBatch } from '../../table/match/tableEvents';
import { TableText } from '../../table/match/tableText';
import { useStageSize } from '../../table/match/useStageSize';
import { backAndForthAnimation } from '../../ui/bakedAnimation';
import { useAppSafeArea } from '../../ui/insets';
import { Pressable } from '../../ui/Pressable';
import { useDecorReduced, useSystemReducedMotion } from '../../ui/reducedMotion';
import { PlayingCard } from '../cards/CardFace';
import { type CardPlace, useCardDrag } from '../cards/cardDrag';
import { type CardPlayHandlers, useCardPlayHandlers } from '../cards/cardPlays';
import { edgesFromCenters } from '../cards/handStrip';
import { type CardTableScale, DealIn, TableLayer } from '../cards/layers';
import { PistiOval } from './Felt';
import {
  dropTarget,
  dropZone,
  HAND_W,
  handArea,
  handCenters,
  handDragPose,
  type PistiGeometry,
  pistiGeo,
} from './geometry';
import { BobTag, EventPill, LastTaker, ScoreBar, TurnStatus } from './Notices';
import { Deck, OppFan, Pile, TakenStack } from './Piles';
import { PistiAnimationLayer, useScoreBarGlow, useTableEventDisplay } from './PlayScenes';
import { PistiRoundEnd } from './RoundEndSheet';
import { type PistiCard, sortCards } from './rules/cards';
import { pistiTurnMs } from './rules/steps';
import { captureFromView, legalFromView, type PistiView } from './rules/view';
import { buildPlayAnimation, shownPile } from './scene';
import {
  captureTag,
  cardActionLabel,
  getCurrentSeatScore,
  playedCardTexts,
  turnHintText,
  turnTexts,
} from './tableTexts';

/**
 * Delay between neighbouring cards of a deal: card `i` starts after `i * 70` ms, so the fourth
 * starts after 210 ms.
 */
const DEAL_GAP_MS = 70;
/** The tags of neighbouring cards move in opposite directions. */
const BOBS = [0, 900].map((delay) =>
  backAndForthAnimation({ transform: [{ translateY: '0%' }] }, { transform: [{ translateY: '-15%' }] }, 900, delay),
);
const DROP_GLOW = 'rgba(110, 231, 183, 0.9)';
/** How far a tapped card rises while the app waits for its play to be confirmed. */
const PRESS_LIFT = 12;

interface PistiTableProps {
  view: PistiView;
  roster: NamesAndAvatarsById;
}

/**
 * Memoised, so a parent's render with the same view and roster is skipped. State changes in the
 * hooks below still render it.
 */
export const PistiTableView = memo(function PistiTableView({ view, roster }: PistiTableProps) {
  const insets = useAppSafeArea();
  const { w, h, onLayout } = useStageSize(useTopBarBottom() + insets.bottom);
  const { left, right } = insets;
  // Depends on the plain numbers rather than on the insets object, so an equal but new object
  // doesn't rebuild `g` and everything memoised on it.
  const g = useMemo(() => pistiGeo(w, h, { left, right }), [w, h, left, right]);
  // The two settings act separately: `reduced` drops the flying cards and the dealing, while
  // `decor` governs ornaments such as the score bar's glow and the bobbing tags.
  const reduced = useSystemReducedMotion();
  const decor = !useDecorReduced();

  const plays = useCardPlayHandlers(view, legalFromView);
  const { droppedId, dragId } = plays;
  // `droppedId` is a ref, read when a scene is built, so the builder gets the card dropped most
  // recently, not the one from an earlier render. With reduced motion the result is null, and no
  // scene is played.
  const makeScene = (events: GameEventBatch, before: PistiView, now: PistiView) =>
    reduced ? null : buildPlayAnimation(events, before, now, g, droppedId.current);
  const shown = useTableEventDisplay(view, makeScene);
  const { scene, celebration } = shown;
  const glow = useScoreBarGlow(celebration, decor);

  // This order defines the index that the drag callbacks, the slots and `raised` refer to.
  const hand = useMemo(() => sortCards(view.myHand), [view.myHand]);
  const playing = view.phase === 'playing';
  // Derived from the legal cards, not from `view.turn`, so the hand is active just when there is
  // something to play.
  const myTurn = legalFromView(view).length > 0;
  // Parallel to `hand`. Outside the player's turn every entry is false, even for a card that would
  // match the pile.
  const raised = useMemo(
    () => hand.map((card) => myTurn && captureFromView(view, card.id)?.captures === true),
    [hand, myTurn, view],
  );
  const drag = useHandDrag(view, g, hand, raised, plays);

  return (
    <View style={[styles.outer, { paddingBottom: insets.bottom }]}>
      <View onLayout={onLayout} style={styles.stage}>
        <TableLayer name="table" testID="pisti-layer-table">
          <PistiOval g={g} />
          <Floor {...{ view, roster, g, decor, shown }} glows={myTurn && !scene} />
          <Opponent {...{ view, roster, g, shown }} deals={!reduced} />
          <ScoreBar
            st={g.score}
            width={g.scoreW}
            me={getCurrentSeatScore(view, view.mySeat)}
            opp={getCurrentSeatScore(view, 1 - view.mySeat)}
            oppName={briefRivalName(seatName(view, roster, 1 - view.mySeat), SEAT_NAME_MAX)}
            glow={celebration ? glow : undefined}
            target={view.target}
          />
          <MySide {...{ view, roster, g, shown, myTurn }} />
          <Hand
            {...{ view, g, hand, raised, myTurn, plays }}
            dealKey={reduced ? 0 : shown.dealKey}
            dealId={shown.dealKey}
          />
          {playing && hand.length > 0 ? drag.table : null}
        </TableLayer>
        <TableLayer name="drag" testID="pisti-layer-drag">
          {dragId ? drag.ghost : null}
        </TableLayer>
        <TableLayer name="notice" testID="pisti-layer-notice">
          <LastPlay {...{ view, roster, g }} />
          {myTurn ? <CaptureTags {...{ view, g, hand, plays, decor }} /> : null}
          {dragId ? drag.hint : null}
          <PistiAnimationLayer
            g={g}
            scene={scene}
            celebration={celebration}
            mySeat={view.mySeat}
            carried={scene !== null && scene.card.id === dragId}
            decor={decor}
          />
        </TableLayer>
        <TableLayer name="panel" testID="pisti-layer-panel">
          {scene ? null : <RoundEnd {...{ view, roster, g }} />}
        </TableLayer>
      </View>
    </View>
  );
});

type Shown = ReturnType<typeof useTableEventDisplay>;

/**
 * What the parts of the table share: the view, the names and the common geometry.
 */
interface PartProps extends PistiTableProps {
  g: PistiGeometry;
}

/**
 * Connects the general card drag to this hand. It translates the indexes that the drag reports
 * into cards, and passes the result on to `plays`, which owns the pressed and the dragged card.
 */
function useHandDrag(view: PistiView, g: PistiGeometry, hand: PistiCard[], raised: boolean[], plays: CardPlayHandlers) {
  // The slots use the same poses as `Hand`, including the raised ones, so that a touch finds the
  // card where it is drawn. `edges`, `slots` and `ids` must all come from the same `hand`, or an
  // index would point to a different card.
  const places = useMemo(
    () => ({
      area: handArea(g),
      zone: dropZone(g),
      target: dropTarget(g.mid),
      edges: edgesFromCenters(handCenters(g.hand, hand.length), g.hand.px(HAND_W / 2)),
      slots: hand.map((_, i) => handDragPose(g.hand, i, hand.length, raised[i])),
      ids: hand.map(({ id }) => id),
    }),
    [g, hand, raised],
  );
  // No drag can start while a tapped card waits for confirmation, since `pressedId` is set until
  // then.
  return useCardDrag({
    ...places,
    testID: 'pisti-hand',
    canDrag: legalFromView(view).length > 0 && plays.pressedId === null,
    isCardInHand: plays.dragId !== null,
    glow: DROP_GLOW,
    // An index without a card gives no ghost. The hint is the card's capture tag, which
    // `CaptureTags` leaves out for the dragged card, so it isn't shown twice.
    renderGhost(index) {
      const card = hand[index];
      if (!card) return null;
      const tag = captureTag(view, card);
      return {
        card: <PlayingCard card={card} width={g.hand.px(HAND_W)} shadow="strong" />,
        hint: tag ? <BobTag {...tag} p={g.hand.px} /> : undefined,
      };
    },
    // Ends in the same handler as the buttons in `Hand`, so touch and screen reader plays take one
    // path.
    onTap: (index) => plays.tap(hand[index]),
    onDragStart: (index) => plays.take(hand[index]),
    onDrop: plays.drop,
    onDragEnd: plays.release,
  });
}

interface FloorProps extends PartProps {
  shown: Shown;
  /**
   * True on the player's turn while no play is being animated.
   */
  glows: boolean;
  decor: boolean;
}

/**
 * The pile comes from `shown`, so it can lag behind the view during an animation, whereas the
 * deck's count is the view's own. `lastTaker` is compared with null because seat 0 is a valid
 * taker and would fail a plain truth test.
 */
function Floor({ view, roster, g, shown, glows, decor }: FloorProps) {
  const { lastTaker } = view;
  return (
    <>
      <Deck st={g.mid} count={view.deckCount} />
      <Pile st={g.mid} {...shownPile(shown)} glow={glows} decor={decor} countAt={g.pileCountAt} />
      {lastTaker === null ? null : (
        <LastTaker st={g.mid} name={seatName(view, roster, lastTaker)} {...seatFace(view, roster, lastTaker)} />
      )}
    </>
  );
}

interface SeatProps {
  view: PistiView;
  seat: number;
  /** Position of the avatar's centre. */
  x: number;
  y: number;
  /**
   * Scale for the sizes around the avatar. `x` and `y` are already stage positions.
   */
  st: CardTableScale;
  isOnTurn: boolean;
}

/**
 * Shows an avatar with its countdown. Away from the turn the deadline is undefined, and when the
 * countdown has no time left to report, the progress is undefined too.
 */
function Seat({ view, seat, x, y, st, isOnTurn }: SeatProps) {
  // Full length of a turn, which the remaining time is divided by: with 20000 ms, 5000 ms left
  // gives a progress of 0.25.
  const turnMs = pistiTurnMs(useGameSession((session) => session.options));
  // May be undefined. The avatar then gets empty strings, and counts as connected because only an
  // explicit false means otherwise.
  const player = view.players[seat];
  // The box is 100 units wide and starts 50 to the left of `x`, so its centred content lies on
  // `x`.
  return (
    <View style={[styles.seat, { left: x - st.px(50), top: y - st.px(29), width: st.px(100) }]}>
      <Countdown deadline={isOnTurn ? view.deadline : undefined} serverNow={view.serverNow}>
        {(left) => (
          <SeatAvatar
            id={player?.id ?? ''}
            name={player?.name ?? ''}
            avatarUrl={player?.avatarUrl ?? ''}
            size={st.px(48)}
            active={isOnTurn}
            progress={left == null ? undefined : left / turnMs}
            connected={player?.connected !== false}
            isMe={seat === view.mySeat}
          />
        )}
      </Countdown>
    </View>
  );
}

/**
 * The fan of cards is keyed by `dealKey`: a new deal remounts it and so restarts the animation,
 * which `dx` and `dy` start from the deck's position. While the key is 0, the fan appears in place
 * without being dealt.
 */
function Opponent({ view, roster, g, shown, deals }: PartProps & { shown: Shown; deals: boolean }) {
  // The game has two seats, 0 and 1, so this is always the other one.
  const seat = 1 - view.mySeat;
  const player = view.players[seat];
  const { oppSeat } = g;
  const { px } = oppSeat;
  return (
    <>
      <Seat
        view={view}
        seat={seat}
        st={oppSeat}
        x={oppSeat.x(45)}
        y={oppSeat.yTop(111)}
        isOnTurn={view.phase === 'playing' && view.turn === seat}
      />
      {g.showPoints ? (
        // Three digits just fit between the avatar and the fan of cards.
        <View style={[styles.pointsPlace, { left: oppSeat.x(73), top: oppSeat.yTop(101), width: px(67) }]}>
          <View style={[styles.points, { height: px(20), borderRadius: px(10), gap: px(2), paddingHorizontal: px(4) }]}>
            <TableText size={px(9)} style={styles.pointsWord}>
              PUAN
            </TableText>
            <TableText size={px(12)}>{getCurrentSeatScore(view, seat)}</TableText>
          </View>
        </View>
      ) : null}
      <DealIn
        key={shown.dealKey}
        animate={deals && shown.dealKey > 0}
        dx={g.mid.x(36) - g.oppFan.x(150)}
        dy={g.mid.yMid(302) - g.oppFan.yTop(78)}
        style={styles.dealt}
      >
        <OppFan st={g.oppFan} count={player?.handCount ?? 0} name={seatName(view, roster, seat)} />
      </DealIn>
      <Taken view={view} st={g.oppTaken} seat={seat} shown={shown} />
    </>
  );
}

/**
 * A scene's own count wins over the view's, which already includes the cards still on their way.
 * The fallback uses `??`, so a scene count of 0 is kept and shown.
 */
function Taken({ view, st, seat, shown }: { view: PistiView; st: CardTableScale; seat: number; shown: Shown }) {
  const player = view.players[seat];
  return (
    <TakenStack
      st={st}
      mine={seat === view.mySeat}
      // While a pile is being swept to its taker, its cards don't count yet.
      count={shown.scene?.taken[seat] ?? player?.taken ?? 0}
      pistiCount={player?.pistiCount ?? 0}
      pistiCard={shown.pistiCards[seat]}
    />
  );
}

/**
 * Shows the player's seat, turn status and taken cards. The status stays mounted on the opponent's
 * turn, but then gets no deadline and an empty seconds text. The text is refreshed once a second,
 * unlike the avatar's ring, which keeps the countdown's default pace.
 */
function MySide({ view, roster, g, shown, myTurn }: PartProps & { shown: Shown; myTurn: boolean }) {
  const { mySeat } = view;
  return (
    <>
      <Seat view={view} seat={mySeat} st={g.mySeat} x={g.mySeat.x(42)} y={g.mySeat.yBot(566)} isOnTurn={myTurn} />
      <Countdown deadline={myTurn ? view.deadline : undefined} serverNow={view.serverNow} everyMs={1000}>
        {(left) => (
          <TurnStatus
            st={g.turn}
            maxW={g.turnW}
            mine={myTurn}
            {...turnTexts(view, myTurn, seatName(view, roster, 1 - mySeat))}
            seconds={myTurn ? formatLeft(left) : ''}
            hint={turnHintText(view, myTurn)}
          />
        )}
      </Countdown>
      <Taken view={view} st={g.myTaken} seat={mySeat} shown={shown} />
    </>
  );
}

interface HandProps {
  view: PistiView;
  g: PistiGeometry;
  /**
   * Already sorted. `raised` has one entry for each of these cards, at the same index.
   */
  hand: PistiCard[];
  /** Whether each card would take the pile now. */
  raised: boolean[];
  myTurn: boolean;
  plays: CardPlayHandlers;
  /** If this is 0, the cards appear without being dealt. */
  dealKey: number;
  /**
   * Number of the deal, used in the cards' keys. It keeps its value with reduced motion, when
   * `dealKey` is forced to 0.
   */
  dealId: number;
}

/**
 * The key joins the deal and the card, so a new deal remounts the cards and animates them, while
 * playing one card leaves the others mounted. Those only move to their new slots, as the poses
 * depend on the number of cards left.
 */
function Hand({ view, g, hand, raised, myTurn, plays, dealKey, dealId }: HandProps) {
  // The same point of the deck that the opponent's fan is dealt from. Each card's offset is
  // measured from its own slot to here.
  const deckX = g.mid.x(36);
  const deckY = g.mid.yMid(302);
  return hand.map((card, i) => {
    // The lift is applied after the pose, so a card that is already raised goes up further when it
    // is tapped.
    const place = liftIfPressed(g, handDragPose(g.hand, i, hand.length, raised[i]), card.id === plays.pressedId);
    // Also computed outside the player's turn, for the label. The ring depends on `raised` as
    // well, so it appears only when the card can be played now.
    const capture = captureFromView(view, card.id);
    return (
      <DealIn
        key={`${dealId}:${card.id}`}
        animate={dealKey > 0}
        delay={i * DEAL_GAP_MS}
        dx={deckX - place.x}
        dy={deckY - place.y}
        style={[styles.card, cardBox(place), raised[i] && styles.above]}
      >
        {/* The slot stays mounted while its card is dragged, so that a returning card isn't dealt again. */}
        {card.id === plays.dragId ? null : (
          <HandCard
            card={card}
            width={place.w}
            ring={raised[i] ? (capture?.pisti ? 'gold' : 'take') : undefined}
            dim={raised[i] ? 0 : myTurn ? 0.16 : 0.2}
            disabled={!myTurn || plays.pressedId !== null}
            label={cardActionLabel(card, myTurn, capture)}
            onPress={plays.tap}
          />
        )}
      </DealIn>
    );
  });
}

/**
 * Smaller `y` is higher on the screen. Other cards get their place back unchanged.
 */
const liftIfPressed = (g: PistiGeometry, place: CardPlace, isPressed: boolean): CardPlace =>
  isPressed ? { ...place, y: place.y - g.hand.px(PRESS_LIFT) } : place;

/**
 * `x` and `y` are the top left corner before rotation, because React Native turns a view around
 * its centre by default.
 */
const cardBox = ({ x, y, w, h, rotate }: CardPlace) => ({
  left: x,
  top: y,
  width: w,
  height: h,
  transform: [{ rotate: `${rotate}deg` }],
});

interface HandCardProps {
  card: PistiCard;
  width: number;
  /**
   * Gold marks a capture that makes a pişti, `take` any other capture.
   */
  ring?: 'gold' | 'take';
  dim: number;
  disabled: boolean;
  label: string;
  /**
   * Takes the card as an argument, so `Hand` can pass `plays.tap` itself. A new closure for each
   * card would defeat the memo of `HandCard`.
   */
  onPress: (card: PistiCard) => void;
}

/** A card in the hand. It is a button only for screen readers and keyboards; fingers touch the layer above the hand. */
const HandCard = memo(function HandCard({ card, width, ring, dim, disabled, label, onPress }: HandCardProps) {
  return (
    <Pressable accessibilityRole="button" accessibilityLabel={label} disabled={disabled} onPress={() => onPress(card)}>
      <PlayingCard card={card} width={width} ring={ring} dim={dim} shadow={ring ? 'strong' : 'normal'} />
    </Pressable>
  );
});

interface CaptureTagsProps {
  view: PistiView;
  g: PistiGeometry;
  hand: PistiCard[];
  plays: CardPlayHandlers;
  decor: boolean;
}

/**
 * Draws the tags in the notice layer, above the cards and the drag layer. Each tag gets a box with
 * the same place, size and rotation as its card, so it follows the card's tilt.
 */
function CaptureTags({ view, g, hand, plays, decor }: CaptureTagsProps) {
  return hand.map((card, i) => {
    const tag = card.id === plays.dragId ? null : captureTag(view, card);
    if (!tag) return null;
    // The pose is always the raised one, since this is rendered only on the player's turn, when
    // capturing cards are raised. The lift must match the one in `Hand`, or the tag would part
    // from a tapped card.
    const place = liftIfPressed(g, handDragPose(g.hand, i, hand.length, true), card.id === plays.pressedId);
    return (
      <View key={card.id} testID={`pisti-tag-${card.id}`} style={[styles.card, cardBox(place)]}>
        <BobTag {...tag} p={g.hand.px} bob={decor && BOBS[i % 2]} />
      </View>
    );
  });
}

/**
 * Shown only during play: nothing appears before the first move or once the round is over.
 */
function LastPlay({ view, roster, g }: PartProps) {
  const move = view.lastMove;
  if (view.phase !== 'playing' || !move) return null;
  return (
    <EventPill
      st={g.event}
      row={g.eventRow}
      {...seatFace(view, roster, move.seat)}
      {...playedCardTexts(move, seatName(view, roster, move.seat), move.seat === view.mySeat)}
    />
  );
}

/**
 * Shows the sheet between two rounds. The table renders it only when no scene is running, so the
 * last capture finishes first. Remaining time is rounded up to whole seconds: 4200 ms shows as 5.
 */
function RoundEnd({ view, roster, g }: PartProps) {
  const { round, roundTally, mySeat, players } = view;
  // Holds the number of the round, not a flag, so it expires by itself: after confirming round 2
  // the value is 2, which no longer equals `round` once round 3 begins.
  const [readyRound, setReadyRound] = useState<number | null>(null);
  const requestNextRound = useCallback(() => {
    // Set before the request goes out, so the sheet shows the player as ready without waiting for
    // an answer.
    setReadyRound(round);
    readyNextRound();
  }, [round]);
  const me = players[mySeat]?.score ?? 0;
  const opp = players[1 - mySeat]?.score ?? 0;
  // A new view arrives with every update, but this object changes only when one of the two numbers
  // does.
  const scores = useMemo(() => ({ me, opp }), [me, opp]);
  // At the end of the match, the card with the result replaces this sheet.
  const isSettled = useGameSession((session) => session.end !== null);
  // Must stay below the hooks, which have to run in the same order on every render.
  if (view.phase !== 'finished' || !roundTally || isSettled) return null;
  return (
    <Countdown deadline={view.deadline} serverNow={view.serverNow} everyMs={1000}>
      {(left) => (
        <PistiRoundEnd
          st={g.panel}
          layout={g.panelLayout}
          round={round}
          tally={roundTally}
          mySeat={mySeat}
          oppName={briefRivalName(seatName(view, roster, 1 - mySeat), SEAT_NAME_MAX)}
          leftover={view.leftover}
          scores={scores}
          target={view.target}
          matchOver={view.matchOver}
          secondsLeft={left == null ? undefined : Math.ceil(left / 1000)}
          ready={readyRound === round}
          onNext={requestNextRound}
        />
      )}
    </Countdown>
  );
}

/**
 * `dealt` fills the whole stage, so it needs `box-none` to let touches through to what lies
 * beneath. `above` puts a raised card over its neighbours, whichever comes later in the hand.
 */
const styles = StyleSheet.create({
  outer: { flex: 1 },
  stage: { flex: 1 },
  seat: { position: 'absolute', alignItems: 'center' },
  dealt: { ...StyleSheet.absoluteFill, pointerEvents: 'box-none' },
  pointsPlace: { position: 'absolute', alignItems: 'center' },
  points: {
    flexDirection: 'row',
    alignItems: 'center',
    borderWidth: 1,
    borderColor: 'rgba(245, 197, 66, 0.5)',
    backgroundColor: 'rgba(245, 197, 66, 0.16)',
  },
  pointsWord: { color: '#FFE9A8', letterSpacing: 0.2 },
  card: { position: 'absolute', zIndex: 1 },
  above: { zIndex: 2 },
});
