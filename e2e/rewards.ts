/*
 * Plays through the ways to collect free chips: the daily reward, the wheel and the daily tasks.
 * Where the timing of the balance matters, a journey starts `watchBalance` before the first tap,
 * checks that nothing has changed while the prize is merely shown, and passes the recording to
 * `expectCountingUp` once the prize is collected. Several journeys also read or edit the accounts,
 * tables and notices in `state` directly, to prepare a situation or to compare it with what the
 * page shows.
 */
import type { Journeys, JourneyWorld } from './journey';
import type { Player } from './player';

/** Records every value that the balance on the first tab shows. Returns a function that returns the values so far. */
async function watchBalance(player: Player): Promise<() => Promise<string[]>> {
  // The handle refers to the live array inside the page, so each later call reads everything
  // recorded up to then. A reload destroys that array, so read the values before reloading.
  const valuesHandle = await player.page.evaluateHandle(() => {
    const seen: string[] = [];
    const recordValue = () => {
      const shown = document.querySelector('[aria-label$="çip, çip al"]')?.textContent;
      // Repeats in a row are skipped, because many mutations leave the balance as it is and
      // `expectCountingUp` demands a strict rise.
      if (shown && shown !== seen.at(-1)) seen.push(shown);
    };
    // The observer reports only later changes, so the starting balance has to be recorded here.
    recordValue();
    new MutationObserver(recordValue).observe(document, { subtree: true, childList: true, characterData: true });
    return seen;
  });
  return () => valuesHandle.jsonValue();
}

/** Checks that the balance only rose from one value to the other. A busy machine may render no values in between. */
async function expectCountingUp(shownBalances: () => Promise<string[]>, from: string, to: string) {
  const seen = await shownBalances();
  // `parseFloat` stops at the suffix, so “110K” becomes 110. The comparison holds as long as all
  // values have the same suffix.
  const values = seen.map(Number.parseFloat);
  // 100, 104, 110 passes, and so does 100, 110. A balance that jumps ahead and falls back, such as
  // 100, 110, 105, 110, fails at 105.
  const isRising = values.every((value, index) => index === 0 || value > values[index - 1]);
  if (seen[0] !== from || seen.at(-1) !== to || !isRising) throw new Error(`The balance showed ${seen}`);
}

/**
 * Takes the account that was added first, so it suits journeys with a single player.
 */
const chipsOf = ({ state }: JourneyWorld) => [...state.accounts.values()][0].chips;

