/*
 * Walks through what the home screen offers: the contest for the last tap, the prize wheel, the
 * list of games and the open tables. Where chips are at stake, the journeys compare the text on
 * the phones with the accounts in the service's own state. The contest depends on the clock, so
 * its round length is shared between the service's settings and the waiting time computed here.
 */
import type { ServiceSettings } from '../service/settings';
import { formatNumber } from '../src/ui/format';
import type { Journeys, JourneyWorld } from './journey';
import type { Player } from './player';

const ROUND_MS = 16_000;

/**
 * The service must use the same length as `untilNextRound`, or the computed wait would end in the
 * middle of a round.
 */
export const settings: Partial<ServiceSettings> = { lastClickMs: ROUND_MS };

const lastTapButton = (player: Player) => player.find(/Dokun · tahtı kap/);

/** Returns the milliseconds until the next round begins. Waiting for it keeps the following taps in one round. */
const untilNextRound = () => ROUND_MS - (Date.now() % ROUND_MS);

/** Returns all players' chips in ascending order. */
const balances = ({ state }: JourneyWorld) =>
  [...state.accounts.values()].map(({ chips }) => chips).sort((a, b) => a - b);

/**
 * Makes the next spin of the wheel fail without a response. `reachesService` is whether the service gets the request.
 */
async function loseSpin(player: Player, reachesService: boolean) {
  // The aborted request is logged on the page's console, which would fail the journey if it
  // weren't announced.
  player.expectError(/ERR_FAILED|409/);
  // Only the first spin is intercepted (`times: 1`), so a repeated one gets through to the
  // service.
  await player.page.route(
    '**/v1/wheel/spin',
    async (route) => {
      // Carries out the request and drops the response, so the service has handled a spin that the
      // phone knows nothing about.
      if (reachesService) await route.fetch();
      await route.abort();
    },
    { times: 1 },
  );
}

export const journeys: Journeys = {
  'two players compete for the last tap, and one of them wins the round': async (world) => {
    const [ayse, can] = [await world.newPlayer(), await world.newPlayer()];
    // Scroll before waiting for the round, so that the scrolling takes no time from it.
    for (const player of [ayse, can]) await lastTapButton(player).scrollIntoViewIfNeeded();
    // The extra 200 ms make sure that the round has begun. At 15,000 ms into a round, for example,
    // the wait is 1000 + 200 ms.
    await ayse.page.waitForTimeout(untilNextRound() + 200);
    // The second tap comes from the player who already leads, and must not cost her the lead.
    await lastTapButton(ayse).dblclick();
    await ayse.see('Taht sende · süre dolunca ödül senin');
    await can.see(/^Misafir \d+ önde · dokun, geç$/);
    await lastTapButton(can).click();
    await can.see('Taht sende · süre dolunca ödül senin');
    await ayse.see(/^Misafir \d+ önde · dokun, geç$/);
    // The last tap came early in the round, so nearly all of its 16 s may still have to pass. The
    // other 5 s are for the result to arrive.
    await can.see('Son dokunuş senindi!', ROUND_MS + 5000);
    await can.tap('Ödül sonucunu kapat');
    await ayse.see(/^Önceki: Misafir/);
    await ayse.seeNo('Son dokunuş senindi!');
    await ayse.seeNo('Bekle');
    await can.see('101K');
    // `String` joins the sorted balances with a comma. The loser still has 100,000 chips and the
    // winner exactly 1000 more, so a prize credited twice would give 102,000 and fail.
    if (String(balances(world)) !== '100000,101000') throw new Error(`The players have ${balances(world)} chips`);
  },

  'a spin whose response gets lost still shows the prize that was credited': async (world) => {
    const player = await world.newPlayer();
    await loseSpin(player, true);
    await player.tap('Şanslı çarkı çevir');
    await player.see('Şans senden yana!', 15_000);
    // The prize is worked out from the account, not from the page. With 102,500 chips, for
    // example, the page has to show a plus sign and the formatted 2500.
    const [chips] = balances(world);
    await player.see(`+${formatNumber(chips - 100_000)}`);
    await player.tap('Ödül sonucunu kapat');
    await player.see('Yarın tekrar');
  },

  'a spin that never reached the service can be repeated': async (world) => {
    const player = await world.newPlayer();
    await loseSpin(player, false);
    await player.tap('Şanslı çarkı çevir');
    await player.see('Çark çevrilemedi. Bağlantını kontrol et.');
    // Check this before the second spin, which does credit a prize.
    if (balances(world)[0] !== 100_000) throw new Error('A prize was credited');
    await player.tap('Tamam');
    await player.tap('Şanslı çarkı çevir');
    await player.see('Şans senden yana!', 15_000);
  },

  'the list of all games can be searched, marks upcoming games and leads to a table': async ({ newPlayer }) => {
    const player = await newPlayer();
    // Simulate a service that doesn't offer one of the games yet.
    await player.page.route('**/v1/config', async (route) => {
      const response = await route.fetch();
      const config = await response.json();
      await route.fulfill({ response, json: { ...config, gameStates: { ...config.gameStates, casus: 'soon' } } });
    });
    // The page has already loaded the real configuration, so it has to load again to get the
    // changed one.
    await player.reload();
    await player.tap('Tüm oyunlar');
    // Turkish has two letters i. Plain lowercasing turns “İ” into an i with a separate combining
    // dot, which doesn't match “Kim”.
    await player.type('Oyun ara', 'KİM');
    await player.tap('Casus Kim?, sesli oyun, Çok yakında');
    await player.see('Casus Kim? çok yakında');
    await player.tap('Tüm oyunlar');
    // The opposite case: Turkish lowercasing gives “ış”, which isn't in “Pişti”. The search has to
    // treat both letters alike to find both games.
    await player.type('Oyun ara', 'IŞ');
    await player.tap('Pişti, İlk masayı sen aç');
    await player.tap('Hemen Oyna');
    await player.see('2 kişi olunca başlar · 1/2');
  },

  'a double tap on an open table on the home screen joins it once': async ({ newPlayer }) => {
    const [owner, guest] = [await newPlayer(), await newPlayer()];
    await owner.tap('Tüm oyunlar');
    await owner.tap('Pişti, İlk masayı sen aç');
    await owner.tap('Hemen Oyna');
    await owner.see('2 kişi olunca başlar · 1/2');
    await guest.read(/: Pişti · 1\/2 · 5K$/);
    // Both clicks follow each other without a wait, so the second one can arrive while the first
    // is still being handled.
    await guest.find(/: Pişti · 1\/2 · 5K$/).dblclick();
    await guest.see('Herkes hazır olunca başlar · 0/2 hazır');
    await owner.see('Herkes hazır olunca başlar · 0/2 hazır');
    await guest.seeNo('Katılamadın');
  },
};
