import type { FastifyInstance } from 'fastify';
import { CONTENT_DEFAULTS } from '../src/core/contentDefaults';
import { signedIn } from './accounts';
import { credit } from './chips';
import { fields } from './input';
import { isVip } from './players';
import { refuse } from './refusal';
import { hashOf } from './secrets';
import type { Service } from './service';
import type { Account } from './state';

const HOUR = 3_600_000;
const DAY = 24 * HOUR;

type Kind = 'chips' | 'offer' | 'vip';
type More = { bonus?: number; vipDays?: number; badge?: string; subtitle?: string };

const product = (kind: Kind, id: string, title: string, chips: number, price: number, more: More = {}) => ({
  id,
  kind,
  title,
  subtitle: more.subtitle ?? null,
  chips,
  bonus: more.bonus ?? 0,
  vipDays: more.vipDays ?? 0,
  price,
  currency: 'TRY',
  priceLabel: `₺${price.toFixed(2).replace('.', ',')}`,
  oldPrice: null,
  badge: more.badge ?? null,
  playProductId: `pavra.${kind}.${id}`,
});

const PRODUCTS = [
  product('offer', 'daily1', 'İlk alım fırsatı', 1_500_000, 24.99, { badge: 'İLK ALIM' }),
  product('offer', 'daily2', '3.6M fırsat paketi', 3_600_000, 49.99, { badge: 'FIRSAT' }),
  product('offer', 'daily3', '8M fırsat paketi', 8_000_000, 89.99, { badge: 'FIRSAT' }),
  product('chips', 'p1', 'Başlangıç', 1_000_000, 29.9),
  product('chips', 'p2', 'Popüler', 5_000_000, 99.9, { bonus: 500_000, badge: 'Popüler' }),
  product('chips', 'p3', 'Premium', 20_000_000, 299.9, { bonus: 4_000_000 }),
  product('vip', 'sub1', 'AYLIK ÜYELİK', 2_000_000, 39.99, { vipDays: 30, subtitle: 'HER AY' }),
  product('vip', 'sub3', 'YILLIK ÜYELİK', 30_000_000, 299.99, { vipDays: 365, subtitle: 'HER YIL' }),
].map((one, sort) => ({ ...one, sort }));

const offerEnd = (player: Account) => player.createdAt + CONTENT_DEFAULTS.marketing.offer.hours * HOUR;

export function shopRoutes(app: FastifyInstance, service: Service) {
  const { receipts } = service.state;

  app.get('/v1/shop/packages', () => ({ products: PRODUCTS }));

  app.get(
    '/v1/shop/offer',
    signedIn(service, (player) => {
      if (player.purchases > 0) return { eligible: false, remainingSec: 0, reason: 'purchased' };
      const remainingSec = Math.max(0, Math.floor((offerEnd(player) - Date.now()) / 1000));
      return { eligible: remainingSec > 0, remainingSec, ...(remainingSec === 0 && { reason: 'expired' }) };
    }),
  );

  app.post(
    '/v1/shop/purchase',
    signedIn(service, async (player, request) => {
      const { productId, purchaseToken } = fields(request.body);
      const bought = PRODUCTS.find((one) => one.playProductId === productId);
      const buyer = bought && readLocalReceipt(service, bought.playProductId, purchaseToken);
      if (!buyer) return refuse(402, 'purchase_refused');
      const receipt = hashOf(String(purchaseToken));
      const isNew = !receipts.has(receipt);
      // Of a deleted buyer nobody has anything any more, but the phone must let go of the purchase to sell the product again.
      if (isNew && !buyer.deleted) {
        receipts.set(receipt, buyer.id);
        buyer.purchases++;
        if (bought.vipDays > 0) buyer.vipUntil = Math.max(buyer.vipUntil, Date.now()) + bought.vipDays * DAY;
        credit(service, buyer, bought.chips + bought.bonus);
      }
      // The phone lets go of its purchase with either answer. When this fails it hears of a failure, and brings it again.
      await service.store.save();
      if (!isNew && buyer === player) return refuse(409, 'receipt_used');
      return { otherAccount: buyer !== player, chips: player.chips, isVip: isVip(player) };
    }),
  );
}

/** Who has paid: the browser's purchase dialog writes it into its token, beside the product. No other shop is known here. */
function readLocalReceipt(service: Service, productId: string, token: unknown): Account | null {
  const [shop, product, buyerId, random] = typeof token === 'string' ? token.split(':') : [];
  const buyer = service.state.accounts.get(buyerId ?? '');
  return shop === 'local-purchase' && product === productId && random && buyer ? buyer : null;
}
