/*
 * Draws the player's cards as a fan, connects them to dragging, and draws the button that throws a
 * raised card. The fan and the drag hook both take card places in the order of `myHand`, so that
 * an index means the same card in both. What is raised, dragged, refused or being sent comes from
 * the shared `hand` object, and taps, drags and drops go back to its functions. No component here
 * keeps state of its own.
 */
import { LinearGradient } from 'expo-linear-gradient';
import { memo, useMemo } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { useAnimatedStyle } from 'react-native-reanimated';
import Svg, { Path } from 'react-native-svg';
import { TableText } from '../../table/match/tableText';
import { MultiTouchButton } from '../../ui/MultiTouchButton';
import { Pressable } from '../../ui/Pressable';
import { cardSpeech, PlayingCard } from '../cards/CardFace';
import { cardHeight } from '../cards/cardDesigns';
import { type CardPlace, useCardDrag } from '../cards/cardDrag';
import type { CardRingKind } from '../cards/cardShadow';
import { DealIn, poseAroundOrigin } from '../cards/layers';
import type { Suit } from '../cards/suitsAndRanks';
import { type BatakGeometry, HAND_W, SELECT_LIFT } from './geometry';
import { centredContentStyle, GOLD_RAMP, INK_ON_GOLD } from './look';
import type { BatakCard } from './rules/cards';
import type { BatakView } from './rules/view';
import { handCardLabel } from './tableTexts';
import type { HandInteraction } from './useHand';

const DEAL_GAP_MS = 35;

interface HandProps {
  view: BatakView;
  geo: BatakGeometry;
  hand: HandInteraction;
  /** Ids of the cards that may be played now. */
  playable: ReadonlySet<string>;
  /** Whether it is the player's turn to play a card. */
  mustPlay: boolean;
}

/** Returns the place of each card in the hand. The cards are rotated about their centres. */
export function useHandPlaces({ view, geo, hand }: Pick<HandProps, 'view' | 'geo' | 'hand'>): CardPlace[] {
  // A selected card takes precedence over a pressed one, so at most one card is raised at a time.
  const raisedId = hand.selectedId ?? hand.pressedId;
  const { myHand } = view;
  return useMemo(
    () =>
      myHand.map((card, i) => {
        const lift = card.id === raisedId ? SELECT_LIFT : 0;
        // The slot depends on the number of cards as well as the index, so the whole fan is laid
        // out again when a card leaves the hand.
        const { x, y, w, h, rotate } = geo.handSlot(i, myHand.length, lift);
        // The slot turns about the middle of its lower edge (0.5, 1), but a plain `rotate`
        // transform turns about the centre. The conversion moves x and y so that the card lands in
        // the same spot.
        return { ...poseAroundOrigin(x, y, w, h, rotate, 0.5, 1), w, h };
      }),
    [myHand, geo, raisedId],
  );
}

/**
 * Connects the hand to the drag layer, which reports cards by index. `slots` must therefore have
 * the order of `myHand`, as the result of `useHandPlaces` has.
 */
export function useHandDrag({ view, geo, hand, playable, mustPlay }: HandProps, slots: CardPlace[]) {
  const { myHand, trump } = view;
  // Kept apart from `slots`: raising a card changes the slots, but these objects stay the same
  // until the geometry or the hand changes.
  const places = useMemo(
    () => ({
      area: geo.touch,
      zone: geo.zone,
      zoneRadius: geo.zoneRadius,
      target: { ...geo.trick(0), w: geo.trickW, h: cardHeight('batak', geo.trickW) },
      edges: geo.handEdges(myHand.length),
      ids: myHand.map(({ id }) => id),
    }),
    [geo, myHand],
  );
  // Dragging needs the player's turn, and stops being possible while a card is being sent, so that
  // a second card can't be dragged out in the meantime.
  return useCardDrag({
    ...places,
    slots,
    testID: 'batak-hand',
    canDrag: mustPlay && !hand.sending,
    isCardInHand: hand.dragId !== null,
    // The index may no longer match a card once the hand has become shorter; then there is no
    // ghost to draw.
    renderGhost(index) {
      const card = myHand[index];
      if (!card) return null;
      const ring = playable.has(card.id) ? 'play' : undefined;
      return {
        card: (
          <PlayingCard
            variant="batak"
            card={card}
            width={geo.p(HAND_W)}
            trump={card.suit === trump}
            ring={ring}
            shadow="strong"
          />
        ),
      };
    },
    onTap: (index) => hand.tap(myHand[index]),
    onDragStart: (index) => hand.take(myHand[index]),
    onDrop: hand.drop,
    onDragEnd: hand.release,
  });
}

