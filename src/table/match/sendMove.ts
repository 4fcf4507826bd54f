import { type GameSessionState, sendGameAction, useGameSession } from '../../core/service/gameSession';

/** An accepted move counts as answered after this time, even if no view has followed. */
const VIEW_PATIENCE_MS = 1000;

/**
 * Sends a move and answers whether it was accepted, but not before the table knows it: the service's yes comes earlier
 * than the view after the move. A table that let go of a card or checker between the two would show it in its old place
 * once more.
 */
export async function sendMove(action: object): Promise<boolean> {
  const before = useGameSession.getState();
  const { ok } = await sendGameAction(action);
  if (ok) await viewAfter(before);
  return ok;
}

function viewAfter(before: GameSessionState): Promise<void> {
  const movedOn = (now: GameSessionState) =>
    now.view?.seq !== before.view?.seq || now.startedAt !== before.startedAt || now.end !== null;
  return new Promise((resolve) => {
    if (movedOn(useGameSession.getState())) return resolve();
    const done = () => {
      clearTimeout(patience);
      unsubscribe();
      resolve();
    };
    const patience = setTimeout(done, VIEW_PATIENCE_MS);
    const unsubscribe = useGameSession.subscribe((now) => {
      if (movedOn(now)) done();
    });
  });
}
