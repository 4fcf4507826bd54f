/*
 * Checks the Turkish text helpers with tables of sample names, numbers and times, and ends with
 * how missing translations fall back. Each table row runs as a test of its own. The tests share no
 * state, so their order doesn't matter.
 */
import { t } from './texts';
import { foldSearch, groupDigits, lowerTr, upperTr, withLocative } from './turkish';

test('changes the case of Turkish letters by Turkish rules', () => {
  expect(upperTr('ilk ığdır şöyle')).toBe('İLK IĞDIR ŞÖYLE');
  // Plain toLowerCase would turn "İ" into "i" plus a combining dot, which looks right but isn't
  // equal to "i".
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
  ['misafir ٤٨٢٣', 'Misafir 4823'],
  ['misafir ۴۸۲۳', 'Misafir 4823'],
  // Some phones and other services write it like this: each letter followed by its mark.
  ['Gökçe', 'Gökçe'.normalize('NFD')],
])('a search for %s finds %s', (typed, name) => {
  // Both sides are folded because the folded form isn't a correct spelling: "Işıl" becomes "isil",
  // which matches only another folded text.
  expect(foldSearch(name)).toBe(foldSearch(typed));
});

test('groups digits in threes', () => {
  // The last amount loses its sign, is rounded to 12346 and then gets its dot.
  expect([950, 1000, 1500000, -12345.6].map(groupDigits)).toEqual(['950', '1.000', '1.500.000', '12.346']);
});

test.each([
  ['Umut', "Umut'ta"],
  ['Işık', "Işık'ta"],
  ['Sinan', "Sinan'da"],
  ['Oğuz', "Oğuz'da"],
  ['Cem', "Cem'de"],
  ['KADIR', "KADIR'da"],
  ['Kemal', "Kemal'de"],
  ['NİHAL ♥', "NİHAL ♥'de"],
  ['Şevval', "Şevval'de"],
  ['İKBAL', "İKBAL'de"],
  ['Resul', "Resul'de"],
  ['Vural', "Vural'da"],
  ['Kırklareli', "Kırklareli'nde"],
  ['Veli', "Veli'de"],
  ['Leylâ', "Leylâ'da"],
  ['NİGÂR', "NİGÂR'da"],
  ['Celâl', "Celâl'de"],
  ['Resûl', "Resûl'de"],
  ['Hulkî', "Hulkî'de"],
  ['André', "André'de"],
  ['BRK', "BRK'te"],
  ['k', "k'de"],
  ['Sevgi7', "Sevgi7'de"],
  ['Işıl K.', "Işıl K.'de"],
  ['Ali ♥', "Ali ♥'de"],
  ['Can ♥', "Can ♥'da"],
  [' Ali ', "Ali'de"],
  ['  ', ''],
])('adds the locative ending to "%s": %s', (name, place) => {
  expect(withLocative(name)).toBe(place);
});

test.each([
  ["'da", 'Cihan *.', 'A I O U'],
  ["'de", 'Cihan *.', 'B C Ç D E F G Ğ H İ J K L M N Ö P R S Ş T Ü V Y Z'],
  ["'da", 'Elif *', 'A I O U'],
  ["'de", 'Oğuz *', 'B C Ç D E F G Ğ H İ J K L M N Ö P R S Ş T Ü V Y Z'],
  ["'da", 'Misafir *', '4826 4829 4810 4830 4890 0'],
  ["'ta", 'Misafir *', '4840 4860'],
  ["'te", 'Oğuz *', '4823 4824 4825 4870'],
  ["'de", 'Oğuz *', '4821 4822 4827 4828 4820 4850 4880 4800 4000'],
  ["'da", 'bugün *', '00:00 06:00 09:00 10:00 16:00 19:00 10:10 16:06 21:30'],
  ["'ta", 'bugün *', '12:40'],
  ["'te", 'bugün *', '03:00 04:00 05:00 13:00 14:00 15:00 23:00 21:03'],
  ["'de", 'bugün *', '01:00 02:00 07:00 08:00 11:00 12:00 17:00 18:00 20:00 21:00 22:00 20:20 00:50'],
])('the ending is %s if * in "%s" is one of: %s', (ending, name, endings) => {
  // Each item takes the place of the star: "Misafir *" with 4860 gives "Misafir 4860", where the
  // 60 (altmış) calls for both the hard "t" and the "a".
  const names = endings.split(' ').map((last) => name.replace('*', last));
  expect(names.map(withLocative)).toEqual(names.map((one) => one + ending));
});

test('a missing translation falls back to Turkish, and an unknown key to itself', () => {
  expect([t('pushHint', 'en'), t('settings', 'fr'), t('settings'), t('settings', 'de')]).toEqual([
    'FCM yakında',
    'Ayarlar',
    'Ayarlar',
    'Einstellungen',
  ]);
  // Plain objects inherit a property named "constructor", so a bare property lookup would find a
  // function here instead of falling back to the key.
  expect(t('constructor', 'de')).toBe('constructor');
});
