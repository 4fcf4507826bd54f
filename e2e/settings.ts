/*
 * Runs players through the settings screens in a browser and checks what survives a reload, an
 * outage of the service or the deletion of an account. Each journey creates its own players,
 * drives them by the labels on the screen, and often proves a result by reloading and looking
 * again. Some stop and restart the service midway, which separates what the phone keeps from what
 * the service has accepted. The last journey also reads the service's state directly, because the
 * screen alone can't prove that an account and its table are gone.
 */
import type { Journeys } from './journey';
import type { Player } from './player';
import { startQuickPlay } from './stage';

async function openSettings(player: Player, row: string) {
  await player.tap('Profil');
  await player.tap('Ayarlar');
  await player.tap(row);
}

/**
 * The locator matches only a switch in the given state and is evaluated anew on each use. Clicking
 * `toggle(player, name, false)` therefore also proves that the switch was off. After the click it
 * no longer matches, so the new state needs a second locator with `true`.
 */
const toggle = (player: Player, name: string, checked: boolean) => player.page.getByRole('switch', { name, checked });

export const journeys: Journeys = {
  'a hidden age is hidden from other players, and settings survive a reload': async ({ newMember }) => {
    const mert = await newMember('Mert Kaya');
    const elif = await newMember('Elif Yıldız');
    await elif.tap('Keşfet');
    await elif.see(/^Mert Kaya, \d\d, Ankara/);

    await openSettings(mert, 'Gizlilik');
    await toggle(mert, 'Yaşı gizle', false).click();
    await toggle(mert, 'Yaşı gizle', true).waitFor();
    await mert.tap('Geri');
    await toggle(mert, 'Menü müziği', false).click();
    for (const name of ['Takip bildirimleri', 'Arama kabul et']) await toggle(mert, name, true).click();
    await mert.tap('Animasyonlar');
    await mert.tap('Hafif');
    await mert.tap('Dil');
    await mert.tap('Deutsch');
    await mert.see('Einstellungen');
    // This sentence is still Turkish after the switch to German, as are 'Ayarlar' and 'Yaşı gizle'
    // below, while 'Menümusik' and 'Privatsphäre' are translated. The labels from here on have to
    // mix both languages.
    await mert.see('Kapalıyken seni kimse arayamaz.');

    // Mert's reload discards what his app holds in memory, and Elif's makes her app load the list
    // of players again.
    for (const player of [mert, elif]) await player.reload();
    await elif.tap('Keşfet');
    // The pattern leaves no room for an age: "Mert Kaya, 31, Ankara" matched the earlier one but
    // fails here.
    await elif.see(/^Mert Kaya, Ankara/);
    await mert.tap('Profil');
    await mert.tap('Ayarlar');
    await mert.see('Hafif: süs efektleri kapalı, akıcı');
    await toggle(mert, 'Menümusik', true).waitFor();
    for (const name of ['Takip bildirimleri', 'Arama kabul et']) await toggle(mert, name, false).waitFor();
    await mert.tap('Privatsphäre');
    await toggle(mert, 'Yaşı gizle', true).waitFor();
    await mert.tap('Geri');
    await mert.tap('Abmelden');
    await mert.see('Misafir olarak devam et');
  },

  "a setting that couldn't be sent is reverted if it concerns other players, and kept otherwise": async (world) => {
    const player = await world.newPlayer();
    await openSettings(player, 'Gizlilik');
    // Wait until the screen is open, because its code comes from the service.
    await toggle(player, 'Çevrimiçi durumunu gizle', false).waitFor();
    await world.stopService();
    await toggle(player, 'Çevrimiçi durumunu gizle', false).click();
    await player.see('Ayar kaydedilemedi. Bağlantını kontrol edip tekrar dene.');
    await player.tap('Tamam');
    // The switch must fall back to off. The service never accepted the change, so others could
    // still see the status that the player believes hidden.
    await toggle(player, 'Çevrimiçi durumunu gizle', false).waitFor();

    await player.tap('Geri');
    // This setting concerns only the player's own phone, so it stays changed without the service,
    // and no error has to be dismissed.
    await toggle(player, 'Takip bildirimleri', true).click();
    await toggle(player, 'Takip bildirimleri', false).waitFor();
    await world.startService();
    await player.reload();
    await player.waitForNoticePoll();
    await player.tap('Profil');
    await player.tap('Ayarlar');
    await toggle(player, 'Takip bildirimleri', false).waitFor();
  },

  'a profile is reported as saved only once the service has it': async ({ newMember, stopService, startService }) => {
    const elif = await newMember('Elif Yıldız');
    // Announce the 422 before causing it: the service refuses the name 'Misafir Elif' below,
    // because such names are reserved for guests.
    elif.expectError(/422/);
    await openSettings(elif, 'Profili Düzenle');
    await elif.type('İsim', 'Misafir Elif');
    await elif.tap('Kaydet');
    await elif.see(/adlar misafir hesaplarına ayrıldı/);
    await elif.tap('Tamam');

    await elif.type('İsim', 'Elif Şimşek');
    await elif.type('Bio', 'Çay varsa masadayım.');
    await stopService();
    await elif.tap('Kaydet');
    await elif.see('Kaydedilemedi');
    await elif.tap('Tamam');
    await startService();
    // Nothing is typed again here, so the form must have kept the name and bio through the failed
    // attempt.
    await elif.tap('Kaydet');
    await elif.see('Profilin güncellendi.');
    await elif.tap('Tamam');
    await elif.reload();
    await openSettings(elif, 'Profili Düzenle');
    await elif.page.getByText('Çay varsa masadayım.').waitFor();

    // Unsaved changes survive a reload, but not leaving the page.
    await elif.type('Bio', 'Kahve de olur.');
    await elif.reload();
    await openSettings(elif, 'Profili Düzenle');
    await elif.page.getByText('Kahve de olur.').waitFor();
    await elif.tap('Geri');
    // 'Geri' led back to the settings, so the row can be tapped directly, without `openSettings`.
    await elif.tap('Profili Düzenle');
    await elif.page.getByText('Çay varsa masadayım.').waitFor();
  },

  'a player can open a support ticket, get an answer, write back and open another ticket': async ({ newPlayer }) => {
    const player = await newPlayer();
    // Leave a lobby open. The pill that leads back to it must cover neither the buttons nor the newest message.
    await startQuickPlay(player, 'Pişti');
    await player.tap('Lobiyi küçült');
    await openSettings(player, 'Destek');
    await player.type('Talep başlığı', 'Çipim görünmüyor');
    await player.tap('Ödeme / Çip');
    await player.type('Detaylı açıklama', 'Dün akşam aldığım çip bakiyemde yok.');
    await player.tap('Talebi gönder');
    await player.see(/panele düştü\. Yanıt burada görünür\./);
    await player.tap('Tamam');
    await player.see(/“Çipim görünmüyor” başlıklı talebini aldık/);
    await player.type('Mesaj', 'Makbuz numarası 1453.');
    await player.tap('Gönder');
    await player.see('Makbuz numarası 1453.');

    await player.reload();
    // The reload brings the open lobby back in full size, so it has to be minimised again before
    // the tabs can be reached.
    await player.tap('Lobiyi küçült');
    await openSettings(player, 'Destek');
    await player.see('Makbuz numarası 1453.');
    await player.tap('Yeni talep');
    await player.type('Talep başlığı', 'Bir önerim var');
    await player.type('Detaylı açıklama', 'Masalara müzik seçimi gelsin.');
    await player.tap('Talebi gönder');
    await player.tap('Tamam');
    const answer = await player.find(/“Bir önerim var” başlıklı talebini aldık/).elementHandle();
    // Tests the message's bottom right corner, one pixel inside its box: with `right` 300 and
    // `bottom` 500, the point is (299, 499). If the pill lies on top, or the corner is off the
    // screen, the element found there isn't part of the message. The check repeats until it holds,
    // which gives scrolling and animations time to finish.
    await player.page.waitForFunction((answer) => {
      const { right, bottom } = answer!.getBoundingClientRect();
      return answer!.contains(document.elementFromPoint(right - 1, bottom - 1));
    }, answer);
  },

  'a guest who deletes the account during a match leaves no seat behind and can start over': async (world) => {
    const { state } = world;
    const player = await world.newPlayer();
    // The service refuses what the phone still requests after the deletion.
    player.expectError(/401/);
    // Pick the account before it is deleted, and keep the object, since `guest.deleted` is read
    // from it at the end. Taking the first match works because this journey has a single player.
    const [guest] = [...state.accounts.values()].filter(({ resident }) => !resident);
    await player.tap('Tüm oyunlar');
    await player.tap('Pişti, İlk masayı sen aç');
    await player.tap('Hemen Oyna');
    await player.tap('Hazırım');
    await player.tap('Botlarla başla');
    await player.see('Masadan ayrıl', 20_000);
    await player.page.goBack();

    await openSettings(player, 'Hesabımı sil');
    await player.tap('Artık kullanmıyorum');
    await player.tap('Hesabımı kalıcı olarak sil');
    await player.tap('Evet, sil');
    await player.see('Hesabın silindi');
    await player.tap('Tamam');
    await player.seeNo(/Dön ›/);
    await player.tap('Misafir olarak devam et');
    await player.see('Doğum günü');
    if (!guest.deleted) throw new Error('The account is still there');
    // This counts the tables of the whole service, so no other player may have one open during
    // this journey.
    if (state.tables.size > 0) throw new Error("The player's table is still open");
  },
};
