/*
 * Takes one member into a Pişti match against bots and on to the gifts, and another to the profile
 * and its editor, saving a picture at each stop under /tmp/mine. The fixed pauses come before the
 * pictures because a screenshot captures the page as it is at that moment.
 */
import type { Journeys } from './journey';

export const decorated = true;
export const journeys: Journeys = {
  'a hasty tap on a gift throws no card': async ({ newMember }) => {
    const player = await newMember('Elif Yıldız');
    const shot = (name: string) => player.page.screenshot({ path: `/tmp/mine/${name}.png` });
    await player.tap('Tüm oyunlar');
    await player.tap('Pişti, İlk masayı sen aç');
    await player.tap('Pişti hemen oyna');
    await player.tap('Hazırım');
    await player.tap('Botlarla başla');
    await player.see('Masadan ayrıl', 20_000);
    await player.page.waitForTimeout(3000);
    await shot('pisti');
    await player.tap('Hediye gönder');
    await player.page.waitForTimeout(1000);
    await shot('gifts');
    // Nothing is tapped between the two gift pictures, so this one shows how the open screen
    // adapts to landscape.
    await player.page.setViewportSize({ width: 844, height: 390 });
    await player.page.waitForTimeout(1000);
    await shot('giftsWide');
  },
  'settings': async ({ newMember }) => {
    const player = await newMember('Elif Yıldız');
    const shot = (name: string) => player.page.screenshot({ path: `/tmp/mine/${name}.png` });
    await player.tap('Profil');
    await player.page.waitForTimeout(1000);
    await shot('profil');
    await player.tap('Profili düzenle');
    await player.page.waitForTimeout(1000);
    await shot('edit');
  },
};
