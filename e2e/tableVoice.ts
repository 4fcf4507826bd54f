import type { Journeys, JourneyWorld } from './journey';
import { openCallDialog } from './openCallDialog';
import type { Player } from './player';

const JOIN_BUTTON = 'Masada sesli sohbete katıl';
const LISTENING_BUTTON = 'Masadakileri dinliyorsun. Konuşmak için dokun';
const TALKING_BUTTON = 'Sesli sohbet ayarları';
/**
 * Milliseconds to wait for a change at the table. Before a phone joins the voice chat, it checks only every eight
 * seconds whether somebody is talking there.
 */
const TIMEOUT_MS = 20_000;

/** Seats two players in the lobby of one Pişti table. */
async function atOneTable({ newMember }: JourneyWorld) {
  const elif = await newMember('Elif Yıldız');
  const mert = await newMember('Mert Kaya');
  await elif.tap('Masalar');
  await elif.tap('Yeni Masa Aç');
  await elif.tap('Pişti');
  await elif.type('Masa adı', 'Sohbet');
  await elif.tap('Masa Aç');
  await elif.see(JOIN_BUTTON);
  await mert.tap('Masalar');
  await mert.choose('Sohbet masasına katıl (Pişti)');
  await mert.see(JOIN_BUTTON);
  return { elif, mert };
}

async function switchMicrophone(player: Player) {
  await player.tap(TALKING_BUTTON);
  // A double tap counts as one tap.
  await player.find('Mikrofon').dblclick();
  await player.tap({ x: 10, y: 300 });
  await player.seeNo('Mikrofon');
}

export const journeys: Journeys = {
  'a player who talks in the lobby is heard there, and the voice chat continues in the match': async (world) => {
    const { elif, mert } = await atOneTable(world);
    await elif.tap(JOIN_BUTTON);
    await elif.see(TALKING_BUTTON);
    // Mert hears her without doing anything, and joins in.
    await mert.see(LISTENING_BUTTON, TIMEOUT_MS);
    await mert.tap(LISTENING_BUTTON);
    await mert.see(TALKING_BUTTON);

    for (const player of [elif, mert]) await player.tap('Hazırım');
    for (const player of [elif, mert]) await player.see('Masadan ayrıl', TIMEOUT_MS);
    // Check that the match keeps the lobby's voice chat open. Without the match, the voice chat would end 2.5 seconds
    // after the lobby's screen has closed, so wait for longer than that.
    await elif.page.waitForTimeout(4000);
    for (const listener of [elif, mert]) {
      await switchMicrophone(listener);
      // The listener's own microphone is off now, so "Konuşuyor" (talking) can only mean the other player.
      await listener.see('Konuşuyor', TIMEOUT_MS);
      await switchMicrophone(listener);
    }
  },

  'a call interrupts the voice chat of a table, which resumes afterwards': async (world) => {
    const { elif, mert } = await atOneTable(world);
    const zeynep = await world.newMember('Zeynep Arslan');
    await elif.tap(JOIN_BUTTON);
    await mert.tap(LISTENING_BUTTON);
    for (const player of [elif, mert]) await player.see(TALKING_BUTTON);
    await openCallDialog(zeynep, 'Mert Kaya', 'Sesli ara');
    await zeynep.tap('Ara');
    await mert.see('Seni sesli arıyor', 15_000);
    await mert.tap('Aç');
    await mert.see(/^0:0\d$/, 15_000);
    await mert.tap('Görüşmeyi küçült');
    await mert.see(JOIN_BUTTON);
    await mert.tap('Görüşmeyi kapat');
    await mert.see(LISTENING_BUTTON, TIMEOUT_MS);
  },
};
