import type { ServiceSettings } from '../service/settings';
import type { Journeys, JourneyWorld } from './journey';
import { makeBothReady, sitDownAtPisti } from './lobby';
import { startNetworkProxy } from './networkProxy';
import type { Player } from './player';
import { ScreenReaderUser } from './screenReaderUser';
import { readTableOnScreen } from './tableOnScreen';

export const settings: Partial<ServiceSettings> = { countdownMs: 2000, turnMs: 60_000 };

async function atOneTable({ newMember }: JourneyWorld) {
  const players = [await newMember('Elif Yıldız'), await newMember('Mert Kaya')] as const;
  await sitDownAtPisti(...players);
  await makeBothReady(...players);
  for (const player of players) await player.see('Masadan ayrıl');
  return players;
}

/**
 * Plays a card on each of this player's turns until the match ends. Lowers the winning score after the first round, so
 * that the match ends soon.
 */
async function playToTheEnd(player: Player, { state }: JourneyWorld) {
  for (;;) {
    const { says, find } = await readTableOnScreen(player);
    if (says('Tekrar oyna')) return;
    const nextRound = find(/^Sonraki el$/);
    if (nextRound) for (const { match } of state.tables.values()) Object.assign(match!.state, { target: 1 });
    const target = nextRound ?? (says('SIRA SENDE') ? find(/, oyna\b/) : undefined);
    // Tap by position, because a layer above the cards handles the touches.
    if (target) await player.page.touchscreen.tap(target.x, target.y);
    await player.page.waitForTimeout(80);
  }
}

export const journeysToRepeatWithoutExtras = ['two players finish a match although one of them loses the connection'];

export const journeys: Journeys = {
  'the table is as wide as the phone': async ({ newPlayer }) => {
    const player = await newPlayer();
    await player.tap('Tüm oyunlar');
    await player.tap('Pişti, İlk masayı sen aç');
    await player.tap('Pişti hemen oyna');
    await player.tap('Hazırım');
    await player.tap('Botlarla başla');
    await player.see('Masadan ayrıl', 20_000);
    for (const width of [360, 390, 412]) {
      await player.page.setViewportSize({ width, height: 844 });
      await player.page.waitForTimeout(500);
      const pageWidth = await player.page.evaluate(() => document.documentElement.scrollWidth);
      if (pageWidth !== width) throw new Error(`The page is ${pageWidth} wide on a phone that is ${width} wide`);
    }
  },

  'a message and a gift reach the other phone once and are paid for once': async (world) => {
    const [elif, mert] = await atOneTable(world);
    const field = elif.page.getByPlaceholder('Masaya yaz…');
    // A double tap opens the field and doesn't close it again.
    await elif.find('Masaya yaz').dblclick();
    await field.waitFor();
    // The back button closes the field, but not the table.
    await elif.page.goBack();
    await field.waitFor({ state: 'hidden' });
    // The app ignores a tap that follows the double tap too closely.
    await elif.page.waitForTimeout(400);
    await elif.tap('Masaya yaz');
    await elif.type(field, 'İyi oyunlar!');
    // No element around the field may be scrollable. A browser would scroll it to reveal the field, and wouldn't scroll
    // it back.
    const isMoved = await field.evaluate((input) => {
      for (let ancestor = input.parentElement; ancestor; ancestor = ancestor.parentElement) {
        ancestor.scrollTop = 100;
        if (ancestor.scrollTop > 0) return true;
      }
      return false;
    });
    if (isMoved) throw new Error('The table can be scrolled');
    // While the field is open, the notice about skipped turns must still be reachable.
    const [table] = world.state.tables.values();
    table.match!.afk = [true, true];
    // Simulate that Mert returns to the app. His phone then reports back, and both phones get a new view of the match.
    await mert.page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
    await elif.tap('Buradayım');
    await elif.seeNo('Buradayım');
    await elif.tap('Gönder');
    const message = 'Elif Yıldız: İyi oyunlar!';
    await mert.see(message);
    // Wait until the service has sent the message to her own phone too.
    await elif.page.waitForTimeout(2500);
    const lines = await elif.page.getByText(message, { exact: true }).filter({ visible: true }).count();
    if (lines !== 1) throw new Error(`Elif sees her message ${lines} times`);

    await elif.tap('Hediye gönder');
    await elif.tap('Çikolata, 25.000 çip');
    await elif.tap('Hediyeyi gönder');
    await mert.see('Elif → Mert');
    await elif.tap('Hediye gönder');
    await elif.see('70K');
  },

  'when a player leaves, the other one sees and hears which bot takes over': async (world) => {
    const [elif, mert] = await atOneTable(world);
    const reader = new ScreenReaderUser(mert);
    await reader.listen();
    await elif.tap('Masadan ayrıl');
    await elif.tap('Ayrıl');
    const announcement = /^Elif Yıldız masadan ayrıldı, yerine (\S+) oynuyor$/;
    const [, bot] = announcement.exec(await reader.hear(announcement))!;
    await mert.see(`Elif Yıldız masadan ayrıldı, yerine ${bot} oynuyor`);
    await mert.see(bot);
  },

  'two players finish a match although one of them loses the connection': async (world) => {
    const ayse = await world.newPlayer();
    const proxy = await startNetworkProxy(world.address);
    const can = await world.newPlayer(proxy.address);
    await ayse.tap('Masalar');
    await ayse.tap('Yeni Masa Aç');
    await ayse.tap('Pişti');
    await ayse.tap('51 puan');
    await ayse.tap('Masa Aç');
    await can.tap('Masalar');
    await can.choose(/masasına katıl \(Pişti\)/);
    await makeBothReady(ayse, can);

    const loseConnection = async () => {
      await can.see(/^Deste: 24/);
      can.expectError(/ERR_|WebSocket/);
      proxy.disconnect();
      await can.see('Bağlantı yeniden kuruluyor…');
      proxy.reconnect();
    };
    await Promise.all([playToTheEnd(ayse, world), playToTheEnd(can, world), loseConnection()]);

    const [mine, other] = await Promise.all([ayse, can].map(scores));
    if (mine !== other) throw new Error(`One phone shows ${mine}, the other ${other}`);
    // The winner gets both stakes.
    for (const player of [ayse, can]) await player.tap('Çık');
    // The balance changes only after the winnings have flown to it.
    await Promise.race([ayse, can].map((player) => player.see('105K')));
    const balances = await Promise.all([ayse, can].map((player) => player.find(/^(95|105)K$/).innerText()));
    if (balances[0] === balances[1]) throw new Error(`Both have ${balances[0]}`);
    proxy.close();
  },
};

/** Returns both players' points as shown at the end of the match. */
async function scores(player: Player) {
  await player.see('Tekrar oyna');
  await player.see(/^\d+ puan$/);
  return (
    await player.page
      .getByText(/^\d+ puan$/)
      .filter({ visible: true })
      .allInnerTexts()
  ).join(' : ');
}
