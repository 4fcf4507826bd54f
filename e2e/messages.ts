/*
 * Follows messages from Mert to Elif through the places where she can meet them: toasts, the chat
 * list and the notices. `openNewChat` leaves Mert in the open chat, so a journey can send another
 * message at any moment with `write` while it moves Elif through the app. Checks that something
 * stays away first wait for a notice poll, because the next poll could bring it back.
 */
import type { ServiceSettings } from '../service/settings';
import type { Journeys, JourneyWorld } from './journey';
import type { Player } from './player';

export const settings: Partial<ServiceSettings> = { residents: 12 };

/** Signs in Elif as `ayse` and Mert as `can`, who don't know each other yet, and opens Mert's chat with Elif. */
async function openNewChat(world: JourneyWorld) {
  const ayse = await world.newMember('Elif Yıldız');
  const can = await world.newMember('Mert Kaya');
  await can.tap('Keşfet');
  // Typed without capitals and with a plain i, so the search also has to find "Yıldız" by
  // "yildiz".
  await can.type('İsim, ID veya şehir ara', 'elif yildiz');
  await can.tap('Elif Yıldız kişisine mesaj gönder');
  // Works as long as Mert's page stays in this chat, because it types into the field that is open
  // there.
  const write = async (text: string) => {
    await can.type('Mesaj', text);
    await can.page.keyboard.press('Enter');
  };
  return { ayse, can, write };
}

/**
 * Finds a toast by its exact accessible name. The first message gives "Mert Kaya. Selam Elif", a
 * later one "Mert Kaya yazdı. Masa açtım".
 */
const toastOf = ({ page }: Player, title: string, body: string) =>
  page.getByRole('button', { name: `${title}. ${body}`, exact: true });

async function expectNoToast(player: Player) {
  await player.waitForNoticePoll();
  // The optional group covers both forms of the title.
  const toast = player.page.getByRole('button', { name: /^Mert Kaya( yazdı)?\. / });
  if ((await toast.count()) > 0) throw new Error(`Unexpected toast: ${await toast.first().innerText()}`);
}

export const journeys: Journeys = {
  'a toast opens its chat, never appears over that chat, and can be swiped away': async (world) => {
    const { ayse, write } = await openNewChat(world);
    await write('Selam Elif');
    await ayse.tap(toastOf(ayse, 'Mert Kaya', 'Selam Elif'));
    await ayse.see('Çevrimiçi · Ankara');
    await write('Orada mısın?');
    // The message has to arrive in the open chat first; otherwise the missing toast would prove
    // nothing.
    await ayse.see('Orada mısın?');
    await expectNoToast(ayse);

    await ayse.tap('Geri');
    await write('Masa açtım');
    const toast = toastOf(ayse, 'Mert Kaya yazdı', 'Masa açtım');
    const { x, y, width } = await ayse.boxOf(toast);
    // Swipes up by 50 pixels: a toast whose top is at y 40 is dragged from 70 to 20.
    await ayse.drag({ x: x + width / 2, y: y + 30 }, { x: x + width / 2, y: y - 20 });
    // Without the swipe, the toast would stay longer.
    await toast.waitFor({ state: 'detached', timeout: 2000 });
    // The swipe must not count as a tap, which would have opened the chat.
    await ayse.see('Oyna');

    // A toast appears over the bell while a finger is pressing the bell. The tap still counts for the bell.
    const bell = ayse.find(/^Bildirimler/);
    const receiveMessage = async () => {
      await write('Geliyor musun?');
      await toastOf(ayse, 'Mert Kaya yazdı', 'Geliyor musun?').waitFor();
      await ayse.page.waitForTimeout(500);
    };
    // Start and end are the same place, so this is a long press. `receiveMessage` runs while the
    // finger is down.
    await ayse.drag(bell, bell, { steps: 1, hold: receiveMessage });
    await ayse.see('Temizle');
  },

  'the chat list counts new messages, and a deleted chat returns with the next message': async (world) => {
    const { ayse, write } = await openNewChat(world);
    await ayse.tap('Mesajlar');
    await ayse.see('Henüz sohbet yok');
    await write('Selam Elif');
    await ayse.tap('Okunmamış');
    // The 1 after the text is the number of unread messages.
    const row = ayse.page.getByRole('button', { name: /Mert Kaya.*Selam Elif.*1/ });
    await row.waitFor();

    await row.click();
    await ayse.see('Çevrimiçi · Ankara');
    await ayse.tap('Geri');
    // The filter for unread chats is still on, and the chat has just been read.
    await ayse.see('Henüz sohbet yok');
    await ayse.tap('Tümü');
    // A busy phone may report a swipe as a single move.
    await ayse.drag(ayse.find('Selam Elif'), { x: 330, y: 345 }, { steps: 1 });
    await ayse.tap('Sohbeti sil');
    await ayse.see('Mert Kaya ile olan sohbet silinsin mi?');
    await ayse.tap('Sil');
    await ayse.see('Henüz sohbet yok');
    // The deletion has to hold on the service too, or the next poll would bring the chat back.
    await ayse.waitForNoticePoll();
    await ayse.see('Henüz sohbet yok');

    await write('Yine ben');
    await ayse.see('Yine ben');
  },

  'notices can be read one by one or all at once, open what they mention, and can be cleared': async (world) => {
    const { ayse, can, write } = await openNewChat(world);
    await write('Selam Elif');
    await can.tap(can.page.getByLabel('Hediye gönder').last());
    await can.tap(can.find(/^Kahve, /));
    await ayse.tap(ayse.find(/^Bildirimler, \d yeni$/));
    await ayse.see('🎁 Kahve hediyesi');
    await ayse.tap('Selam Elif');
    await ayse.see('Çevrimiçi · Ankara');
    await ayse.tap('Geri');
    // Reading a chat also marks its notices as read.
    await ayse.seeNo('Tümünü oku');
    // Visiting the profile gives Elif a new notice, so there is something to mark as read again.
    await can.tap('Elif Yıldız, profili aç');
    await ayse.tap('Tümünü oku');
    await ayse.seeNo('Tümünü oku');
    await ayse.waitForNoticePoll();
    await ayse.seeNo('Tümünü oku');
    await ayse.tap('Temizle');
    await ayse.see('Listedeki bildirimler silinsin mi?');
    // The first tap opened the question, and this one confirms it.
    await ayse.tap('Temizle');
    await ayse.see('Henüz bildirim yok');
    await ayse.waitForNoticePoll();
    await ayse.see('Henüz bildirim yok');
  },
};
