/*
 * Runs the shop, whose route selects either chips or memberships. One hook decides which page is
 * visible, and picking a product on any page enters the same purchase flow, whose confirm sheet
 * lies over the page. The outcome comes back as a toast; a success also returns the chip shop to
 * its packages and sends coins from the given point to the balance in the header. Toasts,
 * restoring and the coin flight keep their state in separate hooks, and the purchase flow's lock
 * stops a restore from starting beside a purchase.
 */
import { type ReactNode, useCallback, useEffect, useRef, useState } from 'react';
import { ActivityIndicator, ScrollView, StatusBar, StyleSheet, Text, View } from 'react-native';
import Animated, {
  cancelAnimation,
  FadeIn,
  FadeOut,
  useAnimatedStyle,
  useSharedValue,
  withSequence,
  withTiming,
} from 'react-native-reanimated';
import { type AccountLinkNavigation, openAccountLink, useGuestGate } from '../account/guestGate';
import { LegalLink, openLegalPage } from '../account/LegalLink';
import { useAppStore } from '../core/store';
import { refreshOwnUser } from '../core/store/staleResponses';
import { ScalePress } from '../ui/Buttons';
import { column } from '../ui/column';
import { FitText } from '../ui/FitText';
import { HeaderBalancePill, HeaderRoundButton } from '../ui/HeaderActions';
import { useAppSafeArea } from '../ui/insets';
import { LineIcon } from '../ui/LineIcon';
import { goBackOrToMain, type PageHeaderNavigationProp } from '../ui/PageHeader';
import { Pressable } from '../ui/Pressable';
import { useBottomInset } from '../ui/pillInset';
import { useAmbientMotion, useDecorReduced } from '../ui/reducedMotion';
import { withSpring } from '../ui/spring';
import { colors } from '../ui/theme';
import { useBackButton } from '../ui/useBackButton';
import { useLatest } from '../ui/useLatest';
import { useOverflowScrollProps } from '../ui/useOverflowScrollProps';
import { useReadOut } from '../ui/useReadOut';
import { measureFrameOf, measureMiddleOf, type WindowPoint } from '../ui/windowPoint';
import { ChipStore } from './ChipStore';
import { CoinBurst } from './CoinBurst';
import { FirstOfferPage } from './FirstOfferPage';
import { useFirstOffer } from './firstOffer';
import { PurchaseConfirm } from './PurchaseConfirm';
import {
  PURCHASE_FAIL_TEXT,
  type PurchaseItem,
  type PurchaseOutcome,
  useChipPurchase,
  useHasPrices,
} from './purchaseFlow';
import { recoverStorePurchases } from './purchases';
import { VipStore } from './VipStore';

type Section = 'chips' | 'subs';

interface ShopNavigation extends PageHeaderNavigationProp, AccountLinkNavigation {
  navigate(route: 'Main'): void;
  navigate(route: 'LoginSheet', params?: { reason: 'link'; message?: string }): void;
  push(route: 'Shop', params: { section: Section }): void;
  /**
   * `index` is the position of the current route in `routes`, so the page below it is at `index -
   * 1`.
   */
  getState(): { index: number; routes: { name: string; params?: { section?: string } }[] };
}

interface ShopScreenProps {
  navigation: ShopNavigation;
  route: { params?: { section?: string } };
}

/**
 * Maximum milliseconds to wait until it is known whether there is a first-purchase offer. After that, the shop shows
 * the chip packages.
 */
const OFFER_WAIT_MS = 1500;
const TOAST_MS = 3200;
const MEASURE_TIMEOUT_MS = 300;

