import { type ReactNode, useCallback, useEffect, useMemo, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Gesture, GestureDetector } from 'react-native-gesture-handler';
import Animated, {
  Easing,
  type SharedValue,
  useAnimatedStyle,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { useLowEnd } from '../../ui/perf';
import { withSpring } from '../../ui/spring';
import { cardUnder, stripIndex } from './handStrip';

export interface Box {
  x: number;
  y: number;
  w: number;
  h: number;
}

/** A card's upright box and its turn about the box's centre. */
export interface CardPlace extends Box {
  rotate: number;
}

interface Where {
  /** Over the hand; takes its touches. */
  area: Box;
  /** Of the hand's strip: one more than there are cards. */
  edges: number[];
  slots: CardPlace[];
  /** A card is thrown when the finger, not the card, is in here. */
  zone: Box;
  canDrag: boolean;
}

export interface CardDragProps extends Where {
  testID: string;
  /** The card that was taken up is still the player's: the clock may throw it from under the finger. */
  carries: boolean;
  zoneRadius?: number;
  /** Where a thrown card comes to lie. */
  target: CardPlace;
  glow?: string;
  /** What the finger carries, and what is told about it over the zone. Nothing: there is no such card any more. */
  renderGhost(index: number): { card: ReactNode; hint?: ReactNode } | null | undefined;
  onTap(x: number, y: number): void;
  onDragStart(index: number): void;
  /** False refuses at once. A promise keeps the card on its target until it settles. */
  onDrop(index: number): boolean | Promise<boolean>;
  onDragEnd(): void;
}

interface Ghost {
  index: number;
  pose: CardPlace;
  card: ReactNode;
  hint?: ReactNode;
}

const DRAG_AFTER = 8;
const TAP_WITHIN = 10;
/** A slow press is still a tap. */
const TAP_MS = 1200;
const LIFT = 14;
const DRAG_SCALE = 1.08;
const LANDING = { duration: 180, easing: Easing.out(Easing.cubic) };
const SPRING = { damping: 16, stiffness: 220, mass: 0.7 };

const holds = ({ x, y, w, h }: Box, px: number, py: number) => {
  'worklet';
  return px >= x && px <= x + w && py >= y && py <= y + h;
};

/** Cards of a hand are tapped, or drawn to a zone and dropped. The finger is followed without the script thread. */
export function useCardDrag(props: CardDragProps) {
  const { area, edges, slots, zone, canDrag, carries, testID } = props;
  const [ghost, setGhost] = useState<Ghost | null>(null);
  const latest = useRef(props);
  const carried = useRef<Ghost | null>(null);

  const where = useSharedValue<Where>({ area, edges, slots, zone, canDrag });
  const index = useSharedValue(-1);
  /** On the table: the hand has another place when the phone is turned under the finger. */
  const downX = useSharedValue(0);
  const downY = useSharedValue(0);
  const x = useSharedValue(0);
  const y = useSharedValue(0);
  const rotate = useSharedValue(0);
  const slotRotate = useSharedValue(0);
  const scale = useSharedValue(1);
  const active = useSharedValue(0);
  const hover = useSharedValue(0);
  /** A thrown card waits for its answer: until then no other one can be taken up. */
  const awaiting = useSharedValue(false);

  useEffect(() => {
    latest.current = props;
  });
  useEffect(() => {
    where.value = { area, edges, slots, zone, canDrag };
  }, [area, edges, slots, zone, canDrag, where]);

  const finish = useCallback(() => {
    index.value = -1;
    active.value = 0;
    hover.value = 0;
    awaiting.value = false;
    carried.current = null;
    // The ghost stays where it lies until it is gone from the screen; the next drag sets its place anew.
    setGhost(null);
    latest.current.onDragEnd();
  }, [index, active, hover, awaiting]);

  const springBack = useCallback(() => {
    'worklet';
    hover.value = 0;
    active.value = 0;
    awaiting.value = false;
    x.value = withSpring(0, SPRING);
    y.value = withSpring(0, SPRING);
    rotate.value = withSpring(slotRotate.value, SPRING);
    scale.value = withSpring(1, SPRING, (finished) => {
      if (finished) scheduleOnRN(finish);
    });
  }, [hover, active, awaiting, x, y, rotate, slotRotate, scale, finish]);

  const begin = useCallback(
    (slot: number) => {
      const { renderGhost, slots, onDragStart } = latest.current;
      const drawn = renderGhost(slot);
      const pose = slots[slot];
      if (!drawn || !pose) {
        index.value = -1;
        active.value = 0;
        return;
      }
      carried.current = { index: slot, pose, ...drawn };
      setGhost(carried.current);
      onDragStart(slot);
    },
    [index, active],
  );

  const drop = useCallback(
    async (slot: number) => {
      const { onDrop, slots, target } = latest.current;
      const answer = onDrop(slot);
      if (answer === false) return springBack();
      const pose = carried.current?.pose ?? slots[slot];
      carried.current = null;
      awaiting.value = true;
      if (pose) {
        x.value = withTiming(target.x + target.w / 2 - pose.x - pose.w / 2, LANDING);
        y.value = withTiming(target.y + target.h / 2 - pose.y - pose.h / 2, LANDING);
        rotate.value = withTiming(target.rotate, LANDING);
        scale.value = withTiming(target.w / pose.w, LANDING);
      }
      hover.value = 0;
      active.value = 0;
      const accepted = await Promise.resolve(answer).catch(() => false);
      if (accepted) finish();
      else springBack();
    },
    [awaiting, x, y, rotate, scale, hover, active, finish, springBack],
  );

  /** With the last card the clock takes away what the finger touches, and then nothing tells of the touch's end. */
  const endUntold = useCallback(() => {
    if (carried.current) finish();
  }, [finish]);
  useEffect(() => {
    if (!carries) endUntold();
  }, [carries, endUntold]);

  const tap = useCallback((tapX: number, tapY: number) => latest.current.onTap(tapX, tapY), []);

  const gesture = useMemo(() => {
    const drag = Gesture.Pan()
      .withTestId(testID)
      .minDistance(DRAG_AFTER)
      .maxPointers(1)
      .onBegin((finger) => {
        const { area } = where.value;
        downX.value = area.x + finger.x;
        downY.value = area.y + finger.y;
      })
      .onStart((finger) => {
        const { area, edges, slots, canDrag } = where.value;
        if (!canDrag || awaiting.value) return;
        // The card under the first touch, wherever the finger has got to since.
        const seen = cardUnder(slots, downX.value, downY.value);
        const slot = seen < 0 ? stripIndex(edges, downX.value) : seen;
        if (slot < 0 || slot >= slots.length) return;
        index.value = slot;
        slotRotate.value = slots[slot].rotate;
        rotate.value = slots[slot].rotate;
        x.value = area.x + finger.x - downX.value;
        y.value = area.y + finger.y - downY.value - LIFT;
        scale.value = 1;
        scale.value = withTiming(DRAG_SCALE, { duration: 120 });
        hover.value = 0;
        active.value = 1;
        scheduleOnRN(begin, slot);
      })
      .onUpdate((finger) => {
        if (index.value < 0 || active.value === 0) return;
        const { area, zone } = where.value;
        x.value = area.x + finger.x - downX.value;
        y.value = area.y + finger.y - downY.value - LIFT;
        rotate.value = slotRotate.value + Math.max(-10, Math.min(10, finger.velocityX / 90));
        hover.value = holds(zone, area.x + finger.x, area.y + finger.y) ? 1 : 0;
      })
      .onEnd((finger, ended) => {
        if (index.value < 0 || active.value === 0) return;
        const { area, zone } = where.value;
        if (ended && holds(zone, area.x + finger.x, area.y + finger.y)) scheduleOnRN(drop, index.value);
        else springBack();
      });
    const press = Gesture.Tap()
      .maxDistance(TAP_WITHIN)
      .maxDuration(TAP_MS)
      .onEnd((finger, ended) => {
        const { area } = where.value;
        if (ended) scheduleOnRN(tap, area.x + finger.x, area.y + finger.y);
      });
    return Gesture.Exclusive(drag, press);
  }, [
    testID,
    where,
    index,
    downX,
    downY,
    x,
    y,
    rotate,
    slotRotate,
    scale,
    active,
    hover,
    awaiting,
    begin,
    drop,
    springBack,
    tap,
  ]);

  const ride = { x, y, rotate, scale };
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
        <AtTheEnd run={endUntold} />
        <GestureDetector gesture={gesture}>
          <View
            testID={testID}
            collapsable={false}
            aria-hidden
            importantForAccessibility="no-hide-descendants"
            // A touch on the hand is not also one on the table behind it, which lets go of the chosen card.
            onStartShouldSetResponder={() => true}
            style={[styles.touch, { left: area.x, top: area.y, width: area.w, height: area.h }]}
          />
        </GestureDetector>
      </>
    ),
    ghost: ghost ? (
      <Rider pose={ghost.pose} {...ride}>
        {ghost.card}
      </Rider>
    ) : null,
    hint: ghost?.hint ? (
      <Rider pose={ghost.pose} {...ride}>
        <Hint hover={hover}>{ghost.hint}</Hint>
      </Rider>
    ) : null,
  };
}

function AtTheEnd({ run }: { run: () => void }) {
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
  const look = {
    left: zone.x,
    top: zone.y,
    width: zone.w,
    height: zone.h,
    borderRadius: radius ?? Math.min(zone.w, zone.h) / 2,
    borderColor: glow,
    boxShadow: lowEnd ? undefined : `0px 0px 24px ${glow}`,
  };
  return <Animated.View testID={testID} style={[styles.zone, look, shown]} />;
}

interface RiderProps {
  pose: CardPlace;
  x: SharedValue<number>;
  y: SharedValue<number>;
  rotate: SharedValue<number>;
  scale: SharedValue<number>;
  children: ReactNode;
}

/** Goes with the finger. */
function Rider({ pose, x, y, rotate, scale, children }: RiderProps) {
  const riding = useAnimatedStyle(() => ({
    transform: [
      { translateX: x.value },
      { translateY: y.value },
      { rotate: `${rotate.value}deg` },
      { scale: scale.value },
    ],
  }));
  const place = { left: pose.x, top: pose.y, width: pose.w, height: pose.h };
  return <Animated.View style={[styles.rider, place, riding]}>{children}</Animated.View>;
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
