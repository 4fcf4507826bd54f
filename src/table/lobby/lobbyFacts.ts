import { resolveAvatarUrl } from '../../core/avatarAddress';
import type { TableOptions } from '../../core/catalog';
import { GAMES, type GameInfo, type GameKey, normalizeGameKey, normalizeOptions, seatCount } from '../../core/catalog';
import { ownPropertyOf } from '../../core/lookup';
import { isServerTable } from '../../core/store/currentGame';
import { isBot, type Table, type User } from '../../core/store/records';
import type { StoreState } from '../../core/store/storeTypes';
import { newGameLine } from '../gameLooks';
import type { LobbySessionState } from '../lobbySession';
import { seatedPlayers } from '../match/seatPictures';
import { tableModeShort } from './tableMode';

export interface LobbySeat {
  seat: number;
  player: User | null;
  avatarUrl?: string;
  /** Undefined until it is known. */
  ready?: boolean;
  me: boolean;
  owner: boolean;
  bot: boolean;
  vip: boolean;
}

/** The derived state of a lobby, and what the player may do there. */
export interface LobbyFacts {
  lobbyTable: Table | null;
  user: User;
  game: GameKey;
  info: GameInfo;
  voice: boolean;
  /** Whether the game is 101 or Okey. */
  classic: boolean;
  /** A short text about the state of the lobby, such as "Herkes hazır!". */
  status: string;
  /** The table's options in one line. For 101 and Okey, the game's name comes first. */
  line: string;
  options: TableOptions;
  /** Number of seats. */
  total: number;
  /** Undefined if there is no table, or if it exists only on this phone. */
  tableId?: string;
  /** In seat order, starting with seat 0. */
  seats: LobbySeat[];
  mySeat: number;
  filled: number;
  /** Number of seated players who aren't bots. */
  humans: number;
  humansReady: boolean;
  readyCount: number;
  meReady: boolean;
  isOwner: boolean;
  /** Whether the countdown to the match is running. */
  counting: boolean;
  /** Whether the owner has requested the start on this phone. Except in voice games, bots then fill the free seats. */
  botsMode: boolean;
  /** Number of players that a voice game still needs. */
  missing: number;
  canEdit: boolean;
  canInvite: boolean;
  canStart: boolean;
  canPickSeat: boolean;
}

const MAX_SEATS = 10;

type LobbySources = Pick<StoreState, 'lobbyTable' | 'lobbyReady' | 'user'> &
  Pick<LobbySessionState, 'botsMode'> & {
    counting: boolean;
    /**
     * The game that the lobby showed last. When the player leaves, the table is gone before the screen has closed.
     * Until then, the screen keeps the look of this game.
     */
    lastGame?: GameKey;
  };

export function lobbyFacts({ lobbyTable, lobbyReady, user, counting, botsMode, lastGame }: LobbySources): LobbyFacts {
  const game = lobbyTable ? normalizeGameKey(lobbyTable.gameType) : (lastGame ?? 'okey101');
  const info = GAMES[game];
  const { voice } = info;
  const classic = game === 'okey101' || game === 'okey';
  const options = normalizeOptions(game, lobbyTable?.options);
  const players = lobbyTable?.players ?? [];
  const total = Math.min(MAX_SEATS, Math.max(2, seatCount(game, options), players.length));
  const ownerId = lobbyTable?.ownerId || players[0]?.id;
  const isReady = ({ id }: User) => ownPropertyOf(lobbyReady, id) === true;

  const seats = seatedPlayers(players, total, lobbyTable?.seatOf).map((player, seat): LobbySeat => {
    if (!player) return { seat, player, ready: false, me: false, owner: false, bot: false, vip: false };
    const me = player.id === user.id;
    return {
      seat,
      player,
      avatarUrl: resolveAvatarUrl(player),
      ready: ownPropertyOf(lobbyReady, player.id),
      me,
      owner: player.id === ownerId,
      bot: isBot(player),
      vip: Boolean(me ? user.isVip : player.isVip),
    };
  });
  const filled = seats.filter(({ player }) => player).length;
  const humans = players.filter((player) => !isBot(player));
  const humansReady = humans.length > 0 && humans.every(isReady);
  const meReady = isReady(user);
  const isOwner = lobbyTable !== null && ownerId === user.id;
  const isOnServer = lobbyTable !== null && isServerTable(lobbyTable.id);
  // While a start is planned, the player can't edit the table, invite others or change seats.
  const canChange = isOnServer && !counting && !botsMode;

  return {
    lobbyTable,
    user,
    game,
    info,
    voice,
    classic,
    status: statusText({ meReady, humansReady, isFull: filled >= total, isOwner }),
    line: classic
      ? tableModeShort({ gameType: game, rounds: lobbyTable?.rounds, mode: lobbyTable?.mode })
      : newGameLine(game, options, false),
    options,
    total,
    ...(isOnServer && { tableId: lobbyTable.id }),
    seats,
    mySeat: Math.max(
      0,
      seats.findIndex(({ me }) => me),
    ),
    filled,
    humans: humans.length,
    humansReady,
    readyCount: seats.filter(({ ready }) => ready).length,
    meReady,
    isOwner,
    counting,
    botsMode,
    missing: voice ? Math.max(0, info.minPlayers - humans.length) : 0,
    canEdit: canChange && isOwner,
    canInvite: canChange && filled < total,
    canStart: canChange && isOwner && (voice ? filled > 0 : filled < total),
    canPickSeat: canChange && total > 2,
  };
}

function statusText(state: { meReady: boolean; humansReady: boolean; isFull: boolean; isOwner: boolean }): string {
  if (!state.meReady) return state.isFull ? 'Herkes hazır olunca oyun başlar' : 'Hazır ol, masa dolunca oyun başlar';
  if (!state.humansReady) return 'Diğer oyuncular bekleniyor';
  if (state.isFull) return 'Herkes hazır!';
  return state.isOwner ? 'Boş koltukları botlarla doldurabilirsin' : 'Masanın dolması bekleniyor';
}
