import { useCallback, useMemo, useRef } from 'react';
import { type AccountLinkNavigation, useGuestGate } from '../../account/guestGate';
import { AppAlert } from '../../core/alert';
import { GUEST_GIFT_TEXT, GUEST_MESSAGE_TEXT, isSupportPeer } from '../../core/guestTexts';
import { ownPropertyOf } from '../../core/lookup';
import { pickProfilePhoto } from '../../core/photos';
import { useAppStore } from '../../core/store';
import { stillSignedInGuard } from '../../core/store/staleResponses';
import type { AppStore } from '../../core/store/storeTypes';
import { groupDigits } from '../../core/turkish';
import { type GiftDef, giftText } from '../../table/gifts/gifts';
import { giveGift } from '../../table/gifts/giveGift';
import { formatChips } from '../../ui/format';
import { useWhileFocused } from '../../ui/screenFocus';
import type { WindowPoint } from '../../ui/windowPoint';

/** Fees to assume if the service hasn't sent valid ones. */
const STANDARD_FEES = { chip_fee_message: 1000, chip_fee_image: 3000 } as const;
/** A gift that costs more than this needs a confirmation, because a sent gift can't be taken back. */
const MAX_ONE_TAP_COST = 25_000;

/**
 * Returns the fee for a message or photo. The app only shows it and checks whether the player can afford it. The
 * service charges the fee and reports the new balance.
 */
export function chatFee({ appSettings }: Pick<AppStore, 'appSettings'>, name: keyof typeof STANDARD_FEES): number {
  const fee = Number(ownPropertyOf(appSettings, name) ?? Number.NaN);
  return Number.isFinite(fee) && fee >= 0 ? fee : STANDARD_FEES[name];
}

export const areGiftsEnabled = ({ isFeatureEnabled }: Pick<AppStore, 'isFeatureEnabled'>): boolean =>
  isFeatureEnabled('chat.gifts', true) && isFeatureEnabled('chat_enabled', true);

export interface ChatSendingNavigation extends AccountLinkNavigation {
  navigate(route: 'LoginSheet', params: { reason: 'link'; message?: string }): void;
  navigate(route: 'Shop'): void;
}

interface SendingOptions {
  peerId: string;
  navigation: ChatSendingNavigation;
  /** Called after a message was added to the chat. */
  onSent: () => void;
  launchGift: (gift: GiftDef, text: string, point?: WindowPoint) => void;
  closeGifts: () => void;
}

const getState = () => useAppStore.getState();
const isBlocked = (peerId: string) => getState().blockedUserIds.includes(peerId);

/**
 * Returns functions that send to one peer, after checking whether the player may do so and can afford it. `send` and
 * `sendGift` return whether something is being sent.
 */
export function useChatSending({ peerId, navigation, onSent, launchGift, closeGifts }: SendingOptions) {
  const guestGate = useGuestGate(navigation);
  const isPicking = useRef(false);
  const calls = useRef({ onSent, launchGift, closeGifts });
  calls.current = { onSent, launchGift, closeGifts };
  const confirmation = useRef<AbortController | null>(null);
  // Close the confirmation when the player leaves the chat, because on another screen they can't see whom the gift is
  // for.
  useWhileFocused(() => () => confirmation.current?.abort(), []);

  const offerChips = useCallback(
    (title: string, text: string, buy = 'Çip al') => {
      AppAlert.alert(title, text, [
        { text: 'Tamam', style: 'cancel' },
        { text: buy, onPress: () => navigation.navigate('Shop') },
      ]);
      return false;
    },
    [navigation],
  );

  return useMemo(() => {
    const isSupport = isSupportPeer(peerId);
    const isShort = (fee: number) => !isSupport && fee > 0 && getState().user.chips < fee;

    function send(text: string): boolean {
      const message = text.trim();
      if (!message || isBlocked(peerId)) return false;
      if (!isSupport && !guestGate(undefined, GUEST_MESSAGE_TEXT)) return false;
      const fee = chatFee(getState(), 'chip_fee_message');
      if (isShort(fee)) return offerChips('Çip yetmiyor', `Bu işlem ${formatChips(fee)} çip. Bakiyen yetmiyor.`);
      getState().sendMessage(peerId, message);
      calls.current.onSent();
      return true;
    }

    async function sendPhoto(): Promise<void> {
      if (isBlocked(peerId) || isPicking.current) return;
      if (!isSupport && !guestGate(undefined, GUEST_MESSAGE_TEXT)) return;
      const fee = chatFee(getState(), 'chip_fee_image');
      if (isShort(fee)) {
        offerChips('Çip yetmiyor', `Resim göndermek ${formatChips(fee)} çip.`);
        return;
      }
      const isStillSignedIn = stillSignedInGuard();
      isPicking.current = true;
      const photo = await pickProfilePhoto({ title: 'Resim gönder', maxSize: 1280 }).finally(() => {
        isPicking.current = false;
      });
      if (!photo || !isStillSignedIn() || isBlocked(peerId)) return;
      getState().sendPhoto(peerId, photo);
      calls.current.onSent();
    }

    function confirmGift({ name, label, cost }: GiftDef, onYes: () => void) {
      confirmation.current = new AbortController();
      const { signal } = confirmation.current;
      const buttons = [
        { text: 'Vazgeç', style: 'cancel' as const },
        { text: 'Gönder', onPress: onYes },
      ];
      const text = `${name || label}, ${groupDigits(cost)} çip. Gönderilsin mi?`;
      AppAlert.alert('Hediye gönder', text, buttons, { signal, replaces: true });
    }

    function sendGift(gift: GiftDef, point?: WindowPoint, isSure = gift.cost <= MAX_ONE_TAP_COST): boolean {
      if (isBlocked(peerId)) return false;
      if (!areGiftsEnabled(getState())) {
        AppAlert.alert('Kapalı', 'Hediye özelliği şu an kapalı.');
        return false;
      }
      if (!guestGate(undefined, GUEST_GIFT_TEXT)) {
        calls.current.closeGifts();
        return false;
      }
      if (getState().user.chips < gift.cost) {
        return offerChips('Yetersiz çip', 'Bu hediye için bakiyen yetmiyor.', 'Çip Al');
      }
      if (!isSure) {
        // Once the player has confirmed, check everything again, because the chips may be gone by then.
        confirmGift(gift, () => sendGift(gift, point, true));
        return false;
      }
      calls.current.launchGift(gift, giftText(gift), point);
      giveGift(gift, peerId);
      calls.current.onSent();
      calls.current.closeGifts();
      return true;
    }

    return { send, sendPhoto, sendGift };
  }, [peerId, guestGate, offerChips]);
}
