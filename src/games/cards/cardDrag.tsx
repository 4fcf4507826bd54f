import { type ReactNode, useCallback, useEffect, useMemo, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { GestureDetector } from 'react-native-gesture-handler';
import Animated, {
  Easing,
  type SharedValue,
  useAnimatedStyle,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';
import { scheduleOnRN, scheduleOnUI } from 'react-native-worklets';
import { isFingerCarrying } from '../../ui/fingers';
import { type FingerCallbacks, TAP_SLOP, useOneFingerDrag } from '../../ui/movingFinger';
import { useLowEnd } from '../../ui/reducedMotion';
import { withSpring } from '../../ui/spring';
import { cardIndexAt, stripIndex } from './handStrip';

export interface Box {
  x: number;
  y: number;
  w: number;
  h: number;
}

/** Box of a card before its rotation, and the rotation in degrees. In this file, a card rotates about its centre. */
export interface CardPlace extends Box {
  rotate: number;
}

interface HandState {
  /** Touch area over the hand. */
  area: Box;
  /** Edges of the strips that the hand is divided into, one strip per card. */
  edges: number[];
  slots: CardPlace[];
  /** Ids of the cards in `slots`. */
  ids: string[];
  /** Where a card can be dropped to play it. What counts is where the finger lets go, not where the card is. */
  zone: Box;
  canDrag: boolean;
}

export interface HandDragOptions extends HandState {
  testID: string;
  /** False if no card is being dragged, or if time has run out and the dragged card was played automatically. */
  isCardInHand: boolean;
  zoneRadius?: number;
  /** Place where a played card lands. */
  target: CardPlace;
  glow?: string;
  /**
   * Returns the dragged card, and a hint to show while the finger is over the zone. Returns nothing if the card is
   * gone.
   */
  renderGhost(index: number): { card: ReactNode; hint?: ReactNode } | null | undefined;
  /** `index` is -1 if the tap hit neither a card nor a strip, or if the tapped card has already left the hand. */
  onTap(index: number): void;
  onDragStart(index: number): void;
  /**
   * Returns whether the card is played. With `false`, it returns to the hand at once. With a promise, it waits on its
   * target until the promise settles, and then returns to the hand if the result is `false`.
   */
  onDrop(index: number): boolean | Promise<boolean>;
  onDragEnd(): void;
}

interface Ghost {
  index: number;
  pose: CardPlace;
  card: ReactNode;
  hint?: ReactNode;
}

const LIFT = 14;
const DRAG_SCALE = 1.08;
/** A dragged card leans while it moves sideways: by about this many degrees per point moved in one touch event. */
const DEGREES_PER_POINT = 0.7;
const MAX_LEAN_DEGREES = 10;
const LANDING = { duration: 180, easing: Easing.out(Easing.cubic) };
// A card that returns to the hand covers its neighbours until the spring ends. With this threshold, the spring ends as
// soon as the remaining movement is invisible.
const SPRING = { damping: 16, stiffness: 220, mass: 0.7, energyThreshold: 1e-5 };

const containsPoint = ({ x, y, w, h }: Box, px: number, py: number) => {
  'worklet';
  return px >= x && px <= x + w && py >= y && py <= y + h;
};

/** Returns the offset from the centre of one box to that of another. */
const centreOffset = (from: Box, to: Box) => {
  'worklet';
  return { x: to.x + to.w / 2 - from.x - from.w / 2, y: to.y + to.h / 2 - from.y - from.h / 2 };
};

/**
 * Returns the id of the card at a point of the table. If the point is beside all cards, returns the id of the card in
 * whose strip it lies.
 */
const cardAt = ({ edges, slots, ids }: HandState, x: number, y: number): string | undefined => {
  'worklet';
  const topmost = cardIndexAt(slots, x, y);
  return ids[topmost < 0 ? stripIndex(edges, x) : topmost];
};

/** Lets the player tap the cards of a hand, or drag them to a zone and drop them. The drag runs on the UI thread. */
export function useCardDrag(props: HandDragOptions) {
  const { area, edges, slots, ids, zone, canDrag, isCardInHand, testID } = props;
  const [ghost, setGhost] = useState<Ghost | null>(null);
  const latest = useRef(props);
  const carried = useRef<Ghost | null>(null);

  const hand = useSharedValue<HandState>({ area, edges, slots, ids, zone, canDrag });
  const cardId = useSharedValue('');
  /**
   * Start of the touch, relative to the table. Relative to the hand, it would change if the phone is rotated during a
   * drag.
   */
  const downX = useSharedValue(0);
  const downY = useSharedValue(0);
  const x = useSharedValue(0);
  const y = useSharedValue(0);
  const rotate = useSharedValue(0);
  /** Place of the dragged card when it was picked up. `x` and `y` are relative to this place. */
  const origin = useSharedValue<CardPlace>({ x: 0, y: 0, w: 1, h: 1, rotate: 0 });
  const scale = useSharedValue(1);
  const active = useSharedValue(0);
  const hover = useSharedValue(0);
  /** Whether a dropped card is waiting for the response to its move. Meanwhile, no other card can be picked up. */
  const isAwaitingResponse = useSharedValue(false);

  useEffect(() => {
    latest.current = props;
  });
  useEffect(() => {
    hand.value = { area, edges, slots, ids, zone, canDrag };
  }, [area, edges, slots, ids, zone, canDrag, hand]);

  /**
   * Removes the ghost but doesn't reset its position. With a reset, the ghost would jump before it unmounts. The reset
   * could also move the ghost of the next card, which uses the same values and may have been picked up by now.
   */
  const removeGhost = useCallback(() => {
    carried.current = null;
    setGhost(null);
    latest.current.onDragEnd();
  }, []);

  const springBack = useCallback(() => {
    'worklet';
    isAwaitingResponse.value = false;
    // Looks up the card's slot again. It has moved if the phone was rotated or the hand has closed a gap.
    const home = hand.value.slots[hand.value.ids.indexOf(cardId.value)] ?? origin.value;
    x.value = withSpring(centreOffset(origin.value, home).x, SPRING);
    y.value = withSpring(centreOffset(origin.value, home).y, SPRING);
    rotate.value = withSpring(home.rotate, SPRING);
    scale.value = withSpring(home.w / origin.value.w, SPRING, (finished) => {
      if (finished) scheduleOnRN(removeGhost);
    });
  }, [isAwaitingResponse, hand, cardId, origin, x, y, rotate, scale, removeGhost]);

  const startDrag = useCallback(
    (slot: number) => {
      const { renderGhost, slots, onDragStart } = latest.current;
      const rendered = renderGhost(slot);
      const pose = slots[slot];
      if (!rendered || !pose) {
        active.value = 0;
        return removeGhost();
      }
      carried.current = { index: slot, pose, ...rendered };
      setGhost(carried.current);
      onDragStart(slot);
    },
    [active, removeGhost],
  );

  const drop = useCallback(
    async (slot: number) => {
      const { onDrop, slots, target } = latest.current;
      const answer = onDrop(slot);
      if (answer === false) return springBack();
      const pose = carried.current?.pose ?? slots[slot];
      carried.current = null;
      if (pose) {
        x.value = withTiming(centreOffset(pose, target).x, LANDING);
        y.value = withTiming(centreOffset(pose, target).y, LANDING);
        rotate.value = withTiming(target.rotate, LANDING);
        scale.value = withTiming(target.w / pose.w, LANDING);
      }
      const accepted = await Promise.resolve(answer).catch(() => false);
      if (!accepted) return springBack();
      isAwaitingResponse.value = false;
      removeGhost();
    },
    [x, y, rotate, scale, isAwaitingResponse, removeGhost, springBack],
  );

  /**
   * Ends a drag without waiting for the end of the touch. This happens when time has run out and the dragged card was
   * played automatically. It also happens when the touched view unmounts, because the end of the touch may never be
   * reported then.
   */
  const endWithoutTouch = useCallback(() => {
    if (!carried.current) return;
    isFingerCarrying.value = false;
    active.value = 0;
    hover.value = 0;
    removeGhost();
  }, [active, hover, removeGhost]);
  useEffect(() => {
    if (!isCardInHand) endWithoutTouch();
  }, [isCardInHand, endWithoutTouch]);

  // If the player has two turns in a row, only the number of cards left distinguishes them.
  const turn = canDrag ? ids.length : null;
  // biome-ignore lint/correctness/useExhaustiveDependencies: a card held from one turn must not be played in the next
  useEffect(() => {
    scheduleOnUI(() => {
      'worklet';
      if (active.value === 0) return;
      isFingerCarrying.value = false;
      active.value = 0;
      hover.value = 0;
      springBack();
    });
  }, [turn]);

  const tapCard = useCallback((slot: number) => latest.current.onTap(slot), []);

  const finger = useMemo<FingerCallbacks>(() => {
    const toTablePoint = (at: { x: number; y: number }) => {
      'worklet';
      const { area } = hand.value;
      return { x: area.x + at.x, y: area.y + at.y };
    };
    // Returns the current slot of a card, which may have moved since it was touched. -1 if there is none.
    const slotOf = (id?: string) => {
      'worklet';
      return id === undefined ? -1 : hand.value.ids.indexOf(id);
    };
    return {
      press(at) {
        'worklet';
        const { x, y } = toTablePoint(at);
        return cardAt(hand.value, x, y);
      },
      take(from, to) {
        'worklet';
        const { slots, canDrag } = hand.value;
        const slot = slotOf(from.on);
        if (!canDrag || isAwaitingResponse.value || from.on === undefined || slot < 0) return false;
        const down = toTablePoint(from);
        cardId.value = from.on;
        downX.value = down.x;
        downY.value = down.y;
        origin.value = slots[slot];
        rotate.value = slots[slot].rotate;
        x.value = to.x - from.x;
        y.value = to.y - from.y - LIFT;
        scale.value = 1;
        scale.value = withTiming(DRAG_SCALE, { duration: 120 });
        hover.value = 0;
        active.value = 1;
        scheduleOnRN(startDrag, slot);
        return true;
      },
      move(to) {
        'worklet';
        if (active.value === 0) return;
        const at = toTablePoint(to);
        const step = at.x - downX.value - x.value;
        x.value += step;
        y.value = at.y - downY.value - LIFT;
        const lean = Math.max(-MAX_LEAN_DEGREES, Math.min(MAX_LEAN_DEGREES, DEGREES_PER_POINT * step));
        rotate.value += (origin.value.rotate + lean - rotate.value) * 0.25;
        hover.value = containsPoint(hand.value.zone, at.x, at.y) ? 1 : 0;
      },
      release(end) {
        'worklet';
        if (active.value === 0) return;
        active.value = 0;
        hover.value = 0;
        const at = end && toTablePoint(end);
        if (!at || !containsPoint(hand.value.zone, at.x, at.y)) return springBack();
        isAwaitingResponse.value = true;
        scheduleOnRN(drop, slotOf(cardId.value));
      },
      tap({ on, leads }) {
        'worklet';
        if (leads) scheduleOnRN(tapCard, slotOf(on));
      },
    };
  }, [
    hand,
    cardId,
    downX,
    downY,
    x,
    y,
    rotate,
    origin,
    scale,
    active,
    hover,
    isAwaitingResponse,
    startDrag,
    drop,
    springBack,
    tapCard,
  ]);
  const gesture = useOneFingerDrag(testID, TAP_SLOP, finger);

  const motion = { x, y, rotate, scale };
  return {
    table: (
      <>
        <DropZone
          testID={`${testID}-zone`}
          zone={zone}
          radius={props.zoneRadius}
          glow={props.glow}
          active={active}
          hover={hover}
        />
        <OnUnmount run={endWithoutTouch} />
        <GestureDetector gesture={gesture}>
          <View
            testID={testID}
            collapsable={false}
            aria-hidden
            importantForAccessibility="no-hide-descendants"
            // Keeps touches on the hand from reaching the table behind it, which would deselect the chosen card in
            // Batak.
            onStartShouldSetResponder={() => true}
            style={[styles.touch, { left: area.x, top: area.y, width: area.w, height: area.h }]}
          />
        </GestureDetector>
      </>
    ),
    ghost: ghost ? (
      <FingerFollower pose={ghost.pose} {...motion}>
        {ghost.card}
      </FingerFollower>
    ) : null,
    hint: ghost?.hint ? (
      <FingerFollower pose={ghost.pose} {...motion}>
        <Hint hover={hover}>{ghost.hint}</Hint>
      </FingerFollower>
    ) : null,
  };
}

function OnUnmount({ run }: { run: () => void }) {
  useEffect(() => run, [run]);
  return null;
}

interface DropZoneProps {
  testID: string;
  zone: Box;
  radius?: number;
  glow?: string;
  active: SharedValue<number>;
  hover: SharedValue<number>;
}

function DropZone({ testID, zone, radius, glow = 'rgba(253, 230, 138, 0.9)', active, hover }: DropZoneProps) {
  const lowEnd = useLowEnd();
  const shown = useAnimatedStyle(() => ({
    opacity: active.value === 0 ? 0 : 0.45 + 0.55 * hover.value,
    transform: [{ scale: 1 + 0.03 * hover.value }],
  }));
  const style = {
    left: zone.x,
    top: zone.y,
    width: zone.w,
    height: zone.h,
    borderRadius: radius ?? Math.min(zone.w, zone.h) / 2,
    borderColor: glow,
    boxShadow: lowEnd ? undefined : `0px 0px 24px ${glow}`,
  };
  return <Animated.View testID={testID} style={[styles.zone, style, shown]} />;
}

interface FingerFollowerProps {
  pose: CardPlace;
  x: SharedValue<number>;
  y: SharedValue<number>;
  rotate: SharedValue<number>;
  scale: SharedValue<number>;
  children: ReactNode;
}

/** Draws its children at the position of the dragged card. */
function FingerFollower({ pose, x, y, rotate, scale, children }: FingerFollowerProps) {
  const following = useAnimatedStyle(() => ({
    transform: [
      { translateX: x.value },
      { translateY: y.value },
      { rotate: `${rotate.value}deg` },
      { scale: scale.value },
    ],
  }));
  const position = { left: pose.x, top: pose.y, width: pose.w, height: pose.h };
  return <Animated.View style={[styles.rider, position, following]}>{children}</Animated.View>;
}

function Hint({ hover, children }: { hover: SharedValue<number>; children: ReactNode }) {
  const shown = useAnimatedStyle(() => ({ opacity: hover.value }));
  return <Animated.View style={[StyleSheet.absoluteFill, shown]}>{children}</Animated.View>;
}

const styles = StyleSheet.create({
  touch: { position: 'absolute', zIndex: 30 },
  zone: {
    position: 'absolute',
    zIndex: 5,
    borderWidth: 2,
    borderStyle: 'dashed',
    backgroundColor: 'rgba(253, 230, 138, 0.08)',
    pointerEvents: 'none',
  },
  rider: { position: 'absolute', pointerEvents: 'none' },
});
