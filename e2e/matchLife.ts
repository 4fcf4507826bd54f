/*
 * Disturbs matches with a reload, a sign-out, full storage, a second window, a blocked connection
 * or a restart of the service. A journey brings a match to a known state, disturbs it, and then
 * checks what the player finds: the same tiles, a way back, or freedom to open another table. A
 * match of one player against bots runs in the browser and is saved in `localStorage`, so some
 * steps wait for that save or change the stored record directly.
 */
import type { Journeys } from './journey';
import { sitDownAtPisti } from './lobby';
import { startNetworkProxy } from './networkProxy';
import { describeTiles, start101Together, start101WithBots, tilePositionSortKey } from './okey101';
import { Okey101Driver } from './okey101Driver';
import { Player } from './player';
import { open101Table } from './stage';

const TIMEOUT_MS = 15_000;

/**
 * Checks that a new table opens at the first attempt, and that no seat, match or dialog of an earlier table gets in the
 * way.
 */
async function openNextTable(player: Player) {
  await open101Table(player);
  await player.see('Hazırım', TIMEOUT_MS);
}

/**
 * Repeats the title of a journey below, so the two have to be renamed together.
 */
export const journeysToRepeatWithoutExtras = [
  'a match survives a reload and a sign-out, and declining to resume it frees the player',
];

