/*
 * Drives several simulated phones through the tab of tables: quick play, private tables, returning
 * to a seat, racing for the last one, and the list itself. The journeys mostly set up their tables
 * with `createNewTable` and reach other players' tables with `findJoinTableButton`, then read the
 * lobby texts on each phone to tell who sits where. What one phone does reaches the others with a
 * delay, so many checks on another player's phone wait up to `TIMEOUT_MS`. Refused requests are
 * announced with `expectError` before the tap that causes them.
 */
import type { Journeys } from './journey';
import type { Player } from './player';
import { startQuickPlay } from './stage';

/**
 * Milliseconds to wait for a change in a lobby or in the list of tables. The app polls the list every 3 s, but a busy
 * machine may take longer.
 */
const TIMEOUT_MS = 10_000;

/**
 * Leaves the parenthesis in the pattern open, so `game` only has to be the beginning of what
 * stands there: "Pişti" also matches "Pişti, şifreli". `game` goes into the pattern unescaped. If
 * several buttons match, the last one in the page counts. The locator searches anew at each use,
 * so it also follows a row that moves.
 */
export const findJoinTableButton = (player: Player, game: string) =>
  player.page.getByLabel(new RegExp(`masasına katıl \\(${game}`)).last();

/** Opens the tab of tables and creates a table there. */
export async function createNewTable(player: Player, game: string, password?: string) {
  await player.tap('Masalar');
  await player.tap(player.page.getByLabel(new RegExp(`^${game}, \\d+ masa$`)));
  await player.tap(`Yeni ${game} masası aç`);
  // An empty password counts as none and creates an open table.
  if (password) {
    await player.tap('Özel oda');
    await player.type('Oda şifresi', password);
  }
  await player.tap('Masa Aç');
}