/** Sells chips and memberships. */
export function ShopScreen({ navigation, route }: ShopScreenProps) {
  // Any other value, or none, means the chip shop. `openChips` follows the same rule when it looks
  // at the previous route.
  const section: Section = route.params?.section === 'subs' ? 'subs' : 'chips';
  const signedIn = useAppStore((state) => state.isAuthenticated);
  const isVip = useAppStore((state) => Boolean(state.user.isVip));
  const packages = useAppStore((state) => state.packages);
  const subscriptions = useAppStore((state) => state.subscriptions);
  const offer = useFirstOffer();
  const hasPrices = useHasPrices();
  const [page, setPage] = useShopPage(section, hasPrices, offer);
  const [toast, showToast] = useToast();
  const flight = useCoinFlight();
  const guestGate = useGuestGate(navigation);

  // Tells the purchase flow whether a product may be picked. Signed-out players are sent to the
  // login sheet and refused; for the others the guest gate decides.
  const canPick = () => {
    if (signedIn) return guestGate();
    navigation.navigate('LoginSheet');
    return false;
  };
  // A cancelled purchase ends silently, and other failures show their text. After a success,
  // `setPage` leaves the offer page; in the membership section it changes nothing visible, because
  // the section decides there. Without a starting point the toast appears but no coins fly.
  const onDone = (outcome: PurchaseOutcome, { membership }: PurchaseItem, from?: WindowPoint) => {
    if (outcome === 'cancelled') return;
    if (outcome !== 'ok') return showToast(PURCHASE_FAIL_TEXT[outcome]);
    setPage('store');
    showToast(membership ? 'Üyeliğin etkinleştirildi. Çiplerin hesabında!' : 'Çiplerin hesabına eklendi!');
    if (from) void flight.flyFrom(from);
  };
  const purchase = useChipPurchase({ offerActive: offer.active, canPick, onDone });
  const [restoring, restore] = useRestore(navigation, purchase.isLocked, showToast);

  /** Opens the chip shop. If this page was opened from there, goes back to it instead. */
  const openChips = () => {
    // With the routes Main, Shop (chips), Shop (subs) and index 2, the previous route is the chip
    // shop, so this goes back instead of stacking another one. With Main, Shop (subs) it pushes
    // the chip shop.
    const { index, routes } = navigation.getState();
    const previousRoute = routes[index - 1];
    if (previousRoute?.name === 'Shop' && previousRoute.params?.section !== 'subs') navigation.goBack();
    else navigation.push('Shop', { section: 'chips' });
  };

  // The sheet, the coins and the toast are siblings of the page, so they survive a switch from the
  // offer to the packages. The keys control restarts: a new flight id mounts a new burst, and a
  // different text mounts a new toast. The same text again keeps the toast that is showing and
  // only extends its time.
  return (
    <View ref={flight.root} collapsable={false} style={styles.screen}>
      {page === 'offer' ? (
        <FirstOfferPage packages={packages} onPick={purchase.pick} onClose={() => setPage('store')} />
      ) : (
        <>
          <StatusBar barStyle="dark-content" />
          <Head
            title={section === 'subs' ? 'Planını seç' : 'Çip Mağazası'}
            flight={flight}
            onBack={() => goBackOrToMain(navigation)}
            onBalance={section === 'subs' ? openChips : doNothing}
          />
          <Body>
            <GuestNote navigation={navigation} />
            {hasPrices ? null : <ActivityIndicator color={colors.primary} size="large" style={styles.toCome} />}
            {page === 'subs' ? (
              <VipStore subscriptions={subscriptions} isVip={isVip} onPick={purchase.pick} />
            ) : page === 'store' ? (
              <ChipStore
                packages={packages}
                offerActive={offer.active}
                isVip={isVip}
                onPick={purchase.pick}
                onOpenOffer={() => setPage('offer')}
                onOpenVip={() => navigation.push('Shop', { section: 'subs' })}
              />
            ) : null}
            {page === 'wait' ? null : <Foot section={section} restoring={restoring} onRestore={restore} />}
          </Body>
        </>
      )}
      <PurchaseConfirm purchase={purchase} />
      {flight.coins ? <CoinBurst key={flight.coins.id} {...flight.coins} onComplete={flight.land} /> : null}
      {toast ? <Toast key={toast} text={toast} /> : null}
    </View>
  );
}

/**
 * For the chip shop, where pressing the balance would lead to the page that is already open.
 */
const doNothing = () => {};

/**
 * `'wait'` shows neither products nor the foot. The spinner depends on missing prices, so a wait
 * for the offer alone has no spinner.
 */
type Page = 'wait' | 'offer' | 'store' | 'subs';

/**
 * Returns the page to show, and a function that switches between the pages of the chip shop. That shop starts on the
 * first-purchase offer if the offer turns out to be active in time.
 */
