import { refuse } from '../../engine';
import { HAND_MAX, rackCount } from '../rules/tiles';
import { ifMyTurn, type MoveResult, playAction } from './moves';
import { playPendingMelds } from './opening';
import type { GameRecord } from './record';

/** Draws from the stock. Returns null if the player can't draw from it now. */
export function drawFromStock(game: GameRecord | null, slot?: number): GameRecord | null {
  const drawn = playAction(game, 0, { type: 'draw', from: 'stock' }, slot);
  return drawn.ok ? drawn.game : null;
}

export const drawFromDiscard = (current: GameRecord | null, slot?: number): MoveResult =>
  ifMyTurn(current, (game, me) =>
    !game.drawnThisTurn && rackCount(me.rack) >= HAND_MAX
      ? refuse('El dolu (22).')
      : playAction(game, 0, { type: 'draw', from: 'discard' }, slot),
  );

export const returnDiscardDraw = (current: GameRecord | null): MoveResult =>
  ifMyTurn(current, (game) =>
    game.discardDrawTileId && game.pendingMelds.length > 0
      ? refuse('Önce masaya dizdiğin taşları geri topla.')
      : playAction(game, 0, { type: 'return' }),
  );

/** Plays the pending melds and throws a tile. If the rules refuse either of them, nothing changes. */
export const discardTile = (current: GameRecord | null, tileId: string): MoveResult =>
  ifMyTurn(current, (game) => {
    const discard = { type: 'discard', tileId } as const;
    // First check whether the tile may be thrown, as if the pending melds had already been played.
    const thrown = playAction({ ...game, pendingMelds: [] }, 0, discard);
    if (!thrown.ok || game.pendingMelds.length === 0) return thrown;
    const laid = playPendingMelds(game);
    return laid.ok ? playAction(laid.game, 0, discard) : laid;
  });
