/*
 * Exercises the intro, sign-in, sign-out and the age gate through the visible Turkish texts of the
 * app. Each journey gets its players from the world it receives, and most steps wait for a text
 * before the next tap. The two journeys with a second window open it in the first one's browser
 * context, so that both share one stored session.
 */
import type { Journeys } from './journey';
import { Player } from './player';
import { passAgeGate } from './signIn';

export const journeys: Journeys = {
  'swiping leads through the intro to its last slide': async ({ firstStart }) => {
    const player = await firstStart();
    await player.see('Sonraki');
    // Runs for slides 1, 2 and 3, so three swipes lead from the first slide to the fourth.
    for (let slide = 1; slide < 4; slide += 1) {
      await player.drag({ x: 340, y: 430 }, { x: 20, y: 430 }, { steps: 6 });
      await player.page.waitForTimeout(700);
    }
    await player.tap('Hemen başla');
    await player.see('Misafir olarak devam et');
  },

  'a guest can link a Google account and sign in with it afterwards': async ({ newPlayer }) => {
    const player = await newPlayer();
    await player.tap('Profil');
    await player.tap('Hesabını kaydet');
    await player.tap('Google ile giriş');
    await player.tap(player.find(/Elif Yıldız/));
    await player.see(/Hesabın Google hesabına bağlandı/);
    await player.tap('Tamam');
    // Matches the name with a number, such as "Elif Yıldız, 27", but not the bare name.
    await player.see(/^Elif Yıldız, \d+$/);
    await player.see('100K');

    await player.tap('Çıkış yap');
    await player.see('Hesabından çıkış yapılsın mı?');
    // The button that confirms differs from the one that asks only in its capital Y.
    await player.tap('Çıkış Yap');
    await player.tap('Google ile giriş');
    await player.tap(player.find(/Elif Yıldız/));
    await player.seeFirstTab();
    await player.see('Elif Yıldız');
  },

  'signing out in one window signs out the other one too, and the next player stays signed in': async (world) => {
    // The first window later signs in as Mert instead of Elif, so a leftover of her session would
    // show up as the wrong name.
    await world.newMember('Mert Kaya');
    const elif = await world.newMember('Elif Yıldız');
    const second = new Player(await elif.page.context().newPage());
    world.players.push(second);
    await second.page.goto(world.address);
    await second.seeFirstTab();
    // Cards that mount in the second window during the sign-out may still send their first request, without a session.
    second.expectError(/401.*(events|last-click|wheel)/);
    await elif.tap('Profil');
    await elif.tap('Çıkış yap');
    await elif.tap('Çıkış Yap');
    await second.see('Google ile giriş');
    // Bring the first window to the front, because some browsers rarely render a page that is behind another one.
    await elif.page.bringToFront();
    await elif.tap('Google ile giriş');
    await elif.tap(elif.find(/Mert Kaya/));
    await elif.see('Mert Kaya');
    // The second window never signs in itself. After its reload, it has to pick up Mert's session
    // from the shared storage.
    for (const player of [second, elif]) {
      await player.reload();
      await player.see('Mert Kaya');
    }
  },

  'two windows that load at once with an expired access token both stay signed in': async (world) => {
    const mert = await world.newMember('Mert Kaya');
    const second = new Player(await mert.page.context().newPage());
    world.players.push(second);
    await second.page.goto(world.address);
    await second.seeFirstTab();
    for (const player of world.players) player.expectError(/401/);
    // Expires the sessions only after both windows have loaded, so that the reloads are the first
    // to meet the expired tokens.
    for (const session of world.state.sessions.values()) session.accessUntil = 0;
    // Reloads in parallel. One after the other, the first window could renew the session before
    // the second one needs it.
    await Promise.all(world.players.map(({ page }) => page.reload()));
    for (const player of world.players) await player.seeFirstTab();
  },

  'checkboxes and radio buttons report their state to screen readers': async ({ firstStart }) => {
    const player = await firstStart();
    await player.tap('Tanıtımı atla');
    await player.tap('Misafir olarak devam et');
    // The filter is the actual check: without a reported state of "unchecked", nothing matches and
    // the click times out.
    await player.page.getByRole('checkbox', { checked: false }).first().click();
    await player.page.getByRole('checkbox', { checked: true }).waitFor();
    await player.reload();
    await passAgeGate(player);
    await player.page.getByRole('radio', { name: 'Kız', checked: false }).click();
    await player.page.getByRole('radio', { name: 'Kız', checked: true }).waitFor();
  },

  'a birth date under 18 blocks the phone, even after a restart': async ({ firstStart }) => {
    const player = await firstStart();
    player.expectError(/403/);
    await player.tap('Tanıtımı atla');
    await player.tap('Misafir olarak devam et');
    // With 1 January as the birthday, the player is exactly 12 on any day of the year.
    await passAgeGate(player, '01', '01', String(new Date().getFullYear() - 12));
    await player.see('Pavra 18 yaş üzeri içindir');
    await player.see(/Bu cihazdan tekrar deneme: \d\d\.\d\d\.\d{4} \d\d:\d\d/);
    await player.reload();
    await player.see('Pavra 18 yaş üzeri içindir');
  },

  'the sign-in sheet reports a missing connection and works once the service is back': async ({
    firstStart,
    stopService,
    startService,
  }) => {
    const player = await firstStart();
    await player.tap('Tanıtımı atla');
    await player.see('Misafir olarak devam et');
    // Stops the service only once the sheet is open, because the page itself must already be
    // loaded.
    await stopService();
    await player.tap('Misafir olarak devam et');
    await player.see('İnternet bağlantısı yok.');
    await startService();
    // Taps the same button again without a reload, so the sheet has to recover from the failure by
    // itself.
    await player.tap('Misafir olarak devam et');
    await player.see('Doğum günü');
  },
};
