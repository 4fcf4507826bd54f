import { memo, type ReactNode, type RefObject, useCallback, useEffect, useMemo, useRef, useState } from 'react';
import { type NativeScrollEvent, type NativeSyntheticEvent, ScrollView, StyleSheet, View } from 'react-native';
import { Gesture, GestureDetector } from 'react-native-gesture-handler';
import Animated, { Easing, type SharedValue, useAnimatedStyle, useSharedValue } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { useSingleTap } from '../../ui/doubleTap';
import { createPressEvent, ignoreBackAfterCancelledTouch } from '../../ui/fingers';
import { isTap, MAX_TAP_MS, TAP_SLOP, trackPressDistance, trackPressEnd, trackPressStart } from '../../ui/movingFinger';
import { ScreenReaderButton } from '../../ui/ScreenReaderButton';
import { useLatest } from '../../ui/useLatest';
import { RenkCardFace } from './CardArt';
import { moveDrag, type RenkDrag, returnGhost, settleOnPile, startDrag } from './drag';
import { type DropZoneBounds, dropZone, handSlots, type Point, type RenkLayout } from './layout';
import { useEntrance } from './motion';
import { CARD_RATIO } from './palette';
import { cardLabel, type RenkCardData } from './rules/cards';
import type { RenkViewLegal } from './rules/view';

/** Events that the hand reports to the table. The handlers never change. */
export interface HandCallbacks {
  /** A playable card was tapped. `x` is its centre on the table, before the card is rotated. */
  onTap(card: RenkCardData, x: number): void;
  /** A finger touched or picked up a card that it may drag. */
  onTouch(cardId: string): void;
  onDrop(cardId: string): void;
  /** A card that can't be played was dropped on the pile or thrown at it. It returns to the hand automatically. */
  onBadDrop(): void;
}

interface HandProps {
  L: RenkLayout;
  hand: readonly RenkCardData[];
  legal: RenkViewLegal;
  drawnId: string | null;
  /** Id of a card that is being played but wasn't dropped on the pile. The hand no longer shows it. */
  hiddenId: string | null;
  /** Whether cards that appear in the hand fly in from the deck. */
  animateIn: boolean;
  lite: boolean;
  drag: RenkDrag;
  reports: HandCallbacks;
}

/** Measurements of the table that the cards' gestures need. All cards share them. */
interface Field {
  zone: DropZoneBounds;
  target: Point;
  targetScale: number;
  k: number;
}

/** Space above a strip for the glow of raised cards. */
const STRIP_HEADROOM = 20;
/**
 * Milliseconds from the start of an automatic scroll during which taps are ignored. The scroll takes time, and so does
 * seeing which cards are there now.
 */
const SCROLL_GRACE_MS = 600;