interface HandFanProps extends HandProps {
  places: readonly CardPlace[];
  /**
   * Part of each card's key, so a new value remounts the whole fan and lets the deal animation
   * start afresh. With 0, the cards appear without it.
   */
  dealKey: number;
  /** Whether the cards of a new hand slide in. */
  deals: boolean;
}

/**
 * Builds one `DealIn` per card at its resting place, with the visible card inside. `places` must
 * come from the same `view.myHand`, because it is read by the same index.
 */
export function HandFan({ view, geo, hand, playable, mustPlay, places, dealKey, deals }: HandFanProps) {
  const { myHand, trump, phase, stage } = view;
  const { dealFrom } = geo;
  // Use only `shaking` in the worklet: capturing `hand` would copy all of it, and freeze it in development builds.
  const { shaking: shakeOffset } = hand;
  // The refused card and the mark drawn above the fan share this style, so they shake in step.
  const shakeStyle = useAnimatedStyle(() => ({ transform: [{ translateX: shakeOffset.value }] }));
  const boxOf = ({ x, y, w, h, rotate }: CardPlace) => ({
    left: x,
    top: y,
    width: w,
    height: h,
    transform: [{ rotate: `${rotate}deg` }],
  });
  // Stays -1 while the refused card is being dragged, because its slot is empty then and the mark
  // would hang over nothing.
  const refusedIndex = myHand.findIndex((card) => card.id === hand.wrongId && card.id !== hand.dragId);
  const cards = myHand.map((card, i) => {
    const { x, y, w } = places[i];
    const selected = card.id === hand.selectedId;
    // The refusal ring wins over the ring of a playable or selected card.
    const wrong = card.id === hand.wrongId;
    // Cards are dimmed only when the player must play, so the hand keeps its full brightness while
    // others play.
    const isPlayable = playable.has(card.id);
    // `dx` and `dy` lead from the resting place back to the deal point, centred on the card's
    // width. With `dealFrom.x` 195, `x` 100 and `w` 60, `dx` is 195 - 30 - 100 = 65. The delay
    // grows by card: the fifth one (`i` = 4) waits 4 * 35 = 140 ms.
    return (
      <DealIn
        key={`${dealKey}:${card.id}`}
        animate={deals && dealKey > 0}
        delay={i * DEAL_GAP_MS}
        dx={dealFrom.x - w / 2 - x}
        dy={dealFrom.y - y}
        style={[styles.card, boxOf(places[i])]}
      >
        {/* `DealIn` stays mounted without the dragged card, so the card isn't dealt again when it returns. */}
        {card.id === hand.dragId ? null : (
          <Animated.View style={wrong ? shakeStyle : undefined}>
            <HandCard
              card={card}
              width={w}
              trump={trump}
              ring={wrong ? 'wrong' : isPlayable || selected ? 'play' : undefined}
              dim={mustPlay && !isPlayable}
              disabled={stage !== 'play' || phase !== 'playing'}
              label={handCardLabel(card, { trump, selected, mustPlay, playable: isPlayable })}
              onPress={hand.tap}
            />
          </Animated.View>
        )}
      </DealIn>
    );
  });
  return (
    <>
      {cards}
      {/* Drawn after all cards, because those that overlap the refused card would cover its mark. */}
      {refusedIndex < 0 ? null : (
        <View style={[styles.card, styles.noTouch, boxOf(places[refusedIndex])]}>
          <Animated.View style={[styles.fill, shakeStyle]}>
            <WrongMark p={geo.p} />
          </Animated.View>
        </View>
      )}
    </>
  );
}

interface HandCardProps {
  card: BatakCard;
  width: number;
  trump: Suit | null;
  ring?: CardRingKind;
  dim: boolean;
  disabled: boolean;
  label: string;
  onPress: (card: BatakCard) => void;
}

/** A button for screen readers and keyboards. Touches reach the layer above the hand instead. */
const HandCard = memo(function HandCard({ card, width, trump, ring, dim, disabled, label, onPress }: HandCardProps) {
  // The card is passed back through `onPress`, so the fan can give the same `hand.tap` to all
  // cards instead of a new closure for each. `memo` can then skip the cards that didn't change, as
  // long as `hand.tap` keeps its identity.
  return (
    <Pressable accessibilityRole="button" accessibilityLabel={label} disabled={disabled} onPress={() => onPress(card)}>
      <PlayingCard variant="batak" card={card} width={width} trump={card.suit === trump} ring={ring} dim={dim} />
    </Pressable>
  );
});

