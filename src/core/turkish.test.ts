import { t } from './texts';
import { foldSearch, groupDigits, lowerTr, upperTr, withLocative } from './turkish';

test('Turkish letters change case as Turkish does', () => {
  expect(upperTr('ilk ığdır şöyle')).toBe('İLK IĞDIR ŞÖYLE');
  expect(lowerTr('İLK IĞDIR HEDİYE')).toBe('ilk ığdır hediye');
});

test.each([
  ['istanbul', 'İstanbul'],
  ['ISTANBUL', 'İstanbul'],
  ['İZMİR', 'izmir'],
  ['IŞIL', 'Işıl'],
  ['cigdem', ' Çiğdem '],
  ['izzet', 'I\u0307zzet'],
  ['kazim', 'Kâzım'],
  // As some phones and other services write it: each letter followed by its mark.
  ['Gökçe', 'Gökçe'.normalize('NFD')],
])('a search for %s finds %s', (typed, name) => {
  expect(foldSearch(name)).toBe(foldSearch(typed));
});

test('digits stand in groups of three', () => {
  expect([950, 1000, 1500000, -12345.6].map(groupDigits)).toEqual(['950', '1.000', '1.500.000', '12.346']);
});

test.each([
  ['Umut', "Umut'ta"],
  ['Işık', "Işık'ta"],
  ['Sinan', "Sinan'da"],
  ['Oğuz', "Oğuz'da"],
  ['Cem', "Cem'de"],
  ['KADIR', "KADIR'da"],
  ['BRK', "BRK'te"],
  ['Sevgi7', "Sevgi7'de"],
  [' Ali ', "Ali'de"],
  ['  ', ''],
])('the turn is at %s: %s', (name, place) => {
  expect(withLocative(name)).toBe(place);
});

test('a missing text is Turkish, and a missing key is itself', () => {
  expect([t('pushHint', 'en'), t('settings', 'fr'), t('settings'), t('settings', 'de')]).toEqual([
    'FCM yakında',
    'Ayarlar',
    'Ayarlar',
    'Einstellungen',
  ]);
  expect(t('constructor', 'de')).toBe('constructor');
});
