/*
 * Puts the whole table together and links its hooks to its pieces. The view comes in from outside,
 * the layout is computed from the stage size, and the event display and the moves work from the
 * view. Taps and drops go through `moves`, while banners, toasts and flights of drawn cards come
 * from `display`. `drag` is shared by the moves, the hand, the drop glow, the toast line and the
 * floating card. The layers are rendered in the order table, drag, notice and panel.
 */
import { memo, useCallback, useEffect, useMemo, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useGameSession } from '../../core/service/gameSession';
import { useTopBarBottom } from '../../table/match/GameFrame';
import { type NamesAndAvatarsById, seatFace, seatName, spokenName } from '../../table/match/seatNames';
import { TableText } from '../../table/match/tableText';
import { useStageSize } from '../../table/match/useStageSize';
import { useAppSafeArea } from '../../ui/insets';
import { useLowEnd, useSystemReducedMotion } from '../../ui/reducedMotion';
import { useReadOut } from '../../ui/useReadOut';
import { TableLayer } from '../cards/layers';
import { RenkBackdrop } from './Backdrop';
import { ColorPicker } from './ColorPicker';
import { Deck } from './Deck';
import { DirectionLabel, DirectionRing } from './Direction';
import { useRenkDrag } from './drag';
import { turnHint } from './eventTexts';
import { DragGhost, DropGlow, type ShowDragGhost } from './Ghost';
import { Hand } from './Hand';
import { type Point, type RenkLayout, renkLayout, seatPositions } from './layout';
import { MeRow } from './MeRow';
import { Banner, Flyer, ToastLine } from './Notices';
import { ColorPill, Pile } from './Pile';
import { CanakBox, PotRise } from './Pot';
import { cardLabel } from './rules/cards';
import { renkTurnMs } from './rules/match';
import type { RenkView } from './rules/view';
import { OtherSeat } from './Seats';
import { type RenkMovesState, useRenkMoves } from './useRenkMoves';
import { useTableEventDisplay } from './useTableEventDisplay';

const UNKNOWN_NAME = 'Oyuncu';

interface RenkTableProps {
  view: RenkView;
  roster: NamesAndAvatarsById;
}

