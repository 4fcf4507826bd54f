import { type GameSessionState, sendGameAction, useGameSession } from '../../core/service/gameSession';

/** Milliseconds to wait for a new view after a move was accepted. */
const VIEW_TIMEOUT_MS = 1000;

/**
 * Sends a move and returns whether the service confirmed it. The new view may arrive later than the confirmation, so
 * this function waits for both, but at most `VIEW_TIMEOUT_MS` for the view. Otherwise, the table could briefly show the
 * moved card or checker in its old place again.
 */
export async function sendMoveAndWaitForView(action: object): Promise<boolean> {
  const before = useGameSession.getState();
  const { ok } = await sendGameAction(action);
  if (ok) await waitForNewView(before);
  return ok;
}

function waitForNewView(before: GameSessionState): Promise<void> {
  const hasMovedOn = (now: GameSessionState) =>
    now.view?.seq !== before.view?.seq || now.startedAt !== before.startedAt || now.end !== null;
  return new Promise((resolve) => {
    if (hasMovedOn(useGameSession.getState())) return resolve();
    const done = () => {
      clearTimeout(timer);
      unsubscribe();
      resolve();
    };
    const timer = setTimeout(done, VIEW_TIMEOUT_MS);
    const unsubscribe = useGameSession.subscribe((now) => {
      if (hasMovedOn(now)) done();
    });
  });
}
