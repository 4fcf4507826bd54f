import type { Tile } from '../../tilekit/rules/tiles';
import { botChooseDiscard, botPlanTurn } from './bots';
import { hasDrawn, type Okey101Match } from './match';
import type { AddedTiles, NewMeld, Okey101Action } from './steps';

/**
 * Returns the bot's next action, or null if it isn't its turn. Call it again after each accepted action to continue the
 * turn. With `skipMelds` the bot lays nothing, so it draws only from the stock, and returns a tile that it still owes.
 */
export function botStep(match: Okey101Match, seat: number, skipMelds = false): Okey101Action | null {
  if (match.phase !== 'playing' || match.turn !== seat) return null;
  const { hand, opened, openedWithPairs, skill = 'medium' } = match.players[seat];
  const planTurn = (tiles: Tile[], owed: string | null) =>
    botPlanTurn(tiles, match.okey, opened, match.melds, owed, openedWithPairs, skill);

  if (!hasDrawn(match, seat)) {
    const top = match.discard.at(-1);
    // An easy bot never takes the pile's tile, so it needs no plan.
    const takesDiscard = !skipMelds && top && skill !== 'easy' && planTurn([...hand, top], top.id).owedUsed;
    return { type: 'draw', from: takesDiscard ? 'discard' : 'stock' };
  }

  const owed = hand.find((tile) => tile.id === match.owedTileId)?.id ?? null;
  if (skipMelds) {
    if (owed) return { type: 'return' };
  } else {
    const { newMelds, tableMelds, pairs, owedUsed } = planTurn(hand, owed);
    if (owed && !owedUsed) return { type: 'return' };

    const idsOf = (tiles: Tile[]) => tiles.map((tile) => tile.id);
    const groups: NewMeld[] = newMelds.map((tiles) => ({ kind: 'seri', tileIds: idsOf(tiles) }));
    const attach = match.melds.flatMap((meld, i): AddedTiles[] => {
      const added = tableMelds[i].filter((tile) => !meld.tiles.includes(tile));
      return added.length > 0 ? [{ meldId: meld.id, tileIds: idsOf(added) }] : [];
    });
    if (groups.length > 0 || attach.length > 0) {
      return { type: 'meld', groups: pairs ? [{ kind: 'cift', tileIds: idsOf(newMelds.flat()) }] : groups, attach };
    }
  }
  return hand.length > 0 ? throwTile(hand, match, { opened, skill }) : null;
}

/** Returns the next action for a seat whose time ran out. It never lays melds. */
export function timeoutStep(match: Okey101Match, seat: number): Okey101Action | null {
  if (match.phase !== 'playing' || match.turn !== seat) return null;
  if (!hasDrawn(match, seat)) return { type: 'draw', from: 'stock' };
  const { hand, opened } = match.players[seat];
  if (hand.some((tile) => tile.id === match.owedTileId)) return { type: 'return' };
  return hand.length > 0 ? throwTile(hand, match, { opened }) : null;
}

const throwTile = (
  hand: Tile[],
  match: Okey101Match,
  options: Parameters<typeof botChooseDiscard>[2],
): Okey101Action => ({
  type: 'discard',
  tileId: botChooseDiscard(hand, match.okey, options).id,
});
