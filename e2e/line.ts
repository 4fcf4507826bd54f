/*
 * Checks how a match and the app survive trouble with the connection: a line that goes silent, a
 * second window of the same player, and a start with no service in reach. Each journey waits for
 * the notice that the player should see, then for the table or lobby to be usable again without a
 * new sign-in.
 */
import type { Settings } from '../service/settings';
import { layCable } from './cable';
import type { Journeys } from './journey';
import { getReady, meet } from './lobby';
import { Player } from './player';
import { playGame } from './stage';

/** Time to lose a line and to find another one within a turn. */
export const settings: Partial<Settings> = { countdownMs: 2000, turnMs: 60_000 };

export const journeys: Journeys = {
  'a match goes on over a new line when the old one has died without a word': async (world) => {
    const ayse = await world.newPlayer();
    const cable = await layCable(world.address);
    // Only this player goes through the cable, so the other one's connection stays intact
    // throughout.
    const can = await world.newPlayer(cable.address);
    await meet(can, ayse);
    await getReady(can, ayse);
    for (const player of [ayse, can]) await player.see('Masadan ayrıl');

    can.expectError(/ERR_|WebSocket/);
    cable.fallSilent();
    // Nobody plays: only the long quiet tells that something is wrong.
    await can.see('Bağlantı yeniden kuruluyor…', 40_000);
    cable.plugIn();
    await can.seeNo('Bağlantı yeniden kuruluyor…', 30_000);
    cable.remove();
  },

  'of two windows of one player the newer one plays, until the player comes back to the other': async (world) => {
    const [ayse, can] = [await world.newPlayer(), await world.newPlayer()];
    await meet(ayse, can);
    await getReady(ayse, can);
    await can.see('Masadan ayrıl');
    await can.page.waitForTimeout(1000);

    // A page in the same browser context shares its `localStorage`, so the new window opens with
    // the same session and is the same player.
    const second = new Player(await can.page.context().newPage());
    // Only listed players have their console errors checked and their screens saved after a
    // failure.
    world.players.push(second);
    await second.page.goto(world.address);
    await second.see('Masadan ayrıl');
    await can.see('Maçın başka yerde açık');
    // Leaves time for the windows to take the match from each other in turns, which must not
    // happen.
    await can.page.waitForTimeout(3000);
    await second.seeNo('Maçın başka yerde açık');
    await second.reload();
    await second.see('Masadan ayrıl');

    await can.tap('Burada oyna');
    await second.see('Maçın başka yerde açık');
    await second.tap('Tamam');
    await second.tap('Geri dön');
    await second.see('Hemen Oyna');
    // Leaving the window has not given up the seat.
    await can.page.waitForTimeout(2000);
    await can.see('Masadan ayrıl');
    await can.seeNo('Bağlantı yeniden kuruluyor…');
  },

  'a start without a line is made up for as soon as there is one': async ({ newPlayer }) => {
    const player = await newPlayer();
    player.expectError(/ERR_FAILED|WebSocket/);
    await player.page.route(/\/v1\//, (request) => request.abort());
    await player.reload();
    // Requests to the service are aborted, so this balance can't come from a response to the
    // reload.
    await player.see('100K');
    await player.page.waitForTimeout(3000);
    await player.page.unroute(/\/v1\//);
    // The page isn't reloaded after the line is back. The app has to recover by itself within
    // these 4 s.
    await player.page.waitForTimeout(4000);
    await playGame(player, 'Pişti');
    await player.see('2 kişi olunca başlar · 1/2');
  },
};
