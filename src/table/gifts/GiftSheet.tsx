/*
 * Shows a sheet at the bottom of the screen in which a player picks a receiver and a gift.
 * `GiftSheet` stays mounted and holds the selected seat, tab and gift, while `OpenSheet` exists
 * only as long as the sheet is visible. `OpenSheet` finds the receiver, computes the layout for
 * portrait or landscape, and passes the choice to `onSend`. `SheetFrame` adds the backdrop, the
 * transitions and the offset of a drag, which `useSwipeToClose` provides.
 */
import { type ReactNode, useEffect, useMemo, useRef, useState } from 'react';
import { Keyboard, ScrollView, StyleSheet, useWindowDimensions, View } from 'react-native';
import { Gesture, GestureDetector } from 'react-native-gesture-handler';
import Animated, {
  Easing,
  FadeIn,
  FadeOut,
  ReduceMotion,
  type SharedValue,
  SlideInDown,
  SlideOutDown,
  useAnimatedStyle,
  useSharedValue,
} from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { useAppContent } from '../../core/content';
import { Avatar } from '../../ui/Avatar';
import { Text } from '../../ui/boxedText';
import { AnimatedCoin } from '../../ui/Coin';
import { FitText } from '../../ui/FitText';
import { formatBalance } from '../../ui/format';
import { GameIcon } from '../../ui/GameIcon';
import { useAppSafeArea } from '../../ui/insets';
import { useOccasionalSwing } from '../../ui/loops';
import { MultiTouchButton, SheetBackdrop } from '../../ui/MultiTouchButton';
import { useCountAsOverlay } from '../../ui/overlays';
import { useDecorReduced } from '../../ui/reducedMotion';
import { ScreenReaderFocusedHeading } from '../../ui/ScreenReaderFocusedHeading';
import { withSpring } from '../../ui/spring';
import { useBackButton } from '../../ui/useBackButton';
import type { GiftTier } from './giftArt/looks';
import { BORDER, GAP, type GiftSheetLayout, giftSheetLayout, ROW } from './giftSheetLayout';
import { Footer, GiftCard, type GiftTarget, ReceivedStrip, Tabs, TargetChip } from './giftSheetParts';
import { findGift, tableGifts } from './gifts';
import { useSeatGifts } from './seatGifts';

interface GiftSheetProps {
  visible: boolean;
  chips: number;
  /** The players at the other seats of the table. */
  targets: readonly GiftTarget[];
  /**
   * The seat to select on opening. With null, the sheet keeps the seat it remembers.
   */
  initialSeat: number | null;
  /**
   * Space to keep free at the bottom. The larger of this and the safe area counts, not their sum.
   */
  bottomInset?: number;
  onClose: () => void;
  /**
   * Called with the chosen gift, even if the player can't afford it. The parent checks the balance, charges, sends and
   * animates.
   */
  onSend: (giftId: string, seat: number) => void;
  /**
   * Without this callback there is no report button. Bots never get one.
   */
  onReport?: (seat: number) => void;
}

