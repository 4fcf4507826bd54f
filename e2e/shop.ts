/*
 * Buys chips and memberships in the app's shop and checks that every payment is credited exactly
 * once, to the right account. The journeys share a pattern: `openShop` gets past the first offer,
 * `buy` goes through the payment, the screen must then show the outcome, and `expectChips`
 * compares the balance that the service holds. Between these steps they cause trouble, such as
 * double taps, a stopped service, lost responses, a change of player or a second window. New
 * accounts start with 100,000 chips, so each expected total is that amount plus what was bought.
 */
import type { Route } from 'playwright-core';
import type { Journeys, JourneyWorld } from './journey';
import { openCallDialog } from './openCallDialog';
import { Player } from './player';
import { signIn } from './signIn';
import { startQuickPlay } from './stage';

/**
 * The leading `**` matches any origin, so the pattern fits whatever address the service has.
 */
const PURCHASE = '**/v1/shop/purchase';
const BUYER = 'Elif Yıldız';

/** Opens the shop. If it begins with the first-purchase offer, skips the offer. */
async function openShop(player: Player) {
  await player.tap(player.find(/çip, çip al$/));
  // Wait for either heading first, because `isVisible` below answers at once. Asked too early, it
  // would say no, and an offer that appears a moment later would block the way to the chip packs.
  await player.see(/^(SINIRLI SÜRE|Çip paketleri)$/);
  if (await player.find('SINIRLI SÜRE').isVisible()) await player.tap('Şimdilik geç');
  await player.see('Çip paketleri');
}

/** Buys a product. Taps the app's buttons twice, as happens by accident. */
async function buy(player: Player, product: string, paymentChoice = 'Satın al') {
  // The product name becomes part of a regular expression, so characters such as `+` or `(` in it
  // would need escaping.
  await player.find(new RegExp(`^${product} satın al`)).dblclick();
  await player.see('Ödenecek tutar');
  await player.find('Satın almayı onayla').dblclick();
  await player.see('Satın alma denemesi');
  // Returns right after this tap, without waiting for an outcome. That lets callers check a
  // success, a pending payment or an outage.
  await player.tap(paymentChoice);
}

/**
 * Reads the service's state once and doesn't wait, so call it after the screen has shown the
 * outcome. Accounts that aren't listed in `expected` are ignored, and a listed name without an
 * account fails, because its amount is undefined.
 */
function expectChips({ state }: JourneyWorld, expected: Record<string, number>) {
  const chips = Object.fromEntries([...state.accounts.values()].map((one) => [one.name, one.chips]));
  for (const [name, amount] of Object.entries(expected)) {
    if (chips[name] !== amount) throw new Error(`${name} has ${chips[name]} chips instead of ${amount}`);
  }
}

async function signOut(player: Player) {
  await player.tap('Profil');
  await player.tap('Çıkış yap');
  await player.see('Hesabından çıkış yapılsın mı?');
  // The button that confirms differs from the one above only in its capital "Y".
  await player.tap('Çıkış Yap');
}

