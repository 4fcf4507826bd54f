import { type ReactNode, useEffect, useState } from 'react';
import { type LayoutChangeEvent, type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import Animated, {
  cancelAnimation,
  Easing,
  useAnimatedStyle,
  useSharedValue,
  withSequence,
  withTiming,
} from 'react-native-reanimated';
import { useDecorReduced } from '../../ui/reducedMotion';
import { withSpring } from '../../ui/spring';
import type { BubbleEntranceKind } from './useChatFx';

interface ChatBubbleProps {
  enter: BubbleEntranceKind;
  mine: boolean;
  /** Reverses the vertical part of the entrance animation. */
  inverted: boolean;
  /** Hides the bubble while its gift is shown over the chat. */
  held?: boolean;
  onEntered?: () => void;
  onLayout?: (event: LayoutChangeEvent) => void;
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
}

const SEND = { damping: 16, stiffness: 240, mass: 0.8 };
const RECEIVE = { damping: 16, stiffness: 200, mass: 0.85 };
const POP = { damping: 9, stiffness: 210, mass: 0.8 };

/** The container of one message. Its entrance animation is chosen on the first render. */
export function ChatBubble(props: ChatBubbleProps) {
  const reduced = useDecorReduced();
  const [mode] = useState<BubbleEntranceKind | 'gift'>(() => (reduced ? 'none' : props.held ? 'gift' : props.enter));
  // Use the animated view only where needed: a long chat has hundreds of bubbles, and only the newest ones ever move.
  if (mode !== 'none') return <MovingBubble {...props} mode={mode} />;
  return <StillBubble {...props} />;
}

function StillBubble({ onEntered, onLayout, style, children }: ChatBubbleProps) {
  useEntered(onEntered);
  return (
    <View onLayout={onLayout} style={style}>
      {children}
    </View>
  );
}

/**
 * Calls `onEntered` after the first render. The chat then knows that the row mustn't repeat its entrance when it is
 * scrolled away and back.
 */
function useEntered(onEntered: (() => void) | undefined) {
  // biome-ignore lint/correctness/useExhaustiveDependencies: called once, when the bubble first appears
  useEffect(() => onEntered?.(), []);
}

type Mode = 'send' | 'receive' | 'gift';

function MovingBubble(props: ChatBubbleProps & { mode: Mode }) {
  const { mode, mine, inverted, held = false, onEntered, onLayout, style, children } = props;
  const reduced = useDecorReduced();
  const progress = useSharedValue(0);
  const flash = useSharedValue(0);

  useEntered(onEntered);
  useEffect(() => {
    if (mode !== 'gift') progress.value = withSpring(1, mode === 'send' ? SEND : RECEIVE);
    return () => cancelAnimation(progress);
  }, [mode, progress]);
  useEffect(() => {
    if (mode !== 'gift' || held) return;
    progress.value = reduced ? 1 : withSpring(1, POP);
    if (reduced) return;
    flash.value = withSequence(
      withTiming(0.85, { duration: 70 }),
      withTiming(0, { duration: 420, easing: Easing.out(Easing.quad) }),
    );
  }, [mode, held, reduced, progress, flash]);

  const dir = inverted ? -1 : 1;
  const moving = useAnimatedStyle(() => {
    const v = progress.value;
    const remaining = 1 - v;
    if (mode === 'gift') {
      return {
        opacity: Math.min(1, 4 * v),
        transform: [{ scale: 0.6 + 0.4 * v }, { rotate: `${remaining * (mine ? 8 : -8)}deg` }],
      };
    }
    if (mode === 'send') {
      return {
        opacity: Math.min(1, 2.5 * v),
        transform: [{ translateY: remaining * 44 * dir }, { translateX: remaining * 18 }, { scale: 0.8 + 0.2 * v }],
      };
    }
    return {
      opacity: Math.min(1, 2.2 * v),
      transform: [{ translateX: -remaining * 52 }, { translateY: remaining * 10 * dir }, { scale: 0.86 + 0.14 * v }],
    };
  });
  const flashing = useAnimatedStyle(() => ({ opacity: flash.value }));
  const corner: ViewStyle = {
    transformOrigin: mode === 'gift' ? 'center' : `${mine ? 'right' : 'left'} ${inverted ? 'top' : 'bottom'}`,
  };
  return (
    <Animated.View onLayout={onLayout} style={[style, corner, moving]}>
      {children}
      {mode === 'gift' ? <Animated.View style={[styles.flash, flashing]} /> : null}
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  flash: { ...StyleSheet.absoluteFill, borderRadius: 16, backgroundColor: '#FFFFFF', pointerEvents: 'none' },
});
