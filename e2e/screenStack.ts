import type { Journeys } from './journey';
import { LOBBY_TIMEOUT_MS, sitDownAtPisti } from './lobby';
import type { Player } from './player';
import { createNewTable, findJoinTableButton } from './tables';

/**
 * Makes a choice in a dialog and leaves the screen 60 ms later. Then keeps the page busy for 200 ms, so that everything
 * due in that time is late, as on a busy phone.
 */
async function closeAndLeave(player: Player, choice: string) {
  const buttons = await Promise.all([choice, 'Geri'].map((label) => player.find(label).elementHandle()));
  await player.page.evaluate(async ([choice, back]) => {
    (choice as HTMLElement).click();
    await new Promise((resolve) => setTimeout(resolve, 60));
    (back as HTMLElement).click();
    for (const end = performance.now() + 200; performance.now() < end; );
  }, buttons);
}

export const journeys: Journeys = {
  'a match opens on top of any other screen': async ({ newPlayer }) => {
    const [ayse, can] = [await newPlayer(), await newPlayer()];
    await sitDownAtPisti(ayse, can);
    await ayse.tap('Hazırım');
    await ayse.tap('Lobiyi küçült');
    await ayse.tap('Profil');
    await ayse.tap('Lig yolculuğunu aç');
    await ayse.see('Tüm rütbeler, tek sayfada');
    await can.tap('Hazırım');
    await ayse.see('Masadan ayrıl', LOBBY_TIMEOUT_MS);
    // Only the topmost element can be tapped.
    await ayse.find('Masadan ayrıl').click({ timeout: 5000 });
    await ayse.see('Masadan ayrılıyor musun?');
    // None of the screens that the match has covered is left in the history.
    await ayse.tap('Ayrıl');
    // The back button still belongs to the dialog while it fades out.
    await ayse.seeNo('Masadan ayrılıyor musun?');
    await ayse.seeFirstTab();
    await ayse.page.goBack();
    await ayse.page.waitForURL('about:blank');
  },

  'lifting a finger that was down before a dialog appeared presses nothing in it': async ({ newPlayer }) => {
    const player = await newPlayer();
    await player.tap('Profil');
    const signOut = player.find('Çıkış yap');
    await signOut.click();
    const { x, y, width, height } = await player.boxOf('Yine de çık');
    await player.tap('Vazgeç');
    await player.seeNo('Yine de çık');
    const place = { x: x + width / 2, y: y + height / 2 };
    const openDialog = async () => {
      await signOut.evaluate((button) => (button as HTMLElement).click());
      await player.see('Yine de çık');
      // Wait until the dialog accepts taps.
      await player.page.waitForTimeout(500);
    };
    await player.drag(place, place, { steps: 1, hold: openDialog });
    await player.tap('Vazgeç');
    await player.seeNo('Yine de çık');
    await player.see('Çıkış yap');
  },

  'the back button closes what is on top, then leaves the screen, and never does nothing': async (world) => {
    const [ayse, can] = [await world.newPlayer(), await world.newPlayer()];
    await createNewTable(ayse, 'Pişti', 'balıkçı42');
    const { page } = can;
    /**
     * Waits half a second, then goes back. When a dialog closes, the app itself goes back by one history entry a moment
     * later. If both happened at once, they would lead to the same entry and count as one step.
     */
    const goBackLater = async () => {
      await page.waitForTimeout(500);
      await page.goBack();
    };
    await can.tap('Masalar');
    await can.choose(findJoinTableButton(can, 'Pişti, şifreli'));
    await can.tap('Katıl');
    await can.see('Şifre gerekli.');
    await page.goBack();
    await can.seeNo('Şifre gerekli.');
    await can.see('Özel oda şifresi');
    await goBackLater();
    await can.seeNo('Özel oda şifresi');

    // The back button also works at the first press if a dialog was closed without it, or if the page was reloaded
    // while a dialog was open.
    await can.choose(findJoinTableButton(can, 'Pişti, şifreli'));
    await can.tap('İptal');
    await can.seeNo('Özel oda şifresi');
    await goBackLater();
    await can.seeFirstTab();
    await can.tap('Profil');
    await can.tap('Lig yolculuğunu aç');
    await can.reload();
    await can.tap('Profil');
    await can.tap('Ayarlar');
    await can.tap('Dil');
    await can.see('Dil seç');
    await page.goBack();
    await can.seeNo('Dil seç');
    await goBackLater();
    await can.see('Çıkış yap');

    await can.tap('Ayarlar');
    await can.tap('Dil');
    await closeAndLeave(can, 'Türkçe');
    await page.waitForURL(/Profil/);
    await can.see('Çıkış yap');
    // The player's own card in the settings returns to the profile tab. It must not open the profile a second time.
    await can.tap('Ayarlar');
    await can.tap(can.find(/ · Seviye 1 · /));
    await can.see('Çıkış yap');
    await page.goBack();
    await can.seeFirstTab();
    await page.goBack();
    await page.waitForURL('about:blank');
  },

  'the back button never returns to a screen of a player who has signed out': async ({ newMember }) => {
    const player = await newMember('Elif Yıldız');
    const { page } = player;
    const signOut = async () => {
      await player.tap('Profil');
      await player.tap('Ayarlar');
      await player.tap('Çıkış Yap');
      await player.see('Google ile giriş');
    };
    await signOut();
    await player.tap('Google ile giriş');
    await player.tap(player.find(/Elif Yıldız/));
    await player.tap('Profil');
    await page.waitForURL(/Profil/);
    await page.goBack();
    await player.seeFirstTab();
    await signOut();
    await page.goBack();
    await page.waitForURL('about:blank');
  },
};
