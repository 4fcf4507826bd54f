/*
 * Tests purchases through the API of a running test service: who is credited, how often, and which
 * receipts are refused. Every test gets a new service with two guests, one who pays and one who
 * may report the purchase instead. Receipts carry the buyer's id in their token, so the tests can
 * send them from either account.
 */
import { chipDeals } from '../src/economy/deals';
import { openTestService, type TestPlayer, type TestResponse, type TestService } from './testing';

let server: TestService;
let buyer: TestPlayer;
let other: TestPlayer;
beforeEach(async () => {
  server = await openTestService();
  // Both start without chips, so a balance later equals what was credited.
  [buyer, other] = [await server.guest(0), await server.guest(0)];
});
afterEach(() => server.close());

const PACK = 'pavra.chips.p1';
/** Returns a receipt as the browser's purchase dialog writes it. */
const receipt = (productId: string, { id }: { id: string }) => ({
  productId,
  purchaseToken: `local-purchase:${productId}:${id}:abc`,
});

test('a purchase that is sent ten times at once is credited once', async () => {
  const send = () => buyer.post('/shop/purchase', receipt(PACK, buyer));
  const answers = await Promise.all(Array.from({ length: 10 }, send));
  // Any of the ten requests may be the one that succeeds, so the statuses are sorted before the
  // comparison.
  expect(answers.map(({ status }) => status).sort()).toEqual([200, ...Array(9).fill(409)]);
  expect(answers.find(({ status }) => status === 409)).toMatchObject({ error: 'receipt_used' });
  expect(buyer.account).toMatchObject({ chips: 1_000_000, purchases: 1 });
  expect(await buyer.get('/shop/offer')).toMatchObject({ eligible: false, reason: 'purchased' });
});

test('the larger a package of chips, the larger the advantage that it advertises', async () => {
  const { products } = await buyer.get('/shop/packages');
  const sold = products.filter(({ vipDays }: TestResponse) => vipDays === 0);
  const packages = sold.map((one: TestResponse) => ({ ...one, amount: one.chips }));
  // A missing deal counts as 0, so the strict comparisons below fail if the middle or large
  // package advertises nothing.
  const [small, middle, large] = chipDeals(packages).deals.map((deal) => deal?.pct ?? 0);
  expect([small < middle, middle < large]).toEqual([true, true]);
});

test('a purchase is credited to the player who paid, whoever reports it', async () => {
  const yearlyReceipt = receipt('pavra.vip.sub3', buyer);
  // The first report credits the buyer, and the second finds the receipt already used. The
  // reporter gets the same answer both times, because only the buyer is told `receipt_used`.
  for (let time = 0; time < 2; time += 1) {
    const answer = await other.post('/shop/purchase', yearlyReceipt);
    expect(answer).toMatchObject({ status: 200, otherAccount: true, chips: 0, isVip: false });
  }
  expect(await buyer.get('/me')).toMatchObject({ user: { chips: 30_000_000, isVip: true } });
  expect(await buyer.post('/shop/purchase', yearlyReceipt)).toMatchObject({ status: 409, error: 'receipt_used' });
  expect(await other.get('/shop/offer')).toMatchObject({ eligible: true });
});

test("a deleted account's purchase is completed on the phone, but credited to nobody", async () => {
  const receiptOfDeleted = receipt(PACK, buyer);
  await buyer.post('/me/delete', { confirm: true });
  // The receipt of a deleted buyer isn't stored, so a repeated report must succeed just like the
  // first.
  for (let time = 0; time < 2; time += 1) {
    expect(await other.post('/shop/purchase', receiptOfDeleted)).toMatchObject({
      status: 200,
      otherAccount: true,
      chips: 0,
    });
  }
  expect(buyer.account).toMatchObject({ chips: 0, purchases: 0, deleted: true });
});

test.each([
  ['for another product', { productId: 'pavra.chips.p3' }],
  ['for an unknown product', { productId: 'constructor' }],
  ['for an unknown buyer', { purchaseToken: `local-purchase:${PACK}:nobody:abc` }],
  ['in an unknown format', { purchaseToken: 'x' }],
  ['without a token', { purchaseToken: undefined }],
])('refuses a receipt %s', async (_situation, change) => {
  // `change` comes last, so it replaces the valid field. In the first case, the product exists,
  // but the token names another one.
  const refused = await buyer.post('/shop/purchase', { ...receipt(PACK, buyer), ...change });
  expect(refused).toMatchObject({ status: 402 });
  expect(buyer.account.chips).toBe(0);
});

test("a purchase that can't be saved isn't confirmed, and is credited only once when it's sent again", async () => {
  const consoleError = jest.spyOn(console, 'error').mockImplementation(() => undefined);
  const save = jest.spyOn(server.service.store, 'save').mockRejectedValue(new Error('The disk is full'));
  const sendReceipt = () => buyer.post('/shop/purchase', receipt(PACK, buyer));
  // The first attempt already credits the chips in memory. Even so, neither attempt may report
  // success or `receipt_used` while saving fails, as the purchase could still be lost in a
  // restart.
  for (let time = 0; time < 2; time += 1) expect(await sendReceipt()).toMatchObject({ status: 500 });
  save.mockRestore();
  consoleError.mockRestore();
  expect(await sendReceipt()).toMatchObject({ status: 409, error: 'receipt_used' });
  // Three attempts were sent, but the balance is that of one package.
  expect(buyer.account.chips).toBe(1_000_000);
});
