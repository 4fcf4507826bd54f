import { sendGameAction, useGameSession } from '../../core/service/gameSession';

const stepDeadline = () => useGameSession.getState().view?.deadline;

/**
 * Sends an action that can move the table to its next step. If the service refuses the action because the table has
 * already moved on, the player isn't told, because they can see the new step.
 */
export function sendActionForCurrentStep(action: object): void {
  const deadline = stepDeadline();
  void sendGameAction(action, () => stepDeadline() !== deadline);
}
