import { type GameSessionState, sendGameAction, useGameSession } from '../../core/service/gameSession';

/** Milliseconds to wait for a new view after a move was accepted. */
const VIEW_TIMEOUT_MS = 1000;

/**
 * Sends a move and resolves to whether it was accepted. An accepted move resolves only once a new view has arrived, or
 * after `VIEW_TIMEOUT_MS`: the service accepts a move before it sends that view, and a table that released a card or
 * checker in between would briefly show it in its old place.
 */
export async function sendMove(action: object): Promise<boolean> {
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
