/*
 * Draws the pile of face-down cards and turns a tap, a downward pull or a screen reader's press
 * into a call of `onDraw`. The gestures run on the UI thread and read `canDrawShared`, a copy of
 * the `canDraw` prop, while `pull` carries the finger's distance to the style of the top card. The
 * component never changes the number of cards itself: the parent answers `onDraw` with new props.
 * `count` decides which layers of the pile are drawn, and `pending` changes the wording and the
 * tag.
 */
import { LinearGradient } from 'expo-linear-gradient';
import { memo, useEffect, useMemo } from 'react';
import { StyleSheet, View } from 'react-native';
import { Gesture, GestureDetector } from 'react-native-gesture-handler';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import Svg, { Path } from 'react-native-svg';
import { scheduleOnRN } from 'react-native-worklets';
import { TableText } from '../../table/match/tableText';
import { backAndForthAnimation } from '../../ui/bakedAnimation';
import { MAX_TAP_MS, TAP_SLOP } from '../../ui/movingFinger';
import { ScreenReaderButton } from '../../ui/ScreenReaderButton';
import { withSpring } from '../../ui/spring';
import { RenkCardBack } from './CardArt';
import { BACK } from './drag';
import type { RenkLayout } from './layout';
import { IGNORE_REDUCED_MOTION } from './motion';

interface DeckProps {
  /**
   * Gives the scale `k`, the position of the deck, and `handTop`, which limits how far the top
   * card can be pulled.
   */
  L: RenkLayout;
  /**
   * Cards left in the deck. With 3 or more, two edges show under the top card, with 2 one edge,
   * with 1 none. With 0, a dashed outline takes the card's place.
   */
  count: number;
  canDraw: boolean;
  /** Penalty cards that the player has to draw unless they play a +2 card. */
  pending: number;
  /**
   * Should keep its identity between renders, since a new function rebuilds the gesture and
   * defeats `memo`.
   */
  onDraw(): void;
  lite: boolean;
}

/**
 * In design units, to be multiplied by `k`.
 */
const CARD_SIZE = { w: 62, h: 89 };
const GLOW = backAndForthAnimation({ opacity: 0.35 }, { opacity: 1 }, 650);
/**
 * In points per second. A faster downward flick draws even if the pull was short.
 */
const FLICK_SPEED = 800;

