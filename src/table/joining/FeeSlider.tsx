/*
 * Draws a horizontal slider over a list of steps and reports the step under the finger. The parent
 * owns the selected `index`: a touch or a screen reader action only calls `onChange`, and the fill
 * and thumb move once a new `index` comes back. A drag starts in `startDrag`, which measures the
 * track in the window, and `moveTo` then turns each finger position into a step.
 */
import { useRef, useState } from 'react';
import { type GestureResponderEvent, StyleSheet, View } from 'react-native';
import { groupDigits } from '../../core/turkish';
import { colors } from '../../ui/theme';

interface FeeSliderProps {
  /**
   * Spaced evenly on the track, whatever their values are. The values must differ, because they
   * are the React keys of the dots.
   */
  steps: readonly number[];
  index: number;
  onChange: (index: number) => void;
  onDraggingChange?: (dragging: boolean) => void;
  color?: string;
  /** Marks every step on the track. */
  dots?: boolean;
  label?: string;
}

/** Lets the player choose a stake. Keeps a touch until it ends, so that the page doesn't scroll instead. */
export function FeeSlider({
  steps,
  index,
  onChange,
  onDraggingChange,
  color = colors.primary,
  dots = true,
  label = 'Masa ücreti',
}: FeeSliderProps) {
  const track = useRef<View>(null);
  const [width, setWidth] = useState(0);
  // Where the track lies in the window, as measured at the latest touch. A width of 0 means that
  // there is no measurement yet, and `moveTo` then ignores the finger.
  const trackFrame = useRef({ left: 0, width: 0 });
  /**
   * The index that the finger has reached during a drag. The `index` prop may stay lower, because the player's balance
   * limits it.
   */
  const reportedIndex = useRef(index);
  const lastIndex = steps.length - 1;

  function moveTo(pageX: number) {
    if (trackFrame.current.width === 0) return;
    const fraction = Math.min(1, Math.max(0, (pageX - trackFrame.current.left) / trackFrame.current.width));
    // The nearest step wins. On a track 100 wide with 5 steps, an offset of 60 gives 0.6 * 4 =
    // 2.4, so index 2, while 65 gives 2.6, so index 3.
    const newIndex = Math.round(fraction * lastIndex);
    if (newIndex === reportedIndex.current) return;
    reportedIndex.current = newIndex;
    onChange(newIndex);
  }

  function startDrag({ nativeEvent: { pageX } }: GestureResponderEvent): boolean {
    // The previous drag may have ended on an index that the parent didn't take over. If it stayed
    // here, touching that step again would report nothing.
    reportedIndex.current = index;
    onDraggingChange?.(true);
    // The result can arrive after this method has returned, so the callback handles the touch's
    // own position, and only after it has stored the frame that `moveTo` reads.
    track.current?.measureInWindow((left, _top, measuredWidth) => {
      trackFrame.current = { left, width: measuredWidth || width };
      moveTo(pageX);
    });
    // Return true to keep the touch. Otherwise, Android's scroll view could take it over when the finger moves up or
    // down.
    return true;
  }

  const endDrag = () => onDraggingChange?.(false);
  // At either end this still calls `onChange`, with the index unchanged.
  const changeBy = (by: number) => onChange(Math.min(lastIndex, Math.max(0, index + by)));
  // With `index` 2 of 5 steps and a width of 200, this is 2 / 4 * 200 = 100. The check keeps a
  // single step from dividing 0 by 0.
  const filled = lastIndex > 0 ? (index / lastIndex) * width : 0;

  return (
    <View
      ref={track}
      collapsable={false}
      accessible
      accessibilityRole="adjustable"
      accessibilityLabel={label}
      aria-valuenow={index}
      aria-valuetext={groupDigits(steps[index] ?? 0)}
      accessibilityActions={[{ name: 'increment' }, { name: 'decrement' }]}
      onAccessibilityAction={({ nativeEvent }) => changeBy(nativeEvent.actionName === 'increment' ? 1 : -1)}
      onStartShouldSetResponder={() => true}
      onMoveShouldSetResponder={() => true}
      onResponderTerminationRequest={() => false}
      onResponderGrant={startDrag}
      onResponderMove={(event) => moveTo(event.nativeEvent.pageX)}
      onResponderRelease={endDrag}
      onResponderTerminate={endDrag}
      onLayout={(event) => setWidth(event.nativeEvent.layout.width)}
      style={styles.slider}
    >
      <View style={styles.track} />
      {width > 0 ? (
        <>
          <View style={[styles.fill, { width: Math.max(10, filled), backgroundColor: color }]} />
          {dots
            ? steps.map((value, stepIndex) => (
                <View
                  key={value}
                  style={[
                    styles.dot,
                    { left: (lastIndex > 0 ? (stepIndex / lastIndex) * width : 0) - 3 },
                    { backgroundColor: stepIndex <= index ? '#FFFFFF' : colors.textLight },
                  ]}
                />
              ))
            : null}
          <View
            style={[
              styles.thumb,
              { left: Math.max(0, filled - 11), borderColor: color, shadowColor: dots ? color : colors.primaryDark },
            ]}
          >
            <View style={[styles.core, { backgroundColor: color }]} />
          </View>
        </>
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create({
  // In a browser, moving the slider must not scroll the page.
  slider: { flex: 1, height: 34, justifyContent: 'center', touchAction: 'none' } as object,
  track: { height: 7, borderRadius: 4, backgroundColor: colors.border },
  fill: { position: 'absolute', left: 0, height: 7, borderRadius: 4 },
  dot: { position: 'absolute', width: 6, height: 6, borderRadius: 3 },
  thumb: {
    position: 'absolute',
    width: 22,
    height: 22,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 11,
    borderWidth: 3,
    backgroundColor: '#FFFFFF',
    shadowOpacity: 0.3,
    shadowRadius: 5,
    shadowOffset: { width: 0, height: 2 },
    elevation: 3,
  },
  core: { width: 7, height: 7, borderRadius: 4 },
});