/** Lets a player at a table choose a gift and its receiver. While hidden, it remembers the selected seat and tab. */
export function GiftSheet({ visible, targets, initialSeat, onClose, ...rest }: GiftSheetProps) {
  // A seat may be selected that nobody occupies. An effect below corrects this as soon as the
  // sheet is visible and there are players.
  const [seat, setSeat] = useState(initialSeat ?? targets[0]?.seat ?? 1);
  const [tab, setTab] = useState<GiftTier>('romantic');
  const [giftId, setGiftId] = useState<string | null>(null);

  // biome-ignore lint/correctness/useExhaustiveDependencies: the sheet doesn't reopen when a player joins or leaves
  useEffect(() => {
    // Closing resets nothing. The seat and tab are kept, and the gift is cleared on the next
    // opening.
    if (!visible) return;
    // Close a phone's keyboard, which would otherwise stay open over the lower part of the sheet.
    Keyboard.dismiss();
    setGiftId(null);
    // A seat that has become empty is ignored, which leaves the remembered one selected.
    if (initialSeat !== null && targets.some((target) => target.seat === initialSeat)) setSeat(initialSeat);
  }, [visible, initialSeat]);

  useEffect(() => {
    // If the receiver has left, select the first player. With nobody at the table the seat stays
    // as it is, and `OpenSheet` finds no receiver for it.
    if (visible && targets.length > 0 && !targets.some((target) => target.seat === seat)) setSeat(targets[0].seat);
  }, [visible, targets, seat]);

  // The seat and its occupant as of the last run of the effect below. It is a ref because a change
  // needs no render.
  const receiver = useRef({ seat, id: '' });
  useEffect(() => {
    const id = targets.find((target) => target.seat === seat)?.id ?? '';
    // If somebody else has taken over the seat, for example a bot, deselect the gift, which wasn't meant for them.
    if (receiver.current.seat === seat && receiver.current.id !== id) setGiftId(null);
    // Updated only after the comparison, which needs the previous values. Because the seat is
    // compared as well, choosing another receiver keeps the gift, while a new occupant in the same
    // seat clears it.
    receiver.current = { seat, id };
  }, [targets, seat]);

  useBackButton(visible, onClose);
  useCountAsOverlay(visible);

  // Comes after all the hooks, because React requires the same hooks in every render. Returning
  // null unmounts `OpenSheet`, which is why the selection is stored here.
  if (!visible) return null;
  return (
    <OpenSheet
      {...rest}
      targets={targets}
      onClose={onClose}
      seat={seat}
      onSeat={setSeat}
      tab={tab}
      onTab={setTab}
      giftId={giftId}
      onGift={setGiftId}
    />
  );
}

/**
 * The selection is controlled by `GiftSheet`. `OpenSheet` only displays it and reports changes.
 */
interface OpenSheetProps extends Omit<GiftSheetProps, 'visible' | 'initialSeat'> {
  seat: number;
  onSeat: (seat: number) => void;
  tab: GiftTier;
  onTab: (tab: GiftTier) => void;
  giftId: string | null;
  onGift: (id: string) => void;
}

