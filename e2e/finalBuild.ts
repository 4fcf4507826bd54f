import type { Journeys } from './journey';

export const finalBuild = true;

export const journeys: Journeys = {
  'the build that players get signs in and opens a tab': async ({ newPlayer }) => {
    const player = await newPlayer();
    await player.see('100K');
    await player.tap('Profil');
    await player.see('Profil');
  },
};