/** The deck. The player can draw by tapping it or by pulling its top card down towards the hand. */
export const Deck = memo(function Deck({ L, count, canDraw, pending, onDraw, lite }: DeckProps) {
  const { k, deck, handTop } = L;
  // How far the top card is shifted down, in points. It is 0 while the card lies on the deck.
  const pull = useSharedValue(0);
  const startY = useSharedValue(0);
  // The card stops 30 units short of the top of the hand, but can be pulled at least 70 units.
  // With `k` = 1, `deck.y` = 300 and `handTop` = 500, the limit is 170. With `handTop` = 380 it
  // would be 50, so 70 applies.
  const maxPull = Math.max(70 * k, handTop - deck.y - 30 * k);
  // The gesture stays enabled even if the player can't draw. Otherwise, a finger that waits on the deck for the
  // player's turn would have to touch down again.
  const canDrawShared = useSharedValue(canDraw);
  // Worklets capture a prop's value when the gesture is built. Going through a shared value lets
  // them see the current turn without a new gesture.
  useEffect(() => {
    canDrawShared.value = canDraw;
  }, [canDraw, canDrawShared]);
  const gesture = useMemo(() => {
    // Starts only after the finger has moved down by more than `TAP_SLOP`, and gives up once it
    // has moved up by 14 points.
    const pullDown = Gesture.Pan()
      .withTestId('renk-deste')
      .maxPointers(1)
      .activeOffsetY(TAP_SLOP)
      .failOffsetY(-14)
      .onBegin((finger) => {
        // Runs at touch-down, before the pan is active, so the distance below includes the slop
        // that the finger has already covered.
        startY.value = finger.absoluteY;
      })
      .onUpdate((finger) => {
        const distance = Math.max(0, Math.min(maxPull, finger.absoluteY - startY.value));
        // If the turn ends during a pull, the card springs back although the finger is still down.
        pull.value = canDrawShared.value ? distance : withSpring(0, BACK);
      })
      .onEnd((finger, ended) => {
        // Springs back when the gesture was cancelled, when the player can't draw, or when the
        // pull was both short and slow. With `k` = 1, a pull of 30 points draws at a speed of 900
        // but not at 500, and a pull of 46 or more draws at any speed.
        if (!ended || !canDrawShared.value || (pull.value < 46 * k && finger.velocityY <= FLICK_SPEED)) {
          pull.value = withSpring(0, BACK);
          return;
        }
        // Move the pulled card down to the hand. Then put its view back on the deck, where it looks like the next card.
        pull.value = withTiming(maxPull, { duration: 170, reduceMotion: IGNORE_REDUCED_MOTION }, () => {
          pull.value = 0;
        });
        // `onDraw` is an ordinary JavaScript function, so the UI thread has to hand it over. It
        // doesn't wait for the 170 ms animation.
        scheduleOnRN(onDraw);
      });
    const tap = Gesture.Tap()
      .maxDuration(MAX_TAP_MS)
      .onEnd((_finger, ended) => {
        if (ended && canDrawShared.value) scheduleOnRN(onDraw);
      });
    // The tap can succeed only after the pan has failed, so one touch never draws twice.
    return Gesture.Exclusive(pullDown, tap);
  }, [canDrawShared, maxPull, k, onDraw, pull, startY]);

  // The tilt stops at 10 degrees after 120 points, the growth at 1.15 after 90. A pull of 60
  // points gives 5 degrees and a scale of 1.1. In the last tenth of the way, the card turns half
  // transparent.
  const pulledStyle = useAnimatedStyle(() => ({
    opacity: pull.value > 0.9 * maxPull ? 0.5 : 1,
    transform: [
      { translateY: pull.value },
      { rotate: `${Math.min(10, pull.value / 12)}deg` },
      { scale: 1 + Math.min(0.15, pull.value / 600) },
    ],
  }));

  // A penalty comes first, even while the player can't draw.
  const label = pending > 0 ? `${pending} ceza kartını çek` : canDraw ? 'Desteden kart çek' : 'Deste';
  // The box is taller than a card so that the tag, which spans 100 to 120 units, also reacts to
  // touches. The layers are listed from the bottom of the pile to its top.
  return (
    <GestureDetector gesture={gesture}>
      <View
        testID="renk-deste-kutu"
        collapsable={false}
        style={[styles.deck, { left: deck.x, top: deck.y, width: 70 * k, height: 124 * k }]}
      >
        <ScreenReaderButton
          accessibilityLabel={`${label}, ${count} kart kaldı`}
          accessibilityHint={canDraw ? 'Dokun ya da eline doğru aşağı çek' : undefined}
          disabled={!canDraw}
          onPress={onDraw}
          style={StyleSheet.absoluteFill}
        >
          <View style={styles.drawn}>
            {canDraw ? (
              <Animated.View
                style={[
                  styles.glow,
                  { left: -8 * k, top: -8 * k, width: 78 * k, height: 106 * k, borderRadius: 16 * k },
                  lite ? null : GLOW,
                ]}
              />
            ) : null}
            {count > 2 ? <IvoryEdge k={k} x={6} y={8} /> : null}
            {count > 1 ? <IvoryEdge k={k} x={3} y={4} /> : null}
            {/* Pulling the top card reveals the next one. */}
            {canDraw && count > 1 ? (
              <RenkCardBack width={CARD_SIZE.w * k} shadow={false} lite={lite} style={styles.place} />
            ) : null}
            {count > 0 ? (
              <Animated.View style={[styles.place, pulledStyle]}>
                <RenkCardBack width={CARD_SIZE.w * k} lite={lite} />
              </Animated.View>
            ) : (
              <View style={[styles.empty, { width: CARD_SIZE.w * k, height: CARD_SIZE.h * k, borderRadius: 9 * k }]} />
            )}
            <LinearGradient
              colors={['#FFE9A8', '#F5C542']}
              style={[
                styles.count,
                {
                  left: 46 * k,
                  top: -8 * k,
                  height: 22 * k,
                  minWidth: 24 * k,
                  borderRadius: 11 * k,
                  paddingHorizontal: 4 * k,
                },
              ]}
            >
              <TableText size={11.5 * k} style={styles.dark}>
                {count}
              </TableText>
            </LinearGradient>
            <DrawTag k={k} pending={pending} canDraw={canDraw} />
          </View>
        </ScreenReaderButton>
      </View>
    </GestureDetector>
  );
});

