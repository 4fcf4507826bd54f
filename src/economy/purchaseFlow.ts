import { useCallback, useEffect, useRef, useState } from 'react';
import type { GestureResponderEvent } from 'react-native';
import { poll } from '../core/service/polling';
import { useAppStore } from '../core/store';
import type { PurchaseResult } from '../core/store/storeTypes';
import { within } from '../core/within';
import type { ShopArtKind } from '../ui/Coin';
import { coinFx } from '../ui/coinFx';
import { useLatest } from '../ui/useLatest';
import { useWhileInFront } from '../ui/useScreenFocus';
import type { WindowPoint } from '../ui/windowPoint';
import { refreshFirstOffer, useFirstOfferStore } from './firstOffer';
import { refreshPlayPrices } from './purchases';
import { refreshCatalog, useStoreCatalog } from './storeCatalog';

/** A product as the player picked it from a list. */
export interface PurchaseItem {
  /** Its name in the catalog. */
  id: string;
  membership: boolean;
  title: string;
  /** A mark above the title. */
  label?: string;
  /** A line below the title. */
  extra?: string;
  price: string;
  /** What follows the price: "/ay". */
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

/** In a tunnel nothing can be bought, and the prices of before are something to look at. */
const PRICES_WAIT_MS = 10_000;
const ASK_AGAIN_MS = 3000;

/**
 * Whether the prices on this phone can be shown. Those of now are waited for, since none may change under the finger that is
 * about to buy; where they can't be had, an open shop goes on asking.
 */
export function useFreshPrices(): boolean {
  const isCurrent = useStoreCatalog((catalog) => catalog.isCurrent);
  const [hasWaited, setWaited] = useState(false);
  useWhileInFront(() => {
    if (isCurrent) return;
    return poll(async (isWanted) => {
      const isSilent = (await within(PRICES_WAIT_MS, refreshCatalog().then(refreshPlayPrices))) === null;
      if (!isWanted()) return;
      // A store that never answers would hold up the shop each time that it is opened.
      if (isSilent && useStoreCatalog.getState().source === 'server') useStoreCatalog.setState({ isCurrent: true });
      setWaited(true);
    }, ASK_AGAIN_MS).stop;
  }, [isCurrent]);
  return isCurrent || hasWaited;
}

/** Longer than anybody stays in the store's own dialog. */
const PURCHASE_MS = 3_600_000;

/** Whether the product is a first purchase at a better price, sold only while the offer runs. */
export const isOfferCode = (id: string): boolean =>
  id.startsWith('daily') || useStoreCatalog.getState().offers.some((offer) => offer.id === id);

async function isStillOffered(): Promise<boolean> {
  await refreshFirstOffer();
  return useFirstOfferStore.getState().status === 'active';
}

interface PurchaseScreen {
  /** The first-purchase offer runs now. */
  offerActive: boolean;
  /** False stops a pick; the screen says why. */
  canPick?: () => boolean;
  /** Not called once the screen is gone. The point is where the confirm button was pressed. */
  onDone: (outcome: PurchaseOutcome, item: PurchaseItem, from?: WindowPoint) => void;
}

/** The steps from a tap on a product to what has come of it. One purchase at a time, also for hasty fingers. */
export function useChipPurchase(screen: PurchaseScreen) {
  const latest = useLatest(screen);
  const [confirm, setConfirm] = useState<PurchaseItem | null>(null);
  const [buying, setBuying] = useState<string | null>(null);
  const locked = useRef(false);
  const shown = useRef(true);
  useEffect(() => {
    shown.current = true;
    return () => {
      shown.current = false;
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
      // It is sold once, and the player may have had it on another phone.
      if (isOfferCode(item.id) && !(await isStillOffered())) {
        locked.current = false;
        if (!shown.current) return;
        setConfirm(null);
        setBuying(null);
        latest.current.onDone('expired', item);
        return;
      }
      // The screen flies the coins of a purchase itself, from where it was confirmed.
      coinFx.suppress(PURCHASE_MS);
      const outcome = await useAppStore
        .getState()
        .purchasePackage(item.id)
        .catch((): PurchaseOutcome => 'offline');
      coinFx.suppress(0);
      locked.current = false;
      if (!shown.current) return;
      setConfirm(null);
      setBuying(null);
      latest.current.onDone(outcome, item, from);
    },
    [latest],
  );

  const cancel = useCallback(() => {
    // A purchase that is running is seen to its end.
    if (!locked.current) setConfirm(null);
  }, []);
  const isLocked = useCallback(() => locked.current, []);
  return { confirm, buying, isLocked, pick, buy, cancel };
}

export type ChipPurchase = ReturnType<typeof useChipPurchase>;
