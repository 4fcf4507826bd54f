/*
 * Shows the gifts of one tier at a time in a sheet that slides up over the chat. `useSheet` owns
 * the position, shade and height as shared values, and the draggable parts write to the same
 * values, so a finger and the animations move one sheet. A tap on a card goes through `pick`,
 * which asks the parent to send the gift and then locks out further picks. The back action, the
 * shade and a drag only call `onClose`; the sheet leaves once the parent sets `visible` to false,
 * and unmounts when the slide is over.
 */
import { type ReactNode, useCallback, useEffect, useMemo, useRef, useState } from 'react';
import { Image, ScrollView, StyleSheet, useWindowDimensions, View } from 'react-native';
import { Gesture, GestureDetector, GestureHandlerRootView } from 'react-native-gesture-handler';
import Animated, {
  Easing,
  type SharedValue,
  useAnimatedStyle,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { useAppContent } from '../../core/content';
import { groupDigits } from '../../core/turkish';
import type { GiftTier } from '../../table/gifts/giftArt/looks';
import { GIFT_TIERS, type GiftDef, giftsOfTier } from '../../table/gifts/gifts';
import { AppModal } from '../../ui/AppModal';
import { notTabbable } from '../../ui/aria';
import { Text } from '../../ui/boxedText';
import { COIN_IMAGE } from '../../ui/Coin';
import { FitText } from '../../ui/FitText';
import { useAppSafeArea } from '../../ui/insets';
import { Pressable } from '../../ui/Pressable';
import { useDecorReduced } from '../../ui/reducedMotion';
import { withSpring } from '../../ui/spring';
import { colors, shadows } from '../../ui/theme';
import type { WindowPoint } from '../../ui/windowPoint';
import { GiftCard } from './GiftCard';

interface GiftPickerProps {
  /**
   * Setting this to false starts the slide out. The content stays mounted until that ends.
   */
  visible: boolean;
  /**
   * The player's balance. A gift that costs exactly this much is still affordable.
   */
  chips: number;
  onClose: () => void;
  /** Returns whether the gift is being sent. If so, nothing else can be picked until the sheet reopens. */
  onPick: (gift: GiftDef, point?: WindowPoint) => boolean;
  /**
   * Without it, the balance loses its plus sign and can't be pressed.
   */
  onShop?: () => void;
}

/** Maximum width, the same as in `BottomSheet`. */
const MAX_SHEET_WIDTH = 560;
const SIDE_PADDING = 18;
const GAP = 8;
const CARDS_PER_ROW = 4;
/** How far the sheet extends below the window, to hide its edge when the spring overshoots. */
const HIDDEN_HEIGHT = 48;
/**
 * Only used to work out whether the rows fit. If the cards become taller than this, the check in
 * `Cards` would choose the layout without scrolling too often.
 */
const CARD_HEIGHT = 127;
/** Height to leave free for the part of the sheet above the cards. */
const HEAD_HEIGHT = 170;
const LAUNCHED_MS = 900;

/**
 * Critical damping for this stiffness and mass would be about 27.5 (twice the root of 210 × 0.9).
 * With 20, the sheet overshoots a little, which is why it needs `HIDDEN_HEIGHT`.
 */
const RISE = { damping: 20, stiffness: 210, mass: 0.9 };
const SETTLE = { damping: 18, stiffness: 260 };

/** The sheet for choosing a gift in a private chat. The chat charges for the gift, sends it and closes the sheet. */
export function GiftPicker({ visible, chips, onClose, onPick, onShop }: GiftPickerProps) {
  // Kept while the sheet is closed, because the component then returns null but keeps its state.
  // The next opening shows the same tier.
  const [tier, setTier] = useState<GiftTier>('classic');
  const [launchedId, setLaunchedId] = useState<string | null>(null);
  // A ref, not state, so that a second tap sees the lock at once, even before React renders again.
  const isPicked = useRef(false);
  const sheet = useSheet(visible, onClose);

  // Resets on opening rather than on closing, so the lock holds while the sheet slides out.
  useEffect(() => {
    if (!visible) return;
    setLaunchedId(null);
    isPicked.current = false;
  }, [visible]);
  // The cleanup stops an older timer from ending a newer launch early.
  useEffect(() => {
    if (!launchedId) return;
    const timer = setTimeout(() => setLaunchedId(null), LAUNCHED_MS);
    return () => clearTimeout(timer);
  }, [launchedId]);

  // Lets `pick` keep one identity for the life of the component and still call the newest
  // `onPick`.
  const latest = useRef({ visible, onPick });
  latest.current = { visible, onPick };
  const pick = useCallback((gift: GiftDef, isShort: boolean, point?: WindowPoint) => {
    if (!latest.current.visible || isPicked.current) return;
    // The parent is asked even if the gift is too expensive. If it returns false, the lock stays
    // open and another card can be picked.
    isPicked.current = latest.current.onPick(gift, point);
    if (isPicked.current && !isShort) setLaunchedId(gift.id);
  }, []);

  // Has to come after all the hooks, which must run in the same order whether the sheet is open or
  // not.
  if (!sheet.isMounted) return null;
  const balance = (
    <>
      <Image source={COIN_IMAGE} style={styles.coin} />
      <Text style={styles.balanceText}>{groupDigits(chips)}</Text>
      {onShop ? <Text style={styles.plus}>+</Text> : null}
    </>
  );
  return (
    <AppModal onBack={onClose}>
      <GestureHandlerRootView style={[styles.layer, !visible && styles.leaving]}>
        <Animated.View style={[styles.shade, sheet.shaded]}>
          <Pressable accessibilityLabel="Kapat" {...notTabbable} onPress={onClose} style={StyleSheet.absoluteFill} />
        </Animated.View>
        <Animated.View
          accessibilityViewIsModal
          onLayout={({ nativeEvent }) => {
            // Replaces the initial guess in `useSheet`. The slide out and the fading of the shade
            // during a drag both depend on this height.
            sheet.height.value = nativeEvent.layout.height;
          }}
          style={[styles.sheet, sheet.shifted]}
        >
          <DragArea sheet={sheet} onClose={onClose}>
            <View style={styles.handle} />
            <View style={styles.head}>
              <View style={styles.headText}>
                <FitText accessibilityRole="header" style={styles.title}>
                  Hediye gönder
                </FitText>
                <Text style={styles.hint}>Dokun, hediye sohbette açılsın</Text>
              </View>
              <Pressable
                accessibilityRole="button"
                accessibilityLabel="Çip al"
                disabled={!onShop}
                hitSlop={6}
                onPress={onShop}
                style={styles.balance}
              >
                {balance}
              </Pressable>
            </View>
            <Tiers tier={tier} onTier={setTier} />
          </DragArea>
          <Cards
            key={tier}
            tier={tier}
            chips={chips}
            launchedId={launchedId}
            sheet={sheet}
            onClose={onClose}
            onPick={pick}
          />
        </Animated.View>
      </GestureHandlerRootView>
    </AppModal>
  );
}

type Sheet = ReturnType<typeof useSheet>;

/** Slides the sheet in and out, and unmounts it after it has slid out. If it reopens before that, it stays mounted. */
function useSheet(visible: boolean, onClose: () => void) {
  const { height: windowHeight } = useWindowDimensions();
  const reduced = useDecorReduced();
  const [isMounted, setMounted] = useState(visible);
  // Starts one window height down, so that the first opening also comes from below the screen.
  const shift = useSharedValue(windowHeight);
  const shade = useSharedValue(0);
  const height = useSharedValue(0.6 * windowHeight);
  // Setting state during rendering makes React render again right away, so the sheet is already
  // mounted when the effect below starts the animation.
  if (visible && !isMounted) setMounted(true);

  // biome-ignore lint/correctness/useExhaustiveDependencies: moves only when it opens or closes, not when the phone rotates
  useEffect(() => {
    // Also reached after the slide out, because the change of `isMounted` runs this effect again.
    if (!isMounted) return;
    const unmount = () => setMounted(false);
    if (visible) {
      shift.value = reduced ? 0 : withSpring(0, RISE);
      shade.value = reduced ? 1 : withTiming(1, { duration: 240 });
    } else if (reduced) {
      unmount();
    } else {
      shade.value = withTiming(0, { duration: 230 });
      const out = { duration: 230, easing: Easing.in(Easing.cubic) };
      // Starts from wherever the sheet is, including where a drag left it. A sheet 500 points high
      // moves to 548.
      shift.value = withTiming(height.value + HIDDEN_HEIGHT, out, (finished) => {
        // Reopening gives `shift` a new animation, which cancels this one with `finished` false,
        // so the sheet isn't unmounted. The callback runs on the UI thread, so the state change
        // has to be scheduled on the React Native thread.
        if (finished) scheduleOnRN(unmount);
      });
    }
  }, [visible, isMounted]);
  // Move the closed sheet below the window. From there, it slides in when it opens again.
  useEffect(() => {
    if (isMounted) return;
    shift.value = windowHeight;
    shade.value = 0;
  }, [isMounted, windowHeight, shift, shade]);

  const shifted = useAnimatedStyle(() => ({ transform: [{ translateY: shift.value }] }));
  const shaded = useAnimatedStyle(() => ({ opacity: shade.value }));
  return { isMounted, shift, shade, height, shifted, shaded, onClose };
}

/** A part of the sheet that can be dragged down to close it. */
function DragArea({ sheet, onClose, children }: { sheet: Sheet; onClose: () => void; children: ReactNode }) {
  const { shift, shade, height } = sheet;
  const start = useSharedValue(0);
  // Memoized so that a render during a drag doesn't replace the gesture. A new `onClose` does
  // build a new one.
  const drag = useMemo(() => dragToClose(start, shift, shade, height, onClose), [start, shift, shade, height, onClose]);
  return (
    <GestureDetector gesture={drag}>
      <View collapsable={false} style={styles.sides}>
        {children}
      </View>
    </GestureDetector>
  );
}

type Value = SharedValue<number>;

/**
 * The pan takes over only after 12 points downwards and gives up after 20 points sideways, so taps
 * still reach the buttons and cards inside the draggable parts.
 */
const dragToClose = (start: Value, shift: Value, shade: Value, height: Value, onClose: () => void) =>
  Gesture.Pan()
    .activeOffsetY(12)
    .failOffsetX([-20, 20])
    .onBegin(({ absoluteY }) => {
      // Measured in the window, because the sheet moves with the finger and a position relative to
      // it would shift too.
      start.value = absoluteY;
    })
    .onUpdate(({ absoluteY }) => {
      const distance = absoluteY - start.value;
      // Downwards, the sheet follows the finger. Upwards, it resists: 50 points move it by 10.
      // `HIDDEN_HEIGHT` covers the gap below for up to 240 points of upward drag.
      shift.value = distance > 0 ? distance : distance / 5;
      // With a height of 500, the shade would be gone after 700 points, so a drag of 350 leaves it
      // at half. An upward drag keeps it at 1.
      shade.value = 1 - Math.min(1, Math.max(0, distance) / (1.4 * height.value));
    })
    .onEnd(({ absoluteY, velocityY }) => {
      // Closes after a drag of more than 110 points, or after a shorter but fast flick. The sheet
      // isn't moved here: the slide out continues from this position once `visible` is false.
      if (absoluteY - start.value > 110 || velocityY > 900) {
        scheduleOnRN(onClose);
        return;
      }
      shift.value = withSpring(0, SETTLE);
      shade.value = withTiming(1, { duration: 160 });
    });

/**
 * Holds no state of its own. The chosen tier is also the key of `Cards`, so switching tiers mounts
 * a fresh set of cards and a scrolled list starts at the top again.
 */
const Tiers = ({ tier, onTier }: { tier: GiftTier; onTier: (tier: GiftTier) => void }) => (
  <View accessibilityRole="tablist" style={styles.tiers}>
    {GIFT_TIERS.map(({ id, label }) => (
      <Pressable
        key={id}
        accessibilityRole="tab"
        aria-selected={id === tier}
        hitSlop={6}
        onPress={() => onTier(id)}
        style={[styles.tier, id === tier && styles.openTier]}
      >
        <Text style={[styles.tierText, id === tier && styles.openTierText]}>{label}</Text>
      </Pressable>
    ))}
  </View>
);

interface CardsProps {
  tier: GiftTier;
  chips: number;
  launchedId: string | null;
  sheet: Sheet;
  onClose: () => void;
  onPick: (gift: GiftDef, isShort: boolean, point?: WindowPoint) => void;
}

/**
 * Lays out the cards of a tier. If they fit, the whole grid can be dragged to close the sheet. If
 * they scroll, only the part above them can, so the two vertical gestures don't compete.
 */
function Cards({ tier, chips, launchedId, sheet, onClose, onPick }: CardsProps) {
  const content = useAppContent((state) => state.gifts);
  // biome-ignore lint/correctness/useExhaustiveDependencies: `giftsOfTier` depends on the service's content
  const gifts = useMemo(() => giftsOfTier(tier), [tier, content]);
  const { width, height } = useWindowDimensions();
  const insets = useAppSafeArea();
  const reduced = useDecorReduced();
  const sheetWidth = Math.min(width - insets.left - insets.right, MAX_SHEET_WIDTH);
  // A sheet 390 points wide gives (390 - 36 - 24) / 4 = 82.5, rounded down to 82. Rounding up
  // would make the row too wide and wrap the fourth card.
  const cardWidth = Math.floor((sheetWidth - 2 * SIDE_PADDING - (CARDS_PER_ROW - 1) * GAP) / CARDS_PER_ROW);
  // For a window 844 points high with insets of 47 and 34, this leaves 565 points for the cards.
  const maxHeight = height - insets.top - insets.bottom - HEAD_HEIGHT - 28;
  const grid = (
    <View style={styles.grid}>
      {gifts.map((gift, index) => (
        <GiftCard
          key={gift.id}
          gift={gift}
          index={index}
          short={chips < gift.cost}
          launched={gift.id === launchedId}
          reduced={reduced}
          width={cardWidth}
          onPick={onPick}
        />
      ))}
    </View>
  );
  // Lifts the last row above the hidden part of the sheet and the bottom inset. With an inset of
  // 34, this is 110 points.
  const bottomPadding = { paddingBottom: HIDDEN_HEIGHT + 28 + insets.bottom };
  // With 565 points available, 16 gifts take 4 × 135 = 540 and fit, while 17 need a fifth row and
  // scroll. The gap counted after the last row makes this slightly cautious.
  if (Math.ceil(gifts.length / CARDS_PER_ROW) * (CARD_HEIGHT + GAP) <= maxHeight) {
    return (
      <DragArea sheet={sheet} onClose={onClose}>
        <View style={bottomPadding}>{grid}</View>
      </DragArea>
    );
  }
  // Not all cards fit, as on a phone in landscape, so they have to scroll.
  return (
    <ScrollView
      showsVerticalScrollIndicator={false}
      style={{ maxHeight: maxHeight + HIDDEN_HEIGHT + 28 + insets.bottom }}
    >
      <View style={[styles.sides, bottomPadding]}>{grid}</View>
    </ScrollView>
  );
}

/**
 * The negative margin of `sheet` pushes its lowest 48 points out of the window. The minimum height
 * of `grid` keeps the sheet from shrinking when a tier has only one row.
 */
const styles = StyleSheet.create({
  layer: { flex: 1, justifyContent: 'flex-end' },
  leaving: { pointerEvents: 'none' },
  shade: { ...StyleSheet.absoluteFill, backgroundColor: 'rgba(18,28,51,0.45)' },
  sheet: {
    alignSelf: 'center',
    width: '100%',
    maxWidth: MAX_SHEET_WIDTH,
    marginBottom: -HIDDEN_HEIGHT,
    borderTopLeftRadius: 24,
    borderTopRightRadius: 24,
    backgroundColor: '#FFFFFF',
  },
  // The padding is inside the draggable parts, so that these parts extend to the edges of the sheet.
  sides: { paddingHorizontal: SIDE_PADDING },
  handle: {
    alignSelf: 'center',
    width: 40,
    height: 4,
    marginTop: 10,
    marginBottom: 12,
    borderRadius: 2,
    backgroundColor: colors.border,
  },
  head: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  headText: { flex: 1 },
  title: { color: colors.primaryDark, fontSize: 20, fontWeight: '800' },
  hint: { color: colors.textMuted, fontSize: 13, fontWeight: '600' },
  balance: {
    height: 34,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 5,
    paddingLeft: 8,
    paddingRight: 10,
    borderRadius: 17,
    borderWidth: 1,
    borderColor: '#F6D58E',
    backgroundColor: '#FFF6E4',
  },
  coin: { width: 18, height: 18 },
  balanceText: { color: '#8A5A00', fontSize: 13, fontWeight: '900' },
  plus: { color: colors.primary, fontSize: 16, lineHeight: 19, fontWeight: '900' },
  tiers: {
    flexDirection: 'row',
    gap: 6,
    marginTop: 14,
    marginBottom: 12,
    padding: 4,
    borderRadius: 14,
    backgroundColor: '#F1F5F9',
  },
  tier: { flex: 1, height: 32, alignItems: 'center', justifyContent: 'center', borderRadius: 10 },
  openTier: { backgroundColor: '#FFFFFF', ...shadows.soft },
  tierText: { color: colors.textMuted, fontSize: 13, fontWeight: '800' },
  openTierText: { color: colors.primaryDark },
  grid: { minHeight: 244, flexDirection: 'row', flexWrap: 'wrap', alignContent: 'flex-start', gap: GAP },
});
