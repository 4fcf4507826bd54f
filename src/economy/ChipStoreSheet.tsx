/*
 * Shows a bottom sheet that sells chips over the current screen, either in a window of its own or
 * as a layer inside the parent's. The outer component picks the window and mounts the inner one
 * only while visible, so each opening starts with fresh state. A picked package goes to the
 * purchase hook, whose outcome either shows a notice above the list or replaces the list with a
 * success view. Every way to close passes through one function that refuses during a purchase.
 * Closing first slides the sheet out and only then tells the parent, which has to hide it.
 */
import { type RefObject, useEffect, useRef, useState } from 'react';
import { ActivityIndicator, ScrollView, StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import Animated, { Easing, useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { useAppStore } from '../core/store';
import { AnimatedBalance } from '../ui/AnimatedBalance';
import { AppGradient } from '../ui/AppGradient';
import { AppModal } from '../ui/AppModal';
import { notTabbable } from '../ui/aria';
import { ScalePress } from '../ui/Buttons';
import { AnimatedCoin } from '../ui/Coin';
import { FitText } from '../ui/FitText';
import { formatBalance } from '../ui/format';
import { useAppSafeArea } from '../ui/insets';
import { LineIcon } from '../ui/LineIcon';
import { SheetBackdrop } from '../ui/MultiTouchButton';
import { useDecorReduced } from '../ui/reducedMotion';
import { withSpring } from '../ui/spring';
import { TapShield } from '../ui/TapShield';
import { colors } from '../ui/theme';
import { useLatest } from '../ui/useLatest';
import { useReadOut } from '../ui/useReadOut';
import { VIP_INK } from '../ui/Vip';
import { ChipStore } from './ChipStore';
import { PurchaseConfirm } from './PurchaseConfirm';
import { PURCHASE_FAIL_TEXT, type PurchaseOutcome, useChipPurchase, useHasPrices } from './purchaseFlow';

interface SheetProps {
  title: string;
  subtitle?: string;
  /**
   * An extra text for the success view, shown and read out after the standard message.
   */
  doneBody?: string;
  /** The button to show after a purchase. Without one, the sheet closes automatically. */
  doneAction?: { label: string; onPress: () => void };
  /** Called once the sheet has slid out. The parent then hides it. */
  onClose: () => void;
  /**
   * Called when a purchase succeeds, while the sheet is still open and so before `onClose`. A
   * queued or failed purchase doesn't call it.
   */
  onBought?: () => void;
}

interface ChipStoreSheetProps extends SheetProps {
  /**
   * Setting this to false removes the sheet at once, without the slide. The parent should wait for
   * `onClose` to do so.
   */
  visible: boolean;
  /** Renders the sheet above the current view instead of in a window of its own. */
  inline?: boolean;
  /**
   * The sheet stores its handler for the back button here. With `inline`, the parent's window receives the button press
   * and has to call the handler.
   */
  back?: RefObject<(() => void) | null>;
}

/** Sells chips without taking the player away from the current screen. */
export function ChipStoreSheet({ visible, inline = false, back, ...props }: ChipStoreSheetProps) {
  // Stands in when the parent passes no `back`, so the sheet has a place for its handler and the
  // modal can find it there.
  const ownBack = useRef<(() => void) | null>(null);
  const sheet = visible ? <Sheet {...props} back={back ?? ownBack} /> : null;
  if (inline) return sheet && <View style={styles.layer}>{sheet}</View>;
  return (
    // The sheet has a window of its own only during a minimized call. It opens by itself there when the chips run low.
    <AppModal visible={visible} isUnexpected onBack={() => (back ?? ownBack).current?.()}>
      {sheet}
    </AppModal>
  );
}

const OPEN_MS = 280;
/**
 * Serves both the animation and the timer that reports the end of it, so the two can't drift
 * apart.
 */
const CLOSE_MS = 180;
/**
 * Time to read the success message before the sheet closes by itself.
 */
const DONE_CLOSE_MS = 1800;
/**
 * The sheet starts this far below its place and fades in while it rises.
 */
const SLIDE_DISTANCE = 56;

/**
 * Replaces one message of the shared table and keeps the others.
 */
const SHEET_FAIL_TEXT = { ...PURCHASE_FAIL_TEXT, expired: 'Bu paketin süresi doldu.' };

function Sheet(props: SheetProps & { back: RefObject<(() => void) | null> }) {
  const { title, subtitle, doneBody, doneAction, back } = props;
  // The parent may pass new functions with every render. Reading them through this ref gets the
  // newest ones without restarting the effects below.
  const latest = useLatest(props);
  const packages = useAppStore((state) => state.packages);
  const hasPrices = useHasPrices();
  const isVip = useAppStore((state) => Boolean(state.user.isVip));
  const [done, setDone] = useState(false);
  const [notice, setNotice] = useState('');

  // Runs before a purchase starts and stops it by returning false. It reads the user from the
  // store at that moment, not from the last render. It also sets the notice: guests learn why they
  // can't buy, and for others an old notice goes away.
  const canPick = () => {
    const { isGuest } = useAppStore.getState().user;
    setNotice(isGuest ? 'Misafir hesapla satın alma yapılamaz. Google ya da Facebook ile giriş yap.' : '');
    return !isGuest;
  };
  // A cancelled purchase changes nothing on the screen. Any other outcome but "ok" has a text in
  // the table, including "queued", where the payment went through and the chips are still to come.
  const onDone = (outcome: PurchaseOutcome) => {
    if (outcome === 'cancelled') return;
    if (outcome !== 'ok') return setNotice(SHEET_FAIL_TEXT[outcome]);
    setNotice('');
    setDone(true);
    latest.current.onBought?.();
  };
  const purchase = useChipPurchase({ offerActive: false, canPick, onDone });
  useReadOut(notice);
  // Subscribes only while a notice is shown. The returned function ends the subscription when the
  // notice changes or the sheet goes away. A falling balance leaves the notice in place.
  useEffect(() => {
    if (!notice) return;
    // Hide the notice when the balance rises. If it promised chips, they have probably arrived.
    return useAppStore.subscribe(({ user }, previous) => user.chips > previous.user.chips && setNotice(''));
  }, [notice]);
  const { close, backdrop, rising } = useSheetMotion(() => latest.current.onClose());

  // The sheet can't be closed during a purchase.
  const leave = () => {
    // Asks at the moment of the press, so even a handler from an earlier render gets the current
    // answer.
    if (!purchase.isLocked()) close();
  };
  // `leave` is a new function on each render. Through this ref, the back handler and the closing
  // timer can be set up once and still call the newest one.
  const latestLeave = useLatest(leave);
  useEffect(() => {
    back.current = () => latestLeave.current();
    return () => {
      // Without this, the parent could call the handler of a sheet that is gone.
      back.current = null;
    };
  }, [back, latestLeave]);
  // With a follow-up action the sheet stays open, so that the player has time to press it.
  const closesItself = done && !doneAction;
  // `leave` must stay out of the dependencies. During a call the parent renders every second, and
  // each render would start the 1800 ms again.
  useEffect(() => {
    if (!closesItself) return;
    const timer = setTimeout(() => latestLeave.current(), DONE_CLOSE_MS);
    return () => clearTimeout(timer);
  }, [closesItself, latestLeave]);

  // `foot` is added to the padding inside the scroll views, not below the sheet. The sheet's
  // background thus reaches the bottom edge of the screen, while the last line can be scrolled
  // clear of the system bar.
  const { size, foot } = useSheetSize();
  // Until the prices are known, a spinner takes the place of the list, so nobody can pick a
  // package at a price that is about to change. The confirmation comes last and is therefore drawn
  // over the sheet.
  return (
    <View style={styles.window}>
      <Animated.View style={[StyleSheet.absoluteFill, styles.backdrop, backdrop]}>
        <SheetBackdrop
          accessibilityLabel="Çip penceresini kapat"
          {...notTabbable}
          onPress={leave}
          style={StyleSheet.absoluteFill}
        />
      </Animated.View>
      <Animated.View accessibilityViewIsModal style={[styles.sheet, size, rising]}>
        <Head title={title} subtitle={subtitle} onClose={leave} />
        {done ? (
          <ScrollView style={styles.scroll} contentContainerStyle={[styles.doneBody, { paddingBottom: foot + 18 }]}>
            <DoneView body={doneBody} action={doneAction} onClose={leave} />
          </ScrollView>
        ) : (
          <ScrollView
            bounces={false}
            overScrollMode="never"
            showsVerticalScrollIndicator={false}
            style={styles.list}
            contentContainerStyle={[styles.body, { paddingBottom: foot + 12 }]}
          >
            {notice ? <Text style={styles.notice}>{notice}</Text> : null}
            {hasPrices ? (
              <ChipStore packages={packages} offerActive={false} isVip={isVip} onPick={purchase.pick} />
            ) : (
              <ActivityIndicator color={colors.primary} size="large" style={styles.toCome} />
            )}
            <Text style={styles.safe}>Ödemeler Google Play üzerinden güvenle alınır.</Text>
          </ScrollView>
        )}
      </Animated.View>
      <TapShield />
      <PurchaseConfirm purchase={purchase} />
    </View>
  );
}

/** Slides the sheet in on mount and out on `close`, then calls `onGone`. */
function useSheetMotion(onGone: () => void) {
  const reduced = useDecorReduced();
  const latestOnGone = useLatest(onGone);
  // Goes from false to true once and never back. To open again, the sheet has to be mounted anew.
  const [closing, setClosing] = useState(false);
  // With reduced motion the sheet starts in its final place, so not even the first frame is
  // shifted.
  const progress = useSharedValue(reduced ? 1 : 0);
  useEffect(() => {
    if (!closing) {
      progress.value = reduced ? 1 : withTiming(1, { duration: OPEN_MS, easing: Easing.out(Easing.cubic) });
      return;
    }
    if (!reduced) progress.value = withTiming(0, { duration: CLOSE_MS, easing: Easing.in(Easing.quad) });
    // A timer, not the end of the animation, reports that the sheet is gone, so the same path
    // works with reduced motion, where nothing is animated. If the sheet is unmounted earlier, the
    // report is dropped.
    const timer = setTimeout(() => latestOnGone.current(), reduced ? 0 : CLOSE_MS);
    return () => clearTimeout(timer);
  }, [closing, reduced, progress, latestOnGone]);
  // Calling `close` again changes no state, so a second tap neither restarts the timer nor reports
  // twice. Both styles follow the same progress: at 0.5 the sheet is half transparent and 56 * 0.5
  // = 28 points too low.
  return {
    close: () => setClosing(true),
    backdrop: useAnimatedStyle(() => ({ opacity: progress.value })),
    rising: useAnimatedStyle(() => ({
      opacity: progress.value,
      transform: [{ translateY: SLIDE_DISTANCE * (1 - progress.value) }],
    })),
  };
}

/**
 * In landscape the sheet is at most 560 wide, with 16 points free on each side of a narrower
 * window, and leaves 8 points below the top inset. In portrait it takes the full width and up to
 * 84 percent of the height: 672 of 800. A square window counts as portrait.
 */
function useSheetSize() {
  const { width, height } = useWindowDimensions();
  const { top, bottom } = useAppSafeArea();
  return width > height
    ? { size: { width: Math.min(560, width - 32), maxHeight: height - top - 8 }, foot: 0 }
    : { size: { width, maxHeight: Math.round(0.84 * height) }, foot: bottom };
}

/**
 * Reads the balance here instead of receiving it from the sheet, so it follows the store by
 * itself. The coin and the number form one element for screen readers, with the formatted balance
 * as its label.
 */
const Head = ({ title, subtitle, onClose }: Pick<SheetProps, 'title' | 'subtitle' | 'onClose'>) => {
  const chips = useAppStore((state) => state.user.chips);
  return (
    <AppGradient colors={['#22355C', '#16233F']} style={styles.head}>
      <View style={styles.handle} />
      <View style={styles.headRow}>
        <AnimatedCoin size={34} />
        <View style={styles.titles}>
          <FitText accessibilityRole="header" style={styles.title}>
            {title}
          </FitText>
          {subtitle ? (
            <Text numberOfLines={2} style={styles.subtitle}>
              {subtitle}
            </Text>
          ) : null}
        </View>
        <View accessible accessibilityLabel={`${formatBalance(chips)} çip`} style={styles.balance}>
          <AnimatedCoin size={16} />
          <AnimatedBalance value={chips} style={styles.balanceText} />
        </View>
        <ScalePress accessibilityLabel="Çip penceresini kapat" hitSlop={10} onPress={onClose} style={styles.close}>
          <LineIcon size={16} strokeWidth={2.6} d="M6 6 L18 18 M18 6 L6 18" />
        </ScalePress>
      </View>
    </AppGradient>
  );
};

interface DoneViewProps {
  body?: string;
  /**
   * Without an action there is no button at all here, not even one to close, because the sheet
   * then closes by itself.
   */
  action?: SheetProps['doneAction'];
  onClose: () => void;
}

const DONE_TEXT = 'Çiplerin hesabına eklendi';

function DoneView({ body, action, onClose }: DoneViewProps) {
  // Reads out the same words that appear on the screen, as one message.
  useReadOut(body ? `${DONE_TEXT}. ${body}` : DONE_TEXT);
  const chips = useAppStore((state) => state.user.chips);
  const reduced = useDecorReduced();
  // The badge grows from 60 percent to full size with a slight spring. With reduced motion it has
  // its full size from the start.
  const scale = useSharedValue(reduced ? 1 : 0.6);
  useEffect(() => {
    scale.value = reduced ? 1 : withSpring(1, { damping: 14, stiffness: 160 });
  }, [reduced, scale]);
  const badgeStyle = useAnimatedStyle(() => ({ transform: [{ scale: scale.value }] }));
  return (
    <View style={styles.done}>
      <Animated.View style={[styles.badge, badgeStyle]}>
        <LineIcon size={34} color={VIP_INK} strokeWidth={3} d="M5 12.5 L10 17.5 L19 7" />
      </Animated.View>
      <Text style={styles.doneTitle}>{DONE_TEXT}</Text>
      <View style={styles.doneBalance}>
        <AnimatedCoin size={20} />
        <AnimatedBalance value={chips} style={styles.doneChips} />
      </View>
      {body ? <Text style={styles.doneText}>{body}</Text> : null}
      {action ? (
        <>
          <ScalePress accessibilityLabel={action.label} onPress={action.onPress} style={styles.actionPlace}>
            <AppGradient colors={['#FFE08A', '#F4B93E']} style={styles.action}>
              <FitText style={styles.actionText}>{action.label}</FitText>
            </AppGradient>
          </ScalePress>
          <ScalePress accessibilityLabel="Çip penceresini kapat" onPress={onClose} style={styles.doneClose}>
            <Text style={styles.doneCloseText}>Kapat</Text>
          </ScalePress>
        </>
      ) : null}
    </View>
  );
}

/**
 * `list` and `scroll` may shrink but not grow: the sheet is as tall as its content until it
 * reaches its maximum height, and from there on the content scrolls. `sheet` hides its overflow so
 * that the header's gradient follows the rounded corners. `layer` sets an elevation besides
 * `zIndex`, because on Android elevation also affects which view is drawn on top.
 */
const styles = StyleSheet.create({
  layer: { ...StyleSheet.absoluteFill, zIndex: 50, elevation: 50 },
  window: { flex: 1, alignItems: 'center', justifyContent: 'flex-end' },
  backdrop: { backgroundColor: 'rgba(6,12,26,0.62)' },
  sheet: { overflow: 'hidden', borderTopLeftRadius: 26, borderTopRightRadius: 26, backgroundColor: colors.bg },
  head: { paddingHorizontal: 16, paddingTop: 8, paddingBottom: 12, borderBottomWidth: 2, borderColor: '#E2A22B' },
  // About as tall as three packages, so that the sheet hardly changes its height when they load.
  toCome: { height: 314 },
  handle: {
    alignSelf: 'center',
    width: 40,
    height: 4,
    marginBottom: 10,
    borderRadius: 2,
    backgroundColor: 'rgba(255,255,255,0.28)',
  },
  headRow: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  titles: { flex: 1 },
  title: { color: '#FFFFFF', fontSize: 17, fontWeight: '800' },
  subtitle: { marginTop: 1, color: '#FFD873', fontSize: 12, lineHeight: 16 },
  balance: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 5,
    paddingHorizontal: 9,
    paddingVertical: 5,
    borderRadius: 14,
    backgroundColor: 'rgba(255,255,255,0.12)',
  },
  balanceText: { color: '#FFFFFF', fontSize: 13, fontWeight: '800', fontVariant: ['tabular-nums'] },
  close: {
    width: 30,
    height: 30,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 15,
    backgroundColor: 'rgba(255,255,255,0.14)',
  },
  list: { flexGrow: 0, flexShrink: 1 },
  body: { gap: 12, paddingHorizontal: 16, paddingTop: 14 },
  notice: {
    overflow: 'hidden',
    padding: 12,
    borderWidth: 1,
    borderColor: '#F5B5AA',
    borderRadius: 14,
    color: '#8E2A1D',
    backgroundColor: '#FFECE8',
    fontSize: 13.5,
    lineHeight: 19,
    fontWeight: '600',
  },
  safe: { color: colors.textMuted, fontSize: 11.5, textAlign: 'center' },
  scroll: { flexGrow: 0, flexShrink: 1, backgroundColor: '#16233F' },
  doneBody: { paddingHorizontal: 20, paddingTop: 20 },
  done: { alignItems: 'center', gap: 10 },
  badge: {
    width: 64,
    height: 64,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 32,
    backgroundColor: '#FFCF5C',
    boxShadow: '0 0 22px rgba(255,207,92,0.55)',
  },
  doneTitle: { color: '#FFFFFF', fontSize: 19, fontWeight: '800', textAlign: 'center' },
  doneBalance: { flexDirection: 'row', alignItems: 'center', gap: 7 },
  doneChips: { color: '#FFD873', fontSize: 20, fontWeight: '900', fontVariant: ['tabular-nums'] },
  doneText: { color: '#C9D3E6', fontSize: 14, lineHeight: 20, textAlign: 'center' },
  actionPlace: { alignSelf: 'stretch', marginTop: 6 },
  action: { height: 52, justifyContent: 'center', paddingHorizontal: 16, borderRadius: 17 },
  actionText: { color: VIP_INK, fontSize: 16, fontWeight: '800', textAlign: 'center' },
  doneClose: { minHeight: 44, justifyContent: 'center', paddingHorizontal: 20 },
  doneCloseText: { color: '#C9D3E6', fontSize: 15, fontWeight: '700' },
});
