import type { User } from '../../../core/records';
import type { Meld } from '../rules/melds';
import { emptyRack, putTile, type RackSlots, type Tile, toRackSlots } from '../rules/tiles';
import type { Okey101View } from '../rules/view';
import type { GameRecord, SeatRecord } from './record';

export interface ViewOptions {
  /** Where the player let go of the tile that is still on its way from the stock. */
  drawSlot?: number;
  /** Laid out on this phone only; the service still counts them to the hand. */
  pendingMelds: Meld[];
  startedAt: number;
  roster: ReadonlyMap<string, User>;
}

/** Two views of one turn give deadlines that differ by the time that they travelled; the clock must not jump for that. */
const SAME_DEADLINE_MS = 1500;

const hiddenTile = (id: string): Tile => ({ id, color: 'black', value: 0 });
const hiddenTiles = (count: number, id: string) => Array.from({ length: count }, (_, i) => hiddenTile(`${id}${i}`));

/**
 * The game as the table screen draws it, from one seat's view: turned so that the player sits at seat 0, with every tile
 * where the player put it. `previous` is the record of the view before, if it showed the same hand.
 */
export function viewToGameState(
  view: Okey101View,
  previous: GameRecord | null,
  user: User,
  options: ViewOptions,
): GameRecord {
  const viewSeats = [0, 1, 2, 3].map((seat) => (seat + view.mySeat) % 4);
  const localSeat = (seat: number) => (seat - view.mySeat + 4) % 4;
  const turned = <T>(bySeat: T[]): T[] => viewSeats.map((seat) => bySeat[seat]);
  const turnIndex = localSeat(view.turn);

  const players = viewSeats.map((viewSeat, seat): SeatRecord => {
    const { score, isBot, opened, openedPoints, openedWithPairs } = view.players[viewSeat];
    return {
      user: seat === 0 ? user : seatUser(view.players[viewSeat], previous?.players[seat]?.user, options.roster),
      rack: seat === 0 ? myRack(view, previous, options) : hiddenRack(view, viewSeat, previous),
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
    lastDiscardBySeat: turned(view.lastDiscardBySeat),
    winnerId: winnerOf(view, players, localSeat),
    finishKind: view.finishKind,
    ...(view.roundDeltas && { roundDeltas: turned(view.roundDeltas) }),
    matchOver: view.matchOver,
    startedAt: options.startedAt,
    turnDeadline: turnDeadline(view, turnIndex, previous),
  };
}

function winnerOf(view: Okey101View, players: SeatRecord[], localSeat: (seat: number) => number): string | null {
  if (view.winnerSeat === null) return null;
  const seat = localSeat(view.winnerSeat);
  return seat === 0 ? 'me' : players[seat].user.id;
}

function myRack(view: Okey101View, previous: GameRecord | null, options: ViewOptions): RackSlots {
  const laidOut = new Set(options.pendingMelds.flatMap((meld) => meld.tiles.map((tile) => tile.id)));
  const hand = new Map(view.myHand.filter((tile) => !laidOut.has(tile.id)).map((tile) => [tile.id, tile]));
  let rack = emptyRack();
  previous?.players[0].rack.forEach((held, slot) => {
    const tile = held && hand.get(held.id);
    if (!tile) return;
    rack[slot] = tile;
    hand.delete(tile.id);
  });
  for (const tile of hand.values()) rack = putTile(rack, tile, options.drawSlot);
  return rack;
}

/** Another seat's tiles lie face down, but everyone saw the one that it took from the pile. */
function hiddenRack(view: Okey101View, seat: number, previous: GameRecord | null): RackSlots {
  const rack = hiddenTiles(view.players[seat].handCount, `gizli-${seat}-`);
  if (view.turn === seat && view.owedTileId && rack.length > 0) {
    const seen = [...view.discard, ...(previous?.discard ?? [])].find((tile) => tile.id === view.owedTileId);
    if (seen) rack[rack.length - 1] = seen;
  }
  return toRackSlots(rack);
}

function seatUser(
  seated: Okey101View['players'][number],
  shown: User | undefined,
  roster: ReadonlyMap<string, User>,
): User {
  const { id, name, avatarUrl, level, isVip } = seated;
  const online = seated.connected !== false;
  // The same record as before spares the table a redraw of that seat.
  if (shown?.id === id && shown.online === online) return shown;
  const known = roster.get(id);
  if (known) return { ...known, online, isVip: isVip ?? known.isVip };
  return {
    id,
    name,
    avatarUrl: avatarUrl ?? '',
    level,
    isVip,
    online,
    age: 0,
    city: '',
    gender: 'F',
    rank: 'BRONZ',
    chips: 0,
    followers: 0,
    following: 0,
    earned: 0,
    bio: '',
    photos: [],
  };
}

/** The end of the turn on this phone's clock, whatever the service's clock says. */
function turnDeadline(view: Okey101View, turnIndex: number, previous: GameRecord | null): number | null {
  if (!view.deadline || !view.serverNow) return null;
  const deadline = Date.now() + view.deadline - view.serverNow;
  const shown = previous?.turnDeadline;
  const sameTurn =
    previous?.round === view.round && previous.turnSeq === view.turnSeq && previous.turnIndex === turnIndex;
  return shown && sameTurn && Math.abs(shown - deadline) < SAME_DEADLINE_MS ? shown : deadline;
}
