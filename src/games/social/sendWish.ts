import { sendGameAction, useGameSession } from '../../core/service/gameSession';

const stepEnd = () => useGameSession.getState().view?.deadline;

/**
 * Sends what the player wants the table to go on with. Once it has gone on, be it by an impatient player's first tap or by
 * the others, a refusal would only tell what everybody sees.
 */
export function sendWish(wish: object): void {
  const end = stepEnd();
  void sendGameAction(wish, () => stepEnd() !== end);
}