export const journeys: Journeys = {
  'double taps buy the first offer only once, and it is over after that': async (world) => {
    const [player, tablet] = [await world.newMember(BUYER), await world.newMember(BUYER)];
    // Both devices open the offer before either buys it. The tablet is thus left with an offer
    // that is used up elsewhere, and the service has to refuse it.
    for (const phone of [player, tablet]) {
      await openShop(phone);
      await phone.tap('İlk alım teklifini aç');
    }
    await player.see(/^Teklifin bitmesine 5 saat \d+ dakika \d+ saniye kaldı$/);
    await buy(player, 'İlk alım fırsatı');
    await player.see('Çiplerin hesabına eklendi!');
    await player.see('1.6M');
    await player.see('Çip paketleri');
    await player.seeNo('İlk alım teklifini aç');
    // 100,000 + 1,500,000. If the double taps had bought the offer twice, this would be 3,100,000.
    expectChips(world, { [BUYER]: 1_600_000 });
    await tablet.tap(tablet.find(/^İlk alım fırsatı satın al/));
    await tablet.tap('Satın almayı onayla');
    await tablet.see('İlk alım teklifinin süresi doldu.');
    await player.seeNo('Çiplerin hesabına eklendi!');

    await player.tap(player.find(/^Başlangıç satın al/));
    await player.tap('Satın almaktan vazgeç');
    await player.tap(player.find(/^Başlangıç satın al/));
    await player.see('Ödenecek tutar');
    await player.tap('Satın almayı onayla');
    // This cancels one step later than before, when the purchase is confirmed but not yet paid.
    await player.tap(player.page.locator('dialog').getByText('Vazgeç'));
    await player.seeNo('Ödenecek tutar');
    expectChips(world, { [BUYER]: 1_600_000 });
  },

  'the first offer can be skipped while a pill leads back to a waiting room': async ({ newMember }) => {
    const player = await newMember(BUYER);
    await startQuickPlay(player, 'Pişti');
    await player.tap('Lobiyi küçült');
    // Doesn't use `openShop`, which would also pass if the offer never appeared.
    await player.tap(player.find(/çip, çip al$/));
    await player.see('SINIRLI SÜRE');
    await player.tap('Şimdilik geç');
    await player.see('Çip paketleri');
  },

  'a membership can be chosen and bought, and its page leads back to the chips': async (world) => {
    const player = await world.newMember(BUYER);
    await openShop(player);
    await player.tap('VIP üyelik sayfasını aç');
    await player.see('YILLIK PLAN');
    await player.see('Haftası ₺5,77 · %37 tasarruf');
    await player.tap('Haftalık plan');
    await player.see('Haftalık plan yakında');
    await player.tap('Aylık plan');
    await buy(player, 'AYLIK ÜYELİK');
    await player.see('Üyeliğin etkinleştirildi. Çiplerin hesabında!');
    await player.see('Üyeliğini uzat · ₺39,99');
    await player.tap(player.find(/çip, mağaza$/));
    await player.see('VIP üyeliğin aktif');
    await player.tap('Geri Yükle');
    await player.see('VIP üyeliğin ve çip bakiyen geri yüklendi.');
    await player.tap('Mağazayı kapat');
    await player.seeFirstTab();
    // 100,000 + 2,000,000 for the membership. Restoring purchases must not add the chips again.
    expectChips(world, { [BUYER]: 2_100_000 });
  },

  'chips paid for while the service is down are credited later, even if the app is closed': async (world) => {
    const player = await world.newMember(BUYER);
    await openShop(player);
    await world.stopService();
    await buy(player, 'Başlangıç');
    await player.see('Ödemen alındı. Bağlantı gelince çiplerin hesabına eklenecek.', 30_000);
    await world.startService();
    await player.see('1.1M', 60_000);
    expectChips(world, { [BUYER]: 1_100_000 });

    // The app itself is closed during the next purchase.
    await world.stopService();
    await buy(player, 'Başlangıç');
    await player.see('Satın alınıyor…');
    await player.waitForHistory();
    // Leaving for a blank page ends the app, so nothing in its memory can complete the purchase.
    // It has to pick up the payment again on the next start.
    await player.page.goto('about:blank');
    await world.startService();
    await player.page.goto(world.address);
    await player.see('2.1M', 60_000);
    // 100,000 + 2 × 1,000,000. A higher amount would mean that the restart credited a purchase
    // again.
    expectChips(world, { [BUYER]: 2_100_000 });
  },

  'a purchase whose response gets lost is credited once and reported as successful': async (world) => {
    const player = await world.newMember(BUYER);
    player.expectError(/ERR_FAILED|409/);
    await openShop(player);
    // `fetch` lets the request reach the service, which credits the chips, and `abort` then makes
    // it look failed to the app.
    const loseResponse = async (route: Route) => {
      await route.fetch();
      await route.abort();
    };
    // Only the first request loses its response, so the app's next attempt gets an answer.
    // Crediting both would give 11,100,000 instead of 5,600,000.
    await player.page.route(PURCHASE, loseResponse, { times: 1 });
    await buy(player, 'Popüler');
    await player.see('Çiplerin hesabına eklendi!', 30_000);
    await player.see('5.6M');
    expectChips(world, { [BUYER]: 5_600_000 });
  },

  'a pending payment is credited once it is approved, even if the player has left the shop': async (world) => {
    const player = await world.newMember(BUYER);
    await openShop(player);
    await buy(player, 'Başlangıç', 'Nakit öde, 10 saniye sonra onaylansın');
    await player.see('Ödemen onay bekliyor. Onaylanınca çiplerin hesabına eklenecek.');
    expectChips(world, { [BUYER]: 100_000 });
    await player.tap('Mağazayı kapat');
    await player.see('1.1M', 30_000);
    expectChips(world, { [BUYER]: 1_100_000 });
  },

  'a purchase is never credited to the next player on the same phone': async (world) => {
    const player = await world.newMember(BUYER);
    player.expectError(/ERR_FAILED/);
    await openShop(player);
    // Unlike a lost response, these requests never reach the service, so the purchase is still
    // open when the player signs out.
    await player.page.route(PURCHASE, (route) => route.abort());
    await buy(player, 'Başlangıç');
    await player.see('Ödemen alındı. Bağlantı gelince çiplerin hesabına eklenecek.', 30_000);
    await player.tap('Mağazayı kapat');
    await signOut(player);
    // Let requests through only after the sign-out. Earlier, the purchase could be credited while
    // its buyer was still signed in.
    await player.page.unroute(PURCHASE);

    // Removes only this key, so anything else the phone has stored is still there when Mert signs
    // in.
    await player.page.evaluate(() => localStorage.removeItem('okey_app_prefs_v1'));
    await player.waitForHistory();
    await player.page.goto(world.address);
    // Start listening before signing in, because the request may be sent, and answered, before
    // `signIn` is done.
    const [response] = await Promise.all([
      player.page.waitForResponse(PURCHASE, { timeout: 90_000 }),
      signIn(player, 'Mert Kaya'),
    ]);
    const result = await response.json();
    if (result.otherAccount !== true) throw new Error(`The service returned ${JSON.stringify(result)}`);
    await player.see('100K');
    expectChips(world, { [BUYER]: 1_100_000, 'Mert Kaya': 100_000 });
  },

  'a purchase is credited once and shown in both windows of its player': async (world) => {
    const first = await world.newMember(BUYER);
    // A page in the same browser context shares storage and sign-in with the first, like a second
    // window of one browser.
    const second = new Player(await first.page.context().newPage());
    world.players.push(second);
    for (const player of [first, second]) player.expectError(/409/);
    await second.page.goto(world.address);
    await second.see('100K');
    // A new window doesn't notice purchases in other windows at first.
    await second.page.waitForTimeout(2000);
    await openShop(first);
    await buy(first, 'Başlangıç');
    await first.see('Çiplerin hesabına eklendi!');
    await first.see('1.1M');
    // Without the browser's `storage` event, this could take half a minute.
    await second.see('1.1M', 10_000);
    expectChips(world, { [BUYER]: 1_100_000 });
  },

  'a guest is asked to sign in before buying, and pays nothing': async (world) => {
    const player = await world.newPlayer();
    await openShop(player);
    await player.see('Misafir hesapla satın alma yapılamaz');
    await player.tap(player.find(/^Başlangıç satın al/));
    await player.see(/^Satın almak için Google ya da Facebook ile giriş yap\./);
  },

  "the back button doesn't close the chip shop over a call during a purchase": async (world) => {
    const mert = await world.newMember('Mert Kaya');
    const elif = await world.newMember(BUYER);
    await openCallDialog(elif, 'Mert Kaya', 'Sesli ara');
    await elif.tap('Ara');
    await mert.tap(mert.find('Aç'));
    await elif.see(/^0:0\d$/, 15_000);
    await elif.find(/^Çip al/).dblclick();
    await elif.see('Görüşmeye devam et');

    let letThrough = () => {};
    // The promise runs its callback immediately, so `letThrough` is the real resolver long before
    // it is called. Until then, the purchase request stays held and the shop keeps showing that it
    // is buying.
    const permission = new Promise<void>((resolve) => {
      letThrough = resolve;
    });
    await elif.page.route(PURCHASE, (route) => permission.then(() => route.continue()));
    await buy(elif, 'Başlangıç');
    await elif.see('Satın alınıyor…');
    // Press more than once, because Chromium may let a page refuse the first Escape on a dialog,
    // yet close it on the next.
    for (let press = 0; press < 3; press += 1) await elif.page.keyboard.press('Escape');
    await elif.see('Satın alınıyor…');
    letThrough();
    await elif.see('Çiplerin hesabına eklendi');
    await elif.see('Görüşmen kesintisiz devam ediyor.');
    await elif.seeNo('Görüşmen kesintisiz devam ediyor.');
    // The call's timer shows again, so the call has survived. The pattern only fits the first
    // minute, from 0:00 to 0:59.
    await elif.see(/^0:\d\d$/);
    if ([...world.state.accounts.values()].every(({ chips }) => chips < 1_000_000))
      throw new Error('No chips were credited');
  },
};
