import { useGameSession } from './gameSession';
import { userAfterMatch } from './progression';
import { storeGuards } from './storeGuards';
import type { AppState, AppStoreApi } from './storeTypes';

/** Books what a match on the service has brought, whichever screen the player looks at. Set up once, with the store. */
export function bookServiceMatches(store: Pick<AppStoreApi, 'setState'>): void {
  useGameSession.subscribe(({ result, end }, before) => {
    if (!result || result === before.result) return;
    const { ok, chips, progress } = result;
    // An older answer about the balance must not take the prize away again.
    if (chips !== null) storeGuards.balance += 1;
    store.setState(({ user }: AppState) => {
      const paid = chips === null ? user : { ...user, chips };
      return { user: ok && progress && end?.outcome ? userAfterMatch(paid, progress, end.outcome) : paid };
    });
  });
}
