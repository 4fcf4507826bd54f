/*
 * Checks how members find each other, get matched by an equal answer, and add photos to their
 * profile. The journeys work the app by touch, but change accounts directly in the service's
 * `state` where they need a city or VIP time, so a phone shows such a change only after loading
 * again. The photo journeys share two helpers and interfere with the network, one through a proxy
 * that slows and cuts the connection, the other by holding back the upload request.
 */
import type { Journeys } from './journey';
import { startNetworkProxy } from './networkProxy';
import { Player } from './player';

/** Returns a picture as large as a camera's, which the app has to scale down. */
const takePhoto = async ({ page }: Player) => {
  // Drawing on a canvas in the page yields a real PNG without a file on disk. The data URL has its
  // Base64 content after the comma, hence the split below.
  const address = await page.evaluate(() => {
    const canvas = document.createElement('canvas');
    Object.assign(canvas, { width: 3200, height: 1600 });
    const pencil = canvas.getContext('2d')!;
    pencil.fillStyle = '#e85d4c';
    pencil.fillRect(0, 0, 3200, 1600);
    return canvas.toDataURL('image/png');
  });
  return { name: 'tatil.png', mimeType: 'image/png', buffer: Buffer.from(address.split(',')[1], 'base64') };
};

async function addFirstPhoto(player: Player, file: { name: string; mimeType: string; buffer: Buffer }) {
  await player.tap('İlk fotoğrafını ekle');
  // Start listening before the tap that opens the chooser, or the event could pass unnoticed.
  // Awaiting it here would block forever, as the tap comes next.
  const chooser = player.page.waitForEvent('filechooser');
  await player.tap('Galeri');
  await (await chooser).setFiles(file);
}

export const journeysToRepeatWithoutExtras = [
  'two players with the same answer are matched, and the first message is already drafted',
];

