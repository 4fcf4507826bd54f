/**
 * How a scene is written. A scene is a list of pieces, each a drawing in an `A`, with no logic of its own:
 *
 *   const kfCard = keyframes({ '0%, 20%': { opacity: 0, transform: [{ translateY: 30 }] }, '30%, 100%': { … } });
 *
 *   export const Scene2 = () => (
 *     <>
 *       <A kf={kfCard} dur={LOOP} still={{ opacity: 1 }} style={at(120, 80, 58, 82)}>
 *         <PlayingCard rank="7" suit="H" />
 *       </A>
 *     </>
 *   );
 *
 * - Keyframe sets are made at the top of the module. All pieces of a story share its loop, so their beats line up.
 * - `still` is what weak phones see, always: `{ … }` a pose, `false` nothing, absent the piece's own style. The still
 *   pieces together must explain the step alone.
 * - The keyframes' `transform` takes the place of the one in `style`. A piece that moves and is also tilted for good has
 *   the tilt in a view of its own inside.
 * - What never moves is one drawing: a single Svg for a whole scene, and gradients' names made unique with `useId`.
 * - Text in a drawing is `DrawnText`, which ignores the phone's font size.
 * - To look at it: scripts/guideSheet.ts photographs a scene at any percent of its loop, its still picture beside it.
 */
import { createContext, type ReactNode, useContext } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import Animated from 'react-native-reanimated';
import { AFLOAT } from '../../ui/afloat';
import { type Keyframes, type Pose, poseAt } from './keyframes';

/** True where nothing may move: each piece shows its still pose. */
export const StillContext = createContext(false);
export const useStill = (): boolean => useContext(StillContext);

/** True while another screen is in front: the loops wait, and go on from the same moment. */
export const PausedContext = createContext(false);

/** Stops every piece at this percent of its loop, to be looked at. */
export const MomentContext = createContext<number | null>(null);

interface LayerProps {
  kf: Keyframes;
  /** Milliseconds of one loop. */
  dur: number;
  /** A negative one starts that far into the loop; with a positive one the piece waits in its own style. */
  delay?: number;
  ease?: 'ease-in-out' | 'ease-out' | 'ease-in' | 'ease' | 'linear';
  still?: Pose | false;
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
}

/** The layer of every piece that moves in a guide. */
export function A({ kf, dur, delay = 0, ease = 'ease-in-out', still, style, children }: LayerProps) {
  const isPaused = useContext(PausedContext);
  const moment = useContext(MomentContext);
  if (useStill()) {
    return still === false ? null : <View style={[style, still as ViewStyle, styles.layer]}>{children}</View>;
  }
  const start = moment === null ? delay : delay - (moment / 100) * dur;
  const loop = {
    animationName: kf.name,
    animationDuration: dur,
    animationDelay: start,
    animationTimingFunction: ease,
    animationIterationCount: 'infinite',
    animationPlayState: isPaused || moment !== null ? 'paused' : 'running',
  } as const;
  const first = start > 0 ? null : (poseAt(kf, (-start % dur) / dur) as ViewStyle);
  return <Animated.View style={[style, first, styles.layer, AFLOAT, loop]}>{children}</Animated.View>;
}

const styles = StyleSheet.create({ layer: { pointerEvents: 'none' } });
