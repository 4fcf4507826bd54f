import type { Journeys } from './journey';
import type { Player } from './player';
import { signIn } from './signIn';

export const journeysNeedFinalBuild = true;

export const journeys: Journeys = {
  'the production build signs a player in and opens a tab': async ({ firstStart }) => {
    const player = await firstStart();
    await signIn(player);
    await player.see('100K');
    await player.tap('Profil');
    await player.see('Profil');
  },

  'a page whose scripts are gone reloads once per build, even if old and new servers take turns': async ({
    newPlayer,
  }) => {
    const player = await newPlayer();
    const { page } = player;
    const { guide, countLoads } = await alternateBuilds(player);
    for (let build = 0; build < 2; build += 1) await Promise.all([page.waitForEvent('load'), openGuide(player)]);
    await openGuide(player);
    for (let tries = 0; tries < 3; tries += 1) await page.waitForResponse(guide);
    if (countLoads() !== 2) throw new Error(`The page reloaded ${countLoads()} times`);
    await page.unroute(guide);
    await player.see('Adım adım');
  },

  "a page whose scripts are gone doesn't reload while the browser can't store the guest's session": async ({
    firstStart,
  }) => {
    const player = await firstStart();
    const { page } = player;
    const devTools = await page.context().newCDPSession(page);
    await devTools.send('Storage.overrideQuotaForOrigin', { origin: new URL(page.url()).origin, quotaSize: 1 });
    await signIn(player);
    const { guide, countLoads } = await alternateBuilds(player);
    await openGuide(player);
    for (let tries = 0; tries < 4; tries += 1) await page.waitForResponse(guide);
    if (countLoads() > 0) throw new Error('The page reloaded');
  },
};

const openGuide = (player: Player) => player.tap('101 Okey nasıl oynanır');

/**
 * Simulates an update of the app while two servers with different builds take turns. The page can't load the guide,
 * because each request for it reaches the server with the other build.
 */
async function alternateBuilds(player: Player) {
  const { page } = player;
  player.expectError(/404/);
  const builds = [await (await page.request.get(new URL('/', page.url()).href)).text()];
  builds.push(builds[0].replace('/index-', '/./index-'));
  let loads = 0;
  // The page runs one of the two builds. Respond with the other one, both when the app looks for a newer build and when
  // it reloads the page.
  await page.route(
    ({ pathname }) => pathname === '/',
    (route) => {
      const otherBuild = builds[(loads + 1) % 2];
      if (route.request().isNavigationRequest()) loads += 1;
      return route.fulfill({ body: otherBuild, contentType: 'text/html' });
    },
  );
  const guide = /\/GuideRoute-/;
  await page.route(guide, (route) => route.fulfill({ status: 404 }));
  await page.route(/\/index-/, (route) =>
    route.request().method() === 'HEAD' ? route.fulfill({ status: 404 }) : route.continue(),
  );
  return { guide, countLoads: () => loads };
}
