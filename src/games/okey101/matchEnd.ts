import { useAppStore } from '../../core/store';
import type { MatchGains } from '../../core/store/tables/matchResults';
import { useHandEnd } from '../tilekit/handEnd';
import type { TableFlightAndNoticeActions } from '../tilekit/tableFeedback';
import { handEndText } from './HandEndCard';
import { type GameRecord, get101Game } from './play/record';
import { matchKey, useLastMatchSettlement } from './play/settle';
import { handWinnerSeat, isMatchOver, outcomeForPayout } from './rules/results';

const CARD_MS = 3800;

/**
 * Announces the end of a hand, and decides whether the table then shows the card for it. The card is only for players
 * who were at the table when the hand ended. With reduced motion, the results follow without the card.
 */
export const useHandEndCard = (game: GameRecord | null, stage: TableFlightAndNoticeActions) =>
  useHandEnd(stage, game?.phase, CARD_MS, () => {
    const ended = get101Game(useAppStore.getState());
    if (!ended) return { winner: -1, outcome: 'lose', spokenText: '', hand: '' };
    const hand = `${matchKey(ended)}|${ended.round}`;
    const winner = handWinnerSeat(ended);
    return { winner, outcome: outcomeForPayout(ended), spokenText: handEndText(ended, winner), hand };
  });

/** Returns the player's gains once the match on the table is over, or null if there are none to show. */
export function useMatchGains(game: GameRecord | null): MatchGains | null {
  const last = useLastMatchSettlement();
  return game && isMatchOver(game) && last.key === matchKey(game) ? last.gains : null;
}
