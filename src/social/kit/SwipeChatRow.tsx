/*
 * Lets a chat row be dragged sideways over a delete button that lies behind it. Touches are first
 * judged by direction: the gesture either takes the touch over or leaves it to the list. During a
 * drag the shared value `offset` follows the finger on the UI thread, and on release `settle`
 * moves it to 0 or `OPEN_OFFSET` and records in React state whether the row is open. A press, a
 * deletion and leaving the screen also close the row.
 */
import { useNavigation } from '@react-navigation/native';
import { type ReactNode, useCallback, useEffect, useMemo, useRef, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Gesture, GestureDetector, State } from 'react-native-gesture-handler';
import Animated, { cancelAnimation, interpolate, useAnimatedStyle, useSharedValue } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { notTabbable } from '../../ui/aria';
import { LineIcon } from '../../ui/LineIcon';
import { MotionPressable } from '../../ui/motion';
import { Pressable } from '../../ui/Pressable';
import { useDecorReduced } from '../../ui/reducedMotion';
import { withSpring } from '../../ui/spring';
import { radii, spacing } from '../../ui/theme';

/** SVG path of a dustbin. */
export const TRASH_PATH =
  'M4.5 7 H19.5 M9.5 7 V4.8 Q9.5 4 10.3 4 H13.7 Q14.5 4 14.5 4.8 V7 M6.5 7 L7.4 18.6 Q7.5 20 8.9 20 H15.1 Q16.5 20 16.6 18.6 L17.5 7 M10.2 11 V16 M13.8 11 V16';

/**
 * Also the width of the delete button, so an open row uncovers exactly the button.
 */
const OPEN_OFFSET = 88;
const MIN_DRAG_DISTANCE = 18;
/**
 * A finger drags the row only if it moves this many times further sideways than up or down. A diagonal swipe therefore
 * scrolls the list.
 */
const MIN_SIDEWAYS_RATIO = 1.5;
/**
 * A flick must exceed both limits. A quick twitch of 10 points at speed 900 is therefore judged by
 * position alone.
 */
const FLICK = { move: 20, speed: 500 };
/**
 * Clamping stops the spring at its target. Without it the row could swing past 88 and show a gap
 * beside the button, or past 0 and out to the left.
 */
const SETTLE = { stiffness: 260, damping: 30, mass: 0.8, overshootClamping: true };

/**
 * Returns the offset at which a row comes to rest. It was released at `end` after the finger had moved by `move`, at
 * `speed` points per second.
 */
export function computeChatRowOffsetAfterSwipe(end: number, move: number, speed: number): number {
  'worklet';
  // A flick decides before the position does: released at 65 after moving by -25 at speed -900,
  // the row closes although 65 is past the middle.
  if (move < -FLICK.move && speed < -FLICK.speed) return 0;
  if (move > FLICK.move && speed > FLICK.speed) return OPEN_OFFSET;
  // The middle is 44, and a row released exactly there closes.
  return end > OPEN_OFFSET / 2 ? OPEN_OFFSET : 0;
}

/** Lets players with a screen reader delete a chat: their swipes control the screen reader, not the row. */
const DELETE_ACTION = [{ name: 'delete', label: 'Sohbeti sil' }];

interface SwipeChatRowProps {
  onPress: () => void;
  onDelete: () => void;
  children: ReactNode;
}

