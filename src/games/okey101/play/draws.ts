import { refuse } from '../../engine';
import { HAND_BASE, HAND_MAX, putTile, RACK_SLOTS, rackCount, takeTile } from '../rules/tiles';
import {
  accept,
  giveBack,
  holds,
  isPlaying,
  liftDiscard,
  liftStock,
  type MoveResult,
  settleDiscard,
  withSeat,
} from './moves';
import { commitPending } from './opening';
import type { GameRecord } from './record';

/** Null when the player may not draw now. */
export function drawFromStock(game: GameRecord | null, slot?: number): GameRecord | null {
  if (!isPlaying(game) || game.drawnThisTurn || game.turnIndex !== 0) return null;
  const { rack } = game.players[0];
  if (rackCount(rack) >= HAND_MAX) return null;
  const drawn = liftStock(game);
  return drawn.tile && withSeat(drawn.game, 0, { rack: putTile(rack, drawn.tile, slot) });
}

export function drawFromDiscard(game: GameRecord | null, slot?: number): MoveResult {
  if (!isPlaying(game)) return refuse('Oyun yok');
  if (game.turnIndex !== 0) return refuse('Sıra sende değil');
  if (game.drawnThisTurn) return refuse('Bu tur zaten çektin.');
  const { rack } = game.players[0];
  if (rackCount(rack) >= HAND_MAX) return refuse('El dolu (22).');
  if (game.discard.length === 0) return refuse('Yerde taş yok.');
  if (rackCount(rack) >= RACK_SLOTS) return refuse('Takozda boş yer yok.');
  const drawn = liftDiscard(game, 0);
  return accept(withSeat(drawn.game, 0, { rack: putTile(rack, drawn.tile, slot) }));
}

export function returnDiscardDraw(game: GameRecord | null): MoveResult {
  if (!isPlaying(game)) return refuse('Oyun yok');
  if (game.turnIndex !== 0) return refuse('Sıra sende değil');
  if (!game.discardDrawTileId) return refuse('İade edilecek taş yok.');
  if (game.pendingMelds.length > 0) return refuse('Önce masaya dizdiğin taşları geri topla.');
  const { rack, tile } = takeTile(game.players[0].rack, game.discardDrawTileId);
  return tile ? accept(giveBack(game, 0, tile, rack)) : refuse('Taş takozda değil, iade edilemez.');
}

/** Throws a tile. Melds that still lie in front of the player are played with it, or nothing moves. */
export function discardTile(game: GameRecord | null, tileId: string): MoveResult {
  if (!isPlaying(game)) return refuse('Oyun yok');
  if (game.turnIndex !== 0) return refuse('Sıra sende değil');
  const me = game.players[0];
  if (!game.drawnThisTurn && rackCount(me.rack) <= HAND_BASE) return refuse('Önce istiften veya atıktan çek.');
  const { rack, tile } = takeTile(me.rack, tileId);
  if (!tile) return refuse('Taş bulunamadı');

  const owed = game.discardDrawTileId;
  if (owed === tileId) return refuse('Yerden aldığın taşı atamazsın. Masaya işle ya da İADE ile yerine koy.');
  if (owed && holds(rack, owed))
    return refuse(
      'Yerden aldığın taşı bu tur masaya işlemek zorundasın (per aç veya mevcut pere ekle). İşleyemiyorsan İADE ile yerine koyabilirsin.',
    );

  const laid = game.pendingMelds.length > 0 ? commitPending(game) : accept(game);
  if (!laid.ok) return laid;
  if (rackCount(rack) > HAND_BASE) return refuse('El 22 taş, birini atmalısın');
  return accept(settleDiscard(withSeat(laid.game, 0, { rack }), 0, tile));
}
