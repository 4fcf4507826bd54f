/*
 * Covers the path from a manifest on the server to a Release: parsing, version comparison, the
 * texts shown to the player, and the fetch itself. The parsing tables start from one minimal valid
 * manifest and change a few fields per row, so a row fails or passes because of those fields.
 */
import { installFakeService } from '../../core/service/fakeService';
import {
  fetchLatestRelease,
  formatMegabytes,
  isNewerVersion,
  parseLatest,
  progressPercent,
  toVersionCode,
} from './release';

const ADDRESS = 'https://indir.ornek.test/app/android/latest.json';
/**
 * Two characters repeated 32 times make the 64 hex digits that parseLatest demands.
 */
const DIGEST = 'ab'.repeat(32);
const manifest = { versionCode: 41, url: 'pkg/app.apk', sha256: DIGEST, size: 1_310_720 };
/**
 * What the minimal manifest yields. The version name falls back to the code, and the relative
 * address replaces the last part of ADDRESS.
 */
const release = {
  versionCode: 41,
  versionName: '41',
  url: 'https://indir.ornek.test/app/android/pkg/app.apk',
  sha256: DIGEST,
  size: 1_310_720,
  notes: '',
  mandatory: false,
};

// The second column changes the manifest, the third the expected release. An empty third column
// means that the input is normalised or ignored. In the row with several lines, the 7 is dropped
// and the outer space trimmed.
test.each([
  ['only the required fields', {}, {}],
  ['numbers as strings', { versionCode: ' 41 ', size: '1310720' }, {}],
  ['an uppercase digest', { sha256: ` ${DIGEST.toUpperCase()} ` }, {}],
  ['an address on the same host', { url: '/dl/app.apk' }, { url: 'https://indir.ornek.test/dl/app.apk' }],
  ['an address on another host', { url: 'HTTPS://Other.test/a.apk' }, { url: 'HTTPS://Other.test/a.apk' }],
  ['notes in several lines', { notes: ['Yeni masa', 7, 'Hızlı açılış '] }, { notes: 'Yeni masa\nHızlı açılış' }],
  ['a version name', { versionName: ' 2.4 ', mandatory: true }, { versionName: '2.4', mandatory: true }],
  ['optional fields of the wrong type', { versionName: '  ', notes: 3, mandatory: 'true' }, {}],
])('reads a manifest with %s', (_what, change, expected) => {
  expect(parseLatest({ ...manifest, ...change }, ADDRESS)).toEqual({ ...release, ...expected });
});

// The digest of 'xy' has the right length, so it tests the characters alone.
test.each([
  ['no version', { versionCode: 0 }],
  ['no size', { size: undefined }],
  ['a digest that is too short', { sha256: DIGEST.slice(1) }],
  ['a digest with invalid characters', { sha256: 'xy'.repeat(32) }],
  ['a package on the phone itself', { url: 'file:///sdcard/app.apk' }],
  ['a package that isn’t on a web server', { url: 'ftp://ornek.test/app.apk' }],
])('rejects a manifest with %s', (_what, change) => {
  expect(parseLatest({ ...manifest, ...change }, ADDRESS)).toBeNull();
});

test('accepts only positive integers as versions, and only a greater one as newer', () => {
  expect(['007', 1e3, ' 12 '].map(toVersionCode)).toEqual([7, 1000, 12]);
  // The long number exceeds the safe integers. Neither true nor [3] is coerced to a number.
  const wrong = [0, -3, 12.5, '+3', '1.0', '1e3', '', '99999999999999999', true, [3], null];
  expect(wrong.map(toVersionCode)).toEqual(wrong.map(() => null));
  expect([isNewerVersion(41, 40), isNewerVersion('41', 40)]).toEqual([true, true]);
  // An unknown installed version, 0 or undefined, never counts as older.
  expect([isNewerVersion(40, 40), isNewerVersion(41, 0), isNewerVersion(41, undefined)]).toEqual([false, false, false]);
});

test('formats sizes and progress for the player', () => {
  expect([25_690_112, 1_310_720, 1_048_576, -5].map(formatMegabytes)).toEqual([
    '24,5 MB',
    '1,3 MB',
    '1,0 MB',
    '0,0 MB',
  ]);
  // 29 / 100 * 100 is slightly below 29 in floating point, so rounding down gives 28.
  const shown = [progressPercent(29, 100), progressPercent(2000, 1000), progressPercent(50, 0), progressPercent(0, 9)];
  expect(shown).toEqual([28, 100, 0, 0]);
});

test('returns null if the server has no release, and rejects if it is unreachable or a captive portal responds', async () => {
  // The request address ends in the current time, and the fake route needs it to be fixed.
  jest.spyOn(Date, 'now').mockReturnValue(5);
  const fetchRelease = (answer: Parameters<typeof installFakeService>[0][string], timeoutMs?: number) => {
    installFakeService({ 'GET /app/android/latest.json?t=5': answer });
    return fetchLatestRelease(ADDRESS, timeoutMs);
  };
  await expect(fetchRelease({ json: manifest })).resolves.toEqual(release);
  // An error status returns null before the body is parsed. The HTML page below has a successful
  // status, so JSON.parse throws.
  await expect(fetchRelease({ status: 404, text: '' })).resolves.toBeNull();
  await expect(fetchRelease({ text: '<html>Giriş yap</html>' })).rejects.toThrow();
  // With no answer at all, the abort after 10 ms makes fetch reject.
  await expect(fetchRelease('silent', 10)).rejects.toThrow();
  jest.restoreAllMocks();
});
