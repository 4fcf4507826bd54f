import { sendGameAction, useGameSession } from '../../core/service/gameSession';

const stepDeadline = () => useGameSession.getState().view?.deadline;

/**
 * Sends an action that moves the table on. A refusal is ignored if the table has moved on by then, because of the
 * player's own first tap or because of other players: it would only say what everybody sees.
 */
export function sendStepRequest(action: object): void {
  const deadline = stepDeadline();
  void sendGameAction(action, () => stepDeadline() !== deadline);
}
