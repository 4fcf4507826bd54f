import type { Journeys } from './journey';
import { signIn } from './signIn';

export const finalBuild = true;

export const journeys: Journeys = {
  'the build that players get signs in and opens a tab': async ({ firstStart }) => {
    const player = await firstStart();
    await signIn(player);
    await player.see('100K');
    await player.tap('Profil');
    await player.see('Profil');
  },
};
