/*
 * Takes photos through upload, approval, deletion and use as the profile photo, and compares what
 * the phone shows with the account in the service's state. The journey keeps one reference to that
 * account, reads its photos between the steps and finally overwrites them to reach the limit.
 */
import { join } from 'node:path';
import type { Journeys } from './journey';
import type { Player } from './player';

/**
 * Long enough to see a waiting photo and delete it, and well below the 20 seconds that the journey
 * waits for an approval.
 */
export const settings = { approvalMs: 5000 };

const photoPath = (number: number) => join(__dirname, `../src/assets/avatars/f${number}.webp`);

async function addPhoto(player: Player, number: number) {
  await player.tap('Fotoğraf ekle');
  // Start waiting before the tap, because the event could otherwise fire before anyone listens.
  const chooser = player.page.waitForEvent('filechooser');
  await player.tap('Galeri');
  await (await chooser).setFiles(photoPath(number));
}

export const journeys: Journeys = {
  'photos wait for approval, can be deleted or become the profile photo, and are limited to 24': async ({
    newMember,
    state,
  }) => {
    const elif = await newMember('Elif Yıldız');
    elif.expectError(/409/);
    const account = [...state.accounts.values()].find(({ name }) => name === 'Elif Yıldız')!;
    await elif.tap('Profil');
    await elif.tap('Fotoğraf');
    await elif.see('Henüz fotoğraf yok — yukarıdan ekle');

    await addPhoto(elif, 1);
    await elif.see('Onay bekliyor');
    await elif.tap('Fotoğrafı sil');
    await elif.tap('Sil');
    await elif.see('Henüz fotoğraf yok — yukarıdan ekle');

    await addPhoto(elif, 2);
    await elif.see('Onay bekliyor');
    await elif.seeNo('Onay bekliyor', 20_000);
    // Two photos were uploaded and the first was deleted, so exactly one may be left.
    if (account.photos.length !== 1) throw new Error(`${account.photos.length} photos instead of one`);

    await elif.tap('Fotoğrafı aç');
    await elif.tap('Profil yap');
    await elif.tap('Yap');
    await elif.see(/profil fotoğrafı olarak incelenecek/);
    await elif.tap('Tamam');
    // The photo isn't lost. The gallery just doesn't repeat the profile photo, which is shown elsewhere.
    await elif.see('Henüz fotoğraf yok — yukarıdan ekle', 20_000);
    if (account.avatarUrl !== account.photos[0]) throw new Error("The chosen photo isn't the profile photo");

    // Fills the gallery from `/media/f0.webp` to `/media/f23.webp` without 24 uploads, so the next
    // photo would be the 25th.
    account.photos = Array.from({ length: 24 }, (_, number) => `/media/f${number % 24}.webp`);
    await addPhoto(elif, 3);
    await elif.see('Galeri dolu (en fazla 24 fotoğraf).');
  },
};