export const RenkTable = memo(function RenkTable({ view, roster }: RenkTableProps) {
  const insets = useAppSafeArea();
  const { w, h, onLayout } = useStageSize(useTopBarBottom());
  // Side insets are passed only when the stage is wider than high. The layout must keep its
  // identity while size and insets are unchanged, because memos, an effect and memoised children
  // depend on it.
  const L = useMemo(() => {
    const sides = w > h ? { left: insets.left, right: insets.right } : undefined;
    return renkLayout(w, h, insets.bottom + 4, sides);
  }, [w, h, insets]);
  const { k, ring, dirLabel } = L;
  // `lite` is about a weak device and makes the drawing simpler. `reduced` is about a system
  // setting and leaves out the card flights.
  const lite = useLowEnd();
  const reduced = useSystemReducedMotion();
  const turnMs = renkTurnMs(useGameSession((session) => session.options));
  // When the table opens, its cards don't fly in.
  const [openingView] = useState(view);
  // Compared by identity: the first view object that differs from the opening one turns the
  // flights on, even if its content is equal.
  const animates = !reduced && view !== openingView;

  const placeOf = useSeatPlaces(view);
  const nameOf = (seat: number) => seatName(view, roster, seat, UNKNOWN_NAME);
  const display = useTableEventDisplay(view, {
    nameOf,
    spokenNameOf: (seat) => spokenName(view, roster, seat, UNKNOWN_NAME),
    flightTo: (seat) => (reduced ? null : { from: L.deckC, to: L.anchors[placeOf(seat)] }),
  });
  const { toast, banner, bump, flights } = display;

  const drag = useRenkDrag();
  const ghost = useRef<ShowDragGhost | null>(null);
  // Needs `display` first, because a refused drop is reported there. `ghost` also goes to the
  // floating card and connects it with the moves without a render.
  const moves = useRenkMoves(view, drag, ghost, display.refuseDrop);
  const { legal, pickId } = moves;
  useRestingGhost(L, drag);
  // Shown only while there is no toast, through `toast ?? hint` below.
  const hint = turnHint(view, legal);
  // Pass no text while a tapped card is being played. If the card brings the turn straight back, the next text may be
  // the same as the last one, and `useReadOut` reads out a text only when it changes.
  useReadOut(!moves.hiddenId && display.spokenText);
  useReadOut(toast?.spokenText);

  const { turn, mySeat, dir, pending } = view;
  // If `mySeat` is negative, the table is laid out as seen from seat 0.
  const ownSeat = Math.max(0, mySeat);
  // Toasts and flights re-render the table between moves. Memoise these two objects, because new ones would re-render
  // `MeRow` and `Pile` each time.
  const face = useMemo(() => seatFace(view, roster, ownSeat), [view, roster, ownSeat]);
  // `ownPlay` is a ref, so writing to it doesn't recompute this. It is read at the moment when the
  // view, the layout or another dependency changes.
  const flightFrom = useMemo(
    () => (animates ? flightStart(view, L, placeOf, moves.ownPlay.current) : null),
    [animates, view, L, placeOf, moves.ownPlay],
  );
  return (
    <View testID="renk-masa" onLayout={onLayout} style={styles.table}>
      <RenkBackdrop W={L.W} H={L.H} cy={L.tableC.y} lite={lite} />
      <TableLayer name="table">
        <View style={[styles.place, { left: ring.x, top: ring.y }]}>
          <DirectionRing
            width={ring.w}
            {...(L.land && { height: ring.h, unit: k, sidesOnly: true })}
            dir={dir}
            lite={lite}
          />
        </View>
        {view.players.map((player, seat) => {
          const place = placeOf(seat);
          // The own seat is left out here, because `MeRow` and `Hand` draw it.
          if (seat === ownSeat || place === 'me') return null;
          // Deadline and server time go only to the seat on turn. The others get undefined, so a
          // new deadline doesn't change their props.
          const active = view.phase === 'playing' && turn === seat;
          return (
            <OtherSeat
              key={player.id}
              id={player.id}
              name={player.name}
              avatarUrl={player.avatarUrl}
              cardCount={player.cardCount}
              sonKart={player.sonKart}
              connected={player.connected !== false}
              place={place}
              L={L}
              active={active}
              afterDraw={active && view.afterDraw}
              deadline={active ? view.deadline : undefined}
              serverNow={active ? view.serverNow : undefined}
              turnMs={turnMs}
            />
          );
        })}
        {view.canakOn ? (
          <CanakBox L={L} total={view.canakTotal} count={view.canakCount} bump={bump} lite={lite} />
        ) : null}
        <Deck
          L={L}
          count={view.deckCount}
          canDraw={legal.canDraw}
          pending={legal.myTurn ? pending : 0}
          onDraw={moves.draw}
          lite={lite}
        />
        <Pile L={L} view={view} from={flightFrom} lite={lite} />
        <ColorPill L={L} color={view.color} lite={lite} />
        <View style={[styles.centred, { top: dirLabel.y }, L.land && { left: dirLabel.cx - 56 * k, width: 112 * k }]}>
          <DirectionLabel dir={dir} k={k} />
        </View>
        {/* Rendered after the colour pill, because in portrait the label of the glow overlaps the pill. */}
        <DropGlow drag={drag} L={L} />
        {pending > 0 ? <PenaltyBadge L={L} pending={pending} /> : null}
        <Hand
          L={L}
          hand={view.myHand}
          legal={legal}
          drawnId={view.drawnId}
          hiddenId={moves.hiddenId}
          animateIn={animates}
          lite={lite}
          drag={drag}
          reports={moves.reports}
        />
        <MeRow
          L={L}
          view={view}
          legal={legal}
          face={face}
          turnMs={turnMs}
          turnName={nameOf(turn)}
          sonState={moves.sonState}
          onSonKart={moves.callLastCard}
          onPass={moves.pass}
          onPlayDrawn={moves.playDrawn}
          onDraw={moves.draw}
          lite={lite}
        />
      </TableLayer>
      <TableLayer name="drag">
        <DragGhost drag={drag} w={L.handCardW} api={ghost} lite={lite} />
      </TableLayer>
      <TableLayer name="notice" testID="renk-bildirim">
        {flights.map((flight) => (
          <Flyer key={flight.key} flight={flight} k={k} onDone={display.endFlight} />
        ))}
        {view.canakOn && bump ? <PotRise key={`pot${bump.key}`} L={L} add={bump.add} /> : null}
        {banner ? <Banner key={`word${banner.key}`} banner={banner} L={L} lite={lite} /> : null}
        <ToastLine L={L} toast={toast ?? hint} live={toast !== null} drag={drag} />
      </TableLayer>
      {pickId ? <PickLayer L={L} view={view} pickId={pickId} play={moves} /> : null}
    </View>
  );
});