function OpenSheet(props: OpenSheetProps) {
  const {
    chips,
    targets,
    bottomInset = 0,
    onClose,
    onSend,
    onReport,
    seat,
    onSeat,
    tab,
    onTab,
    giftId,
    onGift,
  } = props;
  const window = useWindowDimensions();
  const insets = useAppSafeArea();
  // Undefined if nobody sits there. The title then says so, and `send` does nothing.
  const target = targets.find((one) => one.seat === seat);
  // A hook can't be skipped, so it gets an empty placeholder when there is no receiver.
  const received = useSeatGifts(target ?? NOBODY);
  const layout = giftSheetLayout(
    window,
    { ...insets, bottom: Math.max(bottomInset, insets.bottom) },
    { targets: targets.length, received: received.length > 0 },
  );
  const { landscape } = layout;
  // The gesture is attached only to the handle and header in portrait, so it doesn't compete with
  // the scrolling list of gifts. Its wrapper isn't collapsable, since Android might otherwise
  // remove the plain view that the detector needs.
  const { drag, swipe } = useSwipeToClose(onClose, landscape);

  const gift = findGift(giftId);
  // Gifts to a bot are free, so they never exceed the balance. With 50 chips, a gift that costs 80
  // is dimmed for a person but not for a bot.
  const isBeyond = (cost: number) => target?.bot !== true && chips < cost;
  // Doesn't check the balance. For a gift that is too expensive, the footer's button offers chips
  // but calls this too, and the parent decides what happens.
  const send = () => {
    if (gift && target) onSend(gift.id, target.seat);
  };

  // Shared by both headers: the report button, the balance and the close button.
  const tools = (
    <>
      {onReport && target && !target.bot ? (
        <Disc label={`Şikayet et: ${target.name}`} onPress={() => onReport(target.seat)}>
          <Text style={styles.flag}>⚑</Text>
        </Disc>
      ) : null}
      <View style={styles.balance}>
        <AnimatedCoin size={15} />
        <Text style={styles.balanceText}>{formatBalance(chips)}</Text>
      </View>
      <Disc label="Kapat" onPress={onClose}>
        <GameIcon name="close" size={18} />
      </Disc>
    </>
  );
  // In landscape this row fills the header between the title and the tools. In portrait it has a
  // row of its own, but only with at least two players to choose from.
  const chipRow = (
    <ScrollView
      horizontal
      showsHorizontalScrollIndicator={false}
      style={landscape ? styles.rest : styles.targets}
      contentContainerStyle={styles.row}
    >
      {targets.map((one) => (
        <TargetChip
          key={one.seat}
          target={one}
          selected={one.seat === seat}
          height={layout.chipH}
          avatar={layout.chipAvatar}
          onSelect={onSeat}
        />
      ))}
    </ScrollView>
  );
  const cards = <Cards tab={tab} giftId={giftId} isBeyond={isBeyond} layout={layout} onGift={onGift} />;
  const footer = (
    <Footer gift={gift} target={target} isTooExpensive={gift !== null && isBeyond(gift.cost)} onSend={send} />
  );

  // Landscape has little height, so it puts the players into the header and the received gifts
  // next to the tabs. It also has no handle, because the sheet can't be dragged there.
  return (
    <SheetFrame layout={layout} drag={drag} onClose={onClose}>
      {landscape ? (
        <>
          <View style={styles.header}>
            <ScreenReaderFocusedHeading>
              <Text style={styles.title}>Hediye</Text>
            </ScreenReaderFocusedHeading>
            {chipRow}
            {tools}
          </View>
          <View style={styles.tabRow}>
            <View style={styles.narrowTabs}>
              <Tabs tab={tab} onSelect={onTab} />
            </View>
            {target ? <ReceivedStrip gifts={received} inline /> : null}
          </View>
          {cards}
          {footer}
        </>
      ) : (
        <>
          <GestureDetector gesture={swipe}>
            <View collapsable={false}>
              <View style={styles.handleRow}>
                <View style={styles.handle} />
              </View>
              <View style={styles.header}>
                {/* With several players, the row below already shows their avatars. The name needs the space here. */}
                {target && targets.length === 1 ? <Avatar uri={target.avatarUrl} size={36} /> : null}
                <ScreenReaderFocusedHeading style={styles.rest}>
                  <FitText minimumFontScale={0.8} style={styles.kicker}>
                    HEDİYE GÖNDER
                  </FitText>
                  <FitText minimumFontScale={0.7} style={styles.title}>
                    {target ? `${target.name} için` : 'Masada kimse yok'}
                  </FitText>
                </ScreenReaderFocusedHeading>
                {tools}
              </View>
            </View>
          </GestureDetector>
          {targets.length > 1 ? chipRow : null}
          {target && received.length > 0 ? (
            <View style={styles.gap}>
              <ReceivedStrip gifts={received} />
            </View>
          ) : null}
          <View style={styles.gap}>
            <Tabs tab={tab} onSelect={onTab} />
          </View>
          {cards}
          {footer}
        </>
      )}
    </SheetFrame>
  );
}

/**
 * One constant object, so `useSeatGifts` doesn't get a new one in each render.
 */
const NOBODY = {};

interface CardsProps {
  tab: GiftTier;
  giftId: string | null;
  isBeyond: (cost: number) => boolean;
  layout: GiftSheetLayout;
  onGift: (id: string) => void;
}

function Cards({ tab, giftId, isBeyond, layout, onGift }: CardsProps) {
  // Subscribes to the content, so that a change renders the cards again. The value itself serves
  // only to invalidate the memo below.
  const content = useAppContent((state) => state.gifts);
  // biome-ignore lint/correctness/useExhaustiveDependencies: `tableGifts` depends on the service's content
  const gifts = useMemo(() => tableGifts().filter(({ tier }) => tier === tab), [tab, content]);
  return (
    <ScrollView
      // With a new key, each tab starts scrolled to its beginning.
      key={tab}
      horizontal={layout.landscape}
      showsHorizontalScrollIndicator={false}
      showsVerticalScrollIndicator={false}
      style={{ height: layout.giftsH, minHeight: layout.giftsMinH, flexGrow: 0 }}
      contentContainerStyle={[styles.row, !layout.landscape && styles.grid]}
    >
      {gifts.map((gift) => (
        <GiftCard
          key={gift.id}
          gift={gift}
          selected={gift.id === giftId}
          dimmed={isBeyond(gift.cost)}
          width={layout.cardW}
          height={layout.cardH}
          art={layout.art}
          onSelect={onGift}
        />
      ))}
    </ScrollView>
  );
}

