import assert from 'node:assert/strict';
import type { ServiceSettings } from '../service/settings';
import { CIZ_TIMEOUT_MS, readCanvasPathData, sitDownAtCiz, startCizMatch } from './cizTable';
import type { Journeys } from './journey';
import { expectAboveKeyboard, KEYBOARD_HEIGHT, simulateKeyboard } from './keyboard';
import { startNetworkProxy } from './networkProxy';
import { openCallDialog } from './openCallDialog';
import type { Player } from './player';

export const settings: Partial<ServiceSettings> = { residents: 24 };

/**
 * Waits until an undo has changed the canvas, and the canvas has then stayed the same for half a second. Another undo
 * before that might be one too many.
 */
async function waitForChange(player: Player, before: string) {
  const end = Date.now() + CIZ_TIMEOUT_MS;
  for (let last = before, now = before; now === before || now !== last; ) {
    if (Date.now() > end) throw new Error(`The canvas hasn't changed:\n${before}`);
    await player.page.waitForTimeout(500);
    [last, now] = [now, await readCanvasPathData(player)];
  }
}

/** Waits until both canvases show the same lines and `isDone` returns true. Returns the lines. */
async function waitUntilSame(one: Player, other: Player, isDone: () => boolean) {
  for (let attempt = 0; attempt < 100; attempt += 1) {
    const [here, there] = [await readCanvasPathData(one), await readCanvasPathData(other)];
    if (here !== '' && here === there && isDone()) return here;
    await one.page.waitForTimeout(200);
  }
  throw new Error(`The canvases differ:\n${await readCanvasPathData(one)}\n\n${await readCanvasPathData(other)}`);
}

/**
 * Checks that the label on the left doesn't reach the one on the right. Uses a short phone, where the canvas is hardly
 * wider than the labels on top of it.
 */
async function expectNoOverlap(player: Player, left: string, right: string) {
  const { page } = player;
  const size = page.viewportSize()!;
  await page.setViewportSize({ width: 360, height: 590 });
  await page.waitForTimeout(300);
  const [one, other] = [(await player.find(left).boundingBox())!, (await player.find(right).boundingBox())!];
  if (one.x + one.width > other.x) throw new Error(`"${left}" covers "${right}"`);
  await page.setViewportSize(size);
}

