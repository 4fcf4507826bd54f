/*
 * Two journeys in which one guest reports and blocks another, first in a waiting room and then
 * during a game. Both seat the pair with `sitDownAtPisti` and share `reportAndBlock`, which needs
 * the list of reasons to be opened first. The waiting room gets there with a tap on the face, the
 * running game through the gift button.
 */
import type { Journeys } from './journey';
import { makeBothReady, sitDownAtPisti } from './lobby';
import type { Player } from './player';

export { settings } from './lobby';

/** Taps the other player's face in a waiting room. */
async function tapFace(player: Player) {
  // The lookahead skips labels that begin with “Sen” (you), so a label such as “Can, bekliyor”
  // matches but the player's own doesn't.
  const face = player.page.getByLabel(/^(?!Sen).+, (hazır|bekliyor)$/).filter({ visible: true });
  // The face of a player who has just sat down ignores taps at first.
  await player.page.waitForTimeout(500);
  const box = (await face.first().boundingBox())!;
  await player.tap({ x: box.x + box.width / 2, y: box.y + 20 });
}

async function reportAndBlock(player: Player) {
  await player.read('Neden şikayet ediyorsun?');
  await player.tap('Hakaret veya taciz');
  await player.tap('Gönder');
  // The offer to block follows the sent report, so these steps can't be swapped.
  await player.read('Engelle');
  await player.tap('Engelle');
}

export const journeys: Journeys = {
  'a guest can report and block a player in a waiting room, who then loses the seat': async ({ newPlayer, state }) => {
    const [ayse, can] = [await newPlayer(), await newPlayer()];
    await sitDownAtPisti(ayse, can);
    // The service refuses the blocked player's requests for the table and its chat.
    can.expectError(/40[34]/);
    await tapFace(ayse);
    await reportAndBlock(ayse);
    await ayse.see('2 kişi olunca başlar · 1/2');
    await can.see('Masa kapandı');
    // Exactly one report must be stored, so one that is sent twice fails as well.
    if (state.reports.length !== 1) throw new Error('The report has not arrived');
  },

  'a guest can report and block a player at a table, and gets no more messages from them': async (world) => {
    const [ayse, can] = [await world.newPlayer(), await world.newPlayer()];
    await sitDownAtPisti(ayse, can);
    await makeBothReady(ayse, can);
    for (const player of [ayse, can]) await player.see('Masadan ayrıl');
    const say = async (text: string) => {
      await can.tap('Masaya yaz');
      await can.type('Masaya yaz…', text);
      await can.tap('Gönder');
    };
    await say('Seni yine buldum');
    // Proves that messages get through before the block. Otherwise their absence later would mean
    // nothing.
    await ayse.see(/Seni yine buldum/);
    await ayse.tap('Hediye gönder');
    await ayse.read('Şikayet et');
    await ayse.tap('Şikayet et');
    await reportAndBlock(ayse);
    await say('Kaçamazsın');
    // The sender sees the message, so it was really written. The wait then gives it three seconds
    // to turn up at the other player.
    await can.see(/Kaçamazsın/);
    await ayse.page.waitForTimeout(3000);
    if (await ayse.find(/Kaçamazsın/).isVisible()) throw new Error("A blocked player's message is still visible");
  },
};
