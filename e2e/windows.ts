/*
 * Checks that a starting match covers the pages a player has opened over a minimised lobby.
 */
import type { Journeys } from './journey';
import { meet, SOON_MS } from './lobby';

export const journeys: Journeys = {
  'a match begins in front of whatever its player looks at': async ({ newPlayer }) => {
    const [ayse, can] = [await newPlayer(), await newPlayer()];
    await meet(ayse, can);
    await ayse.tap('Hazırım');
    await ayse.tap('Lobiyi küçült');
    await ayse.tap('Profil');
    await ayse.tap('Lig yolculuğunu aç');
    await ayse.see('Tüm rütbeler, tek sayfada');
    // With both players ready, the match starts while the first one still has the league page
    // open.
    await can.tap('Hazırım');
    await ayse.see('Masadan ayrıl', SOON_MS);
    // Only what lies on top can be tapped.
    await ayse.find('Masadan ayrıl').click({ timeout: 5000 });
    // The question appears only if the tap got through.
    await ayse.see('Masadan ayrıl?');
  },
};