/**
 * The negative offsets push the badge partly outside the card's top right corner, so it hides less
 * of the card.
 */
const WrongMark = ({ p }: { p: BatakGeometry['p'] }) => (
  <View style={[styles.wrong, { right: p(-6), top: p(-10), width: p(24), height: p(24), borderRadius: p(12) }]}>
    <Svg width={p(12)} height={p(12)} viewBox="0 0 24 24">
      <Path d="M4 4L20 20M20 4L4 20" stroke="#FFFFFF" strokeWidth={4.5} strokeLinecap="round" />
    </Svg>
  </View>
);

interface ThrowButtonProps {
  p(u: number): number;
  /** The raised card, rotated about the middle of its lower edge. */
  slot: CardPlace;
  card: BatakCard;
  canThrow: boolean;
  onThrow: (card: BatakCard) => void;
}

/**
 * Shows the throw button above a raised card, or just a tag if the card can't be thrown now. A
 * place from `useHandPlaces` doesn't fit as `slot`, because its x and y are meant for rotation
 * about the centre.
 */
export function ThrowButton({ p, slot, card, canThrow, onThrow }: ThrowButtonProps) {
  const angle = (slot.rotate * Math.PI) / 180;
  // At least 48 wide, even if `p(56)` is smaller, so that the button stays easy to hit. The
  // `hitSlop` below extends the touch area in height as well.
  const width = Math.max(48, p(56));
  const height = p(28);
  // Finds the middle of the card's rotated top edge and centres the button above it. With x 100, y
  // 500, w 60, h 90 and 30 degrees, the pivot is (130, 590) and the top middle is (130 + 45, 590 -
  // 78) = (175, 512). A button 56 wide and 28 high with a gap of 6 then gets left 147 and top 478.
  const position = {
    left: slot.x + slot.w / 2 + slot.h * Math.sin(angle) - width / 2,
    top: slot.y + slot.h - slot.h * Math.cos(angle) - p(6) - height,
    width,
    height,
  };
  const shape = { borderRadius: height / 2, gap: p(3) };
  // The tag has the same box as the button, so nothing jumps when the card becomes throwable. It
  // lets touches through to what lies below.
  if (!canThrow) {
    return (
      <View style={[styles.button, styles.noTouch, position]}>
        <View style={[styles.fill, styles.tag, shape]}>
          <TableText size={p(10.5)}>Seçili</TableText>
        </View>
      </View>
    );
  }
  return (
    <MultiTouchButton
      accessibilityRole="button"
      accessibilityLabel={`At: ${cardSpeech(card)}`}
      hitSlop={{ top: 10, bottom: 10, left: 6, right: 6 }}
      onPress={() => onThrow(card)}
      style={({ pressed }) => [styles.button, position, pressed && styles.pressed]}
    >
      <LinearGradient colors={GOLD_RAMP} style={[styles.fill, styles.throw, shape]}>
        <Svg width={p(12)} height={p(12)} viewBox="0 0 24 24">
          <Path
            d="M12 21V4M5 11L12 4L19 11"
            fill="none"
            stroke={INK_ON_GOLD}
            strokeWidth={3.4}
            strokeLinecap="round"
            strokeLinejoin="round"
          />
        </Svg>
        <TableText size={p(13)} style={styles.onGold}>
          At
        </TableText>
      </LinearGradient>
    </MultiTouchButton>
  );
}

/**
 * Sizes and positions that depend on the geometry are added inline.
 */
const styles = StyleSheet.create({
  card: { position: 'absolute' },
  wrong: {
    position: 'absolute',
    ...centredContentStyle,
    backgroundColor: '#DC2626',
    borderWidth: 1.5,
    borderColor: '#FFFFFF',
    pointerEvents: 'none',
  },
  button: { position: 'absolute' },
  noTouch: { pointerEvents: 'none' },
  fill: { flex: 1, flexDirection: 'row', ...centredContentStyle },
  tag: { backgroundColor: 'rgba(30, 14, 62, 0.94)', borderWidth: 1, borderColor: 'rgba(196, 181, 253, 0.6)' },
  throw: { boxShadow: '0px 4px 12px rgba(6, 2, 16, 0.5)' },
  onGold: { color: INK_ON_GOLD, fontWeight: '900' },
  pressed: { opacity: 0.85, transform: [{ scale: 0.96 }] },
});
