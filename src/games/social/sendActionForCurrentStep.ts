import { sendGameAction, useGameSession } from '../../core/service/gameSession';

const stepDeadline = () => useGameSession.getState().view?.deadline;

/**
 * Sends an action that belongs to the match's current step. If the action fails and the deadline has changed in the
 * meantime, the player sees no error, because the action was probably just too late for that step.
 */
export function sendActionForCurrentStep(action: object): void {
  const deadline = stepDeadline();
  void sendGameAction(action, () => stepDeadline() !== deadline);
}