export const Hand = memo(function Hand(props: HandProps) {
  const { L, hand, legal, drawnId, hiddenId, animateIn, drag } = props;
  const { k, handX, handTop, handW, handH } = L;
  const cards = hiddenId ? hand.filter((card) => card.id !== hiddenId) : hand;
  const { slots, scroll, contentW, cardW } = useMemo(() => handSlots(cards.length, L), [cards.length, L]);
  const offset = useSharedValue(0);
  const offsetNow = useRef(0);

  // Switching between the fan and the strip remounts all cards. They don't fly in then, because most of them aren't
  // new.
  const wasStrip = useRef(scroll);
  const flies = animateIn && wasStrip.current === scroll;
  useEffect(() => {
    if (wasStrip.current === scroll) return;
    wasStrip.current = scroll;
    offset.value = 0;
    offsetNow.current = 0;
  }, [scroll, offset]);

  const strip = useRef<ScrollView>(null);
  const scrolledAt = useRef(Number.NEGATIVE_INFINITY);
  const canPlay = scroll && legal.myTurn && !hiddenId;
  const playableXs = cards.flatMap(({ id }, i) => (canPlay && legal.playable.includes(id) ? [slots[i].x] : []));
  const playableXsKey = playableXs.join();
  // Scroll to the first playable card if none is completely in view, because turns are too short to search a long hand.
  useEffect(() => {
    if (playableXsKey === '') return;
    const xs = playableXsKey.split(',').map(Number);
    const isVisible = (x: number) => x >= offsetNow.current && x + cardW <= offsetNow.current + handW;
    if (xs.some(isVisible)) return;
    scrolledAt.current = performance.now();
    strip.current?.scrollTo({ x: Math.max(0, xs[0] - (handW - cardW) / 2) });
  }, [playableXsKey, cardW, handW]);
  const tableCallbacks = props.reports;
  const reports = useMemo((): HandCallbacks => {
    const onTap: HandCallbacks['onTap'] = (card, x) => {
      // A tap this soon after the scroll was probably meant for the card that was there before.
      if (performance.now() - scrolledAt.current >= SCROLL_GRACE_MS) tableCallbacks.onTap(card, x);
    };
    return { ...tableCallbacks, onTap };
  }, [tableCallbacks]);

  const cameAt = useSharedValue(0);
  const field = useSharedValue<Field>(fieldOf(L));
  useEffect(() => {
    field.value = fieldOf(L);
  }, [L, field]);

  const handCards = cards.map((card, i) => {
    const { x, y, rot } = slots[i];
    const playable = legal.myTurn && legal.playable.includes(card.id);
    const raisedBy = !legal.myTurn ? 0 : card.id === drawnId ? 18 * k : playable ? 10 * k : 0;
    return (
      <HandCard
        key={card.id}
        card={card}
        w={cardW}
        x={x}
        y={y - raisedBy}
        rot={rot}
        handX={handX}
        handTop={handTop}
        deckX={L.deckC.x}
        deckY={L.deckC.y}
        playable={playable}
        canDrag={legal.myTurn}
        inStrip={scroll}
        flies={flies}
        lite={props.lite}
        drag={drag}
        field={field}
        cameAt={cameAt}
        offset={offset}
        offsetNow={offsetNow}
        reports={reports}
      />
    );
  });

  if (!scroll) {
    return <View style={[styles.hand, { left: handX, top: handTop, width: handW, height: handH }]}>{handCards}</View>;
  }
  const headroom = STRIP_HEADROOM * k;
  return (
    <Strip
      scroller={strip}
      style={{ left: handX, top: handTop - headroom, width: handW, height: handH + headroom }}
      content={{ width: contentW, height: handH + headroom, paddingTop: headroom }}
      onScroll={(x) => {
        offset.value = x;
        offsetNow.current = x;
      }}
    >
      {handCards}
    </Strip>
  );
});

const fieldOf = (L: RenkLayout): Field => ({
  zone: dropZone(L),
  target: L.pileCardC,
  targetScale: L.pileCardW / L.handCardW,
  k: L.k,
});

interface StripProps {
  scroller: RefObject<ScrollView | null>;
  style: object;
  content: object;
  onScroll(x: number): void;
  children: ReactNode;
}

