/*
 * Checks the sizes that giftSheetLayout calculates for phones, a tablet-sized window and
 * landscape. The layout helper assumes three targets, no received gifts and no insets unless a
 * test passes others.
 */
import { GAP, giftSheetLayout } from './giftSheetLayout';

const none = { top: 0, bottom: 0, left: 0, right: 0 };
const layout = (width: number, height: number, targets = 3, received = false, insets = none) =>
  giftSheetLayout({ width, height }, insets, { targets, received });

test.each([
  [320, 568],
  [390, 844],
  [800, 1200],
])('in a window of %s by %s, exactly four cards fit side by side', (width, height) => {
  const { cols, cardW, width: sheet, padX } = layout(width, height);
  const maxWidth = sheet - 2 * padX;
  expect(sheet).toBeLessThanOrEqual(width);
  expect(cols * cardW + (cols - 1) * GAP).toBeLessThanOrEqual(maxWidth);
  // A fifth card would not fit even without its gaps. At width 390 the cards are 84 wide, and 5 *
  // 84 = 420 exceeds 362.
  expect((cols + 1) * cardW).toBeGreaterThan(maxWidth);
});

test('shrinks the grid on a short phone, down to one row', () => {
  for (const [targets, received] of [
    [1, false],
    [3, false],
    [3, true],
  ] as const) {
    // The 480 units available leave 274, 210 and 168 for the cards, each between one row (96) and
    // three (304), so the sheet fills its maximum height exactly.
    const short = layout(360, 520, targets, received);
    expect(short.fixedH + short.giftsH).toBe(short.maxHeight);
    expect(short.giftsH).toBeLessThan(layout(360, 800, targets, received).giftsH);
  }
  // Only 70 units are left here, less than a row, so the minimum of one full card applies.
  const shortest = layout(360, 380);
  expect(shortest.giftsH).toBe(shortest.cardH);
});

test('shows one row of cards in landscape, clear of the cutouts', () => {
  const cutOut = { ...none, left: 47, right: 47 };
  for (const sheet of [layout(640, 360), layout(900, 400), layout(844, 390, 3, false, cutOut)]) {
    expect(sheet.giftsH).toBe(sheet.cardH);
    expect(sheet.fixedH + sheet.giftsH).toBeLessThanOrEqual(sheet.maxHeight);
  }
  const { left, right, width } = layout(844, 390, 3, false, cutOut);
  expect(Math.min(left, right)).toBeGreaterThan(47);
  expect(left + width + right).toBeLessThanOrEqual(844);
});
