/*
 * Follows content from raw input to what the app shows. `parseContent` is tested alone with valid
 * and broken sections. The other tests send responses through `applyServerContent` or stored text
 * through `hydrateAppContent`, then read the result with `getContent`. The current content and
 * language are shared by the whole module, so they are reset before each test.
 */
import { unencryptedStore } from '../platform/unencryptedStore';
import { applyServerContent, getContent, hydrateAppContent } from './content';
import { CONTENT_DEFAULTS, parseContent } from './contentDefaults';
import { leagueProgress } from './progression';
import { resetAppContent, setContentLocale } from './start/contentLocale';

/**
 * Has to equal the storage key in `content.ts`, or the hydration tests would write where nothing
 * reads.
 */
const KEY = 'app:content:v1';
const { stakes, gifts, marketing, vipPerks } = CONTENT_DEFAULTS;

beforeEach(async () => {
  resetAppContent();
  // `applyServerContent` also stores each response, so without this a later test could load
  // content left by an earlier one.
  await unencryptedStore.remove(KEY);
});

// A bad number rejects the whole rewards list: 0.5 is below the minimum of 1, so the valid 100
// goes too. Bad slices and perks are dropped one by one, but the wheel then has a single slice
// left and needs two.
test.each([
  ['daily', { rewards: [] }, CONTENT_DEFAULTS.daily],
  ['daily', { rewards: [100, 0.5] }, CONTENT_DEFAULTS.daily],
  ['daily', { rewards: [100, 200] }, { rewards: [100, 200], milestones: [] }],
  ['wheel', { slices: [{ label: '1K', chips: 1000 }, { label: '2K' }] }, CONTENT_DEFAULTS.wheel],
  ['lastClick', { roundSecs: 60, prize: '5000', cooldownSecs: 5 }, CONTENT_DEFAULTS.lastClick],
  ['vipPerks', { tagline: ' ', perks: [{ title: 'Taç' }] }, vipPerks],
  [
    'vipPerks',
    { tagline: 'VIP', perks: [{ title: 'Taç' }, {}] },
    { tagline: 'VIP', perks: [{ icon: 'crown', title: 'Taç', note: '' }] },
  ],
  ['progress', { leagueFloors: { BRONZ: 0, GUMUS: 1, ALTIN: 2, ELMAS: 3 }, xpStep: 0 }, CONTENT_DEFAULTS.progress],
] as const)('parses the section %s of %j', (section, raw, expected) => {
  expect(parseContent({ [section]: raw })[section]).toEqual(expected);
});

test('gifts can be renamed, repriced and disabled, but not added', () => {
  // Coffee's cost of 0 invalidates its whole record, so its `active: false` is ignored too. The
  // unknown planet is never looked up.
  const { items } = parseContent({
    gifts: {
      items: [
        { id: 'tea', label: 'Demli Çay', cost: 300, active: false },
        { id: 'coffee', label: 'Kahve', cost: 0, active: false },
        { id: 'planet', label: 'Gezegen', cost: 1 },
      ],
    },
  }).gifts;
  expect(items[0]).toEqual({ id: 'tea', label: 'Demli Çay', cost: 300, active: false });
  expect(items.slice(1)).toEqual(gifts.items.slice(1));
});

test('checks the stakes of each game separately', () => {
  // 7000 isn't among the stakes. The newer games then get 0 as their default, while 101 Okey keeps
  // the 7000.
  const offer = { stakes: [9000, 100, 9000], min: 100, max: 9000, default: 7000 };
  // Okey's stakes come without `min` and `max`, and its starting score of 1 is below the minimum
  // of 2, so both fall back to the built-in values.
  const parsed = parseContent({
    stakes: { renk: offer, okey101: { ...offer, rounds: [2] }, okey: { stakes: [5], startScores: [1, 30] } },
  }).stakes;
  expect(parsed.renk).toEqual({ stakes: [100, 9000], min: 100, max: 9000, default: 0, strict: false });
  expect(parsed.okey101).toMatchObject({ default: 7000, rounds: [2], defaultRounds: 2, modes: ['TEK', 'ESLI'] });
  expect(parsed.okey).toEqual(stakes.okey);
});

test('each response replaces the one before, and a missing one changes nothing', () => {
  expect(applyServerContent({ daily: { rewards: [1, 2] } })).toBe(true);
  expect(applyServerContent({ marketing: { ticker: ['Merhaba'] } })).toBe(true);
  // The second response has no `daily`, so the rewards [1, 2] of the first one are gone.
  expect(getContent()).toMatchObject({ source: 'server', daily: CONTENT_DEFAULTS.daily });
  expect(getContent().marketing).toEqual({ ...marketing, ticker: ['Merhaba'] });
  expect(applyServerContent(undefined)).toBe(false);
  expect(getContent().marketing.ticker).toEqual(['Merhaba']);
});