/**
 * The label below the deck. A penalty outranks `canDraw` in style and text, but the arrow depends
 * on `canDraw` alone: with `pending` = 4 and no right to draw, the tag reads "+4 ÇEK" without an
 * arrow.
 */
function DrawTag({ k, pending, canDraw }: { k: number; pending: number; canDraw: boolean }) {
  const isPenalty = pending > 0;
  const tagStyle = isPenalty ? styles.penaltyTag : canDraw ? styles.readyTag : styles.idleTag;
  // Tests the same conditions in the same order as `tagStyle`, so that the text always matches its
  // background.
  const textColor = isPenalty ? '#FFFFFF' : canDraw ? '#3A2300' : '#F5C542';
  return (
    <View style={[styles.tagLine, { top: 100 * k, width: CARD_SIZE.w * k }]}>
      <View
        style={[styles.tag, { height: 20 * k, borderRadius: 10 * k, paddingHorizontal: 8 * k, gap: 3 * k }, tagStyle]}
      >
        <TableText size={10.5 * k} numberOfLines={1} style={[styles.heavy, { color: textColor }]}>
          {isPenalty ? `+${pending} ÇEK` : 'ÇEK'}
        </TableText>
        {canDraw ? (
          <Svg width={9 * k} height={9 * k} viewBox="0 0 24 24">
            <Path
              d="M12 3V20M4.5 13L12 20.5L19.5 13"
              fill="none"
              stroke={textColor}
              strokeWidth={4}
              strokeLinecap="round"
              strokeLinejoin="round"
            />
          </Svg>
        ) : null}
      </View>
    </View>
  );
}

/** A card of which only the edge is visible. */
const IvoryEdge = ({ k, x, y }: { k: number; x: number; y: number }) => {
  // The outer view is 91 units high and the gradient 89, which leaves a darker strip of 2 units at
  // the bottom.
  const size = { width: CARD_SIZE.w * k, borderRadius: 9 * k };
  return (
    <View style={[styles.edge, size, { left: x * k, top: y * k, height: 91 * k }]}>
      <LinearGradient colors={['#FFFDF7', '#E6D5B3']} style={[size, { height: 89 * k }]} />
    </View>
  );
};

const styles = StyleSheet.create({
  // Shows the pulled card above the hand and the player's own row, which are rendered after the deck.
  deck: { position: 'absolute', zIndex: 5 },
  drawn: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
  place: { position: 'absolute', left: 0, top: 0 },
  glow: {
    position: 'absolute',
    borderWidth: 2,
    borderColor: '#FFE08A',
    backgroundColor: 'rgba(245, 197, 66, 0.3)',
    boxShadow: '0px 0px 18px rgba(245, 197, 66, 0.8)',
  },
  edge: { position: 'absolute', backgroundColor: '#A3845A' },
  empty: { position: 'absolute', borderWidth: 1.5, borderStyle: 'dashed', borderColor: 'rgba(245, 197, 66, 0.7)' },
  count: { position: 'absolute', alignItems: 'center', justifyContent: 'center' },
  dark: { color: '#3A2300', fontWeight: '900' },
  tagLine: { position: 'absolute', left: 0, alignItems: 'center', overflow: 'visible' },
  tag: { flexDirection: 'row', alignItems: 'center', borderWidth: 1 },
  idleTag: { borderColor: 'rgba(245, 197, 66, 0.5)', backgroundColor: '#121C33' },
  readyTag: { borderColor: '#FFE9A8', backgroundColor: '#F5C542' },
  penaltyTag: { borderColor: '#FFD4CC', backgroundColor: '#E0452F' },
  heavy: { fontWeight: '900' },
});