export const journeys: Journeys = {
  'quick play joins the fullest table, and opens one if there is none': async ({ newPlayer }) => {
    const [ayse, can, ece, mert] = await Promise.all([newPlayer(), newPlayer(), newPlayer(), newPlayer()]);
    await startQuickPlay(ayse, 'Renk Atak');
    await ayse.see('4 kişi olunca başlar · 1/4');
    await ayse.see('10.000');
    // Ece opens her table by hand, because quick play would have seated her at Ayşe's.
    await createNewTable(ece, 'Renk Atak');
    await ece.see('4 kişi olunca başlar · 1/4');
    // Both tables have one player and the same stake, so the newer one comes first.
    await startQuickPlay(can, 'Renk Atak');
    await ece.see('4 kişi olunca başlar · 2/4', TIMEOUT_MS);
    // Now two players at Ece's table stand against one at Ayşe's, so Mert must become Ece's third,
    // and Ayşe must still be alone.
    await startQuickPlay(mert, 'Renk Atak');
    await ece.see('4 kişi olunca başlar · 3/4', TIMEOUT_MS);
    await ayse.see('4 kişi olunca başlar · 1/4');
  },

  'a private table asks for its password, reports a wrong one, and leaves none on the phone': async ({ newPlayer }) => {
    const [ayse, can] = await Promise.all([newPlayer(), newPlayer()]);
    // Both spellings of the password share this part, so searching for it later finds a leftover
    // whichever digits were kept.
    const passwordStart = 'balıkçı';
    // Some keyboards enter other digits: Persian ones here, Arabic ones below.
    await createNewTable(ayse, 'Pişti', `${passwordStart}۴۲`);
    await ayse.see('2 kişi olunca başlar · 1/2');

    await can.tap('Masalar');
    await can.choose(findJoinTableButton(can, 'Pişti, şifreli'));
    await can.tap('Katıl');
    await can.see('Şifre gerekli.');
    await can.tap('Tamam');
    const field = can.page.getByPlaceholder('Şifre');
    await can.type(field, 'yanlış');
    if ((await field.getAttribute('type')) !== 'password') throw new Error('The password is visible');
    can.expectError(/403/);
    await can.tap('Katıl');
    await can.see('Şifre hatalı.');
    await can.tap('Tamam');
    await can.choose(findJoinTableButton(can, 'Pişti, şifreli'));
    if (await field.inputValue()) throw new Error('The field still contains the previous input');
    // These are the digits 4 and 2 again, but as other characters than Ayşe typed. Can gets in
    // only if both spellings count as the same password.
    await can.type(field, `${passwordStart}٤٢`);
    await can.tap('Katıl');
    await can.see('Herkes hazır olunca başlar · 0/2 hazır');

    for (const { page } of [ayse, can]) {
      const stored = await page.evaluate(() => document.body.innerHTML + JSON.stringify({ ...localStorage }));
      if (stored.includes(passwordStart) || stored.includes('yanlış'))
        throw new Error('The password is still on the phone');
    }
  },

  'a player who has a seat is led back to it instead of getting one at another table': async ({ newPlayer }) => {
    const [ayse, can, ece] = await Promise.all([newPlayer(), newPlayer(), newPlayer()]);
    await createNewTable(ayse, 'Pişti');
    await createNewTable(can, 'Tavla');
    await ece.tap('Masalar');
    await findJoinTableButton(ece, 'Pişti').waitFor();
    await findJoinTableButton(ece, 'Tavla').waitFor();

    // Hold back Ece's request for her first seat until she has also tried to get to other tables.
    let letThrough = () => {};
    const permission = new Promise<void>((resolve) => {
      letThrough = resolve;
    });
    // Holds each join request until `letThrough` is called. The promise stays resolved afterwards,
    // so later requests pass at once.
    await ece.page.route('**/join', (route) => permission.then(() => route.continue()));
    await ece.choose(findJoinTableButton(ece, 'Pişti'));
    await ece.choose(findJoinTableButton(ece, 'Tavla'));
    await ece.page.getByRole('tab', { name: 'Oyna', exact: true }).click();
    await startQuickPlay(ece, 'Batak');
    letThrough();
    await ece.see('Herkes hazır olunca başlar · 0/2 hazır', TIMEOUT_MS);
    // Leave time for a wrong lobby to appear late, then check that Ece is still in hers and that
    // Can's table got nobody.
    await ece.page.waitForTimeout(1000);
    await ece.see('Hazırım');
    await ayse.see('Herkes hazır olunca başlar · 0/2 hazır', TIMEOUT_MS);
    await can.see('2 kişi olunca başlar · 1/2');

    // Minimizing the lobby keeps the seat. Quick play, a new table and another table's button must
    // then each lead back to it.
    await ece.tap('Lobiyi küçült');
    await startQuickPlay(ece, 'Batak');
    await ece.see('Hazırım');
    await ece.tap('Lobiyi küçült');
    await ece.tap('Masalar');
    await ece.tap('Yeni Masa Aç');
    await ece.tap('Masana dön');
    await ece.see('Hazırım');
    await ece.tap('Lobiyi küçült');
    await ece.choose(findJoinTableButton(ece, 'Tavla'));
    await ece.tap('Masama dön');
    await ece.see('Hazırım');
    await can.see('2 kişi olunca başlar · 1/2');

    // The play button of the rules page also leads back to the player's seat. It must not open a second lobby above the
    // first one.
    await ece.tap('Nasıl oynanır');
    await ece.tap('Kurallar');
    await ece.tap('Pişti hemen oyna');
    // Leaving once must uncover the list of tables. With two lobbies on top of each other, one
    // would still cover it.
    await ece.tap('Lobiden çık');
    await ece.see('Yeni Masa Aç');
  },

  "a second phone can't give its player another seat or start a second match": async (world) => {
    const [one, other] = [await world.newMember('Elif Yıldız'), await world.newMember('Elif Yıldız')];
    await createNewTable(one, '101 Okey');
    await one.tap('Hazırım');
    other.expectError(/409/);
    await createNewTable(other, 'Renk Atak');
    await other.see('Zaten açık bir masan var');
    await other.tap('Masana dön');
    // Both phones share one seat, so the lobby counts 1/4, not 2/4.
    for (const phone of [one, other]) await phone.see('4 kişi olunca başlar · 1/4');
    await one.tap('Botlarla başla');
    await one.see(/^Gösterge taşı/, TIMEOUT_MS);
    await other.see('Maçın başka yerde açık', TIMEOUT_MS);
    await other.tap('Tamam');
    await other.see('Masa Aç');
  },

  'of two players who want the last seat, one gets it, the other is told why not, and nobody pays': async ({
    newPlayer,
  }) => {
    const [ayse, can, ece] = await Promise.all([newPlayer(), newPlayer(), newPlayer()]);
    await createNewTable(ayse, 'Pişti');
    const guests = [can, ece];
    for (const guest of guests) {
      // Either guest may lose, so both must be prepared for the refusal.
      guest.expectError(/409/);
      await guest.tap('Masalar');
      await findJoinTableButton(guest, 'Pişti').waitFor();
    }
    // Both buttons were on screen before either guest taps, so the two requests compete for the
    // one free seat.
    await Promise.all(guests.map((guest) => guest.choose(findJoinTableButton(guest, 'Pişti'))));
    // `Promise.any` takes the first guest who sees the message and ignores the other's timeout. It
    // fails only if neither sees it.
    const late = await Promise.any(guests.map((guest) => guest.see('Masa dolu.').then(() => guest)));
    const seated = guests.find((guest) => guest !== late)!;
    await seated.see('Herkes hazır olunca başlar · 0/2 hazır');
    await late.tap('Tamam');
    await late.see('100K');
    await seated.tap('Lobiden çık');
    await seated.see('100K');
  },

  'the list of tables shows new tables on top and removes closed ones': async ({ newPlayer }) => {
    const [ayse, can, ece] = await Promise.all([newPlayer(), newPlayer(), newPlayer()]);
    await createNewTable(ayse, 'Tavla');
    // Load the page in landscape and rotate the phone later. The rows must then fit the narrower screen.
    await ece.page.setViewportSize({ width: 640, height: 360 });
    await ece.reload();
    await ece.tap('Masalar');
    const row = findJoinTableButton(ece, 'Tavla');
    await row.waitFor();
    await ece.page.setViewportSize({ width: 360, height: 640 });
    const before = await row.boundingBox();
    // The button's right edge may lie at 350 at most, which leaves 10 pixels of the 360 wide
    // screen.
    if (!before || before.x + before.width > 350) throw new Error(`"Katıl" is at ${JSON.stringify(before)}`);
    await createNewTable(can, 'Pişti');
    await findJoinTableButton(ece, 'Pişti').waitFor({ timeout: TIMEOUT_MS });
    await ece.page.waitForTimeout(600);
    const after = await row.boundingBox();
    // A larger `y` is further down: the older row must have made room for the new one above it.
    if (!before || !after || after.y <= before.y) throw new Error("The newest table isn't at the top");
    await can.tap('Lobiden çık');
    await can.tap('Çık');
    await findJoinTableButton(ece, 'Pişti').waitFor({ state: 'detached', timeout: TIMEOUT_MS });
  },

  'dragging the row of games with a mouse scrolls it without choosing a game': async ({ newPlayer }) => {
    const ayse = await newPlayer();
    await ayse.tap('Masalar');
    const game = ayse.page.getByLabel(/^101 Okey, \d+ masa$/);
    const { x, y } = await ayse.boxOf(game);
    await ayse.dragMouse({ x: x + 60, y: y + 20 }, { x: x - 40, y: y + 25 });
    if ((await game.getAttribute('aria-checked')) === 'true') throw new Error('The game under the mouse was chosen');
    // Positive when the row has moved left with the mouse, which went from `x + 60` to `x - 40`.
    // If the game was at 150 and is now at 50, the distance is 100. Rounding allows for fractions
    // of a pixel.
    const distance = x - (await game.boundingBox())!.x;
    if (Math.round(distance) !== 100) throw new Error(`The mouse moved by 100, but the row by ${distance}`);
  },
};
