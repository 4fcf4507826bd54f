import { OG_URL } from '../../../core/buildConfig';
import { onlineAuth } from '../../../core/service/onlineConnection';
import { createLobbyGame, isOtherMatch } from '../../../core/store/currentGame';
import { isBot } from '../../../core/store/records';
import type { Store } from '../../../core/store/storeTypes';
import type { LobbyMatchSetup, PhoneMatchActions } from '../../../core/store/tables/phoneGame';
import { handRng } from '../../random';
import { pickBotSkill } from '../../tilekit/rules/bots';
import { dealHand } from './deal';
import { onlineLeave, startOnlineGame } from './online';
import { type GameRecord, get101Game } from './record';
import { cancelGameSave, isLocalMatch, resumeSavedGame, saveOkey101 } from './savedGame';
import { clearGameSnapshot } from './snapshot';
import { resetBotChain, wakeStartingBot } from './turns';

/** Lets the rest of the app start, leave and suspend a 101 match. */
export const createOkey101MatchActions = (store: Store): PhoneMatchActions => ({
  start: (match) => start(store, match),
  leave() {
    onlineLeave();
    if (store.getState().online) store.setState({ online: null });
    stopBots();
    // If this match ran on the phone, delete its save. If it ran on the service, keep the save, because it may belong
    // to another match that the player can still resume or decline.
    if (isLocalMatch(get101Game(store.getState()))) void clearGameSnapshot(store.getState().user.id);
  },
  suspend() {
    if (!isLocalMatch(get101Game(store.getState()))) return false;
    stopBots();
    void saveOkey101(store.getState());
    return true;
  },
});

function stopBots(): void {
  resetBotChain();
  cancelGameSave();
}

function start(store: Store, { table, seated, online, isUnderWay, ...terms }: LobbyMatchSetup): void {
  const { appSettings } = store.getState();
  const [matchRng, rng] = [handRng(table.playId, 0), handRng(table.playId, 1)];
  const starter = Math.floor(rng() * 4);
  const seats = seated.map((user, seat) => ({
    // Show everyone as connected, because the phone plays the other seats.
    user: { ...user, online: true },
    score: 0,
    isBot: isBot(user),
    ...(seat > 0 && { botSkill: pickBotSkill(appSettings.bot_level, matchRng) }),
  }));
  const game: GameRecord = {
    ...dealHand(seats, starter, rng),
    ...terms,
    tableId: table.id,
    tableName: table.name,
    isPrivate: table.isPrivate,
    playId: table.playId,
    round: 1,
  };
  const isSameTable = () => !store.getState().lobbyTable && store.getState().game?.tableId === table.id;
  /** Resumes this match from its save. Resolves to false if that isn't possible. */
  const resumeMatch = () =>
    resumeSavedGame(store, (saved) => isSameTable() && saved.tableId === table.id && !isOtherMatch(saved, table));
  const playOnPhone = async () => {
    if (isUnderWay && ((await resumeMatch()) || !isSameTable())) return;
    resetBotChain();
    store.setState({ game: { ...game, startedAt: Date.now() } });
    wakeStartingBot(store, starter);
  };
  if (!online) {
    void playOnPhone();
    return;
  }
  startOnlineGame(store, {
    url: OG_URL,
    auth: onlineAuth,
    game: { ...createLobbyGame(table, terms.maxRounds), ...terms, tableName: table.name, online: true },
    roster: seated,
    isUnderWay,
    // The match couldn't be played on the service, so play it on the phone.
    onFail: () => {
      if (!store.getState().lobbyTable) void playOnPhone();
    },
  });
}
