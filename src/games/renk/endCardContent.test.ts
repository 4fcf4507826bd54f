/*
 * Runs `getEndCardContent` for a fixed match of two that seat 0 has won, changing only the
 * player's seat and `extra`, and compares the subtitle.
 */
import { getEndCardContent } from './endCardContent';
import type { RenkView } from './rules/view';

const view = { players: [{ cardCount: 0 }, { cardCount: 4 }], winner: 0, canakTotal: 2000 };

test.each([
  ['the winner is paid', 0, 1000, 'Kartlarını ilk sen bitirdin · Çanaktan 1K çip kazandın'],
  ['the losers had nothing left to pay the winner', 0, 0, 'Kartlarını ilk sen bitirdin'],
  ["the service hasn't settled the match yet", 0, undefined, 'Kartlarını ilk sen bitirdin'],
  ['a loser has paid', 1, -1000, 'Oyuncu kartlarını ilk bitirdi · Çanaktaki 2K çip kazananın'],
  ['a loser had nothing left to pay', 1, 0, 'Oyuncu kartlarını ilk bitirdi'],
])('the end card mentions the pot only if the player won or paid chips: %s', (_when, mySeat, extra, expected) => {
  const { subtitle } = getEndCardContent({ ...view, mySeat } as unknown as RenkView, {}, extra);
  // The part about the pot is joined by non-breaking spaces, which would never equal the ordinary
  // spaces in the table above.
  expect(subtitle?.replaceAll('\u00a0', ' ')).toBe(expected);
});