function useShopPage(section: Section, hasPrices: boolean, { status, active }: ReturnType<typeof useFirstOffer>) {
  // Stays `'auto'` until the offer is known, the wait is over or the page is switched. It never
  // returns to `'auto'`, so an offer that turns up late doesn't replace the packages the player is
  // looking at.
  const [choice, setChoice] = useState<'auto' | 'offer' | 'store'>('auto');
  useEffect(() => {
    // The wait begins only once there are prices. If the status arrives after 400 ms, the effect
    // runs again, the cleanup clears the timer, and the choice follows `active`. If it is still
    // unknown after 1500 ms, the choice becomes `'store'`.
    if (!hasPrices || section === 'subs' || choice !== 'auto') return;
    if (status !== 'unknown') {
      setChoice(active ? 'offer' : 'store');
      return;
    }
    const timer = setTimeout(() => setChoice('store'), OFFER_WAIT_MS);
    return () => clearTimeout(timer);
  }, [section, hasPrices, choice, status, active]);

  // The order of these tests matters: missing prices come before everything, and the membership
  // section ignores the offer. When the status becomes known, `choice` is still `'auto'` for one
  // render, and `active` already selects the right page, so the packages don't flash up before the
  // offer. An offer that ends while it is shown falls back to `'store'`.
  let page: Page = 'store';
  if (!hasPrices) page = 'wait';
  else if (section === 'subs') page = 'subs';
  else if (choice === 'auto' && status === 'unknown') page = 'wait';
  else if (choice !== 'store' && active) page = 'offer';

  // On the offer page, going back leads to the packages instead of out of the shop.
  useBackButton(page === 'offer', () => setChoice('store'));
  return [page, setChoice] as const;
}

function useToast() {
  const [text, setText] = useState('');
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(timer.current), []);
  // An empty text means no toast. The old timer must be cleared first: if a message is 3000 ms old
  // when the next one comes, its timer would otherwise remove the new one after 200 ms.
  const show = useCallback((message: string) => {
    clearTimeout(timer.current);
    setText(message);
    timer.current = setTimeout(() => setText(''), TOAST_MS);
  }, []);
  return [text, show] as const;
}

/**
 * Returns whether a restore is running, and a function that starts one. A restore delivers purchases that Google Play
 * still holds, and reloads the player's balance and membership.
 */
function useRestore(navigation: ShopNavigation, isLocked: () => boolean, showToast: (text: string) => void) {
  const [restoring, setRestoring] = useState(false);
  // Blocks a second press at once, whereas `restoring` changes only with the next render and
  // serves the display.
  const isRunning = useRef(false);
  const restore = async () => {
    // A purchase in progress also blocks a restore, silently.
    if (isRunning.current || isLocked()) return;
    if (!useAppStore.getState().isAuthenticated) return navigation.navigate('LoginSheet');
    isRunning.current = true;
    setRestoring(true);
    // The purchases are delivered before the player is reloaded, so that the reload can already
    // include them. Only the reload's result chooses between the failure text and the other two.
    await recoverStorePurchases({ force: true });
    const isRefreshed = await refreshOwnUser(useAppStore);
    isRunning.current = false;
    setRestoring(false);
    if (!isRefreshed) return showToast('Geri yükleme yapılamadı. Bağlantını kontrol edip yeniden dene.');
    // Reads the store directly, because `isVip` from the render that started the restore would be
    // older than the reload.
    showToast(
      useAppStore.getState().user.isVip
        ? 'VIP üyeliğin ve çip bakiyen geri yüklendi.'
        : 'Bakiyen güncellendi. Geri yüklenecek bir üyelik bulunamadı.',
    );
  };
  return [restoring, restore] as const;
}

/**
 * Both points are relative to the shop's root view, not to the window.
 */
interface Coins {
  id: number;
  from: WindowPoint;
  to: WindowPoint;
}