/** Returns a function that tells where a seat is on the screen. The player's own seat is always at the bottom. */
function useSeatPlaces({ players, mySeat }: RenkView) {
  const count = players.length;
  const ownSeat = Math.max(0, mySeat);
  // Stays the same function until the number of seats or the own seat changes, because
  // `flightFrom` is recomputed with it.
  return useCallback(
    (seat: number) => {
      if (seat === ownSeat) return 'me';
      // Counts the seats on from the own one. With 4 seats and own seat 2, seat 1 gives (1 - 2 +
      // 4) % 4 = 3 and so index 2 of the positions. Adding `count` keeps the remainder from being
      // negative. A seat without a position falls back to 'top'.
      return seatPositions(count)[((seat - ownSeat + count) % count) - 1] ?? 'top';
    },
    [count, ownSeat],
  );
}

/**
 * Returns where the top card flies from: the seat that played it, or the player's own hand. Null if the last move
 * didn't play it, or if the player dropped it on the pile.
 */
function flightStart(
  { last, top, mySeat }: RenkView,
  L: RenkLayout,
  placeOf: ReturnType<typeof useSeatPlaces>,
  ownPlay: RenkMovesState['ownPlay']['current'],
): Point | null {
  if (last?.kind !== 'play' || last.card.id !== top.id) return null;
  if (last.seat !== mySeat) return L.anchors[placeOf(last.seat)];
  // The player has already carried a dropped card to the pile, so a flight from the hand would
  // show the same way twice.
  if (ownPlay.droppedId === top.id) return null;
  // A tapped card starts at the x recorded for the tap or, if there is none, at the player's own
  // anchor.
  return { x: ownPlay.tapX ?? L.anchors.me.x, y: L.handPlayY };
}

/** Keeps a card that waits on the pile in its place when the phone is rotated. */
function useRestingGhost({ pileCardC, anchors }: RenkLayout, drag: ReturnType<typeof useRenkDrag>) {
  useEffect(() => {
    // Zero means that no card is waiting on the pile. The coordinates are then left alone, so a
    // drag in progress isn't moved.
    if (drag.rests.value === 0) return;
    drag.x.value = pileCardC.x;
    drag.y.value = pileCardC.y;
    drag.ox.value = anchors.me.x;
    drag.oy.value = anchors.me.y;
  }, [pileCardC, anchors, drag]);
}

/**
 * A sibling of the pile and not a child, because the pile is one accessible element and would hide
 * this label from a screen reader. With k = 1 it spans at least 92 to 132 on a pile 128 wide and
 * starts 8 above it, so it sits over the top right corner.
 */
const PenaltyBadge = ({ L: { k, pile }, pending }: { L: RenkLayout; pending: number }) => (
  <View
    accessible
    accessibilityLabel={`${pending} ceza kartı birikti`}
    style={[
      styles.penalty,
      { left: pile.x + 92 * k, top: pile.y - 8 * k, height: 30 * k, minWidth: 40 * k, borderRadius: 15 * k },
    ]}
  >
    <TableText size={15 * k} style={styles.heavy}>{`+${pending}`}</TableText>
  </View>
);

interface PickLayerProps {
  L: RenkLayout;
  view: RenkView;
  pickId: string;
  play: RenkMovesState;
}

function PickLayer({ L, view, pickId, play }: PickLayerProps) {
  // If the card has left the hand while the picker is open, the top card takes its place, so that
  // the title still has a card to name.
  const card = view.myHand.find((held) => held.id === pickId) ?? view.top;
  return (
    <TableLayer name="panel">
      <ColorPicker
        title={`${cardLabel(card)} atıyorsun`}
        k={L.pickerK}
        wide={L.land}
        onPick={play.pickColor}
        onCancel={play.cancelPick}
      />
    </TableLayer>
  );
}

/**
 * `place` and `centred` let touches through, so the ring and the direction label don't take those
 * meant for the cards.
 */
const styles = StyleSheet.create({
  table: { flex: 1 },
  place: { position: 'absolute', pointerEvents: 'none' },
  centred: { position: 'absolute', left: 0, right: 0, alignItems: 'center', pointerEvents: 'none' },
  penalty: {
    position: 'absolute',
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 2,
    borderColor: '#FFFFFF',
    backgroundColor: '#E0452F',
  },
  heavy: { fontWeight: '900' },
});
