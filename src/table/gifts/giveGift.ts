import { useAppStore } from '../../core/store';
import { type GiftDef, giftText } from './gifts';

/**
 * Pays for a gift and sends it. Even at a table it is sent as a private message, so a chat with the receiver must
 * exist.
 */
export function giveGift(gift: GiftDef, receiverId: string): void {
  const { addChips, sendMessage } = useAppStore.getState();
  addChips(-gift.cost);
  sendMessage(receiverId, giftText(gift), 'gift', { id: gift.id, cost: gift.cost });
}
