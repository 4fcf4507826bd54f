import { CALL_CONFIG } from '../service/config';
import type { Journeys, JourneyWorld } from './journey';
import { startNetworkProxy } from './networkProxy';
import { openCallDialog } from './openCallDialog';
import type { Player } from './player';
import { ScreenReaderUser } from './screenReaderUser';

async function twoMembers({ newMember }: JourneyWorld) {
  // Mert signs in first, so that Elif's list of players contains him from the start.
  const mert = await newMember('Mert Kaya');
  const elif = await newMember('Elif Yıldız');
  return { elif, mert };
}

async function call(caller: Player, name: string, kind: 'Sesli ara' | 'Görüntülü ara') {
  await openCallDialog(caller, name, kind);
  await caller.tap('Ara');
}

export const journeys: Journeys = {
  'a call connects two players, charges only the caller, and ends for both': async (world) => {
    const { elif, mert } = await twoMembers(world);
    await call(elif, 'Mert Kaya', 'Sesli ara');
    await elif.see('Sesli aranıyor…');
    // The incoming call appears over the first tab.
    await mert.read('Seni sesli arıyor', 15_000);
    // Press the answer button twice, as a screen reader user may. The second press must not hang up.
    const answerButton = (await mert.find('Aç').elementHandle())!;
    await answerButton.dispatchEvent('click');
    await mert.read('Mikrofon');
    await answerButton.dispatchEvent('click');
    for (const player of [elif, mert]) await player.see(/^0:0\d$/, 15_000);
    const reader = new ScreenReaderUser(elif);
    await reader.listen();
    // The page must not read out the call's duration, because that would drown out the other player.
    await reader.hearNothing(2500);

    await elif.tap('Görüşmeyi küçült');
    await elif.see('Görüşmeye dön');
    await elif.tap('Görüşmeye dön');
    await mert.tap('Kapat');
    await elif.see('Arama sona erdi');
    await elif.seeNo('Arama sona erdi', 10_000);
    await elif.page.goBack();
    await elif.see('99.5K');
    await mert.see('100K');
  },

  'a call goes on while one player uses another app, and shows its current state on the way back': async (world) => {
    const { beatSeconds } = CALL_CONFIG;
    // The service ends a call if it gets no heartbeat from one of the phones for three intervals. Shorten the
    // intervals, so that more than three of them pass while Mert uses another app.
    CALL_CONFIG.beatSeconds = 5;
    try {
      const { elif, mert } = await twoMembers(world);
      await call(elif, 'Mert Kaya', 'Sesli ara');
      await elif.see('Sesli aranıyor…');
      await elif.lookAway();
      await mert.see('Seni sesli arıyor', 15_000);
      await mert.page.waitForTimeout(8000);
      await mert.tap('Aç');
      await elif.comeBack();
      for (const player of [elif, mert]) await player.see(/^0:0\d$/, 15_000);

      await mert.lookAway();
      await elif.see(/^0:3\d$/, 40_000);
      await mert.comeBack();
      await mert.see(/^0:\d\d$/);

      await mert.lookAway();
      await elif.tap('Kapat');
      await elif.page.waitForTimeout(5000);
      await mert.comeBack();
      await mert.see('Arama sona erdi');
      await mert.seeNo('Arama sona erdi');
    } finally {
      CALL_CONFIG.beatSeconds = beatSeconds;
    }
  },

  "in a video call in landscape, the player's own video covers no button": async (world) => {
    const { elif, mert } = await twoMembers(world);
    await call(elif, 'Mert Kaya', 'Görüntülü ara');
    await mert.see('Seni görüntülü arıyor', 15_000);
    await mert.tap('Aç');
    await elif.see(/^0:0\d$/, 15_000);
    await elif.page.setViewportSize({ width: 640, height: 360 });
    for (const button of ['Çevir', 'Hoparlör']) await elif.tap(button);
    // A double tap counts as one tap: it turns off the microphone or the camera, and doesn't turn it on again.
    await elif.find('Mikrofon').dblclick();
    await elif.see('Ses kapalı');
    await elif.find('Kamera').dblclick();
    await elif.seeNo('Çevir');
  },

  'a declined call ends for both and costs nothing': async (world) => {
    const { elif, mert } = await twoMembers(world);
    await call(elif, 'Mert Kaya', 'Görüntülü ara');
    await mert.see('Seni görüntülü arıyor', 15_000);
    // A key that is pressed while typing neither accepts nor declines the call.
    await mert.page.keyboard.press('Space');
    await mert.tap('Reddet');
    await elif.see('Mert Kaya aramayı reddetti');
    await mert.page.waitForTimeout(5000);
    await mert.seeNo('Seni görüntülü arıyor');
    await elif.page.goBack();
    await elif.see('100K');
  },

  "taps that continue while a call comes in don't decline it, and extra taps don't end it": async (world) => {
    const { elif, mert } = await twoMembers(world);
    const { page } = mert;
    // Delay the request, so that the player can tap again before the response arrives.
    await page.route('**/v1/calls/*/accept', async (route) => {
      await page.waitForTimeout(1000);
      await route.continue();
    });
    const middleOf = async (player: Player, label: string) => {
      const { x, y, width, height } = await player.boxOf(label);
      return [x + width / 2, y + height / 2] as const;
    };
    await call(elif, 'Mert Kaya', 'Görüntülü ara');
    await mert.tapTooEarly('Reddet');
    const [answerButton, cameraButton] = [await middleOf(mert, 'Aç'), await middleOf(elif, 'Kamera')];
    await Promise.all([page.touchscreen.tap(...answerButton), page.touchscreen.tap(...answerButton)]);
    await page.waitForTimeout(500);
    await page.touchscreen.tap(...answerButton);
    await elif.see('Çevir', 15_000);
    await elif.page.touchscreen.tap(...cameraButton);
    await elif.seeNo('Çevir');
    for (const player of [elif, mert]) await player.see(/^0:\d\d$/, 15_000);
  },

  'a prize won while a call comes in is shown after the call': async (world) => {
    const { elif, mert } = await twoMembers(world);
    await openCallDialog(elif, 'Mert Kaya', 'Sesli ara');
    await mert.tap('Şanslı çarkı çevir');
    await elif.tap('Ara');
    await mert.see('Seni sesli arıyor', 15_000);
    // The wheel finishes its spin while the incoming call covers it.
    await mert.see('Yarın tekrar', 15_000);
    await mert.tap('Aç');
    await mert.see(/^0:0\d$/, 15_000);
    await mert.tap('Kapat');
    await mert.see('ÖDÜL SENİN!');
  },

  'the ringing stops when the caller gives up': async (world) => {
    const { elif, mert } = await twoMembers(world);
    await call(elif, 'Mert Kaya', 'Sesli ara');
    await mert.see('Seni sesli arıyor', 15_000);
    await elif.tap('Kapat');
    await mert.see('Elif Yıldız aramadan vazgeçti');
  },

  'blocking the other player during a call ends it at once': async (world) => {
    const { elif, mert } = await twoMembers(world);
    await call(elif, 'Mert Kaya', 'Sesli ara');
    await mert.see('Seni sesli arıyor', 15_000);
    await mert.tap('Aç');
    for (const player of [elif, mert]) await player.see(/^0:0\d$/, 15_000);
    await elif.tap('Görüşmeyi küçült');
    await elif.tap('Sohbet menüsü');
    await elif.tap('Engelle');
    await elif.see('Bu kişiyi engelle');
    // The message is visible only for a moment.
    await Promise.all([mert.see('Arama sona erdi'), elif.tap('Engelle')]);
    await elif.seeNo('Görüşmeye dön');
  },

  'two players who call each other at the same time are connected': async (world) => {
    const { elif, mert } = await twoMembers(world);
    await mert.reload();
    for (const [player, name] of [
      [elif, 'Mert Kaya'],
      [mert, 'Elif Yıldız'],
    ] as const) {
      player.expectError(/409/);
      await openCallDialog(player, name, 'Sesli ara');
    }
    // Hold back both calls until both players have tapped.
    let requestCount = 0;
    let letThrough = () => {};
    const permission = new Promise<void>((resolve) => {
      letThrough = resolve;
    });
    for (const { page } of [elif, mert]) {
      await page.route('**/v1/calls', (route) => {
        requestCount += 1;
        if (requestCount === 2) letThrough();
        return permission.then(() => route.continue());
      });
    }
    await Promise.all([elif.tap('Ara'), mert.tap('Ara')]);
    for (const player of [elif, mert]) await player.see(/^0:0\d$/, 15_000);
  },

  'a call ends for both players if one of them loses the connection': async (world) => {
    const mert = await world.newMember('Mert Kaya');
    const proxy = await startNetworkProxy(world.address);
    const elif = await world.newMember('Elif Yıldız', proxy.address);
    await call(elif, 'Mert Kaya', 'Sesli ara');
    await mert.see('Seni sesli arıyor', 15_000);
    await mert.tap('Aç');
    for (const player of [elif, mert]) await player.see(/^0:0\d$/, 15_000);
    elif.expectError(/ERR_|WebSocket/);
    proxy.disconnect();
    // Elif's phone ends the call itself. Mert's phone learns from the service that she is gone.
    for (const player of [elif, mert]) await player.seeNo('Sesli görüşme', 90_000);
    proxy.reconnect();
    await mert.see('100K');
    proxy.close();
  },
};
