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

  'a page whose scripts are gone reloads once, even if the next page is as old': async ({ newPlayer }) => {
    const player = await newPlayer();
    const { page } = player;
    player.expectError(/404/);
    // In a rolling update, one server already names the new scripts while another still hands out the old page.
    const start = new URL('/', page.url()).href;
    const newest = (await (await page.request.get(start)).text()).replace('/index-', '/index-new-');
    await page.route(start, (route) =>
      route.request().isNavigationRequest() ? route.continue() : route.fulfill({ body: newest }),
    );
    const guide = /\/GuideRoute-/;
    await page.route(guide, (route) => route.fulfill({ status: 404 }));
    await page.route(/\/index-/, (route) =>
      route.request().method() === 'HEAD' ? route.fulfill({ status: 404 }) : route.continue(),
    );

    let loads = 0;
    page.on('load', () => {
      loads += 1;
    });
    const openGuide = () => player.tap('101 Okey nasıl oynanır');
    await Promise.all([page.waitForEvent('load'), openGuide()]);
    await openGuide();
    for (let tries = 0; tries < 3; tries += 1) await page.waitForResponse(guide);
    if (loads !== 1) throw new Error(`The page was loaded again ${loads} times`);
    await page.unroute(guide);
    await player.see('Adım adım');
  },
};
