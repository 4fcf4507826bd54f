/*
 * Shows one step of a guide as a card that can be swiped, or adjusted through accessibility
 * actions. The parent owns `index`: both ways of moving end in `changeStep`, which asks for a new
 * step through `onChange`, and the card changes when the new `index` comes back. During a swipe,
 * the shared value `dx` shifts the whole card, and it returns to 0 afterwards whether or not the
 * step changed.
 */
import { useEffect, useMemo, useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import { Gesture, GestureDetector } from 'react-native-gesture-handler';
import Animated, {
  cancelAnimation,
  Easing,
  useAnimatedStyle,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { sliderProps } from '../../ui/aria';
import { DecorativeText } from '../../ui/FixedSizeText';
import { sidewaysTouchHandlers } from '../../ui/sidewaysTouchHandlers';
import type { HowToData } from '../guide';
import { SCENE_H, SCENE_W } from './Canvas';

/** Points that the finger can move before the card stops following it. */
const MAX_DRAG = 170;
/** Points that the finger has to move to change the step. */
const MIN_SWIPE = 45;
/** Design units that the card moves for each point that the finger moves. */
const FOLLOW_FRACTION = 0.4;

const RETURN_ANIMATION = { duration: 450, easing: Easing.bezier(0.22, 1, 0.36, 1) };
/**
 * Used when the gesture ends without success, for example because the system cancelled it.
 */
const CANCEL_ANIMATION = { duration: 300 };

interface SceneCardProps {
  game: HowToData;
  /**
   * Counts from 0 and must be a valid position in `game.steps`, because the step is read without a
   * check.
   */
  index: number;
  onChange: (index: number) => void;
  scale?: number;
}

/** Shows the scene of a step. A swipe changes the step. */
export function SceneCard({ game, index, onChange, scale = 1 }: SceneCardProps) {
  const last = game.steps.length - 1;
  const changeStep = (by: number) => {
    // Clamping makes a swipe past either end harmless. With 5 steps and `index` 4, moving by 1
    // gives min(4, 5) = 4, which equals `index`, so `onChange` isn't called.
    const target = Math.min(last, Math.max(0, index + by));
    if (target !== index) onChange(target);
  };
  const { gesture, follow } = useSwipe(changeStep);
  const { title, Scene } = game.steps[index];
  // A transform doesn't change the space that a view takes up in the layout. The frame therefore
  // gets the scaled size, 179 by 165 at a scale of 0.5, while the scene inside is still laid out
  // at full size and shrinks towards its top left corner.
  const box = { width: SCENE_W * scale, height: SCENE_H * scale };
  return (
    <GestureDetector gesture={gesture} touchAction="pan-y">
      <Animated.View
        accessible
        accessibilityRole="adjustable"
        accessibilityLabel={`Adım ${index + 1}: ${title}. Sonraki adım için sola kaydır`}
        {...sliderProps(index + 1, title)}
        accessibilityActions={[{ name: 'increment' }, { name: 'decrement' }]}
        onAccessibilityAction={({ nativeEvent }) => changeStep(nativeEvent.actionName === 'increment' ? 1 : -1)}
        style={[styles.frame, box, follow]}
      >
        <View
          aria-hidden
          importantForAccessibility="no-hide-descendants"
          style={[styles.box, scale !== 1 && { transform: [{ scale }] }]}
        >
          <game.StageBg />
          {/* The key restarts the scene when the step changes. The stage behind it keeps running. */}
          <View key={index} style={styles.scene}>
            <Scene />
          </View>
          <StepPill game={game} index={index} />
        </View>
      </Animated.View>
    </GestureDetector>
  );
}

/**
 * With manual activation, the pan doesn't start by itself. The touch handlers, which share `start`
 * with the callbacks below, have to activate it.
 */
function useSwipe(changeStep: (by: number) => void) {
  const dx = useSharedValue(0);
  const start = useSharedValue({ x: 0, y: 0 });
  // The gesture is built once and would otherwise keep the `changeStep` of the first render, with
  // its old `index`. The ref leads it to the latest one.
  const latest = useRef(changeStep);
  useEffect(() => {
    latest.current = changeStep;
  });
  const gesture = useMemo(() => {
    const step = (by: number) => latest.current(by);
    const touch = sidewaysTouchHandlers(start);
    return Gesture.Pan()
      .manualActivation(true)
      .onTouchesDown(touch.down)
      .onTouchesMove(touch.move)
      .onStart(() => cancelAnimation(dx))
      .onUpdate(({ absoluteX }) => {
        // The drag is clamped before it is reduced. A finger 100 points to the right moves the
        // card by 40, and one 300 points away by 0.4 * 170 = 68.
        dx.value = FOLLOW_FRACTION * Math.min(MAX_DRAG, Math.max(-MAX_DRAG, absoluteX - start.value.x));
      })
      .onEnd(({ absoluteX }, success) => {
        // This is the finger's full distance, not the card's reduced shift. At 60 points to the
        // left, the card has moved by 24, but -60 passes the threshold and leads to the next step.
        // Exactly 45 points change nothing.
        const distance = absoluteX - start.value.x;
        // Gesture callbacks run on the UI thread, so the call that changes React state is handed
        // over to the React Native thread.
        if (success && Math.abs(distance) > MIN_SWIPE) scheduleOnRN(step, distance < 0 ? 1 : -1);
        dx.value = withTiming(0, success ? RETURN_ANIMATION : CANCEL_ANIMATION);
      });
  }, [dx, start]);
  const follow = useAnimatedStyle(() => ({ transform: [{ translateX: dx.value }] }));
  return { gesture, follow };
}

/**
 * Replaces a missing pill theme as a whole. A theme with a pill but no `border` gets a transparent
 * border, not this one.
 */
const PLAIN_PILL = { bg: 'rgba(255, 255, 255, 0.16)', color: '#FFFFFF', border: 'rgba(255, 255, 255, 0.14)' };

function StepPill({ game, index }: { game: HowToData; index: number }) {
  const {
    bg,
    color,
    border = 'transparent',
    shadow,
  }: NonNullable<HowToData['theme']['pill']> = game.theme.pill ?? PLAIN_PILL;
  return (
    <View style={[styles.pill, { backgroundColor: bg, borderColor: border, boxShadow: shadow }]}>
      <DecorativeText style={[styles.pillText, { color }]}>{`ADIM ${index + 1} / ${game.steps.length}`}</DecorativeText>
    </View>
  );
}

const styles = StyleSheet.create({
  frame: { alignSelf: 'center' },
  box: {
    width: SCENE_W,
    height: SCENE_H,
    overflow: 'hidden',
    borderRadius: 28,
    boxShadow: '0 8px 22px rgba(18, 28, 51, 0.16)',
    transformOrigin: '0% 0%',
  },
  scene: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
  pill: {
    position: 'absolute',
    left: 14,
    top: 14,
    height: 24,
    justifyContent: 'center',
    paddingHorizontal: 10,
    borderRadius: 12,
    borderWidth: 1,
  },
  pillText: { fontSize: 11, lineHeight: 14, fontWeight: '900', letterSpacing: 0.8 },
});