test('shows stored content until the service responds, and ignores damaged content', async () => {
  // Cut-off JSON makes `JSON.parse` throw. Hydration turns that into null and publishes nothing.
  await unencryptedStore.set(KEY, '{"daily":');
  await hydrateAppContent();
  expect(getContent().source).toBe('bundled');

  await unencryptedStore.set(KEY, JSON.stringify({ daily: { rewards: [7] } }));
  await hydrateAppContent();
  expect(getContent()).toMatchObject({ source: 'cache', daily: { rewards: [7] } });

  // Not awaited on purpose: the response is applied while the storage read is still pending.
  // Hydration checks the source after its read, finds 'server' and leaves the newer content alone.
  const late = hydrateAppContent();
  applyServerContent({ daily: { rewards: [9] } });
  await late;
  expect(getContent()).toMatchObject({ source: 'server', daily: { rewards: [9] } });
});

describe('in another language', () => {
  test('translates texts, and leaves numbers and untranslated sections as they are', () => {
    const before = getContent();
    setContentLocale('de');
    const content = getContent();
    expect(content.gifts.items[0]).toEqual({ ...gifts.items[0], name: 'Tee' });
    expect(content.marketing.onboarding[1].title).toBe('Chips regnen\nvom Himmel');
    expect(content.wheel).toEqual(CONTENT_DEFAULTS.wheel);
    // `toBe` checks that it is the same object: changing the language must not copy the stakes.
    expect(content.stakes).toBe(before.stakes);
    setContentLocale('');
    expect(getContent().gifts.items[0].name).toBe('Çay');
  });

  test("doesn't use the old translation of a text that the service has changed", () => {
    setContentLocale('en');
    // Translations are dropped text by text. The tea's label and the second ticker line differ
    // from the built-in Turkish, so they stay as sent, while the unchanged lines around them are
    // still translated. The list is also longer than the built-in four lines.
    applyServerContent({
      gifts: { items: [{ id: 'tea', label: 'Demli Çay', cost: 300 }] },
      marketing: { ticker: [marketing.ticker[0], 'Yeni oyun!', marketing.ticker[2], 'a', 'b', 'c'] },
    });
    const content = getContent();
    expect(content.gifts.items.map(({ name }) => name).slice(0, 2)).toEqual(['Demli Çay', 'Coffee']);
    expect(content.marketing.ticker).toEqual([
      'Tables are opening — tap Join',
      'Yeni oyun!',
      'Lucky Wheel once a day',
      'a',
      'b',
      'c',
    ]);
    expect(content.vipPerks.tagline).toBe('Profile visitors · Gold frame · VIP badge');
  });

  test("the service's translations replace the built-in ones of the same section", () => {
    // The blank title and the German list are both unusable as translations. The wheel has no
    // slices, so it keeps the built-in ones, yet its translated label still applies to the first.
    applyServerContent({
      vipPerks: { ...vipPerks, i18n: { en: { tagline: 'All yours', perks: [{ title: '  ' }] }, de: ['x'] } },
      wheel: { i18n: { en: { labels: ['One'] } } },
    });
    setContentLocale('en');
    expect(getContent().vipPerks).toEqual({ ...vipPerks, tagline: 'All yours' });
    expect(getContent().wheel.slices.map(({ label }) => label)).toEqual(['One', '5K', '500', '10K', '2K', '25K']);
    setContentLocale('de');
    // German shows the Turkish texts here, because the built-in German of this section was
    // replaced along with the rest.
    expect(getContent().vipPerks).toEqual(vipPerks);
  });
});

test('new league floors apply at once', () => {
  const player = { rank: 'GUMUS', leaguePoints: 550 };
  // GUMUS runs from 300 to 800, so 550 points are 250 of 500, which is half.
  expect(leagueProgress(player)).toMatchObject({ floor: 300, next: 800, pct: 0.5, left: 250 });
  applyServerContent({ progress: { leagueFloors: { BRONZ: 0, GUMUS: 400, ALTIN: 700, ELMAS: 1600, EFSANE: 3000 } } });
  // With floors of 400 and 700, the same 550 points are 150 of 300, again half, so only the floors
  // and the remaining points show the change.
  expect(leagueProgress(player)).toMatchObject({ floor: 400, next: 700, pct: 0.5, left: 150 });
});
