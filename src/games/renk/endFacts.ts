import type { MatchEndRow } from '../../table/match/MatchEndCard';
import { type Roster, seatName } from '../../table/match/seatNames';
import { formatChips } from '../../ui/format';
import type { RenkView } from './rules/view';

/**
 * What the end card says of a match: the winner first, then whoever held the fewest cards. `extra` is what the service has
 * paid the player beside the stakes, or taken for it: whoever has staked everything puts nothing into the pot.
 */
export function endFacts(view: RenkView, roster: Roster, extra = 0): { rows: MatchEndRow[]; subtitle?: string } {
  const { players, winner, mySeat } = view;
  const nameOf = (seat: number) => seatName(view, roster, seat, 'Oyuncu');
  const rows = players
    .map(({ cardCount }, seat) => {
      const win = seat === winner;
      const value = win ? 'Bitirdi' : `${cardCount} kart`;
      return { name: nameOf(seat), value, win, me: seat === mySeat, seats: [seat], left: win ? -1 : cardCount };
    })
    .sort((a, b) => a.left - b.left);
  if (winner === null || winner < 0) return { rows };

  const won = winner === mySeat;
  const who = won ? 'Kartlarını ilk sen bitirdin' : `${nameOf(winner)} kartlarını ilk bitirdi`;
  const whose = won
    ? `Çanaktan ${formatChips(extra)} çip kazandın`
    : `Çanaktaki ${formatChips(view.canakTotal)} çip kazananın`;
  // On a small phone the pot gets a line of its own, rather than leave a word behind.
  const potLine = whose.replaceAll(' ', '\u00a0');
  return { rows, subtitle: extra !== 0 ? `${who}\u00a0· ${potLine}` : who };
}
