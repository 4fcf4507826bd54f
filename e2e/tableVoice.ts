import { askCall } from './askCall';
import type { Journeys, World } from './journey';
import type { Player } from './player';

const JOIN = 'Masada sesli sohbete katıl';
const LISTENING = 'Masadakileri dinliyorsun. Konuşmak için dokun';
const TALKING = 'Sesli sohbet ayarları';
/**
 * A phone checks every eight seconds whether somebody is talking, and learns of new speakers with its next heartbeat.
 */
const SOON = 20_000;

/** Seats two players in the lobby of one Pişti table. */
async function atOneTable({ newMember }: World) {
  const elif = await newMember('Elif Yıldız');
  const mert = await newMember('Mert Kaya');
  await elif.tap('Masalar');
  await elif.tap('Yeni Masa Aç');
  await elif.tap('Pişti');
  await elif.type('Masa adı', 'Sohbet');
  await elif.tap('Masa Aç');
  await elif.see(JOIN);
  await mert.tap('Masalar');
  await mert.choose('Sohbet masasına katıl (Pişti)');
  await mert.see(JOIN);
  return { elif, mert };
}

async function switchMicrophone(player: Player) {
  await player.tap(TALKING);
  // A double tap counts as one tap.
  await player.find('Mikrofon').dblclick();
  await player.tap({ x: 10, y: 300 });
  await player.seeNo('Mikrofon');
}

export const journeys: Journeys = {
  'a player who talks in the lobby is heard there, and the voice chat continues in the match': async (world) => {
    const { elif, mert } = await atOneTable(world);
    await elif.tap(JOIN);
    await elif.see(TALKING);
    // Mert hears her without doing anything, and joins in.
    await mert.see(LISTENING, SOON);
    await mert.tap(LISTENING);
    await mert.see(TALKING);

    for (const player of [elif, mert]) await player.tap('Hazırım');
    for (const player of [elif, mert]) await player.see('Masadan ayrıl', SOON);
    // Wait for longer than the voice chat stays on after its last screen has closed.
    await elif.page.waitForTimeout(4000);
    for (const silent of [elif, mert]) {
      await switchMicrophone(silent);
      // This can only mean the other player.
      await silent.see('Konuşuyor', SOON);
      await switchMicrophone(silent);
    }
  },

  'a call interrupts the voice chat of a table, which resumes afterwards': async (world) => {
    const { elif, mert } = await atOneTable(world);
    const zeynep = await world.newMember('Zeynep Arslan');
    await elif.tap(JOIN);
    await mert.tap(LISTENING);
    for (const player of [elif, mert]) await player.see(TALKING);
    await askCall(zeynep, 'Mert Kaya', 'Sesli ara');
    await zeynep.tap('Ara');
    await mert.see('Seni sesli arıyor', 15_000);
    await mert.tap('Aç');
    await mert.see(/^0:0\d$/, 15_000);
    await mert.tap('Görüşmeyi küçült');
    await mert.see(JOIN);
    await mert.tap('Görüşmeyi kapat');
    await mert.see(LISTENING, SOON);
  },
};
