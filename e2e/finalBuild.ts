import type { Journeys } from './journey';
import { signIn } from './signIn';

export const finalBuild = true;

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
    player.expectError(/404/);
    const builds = [await (await page.request.get(new URL('/', page.url()).href)).text()];
    builds.push(builds[0].replace('/index-', '/./index-'));
    let loads = 0;
    // Whichever build the page is from, the next response is from the other one.
    await page.route(
      ({ pathname }) => pathname === '/',
      (route) => {
        const other = builds[(loads + 1) % 2];
        if (route.request().isNavigationRequest()) loads += 1;
        return route.fulfill({ body: other, contentType: 'text/html' });
      },
    );
    const guide = /\/GuideRoute-/;
    await page.route(guide, (route) => route.fulfill({ status: 404 }));
    await page.route(/\/index-/, (route) =>
      route.request().method() === 'HEAD' ? route.fulfill({ status: 404 }) : route.continue(),
    );

    const openGuide = () => player.tap('101 Okey nasıl oynanır');
    for (let build = 0; build < 2; build += 1) await Promise.all([page.waitForEvent('load'), openGuide()]);
    await openGuide();
    for (let tries = 0; tries < 3; tries += 1) await page.waitForResponse(guide);
    if (loads !== 2) throw new Error(`The page reloaded ${loads} times`);
    await page.unroute(guide);
    await player.see('Adım adım');
  },
};
