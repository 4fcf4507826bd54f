/*
 * Checks which visitors count as new and how player ids are brought to a fixed length.
 */
import type { ProfileViewer } from '../../core/service/socialApi';
import { shortPlayerId } from '../kit/shortPlayerId';
import { countNewViewers } from './viewers';

test('visitors are new if they came after the player last opened the list, however old the report is', () => {
  const viewers = [10, '100', undefined, 1000].map((ago) => ({ ago }) as unknown as ProfileViewer);
  const at = 5_000_000;
  // The list was opened 500 seconds before the report: 10 and '100' are more recent, 1000 is
  // older, and the missing time isn't counted.
  expect(countNewViewers({ report: { viewers }, at, seen: at - 500_000 })).toBe(2);
  expect(countNewViewers({ report: { viewers }, at, seen: 0 })).toBe(3);
  expect(countNewViewers({ report: {}, at, seen: 0 })).toBe(0);
});

test.each([
  ['4512345678', '4512345678'],
  ['p42', '1111111142'],
  ['123456789012', '1234567890'],
  ['abc', '1111111111'],
])('shows the id %s as %s', (id, shown) => {
  expect(shortPlayerId(id, 10)).toBe(shown);
});
