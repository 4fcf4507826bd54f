import type { Tile } from '../tilekit/rules/tiles';
import { othersTurnLabel } from '../tilekit/viewSeats';
import type { GameRecord } from './play/record';
import { canAttachToMeld, laidOpenPoints, OPEN_POINTS, setPoints } from './rules/melds';
import { handPenalty } from './rules/penalties';
import { HAND_MAX, rackCount } from './rules/tiles';

/** Derives from the match what the player may do now. */
export function okey101TurnFacts(game: GameRecord) {
  const me = game.players[0];
  const tiles = me ? rackCount(me.rack) : 0;
  const top = game.discard.at(-1) ?? null;
  const isTopMine = top !== null && top.id === game.lastDiscardBySeat[0]?.id;
  // If this is true on the player's turn, their throw has ended the hand, but the service hasn't reported that yet.
  const isOver = isTopMine && (tiles === 0 || game.stockCount === 0);
  const myTurn = game.turnIndex === 0 && game.phase === 'playing' && !isOver;
  const value = openValue(game);
  return {
    me,
    tiles,
    myTurn,
    mustDraw: myTurn && !game.drawnThisTurn && tiles < HAND_MAX,
    /** Also true for the starter, who has an extra tile and throws without drawing. */
    mayDiscard: myTurn && (game.drawnThisTurn || tiles >= HAND_MAX),
    owes: Boolean(me?.rack.some((tile) => tile && tile.id === game.discardDrawTileId)),
    pending: game.pendingMelds.length > 0,
    takeable: isTopMine ? null : top,
    openValue: value,
    canOpen: Boolean(me) && !me.opened && value >= OPEN_POINTS,
  };
}

export type Okey101TurnFacts = ReturnType<typeof okey101TurnFacts>;

/**
 * Returns the points of the pending melds and of the melds that the player has arranged on the rack. Once the player
 * has opened and no melds are pending, returns the penalty points of all tiles on the rack.
 */
function openValue({ players, pendingMelds, okeyTile }: GameRecord): number {
  const me = players[0];
  if (!me) return 0;
  if (me.opened && pendingMelds.length === 0) return handPenalty(me.rack, okeyTile);
  const pendingPoints = pendingMelds.reduce((sum, meld) => sum + setPoints(meld.tiles, okeyTile), 0);
  return pendingPoints + laidOpenPoints(me.rack, okeyTile);
}

/**
 * Returns the ids of the runs and groups on the table that these tiles of the player fit, joined by commas. Empty if it
 * isn't the player's turn or they haven't opened.
 */
export function commaSeparatedAcceptingMeldIds(game: GameRecord, tileIds: readonly string[]): string {
  const { rack, opened } = game.players[0];
  const tiles = rack.filter((tile) => tile !== null).filter(({ id }) => tileIds.includes(id));
  if (!opened || game.phase !== 'playing' || game.turnIndex !== 0 || tiles.length === 0) return '';
  return game.tableMelds
    .filter((meld) => meld.kind !== 'cift' && canAttachToMeld(meld.tiles, tiles, game.okeyTile))
    .map((meld) => meld.id)
    .join(',');
}

/** Returns the ids of the player's tiles that fit a meld on the table, or none if they haven't opened. */
export function attachableTileIds(game: GameRecord): string[] {
  const me = game.players[0];
  if (!me?.opened) return [];
  const fits = (tile: Tile) => game.tableMelds.some((meld) => canAttachToMeld(meld.tiles, [tile], game.okeyTile));
  return me.rack.flatMap((tile) => (tile && fits(tile) ? [tile.id] : []));
}

export function okey101TurnLabel(game: GameRecord, { myTurn, mustDraw, owes }: Okey101TurnFacts): string {
  if (myTurn) {
    if (mustDraw) return 'SIRA SENDE';
    return owes ? 'TAŞI İŞLE' : 'TAŞ AT';
  }
  const name = game.turnIndex > 0 && game.players[game.turnIndex]?.user.name;
  if (game.phase !== 'playing' || !name) return '';
  return othersTurnLabel(name, game.drawnThisTurn);
}