/** A row of the chat list. Dragging it to the right reveals a delete button. */
export function SwipeChatRow({ onPress, onDelete, children }: SwipeChatRowProps) {
  const reduced = useDecorReduced();
  const offset = useSharedValue(0);
  // Offset of the row when the drag began, so that an open row is dragged on from 88 and not from
  // 0.
  const start = useSharedValue(0);
  const touch = useSharedValue({ x: 0, y: 0 });
  // Tells a press from the end of a drag. A ref suffices because nothing on the screen depends on
  // it.
  const wasDragged = useRef(false);
  const [isOpen, setOpen] = useState(false);

  const markDragged = useCallback(() => {
    wasDragged.current = true;
  }, []);
  const settle = useCallback(
    (to: number) => {
      // The state changes when the movement starts, not when it ends, so the delete button can be
      // pressed while the row is still sliding open.
      setOpen(to === OPEN_OFFSET);
      offset.value = reduced ? to : withSpring(to, SETTLE);
    },
    [reduced, offset],
  );
  // The row jumps shut here instead of springing, and the state follows so that the delete button
  // is inert again.
  useClosedOnBlur(() => {
    cancelAnimation(offset);
    offset.value = 0;
    setOpen(false);
  });

  const drag = useMemo(
    () =>
      Gesture.Pan()
        .manualActivation(true)
        .onTouchesDown(({ allTouches: [{ absoluteX, absoluteY }] }) => {
          // Absolute coordinates, because the row itself moves under the finger during the drag.
          touch.value = { x: absoluteX, y: absoluteY };
        })
        .onTouchesMove(({ state: stage, allTouches: [{ absoluteX, absoluteY }] }, state) => {
          // Once the drag is active, its direction is no longer judged, and the finger may stray
          // up or down.
          if (stage === State.ACTIVE) return;
          const dx = absoluteX - touch.value.x;
          const dy = Math.abs(absoluteY - touch.value.y);
          // With a `dy` of 20 the finger must have moved more than 30 points sideways; with a `dy`
          // of 0, more than 18.
          const isSideways = Math.abs(dx) > MIN_DRAG_DISTANCE && Math.abs(dx) > MIN_SIDEWAYS_RATIO * dy;
          // The gesture is activated by hand, so without this call it would never start. A closed
          // row ignores a swipe to the left, since there is nothing to reveal on that side.
          if (isSideways && (dx > 0 || offset.value > 0)) state.activate();
          // Leave this touch to the list, even if the finger turns sideways later.
          else if (dy > MIN_DRAG_DISTANCE) state.fail();
        })
        .onStart(() => {
          // Stops a row that is still springing, so that `start` holds the place where the finger
          // caught it.
          cancelAnimation(offset);
          start.value = offset.value;
          // Gesture callbacks run on the UI thread, while the ref belongs to the JavaScript
          // thread.
          scheduleOnRN(markDragged);
        })
        .onUpdate(({ absoluteX }) => {
          // Measured from where the finger came down. From a closed row, a touch at 100 that is
          // now at 160 gives 60; at 250 it would give 150, which is cut to 88.
          offset.value = Math.min(OPEN_OFFSET, Math.max(0, start.value + absoluteX - touch.value.x));
        })
        .onEnd(({ absoluteX, velocityX }, success) => {
          // The end position passed on below isn't clamped, which does no harm as it is just
          // compared with the middle. A drag that was interrupted closes the row.
          const distance = absoluteX - touch.value.x;
          scheduleOnRN(
            settle,
            success ? computeChatRowOffsetAfterSwipe(start.value + distance, distance, velocityX) : 0,
          );
        }),
    [offset, start, touch, markDragged, settle],
  );

  const press = () => {
    // Lifting the finger after a drag may still count as a press, which would open the chat or
    // close the row again.
    if (wasDragged.current) return;
    // An open row is closed by the first press, and the chat opens with the next. The offset is
    // checked too because a closing row already has `isOpen` false while it slides.
    if (isOpen || offset.value > 1) settle(0);
    else onPress();
  };
  const remove = () => {
    // Closes the row first, so that it isn't left open if the chat stays in the list.
    settle(0);
    onDelete();
  };
  const rowStyle = useAnimatedStyle(() => ({ transform: [{ translateX: offset.value }] }));
  // The button stays faint at first and then gains strength: 0.25 at an offset of 18, 0.625 at 53
  // and 1 at 88.
  const deleteStyle = useAnimatedStyle(() => ({
    opacity: interpolate(offset.value, [0, 18, OPEN_OFFSET], [0, 0.25, 1], 'clamp'),
  }));
  return (
    <View style={styles.row}>
      <Animated.View
        aria-hidden={!isOpen}
        pointerEvents={isOpen ? 'auto' : 'none'}
        style={[styles.delete, deleteStyle]}
      >
        <Pressable
          accessibilityRole="button"
          accessibilityLabel="Sohbeti sil"
          {...(!isOpen && notTabbable)}
          onPress={remove}
          style={styles.button}
        >
          <LineIcon size={20} strokeWidth={1.8} d={TRASH_PATH} />
          <Text style={styles.word}>Sil</Text>
        </Pressable>
      </Animated.View>
      <GestureDetector gesture={drag} touchAction="pan-y">
        <Animated.View style={rowStyle}>
          <MotionPressable
            activeOpacity={1}
            accessibilityActions={DELETE_ACTION}
            onAccessibilityAction={onDelete}
            onPressIn={() => {
              // Each new touch starts as a possible press. Without this reset, one drag would
              // disable presses on the row for good.
              wasDragged.current = false;
            }}
            onPress={press}
            style={styles.content}
          >
            {children}
          </MotionPressable>
        </Animated.View>
      </GestureDetector>
    </View>
  );
}

/** Closes the row when the player leaves the screen. An open row would surprise them on their return. */
function useClosedOnBlur(close: () => void) {
  const navigation = useNavigation();
  // Holds the newest `close`, which is a new function on every render. The listener reads it
  // through the ref and needn't be registered again each time.
  const latest = useRef(close);
  useEffect(() => {
    latest.current = close;
  });
  // `addListener` returns the function that unsubscribes, and the effect hands it to React as its
  // cleanup.
  useEffect(() => navigation.addListener('blur', () => latest.current()), [navigation]);
}

const styles = StyleSheet.create({
  row: {
    marginHorizontal: spacing.lg,
    marginBottom: 8,
    borderRadius: radii.lg,
    borderWidth: 0,
    overflow: 'hidden',
    backgroundColor: '#F7F9FD',
  },
  delete: {
    position: 'absolute',
    top: 0,
    bottom: 0,
    left: 0,
    width: OPEN_OFFSET,
    borderRadius: radii.lg,
    backgroundColor: '#E85D4C',
  },
  button: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: 3 },
  word: { color: '#FFFFFF', fontSize: 12, fontWeight: '700' },
  content: { borderRadius: radii.lg, backgroundColor: '#F7F9FD' },
});
