import { type OkeyFormat, okeyTableRounds } from '../../../core/catalog';
import type { CurrentGame } from '../../../core/store/currentGame';
import type { User } from '../../../core/store/records';
import { SEATS } from '../../tilekit/rules/deal';
import { relativeSeat, resolveUserFromSeatView, seatOrderFrom } from '../../tilekit/viewSeats';
import type { OkeySeatView } from '../rules/view';

interface PlannedMatch {
  tableId: string;
  tableName: string;
  stake: number;
  startScore: number;
  format: OkeyFormat;
  playId?: number;
}

/** Returns what the rest of the app knows about the match, such as its phase, players and stakes. */
export function viewToCurrentGame(
  view: OkeySeatView,
  me: User,
  currentGame: CurrentGame | null,
  roster: ReadonlyMap<string, User>,
  startedAt: number,
): CurrentGame {
  const { tableId, tableName, stake, mode, phase, round, matchOver, mySeat } = view;
  return {
    tableId,
    gameType: 'okey',
    // Tells the rest of the app that the match itself isn't in this record. This is true even if the phone hosts the
    // match, because Okey stores the match separately.
    online: true,
    phase,
    matchOver,
    players: seatOrderFrom(mySeat).map((seat, i) => {
      const player = view.players[seat];
      return {
        user: i === 0 ? me : resolveUserFromSeatView(player, currentGame?.players[i]?.user, roster),
        isBot: player.isBot,
      };
    }),
    turnIndex: relativeSeat(view.turn, mySeat),
    round,
    maxRounds: okeyTableRounds(view.format, view.startScore),
    stake,
    pot: stake * SEATS,
    mode,
    tableName,
    startedAt,
    playId: currentGame?.playId,
  };
}

/** Returns the record of a match that has no view yet. */
export const okeyGameBeforeFirstView = (match: PlannedMatch): CurrentGame => ({
  tableId: match.tableId,
  gameType: 'okey',
  online: true,
  phase: 'lobby',
  players: [],
  turnIndex: 0,
  round: 1,
  maxRounds: okeyTableRounds(match.format, match.startScore),
  stake: match.stake,
  pot: match.stake * SEATS,
  mode: 'TEK',
  tableName: match.tableName,
  startedAt: Date.now(),
  playId: match.playId,
});