/** Coins that fly from the confirm button to the balance in the header, which bounces when they land. */
function useCoinFlight() {
  const root = useRef<View>(null);
  const pill = useRef<View>(null);
  const [coins, setCoins] = useState<Coins | null>(null);
  const ambient = useAmbientMotion();
  // `flyFrom` checks this after its `await`, when the setting from the render it started in may be
  // out of date.
  const canFly = useLatest(ambient);
  const reduced = useDecorReduced();
  const scale = useSharedValue(1);
  useEffect(() => () => cancelAnimation(scale), [scale]);
  // If ambient motion goes off during a flight, the coins disappear at once.
  useEffect(() => {
    if (!ambient) setCoins(null);
  }, [ambient]);

  // Measures the root and the balance when the coins are about to start, so the current layout
  // counts. If either position is missing, there is simply no flight.
  const flyFrom = async (point: WindowPoint) => {
    const [rootFrame, to] = await Promise.all([
      measureFrameOf(root.current, MEASURE_TIMEOUT_MS),
      measureMiddleOf(pill.current, MEASURE_TIMEOUT_MS),
    ]);
    if (!rootFrame || !to || !canFly.current) return;
    // With the root at y = 24, a press at y = 700 in the window becomes y = 676 in the root.
    const inRoot = ({ x, y }: WindowPoint) => ({ x: x - rootFrame.x, y: y - rootFrame.y });
    setCoins({ id: Date.now(), from: inRoot(point), to: inRoot(to) });
  };
  // The balance grows to 107 % within 120 ms and springs back to its normal size. With reduced
  // decoration the coins are only removed.
  const land = () => {
    setCoins(null);
    if (reduced) return;
    scale.value = withSequence(withTiming(1.07, { duration: 120 }), withSpring(1, { damping: 16, stiffness: 240 }));
  };
  return {
    root,
    pill,
    coins,
    flyFrom,
    land,
    giving: useAnimatedStyle(() => ({ transform: [{ scale: scale.value }] })),
  };
}

interface HeadProps {
  title: string;
  flight: ReturnType<typeof useCoinFlight>;
  onBack: () => void;
  onBalance: () => void;
}

/**
 * The outer view bounces, and the inner one carries the ref for measuring where the coins land.
 * `collapsable={false}` keeps the inner view from being dropped on Android. Signed-out players see
 * a masked balance.
 */
function Head({ title, flight: { pill, giving }, onBack, onBalance }: HeadProps) {
  const { top, left, right } = useAppSafeArea();
  const signedIn = useAppStore((state) => state.isAuthenticated);
  return (
    <View style={[styles.head, { paddingTop: top + 8, paddingLeft: left + 16, paddingRight: right + 16 }]}>
      <HeaderRoundButton accessibilityLabel="Mağazayı kapat" onPress={onBack}>
        <LineIcon size={20} color={colors.primaryDark} strokeWidth={2.4} d="M15 5 L8 12 L15 19" />
      </HeaderRoundButton>
      <FitText accessibilityRole="header" style={styles.title}>
        {title}
      </FitText>
      <Animated.View style={giving}>
        <View ref={pill} collapsable={false}>
          <HeaderBalancePill masked={!signedIn} onPress={onBalance} />
        </View>
      </Animated.View>
    </View>
  );
}

function Body({ children }: { children: ReactNode }) {
  const end = useBottomInset();
  const scroll = useOverflowScrollProps();
  return (
    <ScrollView {...scroll} contentContainerStyle={[styles.body, { paddingBottom: end + 8 }]}>
      {children}
    </ScrollView>
  );
}

/**
 * Part of the scrolling body, so the offer page doesn't show it. It reads the store itself and
 * disappears as soon as the player is no longer a guest.
 */
function GuestNote({ navigation }: { navigation: AccountLinkNavigation }) {
  const isGuest = useAppStore((state) => state.user.isGuest);
  return isGuest ? (
    <View style={styles.guest}>
      <View style={styles.grow}>
        <Text style={styles.guestTitle}>Misafir hesapla satın alma yapılamaz</Text>
        <Text numberOfLines={2} style={styles.guestText}>
          Google ya da Facebook ile giriş yap; çip ve seviyen taşınır.
        </Text>
      </View>
      <ScalePress
        accessibilityLabel="Hesabını bağla"
        onPress={() => openAccountLink(navigation)}
        style={styles.guestButton}
      >
        <Text style={styles.guestButtonText}>Giriş yap</Text>
      </ScalePress>
    </View>
  ) : null;
}

/**
 * In the chip shop the foot moves to the bottom if the packages leave space, and adds a line about
 * payment. With memberships it follows the plans directly and underlines its links. The restore
 * button stays pressable while a restore runs, since `restore` ignores further presses.
 */