export const journeys: Journeys = {
  'double taps claim the daily reward once, and the balance counts up when the coins arrive': async (world) => {
    const player = await world.newPlayer();
    await player.see('100K');
    const shownBalances = await watchBalance(player);
    await player.tap('Hediye: günlük ödülün hazır');
    await player.find('Günlük ödülü al').dblclick();
    await player.see('çip bakiyene eklendi!');
    await player.see('+10.000');
    await player.see('Seri 1/10');
    // An array turns into a string joined by commas, so this holds only if 100K is the one value
    // shown so far. Even a brief change would leave “100K,110K”.
    if (String(await shownBalances()) !== '100K')
      throw new Error(`The balance changed too early: ${await shownBalances()}`);
    await player.find('TOPLA').dblclick();
    await player.see('110K');
    await expectCountingUp(shownBalances, '100K', '110K');
    // The page could show the right sum while the account was credited twice, so the stored chips
    // are checked too: 100,000 + 10,000.
    if (chipsOf(world) !== 110_000) throw new Error(`The player has ${chipsOf(world)} chips`);

    await player.reload();
    await player.tap('Günlük ödül');
    await player.see(/^Yeni ödül .* sonra$/);
    await player.see('Seri 1/10');
    await player.tap('Günlük ödül ekranını kapat');
    await player.seeNo('Seri 1/10');

    // The page underneath can be scrolled again.
    const stage = player.find('Hemen Oyna');
    const before = (await stage.boundingBox())!.y;
    // The finger moves up by 200 points, and the page has to follow for at least half of that.
    await player.drag({ x: 180, y: 420 }, { x: 185, y: 220 });
    await player.page.waitForTimeout(500);
    const distance = before - (await stage.boundingBox())!.y;
    if (distance < 100) throw new Error(`The swipe scrolled the page by only ${distance} points`);
  },

  'a player with too few chips for a new table can collect the daily reward and finds the form unchanged': async (
    world,
  ) => {
    const player = await world.newPlayer();
    const [account] = world.state.accounts.values();
    // The account is changed behind the app's back, so the reload is needed to make the page show
    // 40 chips.
    account.chips = 40;
    await player.reload();
    await player.tap('Masalar');
    await player.tap('Yeni Masa Aç');
    await player.type('Masa adı', 'Çınaraltı');
    await player.tap('Masa Aç');
    await player.see('Çip yetmiyor');
    await player.tap('Ödülü al');
    await player.tap('Günlük ödülü al');
    await player.tap('TOPLA');
    // The name isn't typed again, so the table can only be called “Çınaraltı” if the form has kept
    // it.
    await player.tap('Masa Aç');
    await player.see('Çınaraltı');
    await player.see('4 kişi olunca başlar · 1/4');
    const [{ stake }] = world.state.tables.values();
    if (stake !== 1000) throw new Error(`The stake has changed to ${stake}`);
  },

  "a daily reward whose claim never reached the service isn't celebrated and can be claimed again": async (world) => {
    const player = await world.newPlayer();
    player.expectError(/ERR_FAILED/);
    // Only the first claim is cut off. The second one goes through, which is what the repeated tap
    // relies on.
    await player.page.route('**/v1/daily/claim', (route) => route.abort(), { times: 1 });
    await player.tap('Hediye: günlük ödülün hazır');
    await player.tap('Günlük ödülü al');
    await player.see('Bağlantı kurulamadı. Tekrar dene.');
    await player.tap('Günlük ödülü al');
    await player.see('+10.000');
    // Press the phone's back button.
    await player.page.goBack();
    // The reward counts although “TOPLA” was never tapped.
    await player.see('110K');
  },

  'a double tap spins the wheel once, and the balance changes after the player has seen the prize': async (world) => {
    const player = await world.newPlayer();
    await player.see('100K');
    const shownBalances = await watchBalance(player);
    await player.find('Şanslı çarkı çevir').dblclick();
    await player.see('ÖDÜL SENİN!', 15_000);
    if (String(await shownBalances()) !== '100K')
      throw new Error(`The balance changed too early: ${await shownBalances()}`);
    await player.find('Harika, devam et!').dblclick();
    await player.see('Yarın tekrar');
    // The prize isn't fixed here, so the expected text comes from the account: 102,500 chips would
    // give “102.5K”.
    const balanceAfter = `${chipsOf(world) / 1000}K`;
    // The prize window shows the new balance too. Wait until it has closed.
    await player.seeNo('TOPLAM BAKİYEN');
    await player.see(balanceAfter);
    await expectCountingUp(shownBalances, '100K', balanceAfter);
  },

  'the daily tasks open from a notice, pay out once and can be closed': async (world) => {
    const player = await world.newPlayer();
    const [{ id }] = world.state.accounts.values();
    const notice = {
      id: 'n1',
      title: 'Bugünün görevleri',
      body: '',
      createdAt: new Date().toISOString(),
      kind: 'info',
    };
    const leadsTo = { read: false, refId: '', screen: 'DailyTasks', actorName: '', actorAvatar: '', imageUrl: '' };
    // Notices are stored by account id. This single unread one accounts for “1 yeni” in the
    // button's name.
    world.state.notices.set(id, [{ ...notice, ...leadsTo }]);
    await player.tap('Bildirimler, 1 yeni');
    await player.tap('Bugünün görevleri');
    await player.find('3 kişiye mesaj at: 1.5K çip al').dblclick();
    await player.see('+1.5K çip kazandın!');
    await player.see('Ödül alındı');
    await player.tap('Kapat');
    await player.seeNo('Günlük Görevler');

    // The notice is still there after a reload and opens the tasks again.
    await player.reload();
    await player.tap('Bildirimler');
    await player.tap('Bugünün görevleri');
    await player.see('Ödül alındı');
  },
};
