/*
 * Checks the texts on both sides of the minute, hour and day limits, and for a negative age.
 */
import { agoText } from './agoText';

test.each([
  [-5, 'az önce'],
  [59, 'az önce'],
  [60, '1 dk önce'],
  [3599, '59 dk önce'],
  [3600, '1 saat önce'],
  [86_399, '23 saat önce'],
  [86_400, 'dün'],
  [172_800, '2 gün önce'],
])('writes %s seconds ago as "%s"', (seconds, text) => {
  expect(agoText(seconds)).toBe(text);
});