function Foot({ section, restoring, onRestore }: { section: Section; restoring: boolean; onRestore: () => void }) {
  const linkStyle = [styles.link, section === 'subs' && styles.underlined];
  return (
    <View style={[styles.foot, section === 'chips' && styles.atTheEnd]}>
      {section === 'chips' ? <Text style={styles.small}>Ödemeler Google Play üzerinden güvenle alınır.</Text> : null}
      <Text style={styles.small}>
        {
          'Çipler yalnızca oyun içinde geçerlidir, paraya çevrilemez. Dijital içerik anında teslim edildiğinden cayma hakkı yoktur. '
        }
        <LegalLink page="purchase" color={colors.primaryDark}>
          Satın Alma Koşulları
        </LegalLink>
      </Text>
      <View style={styles.links}>
        <Pressable accessibilityRole="link" hitSlop={8} onPress={() => void openLegalPage('terms')}>
          <Text style={linkStyle}>Kullanım Şartları</Text>
        </Pressable>
        <Pressable accessibilityRole="link" hitSlop={8} onPress={() => void openLegalPage('privacy')}>
          <Text style={linkStyle}>Gizlilik Politikası</Text>
        </Pressable>
        <Pressable accessibilityRole="button" aria-busy={restoring} hitSlop={8} onPress={onRestore}>
          <Text style={linkStyle}>{restoring ? 'Yükleniyor…' : 'Geri Yükle'}</Text>
        </Pressable>
      </View>
    </View>
  );
}

/**
 * Relies on the key set by `ShopScreen`: a different text mounts a new toast, which fades in while
 * the old one fades out. It lets touches through, so the controls under it stay usable.
 */
function Toast({ text }: { text: string }) {
  useReadOut(text);
  const { bottom } = useAppSafeArea();
  return (
    <Animated.View
      entering={FadeIn.duration(160)}
      exiting={FadeOut.duration(160)}
      style={[styles.toast, { bottom: bottom + 48 }]}
    >
      <Text style={styles.toastText}>{text}</Text>
    </Animated.View>
  );
}

/** Products need a narrower column than text. */
const shelf = { ...column, maxWidth: 520 } as const;

/**
 * `flexGrow` in `body` stretches short content to the height of the scroll view. Without it, the
 * automatic margin in `atTheEnd` would have no free space to push the foot down. `shelf` is spread
 * first, so that the fields after it win.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: colors.bg },
  grow: { flex: 1 },
  head: { ...shelf, flexDirection: 'row', alignItems: 'center', gap: 10, paddingBottom: 6 },
  title: { flex: 1, color: colors.text, fontSize: 20, fontWeight: '900' },
  body: { ...shelf, flexGrow: 1, gap: 12, paddingTop: 10, paddingHorizontal: 16 },
  toCome: { paddingVertical: 48 },
  guest: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    padding: 12,
    borderRadius: 18,
    backgroundColor: '#FFF1D6',
  },
  guestTitle: { color: '#5A3A06', fontSize: 13.5, fontWeight: '800' },
  guestText: { marginTop: 2, color: '#7A5A22', fontSize: 12, lineHeight: 16 },
  guestButton: {
    minHeight: 44,
    justifyContent: 'center',
    paddingHorizontal: 14,
    borderRadius: 14,
    backgroundColor: colors.primaryDark,
  },
  guestButtonText: { color: '#FFFFFF', fontSize: 13, fontWeight: '800' },
  foot: { gap: 7 },
  atTheEnd: { marginTop: 'auto' },
  small: { color: colors.textMuted, fontSize: 11, lineHeight: 15, textAlign: 'center' },
  links: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    justifyContent: 'center',
    columnGap: 18,
    rowGap: 6,
    paddingVertical: 5,
  },
  link: { color: colors.textMuted, fontSize: 12, fontWeight: '700' },
  underlined: { textDecorationLine: 'underline' },
  toast: { ...shelf, position: 'absolute', paddingHorizontal: 20, pointerEvents: 'none' },
  toastText: {
    paddingHorizontal: 18,
    paddingVertical: 14,
    borderRadius: 18,
    color: '#FFFFFF',
    fontSize: 14,
    lineHeight: 20,
    fontWeight: '700',
    textAlign: 'center',
    backgroundColor: 'rgba(16,26,48,0.96)',
  },
});
