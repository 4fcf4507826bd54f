/*
 * Connects the store's start, leave and suspend actions to the Okey game module, which is imported
 * on demand. The three actions share the loaded module and a counter. Each start and each leave
 * raises the counter, so an import that finishes late can tell whether its match is still wanted.
 */
import { OG_URL } from '../../../core/buildConfig';
import { okeyFormatOf, okeyStartOf } from '../../../core/catalog';
import { loadCodeWithRetry } from '../../../core/loadCodeWithRetry';
import { onlineAuth } from '../../../core/service/onlineConnection';
import type { Store } from '../../../core/store/storeTypes';
import type { LobbyMatchSetup, PhoneMatchActions } from '../../../core/store/tables/phoneGame';
import { okeyGameBeforeFirstView } from './okeyCurrentGame';

/** Lets the rest of the app start, leave and suspend a match of Okey. Starting one also loads the game's code. */
export function createOkeyMatchActions(store: Store): PhoneMatchActions {
  let okeyGame: typeof import('./okeyGame') | null = null;
  let startCount = 0;
  return {
    start(match) {
      startCount += 1;
      const startNumber = startCount;
      const options = optionsOf(match);
      // Set before the import, so the store has a record in the phase 'lobby' while the code
      // loads.
      store.setState({ game: okeyGameBeforeFirstView(options) });
      void loadCodeWithRetry(() => import('./okeyGame')).then((loaded) => {
        okeyGame = loaded;
        // If the player leaves during start 1, the counter is 2 by now and nothing starts.
        if (startNumber === startCount) loaded.startOkeyGame(store, options);
      });
    },
    leave() {
      startCount += 1;
      okeyGame?.leaveOkeyGame();
    },
    suspend: () => okeyGame?.suspendOkeyGame() ?? false,
  };
}

const optionsOf = ({ table, seated, stake, maxRounds, online, isUnderWay }: LobbyMatchSetup) => ({
  tableId: table.id,
  tableName: table.name,
  stake,
  startScore: okeyStartOf(table.rounds ?? maxRounds),
  format: okeyFormatOf(table.rounds ?? maxRounds),
  roster: seated,
  online,
  isUnderWay,
  playId: table.playId,
  url: OG_URL,
  auth: onlineAuth,
});
