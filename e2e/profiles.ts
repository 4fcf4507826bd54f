/*
 * Plays three journeys with two players, Mert and Elif, whose windows share one service, so a step
 * on one phone changes what the other shows. Steps run strictly in turn, and waiting for a text
 * often confirms that an action has arrived before the other player relies on it. A journey fails
 * when an expected text doesn't appear, or when the stored report is wrong.
 */
import type { Journeys } from './journey';
import { sitDownAtPisti } from './lobby';
import { startQuickPlay } from './stage';

export const journeys: Journeys = {
  'a follower who is reported and blocked can no longer find the other player': async (world) => {
    const elif = await world.newMember('Elif Yıldız');
    const mert = await world.newMember('Mert Kaya');
    await mert.tap('Keşfet');
    await mert.tap(mert.find(/^Elif Yıldız, \d/));
    await mert.tap('Takip Et');
    // The changed button confirms the follow, which Elif's count of one follower depends on.
    await mert.see('Takibi bırak');

    await elif.tap('Profil');
    await elif.tap('Profiline bakanları gör');
    await elif.see('kişi son 30 günde profiline baktı');
    await elif.see('***');
    await elif.tap('Geri');
    await elif.tap('Takipçi: 1');
    await elif.tap('Mert Kaya');
    await elif.tap('Diğer seçenekler');
    await elif.tap('Şikayet Et');
    await elif.tap('Hile');
    await elif.tap('Gönder');
    await elif.tap('Hayır');
    await elif.tap('Diğer seçenekler');
    await elif.see('Daha önce şikayet ettin');
    await elif.tap('Engelle');
    // Patterns apply only to errors logged after this call, so it has to come before the tap that
    // causes them.
    mert.expectError(/404/);
    await elif.tap('Evet, Engelle');
    await elif.see('Henüz takipçin yok');

    // Mert's phone still has Elif's profile open.
    await mert.see('Profil bulunamadı');
    await mert.tap('Geri');
    await mert.see('Keşfet');
    await mert.seeNo(/^Elif Yıldız, \d/);
    // Reads the service's own state, because no screen here shows the category. Without a report,
    // `report` is undefined and the check below throws too.
    const [report] = world.state.reports;
    if (report?.category !== 'cheating' || report.context !== 'profile') throw new Error('The report did not arrive');
  },

  'blocking a player in the same waiting room gives up the seat and says why, while the other one only sees a departure':
    async (world) => {
      const [mert, elif] = [await world.newMember('Mert Kaya'), await world.newMember('Elif Yıldız')];
      await sitDownAtPisti(mert, elif);
      await elif.tap('Lobiyi küçült');
      await elif.tap('Keşfet');
      await elif.tap(elif.find(/^Mert Kaya, \d/));
      await elif.tap('Diğer seçenekler');
      await elif.tap('Engelle');
      // Matches 403 as well as 404.
      elif.expectError(/40[34]/);
      await elif.tap('Evet, Engelle');
      await elif.see(/^Oturduğun masada engellediğin biri var/);
      await mert.see('Elif Yıldız masadan çıktı');
      await elif.tap('Tamam');
      await elif.seeNo(/^Mert Kaya, \d/);
    },

  'going back from a profile that was opened over a lobby returns to the lobby': async (world) => {
    const mert = await world.newMember('Mert Kaya');
    await startQuickPlay(mert, 'Pişti');
    await mert.see('2 kişi olunca başlar · 1/2');
    const elif = await world.newMember('Elif Yıldız');
    await elif.tap('Keşfet');
    await elif.tap(elif.find(/^Mert Kaya, \d/));
    // Wait for the first poll. The notices that it finds count as old and raise no toast.
    await mert.waitForNoticePoll();
    await elif.tap('Takip Et');
    await mert.tap(mert.find(/Elif Yıldız seni takip etmeye başladı/));
    await mert.see('Diğer seçenekler');
    await mert.tap('Geri');
    await mert.see('2 kişi olunca başlar · 1/2');
    // This button belongs to a minimised lobby, so its absence shows that the lobby itself is open
    // again.
    await mert.seeNo('Lobiye dön');
  },
};
