import { useRef } from 'react';
import { StyleSheet, View, type ViewStyle } from 'react-native';
import type { AnimatedStagePieceProps, StagePiecePose } from './AnimatedStagePiece';
import { useWhileStageRuns } from './stageClock';
import { WILL_CHANGE } from './willChange';

const STEPS = 16;
const animations = new Map<(p: number) => StagePiecePose, ViewStyle>();

/** Returns a precomputed animation, created once for all pieces that share it. */
function animationOf(look: (p: number) => StagePiecePose): ViewStyle {
  let animation = animations.get(look);
  if (!animation) {
    const frames = Array.from({ length: STEPS + 1 }, (_, step) => [
      `${(100 * step) / STEPS}%`,
      toCss(look(step / STEPS)),
    ]);
    const movement = {
      animationKeyframes: Object.fromEntries(frames),
      animationTimingFunction: 'linear',
      animationIterationCount: 'infinite',
    };
    animation = StyleSheet.create({ animation: movement as ViewStyle }).animation;
    animations.set(look, animation);
  }
  return animation;
}

/** Converts transforms to CSS, since keyframes accept nothing else. */
function toCss({ transform, ...rest }: StagePiecePose) {
  if (!Array.isArray(transform)) return rest;
  const moves = transform.flatMap((move) => Object.entries(move));
  return {
    ...rest,
    transform: moves
      .map(([name, value]) => `${name}(${name.startsWith('translate') ? `${value}px` : value})`)
      .join(' '),
  };
}

/** Leaves the animation to the browser. In JS, each piece would have to be moved in every frame. */
export function AnimatedStagePiece({
  look,
  period,
  delay = 0,
  rest = false,
  style,
  pointerEvents = 'none',
  children,
}: AnimatedStagePieceProps) {
  const view = useRef<View>(null);
  const isAnimated = !rest;
  useWhileStageRuns(() => {
    const piece = view.current as unknown as HTMLElement | null;
    if (!piece || !isAnimated) return;
    running.add(piece);
    piece.style.animationPlayState = isHeld ? 'paused' : 'running';
    return () => {
      running.delete(piece);
      piece.style.animationPlayState = 'paused';
    };
  }, [isAnimated]);
  const timing = {
    animationDuration: `${period}ms`,
    animationDelay: `${-(((delay % period) + period) % period)}ms`,
    // Paused until the effect above changes this directly on the element. Otherwise React would have to re-render every
    // piece whenever the stage stops or starts.
    animationPlayState: 'paused',
  } as ViewStyle;
  return (
    <View ref={view} style={[{ pointerEvents }, WILL_CHANGE, style, rest || [animationOf(look), timing]]}>
      {children}
    </View>
  );
}

const running = new Set<HTMLElement>();
let isHeld = false;

function setPaused(held: boolean) {
  if (held === isHeld) return;
  isHeld = held;
  for (const piece of running) piece.style.animationPlayState = held ? 'paused' : 'running';
}

export const useSetStagePiecesPaused = () => setPaused;
