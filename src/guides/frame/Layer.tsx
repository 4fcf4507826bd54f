/**
 * How to write a scene. A scene is a list of pieces without logic of its own. To animate a drawing, put it in an `A`:
 *
 *   const kfCard = keyframes({ '0%, 20%': { opacity: 0, transform: [{ translateY: 30 }] }, '30%, 100%': { … } });
 *
 *   export const Scene2 = () => (
 *     <>
 *       <A kf={kfCard} dur={LOOP} still={{ opacity: 1 }} style={at(120, 80, 58, 82)}>
 *         <PlayingCard card="7H" />
 *       </A>
 *     </>
 *   );
 *
 * - Create keyframes at module level. All pieces of a story use the same loop duration, so their beats line up.
 * - `still` replaces the animation on weak phones and with reduced motion: a pose, or nothing if it is `false`. Without
 *   `still`, the piece keeps its own style. The static pieces together have to explain the step.
 * - The keyframes' `transform` replaces the one in `style`. If a moving piece is also permanently tilted, put the tilt
 *   on a view inside it.
 * - Draw everything that never moves as one Svg per scene. Use `useId` to make the ids of gradients unique.
 * - Use `DecorativeText` for text in a drawing. It ignores the phone's font size.
 * - To check a scene, scripts/guideSheet.ts captures it at any percentage of its loop, next to its static version.
 */
import { createContext, type ReactNode, useContext } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import Animated from 'react-native-reanimated';
import { WILL_CHANGE } from '../../ui/willChange';
import { interpolateKeyframePose, type Keyframes, type PiecePose } from './keyframes';

/** True if animations are off. `still` then determines what a piece shows. */
export const StillContext = createContext(false);
export const useStill = (): boolean => useContext(StillContext);

/** True while another screen is focused. The loops pause, and continue from the same moment. */
export const GuideLoopsPausedContext = createContext(false);

/** Freezes every piece as it is after this percentage of its loop duration, for screenshots. */
export const FrozenLoopPercentContext = createContext<number | null>(null);

interface LayerProps {
  kf: Keyframes;
  /** Duration of one loop in milliseconds. */
  dur: number;
  /**
   * Milliseconds until the loop starts. In the meantime, the piece shows its own `style`. If the delay is negative, the
   * loop starts that far in.
   */
  delay?: number;
  ease?: 'ease-in-out' | 'ease-out' | 'ease-in' | 'ease' | 'linear';
  still?: PiecePose | false;
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
}

/** An animated piece of a guide. */
export function A({ kf, dur, delay = 0, ease = 'ease-in-out', still, style, children }: LayerProps) {
  const isPaused = useContext(GuideLoopsPausedContext);
  const moment = useContext(FrozenLoopPercentContext);
  if (useStill()) {
    return still === false ? null : <View style={[style, still as ViewStyle, styles.layer]}>{children}</View>;
  }
  const startDelay = moment === null ? delay : delay - (moment / 100) * dur;
  const loop = {
    animationName: kf.name,
    animationDuration: dur,
    animationDelay: startDelay,
    animationTimingFunction: ease,
    animationIterationCount: 'infinite',
    animationPlayState: isPaused || moment !== null ? 'paused' : 'running',
  } as const;
  const firstPose = startDelay > 0 ? null : (interpolateKeyframePose(kf, (-startDelay % dur) / dur) as ViewStyle);
  return <Animated.View style={[style, firstPose, styles.layer, WILL_CHANGE, loop]}>{children}</Animated.View>;
}

const styles = StyleSheet.create({ layer: { pointerEvents: 'none' } });