export const journeys: Journeys = {
  'a match survives a reload and a sign-out, and declining to resume it frees the player': async (world) => {
    const player = await world.newPlayer();
    const driver = await start101WithBots(world, player);
    // The player may begin with a discard instead of a draw, so `playTurn` is told which of the
    // two comes first.
    const { nextMove } = await driver.lookFor('a turn', (sight) => sight.nextMove !== null, TIMEOUT_MS);
    await driver.playTurn(nextMove === 'draw');
    const { rack } = await driver.look();
    // The phone saves the match a moment after the last move.
    await player.page.waitForTimeout(600);
    // Simulate an update from an earlier version of the app, which stored only one match for the whole phone.
    await player.page.evaluate(() => {
      // The prefix ends with a colon, so it matches a key that names an owner, but not the shared
      // key written in the next step.
      const ownKey = Object.keys(localStorage).find((key) => key.startsWith('okey_saved_game_v1:')) ?? '';
      localStorage.okey_saved_game_v1 = localStorage[ownKey];
      // With the newer record gone, the reload can find the match only under the old key.
      localStorage.removeItem(ownKey);
    });
    await player.reload();
    await player.tap('Devam Et');
    // Compares the number of tiles, not their colors and values. A higher number is accepted too,
    // because the player may have drawn in the meantime.
    await driver.lookFor('the same tiles', (sight) => sight.rack.length >= rack.length, TIMEOUT_MS);

    // Dismissing the dialog keeps the match, and a pill leads back to it.
    await player.reload();
    await player.see('Devam Et');
    await player.page.waitForTimeout(500);
    // Taps a bare point of the screen, so that neither answer of the dialog is chosen.
    await player.tap({ x: 180, y: 60 });
    await player.tap('Oyuna dön');
    await driver.lookFor('the same tiles behind the pill', (sight) => sight.rack.length >= rack.length, TIMEOUT_MS);

    // The table is minimized first, because the way to sign out leads through a tab of the menu.
    await player.tap('Oyunu küçült');
    await player.tap('Profil');
    await player.tap('Çıkış yap');
    await player.tap('Yine de çık');
    await player.tap('Misafir olarak devam et');
    await player.tap('Devam Et');
    await driver.lookFor('the same tiles again', (sight) => sight.rack.length >= rack.length, TIMEOUT_MS);

    await player.reload();
    // The question opens by itself, and the button that gives up the match covers this tab.
    await player.tapTooEarly('Vazgeç, yeni oyun', 'Keşfet');
    // The early tap must have had no effect: the question is still open, and this tap answers it.
    await player.tap('Vazgeç, yeni oyun');
    await openNextTable(player);
  },

  "a phone that can't save the match deals the same tiles after a reload": async ({ newPlayer }) => {
    // Taps through the start of the match itself, without the play id that `start101WithBots`
    // passes on.
    const player = await newPlayer();
    await player.page.addInitScript(() => {
      // Keeps the original method, so that keys other than those of the saved match are still
      // stored.
      const { setItem } = Storage.prototype;
      Storage.prototype.setItem = function (key, text) {
        if (key.includes('saved_game')) throw new DOMException('The quota has been exceeded.', 'QuotaExceededError');
        setItem.call(this, key, text);
      };
    });
    // An init script runs when a page loads, not on the page that is already open. It also runs
    // again at the later reload, so the match can't be saved then either.
    await player.reload();
    await open101Table(player);
    await player.tap('Hazırım');
    await player.tap('Botlarla başla');
    const driver = new Okey101Driver(player);
    const readDealtTiles = async () => {
      await player.see(/^Gösterge taşı/, TIMEOUT_MS);
      const { rack } = await driver.lookFor('the tiles', (sight) => sight.rack.length > 20, TIMEOUT_MS);
      // Sorting by position makes the text independent of the order in which the driver lists the
      // tiles. Two different tiles that swap places still change it.
      return describeTiles(rack.sort((a, b) => tilePositionSortKey(a) - tilePositionSortKey(b)));
    };
    const first = await readDealtTiles();
    await player.reload();
    const second = await readDealtTiles();
    if (first !== second) throw new Error(`First ${first}, then ${second}`);
  },

  "a match that is open in one window isn't offered in another one, which can still take it over": async (world) => {
    const can = await world.newPlayer();
    await start101WithBots(world, can);
    // Wait until the phone has saved the match.
    await can.page.waitForTimeout(600);
    // A page of the same browser context shares its storage, so the second window belongs to the
    // same player.
    const second = new Player(await can.page.context().newPage());
    world.players.push(second);
    // Has to be announced before the second window tries to open a table. The player still has a
    // seat, so the service refuses with a 409, and the app offers the way back to that seat.
    second.expectError(/409 .*\/v1\/tables$/);
    await second.page.goto(world.address);
    await second.seeFirstTab();
    // Gives the dialog time to appear. Without this wait, `seeNo` could pass before the app has
    // offered anything.
    await second.page.waitForTimeout(2000);
    await second.seeNo('Devam Et');
    await open101Table(second);
    await second.tap('Masana dön');
    await can.tapTooEarly('Burada oyna');
    await second.tap('Masadan ayrıl');
    await second.tap('Ayrıl');
    await second.seeFirstTab();
    // The second window has left the table by now, so taking the match back only reveals that it
    // is over.
    await can.tap('Burada oyna');
    await can.see('Bu maç bitti.');
  },

  'two windows of one player start only one match': async (world) => {
    const can = await world.newPlayer();
    await open101Table(can);
    await can.tap('Hazırım');
    // Opened while the player already sits at the table, so this window shows the same table
    // without further taps.
    const second = new Player(await can.page.context().newPage());
    world.players.push(second);
    await second.page.goto(world.address);
    await second.see('Botlarla başla', TIMEOUT_MS);
    await can.tap('Botlarla başla');
    // Either window may lose the race. `Promise.any` takes the first one that shows the refusal
    // and ignores the timeout of the other; it fails only if neither window is refused.
    const refusedWindow = await Promise.any(
      [can, second].map((player) => player.see('Maçın başka yerde açık', TIMEOUT_MS).then(() => player)),
    );
    await refusedWindow.tap('Tamam');
    await refusedWindow.seeFirstTab();
    // If `second` was refused, `can` has to show the match, and the other way round.
    await (refusedWindow === can ? second : can).see(/^Gösterge taşı/, TIMEOUT_MS);
  },

  'a match on the service is resumed after a reload, even with only bots left in it': async ({ newPlayer }) => {
    const [ayse, can] = [await newPlayer(), await newPlayer()];
    await start101Together(ayse, can);
    const driver = new Okey101Driver(ayse);
    await driver.lookFor('the dealt tiles', ({ rack }) => rack.length >= 21, TIMEOUT_MS);
    // Sorting changes the order of the rack, so the comparison below also checks that this order
    // survives the reload.
    await ayse.find(/^SIRALI/).tap();
    await ayse.page.waitForTimeout(800);
    await can.tap('Masadan ayrıl');
    await can.tap('Ayrıl');
    await ayse.see(/^Misafir \d+ masadan ayrıldı, yerine \S+ oynuyor$/);
    await can.seeFirstTab();
    const before = await driver.look();
    await ayse.reload();
    const after = await driver.lookFor('the tiles again', ({ rack }) => rack.length >= 21, TIMEOUT_MS);
    const [left, found] = [before, after].map(({ rack }) =>
      describeTiles(rack.sort((a, b) => tilePositionSortKey(a) - tilePositionSortKey(b))),
    );
    if (found !== left) throw new Error(`${left} became ${found}`);
  },

  "a player whose phone can't reach the match keeps the seat until giving it up": async ({ newPlayer }) => {
    const [ayse, can] = [await newPlayer(), await newPlayer()];
    // Only the connection to the match is blocked.
    await can.page.routeWebSocket(/\/ws\/og$/, () => {});
    // The route applies to sockets that are opened after it was set, so the page has to load
    // again.
    await can.reload();
    for (const player of [ayse, can]) {
      await open101Table(player);
      await player.tap('Hazırım');
    }
    await ayse.see(/2\/2 hazır/, TIMEOUT_MS);
    await ayse.tap('Botlarla başla');
    await ayse.see(/^Gösterge taşı/, TIMEOUT_MS);
    // Leaving the connecting screen doesn't give up the seat, so the pill still leads back to the
    // match.
    await can.tap('Geri');
    await can.tap('Oyuna dön');
    await can.see('Oyun sunucusuna bağlanılıyor…');
    await can.tap('Geri');

    // The seat is still taken, so opening another table is refused with a 409. The dialog that
    // follows is where the player finally gives up the seat.
    can.expectError(/409 .*\/v1\/tables$/);
    await open101Table(can);
    await can.tap('Masadan kalk');
    await can.tap('Ayrıl');
    await can.tap('Tamam');
    await can.seeNo('Oyuna dön');
  },

  'a match interrupted by a restart of the service can be continued, even an hour later': async (world) => {
    const [ayse, can] = [await world.newPlayer(), await world.newPlayer()];
    await sitDownAtPisti(ayse, can);
    for (const player of [ayse, can]) await player.tap('Hazırım');
    for (const player of [ayse, can]) await player.see('Masadan ayrıl', TIMEOUT_MS);
    // Give the phone time to save how to return to the match.
    await ayse.page.waitForTimeout(1000);
    // Leave the app first, because it saves the record again when its page closes.
    await ayse.page.goto(`${world.address}/gizlilik`);
    // This page has the same origin as the app, so it can reach the same `localStorage`.
    await ayse.page.evaluate(() => {
      // Moves `at` back by 3,600,000 ms, which is one hour, and keeps the other fields as they
      // are.
      const record = JSON.parse(localStorage['@pavra/resume_v1']);
      localStorage['@pavra/resume_v1'] = JSON.stringify({ ...record, at: record.at - 3_600_000 });
    });
    // No page of the app is open while the service is down, so the next visit has to rely on the
    // stored record.
    await ayse.page.goto('about:blank');
    await world.stopService();
    await world.startService();
    await ayse.page.goto(world.address);
    await ayse.see('Masadan ayrıl', TIMEOUT_MS);
  },

  'a match that ends offline is paid out after a reload': async (world) => {
    const proxy = await startNetworkProxy(world.address);
    const player = await world.newPlayer(proxy.address);
    const driver = await start101WithBots(world, player);
    // The browser logs requests that fail without a response.
    player.expectError(/ERR_|WebSocket/);
    proxy.disconnect();
    // The whole hand is played without a connection, so its result can't reach the service before
    // `reconnect`.
    await driver.playHand();
    await player.tap('Sonuçlar için dokun');
    await player.see('Masa sıralaması');

    // The table closes when its only player leaves. If the phone asks for it after that, the browser logs a 404.
    player.expectError(/404 .*\/v1\/tables\//);
    proxy.reconnect();
    await player.reload();
    // The balance is above the 100K that players start with, so the result has arrived.
    await player.see('115K', TIMEOUT_MS);
    await openNextTable(player);
    proxy.close();
  },
};
