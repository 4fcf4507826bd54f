import { useMemo } from 'react';
import { Pressable, type PressableProps } from 'react-native';
import { Gesture, GestureDetector } from 'react-native-gesture-handler';
import { scheduleOnRN } from 'react-native-worklets';
import { useLatest } from '../../ui/useLatest';
import { useTableVoice } from '../../voice/tableSession';

// While one finger is down, neither a phone nor a browser tells a button of the second. At these tables one thumb holds the
// microphone for as long as its player talks, and the other one plays. Gestures hear of every finger.

/** Follows whatever finger holds the view, also beside others. */
export function useHeld(hitSlop: number, down: () => void, up: () => void) {
  const calls = useLatest({ down, up });
  return useMemo(() => {
    const tellDown = () => calls.current.down();
    const tellUp = () => calls.current.up();
    return Gesture.Manual()
      .hitSlop(hitSlop)
      .onTouchesDown(({ numberOfTouches }) => {
        if (numberOfTouches === 1) scheduleOnRN(tellDown);
      })
      .onTouchesUp(({ numberOfTouches }, manager) => {
        if (numberOfTouches === 0) manager.end();
      })
      .onFinalize(() => scheduleOnRN(tellUp));
  }, [hitSlop, calls]);
}

/** How far the finger may stray. */
const SLIP = 24;

const isTalkButtonHeld = () => {
  const { chosen, micOn } = useTableVoice.getState();
  return chosen.ptt && micOn;
};

/** A button that can be pressed while another finger holds the microphone. */
export function OtherThumbButton({ onPress, ...button }: Omit<PressableProps, 'onPress'> & { onPress: () => void }) {
  const press = useLatest(button.disabled ? null : onPress);
  const gesture = useMemo(() => {
    let start: { x: number; y: number } | null = null;
    const down = (x: number, y: number) => {
      start = isTalkButtonHeld() ? { x, y } : null;
    };
    const up = (x: number, y: number) => {
      if (start && Math.hypot(x - start.x, y - start.y) <= SLIP) press.current?.();
      start = null;
    };
    return Gesture.Manual()
      .onTouchesDown(({ changedTouches: [{ x, y }] }) => scheduleOnRN(down, x, y))
      .onTouchesUp(({ changedTouches: [{ x, y }] }, manager) => {
        scheduleOnRN(up, x, y);
        manager.end();
      });
  }, [press]);
  return (
    <GestureDetector gesture={gesture}>
      <Pressable {...button} onPress={onPress} />
    </GestureDetector>
  );
}
