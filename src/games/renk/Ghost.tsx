import { memo, type RefObject, useCallback, useLayoutEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { useAnimatedStyle, withTiming } from 'react-native-reanimated';
import { TableText } from '../../table/match/tableText';
import { RenkCardFace } from './CardArt';
import type { RenkDrag } from './drag';
import type { RenkLayout } from './layout';
import { IGNORE_REDUCED_MOTION } from './motion';
import { CARD_RATIO } from './palette';
import type { RenkCardData } from './rules/cards';

export type ShowDragGhost = (card: RenkCardData, playable: boolean) => void;

interface DragGhostProps {
  drag: RenkDrag;
  w: number;
  /** Receives the function that makes the ghost show a card. Null while the ghost isn't mounted. */
  api: RefObject<ShowDragGhost | null>;
  lite: boolean;
}

/**
 * The card that floats under the finger. It appears once it has rendered the right face, and only then does the card in
 * the hand hide.
 */
export const DragGhost = memo(function DragGhost({ drag, w, api, lite }: DragGhostProps) {
  const [shown, setShown] = useState<{ card: RenkCardData; playable: boolean } | null>(null);
  const show = useCallback<ShowDragGhost>(
    (card, playable) =>
      setShown((now) => (now?.card.id === card.id && now.playable === playable ? now : { card, playable })),
    [],
  );
  useLayoutEffect(() => {
    api.current = show;
    return () => {
      api.current = null;
    };
  }, [api, show]);
  const cardId = shown?.card.id;
  useLayoutEffect(() => {
    if (cardId) drag.ready.value = cardId;
  }, [cardId, drag]);

  const ghostStyle = useAnimatedStyle(() => ({
    opacity: drag.on.value === 1 && drag.ready.value === drag.id.value ? 1 : 0,
    transform: [
      { translateX: drag.x.value - w / 2 },
      { translateY: drag.y.value - drag.lift.value - (w * CARD_RATIO) / 2 },
      { rotate: `${drag.rot.value}deg` },
      { scale: drag.scale.value },
    ],
  }));
  return (
    <Animated.View testID="renk-ghost" style={[styles.ghost, { width: w, height: w * CARD_RATIO }, ghostStyle]}>
      {shown ? <RenkCardFace {...shown} width={w} lite={lite} /> : null}
    </Animated.View>
  );
});

const FITTING = { kind: 1, rest: 0.5, hovered: 1, grown: 1.08, tag: 'BIRAK' };
const NOT_FITTING = { kind: 2, rest: 0.4, hovered: 0.95, grown: 1.04, tag: 'UYMUYOR' };

/** Marks the pile during a drag, and shows whether the dragged card fits. */
export const DropGlow = memo(function DropGlow({ drag, L }: { drag: RenkDrag; L: RenkLayout }) {
  const { k, pile } = L;
  const position = { left: pile.x - 6 * k, top: pile.y - 6 * k, width: 140 * k, height: 140 * k };
  return (
    <View style={[styles.glow, position]}>
      <Circle {...FITTING} drag={drag} k={k} look={styles.good} tagLook={styles.goodTag} />
      <Circle {...NOT_FITTING} drag={drag} k={k} look={styles.bad} tagLook={styles.badTag} />
    </View>
  );
});

interface CircleProps {
  /** The value of `drag.kind` that shows this circle. */
  kind: number;
  drag: RenkDrag;
  /**
   * While the card is over the drop zone, the circle has the opacity `hovered` and the scale `grown`. While the card is
   * elsewhere, the circle has the opacity `rest`.
   */
  rest: number;
  hovered: number;
  grown: number;
  tag: string;
  k: number;
  look: object;
  tagLook: object;
}

function Circle({ kind, drag, rest, hovered, grown, tag, k, look, tagLook }: CircleProps) {
  const shown = useAnimatedStyle(() => {
    const isShown = drag.kind.value === kind;
    const isOver = isShown && drag.over.value === 1;
    return {
      opacity: withTiming(isShown ? (isOver ? hovered : rest) : 0, {
        duration: 120,
        reduceMotion: IGNORE_REDUCED_MOTION,
      }),
      transform: [{ scale: withTiming(isOver ? grown : 1, { duration: 140, reduceMotion: IGNORE_REDUCED_MOTION }) }],
    };
  });
  return (
    <Animated.View style={[styles.circle, { borderRadius: 70 * k, borderWidth: 3 * k }, look, shown]}>
      <View
        style={[
          styles.tag,
          { bottom: -11 * k, height: 20 * k, borderRadius: 10 * k, paddingHorizontal: 9 * k },
          tagLook,
        ]}
      >
        <TableText size={10 * k} style={styles.heavy}>
          {tag}
        </TableText>
      </View>
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  ghost: { position: 'absolute', left: 0, top: 0, pointerEvents: 'none' },
  glow: { position: 'absolute', pointerEvents: 'none' },
  circle: { ...StyleSheet.absoluteFill, alignItems: 'center' },
  good: {
    borderColor: '#F5C542',
    backgroundColor: 'rgba(134, 239, 172, 0.16)',
    boxShadow: '0px 0px 18px rgba(245, 197, 66, 0.55)',
  },
  bad: { borderColor: '#EF4444', backgroundColor: 'rgba(239, 68, 68, 0.16)' },
  tag: { position: 'absolute', alignItems: 'center', justifyContent: 'center' },
  goodTag: { backgroundColor: '#15803D' },
  badTag: { backgroundColor: '#991B1B' },
  heavy: { fontWeight: '900' },
});
