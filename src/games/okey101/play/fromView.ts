import type { User } from '../../../core/store/records';
import type { Tile } from '../../tilekit/rules/tiles';
import {
  deadlineOnPhoneClock,
  hasMissedTurn,
  relativeSeat,
  resolveUserFromSeatView,
  seatOrderFrom,
} from '../../tilekit/viewSeats';
import type { Meld } from '../rules/melds';
import { type RackSlots, toRackSlots } from '../rules/tiles';
import type { Okey101View } from '../rules/view';
import { rackFromHand, winnerIdForSeat } from './moves';
import type { GameRecord, Okey101SeatState } from './record';

export interface GameDetailsKeptOnPhone {
  /** The slot where the player dropped a tile from the stock, until the tile arrives. */
  drawSlot?: number;
  /** Melds that are laid out only on this phone. The service still counts their tiles as part of the hand. */
  pendingMelds: Meld[];
  startedAt: number;
  roster: ReadonlyMap<string, User>;
  /** The saved order of the rack, used if there is no previous record. */
  left?: readonly ({ id: string } | null)[];
}

const hiddenTile = (id: string): Tile => ({ id, color: 'black', value: 0 });
const hiddenTiles = (count: number, id: string) => Array.from({ length: count }, (_, i) => hiddenTile(`${id}${i}`));

/**
 * Converts one seat's view to the record that the table screen shows. The player is always at seat 0, and the tiles on
 * their rack keep their slots. `previous` is the record on the screen, if it shows the same hand.
 */
export function viewToGameState(
  view: Okey101View,
  previous: GameRecord | null,
  user: User,
  options: GameDetailsKeptOnPhone,
): GameRecord {
  const viewSeats = seatOrderFrom(view.mySeat);
  const localSeat = (seat: number) => relativeSeat(seat, view.mySeat);
  const rotated = <T>(bySeat: T[]): T[] => viewSeats.map((seat) => bySeat[seat]);
  const turnIndex = localSeat(view.turn);
  const previousRack = previous?.players[0].rack ?? options.left ?? [];

  const players = viewSeats.map((viewSeat, seat): Okey101SeatState => {
    const { score, isBot, opened, openedPoints, openedWithPairs } = view.players[viewSeat];
    return {
      user:
        seat === 0
          ? user
          : resolveUserFromSeatView(view.players[viewSeat], previous?.players[seat]?.user, options.roster),
      rack:
        seat === 0
          ? rackFromHand(view.myHand, options.pendingMelds, previousRack, options.drawSlot)
          : hiddenRack(view, viewSeat, previous),
      score,
      isBot,
      opened,
      openedPoints,
      openedWithPairs,
    };
  });

  return {
    tableId: view.tableId,
    tableName: view.tableName,
    online: true,
    players,
    discard: view.discard,
    stockCount: view.stockCount,
    stock: hiddenTiles(view.stockCount, 'istif-'),
    indicator: view.indicator,
    okeyTile: view.okey,
    turnIndex,
    turnSeq: view.turnSeq,
    starterIndex: localSeat(view.starter),
    phase: view.phase,
    drawnThisTurn: view.drawn,
    discardDrawTileId: view.owedTileId,
    round: view.round,
    maxRounds: view.maxRounds,
    stake: view.stake,
    mode: view.mode === 'ESLI' ? 'ESLI' : 'TEK',
    tableMelds: view.melds.map((meld) => ({ ...meld, ownerIndex: localSeat(meld.ownerIndex) })),
    pendingMelds: options.pendingMelds,
    lastDiscardBySeat: rotated(view.lastDiscardBySeat),
    // Also accept a view without `winnerSeat`.
    winnerId: winnerIdForSeat(players, typeof view.winnerSeat === 'number' ? localSeat(view.winnerSeat) : null),
    finishKind: view.finishKind,
    ...(view.roundDeltas && { roundDeltas: rotated(view.roundDeltas) }),
    matchOver: view.matchOver,
    startedAt: options.startedAt,
    isLate: hasMissedTurn(view),
    turnDeadline: turnDeadline(view, turnIndex, previous),
  };
}

/**
 * Returns another seat's rack with hidden tiles. Shows at most the tile that the seat has taken from the discard pile
 * since `previous`.
 */
function hiddenRack(view: Okey101View, seat: number, previous: GameRecord | null): RackSlots {
  const rack = hiddenTiles(view.players[seat].handCount, `gizli-${seat}-`);
  if (view.turn === seat && view.owedTileId && rack.length > 0) {
    const takenTile = [...view.discard, ...(previous?.discard ?? [])].find((tile) => tile.id === view.owedTileId);
    if (takenTile) rack[rack.length - 1] = takenTile;
  }
  return toRackSlots(rack);
}

/** Returns the end of the turn, or of the pause after a hand, on this phone's clock. */
function turnDeadline(view: Okey101View, turnIndex: number, previous: GameRecord | null): number | null {
  const isSameTurn =
    previous?.round === view.round && previous.turnSeq === view.turnSeq && previous.turnIndex === turnIndex;
  return deadlineOnPhoneClock(view, isSameTurn ? previous.turnDeadline : null);
}