export const journeys: Journeys = {
  'players are found by name, city or id, in capitals or not, and a chat is one tap away': async ({
    newMember,
    state,
  }) => {
    const elif = await newMember('Elif Yıldız');
    await elif.tap('Keşfet');
    await elif.see('Kimse bulunamadı');
    // Elif leaves the list before Can joins, so that coming back has to bring him in.
    await elif.tap('Oyna');
    await newMember('Can Demir');
    await elif.tap('Keşfet');
    await elif.see('Can Demir kişisine mesaj gönder');
    // Mert has joined since the list was loaded.
    const mert = await newMember('Mert Kaya');
    await elif.type('İsim, ID veya şehir ara', 'mert');
    await elif.see('Mert Kaya kişisine mesaj gönder');
    await elif.tap('Aramayı temizle');
    const [mertsAccount] = [...state.accounts.values()].filter(({ name }) => name === 'Mert Kaya');
    mertsAccount.city = 'İstanbul';

    // The list was loaded before this change, so pull it down to refresh it. That only works once the last refresh is
    // over.
    await elif.seeNo('Yeni oyuncular keşfediliyor…');
    await elif.drag({ x: 180, y: 300 }, { x: 180, y: 560 });
    await elif.see('📍 İstanbul');
    // The city is stored with a dotted capital İ, which plain lower-casing turns into an i plus a
    // combining dot. Neither "istanbul" nor "ISTANBUL" would match that without further folding.
    // The last search uses just the first seven characters of the id.
    for (const search of ['istanbul', 'ISTANBUL', 'kaya', mertsAccount.id.slice(0, 7)]) {
      await elif.type('İsim, ID veya şehir ara', search);
      await elif.see('Mert Kaya kişisine mesaj gönder');
    }
    await elif.type('İsim, ID veya şehir ara', 'izmir');
    await elif.see('Kimse bulunamadı');
    await elif.tap('Aramayı temizle');

    // In this list, only VIPs can see the names of other VIPs.
    mertsAccount.vipUntil = Date.now() + 3_600_000;
    await elif.seeNo('Yeni oyuncular keşfediliyor…');
    await elif.drag({ x: 180, y: 300 }, { x: 180, y: 560 });
    await elif.see('M***');
    await elif.seeNo(/Mert/);
    await elif.tap("VIP'leri görmek için VIP ol");
    await elif.see("VIP'leri görmek için VIP ol.");
    await elif.tap('Vazgeç');

    await mert.reload();
    await mert.tap('Keşfet');
    await mert.tap('Elif Yıldız kişisine mesaj gönder');
    // These taps must not send a message. It would replace the ready-made ones, and "Merhaba" below would be missing.
    await mert.tapTooEarly('İyi oyunlar');
    await mert.see('Elif Yıldız');
    await mert.see('Sohbet menüsü');
    await mert.tap('Merhaba');
    await mert.see('😊 Merhaba');
  },

  'two players with the same answer are matched, and the first message is already drafted': async ({
    newMember,
    state,
  }) => {
    const [mert, elif] = [await newMember('Mert Kaya'), await newMember('Elif Yıldız')];
    const account = [...state.accounts.values()].find(({ name }) => name === 'Elif Yıldız')!;
    account.vipUntil = Date.now() + 3_600_000;
    for (const player of [mert, elif]) {
      const hint = player.find('Cevapla, seninle aynı cevabı verenlerle eşleş');
      // Takes the first button in the element right before the hint, so both players give the same
      // answer whatever today's question is.
      await player.tap(hint.locator('xpath=preceding-sibling::*[1]//button').first());
      await player.read('Tüm sonuçlar ▾');
    }
    // Mert answered before Elif did, so nobody shared his answer at that time.
    await mert.see('Henüz seninle aynı cevabı veren yok. Az sonra tekrar bak!');
    await elif.tap('🎲 Eşleş · 3 hak');
    await elif.see('AYNI CEVAP · EŞLEŞTİNİZ');
    await elif.see(/^Mert Kaya, \d+$/);
    await elif.tap('💬 Mesaj gönder');
    await elif.see('Sohbet menüsü');
    const draft = await elif.page.locator('textarea, input').last().inputValue();
    // Only the beginning is compared; what follows the opening quotation mark may vary.
    if (!draft.startsWith('Merhaba! Günün sorusuna ikimiz de “')) throw new Error(`The draft reads: ${draft}`);
  },

  'the first photo can be added after a refused file and a dropped connection, and is scaled down': async (world) => {
    // This player's traffic runs through the proxy, so it can be slowed or cut while the service
    // itself keeps running.
    const proxy = await startNetworkProxy(world.address);
    const player = await world.newMember('Elif Yıldız', proxy.address);
    await player.tap('Profil');

    // The page has been scrolled, so the close button covers the card of the chip shop. The second half of a double tap
    // must not open the shop.
    await player.tap('Lig yolculuğunu aç');
    await player.see('Rütbe yolu');
    // Measure the button while it is there: the second tap has to hit the same spot after the
    // first has closed the page.
    const closeButton = await player.boxOf('Rütbeleri kapat');
    await player.tapTwice({ x: closeButton.x + 20, y: closeButton.y + 20 });
    // Wait until anything that the second tap opened would be visible.
    await player.page.waitForTimeout(600);

    await player.tap('İlk fotoğrafını ekle');
    await player.tap('İptal');
    // Covers both failures to come, the refused file (422) and the cut connection (ERR_), and has
    // to be set before either happens.
    player.expectError(/422|ERR_/);
    // Name and type both claim a JPEG, so only the content gives the file away.
    await addFirstPhoto(player, { name: 'resim.jpg', mimeType: 'image/jpeg', buffer: Buffer.from('<html>') });
    await player.see('Sadece JPG/PNG/WebP yükleyebilirsin.');
    await player.tap('Tamam');

    const photo = await takePhoto(player);
    // The slowdown of 1500 is longer than the wait of 1000 below, so the cut comes while the
    // upload is still under way. Without it, the photo might arrive before the connection drops.
    proxy.slowDown(1500);
    await addFirstPhoto(player, photo);
    await player.page.waitForTimeout(1000);
    proxy.disconnect();
    await player.see('Fotoğraf yüklenemedi. Tekrar dene.', 30_000);
    proxy.slowDown(0);
    proxy.reconnect();
    await player.tap('Tamam');

    await addFirstPhoto(player, photo);
    await player.see('Fotoğraf: 1');
    await player.seeNo('İlk fotoğrafını ekle');
    // Only one member has joined this world, so the first account is hers.
    const [{ photos }] = [...world.state.accounts.values()];
    // Decodes the stored picture to get its real size. The 3200×1600 original must have been
    // halved to 1600×800, with its proportions kept.
    const size = await player.page.evaluate(async (address) => {
      const { width, height } = await createImageBitmap(await (await fetch(address)).blob());
      return `${width}×${height}`;
    }, proxy.address + photos[0]);
    if (size !== '1600×800') throw new Error(`The photo was sent as ${size}`);
    proxy.close();
  },
  "a photo that one window is still uploading isn't reported as failed in another one": async (world) => {
    const elif = await world.newMember('Elif Yıldız');
    // The promise's callback runs at once and replaces this empty function, so calling
    // `letThrough` later releases the upload.
    let letThrough = () => {};
    const permission = new Promise<void>((resolve) => {
      letThrough = resolve;
    });
    // Must be in place before the photo is chosen. Each gallery request then waits for the
    // permission, which keeps the upload unfinished for as long as the journey needs.
    await elif.page.route('**/v1/me/gallery', (route) => permission.then(() => route.continue()));
    await elif.tap('Profil');
    await addFirstPhoto(elif, await takePhoto(elif));
    // A new page in the same browser context shares the first window's storage, so it is the same
    // member again. It isn't created through `world`, so it has to be added to the players by
    // hand.
    const second = new Player(await elif.page.context().newPage());
    world.players.push(second);
    await second.page.goto(world.address);
    await second.seeFirstTab();
    // Looking before the poll has happened would prove nothing, as a wrong failure notice might
    // still be on its way.
    await second.waitForNoticePoll();
    await second.seeNo('Yüklenemedi');
    letThrough();
    await elif.see('Fotoğraf: 1');
  },
};
