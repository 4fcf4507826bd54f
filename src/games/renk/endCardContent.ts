import type { MatchEndRowData } from '../../table/match/MatchEndCard';
import { type NamesAndAvatarsById, seatName } from '../../table/match/seatNames';
import { formatChips } from '../../ui/format';
import type { RenkView } from './rules/view';

/**
 * Returns the texts of the end card. The rows are sorted by the number of cards that the players still hold, fewest
 * first. `extra` is what the player won or paid for the pot cards. A loser who had no chips left has paid nothing.
 */
export function getEndCardContent(
  view: RenkView,
  roster: NamesAndAvatarsById,
  extra = 0,
): { rows: MatchEndRowData[]; subtitle?: string } {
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

  const isMyWin = winner === mySeat;
  const winnerText = isMyWin ? 'Kartlarını ilk sen bitirdin' : `${nameOf(winner)} kartlarını ilk bitirdi`;
  const potText = isMyWin
    ? `Çanaktan ${formatChips(extra)} çip kazandın`
    : `Çanaktaki ${formatChips(view.canakTotal)} çip kazananın`;
  // If the text is too long for a small phone, the non-breaking spaces move the whole part about the pot to the next
  // line.
  const potLine = potText.replaceAll(' ', '\u00a0');
  return { rows, subtitle: extra !== 0 ? `${winnerText}\u00a0· ${potLine}` : winnerText };
}
