/*
 * Lets a player get ready and leave the app before the match starts, then checks that a bot took
 * over and the fee came back.
 */
import type { Settings } from '../service/settings';
import type { Journeys } from './journey';
import { meet } from './lobby';

/** A seat is kept for a few seconds only. */
export const settings: Partial<Settings> = { awayMs: 5000, gatherMs: 1000, turnMs: 60_000 };

export const journeys: Journeys = {
  'who gets ready and looks at another app misses a match, but no chips': async (world) => {
    const [ayse, can] = [await world.newPlayer(), await world.newPlayer()];
    await meet(ayse, can);
    await can.tap('Hazırım');
    await ayse.see('Herkes hazır olunca başlar · 1/2 hazır');
    await can.lookAway();
    await ayse.tap('Hazırım');
    await ayse.see('Masadan ayrıl');
    // A bot has the seat now.
    await ayse.page.waitForTimeout(8000);
    // The wait of 8000 ms is longer than `awayMs`, 5000, so the seat is already lost on returning.
    await can.comeBack();
    await can.tap('Tamam');
    await can.see('Masa ücretin iade edildi.');
    await can.tap('Tamam');
    await can.see('100K');
  },
};
