import { giftSheetLayout } from './giftSheetLayout';

const none = { top: 0, bottom: 0, left: 0, right: 0 };
const layout = (width: number, height: number, targets = 3, received = false, insets = none) =>
  giftSheetLayout({ width, height }, insets, { targets, received });

test('four cards fill an upright phone', () => {
  expect(layout(390, 844)).toMatchObject({ landscape: false, left: 0, width: 390, cols: 4, cardW: 84, giftsH: 304 });
  expect(layout(800, 1200)).toMatchObject({ width: 560 });
});

test('on a short phone the grid gives way, down to one row', () => {
  for (const [targets, received] of [
    [1, false],
    [3, false],
    [3, true],
  ] as const) {
    const short = layout(360, 520, targets, received);
    expect(short.fixedH + short.giftsH).toBe(short.maxHeight);
    expect(short.giftsH).toBeLessThan(layout(360, 800, targets, received).giftsH);
  }
  const shortest = layout(360, 380);
  expect(shortest.giftsH).toBe(shortest.cardH);
});

test('a turned phone has one row of cards between its edges', () => {
  expect(layout(900, 400)).toMatchObject({ landscape: true, left: 8, right: 8, width: 860, giftsH: 94, fixedH: 196 });
  expect(layout(844, 390, 3, false, { ...none, left: 47, right: 47 })).toMatchObject({ left: 55, width: 734 });
});
