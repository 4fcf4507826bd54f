import type { FastifyInstance } from 'fastify';
import { CONTENT_DEFAULTS } from '../src/core/contentDefaults';
import { BUNDLED_PRODUCTS } from '../src/economy/products';
import { requireSignIn } from './accounts';
import { credit } from './chips';
import { bodyFields } from './input';
import { isVip } from './players';
import { refuse } from './refusal';
import { hashOf } from './secrets';
import type { Service } from './service';
import type { Account } from './state';

const HOUR = 3_600_000;
const DAY = 24 * HOUR;

const PRODUCTS = BUNDLED_PRODUCTS.map((one, sort) => ({ ...one, sort, playProductId: `pavra.${one.kind}.${one.id}` }));

const offerEnd = (player: Account) => player.createdAt + CONTENT_DEFAULTS.marketing.offer.hours * HOUR;

export function shopRoutes(app: FastifyInstance, service: Service) {
  const { receipts } = service.state;

  app.get('/v1/shop/packages', () => ({ products: PRODUCTS }));

  app.get(
    '/v1/shop/offer',
    requireSignIn(service, (player) => {
      if (player.purchases > 0) return { eligible: false, remainingSec: 0, reason: 'purchased' };
      const remainingSec = Math.max(0, Math.floor((offerEnd(player) - Date.now()) / 1000));
      return { eligible: remainingSec > 0, remainingSec, ...(remainingSec === 0 && { reason: 'expired' }) };
    }),
  );

  app.post(
    '/v1/shop/purchase',
    requireSignIn(service, async (player, request) => {
      const { productId, purchaseToken } = bodyFields(request.body);
      const product = PRODUCTS.find((one) => one.playProductId === productId);
      const buyer = product && readLocalReceipt(service, product.playProductId, purchaseToken);
      if (!buyer) return refuse(402, 'purchase_refused');
      const receipt = hashOf(String(purchaseToken));
      const isNew = !receipts.has(receipt);
      // A deleted account gets nothing, but don't refuse its purchase. Otherwise the phone couldn't complete the
      // purchase, and nobody could buy the same product there again.
      if (isNew && !buyer.deleted) {
        receipts.set(receipt, buyer.id);
        buyer.purchases++;
        if (product.vipDays > 0) buyer.vipUntil = Math.max(buyer.vipUntil, Date.now()) + product.vipDays * DAY;
        credit(service, buyer, product.chips + product.bonus);
      }
      if (!isNew && buyer === player) return refuse(409, 'receipt_used');
      return { otherAccount: buyer !== player, chips: player.chips, isVip: isVip(player) };
    }),
  );
}

/**
 * Returns the buyer, whose id is in the purchase token, or null if the token isn't valid for this product. Accepts only
 * tokens from the browser's purchase dialog, because no other shop is supported.
 */
function readLocalReceipt(service: Service, productId: string, token: unknown): Account | null {
  const [shop, product, buyerId, random] = typeof token === 'string' ? token.split(':') : [];
  const buyer = service.state.accounts.get(buyerId ?? '');
  return shop === 'local-purchase' && product === productId && random && buyer ? buyer : null;
}