export const journeys: Journeys = {
  'one player draws through a lost connection while the other one watches, types and guesses the word': async (
    world,
  ) => {
    const proxy = await startNetworkProxy(world.address);
    const elif = await world.newMember('Elif Yıldız', proxy.address);
    const mert = await world.newMember('Mert Kaya');
    await mert.page.addInitScript(simulateKeyboard, KEYBOARD_HEIGHT);
    await mert.reload();
    await sitDownAtCiz(elif, mert);
    const match = await startCizMatch(world, [elif, mert]);

    await mert.see('Elif Yıldız kelime seçiyor…', CIZ_TIMEOUT_MS);
    await elif.read('kardan adam kelimesini seç, 10 harf');
    await elif.tap('kardan adam kelimesini seç, 10 harf');
    await mert.see('10 harfli kelime, 6 + 4');
    const canvas = elif.find('Çizim alanı: parmağınla çiz');
    const box = (await canvas.boundingBox())!;
    const pointAt = (x: number, y: number) => ({ x: box.x + x * box.width, y: box.y + y * box.height });
    // Lines that are drawn while Mert has minimized the table are there when he returns.
    await mert.tap('Masayı küçült');
    await elif.drag(pointAt(0.2, 0.3), pointAt(0.8, 0.3), { steps: 30 });
    await mert.tap('Oyuna dön');
    const first = await waitUntilSame(elif, mert, () => match().strokes.at(-1)?.p.at(-2) === 800);

    elif.expectError(/ERR_|WebSocket/);
    await elif.drag(pointAt(0.2, 0.7), pointAt(0.8, 0.7), {
      steps: 30,
      hold: async () => {
        proxy.disconnect();
        await elif.see('Bağlantı yeniden kuruluyor…', CIZ_TIMEOUT_MS);
        assert.deepEqual(await canvas.boundingBox(), box, 'The canvas moved under the finger');
        proxy.reconnect();
      },
    });
    await elif.seeNo('Bağlantı yeniden kuruluyor…', CIZ_TIMEOUT_MS);
    // The thumb that holds the phone rests on the edge of the canvas.
    const edge = pointAt(0.01, 0.5);
    const redPen = elif.find('Kırmızı kalem');
    await elif.drag(edge, edge, {
      steps: 0,
      hold: async (tapBeside) => {
        await tapBeside(redPen);
        await elif.page.waitForTimeout(1300);
      },
    });
    assert.equal(await redPen.getAttribute('aria-pressed'), 'true');
    await elif.drag(pointAt(0.5, 0.4), pointAt(0.5, 0.6), { thumb: edge });
    await waitUntilSame(elif, mert, () => match().strokes.at(-1)!.p.at(-2) === 500);
    // Undo the vertical line. Then undo the line during which Elif lost the connection, as far as it has arrived.
    await elif.tap('Geri al');
    // Wait until all pieces of the vertical line are gone. No other pieces begin at a height between 350 and 650.
    await waitUntilSame(elif, mert, () => match().strokes.every(({ p }) => p[1] < 350 || p[1] > 650));
    for (let now = await readCanvasPathData(elif); now !== first; now = await readCanvasPathData(elif)) {
      await elif.tap('Geri al');
      await waitForChange(elif, now);
    }

    await expectNoOverlap(elif, 'Sen çiziyorsun', '2 kişiden 0 kişi bildi');

    const field = mert.find('Tahminini yaz');
    await mert.tap(field);
    await expectAboveKeyboard(mert, field, 'Tahminini yaz');
    await expectAboveKeyboard(mert, mert.find('Çizim'), 'Çizim');
    await mert.type(field, 'kardan adm');
    // A half-written guess survives a rotation.
    await mert.page.setViewportSize({ width: 640, height: 360 });
    await mert.page.setViewportSize({ width: 360, height: 640 });
    await mert.page.keyboard.press('Enter');
    await mert.see('“kardan adm” çok yakın!');
    // The keyboard stays open for the next guess.
    await mert.page.keyboard.type('kardan');
    await mert.tap('Tahmini gönder');
    await elif.see('Mert Kaya: kardan');
    await mert.page.keyboard.type('adam');
    await mert.page.keyboard.press('Enter');
    await elif.see('Mert Kaya: adam');
    await elif.type('Mesaj yaz', 'kardan adam!');
    await elif.tap('Mesajı gönder');
    await elif.see('Kelimeyi yazamazsın');

    // Mark the third player as gone, so the drawing ends with Mert's guess.
    match().players[2].left = true;
    await mert.type(field, 'Kardan Adam');
    await mert.page.keyboard.press('Enter');
    await elif.see('KARDAN ADAM');
    await mert.see('Çizeceğin kelimeyi seç', CIZ_TIMEOUT_MS);
    await mert.tap('Masadan ayrıl');
    await mert.tap('Ayrıl');
    await elif.see('Kazandın!', CIZ_TIMEOUT_MS);
    await elif.see('Kazanan: Sen');
    proxy.close();
  },

  'two players take turns drawing through every round up to the final result': async (world) => {
    const players = [await world.newMember('Elif Yıldız'), await world.newMember('Mert Kaya')];
    await sitDownAtCiz(players[0], players[1]);
    const match = await startCizMatch(world, players);
    // Mark the third player, a resident, as gone. Residents don't play here, so every drawing would last until its time
    // is up.
    match().players[2].left = true;
    const turns: string[] = [];
    while (!match().matchOver) {
      const { drawNo, drawer, round } = match();
      turns.push(`${round}:${drawer}`);
      const guesser = players[1 - drawer];
      await players[drawer].read('Çizeceğin kelimeyi seç', CIZ_TIMEOUT_MS);
      // A guesser who was in another app when the drawing began sees the length of the word on returning.
      await guesser.lookAway();
      await players[drawer].tap(players[drawer].page.getByLabel(/kelimesini seç/).first());
      await players[drawer].see('Mesaj yaz');
      await guesser.comeBack();
      await guesser.see(/^\d+ harfli kelime/, CIZ_TIMEOUT_MS);
      // A message that is half written when a drawing ends doesn't carry over to the next one.
      await players[drawer].type('Mesaj yaz', 'Biraz daha düş');
      assert.equal(await guesser.find('Tahminini yaz').inputValue(), '');
      await guesser.type('Tahminini yaz', match().word!);
      await guesser.page.keyboard.press('Enter');
      await until(() => match().matchOver || match().drawNo !== drawNo);
    }
    assert.deepEqual(turns, ['1:0', '1:1', '2:0', '2:1', '3:0', '3:1']);
    const [elif, mert] = match().players.map(({ score }) => score);
    assert(elif > 0 && mert > 0, `${elif} : ${mert}`);
    for (const player of players) await player.see('Tekrar oyna', CIZ_TIMEOUT_MS);
  },

  'the microphone keeps its state after a reload and after the service was down': async (world) => {
    const [elif, mert] = [await world.newMember('Elif Yıldız'), await world.newMember('Mert Kaya')];
    await sitDownAtCiz(elif, mert);
    await startCizMatch(world, [elif, mert]);
    await mert.read('Mikrofonu kapat', CIZ_TIMEOUT_MS);
    // The other thumb rests on the heading of the guesses.
    await mert.drag('Tahminler', 'Tahminler', { steps: 0, hold: (tapBeside) => tapBeside('Mikrofonu kapat') });
    await mert.see('Mikrofonu aç');
    await mert.reload();
    await mert.see(/Elif Yıldız.*, konuşuyor$/, CIZ_TIMEOUT_MS);
    await mert.see('Mikrofonu aç');
    await world.stopService();
    await mert.see('Bağlantı yeniden kuruluyor…', CIZ_TIMEOUT_MS);
    await mert.page.waitForTimeout(3000);
    await world.startService();
    await mert.seeNo('Bağlantı yeniden kuruluyor…', CIZ_TIMEOUT_MS);
    await mert.see('Mikrofonu aç');
    // What the phones show may be from before the connection was lost, so check that a change arrives. A double tap
    // counts as one tap.
    await elif.find('Mikrofonu kapat').dblclick();
    await mert.seeNo(/Elif Yıldız.*, konuşuyor$/, CIZ_TIMEOUT_MS);
    await elif.page.waitForTimeout(400);
    await elif.tap('Mikrofonu aç');
    await mert.see(/Elif Yıldız.*, konuşuyor$/, CIZ_TIMEOUT_MS);
    await mert.see('Mikrofonu aç');
  },

  'a player who is in a call when the match ends can hang up right away': async (world) => {
    const [elif, mert] = [await world.newMember('Elif Yıldız'), await world.newMember('Mert Kaya')];
    const zeynep = await world.newMember('Zeynep Arslan');
    await sitDownAtCiz(elif, mert);
    const match = await startCizMatch(world, [elif, mert]);
    match().players[2].left = true;
    await openCallDialog(zeynep, 'Elif Yıldız', 'Sesli ara');
    await zeynep.tap('Ara');
    await elif.see('Seni sesli arıyor', CIZ_TIMEOUT_MS);
    await elif.tap('Aç');
    await elif.see(/^0:0\d$/, CIZ_TIMEOUT_MS);
    await elif.tap('Görüşmeyi küçült');
    // Leaving the table and hanging up both work while the other thumb rests on the screen.
    await mert.drag('Tahminler', 'Tahminler', {
      steps: 0,
      hold: async (tapBeside) => {
        await tapBeside('Masadan ayrıl');
        await mert.read('Masadan ayrılıyor musun?');
        await tapBeside('Ayrıl');
      },
    });
    await elif.read('Tekrar oyna', CIZ_TIMEOUT_MS);
    await elif.drag('Kazandın!', 'Kazandın!', { steps: 0, hold: (tapBeside) => tapBeside('Görüşmeyi kapat') });
    await zeynep.see('Arama sona erdi');
  },
};

async function until(isTrue: () => boolean) {
  const end = Date.now() + CIZ_TIMEOUT_MS;
  while (!isTrue()) {
    if (Date.now() > end) throw new Error("The match doesn't continue");
    await new Promise((next) => setTimeout(next, 50));
  }
}
