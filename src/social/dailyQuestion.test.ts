import { chatDraft, dayShares, startText } from './dailyQuestion';

test.each([
  ['2025-03-07 21:30:00', 'bugün 21:30'],
  ['2025-03-08 09:05', 'Cmt 09:05'],
  ['2025-03-14 21:30:00', 'Cum 21:30'],
  ['soon', ''],
  [undefined, ''],
])('a question that opens at %s: %s', (nextStart, text) => {
  expect(startText(nextStart, new Date(2025, 2, 7, 23, 50))).toBe(text);
});

test('shares are rounded one by one, and nobody is no division', () => {
  const question = { id: 'q', text: '', options: ['a', 'b', 'c'] };
  expect(dayShares({ question, totals: [1, 1, 1] })).toEqual([33, 33, 33]);
  expect(dayShares({ question, totals: [3, 1] })).toEqual([75, 25, 0]);
  expect(dayShares({ question, totals: [0, 0, 0] })).toEqual([0, 0, 0]);
  expect(chatDraft('')).not.toContain('“');
});
