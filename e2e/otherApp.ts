import type { ServiceSettings } from '../service/settings';
import type { Journeys } from './journey';
import { sitDownAtPisti } from './lobby';
import type { Player } from './player';
import { readTableOnScreen } from './tableOnScreen';

/** While the opponent is connected, a player who isn't loses the seat after five seconds. */
export const settings: Partial<ServiceSettings> = { awayMs: 5000, gatherMs: 1000, turnMs: 60_000 };

export const journeys: Journeys = {
  'a player who gets ready and then uses another app misses the match but loses no chips': async (world) => {
    const [ayse, can] = [await world.newPlayer(), await world.newPlayer()];
    await sitDownAtPisti(ayse, can);
    await can.tap('Hazırım');
    await ayse.see('Herkes hazır olunca başlar · 1/2 hazır');
    await can.lookAway();
    await ayse.tap('Hazırım');
    await ayse.see('Masadan ayrıl');
    // Wait until a bot has the seat.
    await ayse.page.waitForTimeout(8000);
    // When the player returns, the app requests the chat of the old table once more, and the service refuses.
    can.expectError(/403/);
    await can.comeBack();
    await can.tap('Tamam');
    await can.see('Masa ücretin iade edildi.');
    await can.tap('Tamam');
    await can.see('100K');
  },

  'a match continues while one player uses another app and returns to take a turn': async (world) => {
    const players = [await world.newPlayer(), await world.newPlayer()];
    await sitDownAtPisti(players[0], players[1]);
    for (const player of players) await player.tap('Hazırım');
    for (const player of players) await player.see('Masadan ayrıl');
    const [{ match }] = world.state.tables.values();
    const [first, second] = match!.state.turn === 0 ? players : players.toReversed();
    await second.lookAway();
    await throwCard(first);
    await first.page.waitForTimeout(8000);
    await second.comeBack();
    await throwCard(second);
    await first.see('SIRA SENDE');
  },
};

async function throwCard(player: Player) {
  await player.read('SIRA SENDE');
  const card = (await readTableOnScreen(player)).find(/, oyna\b/)!;
  await player.page.touchscreen.tap(card.x, card.y);
  await player.see('Rakibin hamlesini bekle');
}
