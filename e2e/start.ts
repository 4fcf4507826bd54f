/*
 * Checks how the app starts and what it still knows afterwards: on a first start, after a reload,
 * with full storage, with a script that doesn't load, and after an outage. `firstStart` gives a
 * player who hasn't signed in yet, while players from `newPlayer` already have an account. Since
 * guest names come from the service, the journeys read a name once and look for the same one later
 * to prove that the account is still the same.
 */
import type { Journeys } from './journey';
import { signIn } from './signIn';

/** The service chooses the names of guests, so a journey has to read them from the screen. */
const GUEST_NAME = /^Misafir \d+$/;

export const journeys: Journeys = {
  'a first start leads to the tabs and shows the name and chips of the new account': async ({ firstStart }) => {
    const player = await firstStart();
    await signIn(player);
    await player.see(GUEST_NAME);
    await player.see('100K');
  },

  "a player can sign in while the browser's storage is full, and everything is saved once there is space": async ({
    firstStart,
  }) => {
    const player = await firstStart();
    const { page } = player;
    const devTools = await page.context().newCDPSession(page);
    const { origin } = new URL(page.url());
    // One byte of quota leaves no room for the origin's data. `localStorage` has a limit of its
    // own, so its `setItem` is replaced separately below.
    await devTools.send('Storage.overrideQuotaForOrigin', { origin, quotaSize: 1 });
    // The page returns a function, which can't be copied out of the browser. `evaluateHandle`
    // keeps a reference to it, so the original `setItem` can be put back later.
    const restoreStorage = await page.evaluateHandle(() => {
      const { setItem } = Storage.prototype;
      Storage.prototype.setItem = () => {
        throw new DOMException('full', 'QuotaExceededError');
      };
      return () => Object.assign(Storage.prototype, { setItem });
    });
    await signIn(player);
    const name = await player.find(GUEST_NAME).innerText();
    await player.tap('Profil');
    await player.tap('Ayarlar');
    const musicSwitch = (checked: boolean) => page.getByRole('switch', { name: 'Menü müziği', checked });
    await musicSwitch(true).click();
    await musicSwitch(false).waitFor();

    // Leaving out `quotaSize` ends the override. Storage must work again before the reload, since
    // the switch's new state may so far exist only in memory.
    await devTools.send('Storage.overrideQuotaForOrigin', { origin });
    // `void` keeps the callback from returning `Storage.prototype`, which Playwright would
    // otherwise try to copy out of the page.
    await restoreStorage.evaluate((restore) => void restore());
    await player.tap('Geri');
    await player.tap('Profili düzenle');
    await player.type('Bio', 'Merhaba');
    await player.tap('Kaydet');
    await player.tap('Tamam');
    await player.reload();
    await player.see(name);
    await player.tap('Profil');
    await player.tap('Ayarlar');
    await musicSwitch(false).waitFor();
  },

  'cards stay white in a browser that darkens pages': async ({ firstStart }) => {
    const { page } = await firstStart();
    await page.emulateMedia({ colorScheme: 'dark' });
    const devTools = await page.context().newCDPSession(page);
    await devTools.send('Emulation.setAutoDarkModeOverride', { enabled: true });
    const white = await page.evaluate(() => {
      const card = document.body.appendChild(document.createElement('div'));
      // In a page that the browser darkens, the system colour `canvas` isn't white.
      card.style.background = 'canvas';
      return getComputedStyle(card).backgroundColor;
    });
    if (white !== 'rgb(255, 255, 255)') throw new Error(`White became ${white}`);
  },

  'a player is still signed in after a reload': async ({ newPlayer }) => {
    const player = await newPlayer();
    const name = await player.find(GUEST_NAME).innerText();
    await player.reload();
    await player.see(name);
    await player.see('100K');
  },

  'an app that fails to load reports it, and starts when the player tries again': async ({ newPlayer }) => {
    const player = await newPlayer();
    player.expectError(/ERR_FAILED/);
    const script = /\/index-.*\.js/;
    await player.page.route(script, (request) => request.abort());
    await player.reload();
    await player.see(/Pavra Okey açılamadı/);
    // Unblock the script before the retry, or it would fail the same way.
    await player.page.unroute(script);
    await player.tap('Tekrar dene');
    await player.seeFirstTab();
  },

  'two players on one service get separate accounts': async ({ newPlayer }) => {
    const [one, other] = await Promise.all([newPlayer(), newPlayer()]);
    const name = await one.find(GUEST_NAME).innerText();
    await other.seeNo(name);
  },

  'the app recovers after the service was down for a while': async ({ newPlayer, stopService, startService }) => {
    const player = await newPlayer();
    const name = await player.find(GUEST_NAME).innerText();
    await stopService();
    // If this tab's code hasn't been loaded yet, the tab can only open once the service is back.
    await player.tap('Masalar');
    await player.page.waitForTimeout(1000);
    await startService();
    // Nothing is tapped after the restart, so the tab has to recover by itself.
    await player.see('Bu seçime uygun masa yok');
    await player.reload();
    // The same name shows that the account outlived the restart of the service.
    await player.see(name);
  },
};
