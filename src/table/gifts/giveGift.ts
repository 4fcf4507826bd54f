import { useAppStore } from '../../core/store';
import { type GiftDef, giftText } from './gifts';

/**
 * Pays for a gift and sends it as a private message, even at a table. Call it only if a chat with the receiver exists.
 * Otherwise the gift may not be sent, and the price is then refunded.
 */
export function giveGift(gift: GiftDef, receiverId: string): void {
  const { addChips, sendMessage } = useAppStore.getState();
  addChips(-gift.cost);
  sendMessage(receiverId, giftText(gift), 'gift', { id: gift.id, cost: gift.cost });
}
