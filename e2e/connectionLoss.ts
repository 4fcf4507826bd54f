/*
 * Runs three journeys in which a player loses the service or opens the match in a second window,
 * and checks that the app recovers without giving up the seat. The first puts a proxy between one
 * phone and the service, the second opens another page in the same browser context, and the third
 * aborts requests inside the page. Where a connection breaks, `expectError` comes before the
 * break.
 */
import type { ServiceSettings } from '../service/settings';
import type { Journeys } from './journey';
import { makeBothReady, sitDownAtPisti } from './lobby';
import { startNetworkProxy } from './networkProxy';
import { Player } from './player';
import { startQuickPlay } from './stage';

/** Turns last long enough to lose the connection and find a new one. */
export const settings: Partial<ServiceSettings> = { countdownMs: 2000, turnMs: 60_000 };

export const journeys: Journeys = {
  'a match continues on a new connection after the old one has silently died': async (world) => {
    const ayse = await world.newPlayer();
    const proxy = await startNetworkProxy(world.address);
    // `can` connects through the proxy and `ayse` directly, so a stall cuts off one of the two
    // players.
    const can = await world.newPlayer(proxy.address);
    await sitDownAtPisti(can, ayse);
    await makeBothReady(can, ayse);
    for (const player of [ayse, can]) await player.see('Masadan ayrıl');

    can.expectError(/ERR_|WebSocket/);
    proxy.stall();
    // Nobody makes a move, so only the long silence reveals the problem.
    await can.see('Bağlantı yeniden kuruluyor…', 40_000);
    proxy.reconnect();
    await can.seeNo('Bağlantı yeniden kuruluyor…', 30_000);
    proxy.close();
  },

  'the newer of two windows gets the match until the player takes it back in the other one': async (world) => {
    const [ayse, can] = [await world.newPlayer(), await world.newPlayer()];
    await sitDownAtPisti(ayse, can);
    await makeBothReady(ayse, can);
    await can.see('Masadan ayrıl');
    await can.page.waitForTimeout(1000);

    // Pages of one browser context share local storage and cookies, so the second window opens as
    // the same player.
    const second = new Player(await can.page.context().newPage());
    world.players.push(second);
    await second.page.goto(world.address);
    await second.see('Masadan ayrıl');
    await can.see('Maçın başka yerde açık');
    // The pause gives the older window time to reconnect by itself, which would take the match
    // back from the newer one.
    await can.page.waitForTimeout(3000);
    await second.seeNo('Maçın başka yerde açık');
    await second.reload();
    await second.see('Masadan ayrıl');

    await can.tap('Burada oyna');
    await second.see('Maçın başka yerde açık');
    await second.tap('Tamam');
    await second.tap('Geri dön');
    await second.seeFirstTab();
    // The player has left the table's screen in the other window. That must not give up the seat.
    await can.page.waitForTimeout(2000);
    await can.see('Masadan ayrıl');
    await can.seeNo('Bağlantı yeniden kuruluyor…');
  },

  'the app catches up with the service after a start without a connection': async ({ newPlayer }) => {
    const player = await newPlayer();
    player.expectError(/ERR_FAILED|WebSocket/);
    // Must be in place before the reload, so that `100K` has to appear without an answer to these
    // requests.
    await player.page.route(/\/v1\//, (request) => request.abort());
    await player.reload();
    await player.see('100K');
    await player.page.waitForTimeout(3000);
    await player.page.unroute(/\/v1\//);
    // Nothing reloads the page after the requests work again, so the app has to recover by itself
    // in this time.
    await player.page.waitForTimeout(4000);
    await startQuickPlay(player, 'Pişti');
    await player.see('2 kişi olunca başlar · 1/2');
  },
};
