/*
 * Checks that a gift can be written into chat text and found again, and that the lists about gifts
 * agree. `offer` applies server content that renames, reprices or withdraws gifts, and the content
 * is reset before each test so that none of it carries over. The last two tests fail for a gift
 * that is added to the default content alone.
 */
import { giftPictures } from '../../assets/gifts';
import { applyServerContent } from '../../core/content';
import { CONTENT_DEFAULTS } from '../../core/contentDefaults';
import { CONTENT_I18N_DEFAULTS } from '../../core/contentTranslations';
import { resetAppContent } from '../../core/start/contentLocale';
import { CAFE_GIFT_DRAWINGS, DATE_GIFT_DRAWINGS, TINTED_GIFT_DRAWINGS } from './giftArt/drawings';
import { CLASSIC_GIFT_LOOKS, DATE_GIFT_LOOKS } from './giftArt/looks';
import {
  findGift,
  GIFT_TABS,
  giftFromText,
  giftLine,
  giftsOfTier,
  parseGiftLine,
  TABLE_GIFTS,
  tableGifts,
} from './gifts';

const offer = (...items: object[]) => applyServerContent({ gifts: { items } });
beforeEach(resetAppContent);

test('parses the gift and its receiver from the message that announces it', () => {
  const diamond = findGift('diamond')!;
  const line = giftLine(diamond, 'Ali → Veli');
  expect(line).toBe('🎁 Elmas → Ali → Veli');
  // The name ends at the first arrow, so the receiver's name may contain arrows. Spaces around the
  // mark, the name and the arrow don't count.
  for (const text of [line, '  🎁Elmas→  Ali → Veli ']) {
    expect(parseGiftLine(text)).toEqual({ gift: diamond, target: 'Ali → Veli' });
  }
});

// "Saray" has the right form but names no gift. Without a name, the pattern can take the space
// itself as the name, and no gift matches that.
test.each([
  'Elmas → Ali',
  'bak 🎁 Elmas → Ali',
  '🎁 Elmas Ali',
  '🎁 Saray → Ali',
  '🎁 Elmas → ',
  '🎁 → Ali',
  '🎁 Elmas\n→ Ali',
  '',
  null,
])('%j doesn’t announce a gift', (text) => {
  expect(parseGiftLine(text)).toBeNull();
});

test('recognizes a renamed gift by both names, and one that is no longer offered', () => {
  offer({ id: 'hearts', label: 'Yürek', cost: 600 }, { id: 'tea', label: 'Çay', cost: 250, active: false });
  expect(parseGiftLine('🎁 Yürek → Ali')?.gift).toMatchObject({ id: 'hearts', cost: 600 });
  // The old name matches only the app's own entry, so this gift has the app's price of 500 and not
  // the service's 600.
  expect(parseGiftLine('🎁 Kalp → Ali')?.gift).toMatchObject({ id: 'hearts', cost: 500 });
  expect(giftFromText('Kalp hediyesi gönderildi').id).toBe('hearts');

  const ids = tableGifts().map(({ id }) => id);
  expect([ids.length, ids.includes('tea')]).toEqual([TABLE_GIFTS.length - 1, false]);
  expect(giftsOfTier('classic')[0].id).toBe('coffee');
  expect(findGift('tea')?.tier).toBe('classic');
  expect(parseGiftLine('🎁 Çay → Ali')?.gift.id).toBe('tea');
});

// "Gül Buketi" must win over "Gül", and "Kalp Balon" over "Kalp". "Yat" is found although the text
// doesn't start with it.
test.each([
  ['Gül Buketi hediyesi gönderildi', 'bouquet'],
  ['Gül hediyesi gönderildi', 'rose'],
  ['Kalp Balon hediyesi gönderildi', 'balloons'],
  ['Sana bir Yat', 'yacht'],
  ['', 'hearts'],
  [undefined, 'hearts'],
])('the private message %j shows the gift "%s"', (text, id) => {
  expect(giftFromText(text).id).toBe(id);
});

test.each<[string, object[]]>([
  ['colours in giftArt/looks.ts', [CLASSIC_GIFT_LOOKS, DATE_GIFT_LOOKS]],
  ['a drawing in giftArt/drawings.ts', [CAFE_GIFT_DRAWINGS, DATE_GIFT_DRAWINGS, TINTED_GIFT_DRAWINGS]],
  ['an image from scripts/art/make.ts', [giftPictures]],
  ...Object.entries(CONTENT_I18N_DEFAULTS.gifts).map(([lang, { labels }]): [string, object[]] => [
    `a name in ${lang}`,
    [labels],
  ]),
])('every gift has %s', (_what, lists) => {
  const ids = CONTENT_DEFAULTS.gifts.items.map(({ id }) => id);
  expect(ids.filter((id) => !lists.some((list) => Object.hasOwn(list, id)))).toEqual([]);
});

test('tables offer every gift, cheapest first', () => {
  const costs = TABLE_GIFTS.map(({ cost }) => cost);
  expect(costs).toHaveLength(CONTENT_DEFAULTS.gifts.items.length);
  // TABLE_GIFTS isn't sorted in code. It is in order only while the defaults are, and while no
  // classic gift costs more than a date gift.
  expect([...costs].sort((a, b) => a - b)).toEqual(costs);
  const inTabs = GIFT_TABS.flatMap(({ id }) => giftsOfTier(id)).map(({ id }) => id);
  expect(inTabs.sort()).toEqual(TABLE_GIFTS.map(({ id }) => id).sort());
  expect(giftsOfTier('classic').filter(({ tier }) => tier)).toEqual([]);
});
