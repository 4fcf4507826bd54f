import { useCallback, useEffect, useRef, useState } from 'react';
import type { GestureResponderEvent } from 'react-native';
import { poll } from '../core/service/polling';
import { useAppStore } from '../core/store';
import type { PurchaseResult } from '../core/store/storeTypes';
import { waitAtMost } from '../core/waitAtMost';
import type { ShopArtKind } from '../ui/Coin';
import { coinFx } from '../ui/coinFx';
import { useWhileFocused } from '../ui/screenFocus';
import { useLatest } from '../ui/useLatest';
import type { WindowPoint } from '../ui/windowPoint';
import { refreshFirstOffer, useFirstOfferStore } from './firstOffer';
import { refreshPlayPrices } from './purchases';
import { refreshStoreCatalog, useStoreCatalog } from './storeCatalog';

/** A product that the player has picked in a shop. */
export interface PurchaseItem {
  /** The product's id in the catalog. */
  id: string;
  membership: boolean;
  title: string;
  /** Shown above the title. */
  label?: string;
  /** Shown below the title. */
  extra?: string;
  price: string;
  /** Shown after the price, such as "/ay". */
  period?: string;
  art: 'vip' | ShopArtKind;
}

export type PurchaseOutcome = PurchaseResult | 'expired';

export const PURCHASE_FAIL_TEXT: Record<Exclude<PurchaseOutcome, 'ok' | 'cancelled'>, string> = {
  failed: 'İşlem tamamlanamadı. Bakiyene çip eklenmedi.',
  offline: 'Bağlantı kurulamadı. Lütfen yeniden dene.',
  expired: 'İlk alım teklifinin süresi doldu.',
  queued: 'Ödemen alındı. Bağlantı gelince çiplerin hesabına eklenecek.',
  pending: 'Ödemen onay bekliyor. Onaylanınca çiplerin hesabına eklenecek.',
  unavailable: 'Satın alma şu an kullanılamıyor. Google Play hesabını kontrol edip yeniden dene.',
};

/**
 * Milliseconds to wait for the current prices. After that, the shop shows the last known ones: without a connection,
 * nothing can be bought anyway.
 */
const PRICES_TIMEOUT_MS = 10_000;
const PRICES_POLL_MS = 3000;

/**
 * Returns whether the shop can show its prices. It waits for the current ones, because a price shouldn't change while
 * the player is about to tap it. Without a connection, the shop shows the last known ones and keeps trying while it is
 * open.
 */
export function useHasPrices(): boolean {
  const isCurrent = useStoreCatalog((catalog) => catalog.isCurrent);
  const [hasWaited, setWaited] = useState(false);
  useWhileFocused(() => {
    if (isCurrent) return;
    return poll(async (isWanted) => {
      const hasTimedOut = (await waitAtMost(PRICES_TIMEOUT_MS, refreshStoreCatalog().then(refreshPlayPrices))) === null;
      if (!isWanted()) return;
      // If the service has responded but Google Play hasn't, accept the service's prices. Otherwise the shop would wait
      // again each time it opens.
      if (hasTimedOut && useStoreCatalog.getState().source === 'server') useStoreCatalog.setState({ isCurrent: true });
      setWaited(true);
    }, PRICES_POLL_MS).stop;
  }, [isCurrent]);
  return isCurrent || hasWaited;
}

/**
 * Maximum milliseconds for which a purchase suppresses the flying coins. Google Play's own dialog is hardly ever open
 * for longer.
 */
const MAX_PURCHASE_MS = 3_600_000;

/** Whether the product is a discounted first purchase, which is sold only while that offer is active. */
export const isOfferCode = (id: string): boolean =>
  id.startsWith('daily') || useStoreCatalog.getState().offers.some((offer) => offer.id === id);

async function isStillOffered(): Promise<boolean> {
  await refreshFirstOffer();
  return useFirstOfferStore.getState().status === 'active';
}

interface PurchaseScreen {
  /** Whether the player can buy the discounted first purchases here now. */
  offerActive: boolean;
  /** Returns false if the player can't pick a product now. The function itself shows them why, or lets them sign in. */
  canPick?: () => boolean;
  /**
   * Called when a purchase has ended, unless the screen is unmounted by then. `from` is the point where the confirm
   * button was pressed.
   */
  onDone: (outcome: PurchaseOutcome, item: PurchaseItem, from?: WindowPoint) => void;
}

/** Handles a purchase from the tap on a product to its outcome. A double tap starts only one. */
export function useChipPurchase(screen: PurchaseScreen) {
  const latest = useLatest(screen);
  const [confirm, setConfirm] = useState<PurchaseItem | null>(null);
  const [buying, setBuying] = useState<string | null>(null);
  const locked = useRef(false);
  const isMounted = useRef(true);
  useEffect(() => {
    isMounted.current = true;
    return () => {
      isMounted.current = false;
    };
  }, []);

  const pick = useCallback(
    (item: PurchaseItem) => {
      const { canPick, offerActive } = latest.current;
      if (locked.current || canPick?.() === false || (isOfferCode(item.id) && !offerActive)) return;
      setConfirm(item);
    },
    [latest],
  );

  const buy = useCallback(
    async (item: PurchaseItem, press?: GestureResponderEvent) => {
      if (locked.current) return;
      const { pageX: x, pageY: y } = press?.nativeEvent ?? {};
      const from = x === undefined || y === undefined ? undefined : { x, y };
      locked.current = true;
      setBuying(item.id);
      // Check the offer again: each player can buy it only once, and may have done so on another phone.
      if (isOfferCode(item.id) && !(await isStillOffered())) {
        locked.current = false;
        if (!isMounted.current) return;
        setConfirm(null);
        setBuying(null);
        latest.current.onDone('expired', item);
        return;
      }
      // Suppress the coins that usually fly when the balance rises. The shop screen has its own, which start at the
      // confirm button.
      coinFx.suppress(MAX_PURCHASE_MS);
      const outcome = await useAppStore
        .getState()
        .purchasePackage(item.id)
        .catch((): PurchaseOutcome => 'offline');
      coinFx.suppress(0);
      locked.current = false;
      if (!isMounted.current) return;
      setConfirm(null);
      setBuying(null);
      latest.current.onDone(outcome, item, from);
    },
    [latest],
  );

  const cancel = useCallback(() => {
    // A purchase in progress can't be cancelled.
    if (!locked.current) setConfirm(null);
  }, []);
  const isLocked = useCallback(() => locked.current, []);
  return { confirm, buying, isLocked, pick, buy, cancel };
}

export type ChipPurchaseState = ReturnType<typeof useChipPurchase>;
