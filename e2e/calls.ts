import { CALLS } from '../service/config';
import { askCall } from './askCall';
import { layCable } from './cable';
import type { Journeys, World } from './journey';
import { Listener } from './listener';
import type { Player } from './player';

async function twoMembers({ newMember }: World) {
  // Who comes second finds the first one in the list of players.
  const mert = await newMember('Mert Kaya');
  const elif = await newMember('Elif Yıldız');
  return { elif, mert };
}

async function call(from: Player, name: string, kind: 'Sesli ara' | 'Görüntülü ara') {
  await askCall(from, name, kind);
  await from.tap('Ara');
}

export const journeys: Journeys = {
  'two players talk, the caller pays, and both see the end': async (world) => {
    const { elif, mert } = await twoMembers(world);
    await call(elif, 'Mert Kaya', 'Sesli ara');
    await elif.see('Sesli aranıyor…');
    // It rings over whatever the other one looks at.
    await mert.read('Seni sesli arıyor', 15_000);
    // Whoever answers by ear, and presses once more what they have found, doesn't hang up.
    const answer = (await mert.find('Aç').elementHandle())!;
    await answer.dispatchEvent('click');
    await mert.read('Mikrofon');
    await answer.dispatchEvent('click');
    for (const player of [elif, mert]) await player.see(/^0:0\d$/, 15_000);
    const ears = new Listener(elif);
    await ears.listen();
    // The running time would drown the other one's voice.
    await ears.hearNothing(2500);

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

  'a call goes on while one of the two looks at another app, and whoever comes back finds it as it is': async (
    world,
  ) => {
    const { beatSeconds } = CALLS;
    // After three of them without a word from a phone its call is over.
    CALLS.beatSeconds = 5;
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
      CALLS.beatSeconds = beatSeconds;
    }
  },

  'in a video call on a lying phone the own picture covers no button': async (world) => {
    const { elif, mert } = await twoMembers(world);
    await call(elif, 'Mert Kaya', 'Görüntülü ara');
    await mert.see('Seni görüntülü arıyor', 15_000);
    await mert.tap('Aç');
    await elif.see(/^0:0\d$/, 15_000);
    await elif.page.setViewportSize({ width: 640, height: 360 });
    for (const button of ['Çevir', 'Hoparlör']) await elif.tap(button);
    // Hasty fingers mean one tap: what they close stays closed.
    await elif.find('Mikrofon').dblclick();
    await elif.see('Ses kapalı');
    await elif.find('Kamera').dblclick();
    await elif.seeNo('Çevir');
  },

  'a declined call ends for both and costs nothing': async (world) => {
    const { elif, mert } = await twoMembers(world);
    await call(elif, 'Mert Kaya', 'Görüntülü ara');
    await mert.see('Seni görüntülü arıyor', 15_000);
    // Whoever is typing meanwhile presses nothing.
    await mert.page.keyboard.press('Space');
    await mert.tap('Reddet');
    await elif.see('Mert Kaya aramayı reddetti');
    await mert.page.waitForTimeout(5000);
    await mert.seeNo('Seni görüntülü arıyor');
    await elif.page.goBack();
    await elif.see('100K');
  },

  'a finger that is busy when it rings presses nothing, and no tap too many ends the call': async (world) => {
    const { elif, mert } = await twoMembers(world);
    const { page } = mert;
    // Time for more taps before the service has answered.
    await page.route('**/v1/calls/*/accept', async (route) => {
      await page.waitForTimeout(1000);
      await route.continue();
    });
    const middleOf = async (player: Player, label: string) => {
      const { x, y, width, height } = await player.boxOf(label);
      return [x + width / 2, y + height / 2] as const;
    };
    // "Reddet" comes up right there.
    const tab = await middleOf(mert, 'Masalar');
    await call(elif, 'Mert Kaya', 'Görüntülü ara');
    let rings = false;
    const ring = mert.see('Seni görüntülü arıyor', 15_000).then(() => {
      rings = true;
    });
    while (!rings) {
      await page.touchscreen.tap(...tab);
      await page.waitForTimeout(80);
    }
    await ring;
    await page.waitForTimeout(600);
    const [answer, camera] = [await middleOf(mert, 'Aç'), await middleOf(elif, 'Kamera')];
    await Promise.all([page.touchscreen.tap(...answer), page.touchscreen.tap(...answer)]);
    await page.waitForTimeout(500);
    await page.touchscreen.tap(...answer);
    await elif.see('Çevir', 15_000);
    await elif.page.touchscreen.tap(...camera);
    await elif.seeNo('Çevir');
    for (const player of [elif, mert]) await player.see(/^0:\d\d$/, 15_000);
  },

  'a prize that comes as it rings waits until the call is over': async (world) => {
    const { elif, mert } = await twoMembers(world);
    await askCall(elif, 'Mert Kaya', 'Sesli ara');
    await mert.tap('Şanslı çarkı çevir');
    await elif.tap('Ara');
    await mert.see('Seni sesli arıyor', 15_000);
    // Behind the call the wheel comes to its end.
    await mert.see('Yarın tekrar', 15_000);
    await mert.tap('Aç');
    await mert.see(/^0:0\d$/, 15_000);
    await mert.tap('Kapat');
    await mert.see('ÖDÜL SENİN!');
  },

  'who gives up stops the ringing': async (world) => {
    const { elif, mert } = await twoMembers(world);
    await call(elif, 'Mert Kaya', 'Sesli ara');
    await mert.see('Seni sesli arıyor', 15_000);
    await elif.tap('Kapat');
    await mert.see('Elif Yıldız aramadan vazgeçti');
  },

  'who blocks the other in the middle of a call is rid of them at once': async (world) => {
    const { elif, mert } = await twoMembers(world);
    await call(elif, 'Mert Kaya', 'Sesli ara');
    await mert.see('Seni sesli arıyor', 15_000);
    await mert.tap('Aç');
    for (const player of [elif, mert]) await player.see(/^0:0\d$/, 15_000);
    await elif.tap('Görüşmeyi küçült');
    await elif.tap('Sohbet menüsü');
    await elif.tap('Engelle');
    await elif.see('Bu kişiyi engelle');
    // It is told for a moment only.
    await Promise.all([mert.see('Arama sona erdi'), elif.tap('Engelle')]);
    await elif.seeNo('Görüşmeye dön');
  },

  'two who call each other at once are connected': async (world) => {
    const { elif, mert } = await twoMembers(world);
    await mert.reload();
    for (const [player, name] of [
      [elif, 'Mert Kaya'],
      [mert, 'Elif Yıldız'],
    ] as const) {
      player.expectError(/409/);
      await askCall(player, name, 'Sesli ara');
    }
    // The service hears of neither before both have tapped.
    let tapped = 0;
    let letThrough = () => {};
    const both = new Promise<void>((resolve) => {
      letThrough = resolve;
    });
    for (const { page } of [elif, mert]) {
      await page.route('**/v1/calls', (route) => {
        tapped += 1;
        if (tapped === 2) letThrough();
        return both.then(() => route.continue());
      });
    }
    await Promise.all([elif.tap('Ara'), mert.tap('Ara')]);
    for (const player of [elif, mert]) await player.see(/^0:0\d$/, 15_000);
  },

  'a call whose one side has lost the connection ends for both': async (world) => {
    const mert = await world.newMember('Mert Kaya');
    const cable = await layCable(world.address);
    const elif = await world.newMember('Elif Yıldız', cable.address);
    await call(elif, 'Mert Kaya', 'Sesli ara');
    await mert.see('Seni sesli arıyor', 15_000);
    await mert.tap('Aç');
    for (const player of [elif, mert]) await player.see(/^0:0\d$/, 15_000);
    elif.expectError(/ERR_|WebSocket/);
    cable.pull();
    // The other phone hears from the service that nobody is there any more.
    for (const player of [elif, mert]) await player.seeNo('Sesli görüşme', 90_000);
    cable.plugIn();
    await mert.see('100K');
    cable.remove();
  },
};