const Strip = ({ scroller, style, content, onScroll, children }: StripProps) => (
  <ScrollView
    ref={scroller}
    horizontal
    testID="renk-serit"
    showsHorizontalScrollIndicator={false}
    scrollEventThrottle={32}
    onScroll={({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) => onScroll(nativeEvent.contentOffset.x)}
    style={[styles.strip, style]}
    contentContainerStyle={content}
  >
    {/* The cards are positioned in here, below the headroom. */}
    <View style={styles.inStrip}>{children}</View>
  </ScrollView>
);

interface HandCardProps {
  card: RenkCardData;
  w: number;
  x: number;
  y: number;
  rot: number;
  handX: number;
  handTop: number;
  deckX: number;
  deckY: number;
  playable: boolean;
  /** Whether it is the player's turn. */
  canDrag: boolean;
  inStrip: boolean;
  flies: boolean;
  lite: boolean;
  drag: RenkDrag;
  field: SharedValue<Field>;
  /**
   * Time when the previous finger came down, for `trackPressStart`. All cards share it, because two fingers can come
   * down together on different cards.
   */
  cameAt: SharedValue<number>;
  /** How far the strip is scrolled, for the UI thread and the JS thread. */
  offset: SharedValue<number>;
  offsetNow: { readonly current: number };
  reports: HandCallbacks;
}

/**
 * Compares cards by id, because every view of the match has new records of the same cards. An id always stands for the
 * same face.
 */
const sameHandCard = (before: HandCardProps, now: HandCardProps) =>
  (Object.keys(now) as (keyof HandCardProps)[]).every((key) =>
    key === 'card' ? before.card.id === now.card.id : before[key] === now[key],
  );

const HandCard = memo(function HandCard(props: HandCardProps) {
  const { card, w, rot, playable, canDrag, inStrip, drag, lite } = props;
  const { id } = card;
  const gesture = useCardGesture(props);
  // Hide this card while the ghost shows it, but keep it mounted, because the touch belongs to its view.
  const visibility = useAnimatedStyle(() => ({
    opacity: drag.on.value === 1 && drag.id.value === id && drag.ready.value === id ? 0 : 1,
  }));
  const label = `${cardLabel(card)}${playable ? ', at' : ', şu an atılamaz'}`;
  return (
    <HandPosition {...props}>
      <GestureDetector gesture={gesture} touchAction={inStrip ? 'pan-x' : 'none'}>
        <Animated.View collapsable={false} style={[styles.card, { transform: [{ rotate: `${rot}deg` }] }, visibility]}>
          <ScreenReaderButton
            accessibilityLabel={label}
            accessibilityHint={playable ? 'Dokun ya da ortadaki kartın üstüne sürükle' : undefined}
            disabled={!playable}
            onPress={() => props.reports.onTap(card, centerXOnTable(props))}
          >
            <RenkCardFace card={card} width={w} playable={playable} dim={canDrag && !playable} lite={lite} />
          </ScreenReaderButton>
        </Animated.View>
      </GestureDetector>
    </HandPosition>
  );
}, sameHandCard);

/** Returns the x of the card's centre on the table, before the card is rotated. */
const centerXOnTable = ({ handX, x, w, offsetNow }: HandCardProps) => handX + x + w / 2 - offsetNow.current;

/** Positions a card in the hand. With `flies`, the card flies in from the deck when it is mounted. */
function HandPosition({ children, ...props }: HandCardProps & { children: ReactNode }) {
  const { x, y, w } = props;
  const [start] = useState(() => {
    if (!props.flies) return null;
    const { deckX, deckY, handTop } = props;
    return { x: deckX - centerXOnTable(props), y: deckY - (handTop + y + (w * CARD_RATIO) / 2) };
  });
  const position = [styles.place, { left: x, top: y, width: w, height: w * CARD_RATIO }];
  if (!start) return <View style={position}>{children}</View>;
  return (
    <FlyIn start={start} place={position}>
      {children}
    </FlyIn>
  );
}

function FlyIn({ start, place, children }: { start: Point; place: object; children: ReactNode }) {
  const progress = useEntrance(420, { easing: Easing.out(Easing.cubic) });
  const flying = useAnimatedStyle(() => {
    const remaining = 1 - progress.value;
    return {
      transform: [
        { translateX: start.x * remaining },
        { translateY: start.y * remaining },
        { scale: 1 - 0.4 * remaining },
      ],
    };
  });
  return <Animated.View style={[place, flying]}>{children}</Animated.View>;
}

/** An upward fling that is faster and longer than this counts as a drop on the pile. */
const THROW_SPEED = -1200;
const THROW_DISTANCE = -60;
const LIFT = 18;
/**
 * If a finger couldn't pick up its card, for example because it wasn't the player's turn, it tries again after moving
 * this far. A finger that only rests on the card must not drag it.
 */
const RETRY_DISTANCE = 8;

function useCardGesture({ card, w, x, y, rot, handX, handTop, playable, canDrag, inStrip, ...props }: HandCardProps) {
  const { drag, field, cameAt, offset, offsetNow, reports } = props;
  const { id } = card;
  // The card's position may change with every move. The gesture reads it from a shared value, so that the gesture
  // itself can stay the same.
  const home = useMemo(() => {
    // The card rotates around the middle of its lower edge, which shifts its centre.
    const angle = (rot * Math.PI) / 180;
    const halfHeight = (w * CARD_RATIO) / 2;
    return {
      x: handX + x + w / 2 + halfHeight * Math.sin(angle),
      y: handTop + y + halfHeight + halfHeight * (1 - Math.cos(angle)),
      rot,
    };
  }, [handX, handTop, x, y, w, rot]);
  const latestShared = useSharedValue({ home, playable, canDrag });
  /**
   * Where the drag starts: the point where the finger touched the card. If the card moved before it was picked up, this
   * point moved with it. The gesture's own translation isn't used, because it starts only when the gesture is
   * recognised.
   */
  const touchPoint = useSharedValue({ x: 0, y: 0 });
  /** Offset from the finger to the card's centre. */
  const grip = useSharedValue({ x: 0, y: 0 });
  /** The current touch, in window coordinates. */
  const press = useSharedValue({ x: 0, y: 0, at: 0, strayed: 0, leads: true });
  const refusedAt = useSharedValue({ x: 0, y: 0 });
  /**
   * Whether this touch has already picked up the card. It can do so only once: if the turn ends during the drag, the
   * player has to touch the card again.
   */
  const hasPickedUp = useSharedValue(false);
  const latest = useRef({ card, x: 0, playable });
  useEffect(() => {
    latestShared.value = { home, playable, canDrag };
    latest.current = { card, x: handX + x + w / 2, playable };
  }, [latestShared, home, playable, canDrag, card, handX, x, w]);

  useEffect(
    // Return the card if it is unmounted during a drag, for example when the fan becomes a strip. The end of the touch
    // may never be reported then.
    () => () => {
      if (drag.kind.value !== 0 && drag.id.value === id) returnGhost(drag);
    },
    [drag, id],
  );

  // `useSingleTap` ignores the second tap of a double tap. With two players, the first tap can bring the turn straight
  // back. The second one would then play the card that has moved under the finger.
  const latestTap = useLatest(
    useSingleTap(
      () => {
        const { card, x, playable } = latest.current;
        if (playable) reports.onTap(card, x - offsetNow.current);
      },
      { accessibilityLabel: id },
    ),
  );
  const tap = useCallback(
    (x: number, y: number, date: number) => latestTap.current?.(createPressEvent(x, y, date)),
    [latestTap],
  );

  return useMemo(() => {
    const isDragged = () => {
      'worklet';
      return drag.id.value === id && drag.kind.value !== 0;
    };
    const pickUp = ({ absoluteX, absoluteY }: { absoluteX: number; absoluteY: number }) => {
      'worklet';
      const { home, playable, canDrag } = latestShared.value;
      const { leads, strayed } = press.value;
      // Don't pick up the card while another finger drags one, or while a dropped card waits on the pile. If several
      // fingers touched down together, all but the first are probably unintentional, so they have to move further than
      // a trembling finger does.
      if (!canDrag || drag.kind.value !== 0 || drag.rests.value === 1 || (!leads && strayed < TAP_SLOP)) {
        refusedAt.value = { x: absoluteX, y: absoluteY };
        return;
      }
      const pose = { x: home.x - offset.value, y: home.y, rot: home.rot };
      // The cards may have moved or the phone may have been rotated while the finger waited.
      touchPoint.value = { x: pose.x - grip.value.x, y: pose.y - grip.value.y };
      hasPickedUp.value = true;
      startDrag(drag, id, pose, playable, LIFT * field.value.k);
      scheduleOnRN(reports.onTouch, id);
    };
    const pan = Gesture.Pan()
      .withTestId(`renk-kart-${id}`)
      .maxPointers(1)
      .onBegin((finger) => {
        hasPickedUp.value = false;
        const { home } = latestShared.value;
        press.value = trackPressStart({ x: finger.absoluteX, y: finger.absoluteY }, cameAt);
        grip.value = { x: home.x - offset.value - finger.absoluteX, y: home.y - finger.absoluteY };
        // Let the ghost render this card before the drag begins, unless the ghost is still in use.
        if (latestShared.value.canDrag && drag.on.value === 0) scheduleOnRN(reports.onTouch, id);
      })
      .onStart(pickUp)
      .onUpdate((finger) => {
        trackPressDistance(press.value, { x: finger.absoluteX, y: finger.absoluteY });
        if (!isDragged()) {
          if (hasPickedUp.value) return;
          const { x, y } = refusedAt.value;
          if (Math.hypot(finger.absoluteX - x, finger.absoluteY - y) < RETRY_DISTANCE) return;
          // Try again, because it may be the player's turn by now.
          pickUp(finger);
          if (!isDragged()) return;
        }
        const { x, y } = touchPoint.value;
        moveDrag(drag, finger.absoluteX - x, finger.absoluteY - y, finger.velocityX, field.value.zone);
      })
      .onEnd((finger, ended) => {
        if (!isDragged()) return;
        const { target, targetScale, k } = field.value;
        // The phone may have been rotated since the card was picked up.
        const { home } = latestShared.value;
        drag.ox.value = home.x - offset.value;
        drag.oy.value = home.y;
        drag.orot.value = home.rot;
        trackPressDistance(press.value, { x: finger.absoluteX, y: finger.absoluteY });
        if (ended && isTap(press.value)) {
          scheduleOnRN(tap, finger.absoluteX, finger.absoluteY, Date.now());
          return returnGhost(drag);
        }
        const isThrown = finger.velocityY < THROW_SPEED && finger.absoluteY - touchPoint.value.y < THROW_DISTANCE * k;
        const isPlayed = ended && (drag.over.value === 1 || isThrown);
        if (isPlayed && drag.kind.value === 1) {
          settleOnPile(drag, target, targetScale);
          scheduleOnRN(reports.onDrop, id);
          return;
        }
        if (isPlayed) scheduleOnRN(reports.onBadDrop);
        returnGhost(drag);
      })
      .onTouchesCancelled(() => {
        scheduleOnRN(ignoreBackAfterCancelledTouch);
      });
    // Horizontal movement scrolls the strip. Only vertical movement picks up a card.
    if (inStrip) pan.activeOffsetY([-10, 10]).failOffsetX([-18, 18]);
    else pan.minDistance(6);
    const tapGesture = Gesture.Tap()
      .withTestId(`renk-tap-${id}`)
      .maxDuration(MAX_TAP_MS)
      .maxDistance(TAP_SLOP)
      .onTouchesUp((_touches, manager) => {
        trackPressEnd(press.value, cameAt);
        // If several fingers touched down together, only the first one can tap. In a browser, a tap by another finger
        // would cancel the first finger's tap where cards overlap.
        if (!press.value.leads) manager.fail();
      })
      .onEnd((finger, ended) => {
        if (ended && drag.kind.value === 0) scheduleOnRN(tap, finger.absoluteX, finger.absoluteY, Date.now());
      });
    return Gesture.Exclusive(pan, tapGesture);
  }, [
    id,
    inStrip,
    drag,
    field,
    cameAt,
    offset,
    latestShared,
    touchPoint,
    grip,
    press,
    refusedAt,
    hasPickedUp,
    reports,
    tap,
  ]);
}

const styles = StyleSheet.create({
  hand: { position: 'absolute', pointerEvents: 'box-none' },
  strip: { position: 'absolute' },
  inStrip: { flex: 1 },
  place: { position: 'absolute', pointerEvents: 'box-none' },
  card: { ...StyleSheet.absoluteFill, transformOrigin: '50% 100%' },
});