/** Lets a finger drag the sheet down, and closes it if the drag was long or fast enough. */
function useSwipeToClose(onClose: () => void, landscape: boolean) {
  // How far the sheet is pulled down, in points. It belongs to `OpenSheet`, so every opening
  // starts at 0.
  const drag = useSharedValue(0);
  // If the phone is turned during a drag, put the sheet back. It can't be dragged in landscape, so it would stay where
  // it is.
  useEffect(() => {
    if (landscape) drag.value = 0;
  }, [landscape, drag]);
  // Height on the screen at which the finger went down. Coordinates relative to the view wouldn't
  // do, because the view moves along with the finger.
  const start = useSharedValue(0);
  // Memoized so that a render during a drag doesn't replace the gesture, as long as `onClose`
  // stays the same. The drag starts after 8 points up or down and is given up after 24 points
  // sideways.
  const swipe = useMemo(
    () =>
      Gesture.Pan()
        .activeOffsetY([-8, 8])
        .failOffsetX([-24, 24])
        .onBegin(({ absoluteY }) => {
          // Taken at the first touch and not when the drag is recognised, so the distance includes
          // the first 8 points.
          start.value = absoluteY;
        })
        .onUpdate(({ absoluteY }) => {
          // The sheet follows the finger down but never rises above its place. From 400 to 460
          // gives 60, and from 400 to 380 gives 0.
          drag.value = Math.max(0, absoluteY - start.value);
        })
        .onEnd(({ absoluteY, velocityY }) => {
          // Closes after more than 70 points, or on a downward flick faster than 900 points per
          // second at any distance. A slow drag of 60 points springs back. The gesture's callbacks
          // run on the UI thread, so `onClose` has to be scheduled on the React Native thread.
          if (absoluteY - start.value > 70 || velocityY > 900) scheduleOnRN(onClose);
          else drag.value = withSpring(0, { damping: 20, stiffness: 260 });
        }),
    [drag, start, onClose],
  );
  return { drag, swipe };
}

interface SheetFrameProps {
  layout: GiftSheetLayout;
  drag: SharedValue<number>;
  onClose: () => void;
  children: ReactNode;
}

/**
 * Decelerates, so the sheet comes in fast and settles gently. `EASE_IN` does the opposite on the
 * way out.
 */
const EASE_OUT = Easing.bezier(0.215, 0.61, 0.355, 1);
const EASE_IN = Easing.bezier(0.55, 0.055, 0.675, 0.19);
// Keep Reanimated from skipping these animations when the system reduces motion. They only fade, so nothing moves.
const appear = (duration: number) => FadeIn.duration(duration).reduceMotion(ReduceMotion.Never);
const vanish = (duration: number) => FadeOut.duration(duration).reduceMotion(ReduceMotion.Never);
/**
 * Both sets have the same shape, so `SheetFrame` can swap one for the other. In the calm set the
 * sheet fades where it would otherwise slide.
 */
const TRANSITIONS = {
  moving: {
    backdrop: { entering: appear(160), exiting: vanish(160) },
    sheet: {
      entering: SlideInDown.duration(220).easing(EASE_OUT),
      exiting: SlideOutDown.duration(180).easing(EASE_IN),
    },
  },
  calm: {
    backdrop: { entering: appear(100), exiting: vanish(100) },
    sheet: { entering: appear(120), exiting: vanish(100) },
  },
};

function SheetFrame({ layout, drag, onClose, children }: SheetFrameProps) {
  const { landscape, left, right, width, maxHeight, padX, padTop, padBottom } = layout;
  const transition = TRANSITIONS[useDecorReduced() ? 'calm' : 'moving'];
  // Goes on an inner view of its own. The outer view carries the entering and exiting animations,
  // which also set a transform and would conflict with this one.
  const pulled = useAnimatedStyle(() => ({ transform: [{ translateY: drag.value }] }));
  const space = { width, maxHeight, paddingHorizontal: padX, paddingTop: padTop, paddingBottom: padBottom };
  return (
    <>
      <Animated.View {...transition.backdrop} style={styles.backdrop}>
        <SheetBackdrop onPress={onClose} style={StyleSheet.absoluteFill} />
      </Animated.View>
      <Animated.View {...transition.sheet} style={[styles.place, { left, right }]}>
        <Animated.View style={[styles.sheet, landscape && styles.lowSheet, space, pulled]}>{children}</Animated.View>
      </Animated.View>
    </>
  );
}

