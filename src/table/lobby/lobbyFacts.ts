import { resolveAvatarUrl } from '../../core/avatarAddress';
import type { TableOptions } from '../../core/catalog';
import { GAMES, type GameInfo, type GameKey, normalizeGameKey, normalizeOptions, seatCount } from '../../core/catalog';
import { own } from '../../core/lookup';
import { isBot, type Table, type User } from '../../core/store/records';
import type { AppState } from '../../core/store/storeTypes';
import { isServerTable } from '../../core/store/tableGame';
import { newGameLine } from '../gameLooks';
import type { LobbySessionState } from '../lobbySession';
import { seatedPlayers } from '../match/seatPictures';
import { tableModeShort } from './tableMode';

export interface LobbySeat {
  seat: number;
  player: User | null;
  avatarUrl?: string;
  /** Absent until the service has said it. */
  ready?: boolean;
  me: boolean;
  owner: boolean;
  bot: boolean;
  vip: boolean;
}

/** What can be said of a lobby at one moment, and what the player may do there. */
export interface LobbyFacts {
  lobbyTable: Table | null;
  user: User;
  game: GameKey;
  info: GameInfo;
  voice: boolean;
  /** One of the two Okey games. */
  classic: boolean;
  /** What everybody waits for. */
  status: string;
  /** How the game is played. */
  line: string;
  options: TableOptions;
  /** All seats. */
  total: number;
  /** Absent for a table that only this phone knows. */
  tableId?: string;
  /** Seat 0 first. */
  seats: LobbySeat[];
  mySeat: number;
  filled: number;
  /** Seated players who are no bots. */
  humans: number;
  humansReady: boolean;
  readyCount: number;
  meReady: boolean;
  isOwner: boolean;
  /** The seconds until the match run. */
  counting: boolean;
  /** Bots were asked for and are on their way. */
  botsMode: boolean;
  /** How many people a game of voices still needs. */
  missing: number;
  canEdit: boolean;
  canInvite: boolean;
  canStart: boolean;
  canPickSeat: boolean;
}

const MOST_SEATS = 10;

type Sources = Pick<AppState, 'lobbyTable' | 'lobbyReady' | 'user'> &
  Pick<LobbySessionState, 'botsMode'> & {
    counting: boolean;
    /** Keeps the lobby's look while its table is being left. */
    lastGame?: GameKey;
  };

export function lobbyFacts({ lobbyTable, lobbyReady, user, counting, botsMode, lastGame }: Sources): LobbyFacts {
  const game = lobbyTable ? normalizeGameKey(lobbyTable.gameType) : (lastGame ?? 'okey101');
  const info = GAMES[game];
  const { voice } = info;
  const classic = game === 'okey101' || game === 'okey';
  const options = normalizeOptions(game, lobbyTable?.options);
  const players = lobbyTable?.players ?? [];
  const total = Math.min(MOST_SEATS, Math.max(2, seatCount(game, options), players.length));
  const ownerId = lobbyTable?.ownerId || players[0]?.id;
  const isReady = ({ id }: User) => own(lobbyReady, id) === true;

  const seats = seatedPlayers(players, total, lobbyTable?.seatOf).map((player, seat): LobbySeat => {
    if (!player) return { seat, player, ready: false, me: false, owner: false, bot: false, vip: false };
    const me = player.id === user.id;
    return {
      seat,
      player,
      avatarUrl: resolveAvatarUrl(player),
      ready: own(lobbyReady, player.id),
      me,
      owner: player.id === ownerId,
      bot: isBot(player),
      vip: Boolean(me ? user.isVip : player.isVip),
    };
  });
  const filled = seats.filter(({ player }) => player).length;
  const people = players.filter((player) => !isBot(player));
  const humansReady = people.length > 0 && people.every(isReady);
  const meReady = isReady(user);
  const isOwner = lobbyTable !== null && ownerId === user.id;
  const isHeld = lobbyTable !== null && isServerTable(lobbyTable.id);
  // From the start on nothing about the table changes any more.
  const isOpen = isHeld && !counting && !botsMode;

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
    ...(isHeld && { tableId: lobbyTable.id }),
    seats,
    mySeat: Math.max(
      0,
      seats.findIndex(({ me }) => me),
    ),
    filled,
    humans: people.length,
    humansReady,
    readyCount: seats.filter(({ ready }) => ready).length,
    meReady,
    isOwner,
    counting,
    botsMode,
    missing: voice ? Math.max(0, info.minPlayers - people.length) : 0,
    canEdit: isOpen && isOwner,
    canInvite: isOpen && filled < total,
    canStart: isOpen && isOwner && (voice ? filled > 0 : filled < total),
    canPickSeat: isOpen && total > 2,
  };
}

function statusText(now: { meReady: boolean; humansReady: boolean; isFull: boolean; isOwner: boolean }): string {
  if (!now.meReady) return now.isFull ? 'Herkes hazır olunca oyun başlar' : 'Hazır ol, masa dolunca oyun başlar';
  if (!now.humansReady) return 'Diğer oyuncular bekleniyor';
  if (now.isFull) return 'Herkes hazır!';
  return now.isOwner ? 'Boş koltukları botlarla doldurabilirsin' : 'Masanın dolması bekleniyor';
}
