import { t } from './texts';
import { groupDigits, lowerTr, upperTr } from './turkish';

test('Turkish letters change case as Turkish does', () => {
  expect(upperTr('ilk ığdır şöyle')).toBe('İLK IĞDIR ŞÖYLE');
  expect(lowerTr('İLK IĞDIR HEDİYE')).toBe('ilk ığdır hediye');
});

test('digits stand in groups of three', () => {
  expect([950, 1000, 1500000, -12345.6].map(groupDigits)).toEqual(['950', '1.000', '1.500.000', '12.346']);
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
