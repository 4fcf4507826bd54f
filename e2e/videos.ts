/*
 * Searches for a member by the start of an id, then checks that the videos on that profile play in
 * order and stay muted from one to the next.
 */
import { residentProfileVideos } from '../service/clips/residentProfileVideos';
import type { Journeys } from './journey';

export const settings = { residents: 40 };

export const journeys: Journeys = {
  'a player can be found by the id on the profile, and the videos there play one after another': async (world) => {
    const elif = await world.newMember('Elif Yıldız');
    const { id = '' } =
      [...world.state.accounts.values()].find(
        (one) => residentProfileVideos(one.id).length === 3 && one.vipUntil === 0,
      ) ?? {};
    await elif.tap('Keşfet');
    await elif.type('İsim, ID veya şehir ara', id.slice(0, 7));
    await elif.tap(elif.find(/, \d\d/));
    await elif.tap('1. videoyu oynat');
    // The check runs in the page, so the address is passed in. A time above 0.2 seconds shows that
    // the clip really plays and has not merely loaded.
    const waitUntilPlaying = (clip: number) =>
      elif.page.waitForFunction(
        (address) =>
          [...document.querySelectorAll('video')].some((one) => one.src.endsWith(address) && one.currentTime > 0.2),
        residentProfileVideos(id)[clip],
      );
    await waitUntilPlaying(0);
    await elif.tap('Sesi kapat');
    await elif.tap('Sonraki');
    await waitUntilPlaying(1);
    // The offer to unmute shows that the second clip is still muted.
    await elif.see('Sesi aç');
    await elif.tap('Kapat');
    await elif.see('Galeri');
  },
};
