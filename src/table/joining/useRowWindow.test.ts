import { nextRowsToRender } from './useRowWindow';

test('renders the visible rows of a long list first, then the spare ones, a few at a time', () => {
  const steps = (from: readonly [number, number], passedRows: number, count: number) => {
    const ranges = [from];
    for (;;) {
      const next = nextRowsToRender(ranges[0], passedRows, 6, count);
      if (String(next) === String(ranges[0])) return ranges.reverse().map(([first, last]) => `${first}-${last}`);
      ranges.unshift(next);
    }
  };
  expect(steps([0, 6], 0, 300)).toEqual(['0-6', '0-9', '0-12', '0-14']);
  // After scrolling down or up, only some of the visible rows are rendered.
  expect(steps([0, 14], 12, 300)).toEqual(['0-14', '4-17', '4-20', '4-23', '4-26']);
  expect(steps([30, 50], 26, 300)).toEqual(['30-50', '27-40', '24-40', '21-40', '18-40']);
  // A swipe has gone past all rendered rows.
  expect(steps([0, 14], 100, 300).slice(0, 4)).toEqual(['0-14', '100-103', '100-106', '99-108']);
  // At the end of the list, the range extends beyond the last table. In the first two cases, most or all tables have
  // closed.
  expect(steps([92, 114], 100, 4)).toEqual(['92-114', '0-3', '0-14']);
  expect(steps([0, 14], 0, 0)).toEqual(['0-14']);
  expect(steps([280, 300], 294, 300)).toEqual(['280-300', '286-308']);
});