/**
 * The content is only a symbol, so screen readers depend on `label`. The hit slop extends the 44
 * points of the button to 60.
 */
const Disc = ({ label, onPress, children }: { label: string; onPress: () => void; children: ReactNode }) => (
  <MultiTouchButton
    accessibilityRole="button"
    accessibilityLabel={label}
    hitSlop={8}
    onPress={onPress}
    style={({ pressed }) => [styles.disc, pressed && styles.pressedDisc]}
  >
    {children}
  </MultiTouchButton>
);

/**
 * The first number of each pair is the swing, which `GiftWiggle` multiplies by 14 degrees. The
 * swings alternate, get smaller and end at 0, so the icon comes to rest upright.
 */
const SHAKE = [
  [1, 90],
  [-1, 110],
  [0.7, 100],
  [-0.4, 100],
  [0, 120],
] as const;

/** From time to time, shakes the icon on the button that opens the sheet. */
export function GiftWiggle({ children }: { children: ReactNode }) {
  // A value of 1 turns the icon by 14 degrees and enlarges it by 10%, and -0.4 turns it by -5.6
  // degrees and enlarges it by 4%. The size uses the absolute value, so the icon grows on swings
  // to either side.
  const r = useOccasionalSwing(5700, SHAKE);
  const wiggling = useAnimatedStyle(() => ({
    transform: [{ rotate: `${14 * r.value}deg` }, { scale: 1 + 0.1 * Math.abs(r.value) }],
  }));
  return <Animated.View style={wiggling}>{children}</Animated.View>;
}

/**
 * Android draws by elevation, so `zIndex` alone isn't enough. The backdrop and the sheet share
 * these values, and the sheet lies on top because it is rendered later.
 */
const ABOVE_TABLE = { zIndex: 90, elevation: 24 };

/**
 * The heights from `ROW`, and `BORDER` and `GAP`, are shared with the layout calculation, so
 * change them there and not here. `place` ignores touches on itself, so a tap beside a narrow
 * sheet reaches the backdrop and closes it.
 */
const styles = StyleSheet.create({
  backdrop: { ...StyleSheet.absoluteFill, ...ABOVE_TABLE, backgroundColor: 'rgba(9,15,30,0.55)' },
  place: { position: 'absolute', bottom: 0, alignItems: 'center', pointerEvents: 'box-none', ...ABOVE_TABLE },
  sheet: {
    borderTopLeftRadius: 22,
    borderTopRightRadius: 22,
    borderWidth: BORDER,
    borderBottomWidth: 0,
    borderColor: 'rgba(245,197,66,0.32)',
    backgroundColor: '#111C34',
  },
  lowSheet: { borderTopLeftRadius: 18, borderTopRightRadius: 18 },
  handleRow: { height: ROW.handle, alignItems: 'center' },
  handle: { width: 40, height: 4, borderRadius: 2, backgroundColor: 'rgba(220,232,255,0.3)' },
  header: { height: ROW.header, flexDirection: 'row', alignItems: 'center', gap: 10 },
  rest: { flex: 1 },
  // With a smaller line height, browsers clip the dots of İ and Ö.
  kicker: { marginTop: -2, color: '#F5C542', fontSize: 10, lineHeight: 14, fontWeight: '800', letterSpacing: 1.2 },
  title: { color: '#F4F7FC', fontSize: 17, fontWeight: '800' },
  flag: { color: 'rgba(222,232,250,0.8)', fontSize: 18 },
  balance: {
    height: 32,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 5,
    paddingHorizontal: 10,
    borderRadius: 16,
    backgroundColor: 'rgba(245,197,66,0.12)',
  },
  balanceText: { color: '#F5C542', fontSize: 13, fontWeight: '800', fontVariant: ['tabular-nums'] },
  disc: {
    width: 44,
    height: 44,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 22,
    backgroundColor: 'rgba(220,232,255,0.08)',
  },
  pressedDisc: { backgroundColor: 'rgba(220,232,255,0.2)' },
  targets: { height: ROW.targets, flexGrow: 0 },
  row: { alignItems: 'center', gap: GAP },
  grid: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'flex-start' },
  gap: { marginBottom: GAP },
  tabRow: { flexDirection: 'row', alignItems: 'center', gap: GAP, marginVertical: GAP },
  narrowTabs: { width: 300 },
});
